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
class ItemMatching;
}

// A scroll view for lists of any length. Items are records; only those inside a window around the viewport have a node,
// which a callback fills. Items are laid out as the window reaches them, so the content grows while the list scrolls, and
// a frame costs the same for 100 items and for 100,000.
//
//   local id = list:AddSetItemFunc(function(row, index) ... end)
//   list:AddItemsByIndexOneType("row", true, #mails, id)
//   list:UpdateView(true)
//
// Templates are the children that the content has at first. Where the items lie is up to an IListViewLayout, who holds a
// node up to ItemNodes. What a callback asks of its own list waits in an OperationQueue. Indices count from 0.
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

  RectVector padding;
  int32_t MaxColumn = 0;                                   // items in a row; 0 or less is no limit
  bool AutoShrinkWidth = false, AutoShrinkHeight = false;  // the viewport shrinks to its content
  bool AutoScroll = false;                                 // it can be dragged only while the content is larger
  Vector2 originSize;                                      // of the viewport, before it shrinks
  std::string itemPrefix;                                  // of the templates that are loaded on demand
  std::vector<EditorItem> editorItemList;
  std::shared_ptr<MVUIListViewAnim> newAnim, addAnim, moveAnim, removeAnim;  // the default one stands in for each

  const std::shared_ptr<IListViewLayout>& LayoutManager() const { return m_layout; }
  void SetLayoutManager(std::shared_ptr<IListViewLayout> layout);
  float ContentWidth() const { return ContentSize().x; }
  float ContentHeight() const { return ContentSize().y; }
  const Widgets::ListItems& Items() const { return m_itemList; }

  // The full refresh: the pending items take the place of the present ones.
  void UpdateView(bool resetPos) override { UpdateView(resetPos, false); }
  void UpdateView(bool resetPos, bool needAnim);

  // Pending items. Those that are added by count have their position as their data. The item at position p gets the next
  // of `hashList` when the next of `hashIdxList` is p + 1.
  void AddItems(std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem, GetHashFunc onGetHash);
  int32_t AddSetItemFunc(SetItemFunc func) { return m_setItemList.Add(std::move(func)); }
  void AddItemsByIndex(Texts itemNameList, std::vector<bool> isStaticSizeList, Indices numList, int32_t setItemFuncId,
                       Texts hashList = {}, Indices hashIdxList = {});
  void AddItemsByIndexOneType(std::string itemName, bool isStaticSize, int32_t num, int32_t setItemFuncId,
                              Texts hashList = {}, Indices hashIdxList = {});
  void RestoreItem();  // the present items become pending too

  // Changes of the present items, which show at once.
  void AddExtraItems(std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem,
                     GetHashFunc onGetHash);
  void AddExtraItemsByIndex(std::string itemName, bool isStaticSize, int32_t dataNum, int32_t setItemFuncId,
                            Texts hashList = {}, Indices hashIdxList = {});
  void UpdateItem(int32_t idx, Engine::Value data, SetItemFunc onSetItem, GetHashFunc onGetHash);
  void UpdateItemByIndex(int32_t idx, int32_t setItemFuncId, std::string hash);
  void ReplaceItems(Indices idxs, std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem,
                    GetHashFunc onGetHash);
  void ReplaceItemsByIndex(Indices idxs, std::string itemName, bool isStaticSize, int32_t setItemFuncId,
                           Texts hashList = {}, Indices hashIdxList = {});
  void RemoveItems(Indices idxs);
  void SetItemAlpha(int32_t idx, float alpha);
  Indices GetIdxList(std::string_view name) const;
  void SetReuseByHash() { m_nodes.reusesByHash = true; }

  // Scroll an item to the middle of the viewport. PreviewTrans fills item after item until a node has that name; asked
  // by one of the list's callbacks, its result only tells whether a shown node has it.
  void PreviewIndex(int32_t idx, bool immediate, Action onFinish, Vector2 offset = {}, float duration = -1);
  bool PreviewTrans(std::string_view transName, bool immediate, Action onFinished, Vector2 offset);
  bool PreviewTrans(Engine::Node* targetTrans, bool immediate, Action onFinished, Vector2 offset);
  bool PreviewTrans(std::string_view transName, bool immediate, Action onFinished, float offset) override;
  bool PreviewTrans(Engine::Node* targetTrans, bool immediate, Action onFinished, float offset) override;
  void ScrollTo(Vector2 pos) override;
  bool IsPreviewIndex(int32_t idx, Vector2 border = {}) const;  // whether the item is in view
  void SetDragInViewCallback(int32_t idx, Engine::Callback<void(bool)> callback);
  void SetSize(Vector2 size) override;

  void InitAnim(MVUIListViewAnim& anim) const;
  void SetHorizontalAnimValue(float delay, int32_t maxIdx);

  void AddUIRecycleListener(Component& listener, Component& component) override;
  void RemoveUIRecycleListener(Component& listener) override { m_nodes.RemoveRecycleListener(listener); }

  // For previews in an editor.
  void SetEditorItems(std::string_view itemConfig);
  void AlignTemplateItem();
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
  void OnScroll();
  void UpdateViewRect(bool forceUpdate);
  float ClampOffset(float scrolled, Vector2 viewSize);
  void ReleaseOutside(const Engine::Rectangle& window);
  bool Fill(const Engine::Rectangle& window);
  void CalculateCacheDis();

  // Items.
  bool OnLayoutItem(int32_t idx);
  Vector2 GetItemPos(const MVUIListViewItem& item, Vector2 pivot) const;
  bool SetItemValue(int32_t idx, bool updateLayout);
  void UpdateItemLayout(MVUIListViewItem& item);
  void VirtualLayoutToIndex(int32_t idx);
  void VirtualLayoutToRect(const Engine::Rectangle& rect);
  void SetPanelSize();
  void SetDirtyLayoutFrom(int32_t dirtyIndex, bool updateLayoutManager);
  void Append(ListItems& list, ItemSource& source, const std::string& itemName, bool isStaticSize, int32_t count);
  void Replace(const Indices& idxs, ItemSource& source, const std::string& itemName, bool isStaticSize);
  void ChangeItem(int32_t idx, ItemSource& source);
  void Preview(int32_t idx, bool immediate, const Action& onFinish, Vector2 offset, float duration);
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

  CacheDistances m_distances;
  Vector2 m_lastScrollPos, m_lastViewSize;
  float m_lastViewPortOffset = 0;
  Vector2 m_curSafeArea{-1, -1};  // between these two offsets the window stays

  std::shared_ptr<MVUIListViewAnim> m_defaultAnim;
  std::vector<std::shared_ptr<MVUIListViewAnim>> m_playingAnims;  // scripts may replace the fields meanwhile
  Engine::Callback<void(bool)> m_onDragInView;
  int32_t m_dragInViewItemIndex = -1;
};
