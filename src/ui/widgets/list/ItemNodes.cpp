/*
 * Passes the nodes of a list view from item to item. GetItemTrans prefers the item's own node,
 * then the pooled one kept under its key, then a parked one, then whatever the templates supply.
 * Show, CacheItem and ReturnItemTrans make a node shown, parked or pooled, and rows that the
 * player holds are set aside in m_held instead of being pooled. The flags isShown and inCache
 * mirror membership in the shown and parked lists, so flag and list must change together, as they
 * do in Loosen.
 */
#include "ui/widgets/list/ItemNodes.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/device/Guarded.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/list/HeldRows.h"
#include "ui/widgets/pointer/IMVUIRecycler.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"
#include "ui/widgets/windows/MVUIWindow.h"

using Engine::Component;
using Engine::Node;

namespace Widgets {
namespace {

// Undoes what an animation or SetItemAlpha did to a copy of the template.
void ResetLook(Node& node, const Node* templateNode) {
  // The alpha goes back to 1 whatever the template has, but takesHits follows the template's group
  // and is true when it has none.
  if (Engine::CanvasGroup* group = node.Rect()->parts.group) {
    const auto* original = templateNode ? templateNode->Get<Engine::CanvasGroup>() : nullptr;
    group->SetAlpha(1);
    group->takesHits = !original || original->takesHits;
  }
  node.SetLocalScale(Engine::Vector3::One);
}

}  // namespace

void ItemNodes::Init(Node& content, bool hidesByMoving) {
  m_templateNum = content.ChildCount();
  m_templates.Init(content, hidesByMoving);
  UiRoot::ForEachChild(content, [&](const Node& child) { TemplateOf(KindNamed(child.Name())); });
  // The layer adapter multiplies the orders of the copies by this spacing again.
  UiRoot::ForEach<Engine::Canvas>(content, UiRoot::Scope::All, [](Engine::Canvas& canvas) {
    canvas.SetSortingOrder(canvas.SortingOrder() / MVUIWindow::CANVAS_SPACING);
  });
}

// The first mention of a name creates its kind, which stays without a template until TemplateOf
// finds one.
ListItemKind& ItemNodes::KindNamed(const std::string& itemName) {
  ListItemKind& kind = m_kinds[itemName];
  kind.itemName = itemName;
  return kind;
}

Node* ItemNodes::TemplateOf(ListItemKind& kind) {
  // A failed search is not remembered, so the next call tries again.
  if (!kind.templateNode) {
    kind.templateNode = m_templates.Find(kind.itemName, m_owner.ItemPrefix());
    kind.margin = kind.templateNode ? m_owner.AddIntoItemCache(*kind.templateNode) : Engine::Vector2();
  }
  return kind.templateNode;
}

Node* ItemNodes::GetItemTrans(const ListItem& item, int32_t index) {
  if (item->trans) {
    // A parked item gets its own node back, still filled.
    if (item->inCache) Loosen(item);
    return item->trans;
  }
  ReturnItemTrans(item);  // its node may have been destroyed while it was shown, parked or animated
  if (!TemplateOf(*item->kind)) return nullptr;
  const bool hasOwn = m_templates.HasSpareOf(item->kind->itemName, HashOf(*item, index));
  Node* parked = hasOwn ? nullptr : TakeParked(*item->kind);
  // Has to be asked before TakePooled, which may use up the last spare.
  const bool isReused = parked || m_templates.HasSpare(item->kind->itemName);
  const Engine::Ref<Node> node = parked ? parked : TakePooled(*item, index);
  if (node && isReused) TellRecycled(*node);
  // Tested after TellRecycled, whose listeners may have destroyed the node.
  if (!node) return nullptr;
  ResetLook(*node, item->kind->templateNode);
  node->Rect()->SetAnchoredPosition(item->pos);
  item->trans = node;
  item->hasUpdateLayout = false;
  return item->trans;
}

Node* ItemNodes::TakeParked(ListItemKind& kind) {
  // The node parked last goes first, and rows that the player holds are passed over. A holder
  // whose node was destroyed is dropped on the way, and the search goes on.
  for (size_t i = kind.parked.size(); i-- > 0;) {
    const ListItem holder = kind.parked[i];
    if (IsHeld(holder->trans)) continue;
    kind.parked.erase(kind.parked.begin() + static_cast<std::ptrdiff_t>(i));
    holder->inCache = false;
    if (Node* node = std::exchange(holder->trans, nullptr)) {
      node->SetName(kind.itemName);
      return node;
    }
  }
  return nullptr;
}

Node* ItemNodes::TakePooled(const MVUIListViewItem& item, int32_t index) {
  Node* node = m_templates.Take(item.kind->itemName, HashOf(item, index));
  MVUILayerAdapter::AdaptEffect(node);
  return node;
}

// An item without a hash of its own is known by its place.
std::string ItemNodes::HashOf(const MVUIListViewItem& item, int32_t index) const {
  // The newline keeps the key of place 7 apart from an item whose hash is 7.
  return reusesByHash && !item.hash.empty() ? item.hash : "\n" + std::to_string(index);
}

// The item must have its node already, since SetItemSibling uses it unchecked. The index is set
// before the search, which relies on the shown items being sorted by it; an item that is already
// shown is not inserted twice.
void ItemNodes::Show(const ListItem& item, int32_t index) {
  item->displayIndex = index;
  auto place = std::ranges::lower_bound(m_displayItemSet, index, {}, &MVUIListViewItem::displayIndex);
  if (!std::exchange(item->isShown, true)) place = m_displayItemSet.insert(place, item);
  SetItemSibling(place);
}

// Shown nodes follow the templates, in the order of their items.
void ItemNodes::SetItemSibling(ListItems::const_iterator shown) const {
  Node& node = *(*shown)->trans;
  // The node belongs right behind the nearest earlier item that still has one, or behind the
  // templates when there is none.
  const int32_t own = node.SiblingIndex();
  const auto earlier = std::find_if(std::make_reverse_iterator(shown), m_displayItemSet.crend(),
                                    [](const ListItem& item) { return item->trans != nullptr; });
  int32_t wanted = m_templateNum;
  if (earlier != m_displayItemSet.crend()) {
    const int32_t before = (*earlier)->trans->SiblingIndex();
    // Moving a node from the front shifts the others down. With the earlier node at 6, one that
    // comes from 3 wants 6, since the earlier one slides to 5, and one that comes from 8 wants 7.
    wanted = own < before ? before : before + 1;
  }
  if (own != wanted) node.SetSiblingIndex(wanted);
}

void ItemNodes::CacheItem(ListItem item, int32_t index) {
  if (item->inCache) return;
  Loosen(item);
  // An item whose node was destroyed is only loosened, as there is nothing to park.
  if (!item->trans) return;
  item->displayIndex = index;
  item->inCache = true;
  item->kind->parked.push_back(item);
}

// The item comes by value because a caller may pass an element of the very list that is erased
// from here.
void ItemNodes::Loosen(ListItem item) {
  if (std::exchange(item->isShown, false)) std::erase(m_displayItemSet, item);
  if (std::exchange(item->inCache, false)) std::erase(item->kind->parked, item);
}

void ItemNodes::ReturnItemTrans(ListItem item) {
  // The animation is stopped while the item still has its node.
  if (item->IsAnimating()) m_owner.StopAnim(*item);
  Loosen(item);
  item->hasSetItem = false;
  Node* node = std::exchange(item->trans, nullptr);
  // The node is filed under the place where it last stood, or under the hash, and GetItemTrans
  // asks for it by the same key.
  if (node) m_templates.GiveBack(item->kind->itemName, *node, HashOf(*item, item->displayIndex));
}

void ItemNodes::ReturnParkedAfter(int32_t index) {
  for (auto& [name, kind] : m_kinds) {
    // Runs backwards because Displace erases the item from this list, which leaves the lower
    // indices valid.
    for (size_t i = kind.parked.size(); i-- > 0;) {
      if (kind.parked[i]->displayIndex > index) Displace(kind.parked[i]);
    }
  }
}

void ItemNodes::ReturnShownAfter(int32_t index) {
  const auto first = std::ranges::upper_bound(m_displayItemSet, index, {}, &MVUIListViewItem::displayIndex);
  // Walks a copy, since Displace erases from the shown items.
  for (const ListItem& item : ListItems(first, m_displayItemSet.end())) Displace(item);
}

void ItemNodes::Displace(ListItem item) {
  // A node that was destroyed is not held, so Hold always gets an item with a node.
  IsHeld(item->trans) ? Hold(item) : ReturnItemTrans(item);
}

void ItemNodes::Hold(ListItem item) {
  if (item->IsAnimating()) m_owner.StopAnim(*item);
  Loosen(item);
  item->hasSetItem = false;
  item->trans->SetName(item->kind->itemName);
  // The row may go to another item, so it gets its template's name and a plain look, but it stays
  // where it is under the finger.
  ResetLook(*item->trans, item->kind->templateNode);
  m_held.push_back(item);
}

ListItems ItemNodes::FindHeld() const {
  ListItems found = m_held;
  const auto add = [&](const ListItems& items) {
    std::ranges::copy_if(items, std::back_inserter(found), [](const ListItem& item) { return IsHeld(item->trans); });
  };
  add(m_displayItemSet);
  for (const auto& [name, kind] : m_kinds) add(kind.parked);
  return found;
}

void ItemNodes::HandOver(const ListItem& before, const ListItem& now) {
  // Erased first, or Hold would list the item twice.
  std::erase(m_held, before);
  Hold(before);
  // The new record must not have a node yet, or that one would be lost here.
  now->trans = std::exchange(before->trans, nullptr);
  now->displayIndex = before->displayIndex;
  // The last entry is the old record that Hold has just added; the new one takes its place.
  m_held.back() = now;
}

void ItemNodes::AddRecycleListener(Component& listener, const Node& itemNode) {
  // A listener belongs to one node at a time, so adding it again moves it.
  RemoveRecycleListener(listener);
  m_recycleListeners[itemNode.Id()].emplace_back(&listener);
}

void ItemNodes::RemoveRecycleListener(const Component& listener) {
  for (auto& [node, listeners] : m_recycleListeners) {
    // Listeners that were destroyed are swept out along with the one that leaves.
    std::erase_if(listeners, [&](const Component* known) { return !known || known == &listener; });
  }
}

void ItemNodes::TellRecycled(const Node& node) {
  const auto found = m_recycleListeners.find(node.Id());
  if (found == m_recycleListeners.end()) return;
  // Over a copy: a listener may leave, or bring others in.
  Engine::ReusableList<Component> listeners;
  // Reversed, so the listener added last is told first.
  listeners->assign(found->second.rbegin(), found->second.rend());
  for (Component* listener : listeners) {
    // A listener told earlier in this loop may have destroyed this one.
    if (!listener || listener->IsDestroyed()) continue;
    Engine::Guarded([&] { dynamic_cast<IMVUIRecycleListener&>(*listener).OnUIRecycle(); });
  }
}

}  // namespace Widgets
