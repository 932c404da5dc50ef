/*
 * Forwards calls to the legacy widgets: tab and button groups, curve moves, counting labels,
 * viewports and drag relays. Each operation finds its node, takes the component from that node,
 * its parent or its subtree, or adds it, and leaves the real work to the component. For tabs, the
 * node found by path is passed to GroupOfTab, and the group on its parent is then told the tab's
 * name. The widgets hold the state, and none is kept here.
 */
#include "ui/facade/kit/OlderWidgets.h"

#include "core/scene/NodeSearch.h"
#include "engine/kit/KitDragRelay.h"
#include "engine/render/Camera.h"
#include "ui/legacy/list/MVListView.h"
#include "ui/legacy/motion/MVCurveMove.h"
#include "ui/legacy/motion/MVTweenLabel.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "ui/legacy/widgets/RestoreGrayColor.h"
#include "ui/root/paths/Searches.h"
#include "ui/root/paths/Subtree.h"

using Engine::Node;
using UiRoot::Scope;

namespace {

// The path is mentioned only if there is one: "SetTabGroup" gives "SetTabGroup trans null" for an
// empty path and "SetTabGroup trans null,path:{path}" otherwise. The braces stay in the text as a
// placeholder at this point.
std::string MissingTabMessage(const std::string& operation, std::string_view path) {
  return operation + (path.empty() ? " trans null" : " trans null,path:{path}");
}

// Lets a null tab through as null without a second report, so callers need to check only the
// group: a group that isn't null proves that the tab isn't either.
MVTabGroup* GroupOfTab(const Node* tab) {
  constexpr std::string_view noGroup = "SetTabGroup group null";
  return tab ? MVUI::Require<MVTabGroup>(tab->Parent(), noGroup, noGroup) : nullptr;
}

template <class Relay, class Target>
void RetargetRelays(const Legacy::ScrollViewBase& view, Node* root, Target* target) {
  // Without a root the view's content panel is searched, and if that is null too, nothing changes.
  if (!root) root = view.m_objects_panel_trans;
  // The target is written as it is, so a null one detaches the relays from their earlier target.
  if (root) UiRoot::ForEach<Relay>(*root, Scope::All, [target](Relay& relay) { relay.target = target; });
}

}  // namespace

void UiFacade::ClickGroupButton(Node& button) {
  constexpr std::string_view noGroup = "SetButtonGroup group null";
  if (auto* group = MVUI::Require<MVButtonGroup>(button.Parent(), noGroup, noGroup)) group->Click(button);
}

void UiFacade::SetButtonsGrey(Node& node, bool isGrey) {
  // Hidden buttons are passed over and keep the look they had, so they need another call once they
  // are shown.
  UiRoot::ForEach<RestoreGrayColor>(node, Scope::Active,
                                    isGrey ? &RestoreGrayColor::SetGray : &RestoreGrayColor::Reset);
}

void UiFacade::MoveAlongCurve(Node& node, const std::vector<Engine::Vector3>& points, float duration,
                              Engine::Callback<void()> onEnd) {
  // The component stays on the node, and a later call starts the same one again instead of adding
  // a second.
  node.GetOrAdd<MVCurveMove>()->Begin(points, duration, std::move(onEnd));
}

void UiFacade::CountOnLabel(Node& node, int32_t from, int32_t to, float scale, float duration) {
  node.GetOrAdd<MVTweenLabel>()->TweenNum(&node, from, to, scale, duration);
}

void UiFacade::SetViewCamerasActive(Node& view, bool active) {
  for (const char* name : {"UICamera", "view_camera"}) {
    // A view may have several nodes of either name, and each one found is switched.
    for (Node* camera : MVUINew::GetAllTrans(&view, name)) {
      // The search result can hold a node that has been destroyed, which must not be switched.
      if (!camera->IsDestroyed()) camera->SetActive(active);
    }
  }
}

Engine::KitDraggableCamera* UiFacade::FirstDraggableCamera(Node& node) {
  return node.GetBelow<Engine::KitDraggableCamera>();
}

void MVUI::SetTab(Node* root, std::string_view path) {
  const Node* tab = Locate(root, path, MissingTabMessage("SetTabGroup", path));
  if (MVTabGroup* group = GroupOfTab(tab)) group->Active(tab->Name());
}

void MVUI::SetTabSelf(Node* root, std::string_view path) {
  // A node that IsTransNull rejects is treated like one that wasn't found, so `tab` becomes null
  // and no group is touched.
  Node* found = GetTrans(root, path);
  const Node* tab = UiRoot::SubjectOf<UiRoot::SystemManner, Node>(IsTransNull(found) ? nullptr : found, path,
                                                                  MissingTabMessage("SetTabGroup", path), {});
  if (MVTabGroup* group = GroupOfTab(tab)) group->ActiveSelf(tab->Name());
}

std::string MVUI::GetTabActiveName(Node* root, std::string_view path) {
  const auto* group =
      Locate<MVTabGroup>(root, path, MissingTabMessage("GetTabActiveName", path), "GetTabActiveName group null");
  // Without a group the name is empty, so callers can't tell this from a group whose active name
  // is empty.
  return group ? group->ActiveTabName : "";
}

void MVUI::SetMVViewPortRect(Node* cameraRoot, std::string_view cameraPath, Node* topLeft, Node* bottomRight,
                             Node* root, std::string_view path) {
  auto* viewport = Locate<MVViewport>(root, path);
  if (!viewport) return;
  // A node that is found but has no Camera sets the source camera to null, unlike a missing node.
  // The two corners below are replaced in either case, even by null.
  if (const Node* source = GetTrans(cameraRoot, cameraPath)) viewport->sourceCamera = source->Get<Engine::Camera>();
  viewport->topLeft = topLeft;
  viewport->bottomRight = bottomRight;
}

void MVUI::SetScrollViewDragCamera(MVScrollView& view, Node* root) {
  // The camera is asked for once, at this call. If the view gets another one later, the relays
  // keep the old one until this runs again.
  RetargetRelays<Engine::KitCameraDragRelay>(view, root, view.GetDraggableCamera());
}

void MVUI::SetScrollView2DragScrollView(MVScrollView2& view, Node* root) {
  RetargetRelays<Engine::KitScrollDragRelay>(view, root, view.GetScrollView());
}

int32_t MVUI::GetMVListViewMaxIdxInScreen(const MVListView& list, Engine::Vector2 border) {
  return list.GetMaxIdxInScreen(border);
}
