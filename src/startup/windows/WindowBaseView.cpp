/*
 * Prepares a native window each time it is enabled and lets its views reach nodes by name. The
 * first enabling binds the container on which FindNode relies; the setters for labels and
 * visibility go through FindNode, so a wrong path ends in an error line. The pictures of
 * background and frames are loaded at each enabling, for nodes found by their conventional names,
 * while the conversions of sliders and textures are separate calls.
 */
#include "startup/windows/WindowBaseView.h"

#include <algorithm>

#include "assets/legacy/IconCtrl.h"
#include "base/runtime/Debuger.h"
#include "core/bus/MsgManager.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "core/settings/Const.h"
#include "engine/content/Resources.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitSlider.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "startup/windows/Parameters.h"
#include "telemetry/LogUtil.h"
#include "ui/widgets/layout/MVUIUtils.h"

using Engine::KitSprite;
using Engine::KitTexture;
using Engine::Node;

namespace {

constexpr std::string_view kBackgroundIcon = "1001-31", kFrontFrameIcon = "1001-32";
constexpr std::string_view kSliderForegrounds[] = {"fg_sp", "Foreground", "foreground", "hero_energy_fg"};
constexpr std::string_view kSliderBackgrounds[] = {"bg_sp", "Background", "backround", "hero_energy_bg"};
constexpr int32_t kMaxUnreportedNodes = 500;

}  // namespace

void WindowBaseView::OnEnabled() {
  // Only the first enabling searches the tree. The window is cached, so the container and the gem
  // buttons serve the later ones too.
  if (!m_trans) {
    m_trans = &GetNode();
    m_ui_container = TransContainer(m_trans);
    for (Node* button : GetAllTrans(m_trans, "gem_btn")) m_gem_tran_list.emplace_back(button);
  }
  SetBackground();
  SetFrameFrontBg();
  GetNode().SetLocalPosition({});
  // A call still pending from an earlier enabling goes first, so that quick reopening doesn't pile
  // them up.
  CancelCalls("SetGems");
  CallLater("SetGems", 0.01, 1);
}

void WindowBaseView::OnDisabled() {
  m_camera_obj = nullptr;
  m_total_node = GetChildCount(&GetNode());
  // The limit itself passes: 500 nodes give no report, 501 do.
  if (!Const::IS_RELEASE && m_total_node > kMaxUnreportedNodes) {
    LogUtil::OperateLog(Engine::Format("PREFAB_NODE_STAT:{0}, node:{1}", GetNode().Name(), m_total_node));
  }
}

void WindowBaseView::SetGems() {
  if (!GetNode().IsActiveInHierarchy()) CancelCalls("SetGems");
}

void WindowBaseView::view_gem_btn(const Engine::Table&) {
  MsgManager::Broadcast("Iap:action_open", Engine::Table());
}

void WindowBaseView::view_refresh_adv_window(const Engine::Table& param) {
  // Before the first enabling the container isn't bound to the window, so m_trans has to be
  // checked ahead of it.
  if (!m_trans || !m_ui_container["adv_info_content_root"]->active()) return;
  const std::string plugin = Startup::TextOrEmpty(param, "cur_plugin");
  Debuger::Log(plugin);
  MsgManager::Broadcast(MsgHelper::Action(plugin, "action_open"), {{"refresh_adv", false}});
}

// ---- Nodes by name ----

Node* WindowBaseView::FindNode(std::string_view path) {
  Node* node = nullptr;
  for (const std::string_view name : Engine::Split(path, "/")) {
    // The container finds the first segment, and GetTrans each further one from the node found so
    // far: "frame/title" looks for "frame" in the window and then for "title" from there. The
    // first segment that is missing ends the search, but the report names the whole path.
    node = node ? GetTrans(node, name) : m_ui_container[name]->transform();
    if (!node) break;
  }
  if (!node) ReportMissing("node", path);
  return node;
}

void WindowBaseView::ReportMissing(std::string_view kind, std::string_view name) {
  const std::string line = Engine::Format("{0} misses the {1} \"{2}\".", GetNode().Name(), kind, name);
  // insert tells whether the line is new, so a path that is asked for at each opening is logged
  // once per view.
  if (m_reportedMissing.insert(line).second) Debuger::LogError(line);
}

void WindowBaseView::SetLabel(std::string_view path, const std::string& text) {
  MVUIUtils::SetLabel(FindNode(path), text);
}

void WindowBaseView::SetShown(std::string_view path, bool isShown) {
  if (Node* node = FindNode(path)) SetActive(node, isShown);
}

// ---- Conventions of the templates ----

void WindowBaseView::SetBackground() {
  for (Node* root : GetAllTransContains(&GetNode(), "window_bg_root")) {
    Node* background = GetTrans(root, "bg");
    if (!background) continue;
    if (auto* sprite = background->Get<KitSprite>()) sprite->SetPivot(Engine::KitPivot::Centre);
    IconCtrl::LoadIcon(background, kBackgroundIcon, false);
  }
}

void WindowBaseView::SetFrameFrontBg() {
  for (Node* frame : GetAllTransContains(&GetNode(), "frame_front_bg_root")) {
    if (frame->Get<KitTexture>()) IconCtrl::LoadIcon(frame, kFrontFrameIcon, false);
  }
}

void WindowBaseView::AddSlide() {
  for (auto* slider : GetNode().GetAllBelow<Engine::KitSlider>(true)) {
    for (auto* texture : slider->GetNode().GetAllBelow<KitTexture>(true)) {
      const std::string_view name = texture->GetNode().Name();
      // Names must match exactly, case included. Each match calls the setter again, so among
      // several the last one found counts.
      if (std::ranges::count(kSliderForegrounds, name)) slider->SetForeground(texture);
      if (std::ranges::count(kSliderBackgrounds, name)) slider->SetBackground(texture);
    }
  }
}

void WindowBaseView::TransformSPToTex() {
  for (auto* sprite : GetNode().GetAllBelow<KitSprite>(true)) {
    // A widget without a sprite is left alone, as is one whose node gets no texture widget, so
    // nothing is destroyed without a replacement.
    if (!sprite->GetSprite()) continue;
    auto* texture = sprite->GetNode().Add<KitTexture>();
    if (!texture) continue;
    texture->SetPivot(sprite->Pivot());
    texture->SetDepth(sprite->Depth());
    texture->SetSize(sprite->Width(), sprite->Height());
    texture->SetColour(sprite->GetColour());
    texture->SetDrawType(sprite->DrawType());
    texture->SetBorder(sprite->Border());
    const std::string name = sprite->SpriteName();
    // The sprite goes only after its look and name have been read, because it can't be used any
    // more after this line. The name is a string of its own for the same reason.
    Engine::DestroyNow(sprite);
    texture->SetTexture(LoadTexture(name));
  }
}

void WindowBaseView::SetTexture() {
  for (auto* widget : GetNode().GetAllBelow<KitTexture>(true)) {
    const Engine::Texture* texture = widget->GetTexture();
    // The background is recognised by its picture's name, not by its node. The others are loaded
    // again under the name of the texture that they hold now.
    if (!texture || texture->Name() == kBackgroundIcon) continue;
    IconCtrl::LoadIcon(&widget->GetNode(), std::string(texture->Name()), false);
  }
}

Engine::Texture* WindowBaseView::LoadTexture(std::string_view sp_name) const {
  // With the folder "test_texture/" the name "coin" loads "test_texture/coin".
  return Engine::Resources::Load<Engine::Texture>(TEXTURE_PATH + std::string(sp_name));
}
