// What scripts do to the items of a list view: adding, changing, replacing and removing them.

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/device/Log.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/list/HeldRows.h"
#include "ui/widgets/list/MVUIListView.h"

using Engine::Value;
using Widgets::ListItem;

// Gives the records of one operation their data, callback and hash: from a list of values, or from their positions.
class MVUIListView::ItemSource {
 public:
  ItemSource(MVUIListView& list, Values dataList, SetItemFunc onSetItem, GetHashFunc onGetHash)
      : m_list(&list),
        m_dataList(std::move(dataList)),
        m_onSetItem(std::move(onSetItem)),
        m_onGetHash(std::move(onGetHash)) {}
  // The function id is looked up while the source is made, before Operate gets the operation.
  ItemSource(MVUIListView& list, int32_t setItemFuncId, Texts hashList, Indices hashIdxList)
      : m_list(&list),
        m_onSetItem(list.m_setItemList.Get(setItemFuncId)),
        m_hashList(std::move(hashList)),
        m_hashIdxList(std::move(hashIdxList)) {}

  int32_t DataCount() const { return static_cast<int32_t>(m_dataList.size()); }

  // `order` counts the items of the operation; `position` is the item's index in its list.
  void Describe(MVUIListViewItem& item, int32_t order, int32_t position) {
    // A source without values has a DataCount of 0, so each of its items is by index and has its
    // position as data.
    item.isByIndex = order >= DataCount();
    item.data = item.isByIndex ? Value(position) : m_dataList[order];
    // Without a new callback a record keeps the one it has, which matters when ChangeItem
    // describes an existing item.
    if (m_onSetItem) item.onSetItem = m_onSetItem;
    // Comes after the data is set, because the hash callback is given that data.
    item.hash = m_onGetHash ? m_list->m_operations.Call(m_onGetHash, item.data) : NextHash(position);
  }

  ListItem Make(Widgets::ListItemKind& kind, bool isStaticSize, int32_t order, int32_t position) {
    ListItem item = MakeRecord(kind, isStaticSize);
    Describe(*item, order, position);
    return item;
  }

  static ListItem MakeRecord(Widgets::ListItemKind& kind, bool isStaticSize) {
    ListItem item = std::make_shared<MVUIListViewItem>();
    // The record holds only the kind's address, so the kind has to outlive it.
    item->kind = &kind;
    item->isStaticSize = isStaticSize;
    return item;
  }

 private:
  // The indices count from 1 and are used up in order. With {2, 5} and hashes {"a", "b"}, position
  // 1 gets "a", position 4 gets "b" and the others get an empty hash. An index that is never met
  // holds back all behind it, so positions must be asked for in the order of the indices.
  std::string NextHash(int32_t position) {
    const bool isDue =
        m_nextHash < std::min(m_hashList.size(), m_hashIdxList.size()) && m_hashIdxList[m_nextHash] == position + 1;
    return isDue ? m_hashList[m_nextHash++] : std::string();
  }

  MVUIListView* m_list;
  Values m_dataList;
  SetItemFunc m_onSetItem;
  GetHashFunc m_onGetHash;
  Texts m_hashList;
  Indices m_hashIdxList;
  size_t m_nextHash = 0;
};

// Adding

void MVUIListView::Append(ListItems& list, ItemSource& source, const std::string& itemName, bool isStaticSize,
                          int32_t count) {
  if (count < 1) return;
  Widgets::CheckItemCount(list.size(), count);
  InitPool();
  Widgets::ListItemKind& kind = m_nodes.KindOf(itemName);
  for (int32_t i = 0; i < count; ++i) {
    // The order starts at 0 in each call, while the position runs on with the list: on an empty
    // list, counts of 2 and 3 give positions 0 to 1 and then 2 to 4.
    list.push_back(source.Make(kind, isStaticSize, i, static_cast<int32_t>(list.size())));
  }
}

// The new records wait in m_nextItemList; the current list and its layout are not touched here.
void MVUIListView::AddItems(std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem,
                            GetHashFunc onGetHash) {
  Operate([=, this, source = ItemSource(*this, std::move(dataList), onSetItem, onGetHash)]() mutable {
    Append(m_nextItemList, source, itemName, isStaticSize, source.DataCount());
  });
}

