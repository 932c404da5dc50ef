/*
 * Builds and keeps the one root node of the UI, with its camera, canvas, screen measures and
 * templates for basic widgets. Instance makes the root on first use; Init then builds the
 * templates and the window pool once and calls back those who wait. Getters such as root and
 * uiCamera read the same shared state but give null without a root instead of making one. OnFrame
 * measures again when the screen changes, and OnQuitting gives the root up.
 */
#include "ui/root/windows/MVUIManager.h"

#include <cmath>
#include <utility>

#include "assets/bundles/FontMgr.h"
#include "core/device/ScreenFit.h"
#include "core/scene/NodeWork.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasScaler.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/device/Log.h"
#include "engine/device/Screen.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "ui/root/MVUISettings.h"
#include "ui/root/RootWidgets.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/windows/ILoadLateUpdate.h"
#include "ui/root/windows/KeptWindows.h"
#include "ui/root/windows/SystemLayer.h"

using Engine::Camera;
using Engine::Node;
using Engine::Ref;

namespace {

constexpr std::string_view kCameraName = "UICamera", kBaseTemplatesName = "BaseComponents";

struct RootState {
  Ref<MVUIManager> m_instance;
};

Ref<MVUIManager>& LivingRoot() {
  return Engine::FreshState<RootState>().m_instance;
}

Camera* MakeUiCamera(Node& root) {
  Node* node = Node::Make(kCameraName, &root);
  node->SetLayer(root.Layer());
  if (Engine::Component* updater = RootWidgets::Current().AddUpdateCamera(*node)) updater->SetEnabled(false);

  auto* camera = node->Add<Camera>();
  camera->isOrthographic = true;
  // This is half the height of the view, which is thus 2 units tall; UIScale divides these 2 units
  // by the design height.
  camera->orthographicSize = 1;
  camera->nearPlane = -1.5f;
  camera->farPlane = 1000;
  // The camera draws and gets events for the root's layer alone: layer 5 would give the mask 32.
  camera->cullingMask = camera->eventMask = 1 << root.Layer();
  camera->depth = 1;
  camera->clear = Engine::CameraClear::Depth;
  camera->background = Engine::Colour32(128, 128, 128);
  camera->usesOcclusion = false;
  camera->needsDepthTexture = false;

  if (auto* canvas = MVUINew::Locate<Engine::Canvas>(Engine::Scene::Find("ui_root"), {})) canvas->SetCamera(camera);
  Camera* main = Camera::Main();
  // With a main camera this one is laid over it; without one it has to be a base camera itself.
  if (main) main->overlays.push_back(camera);
  camera->renderType = main ? Engine::CameraRenderType::Overlay : Engine::CameraRenderType::Base;
  return camera;
}

void MakeRootCanvas(Node& root, Camera* camera) {
  auto* canvas = root.Add<Engine::Canvas>();
  canvas->SetMode(Engine::CanvasMode::BeforeCamera);
  canvas->SetCamera(camera);
  auto* scaler = root.Add<Engine::CanvasScaler>();
  scaler->SetReferenceSize(Engine::Vector2(MVUISettings::DesignSize));
  scaler->SetMatch(1);
  scaler->SetNarrowAspect(MVUISettings::NarrowAspect);
  root.Add<Engine::CanvasReceiver>()->ignoresReversed = true;
  canvas->FollowCamera();
}

void CheckLateUpdater(const Engine::Component& object) {
  if (dynamic_cast<const ILoadLateUpdate*>(&object)) return;
  throw Engine::ArgumentError(std::string(object.Class().Name()) + " has no OnLoadLateUpdate.");
}

}  // namespace

MVUIManager* MVUIManager::Instance() {
  if (!LivingRoot()) CreateRoot();
  return LivingRoot();
}

