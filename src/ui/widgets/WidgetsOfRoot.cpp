/*
 * Carries out the root's requests on concrete widget types, which the root sees only as components
 * and nodes. Components are added or fetched on the node passed in, and later calls cast back or
 * look the widget up again.
 */
#include "ui/widgets/WidgetsOfRoot.h"

#include "ui/widgets/pictures/UpdateCamera.h"
#include "ui/widgets/scroll/MVUIScrollView.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"
#include "ui/widgets/windows/MVUILifeLast.h"
#include "ui/widgets/windows/MVUIWindow.h"
#include "ui/widgets/windows/ViewBase.h"

using Engine::Component;
using Engine::Node;

Component* WidgetsOfRoot::AddUpdateCamera(Node& cameraNode) {
  return cameraNode.Add<UpdateCamera>();
}

Component* WidgetsOfRoot::AddImgText(Node& node) {
  return node.Add<MVUIImgText>();
}

Component* WidgetsOfRoot::AddLifeLast(Node& root) {
  return root.Add<MVUILifeLast>();
}

void WidgetsOfRoot::AddLateUpdate(Component& lifeLast, Component& object) {
  // The cast is unchecked: lifeLast must be an MVUILifeLast, such as AddLifeLast returns, or the
  // behaviour is undefined.
  static_cast<MVUILifeLast&>(lifeLast).AddLateUpdate(object);
}

void WidgetsOfRoot::RemoveLateUpdate(Component& lifeLast, Component& object) {
  static_cast<MVUILifeLast&>(lifeLast).RemoveLateUpdate(object);
}

Component* WidgetsOfRoot::GetOrAddWindow(Node& window) {
  return window.GetOrAdd<MVUIWindow>();
}

void WidgetsOfRoot::SortWithWindow(Node& window) {
  window.GetOrAdd<MVUILayerAdapter>()->FollowWindow();
}

void WidgetsOfRoot::ShowByLayer(Node& window) {
  MVUIWindow::SetAdaptLayerTempShow(&window, true);
  if (!MVUIWindow::IsHiddenByLayer(window)) return;
  // A view on the window's own node takes the call in place of the static function, so only one of
  // the two runs.
  if (auto* view = window.Get<ViewBase>()) return view->SetAdaptLayerShow(&window, true);
  MVUIWindow::SetAdaptLayerShow(&window, true);
}

Node* WidgetsOfRoot::FindWindowAbove(Node& node) {
  const MVUIWindow* window = node.GetAbove<MVUIWindow>();
  return window ? &window->GetNode() : nullptr;
}

void WidgetsOfRoot::AddEffectToClip(Node& maskNode, Node& effect) {
  // A mask node without a scroll view is left alone, and the effect with it.
  if (auto* view = maskNode.Get<MVUIScrollView>()) view->AddEffectToClip(effect);
}