void MVUIListView::AddItemsByIndex(Texts itemNameList, std::vector<bool> isStaticSizeList, Indices numList,
                                   int32_t setItemFuncId, Texts hashList, Indices hashIdxList) {
  const size_t count = Widgets::CommonLength({{"itemNameList", itemNameList.size()},
                                              {"isStaticSizeList", isStaticSizeList.size()},
                                              {"numList", numList.size()}});
  // All groups share one source, so its place in the hash list carries over from one group to the
  // next.
  Operate([=, this, source = ItemSource(*this, setItemFuncId, std::move(hashList), std::move(hashIdxList))]() mutable {
    for (size_t i = 0; i < count; ++i) Append(m_nextItemList, source, itemNameList[i], isStaticSizeList[i], numList[i]);
  });
}

void MVUIListView::AddItemsByIndexOneType(std::string itemName, bool isStaticSize, int32_t num, int32_t setItemFuncId,
                                          Texts hashList, Indices hashIdxList) {
  AddItemsByIndex({std::move(itemName)}, {isStaticSize}, {num}, setItemFuncId, std::move(hashList),
                  std::move(hashIdxList));
}

void MVUIListView::AddExtraItems(std::string itemName, bool isStaticSize, Values dataList, SetItemFunc onSetItem,
                                 GetHashFunc onGetHash) {
  Operate([=, this, source = ItemSource(*this, std::move(dataList), onSetItem, onGetHash)]() mutable {
    // These go straight into the current list. They come behind all that is laid out, so no layout
    // has to be taken back.
    Append(m_itemList, source, itemName, isStaticSize, source.DataCount());
    // Forced, because with an unchanged scroll position the update could return early and leave
    // the content at its old size.
    UpdateViewRect(true);
  });
}

void MVUIListView::AddExtraItemsByIndex(std::string itemName, bool isStaticSize, int32_t dataNum, int32_t setItemFuncId,
                                        Texts hashList, Indices hashIdxList) {
  Operate([=, this, source = ItemSource(*this, setItemFuncId, std::move(hashList), std::move(hashIdxList))]() mutable {
    Append(m_itemList, source, itemName, isStaticSize, dataNum);
    UpdateViewRect(true);
  });
}

// Copies, because an animated refresh removes the old record of an item without a hash while it adds the new one.
void MVUIListView::RestoreItem() {
  Operate([this] {
    for (const ListItem& item : m_itemList) {
      // Only what describes the item is copied; the copy starts without a node and without a
      // measured size.
      const ListItem& copy = m_nextItemList.emplace_back(ItemSource::MakeRecord(*item->kind, item->isStaticSize));
      copy->data = item->data;
      copy->isByIndex = item->isByIndex;
      copy->onSetItem = item->onSetItem;
      copy->hash = item->hash;
    }
  });
}

// Changing

void MVUIListView::ChangeItem(int32_t idx, ItemSource& source) {
  if (!HasIndex(idx)) return Engine::Log::Error("Error: MVUIListView.UpdateItem idx out of range");
  MVUIListViewItem& item = *m_itemList[idx];
  // Describe overwrites both, and the check for a hold needs the item as it was before.
  const Value data = item.data;
  const std::string hash = item.hash;
  source.Describe(item, 0, idx);
  Widgets::EndHoldOfOther(idx, {item.kind->itemName, hash, &data, &item.trans}, Listed(m_itemList), m_operations);
  item.hasSetItem = item.isMeasured = false;
  // Items behind this point are not laid out yet; they are filled and measured with the new data
  // when the layout reaches them.
  if (idx > m_calculatedItemIdx) return;
  if (item.trans) item.trans->SetName(MVUIUtils::RemoveParam(item.trans->Name()));
  // A new size would move all items behind this one. An item of static size leaves the layout as
  // it is.
  if (!item.isStaticSize) SetDirtyLayoutFrom(idx, true);
  UpdateViewRect(true);
  if (item.isShown) SetItemValue(idx, false);  // an animation may be showing it on its way out of the window
  RedirectPreview();
}

void MVUIListView::UpdateItem(int32_t idx, Value data, SetItemFunc onSetItem, GetHashFunc onGetHash) {
  // The single value makes DataCount 1, so order 0 takes that value and not the position.
  Operate([=, this, source = ItemSource(*this, Values{std::move(data)}, onSetItem, onGetHash)]() mutable {
    ChangeItem(idx, source);
  });
}