void MVUIManager::CreateRoot() {
  Node* node = Node::Make(Name());
  node->MakeRect();
  // Set before the camera is made, which copies this layer and derives its masks from it.
  node->SetLayer(Engine::Scene::LayerByName("UI"));
  Engine::Scene::KeepThroughScenes(*node);
  // The root is registered before the rest is built, because root() and Instance() depend on it: a
  // call to Instance from a later step would otherwise begin a second root.
  MVUIManager* manager = LivingRoot() = node->Add<MVUIManager>();

  manager->m_uiCamera = MakeUiCamera(*node);
  MakeRootCanvas(*node, manager->m_uiCamera);
  manager->MeasureScreen();
  if (static_cast<float>(width) < MVUISettings::NarrowAspect * static_cast<float>(height)) {
    Engine::Log::Info("[竖屏] 以宽度为基准校准Canvas");
  }
  manager->m_noneSprite = Engine::Resources::Load<Engine::Sprite>("ugui_empty_sprite");
  manager->m_lifeLast = RootWidgets::Current().AddLifeLast(*node);
  InitViewLayer({"Closed", "Loading"});
}

void MVUIManager::Init(Engine::Callback<void()> onCompleted) {
  MVUIManager& manager = *Instance();
  // Comes before the early return, so that kept windows are checked on later calls too and not
  // just at the first set-up.
  KeptWindows::CheckContent();
  if (manager.m_inited) return onCompleted();
  manager.m_onInitCompleted.Add(std::move(onCompleted));
  // A call made while the set-up runs only leaves its callback in the list, which the outer call
  // works off.
  if (manager.m_initing) return;

  manager.m_initing = true;
  manager.CreateBaseTemplates();
  WindowPoolInit();
  manager.m_initing = false;
  manager.m_inited = true;
  // The list is emptied before its callbacks run, and the flags are set by then, so a callback
  // that calls Init again is answered at once and doesn't touch the list in use.
  std::exchange(manager.m_onInitCompleted, {})();
}

void MVUIManager::OnFrame() {
  const Engine::Screen& screen = Engine::Screen::current;
  if (m_screenSize != Engine::IntVector2{screen.width, screen.height}) MeasureScreen();
}

void MVUIManager::MeasureScreen() {
  const Engine::Screen& screen = Engine::Screen::current;
  m_screenSize = {screen.width, screen.height};
  height = MVUISettings::DesignSize.y;
  // The height is fixed by the design and the width follows the screen's shape, rounded up. With a
  // design height of 720, a screen of 1366 by 768 gives 1280.625 and so 1281.
  width = Engine::ToInteger(std::ceil(static_cast<double>(screen.width) * height / screen.height));
}

void MVUIManager::OnQuitting() {
  Engine::Destroy(&GetNode());
  SystemLayer::Destroy(false);
  // From here on root() and its like give null; a later call to Instance would build a new root.
  LivingRoot() = nullptr;
  FontMgr::DestroyInst();
}

void MVUIManager::CreateBaseTemplates() {
  // The old holder goes at once, since the new one gets the same name. The table is cleared
  // because it refers to the old templates.
  Engine::DestroyNow(GetNode().Find(kBaseTemplatesName));
  m_baseComponents.Clear();
  const auto addNode = [](std::string_view name, Node* parent) {
    Node* node = Node::Make(name, parent);
    AddChild(node, parent);
    return node;
  };
  Node* holder = addNode(kBaseTemplatesName, &GetNode());
  holder->Rect()->SetAnchoredPosition({10000, 0});
  holder->SetSiblingIndex(1);

  m_baseComponents.Set(&Engine::ClassOf<Node>(), addNode("RectTransform", holder));
  const auto keep = [&](Engine::Component* component) {
    // The key is the class of the component that was added. A null component registers nothing,
    // and CopyBaseTemplate then logs an error for that kind.
    if (component) m_baseComponents.Set(&component->Class(), &component->GetNode());
  };
  keep(addNode("Image", holder)->Add<Engine::Image>());
  keep(addNode("RawImage", holder)->Add<Engine::RawImage>());
  keep(addNode("Text", holder)->Add<Engine::Text>());
  keep(RootWidgets::Current().AddImgText(*addNode("Text", holder)));
  keep(addNode("Mask", holder)->Add<Engine::RectangleMask>());
}

