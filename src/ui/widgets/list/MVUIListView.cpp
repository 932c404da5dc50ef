// The life of a list view and its full refresh. The window is in ListWindow.cpp, the operations on items in
// ListOperations.cpp.

#include "ui/widgets/list/MVUIListView.h"

#include <algorithm>
#include <optional>

#include "core/text/Parameters.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/list/HeldRows.h"
#include "ui/widgets/list/ItemMatching.h"

using Engine::Axis;
using Engine::Node;
using Engine::Vector2;

namespace {

std::shared_ptr<IListViewLayout> MakeListLayout(bool isOneRow) {
  if (isOneRow) return std::make_shared<ListViewHorizontalLayout>();
  return std::make_shared<ListViewFlowLayout>();
}

}  // namespace

// The base class sets itself up first. AutoScroll is read just this once here, so a later change
// to it does not reach DynamicClipEffect by this way.
void MVUIListView::OnCreated() {
  MVUIScrollView::OnCreated();
  DynamicClipEffect = AutoScroll;
}

void MVUIListView::OnStart() {
  moved.Add(this, [this](Vector2) { Operate([this] { FollowScroll(); }); });
}

void MVUIListView::OnLateFrame() {
  MVUIScrollView::OnLateFrame();
  // `moved` stays silent when a jump, which has taken the window along, is undone within the same frame.
  if (m_layout && !IsDestroyed()) Operate([this] { FollowScroll(); });
}

void MVUIListView::OnDisabled() {
  KillAllItemAnim();
  MVUIScrollView::OnDisabled();
}

void MVUIListView::AddUIRecycleListener(Component& listener, Component& component) {
  if (!dynamic_cast<IMVUIRecycleListener*>(&listener)) {
    throw Engine::ArgumentError("The recycle listener is no IMVUIRecycleListener.");
  }
  // Climbs from the component to the direct child of the content, which is the item's node, and
  // ties the listener to that one. A component that lies outside the content reaches the root and
  // is passed over without an error.
  for (const Node* node = &component.GetNode(); node->Parent(); node = node->Parent()) {
    if (node->Parent() == content) return m_nodes.AddRecycleListener(listener, *node);
  }
}

// Setting up

void MVUIListView::InitPool() {
  if (m_nodes.IsReady()) return;
  EnsureInitUseMoveActive(GetNode());
  m_nodes.Init(*content, UseMoveActive);
}

Vector2 MVUIListView::AddIntoItemCache(Node& node) {
  node.MakeRect().SetAnchorMin(GetAnchorWithRevert());
  node.Rect()->SetAnchorMax(GetAnchorWithRevert());
  const MVUILayout* layout = node.Get<MVUILayout>();
  return layout ? layout->GetRealMargin(ViewPortSize()) : Vector2();
}

void MVUIListView::InitPanelAndLayout() {
  // The flag is cleared as it is read, so later refreshes leave the content's anchors and size
  // alone until something sets it again.
  if (std::exchange(m_needUpdatePanelLayout, false)) {
    SetupContentAnchor(true);
    content->Rect()->SetSizeDelta(ViewPortSize());
  }
  InitPool();
  m_nodes.BeginRefresh(UseMoveActive);

  // The size is kept from the first layout on, because the viewport may have shrunk since. If a
  // viewport of 600 that shrank to 200 were measured again, 200 would become the limit and the
  // list could not grow back.
  if (!m_layout || originSize == Vector2()) originSize = ViewPortSize();
  if (!m_layout) m_layout = MakeListLayout(direction == Direction::Horizontal);
  // The layout counts from the side where the items start. With HorizontalRevert, a left padding
  // of 10 and a right one of 30 reach it as 30 and 10, while `padding` itself stays as it was set.
  RectVector fromStart = padding;
  if (HorizontalRevert) std::swap(fromStart.left, fromStart.right);
  if (VerticalRevert) std::swap(fromStart.top, fromStart.bottom);
  m_layout->InitLayout(originSize, fromStart);
  m_layout->maxColumn = MaxColumn;
  m_layout->autoShrinkWidth = AutoShrinkWidth;
  m_isLayoutReady = true;
}

void MVUIListView::EnsureLayout() {
  if (!m_isLayoutReady) InitPanelAndLayout();
}

void MVUIListView::SetLayoutManager(std::shared_ptr<IListViewLayout> layout) {
  // The layout is captured by value because the operation may have to wait. The next
  // InitPanelAndLayout sets it up, or makes one to suit the direction if it is null.
  m_operations.Run([this, layout = std::move(layout)] {
    SetDirtyLayoutFrom(0, false);
    m_layout = layout;
    m_isLayoutReady = false;
    m_curSafeArea = {-1, -1};
  });
}

