/*
 * Turns a batch of pending items into nodes below one panel. The adding calls fill m_itemDataList;
 * UpdateView moves that batch to m_curItemList, gets each item a node, fills it through its
 * callback, lays the panel out and gives the list the panel's size. Adding and refreshing both go
 * through m_operations, with lambdas that own copies of their arguments. A refresh with nothing
 * pending therefore empties the list, unless RestoreItem has copied the shown items back.
 */
#include "ui/widgets/groups/MVUIList.h"

#include <cmath>
#include <ranges>

#include "engine/scene/NodeRectangle.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/list/HeldRows.h"

using Engine::Node;
using Engine::Value;

namespace {

// A list closes its own node to the passes of others. Where that node is the panel, the list's own pass must still get
// in.
void LayOutListPanel(const Node& panel, const Node& list) {
  MVUILayout* layout = panel.Get<MVUILayout>();
  if (!layout) return;
  // The former value is put back, not simply true, because a panel apart from the list has a
  // setting of its own.
  const bool wasClosed = layout->ignoreChild;
  if (&panel == &list) layout->ignoreChild = false;
  layout->UpdateView();
  layout->ignoreChild = wasClosed;
}

}  // namespace

void MVUIList::OnCreated() {
  if (MVUILayout* layout = GetNode().Get<MVUILayout>()) layout->ignoreChild = true;
}

void MVUIList::AddItems(std::string itemName, std::vector<Value> dataList, SetItemFunc onInitItem) {
  m_operations.Run([=, this, dataList = std::move(dataList)] {
    for (const Value& data : dataList) m_itemDataList.push_back({itemName, data, onInitItem});
  });
}

void MVUIList::AddItemsByIndex(std::vector<std::string> itemNameList, std::vector<int32_t> numList,
                               int32_t setItemFuncId) {
  const size_t count = Widgets::CommonLength({{"itemNameList", itemNameList.size()}, {"numList", numList.size()}});
  for (size_t i = 0; i < count; ++i) AddItemsByIndexOneType(itemNameList[i], numList[i], setItemFuncId);
}

void MVUIList::AddItemsByIndexOneType(std::string itemName, int32_t num, int32_t setItemFuncId) {
  // The id is resolved at the call and not when the operation runs. Indices go on from what is
  // pending: after three items, two more get 3 and 4, both as data and as index.
  m_operations.Run([=, this, onInitItem = m_setItemList.Get(setItemFuncId)] {
    Widgets::CheckItemCount(m_itemDataList.size(), num);
    for (int32_t i = 0; i < num; ++i) {
      m_itemDataList.push_back({itemName, static_cast<int32_t>(m_itemDataList.size()), onInitItem});
    }
  });
}

void MVUIList::RestoreItem() {
  m_operations.Run([this] {
    // Name, data and callback are copied, but not the node. The copies go behind whatever is
    // already pending.
    for (const ItemData& item : m_curItemList) m_itemDataList.push_back({item.itemName, item.data, item.onInitItem});
  });
}

bool MVUIList::HasPanel() {
  return m_missing.Check(objectPanel ? objectPanel->Rect() : nullptr, *this, "objectPanel");
}

void MVUIList::UpdateView() {
  m_operations.Run([this] {
    if (HasPanel()) Rebuild();
  });
}

void MVUIList::Rebuild() {
  if (!m_templates.IsReady()) {
    EnsureInitUseMoveActive(GetNode());
    m_templates.Init(*objectPanel, UseMoveActive);
  }
  // This has to see the old nodes before RecycleItem takes them away from their items.
  const Widgets::HeldRows heldRows(Listed(m_curItemList), Listed(m_itemDataList), m_operations);
  RecycleItem();
  m_templates.BeginRefresh(UseMoveActive);
  // The last refresh may have shrunk the panel. Back at originWidth, the items wrap there and not
  // at the narrower width.
  if (autoShrinkWidth) objectPanel->Rect()->SetSizeDelta({originWidth, objectPanel->Rect()->SizeDelta().y});

  m_curItemList = std::exchange(m_itemDataList, {});
  for (int32_t i = 0; i < std::ssize(m_curItemList); ++i) {
    ItemData& item = m_curItemList[i];
    // Items are added without a node, so one that has a node here got it through heldRows. An item
    // without a template gets none and is skipped, but the items after it keep their indices.
    if (item.trans) {
      item.trans->SetName(item.itemName);
    } else if (m_templates.Find(item.itemName, itemPrefix)) {
      item.trans = m_templates.Take(item.itemName);
    }
    if (!item.trans) continue;
    item.trans->SetParent(objectPanel, false);
    item.trans->SetSiblingIndex(-1);
    FillItem(i);
  }
  heldRows.Settle(
      Listed(m_curItemList), [this](int32_t index) { FillItem(index); }, m_operations);
  LayOutListPanel(*objectPanel, GetNode());
  if (autoShrinkWidth) ShrinkPanel();
  MVUIUtils::SetSize(&GetNode(), objectPanel->Rect()->Size());
  for (const ItemData& item : m_curItemList) {
    if (Widgets::IsHeld(item.trans)) Widgets::KeepHold(*item.trans);
  }
}

Widgets::ListedItems MVUIList::Listed(std::vector<ItemData>& items) {
  return {static_cast<int32_t>(items.size()), [&items](int32_t index) {
            ItemData& item = items[index];
            return Widgets::ListedItem{item.itemName, {}, &item.data, &item.trans};
          }};
}

void MVUIList::FillItem(int32_t index) {
  const ItemData& item = m_curItemList[index];
  m_operations.Call(item.onInitItem, item.trans.Get(), item.data, index);
}

void MVUIList::RecycleItem() {
  for (ItemData& item : m_curItemList | std::views::reverse) {
    if (Node* node = std::exchange(item.trans, nullptr)) m_templates.GiveBack(item.itemName, *node);
  }
}

void MVUIList::ShrinkPanel() {
  constexpr float kNotWorthShrinking = 3;
  Engine::NodeRectangle& panel = *objectPanel->Rect();
  const float items = MVUIUtils::CalculateRelativeBounds(objectPanel, objectPanel, false, true, true).Size().x;
  // With an originWidth of 300, items of 298 leave a gap below 3 and the width stays 300; items of
  // 250.4 shrink it to 251, rounded up so that they still fit; items of 320 widen it to 320.
  const float width = originWidth - items < kNotWorthShrinking ? std::max(items, originWidth) : std::ceil(items);
  if (width == panel.Size().x) return;
  panel.SetSize({width, panel.SizeDelta().y});
  LayOutListPanel(*objectPanel, GetNode());
}

void MVUIList::SetEditorItems(std::string_view itemConfig) {
  if (HasPanel()) editorItemList = Widgets::ReadEditorItems(itemConfig, *objectPanel);
}

void MVUIList::EditorSetItemValue(Node& trans, const Value&, int32_t idx) {
  UiRoot::ForEach<MVUITabGroup>(trans, UiRoot::Scope::All, [&](MVUITabGroup& group) {
    if (group.tabList.empty()) return;
    // The index wraps around: with three tabs, item 4 shows tab 1. The check for an empty list
    // also prevents a division by zero.
    if (const Node* tab = group.tabList[static_cast<size_t>(idx) % group.tabList.size()]) group.Active(tab->Name());
  });
}
