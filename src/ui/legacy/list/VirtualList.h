#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/legacy/list/ListAnimations.h"
#include "ui/legacy/list/ListFlow.h"
#include "ui/legacy/scroll/ScrollViewBase.h"
#include "ui/widgets/list/HeldRows.h"

namespace Legacy {

// The list of MVListView and MVListView2. Every entry has a record, but only those in a window around the view have an
// instance. Scripts stage the next generation of records with AddItems and swap it in with UpdateView.
//
// Records are measured and placed lazily, from the anchored end up to five past the one that is needed. The window
// reaches 450 units ahead of the view and 150 behind it, and is refreshed only when the view leaves a stable area of
// 300 units. The kit takes the content's bounds from the instances that are active, so a constraint always follows a
// refresh.
//
// What a callback asks of the list in the middle of an operation runs when that has ended (OperationQueue).
class VirtualList {
 public:
  using Action = ScrollViewBase::Action;
  using FillFunc = Widgets::SetItemFunc;
  using HashFunc = Engine::Callback<std::optional<std::string>(Engine::Value)>;
  using Values = std::vector<Engine::Value>;

  // What the generations differ in.
  struct Traits {
    bool flowsInContentPanel;  // else in the container of the view's own node
    bool reportsImmediatePreview;
    EntryCurves& (*curves)();
  };

  VirtualList(ScrollViewBase& view, Traits traits) : m_view(view), m_traits(traits), m_operations(view) {}

  // Adds an item for each value, to be shown by the next UpdateView. `name` is a template below the content;
  // `is_static_size` says that all its items are as large as the template, which is much faster. `callback(node, value,
  // index)` fills an item when it comes near the view, with an index from 0. By the text that `hash_func(value)` gives
  // an animated refresh knows an item again.
  void AddItems(const std::string& name, bool is_static_size, const Values& data_list, FillFunc callback,
                HashFunc hash_func);
  // The full refresh: the items that were added since the last one take the place of those that are shown.
  // `re_position` scrolls back to the start; `need_anim` lets all items slide in then, and otherwise lets them grow in,
  // move and shrink away.
  void UpdateView(bool re_position, bool need_anim);
  // Appends an item for each value, without a refresh: one that lies in view may only appear when the list is scrolled.
  // The parameters are those of AddItems.
  void AddExtraItems(const std::string& name, bool is_static_size, const Values& data_list, FillFunc callback,
                     HashFunc hash_func);
  // Replaces the items at these indices (from 0) by others, also of another template. Fewer values than indices are an
  // error.
  void ReplaceItems(const std::vector<int32_t>& idxs, const std::string& name, bool is_static_size,
                    const Values& data_list, FillFunc callback, HashFunc hash_func);
  // Gives the item at an index (from 0) another value, and fills it anew when it is in view.
  void UpdateItem(int32_t idx, const Engine::Value& data, FillFunc callback, HashFunc hash_func);
  // Removes all items at once, but not those that wait for the next UpdateView.
  void ClearAllItems();
  // Says that the first `idx` items stay as large as they are in later refreshes, which makes those quicker.
  void SetReUseItemIdx(int32_t idx);
  // The indices (from 0) of all items of that template.
  std::vector<int32_t> GetIdxList(std::string_view name) const;
  void StageEditorItems(std::string_view text, const FillFunc& callback);  // in place of the staged records

  // Scrolls the item at an index (from 0), or the point at `offset` from its centre, to the middle of the view, at once
  // or in a movement. `finished` runs when it is there; an MVListView that scrolls at once doesn't call it. `duration`
  // is in seconds, below 0 by the distance; an MVListView ignores it.
  void PreviewIndex(int32_t idx, bool immediate, Action finished, Engine::Vector2 offset, float duration);
  // Scrolls the first item whose own node has that name to the middle of the view. False when there is none.
  bool PreviewTrans(std::string_view trans_name, bool immediate, Action finished, Engine::Vector2 offset);
  // Whether the item at an index (from 0) is in view. `border` makes the view larger, by a half at each side.
  bool IsPreviewIndex(int32_t idx, Engine::Vector2 border) const;
  // The greatest index (from 0) that is in view, and 0 when none is. `border` makes the view larger, by a half at each
  // side.
  int32_t GetMaxIdxInScreen(Engine::Vector2 border) const;