// The full refresh

void MVUIListView::UpdateView(bool resetPos, bool needAnim) {
  Operate([=, this] { Refresh(resetPos, needAnim); });
}

void MVUIListView::Refresh(bool resetPos, bool needAnim) {
  // Running animations end first, since they work on the items and nodes that are about to be
  // exchanged.
  KillAllItemAnim();
  const Widgets::HeldRows heldRows = HandOverHeld(m_itemList, m_nextItemList);
  std::optional<Widgets::ItemMatching> matching;
  if (needAnim && !resetPos) {
    // The matching compares both lists, so it has to be made before they are exchanged below,
    // while the shown nodes and the last laid out index still belong to the old one.
    matching.emplace(m_itemList, m_calculatedItemIdx, m_nodes.Shown(), m_nextItemList);
    // Removed items are loosened before the shown nodes go back, as they still need theirs to
    // shrink away. The callback of the remove animation returns each node at its end.
    for (const ListItem& item : matching->Removed()) m_nodes.Loosen(item);
    m_nodes.ReturnShownAfter(-1);
  }
  // The new items move in and leave m_nextItemList empty for the next round. A refresh to which
  // nothing was added therefore empties the list.
  const ListItems previous = std::exchange(m_itemList, std::exchange(m_nextItemList, {}));
  if (!resetPos) KeepSizes(previous);
  KeepPreviewed(previous);
  SetDirtyLayoutFrom(0, false);
  InitPanelAndLayout();

  if (resetPos) {
    // An automatic scroll that went on would carry the content away from the start again.
    StopAutoScroll();
    SetContentPosition({});
    m_curSafeArea = m_lastScrollPos = {};
    m_lastViewPortOffset = 0;
  }
  CalculateCacheDis();
  UpdateViewRect(true);
  Settle(heldRows);
  RedirectPreview();
  // An item that moves out of the window needs a place to glide to, so the layout goes on as far
  // as the last one that moves.
  if (matching) VirtualLayoutToIndex(matching->LastMovedIndex());
  if (AutoShrinkWidth) UpdateAutoShrinkWidth();
  if (AutoShrinkHeight) UpdateAutoShrinkHeight();
  // Comes after both shrinks, because it compares the content with the final size of the viewport.
  if (AutoShrinkWidth || AutoShrinkHeight) UpdateAutoScroll();
  m_operations.Call(m_onRefresh);

  if (matching) {
    // A matching exists only without `resetPos`, so the other branch is the animated return to the
    // start, where all shown items slide in.
    CalculateAndPlayUpdateItemAnim(*matching);
  } else if (needAnim) {
    PlayAnim(newAnim, MVUIListViewAnimType::New, m_nodes.Shown());
  }
  UpdateClip();
}

void MVUIListView::UpdateAutoShrinkWidth() {
  const float widest = m_layout->MaxWidth();
  const bool scrollsSideways = ScrollsAlong(Axis::Horizontal);
  // With an original width of 400, items 300 wide give 300. Items 500 wide give 400 if the list
  // scrolls sideways, as the rest can be scrolled to, and otherwise 500. Without any width yet it
  // stays 400.
  const float width = widest > 0 && !(scrollsSideways && widest > originSize.x) ? widest : originSize.x;
  if (ViewPortWidth() != width) View().Rect()->SetSizeDelta({width, ViewPortHeight()});
  if (!scrollsSideways && ContentWidth() != width) content->Rect()->SetSizeDelta({width, ContentHeight()});
}

void MVUIListView::UpdateAutoShrinkHeight() {
  const float height = std::min(ContentHeight(), originSize.y);
  if (ViewPortHeight() == height) return;
  View().Rect()->SetSizeDelta({ViewPortWidth(), height});
  // Another height changes how far the list may scroll, so the position is brought back within the
  // limits.
  SetContentPosition(GetClampContentPos(ContentPosition()));
}

void MVUIListView::UpdateAutoScroll() {
  for (const Axis axis : Widgets::kBothAxes) {
    // A content of 900 in a viewport of 600 leaves 300 to scroll and can be dragged; one of equal
    // size can't. Without AutoScroll the flags stay as they are.
    if (AutoScroll && ScrollsAlong(axis)) DragFlag(axis) = Widgets::Along(axis, ContentSize() - ViewPortSize()) > 0;
  }
}

// Animations

