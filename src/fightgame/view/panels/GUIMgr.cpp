/*
 * Finds the UI root, measures how its canvas units relate to screen pixels, and shows a timed
 * caption. Init binds the nodes and calls InitParam, whose results are kept in static fields.
 * Update measures again when the screen's size changes, and the scale and position queries work
 * from those stored figures. Prepare may be called repeatedly, since it makes the manager and runs
 * Init only where that is still needed.
 */
#include "fightgame/view/panels/GUIMgr.h"

#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/device/Application.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "fightgame/client/entry/GameClientMgr.h"
#include "fightgame/view/panels/ScreenParts.h"
#include "fightgame/view/richtext/UIRichTextMgr.h"

namespace MavoGame {
namespace {

// A root, or else a child of the scene's own root, which is older than that of any story. Scene::Find would go deep
// into the first root, and pass a hidden node over.
Engine::Node* FindTopUiRoot() {
  std::vector<Engine::Node*> nodes = Engine::Scene::Roots();
  // Find may give null here, which the loop below passes over.
  for (Engine::Node* root : Engine::Scene::Roots()) nodes.push_back(root->Find("ui_root"));
  for (Engine::Node* node : nodes) {
    // A node already marked for destruction can still be in the scene; binding it would leave the
    // manager with a root about to vanish.
    if (node && node->Name() == "ui_root" && !Engine::IsDoomed(*node)) return node;
  }
  return nullptr;
}

}  // namespace

GUIMgr& GUIMgr::Prepare() {
  if (!Instance()) GameClientMgr::Instance()->AddSingleton("GUIMgr", CreateInstance(true));
  // While no root has been found ms_UIRoot stays null, so a later call tries again.
  if (!ms_UIRoot) Instance()->Init();
  return *Instance();
}

void GUIMgr::Init() {
  if (Engine::Node* root = FindTopUiRoot()) {
    ms_UIRoot = root;
    if (auto* canvas = root->Get<Engine::Canvas>()) canvas->SetSortingOrder(0);
    ScreenPart::FindAll(root, root->Name(),
                        {{"panel_root", m_PanelRoot},
                         {"timeline_root", m_TimelineRoot},
                         {"GlobalEventListener", GlobalEventListener},
                         {"CaptionText", CaptionText}});
  }
  // Runs even without a root, so that the screen's size is known.
  InitParam();
  UIRichTextMgr::Init();
}

void GUIMgr::Update(float, float) {
  const Engine::Screen& screen = Engine::Screen::current;
  const bool isMeasured =
      m_screenWidth == static_cast<float>(screen.width) && m_screenHeight == static_cast<float>(screen.height);
  if (!isMeasured) InitParam();
  UIRichTextMgr::Update();
  // The start of a stage clears the frame timer.
  if (m_hasCaption && !curTimer.IsPending()) HideCaption();
}

void GUIMgr::Destroy() {
  UIRichTextMgr::Destroy();
  Engine::Destroy(ms_UIRoot);
}

void GUIMgr::InitParam() {
  m_screenWidth = static_cast<float>(Engine::Screen::current.width);
  m_screenHeight = static_cast<float>(Engine::Screen::current.height);
  m_screenHalf = {0.5f * m_screenWidth, 0.5f * m_screenHeight};
  // Without a root the canvas figures keep their last values, which are zero at the start.
  if (!ms_UIRoot || !ms_UIRoot->Rect()) return;
  if (auto* canvas = ms_UIRoot->Get<Engine::Canvas>()) canvas->FollowCamera();
  m_UISize = ms_UIRoot->Rect()->Size();
  // A root 1920 units wide on a screen of 960 pixels gives 2 units for each pixel.
  m_uiWidthScale = m_UISize.x / m_screenWidth;
  m_uiHeightScale = m_UISize.y / m_screenHeight;
  m_uiScreenScale = {m_uiWidthScale, m_uiHeightScale};
}

float GUIMgr::GetWidthScale() {
  // In the editor every call measures anew instead of waiting for Update; GetScale returns the
  // stored pair without doing so.
  if (Engine::Application::current.isEditor) InitParam();
  return m_uiWidthScale;
}

float GUIMgr::GetHeightScale() {
  if (Engine::Application::current.isEditor) InitParam();
  return m_uiHeightScale;
}

Engine::Vector2 GUIMgr::GetUIPosByWorldPos(Engine::Vector3 position, Engine::Camera& camera) {
  const Engine::Vector3 pixel = camera.WorldToScreen(position);
  const Engine::Screen& screen = Engine::Screen::current;
  // Moves the origin from the screen's edge to its middle. With 1920 pixels and a root of 1280
  // units, pixel 480 gives (0.25 - 0.5) * 1280 = -320, left of the middle.
  return {(pixel.x / screen.width - 0.5f) * m_UISize.x, (pixel.y / screen.height - 0.5f) * m_UISize.y};
}

void GUIMgr::ShowCaption(std::string_view info, int32_t duration) {
  curTimer.Start(duration, {this, &GUIMgr::HideCaption});
  // Set even when there is no text node, so the flag follows the timer and not the node.
  m_hasCaption = true;
  if (!CaptionText) return;
  CaptionText->SetEnabled(true);
  CaptionText->SetText(info);
}

void GUIMgr::HideCaption() {
  // The caption may be hidden before its time is up; a timer left running would then cut a later
  // caption short.
  curTimer.Cancel();
  m_hasCaption = false;
  if (CaptionText) CaptionText->SetEnabled(false);
}

}  // namespace MavoGame