  // The seconds between two items when a horizontal list slides in, and how many take part in that.
  void SetHorizontalAnimValue(float delay, int32_t max_idx);
  // Called when the list has scrolled so far that it fills other items, with the index of the middle one of those that
  // are filled then.
  void SetCameraLeaveStableRectCallback(Engine::Callback<void(int32_t)> callback);
  // Called with true when a finger presses the list and with false when it goes up. Each call adds a function that
  // stays.
  void SetPressCallback(ScrollViewBase::PressListener callback);
  // The view calls CheckDragInView at each step of a drag.
  void WatchInView(int32_t idx, Engine::Callback<void(bool)> callback);
  void CheckDragInView() { m_in_view_callback(IsPreviewIndex(m_in_view_idx, {})); }

  // For the view's hooks.
  void Start();
  void LateFrame();
  void End();
  Engine::Bounds CalculateItemsBounds() const;  // extrapolated from the placed records

 private:
  using Items = std::vector<ListItemPtr>;

  int32_t Count() const { return static_cast<int32_t>(m_item_list.size()); }
  bool Has(int32_t index) const { return index >= 0 && index < Count(); }
  int32_t Clamped(int32_t index) const;
  // From an index to the rank that counts from the anchored end, and back.
  int32_t Turned(int32_t index) const { return m_view.m_drag_forward ? index : Count() - 1 - index; }
  ListAnimations::Stage AnimationStage() const;

  static Items MakeItems(const std::string& name, bool isStaticSize, std::span<const Engine::Value> values,
                         const FillFunc& callback, const HashFunc& hashOf);
  static void Append(const Items& items, Items& list);
  static Widgets::ListedItems Listed(const Items& items);
  void SwapGenerations(bool rePosition, bool isAnimated);
  void ShowGeneration(bool rePosition);
  void FillHeldOutOfView();
  void Keep(const Widgets::HeldRows& heldRows);
  void Settle(const Widgets::HeldRows& heldRows);
  static ListItemPtr Replace(ListItem& item, ListItem replacement);
  void Refill(const ListItemPtr& item, const FillFunc& callback);
  void Preview(int32_t index, bool immediate, const Action& finished, Engine::Vector2 offset, float duration);
  bool SearchAndPreview(const std::string& name, bool immediate, const Action& finished, Engine::Vector2 offset);

  // Placement and the window (ListWindow.cpp).
  void SetVirtualItem(const ListItemPtr& item);
  void Measure(ListItem& item);
  void ReadMeasures(ListItem& item);
  FlowFrame CurrentFrame() const;
  void GenerateItemsPlace(int32_t index);
  void PlaceUpTo(int32_t index);
  void PlaceAgain();
  Engine::Rectangle CalculateCameraViewRect(bool isFirst);
  void SetItemListByCameraPos(bool isFirst);
  void UpdateItemsView(const Engine::Rectangle& window);
  bool SetViewRectItem(const Engine::Rectangle& window, int32_t index);
  void Settle();
  void FollowView();

  ScrollViewBase& m_view;
  const Traits m_traits;
  Widgets::OperationQueue m_operations;
  ListInstances m_instances{m_operations};
  ListAnimations m_animations{m_instances};
  Widgets::HeldRows m_heldRows;

  Items m_item_list, m_item_temp_list;
  ItemsByHash m_item_hash_dict;
  std::vector<ItemMeasures> reuse_size_item_list;

  std::optional<ListFlow> m_flow;  // where the last pass ended; none when a size before that has changed
  int32_t m_generate_place_item_extreme_idx = -1;  // the furthest record that was placed
  bool m_hasChanged = false;                       // records were replaced or resized since the last frame
  Engine::Vector2 m_view_size;
  Engine::Rectangle m_camera_stable_rect;
  bool m_cur_drag_forward = false;
  int32_t m_view_center_idx = 0;

  Engine::Callback<void(int32_t)> m_camera_leave_stable_rect_callback;
  Engine::Callback<void(bool)> m_in_view_callback;
  int32_t m_in_view_idx = 0;
};

}  // namespace Legacy