void MVUIListView::InitAnim(MVUIListViewAnim& anim) const {
  anim.direction = direction;
  anim.horizontalRevert = HorizontalRevert;
  anim.verticalRevert = VerticalRevert;
  anim.viewTrans = &View();
  anim.contentTrans = content;
  anim.Init();
}

// Fills an empty field with the default animation, which is made once and shared by all such
// fields. What is set on it through one field thus holds for the others too.
MVUIListViewAnim& MVUIListView::AnimOr(std::shared_ptr<MVUIListViewAnim>& chosen) {
  if (!chosen && !m_defaultAnim) {
    m_defaultAnim = std::make_shared<MVUIListViewAnimDefault>();
    InitAnim(*m_defaultAnim);
  }
  if (!chosen) chosen = m_defaultAnim;
  return *chosen;
}

void MVUIListView::SetHorizontalAnimValue(float delay, int32_t maxIdx) {
  // An animation of another class has no such values, and the call then does nothing.
  if (auto* anim = dynamic_cast<MVUIListViewAnimDefault*>(&AnimOr(newAnim))) {
    anim->horizontalAnimDelay = delay;
    anim->maxAnimIdx = maxIdx;
  }
}

void MVUIListView::PlayAnim(std::shared_ptr<MVUIListViewAnim>& chosen, MVUIListViewAnimType type,
                            const ListItems& items, MVUIListViewAnim::FinishCallback onFinish) {
  AnimOr(chosen).Begin(type, items, std::move(onFinish));
  m_playingAnims.push_back(chosen);
}

void MVUIListView::CalculateAndPlayUpdateItemAnim(const Widgets::ItemMatching& matching) {
  const ListItems added = matching.Added(m_nodes.Shown()), moving = matching.Moved(m_nodes.Shown());
  // Those that glide out of the window need a node on their way.
  for (const ListItem& item : moving) {
    if (SetItemValue(item->displayIndex, true)) m_nodes.Show(item, item->displayIndex);
  }
  PlayAnim(addAnim, MVUIListViewAnimType::Add, added);
  PlayAnim(moveAnim, MVUIListViewAnimType::Move, moving);
  // What still shows them is soon another item's, which would get their taps.
  for (const ListItem& item : matching.Removed()) {
    if (item->trans) item->trans->GetOrAdd<Engine::CanvasGroup>()->takesHits = false;
  }
  PlayAnim(removeAnim, MVUIListViewAnimType::Remove, matching.Removed(),
           {this, [this](const ListItem& item) { m_nodes.ReturnItemTrans(item); }});
}

void MVUIListView::KillAllItemAnim() {
  // The list is emptied before the first animation stops, so whatever a stop sets off can't change
  // the vector during the loop. An animation shared by several fields may be in it more than once.
  for (const auto& anim : std::exchange(m_playingAnims, {})) anim->StopAllAnim();
}

void MVUIListView::StopAnim(MVUIListViewItem& item) {
  for (const auto& anim : m_playingAnims) anim->StopAnim(item);
}

// Previews in an editor

void MVUIListView::SetEditorItems(std::string_view itemConfig) {
  if (HasContent()) editorItemList = Widgets::ReadEditorItems(itemConfig, *content);
}

void MVUIListView::AlignTemplateItem() {
  if (!HasContent() || content->ChildCount() == 0) return;
  SetupContentAnchor(false);
  content->Rect()->SetSize(ViewPortSize());
  Draggable(true);
  // A layout of its own keeps the preview from disturbing m_layout and its rows.
  const std::shared_ptr<IListViewLayout> layout = MakeListLayout(direction != Direction::Vertical);
  layout->InitLayout(ContentSize(), padding);
  layout->maxColumn = MaxColumn;
  int32_t index = 0;
  UiRoot::ForEachChild(*content, [&](Node& child) {
    MVUIListViewItem item;
    // Sets the anchors as well, so it has to come before the position below, which is relative to
    // them. Margin and rectangle must be known before OnLayout places the item.
    item.margin = AddIntoItemCache(child);
    item.rect = child.Rect()->Rect();
    item.trans = &child;
    layout->OnLayout(index++, item);
    child.Rect()->SetAnchoredPosition(GetItemPos(item, child.Rect()->Pivot()));
    UpdateItemLayout(item);
  });
}

void MVUIListView::TestSetItem(Node& trans, const Engine::Value&, int32_t idx) {
  // The index goes before whatever the name already holds: "[2]row" becomes "[3][2]row" after a
  // second call with 3.
  trans.SetName(AddParam(idx) + trans.Name());
}
