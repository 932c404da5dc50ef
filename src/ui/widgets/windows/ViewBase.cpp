/*
 * Fits a window to the screen in Init, which also records what a later fit needs; FollowScreen
 * repeats the fit when the screen size has changed. Depth and layer calls pass on to MVUIUtils and
 * MVUIWindow, and a new depth on an active window ends in the shared camera callback. In a frame
 * the fit comes first, then the script's callback, then the touch report. Window listeners are
 * told by SetAdaptLayerShow, not by the short hiding of SetCameraActive.
 */
#include "ui/widgets/windows/ViewBase.h"

#include <cmath>

#include "base/runtime/Debuger.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/windows/IUIWindowListener.h"
#include "ui/widgets/windows/MVUIWindow.h"

using Engine::Component;
using Engine::Node;

namespace {

struct ViewCallbacks {
  ViewBase::CameraCallback processCameraCallback;
};

void StretchTo(Node* node, float width) {
  if (node && node->Rect()) node->Rect()->SetWidth(width);
}

Engine::IntVector2 ScreenSize() {
  return {Engine::Screen::current.width, Engine::Screen::current.height};
}

// True for a full page: one with a head, a body and a foot.
bool StretchPage(Node& page, float width) {
  // A name such as bag_pop_page also ends in _page, so pop-ups need their own test.
  if (!page.Name().ends_with("_page") || page.Name().ends_with("_pop_page")) return false;
  Node *head = page.Find("head"), *body = page.Find("body"), *foot = page.Find("foot");
  if (!head || !body || !foot) return false;
  for (Node* part : {head, body, foot, head->Find("win_title_root")}) StretchTo(part, width);
  Node* bar = head->Find("win_title_root/cutbar_img");
  if (bar && bar->Get<Engine::Image>()) StretchTo(bar, std::trunc(width));
  return true;
}

}  // namespace

ViewBase::~ViewBase() {
  m_layoutTree.Recycle();
}

void ViewBase::Init() {
  if (std::exchange(m_is_init, true)) return;
  Node& node = GetNode();
  Engine::NodeRectangle& rect = node.MakeRect();
  MVUILayout::GetLayoutTree(&node, m_layoutTree);
  m_camera = MVUIManager::uiCamera();
  m_is_full_view = false;

  // Kept from before the fit, so that FollowScreen starts from the original size and not from the
  // result of an earlier fit.
  m_designSize = rect.Size();
  rect.SetSize(Widgets::FitToScreen(m_designSize));
  StretchPages();
  UpdateFillParentLayout();
  UpdateView();
}

void ViewBase::StretchPages() {
  m_screenSize = ScreenSize();
  m_fittedSize = GetNode().Rect()->Size();
  UiRoot::ForEachChild(GetNode(), [&](Node& child) { m_is_full_view |= StretchPage(child, m_fittedSize.x); });
}

void ViewBase::FollowScreen() {
  // Stores the new screen size and compares the old one with it. The store happens even when the
  // check below ends the method, so one change is handled once.
  if (!m_is_init || std::exchange(m_screenSize, ScreenSize()) == ScreenSize()) return;
  Engine::NodeRectangle& rect = GetNode().MakeRect();
  // Different anchors tie the size to the parent, so the size isn't set then; only pages, fillings
  // and layout are renewed.
  const bool isStretched = rect.AnchorMin() != rect.AnchorMax();
  if (!isStretched && rect.Size() != m_fittedSize) return;  // somebody has given it another size since
  // Canvases follow the screen later in the frame.
  if (const auto* canvas = GetNode().GetAbove<Engine::Canvas>(true)) canvas->Root().FollowCamera();
  if (!isStretched) rect.SetSize(Widgets::FitToScreen(m_designSize));
  StretchPages();
  for (const Widgets::ParentFilling& filling : m_fillings) filling.Apply();
  UpdateView();
}

void ViewBase::UpdateFillParentLayout() {
  UiRoot::ForEach<MVUIFillParent>(GetNode(), UiRoot::Scope::All, [&](MVUIFillParent& filler) {
    // The filling outlives its component, so FollowScreen can apply it again after a change of
    // screen size.
    m_fillings.push_back(filler.Filling());
    m_fillings.back().Apply();
    Engine::DestroyNow(&filler);
  });
}

void ViewBase::UpdateView() {
  // The window itself counts as shown: it is filled before it is.
  if (!m_layoutTree.children.empty()) MVUILayout::UpdateView(m_layoutTree.children.front());
}

bool ViewBase::OnMessage(std::string_view, const Engine::Table&) {
  return true;
}

void ViewBase::SetCameraCallback(CameraCallback callback) {
  Engine::FreshState<ViewCallbacks>().processCameraCallback = std::move(callback);
}

void ViewBase::ProcessCamera(bool show) {
  // A depth can be given before the window was set up; the callback then still gets a fitted one.
  Init();
  Engine::FreshState<ViewCallbacks>().processCameraCallback(&GetNode(), this, show);
}