void MVUIListView::UpdateItemByIndex(int32_t idx, int32_t setItemFuncId, std::string hash) {
  // The hash index counts from 1: for idx 4 it is 5, which NextHash matches against position 4.
  Operate([=, this, source = ItemSource(*this, setItemFuncId, Texts{std::move(hash)}, Indices{idx + 1})]() mutable {
    ChangeItem(idx, source);
  });
}

void MVUIListView::Replace(const Indices& idxs, ItemSource& source, const std::string& itemName, bool isStaticSize) {
  // Copies the pointers, so that the replaced records live on until their held rows have been
  // handed over.
  const ListItems before = m_itemList;
  // Count() stands for "nothing replaced", since no valid index reaches it.
  int32_t first = Count();
  for (int32_t i = 0; i < std::ssize(idxs); ++i) {
    if (!HasIndex(idxs[i])) {
      Engine::Log::Error("Error: index out of range");
      // The order still moves on, so values stay with their indices: in a list of three, {0, 99,
      // 2} with a, b, c puts a at 0 and c at 2.
      continue;
    }
    m_itemList[idxs[i]] = source.Make(m_nodes.KindOf(itemName), isStaticSize, i, idxs[i]);
    first = std::min(first, idxs[i]);
  }
  if (first == Count()) return;
  // Has to come before SetDirtyLayoutFrom, which takes back the nodes of the items it drops from
  // the layout.
  const Widgets::HeldRows heldRows = HandOverHeld(before, m_itemList);
  SetDirtyLayoutFrom(first, true);
  UpdateViewRect(true);
  Settle(heldRows);
  RedirectPreview();
}

void MVUIListView::ReplaceItems(Indices idxs, std::string itemName, bool isStaticSize, Values dataList,
                                SetItemFunc onSetItem, GetHashFunc onGetHash) {
  if (idxs.size() != dataList.size()) Engine::Log::Error("Error: idxs and dataList has different size");
  // Of three indices and two values the first two pairs are used. Left in, the third index would
  // get an item whose data is its position.
  idxs.resize(std::min(idxs.size(), dataList.size()));
  Operate([=, this, source = ItemSource(*this, std::move(dataList), onSetItem, onGetHash)]() mutable {
    Replace(idxs, source, itemName, isStaticSize);
  });
}

// Hash indices have to follow the order of idxs. For idxs {4, 1} they are {5, 2}; given as {2, 5},
// item 4 would get no hash and item 1 the first one.
void MVUIListView::ReplaceItemsByIndex(Indices idxs, std::string itemName, bool isStaticSize, int32_t setItemFuncId,
                                       Texts hashList, Indices hashIdxList) {
  Operate([=, this, source = ItemSource(*this, setItemFuncId, std::move(hashList), std::move(hashIdxList))]() mutable {
    Replace(idxs, source, itemName, isStaticSize);
  });
}

void MVUIListView::RemoveItems(Indices idxs) {
  Operate([this, idxs = std::move(idxs)]() mutable {
    // Checked inside the operation, against the list as it is when the removal runs.
    std::erase_if(idxs, [this](int32_t idx) { return !HasIndex(idx); });
    if (idxs.empty()) return;
    // Done while the old records are still in place, because the layout rewinds to the item before
    // the smallest index, and the nodes behind it are returned.
    SetDirtyLayoutFrom(std::ranges::min(idxs), true);
    // Emptying the slots first keeps the other indices valid and lets an index occur twice: {1, 3,
    // 1} in a list of five leaves the old items 0, 2 and 4.
    for (const int32_t idx : idxs) m_itemList[idx] = nullptr;
    std::erase(m_itemList, nullptr);
    UpdateViewRect(true);
    RedirectPreview();
  });
}

void MVUIListView::SetItemAlpha(int32_t idx, float alpha) {
  Engine::Node* node = HasIndex(idx) ? m_itemList[idx]->trans.Get() : nullptr;
  // The alpha is set on the node and not kept in the record; an item without a node is passed
  // over.
  if (node) node->GetOrAdd<Engine::CanvasGroup>()->SetAlpha(alpha);
}

MVUIListView::Indices MVUIListView::GetIdxList(std::string_view name) const {
  Indices found;
  for (int32_t i = 0; i < Count(); ++i) {
    // Searches the current list only, so items that AddItems has put aside are not found.
    if (m_itemList[i]->kind->itemName == name) found.push_back(i);
  }
  return found;
}
