/*
 * Passes the instances of a list's templates between its records and the pool. Acquire is the way
 * in: it looks in the pool and among the holders, and a success ends in Keep, which sorts the
 * record into the holders by index. TakeFromHolder relies on that order to find the giver that is
 * furthest behind. TakeHolders empties the list for the next generation, and Recycle then deals
 * with a record that is no longer shown.
 */
#include "ui/legacy/list/ListInstances.h"

#include <algorithm>

#include "engine/kit/KitPanel.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/list/HeldRows.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/UpdateView.h"

namespace Legacy {

using Engine::Node;
using Engine::Ref;

namespace {

// Makes the kit rebuild its draw calls for the node. That would end the typing in a row.
void Reactivate(Ref<Node> node) {
  // The reference is tested again after the deactivation, in case that has destroyed the node.
  if (!Widgets::IsHeld(node)) node->SetActive(false);
  if (node) node->SetActive(true);
}

// Undoes what an animation does beside moving.
void ResetLook(Node& node) {
  node.SetLocalScale({1, 1, 1});
  if (auto* panel = node.Get<Engine::KitPanel>()) panel->SetAlpha(1);
}

}  // namespace

// For a new panel all children count as known and the pool is set up from the panel itself. Later
// calls add only what Learn reports as new, and then forget the failed names, since a new child
// may be their template.
void ListInstances::Adopt(Node& panel) {
  if (m_item_pool.GetParent() != &panel) {
    m_known.assign(panel.Children().begin(), panel.Children().end());
    return m_item_pool.Init(&panel);
  }
  UiRoot::ForEachChild(panel, [&](Node& child) {
    if (Learn(&child)) m_item_pool.AddItem(&child);
  });
  m_unknownNames.clear();
}

// True when the node is new.
bool ListInstances::Learn(Node* node) {
  std::erase(m_known, nullptr);
  if (std::find(m_known.begin(), m_known.end(), node) != m_known.end()) return false;
  m_known.emplace_back(node);
  return true;
}

std::vector<ListItemPtr> ListInstances::TakeHolders() {
  m_unknownNames.clear();
  return std::exchange(m_holders, {});
}

// The record is erased first, so that it can't be listed twice. With holders 3, 5 and 9, record 7
// goes in before 9.
void ListInstances::Keep(const ListItemPtr& item) {
  item->m_trans->SetName(item->m_name);
  ResetLook(*item->m_trans);  // it may have been growing in
  std::erase(m_holders, item);
  m_holders.insert(std::ranges::upper_bound(m_holders, item->m_idx, {}, &ListItem::m_idx), item);
}

void ListInstances::KeepHolds() const {
  for (const ListItemPtr& item : m_holders) {
    if (Widgets::IsHeld(item->m_trans)) Widgets::KeepHold(*item->m_trans);
  }
}

bool ListInstances::Acquire(const ListItemPtr& item, bool isMovingForward) {
  if (item->m_trans) return true;
  std::erase(m_holders, item);  // a script may have destroyed its instance
  // A record that stays where it is keeps its instance through a refresh, and with it the finger that presses it.
  const bool hasOwn = m_item_pool.HasItemOf(item->m_name, item->m_idx);
  // Null means either that the pool keeps an instance for this very name and index, or that no
  // holder could give one up. Both cases go on to the pool.
  item->m_trans = hasOwn ? nullptr : TakeFromHolder(item->m_name, isMovingForward);
  if (!item->m_trans) item->m_trans = TakeFromPool(*item);
  if (item->m_trans) Keep(item);
  return item->m_trans;
}

Node* ListInstances::TakeFromHolder(const std::string& name, bool isMovingForward) {
  const auto count = std::ssize(m_holders);
  // Moving forward, holders 3 to 9 are tried from 3 upwards; moving backward, from 9 downwards.
  // Records in use and instances that the player holds are passed over.
  for (ptrdiff_t step = 0; step < count; ++step) {
    const auto holder = m_holders.begin() + (isMovingForward ? step : count - 1 - step);
    ListItem& giver = **holder;
    const bool isIdle = giver.m_status == ItemStatus::UnValue || giver.m_status == ItemStatus::CanReuse;
    if (!isIdle || !giver.m_trans || giver.m_name != name || Widgets::IsHeld(giver.m_trans)) continue;
    Node* instance = std::exchange(giver.m_trans, nullptr);
    giver.m_status = ItemStatus::Reusing;
    m_holders.erase(holder);
    ResetLook(*instance);
    return instance;
  }
  return nullptr;
}

Node* ListInstances::TakeFromPool(const ListItem& item) {
  if (m_unknownNames.contains(item.m_name)) return nullptr;
  Node* instance = m_item_pool.GetItem(item.m_name, item.m_idx, true);
  if (instance) {
    // Counted as known, or the next Adopt would take it for a new child and pool it while a record
    // still uses it.
    Learn(instance);
  } else {
    m_unknownNames.insert(item.m_name);
  }
  return instance;
}

void ListInstances::Fill(const ListItem& item, const Widgets::SetItemFunc& callback) {
  const Widgets::SetItemFunc& fill = callback ? callback : item.m_set_value_func;
  if (!fill || !item.m_trans) return;
  m_operations.Call(fill, item.m_trans.Get(), item.m_data, item.m_idx);
  // The callback may have destroyed the instance, and so may the layout below.
  if (!item.m_trans) return;
  if (item.m_trans->Get<RenderContainer>()) Widgets::LayOutContainers(*item.m_trans, false);
  if (m_item_pool.JudgeItemNeedForceDrawCall(item.m_idx, item.m_trans)) Reactivate(item.m_trans);
}

void ListInstances::ResetTransform(const ListItem& item) {
  if (!item.m_trans) return;
  item.m_trans->SetLocalPosition(item.m_position);
  ResetLook(*item.m_trans);
  Reactivate(item.m_trans);
}

void ListInstances::GiveBack(ListItem& item) {
  ResetTransform(item);
  m_item_pool.AddItem(std::exchange(item.m_trans, nullptr), true, item.m_idx);
  std::erase_if(m_holders, [&](const ListItemPtr& holder) { return holder.get() == &item; });
}

void ListInstances::Recycle(ListItem& item) {
  // Reading the animation also ends it. An instance that was shrinking away is destroyed; any
  // other gets its normal look back first, as its animation may have been cut short.
  if (std::exchange(item.m_anim_param.m_status, ItemAnimStatus::None) == ItemAnimStatus::Remove) {
    Engine::DestroyNow(item.m_trans);
  } else if (item.m_trans) {
    ResetLook(*item.m_trans);
    item.m_trans->SetActive(false);
    m_item_pool.AddItem(item.m_trans, true, item.m_idx);
  }
  item.m_trans = nullptr;
}

void ListInstances::DestroyAll() {
  for (const ListItemPtr& item : TakeHolders())
    m_item_pool.AddItem(std::exchange(item->m_trans, nullptr), true, item->m_idx);
  HideSpare();  // they last until the frame ends, and would count for the content's bounds
  m_item_pool.ClearAllItem();
}

}  // namespace Legacy