Node* MVUIManager::CopyBaseTemplate(const Engine::ClassInfo& kind, Node* parent) {
  const Ref<Node>* original = Instance()->m_baseComponents.Find(&kind);
  // Until the templates are built the table is empty and every kind ends here; so does one whose
  // template is gone.
  if (!original || !*original) {
    Engine::Log::Error(Engine::Format("un registered '{0}' base type", kind.Name()));
    return nullptr;
  }
  Node* copy = Engine::Instantiate(**original, parent ? parent : root());
  copy->Rect()->SetSizeDelta({});
  copy->SetActive(true);
  return copy;
}

Node* MVUIManager::root() {
  return LivingRoot() ? &LivingRoot()->GetNode() : nullptr;
}

Camera* MVUIManager::uiCamera() {
  return LivingRoot() ? LivingRoot()->m_uiCamera.Get() : nullptr;
}

Engine::Sprite* MVUIManager::noneSprite() {
  return LivingRoot() ? LivingRoot()->m_noneSprite.Get() : nullptr;
}

Engine::Font* MVUIManager::defaultFont() {
  MVUIManager* manager = LivingRoot();
  if (!manager) return nullptr;
  if (!manager->m_defaultFont) manager->m_defaultFont = LoadFont(MVUISettings::DefaultFontName);
  return manager->m_defaultFont;
}

Engine::Font* MVUIManager::LoadFont(std::string_view name) {
  return FontMgr::GetInsance()->GetFont(name.empty() ? MVUISettings::DefaultFontName : name);
}

float MVUIManager::UIScale() {
  // Gives 0 while no height has been measured, instead of dividing by zero.
  return height == 0 ? 0 : 2 / static_cast<float>(height);
}

Engine::Vector2 MVUIManager::GetSafeScreenSize() {
  if (!root()) return {};
  const Engine::Vector2 size = root()->Rect()->Size();
  return {WidthWithoutNotch(size.x), size.y};
}

void MVUIManager::AddChild(Node* node, Node* parent) {
  if (!root()) return;
  if (!node) return Engine::Log::Error("can't add nil child to parent !");
  const int32_t layer = root()->Layer();
  // The parent comes first because a placement is relative to it. The layer is the root's even
  // under another parent, since the UI camera draws that layer alone.
  node->SetParent(parent ? parent : root());
  ResetPlacement(*node);
  MVUINew::ChangeLayer(node, layer, true);
}

bool MVUIManager::IsUISysObject(Node* node) {
  // Only direct children of the root count, so a node named "UICamera" deeper in a window is an
  // ordinary one.
  if (!node || !node->Parent() || node->Parent() != root()) return false;
  return node->Name() == kCameraName || node->Name() == kBaseTemplatesName || node->Name() == "StylePool";
}

void MVUIManager::DestroyAll(bool atOnce) {
  if (!root()) return;
  // A copy, since DestroyNow changes the child list during the loop; in reverse, so that the last
  // child goes first.
  const std::vector<Ref<Node>> children(root()->Children().rbegin(), root()->Children().rend());
  for (Node* child : children) {
    if (IsUISysObject(child)) continue;
    atOnce ? Engine::DestroyNow(child) : Engine::Destroy(child);
  }
  SystemLayer::Destroy(atOnce);
}

void MVUIManager::AddLastLateUpdate(Engine::Component* object) {
  if (!object) return;
  // Checked before looking for a root, so a component of the wrong class throws even when there is
  // nothing to add it to.
  CheckLateUpdater(*object);
  const MVUIManager* manager = LivingRoot();
  if (manager && manager->m_lifeLast) RootWidgets::Current().AddLateUpdate(*manager->m_lifeLast, *object);
}

void MVUIManager::RemoveLastLateUpdate(Engine::Component* object) {
  if (!object) return;
  CheckLateUpdater(*object);
  const MVUIManager* manager = LivingRoot();
  if (manager && manager->m_lifeLast) RootWidgets::Current().RemoveLateUpdate(*manager->m_lifeLast, *object);
}
