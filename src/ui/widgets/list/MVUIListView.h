#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/MVUIEditorInterface.h"
#include "ui/widgets/list/ItemNodes.h"
#include "ui/widgets/list/ListViewLayouts.h"
#include "ui/widgets/list/MVUIListViewAnim.h"
#include "ui/widgets/list/OperationQueue.h"
#include "ui/widgets/pointer/IMVUIRecycler.h"

namespace Widgets {
class HeldRows;
class ItemMatching;
}  // namespace Widgets

// A scroll view for lists of any length. Items are records; only those inside a window around the viewport have a node,
// which a callback fills. Items are laid out as the window reaches them, so the content grows while the list scrolls,
// and a frame costs the same for 100 items and for 100,000.
//
//   local id = list:AddSetItemFunc(function(row, _, index) ... end)
//   list:AddItemsByIndexOneType("row", true, #mails, id)
//   list:UpdateView(true)
//
// Templates are the children that the content has at first. Where the items lie is up to an IListViewLayout, who holds
// a node up to ItemNodes. What a callback asks of its own list waits in an OperationQueue. Indices count from 0.
class MVUIListView final : public MVUIScrollView,
                           public IMoveActive,
                           public IMVUIRecycler,
                           public MVUIEditorInterface,
                           private Widgets::ItemNodes::Owner {
 public:
  using SetItemFunc = Widgets::SetItemFunc;
  using GetHashFunc = Engine::Callback<std::string(Engine::Value data)>;
  using Values = std::vector<Engine::Value>;
  using Indices = std::vector<int32_t>;
  using Texts = std::vector<std::string>;

  static void Describe(Engine::TypeInfo<MVUIListView>& type);

  // The free space between the content's edges and its items. Rows don't keep the right side free: they may pass that
  // edge by the left and the right padding together.
  RectVector padding;
  // The most items in a row; 0 or less is no limit. A row also ends where the width does, but a new one begins at each
  // multiple of this index all the same: with headings between the items leave it at 0. A ListViewHorizontalLayout has
  // a single row in any case.
  int32_t MaxColumn = 0;
  // The viewport shrinks to its content when that is smaller.
  bool AutoShrinkWidth = false, AutoShrinkHeight = false;
  // The list can be dragged only while its content is larger than the viewport.
  bool AutoScroll = false;
  // The size of the viewport before it shrinks.
  Vector2 originSize;
  // Stands in front of the names of templates that are loaded on demand.
  std::string itemPrefix;
  // What an editor shows in a preview of the list.
  std::vector<EditorItem> editorItemList;
  // How items move in an animated refresh: all of them when it scrolls back to the start, else those that are added,
  // that move and that are removed. The default animation stands in for a nil one.
  std::shared_ptr<MVUIListViewAnim> newAnim, addAnim, moveAnim, removeAnim;

  // Where the items lie: ListViewFlowLayout makes rows from the top down, ListViewHorizontalLayout a single row.
  const std::shared_ptr<IListViewLayout>& LayoutManager() const { return m_layout; }
  void SetLayoutManager(std::shared_ptr<IListViewLayout> layout);
  // The width of the content: in a single row that of the items that are laid out so far, else that of the viewport.
  float ContentWidth() const { return ContentSize().x; }
  // The height of the content: that of the items that are laid out so far, which grows while a long list scrolls, but
  // for a single row that of the viewport. After a refresh, items count as they were until they come into view.
  float ContentHeight() const { return ContentSize().y; }
  const Widgets::ListItems& Items() const { return m_itemList; }

  void UpdateView(bool resetPos) override { UpdateView(resetPos, false); }
  // The full refresh: the items that were added since the last one take the place of those that are shown. `resetPos`
  // scrolls back to the start; `needAnim`, which may be left out, lets all items slide in then, and otherwise lets them
  // grow in, move and shrink away.
  void UpdateView(bool resetPos, bool needAnim);

  // Adds an item for each value, to be shown by the next UpdateView. `itemName` is a template below the content;
  // `isStaticSize` says that all its items are as large as the template, which is much faster. `onSetItem(node, value,
  // index)` fills an item when it comes near the view. By the text that `onGetHash(value)` gives an animated refresh
  // knows an item again, and SetReuseByHash gives it the node that it had.
  void AddItems(std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem, GetHashFunc onGetHash);
  // Registers a function that fills items, called with (node, index, index), and returns its id for the operations with
  // ByIndex in their names. The index begins at 0. After RemoveItems only the last argument is the item's present
  // index. The list keeps the function as long as it lives, so register it once and not at each refresh.
  int32_t AddSetItemFunc(SetItemFunc func) { return m_setItemList.Add(std::move(func)); }
  // Adds items of several templates, to be shown by the next UpdateView: so many of each, one after the other. The
  // first three lists belong together. The item at position p has the next text of `hashList` when the next number of
  // `hashIdxList` is p + 1; it serves as in AddItems.
  void AddItemsByIndex(Texts itemNameList, std::vector<bool> isStaticSizeList, Indices numList, int32_t setItemFuncId,
                       Texts hashList = {}, Indices hashIdxList = {});
  // Adds `num` items of one template, to be shown by the next UpdateView. `setItemFuncId` is the id from
  // AddSetItemFunc, which fills them.
  void AddItemsByIndexOneType(std::string itemName, bool isStaticSize, int32_t num, int32_t setItemFuncId,
                              Texts hashList = {}, Indices hashIdxList = {});
  // Adds the items that are shown now, so that the next UpdateView keeps them. Call it before you add more.
  void RestoreItem();

  // Appends an item for each value at once, without a refresh. The parameters are those of AddItems.
  void AddExtraItems(std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem,
                     GetHashFunc onGetHash);
  // Appends `dataNum` items of one template at once, without a refresh.
  void AddExtraItemsByIndex(std::string itemName, bool isStaticSize, int32_t dataNum, int32_t setItemFuncId,
                            Texts hashList = {}, Indices hashIdxList = {});
  // Gives the item at an index (from 0) another value, and fills it anew when it is in view. Without `onSetItem` its
  // own function fills it.
  void UpdateItem(int32_t idx, Engine::Value data, SetItemFunc onSetItem, GetHashFunc onGetHash);
  // Fills the item at an index (from 0) anew when it is in view. Its own function does so, unless you pass another id
  // from AddSetItemFunc. The index takes the place of the value that AddItems gave it.
  void UpdateItemByIndex(int32_t idx, int32_t setItemFuncId, std::string hash);
  // Replaces the items at these indices (from 0) by others, also of another template, with a value for each.
  void ReplaceItems(Indices idxs, std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem,
                    GetHashFunc onGetHash);
  // Replaces the items at these indices (from 0) by others, also of another template.
  void ReplaceItemsByIndex(Indices idxs, std::string itemName, bool isStaticSize, int32_t setItemFuncId,
                           Texts hashList = {}, Indices hashIdxList = {});
  // Removes the items at these indices (from 0) at once. Those behind them move up and have lower indices from then on;
  // unknown indices are passed over.
  void RemoveItems(Indices idxs);
  // Sets how opaque the item at an index (from 0) is, from 0 to 1. One without a node, as most are out of view, stays
  // as it is.
  void SetItemAlpha(int32_t idx, float alpha);
  // The indices (from 0) of all items of that template.
  Indices GetIdxList(std::string_view name) const;
  // An item that comes into view gets the free node that last showed an item of the same hash, and not the one that
  // stood at its place.
  void SetReuseByHash() { m_nodes.reusesByHash = true; }

  // Scrolls the item at an index (from 0) to the middle of the viewport, at once or within `duration` seconds; -1 takes
  // the usual speed. `offset` moves it from the middle. `onFinish` runs when it is there.
  void PreviewIndex(int32_t idx, bool immediate, Action onFinish, Vector2 offset = {}, float duration = -1);
  // Scrolls the first item whose node has that name to the middle of the viewport, and fills item after item until it
  // appears. False when there is none. From within one of the list's own functions the search comes later, and the
  // result only tells whether a node in view has the name.
  bool PreviewTrans(std::string_view transName, bool immediate, Action onFinished, Vector2 offset);
  // Scrolls the first item whose node has this one's name to the middle of the viewport.
  bool PreviewTrans(Engine::Node* targetTrans, bool immediate, Action onFinished, Vector2 offset);
  bool PreviewTrans(std::string_view transName, bool immediate, Action onFinished, float offset) override;
  bool PreviewTrans(Engine::Node* targetTrans, bool immediate, Action onFinished, float offset) override;
  void ScrollTo(Vector2 pos) override;
  // Whether the item at an index (from 0) is in view. `border` makes the viewport larger, at its right and lower end.
  bool IsPreviewIndex(int32_t idx, Vector2 border = {}) const;
  // Called at each step of a drag with whether the item at an index (from 0) is in view.
  void SetDragInViewCallback(int32_t idx, Engine::Callback<void(bool)> callback);
  void SetSize(Vector2 size) override;

  // Gives an animation what it has to know of the list. Call it for each that you make yourself; the list does so only
  // for its default animation.
  void InitAnim(MVUIListViewAnim& anim) const;
  // The seconds between two items when a horizontal list slides in, and how many take part in that.
  void SetHorizontalAnimValue(float delay, int32_t maxIdx);

  // Tells a component of C++ whenever the item's node, in which `component` lies, is used for another item.
  void AddUIRecycleListener(Component& listener, Component& component) override;
  // Ends what AddUIRecycleListener began.
  void RemoveUIRecycleListener(Component& listener) override { m_nodes.RemoveRecycleListener(listener); }

  // The items of a preview in an editor: "1:3,2" is three of the first template and one of the second.
  void SetEditorItems(std::string_view itemConfig);
  // Places the templates as the list places its items, for an editor.
  void AlignTemplateItem();
  // For previews: puts the index in front of the node's name, as in "[2]row".
  static void TestSetItem(Engine::Node& trans, const Engine::Value& data, int32_t idx);

  void OnCreated() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 protected:
  void Dragged(Engine::PointerEvent& event) override;
  // A short list that can't be dragged still comes back to its place.
  bool IsLimitedAlong(Engine::Axis axis) const override {
    return MVUIScrollView::IsLimitedAlong(axis) || (AutoScroll && ScrollsAlong(axis));
  }

 private:
  using ListItem = Widgets::ListItem;
  using ListItems = Widgets::ListItems;
  class ItemSource;

  // The window reaches `preloadSize` ahead of the viewport and `backupSize` behind it. It stays as it is until the list
  // has scrolled by one of the safe distances.
  struct CacheDistances {
    float preloadSize = 0, forwardSafeDis = 0, backupSize = 0, backwardSafeDis = 0;
  };

  template <class Operation>
  void Operate(Operation operation) {
    m_operations.Run([this, operation = std::move(operation)]() mutable {
      if (HasContent()) operation();
    });
  }
  int32_t Count() const { return static_cast<int32_t>(m_itemList.size()); }
  bool HasIndex(int32_t idx) const { return idx >= 0 && idx < Count(); }

  // Setting up and refreshing.
  void InitPool();
  void InitPanelAndLayout();
  void EnsureLayout();
  void Refresh(bool resetPos, bool needAnim);
  void UpdateAutoShrinkWidth();
  void UpdateAutoShrinkHeight();
  void UpdateAutoScroll();
  MVUIListViewAnim& AnimOr(std::shared_ptr<MVUIListViewAnim>& chosen);
  void PlayAnim(std::shared_ptr<MVUIListViewAnim>& chosen, MVUIListViewAnimType type, const ListItems& items,
                MVUIListViewAnim::FinishCallback onFinish = {});
  void CalculateAndPlayUpdateItemAnim(const Widgets::ItemMatching& matching);
  void KillAllItemAnim();
  std::string_view ItemPrefix() const override { return itemPrefix; }
  Vector2 AddIntoItemCache(Engine::Node& node) override;
  void StopAnim(MVUIListViewItem& item) override;

  // The window.
  Engine::Axis WindowAxis() const;
  Engine::Rectangle WindowAt(float start, Vector2 viewSize) const;
  Vector2 WindowViewSize() const;  // as it is before it shrinks to its content
  void FollowScroll();
  void UpdateViewRect(bool forceUpdate);
  float ClampOffset(float scrolled, Vector2 viewSize);
  void ReleaseOutside(const Engine::Rectangle& window);
  void ScrollAlongWithItems(float by);
  bool Fill(const Engine::Rectangle& window);
  // The rows that the player holds.
  static Widgets::ListedItems Listed(const ListItems& items);
  Widgets::HeldRows HandOverHeld(const ListItems& before, const ListItems& now);
  void Settle(const Widgets::HeldRows& heldRows);
  void SettleHeldRows();
  void CalculateCacheDis();

  // Items.
  bool OnLayoutItem(int32_t idx);
  Vector2 GetItemPos(const MVUIListViewItem& item, Vector2 pivot) const;
  bool SetItemValue(int32_t idx, bool updateLayout);
  void UpdateItemLayout(MVUIListViewItem& item);
  bool HasOtherSize(const MVUIListViewItem& item) const;
  void PlaceFrom(int32_t idx);
  void KeepSizes(const ListItems& previous);
  void VirtualLayoutToIndex(int32_t idx);
  void VirtualLayoutToRect(const Engine::Rectangle& rect);
  void SetPanelSize();
  void SetDirtyLayoutFrom(int32_t dirtyIndex, bool updateLayoutManager);
  void Append(ListItems& list, ItemSource& source, const std::string& itemName, bool isStaticSize, int32_t count);
  void Replace(const Indices& idxs, ItemSource& source, const std::string& itemName, bool isStaticSize);
  void ChangeItem(int32_t idx, ItemSource& source);
  void Preview(int32_t idx, bool immediate, const Action& onFinish, Vector2 offset, float duration);
  bool IsPreviewedListed() const;
  void ShowPreviewed();
  Vector2 PreviewPosition();
  void FollowPreviewed();
  void KeepPreviewed(const ListItems& previous);
  void RedirectPreview();
  int32_t FindItemNamed(std::string_view name);

  ListItems m_itemList, m_nextItemList;
  Widgets::ItemNodes m_nodes{*this};
  Widgets::OperationQueue m_operations{*this};
  Widgets::CallbacksById<SetItemFunc> m_setItemList;

  std::shared_ptr<IListViewLayout> m_layout;
  bool m_isLayoutReady = false;
  bool m_needUpdatePanelLayout = true;
  int32_t m_calculatedItemIdx = -1;  // the last item that is laid out
  ListItem m_previewed;
  Vector2 m_previewOffset, m_previewTarget;

  CacheDistances m_distances;
  Vector2 m_lastScrollPos, m_lastViewSize;
  float m_lastViewPortOffset = 0;
  Vector2 m_curSafeArea{-1, -1};  // between these two offsets the window stays

  std::shared_ptr<MVUIListViewAnim> m_defaultAnim;
  std::vector<std::shared_ptr<MVUIListViewAnim>> m_playingAnims;  // scripts may replace the fields meanwhile
  Engine::Callback<void(bool)> m_onDragInView;
  int32_t m_dragInViewItemIndex = -1;
};