Engine::Camera* ViewBase::GetViewCamera() const {
  return m_camera;
}

void ViewBase::SetCameraEnable(bool) {
  Debuger::LogError("无法调用到此函数，请修改实现逻辑");
}

void ViewBase::SetCameraActive(bool active) {
  MVUIWindow::SetAdaptLayerTempShow(&GetNode(), active);
}

int32_t ViewBase::GetCameraDepth() const {
  return Widgets::GetWinDepth(&GetNode());
}

int32_t ViewBase::GetLayeredWinDepth() const {
  return Widgets::GetLayeredWinDepth(&GetNode());
}

void ViewBase::SetWinDepth(int32_t depth) {
  MVUIUtils::SetWinDepth(&GetNode(), depth);
  if (GetNode().IsActive()) ProcessCamera(true);
}

void ViewBase::SetWinAutoDepth(int32_t min, int32_t max) {
  MVUIUtils::SetWinAutoDepth(&GetNode(), min, max);
  if (GetNode().IsActive()) ProcessCamera(true);
}

int32_t ViewBase::GetSiblingIndex() const {
  return GetNode().SiblingIndex();
}

void ViewBase::SetWinZAxis(float z) {
  const Engine::Vector3 position = GetNode().LocalPosition();
  GetNode().SetLocalPosition({position.x, position.y, z});
}

void ViewBase::SetAdaptLayerShow(Node* node, bool isShow) {
  MVUIWindow::SetAdaptLayerShow(node, isShow);
  // Over a copy: a listener that shows its node brings new listeners to life.
  for (const int32_t id : m_windowListeners.Keys()) {
    // Looked up anew, since a listener called earlier in this loop may have removed this one. An
    // entry that yields no listener is dropped.
    const Engine::Ref<Component>* component = m_windowListeners.Find(id);
    auto* listener = component ? dynamic_cast<IUIWindowListener*>(component->Get()) : nullptr;
    if (!listener) {
      m_windowListeners.Remove(id);
    } else if (isShow) {
      // True only when this is the first call for the view: after a hide and a show, listeners get
      // false.
      listener->OnWindowOpen(m_firstOpenByLayer);
    } else {
      listener->OnWindowClose();
    }
  }
  m_firstOpenByLayer = false;  // what was hidden was open before, however that came about
}

void ViewBase::AddWindowListener(Component& listener) {
  if (!dynamic_cast<IUIWindowListener*>(&listener)) {
    throw Engine::ArgumentError("The window listener is no IUIWindowListener.");
  }
  m_windowListeners.Set(listener.Id(), &listener);
}

void ViewBase::RemoveWindowListener(Component& listener) {
  m_windowListeners.Remove(listener.Id());
}

void ViewBase::OnFrame() {
  FollowScreen();
  UpdateCallback();
  // The script's callback may have destroyed the window, so that is checked before the touch
  // callbacks are used.
  if (!IsDestroyed() && (m_touch_other_callback || m_touch_self_callback)) TellTouch();
}

void ViewBase::OnLateFrame() {
  LateUpdateCallback();
}

// Reports only the first touch, in the frame in which it begins. UI_HIDE silences the window,
// while a short hiding on UI_HIDE_TEMP does not.
void ViewBase::TellTouch() {
  if (MVUIWindow::IsHiddenByLayer(GetNode())) return;
  const std::vector<Engine::Touch>& touches = Engine::Input::Touches();
  if (touches.empty() || touches[0].phase != Engine::TouchPhase::Began) return;
  // Without the UI camera no hit is looked up, so inside and outside can't be told apart and both
  // callbacks get null.
  if (!MVUIManager::uiCamera()) {
    m_touch_other_callback(nullptr);
    m_touch_self_callback(nullptr);
    return;
  }
  const std::vector<Engine::PointerHit> hits = Engine::Pointers::HitsAt(touches[0].position);
  Node* hit = hits.empty() ? nullptr : hits[0].node.Get();
  (hit && hit->IsBelow(GetNode()) ? m_touch_self_callback : m_touch_other_callback)(hit);
}

void ViewBaseLua::OnCreated() {
  Init();
  // The callback is taken out before it is called, so it can't run a second time, and what it
  // holds is released afterwards.
  std::exchange(InitFinishCallback, {})();
}

void Widgets::RegisterUIWindowListener(Node& node, Component& listener) {
  if (auto* view = node.GetAbove<ViewBase>(true)) view->AddWindowListener(listener);
}

// Searches for the view anew, so call it while the node is still under the window it registered
// with; elsewhere the entry stays in the old view.
void Widgets::UnRegisterUIWindowListener(Node& node, Component& listener) {
  if (auto* view = node.GetAbove<ViewBase>(true)) view->RemoveWindowListener(listener);
}
