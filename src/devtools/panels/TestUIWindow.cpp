/*
 * Fills the widgets of a previewed window with editor items and keeps its layout up to date.
 * OnCreated takes the first child as the window and fills its tabs, grids, marquees and plain
 * lists. The first frame builds the render tree and marks containers dirty, so that they are laid
 * out at once. Each later frame updates the tree if something in it is dirty, then refreshes the
 * scroll views if that happened or their own content is dirty, and finally refills the plain
 * lists.
 */
#include "devtools/panels/TestUIWindow.h"

#include <algorithm>
#include <typeinfo>
#include <utility>

#include "core/settings/ConfigUtil.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "ui/legacy/list/MVListView.h"
#include "ui/legacy/widgets/MVGrid.h"
#include "ui/legacy/widgets/MVList.h"
#include "ui/legacy/widgets/MVMarquee.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "ui/widgets/older/RenderContainer.h"
#include "worldmap/looks/URPBaseCamera.h"

using Engine::Node;
using MaVo::Xml2Prefab::RenderTree;
using MaVo::Xml2Prefab::RenderUtil;

namespace {

// Filling one widget may destroy others, such as those in the items of a list.
template <class Widget, class Action>
void ForEachWidget(const Node& root, const Action& action) {
  for (Widget* widget : root.GetAllBelow<Widget>()) {
    if (!widget->IsDestroyed()) action(*widget);
  }
}

void ShowEditorTabs(const Node& root) {
  ForEachWidget<MVTabGroup>(root, [](MVTabGroup& group) {
    if (!group.m_under_controller) group.UseEditorActiveName();
  });
}

// The items of a list take turns in showing each of their looks.
void FillPreviewItem(Node* item, Engine::Value, int32_t index) {
  // The item index wraps round the tabs: with three tabs, item 4 shows tab 4 % 3 = 1. Groups
  // without tabs are skipped first, which also keeps the divisor from being 0.
  ForEachWidget<MVTabGroup>(*item, [index](MVTabGroup& group) {
    if (group.m_under_controller || group.m_trans_list.empty()) return;
    if (const Node* tab = group.m_trans_list[index % group.m_trans_list.size()]) group.Active(tab->Name());
  });
}

void RefillPlainLists(const Node& window) {
  ForEachWidget<Legacy::PlainList>(window, [](Legacy::PlainList& list) {
    list.UseEditorItems(FillPreviewItem);
    list.UpdateView();
  });
}

// Searches depth first and stops at the first dirty node. A tree entry may lack a node, but its
// children are still searched.
bool IsTreeDirty(const RenderTree& tree) {
  return (tree.m_node && tree.m_node->m_is_dirty) ||
         std::ranges::any_of(tree.m_child_list, [](const auto& child) { return IsTreeDirty(*child); });
}

// One generation of scroll views and list views. Only the first refresh scrolls to the start, so that later ones leave
// the view where the developer has dragged it.
template <class ScrollView, class ListView>
void RefreshScrollViews(const Node& window, bool wasLaidOut, bool isFirst) {
  // Compares the exact type, so a view of a class derived from ScrollView doesn't trigger the
  // refresh by itself.
  const auto hasDirtyContent = [](const ScrollView* view) {
    return typeid(*view) == typeid(ScrollView) &&
           std::ranges::any_of(view->GetNode().template GetAllBelow<RenderContainer>(), &RenderContainer::m_is_dirty);
  };
  if (!wasLaidOut && std::ranges::none_of(window.GetAllBelow<ScrollView>(), hasDirtyContent)) return;
  // The lists get their items before the scroll views update, so that the update works on the
  // filled content.
  ForEachWidget<ListView>(window, [](ListView& list) { list.UseEditorItems(FillPreviewItem); });
  ForEachWidget<ScrollView>(window, [isFirst](ScrollView& view) {
    view.UpdateView(isFirst);
    ShowEditorTabs(view.GetNode());
  });
}

}  // namespace

void TestUIWindow::OnCreated() {
  ConfigUtil::Init();
  // Without a child `m_window_trans` stays null, and OnFrame then does nothing.
  if (GetNode().ChildCount() == 0) return;
  m_window_trans = GetNode().Child(0);
  ShowEditorTabs(GetNode());
  ForEachWidget<MVGrid>(*m_window_trans, [](MVGrid& grid) { grid.UseEditorItems(); });
  ForEachWidget<MVMarquee>(*m_window_trans, [](MVMarquee& marquee) {
    marquee.UseEditorItems();
    marquee.UpdateView(1, -1);
  });
  RefillPlainLists(*m_window_trans);
  if (const Node* camera = m_window_trans->Find("UICamera")) m_camera = camera->Get<Engine::Camera>();
}

void TestUIWindow::OnFrame() {
  if (!m_window_trans) return;
  // Set anew in each frame, so a change made elsewhere doesn't last.
  if (m_camera) URPBaseCamera::SetCameraRenderType(*m_camera, Engine::CameraRenderType::Base);
  const bool isFirst = std::exchange(m_isFirstFrame, false);
  // Must come before the dirty check, so that the containers marked here are laid out in this same
  // frame.
  if (isFirst) BuildTree();

  const bool isDirty = m_tree && IsTreeDirty(*m_tree);
  if (isDirty) RenderUtil::UpdateUI(*m_tree, true);
  // `isFirst` is part of the condition because a window without a tree is never dirty, yet its
  // scroll views need their first refresh.
  RefreshScrollViews<MVScrollView, MVListView>(*m_window_trans, isDirty || isFirst, isFirst);
  RefreshScrollViews<MVScrollView2, MVListView2>(*m_window_trans, isDirty || isFirst, isFirst);
  RefillPlainLists(*m_window_trans);
}

void TestUIWindow::BuildTree() {
  m_tree = RenderUtil::GenerateRenderTree(*m_window_trans);
  for (RenderContainer* container : m_window_trans->GetAllBelow<RenderContainer>(true)) {
    // Lists and grids lay their items out themselves.
    const Node& node = container->GetNode();
    const bool isInItem = node.GetAbove<MVListView>(true, true) || node.GetAbove<MVListView2>(true, true) ||
                          node.GetAbove<MVGrid>(true, true);
    if (!isInItem) container->m_is_dirty = true;
  }
}
