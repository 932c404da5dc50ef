/*
 * Keeps hidden nodes for reuse in one list per key. The first entry of a list is the template,
 * which Pop copies but never hands out; the entries after it are spares. Prepare has to create the
 * list before Pop and Push can use its key, and Push puts an item back as the last spare. An
 * optional hash marks a spare, so that a caller can ask for the same node again.
 */
#include "ui/widgets/pool/MVUIPool.h"

#include <algorithm>
#include <utility>

#include "engine/content/Instantiate.h"
#include "engine/device/Log.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/layout/MVUILayout.h"

using Engine::Node;
using Engine::Ref;

namespace {

void ReportPoolMisuse(std::string_view what) {
  Engine::Log::Error("[MVUIPool] " + std::string(what));
}

void ReportUnknownKey(std::string_view operation, std::string_view key) {
  ReportPoolMisuse(std::string(operation) + " faild, can not find '" + std::string(key) + "' list");
}

// Moves x and y only and leaves the node active, so hiding by moving runs no enable or disable
// hooks. Coming back sets 0 and not the earlier place, so the caller has to position the item.
void SetMovedAway(Node& item, bool isAway) {
  if (auto* layout = item.Get<MVUILayout>()) layout->ignoreSelf = isAway;
  const float place = isAway ? -100 : 0;
  item.SetPosition({place, place, item.Position().z});
}

}  // namespace

void MVUIPool::Init(Node* parent, bool childrenAreItems, bool isMoveHide) {
  m_parent = parent;
  m_isMoveHide = isMoveHide;
  // Each child's name is its key. Of two children with the same name, the first becomes the
  // template and the second a spare.
  if (parent && childrenAreItems) UiRoot::ForEachChild(*parent, [&](Node& child) { Prepare(child.Name(), &child); });
}

bool MVUIPool::CanPrepare(std::string_view key, const Node* item) {
  if (key.empty()) {
    ReportPoolMisuse("can not prepare pool item by null key");
  } else if (!item) {
    ReportPoolMisuse("can not prepare null pool item");
  }
  return !key.empty() && item;
}

void MVUIPool::Prepare(std::string_view key, Node* item, uint32_t count) {
  if (!CanPrepare(key, item)) return;
  const std::string ownKey(key);  // it may be the item's name, which a hook may change
  PutAway(*item);
  PrepareFromOutside(ownKey, item, count);
}

// Leaves the item itself where it is and as visible as it is; only the copies are put away.
void MVUIPool::PrepareFromOutside(std::string_view key, Node* item, uint32_t count) {
  if (!CanPrepare(key, item)) return;
  m_itemTable[key].push_back({item, {}});
  // The item counts as one, so a count of 3 makes 2 copies. The test also keeps a count of 0 from
  // wrapping round to a huge unsigned number.
  AddCopies(std::string(key), item, count > 1 ? count - 1 : 0);
}

void MVUIPool::AddCopies(const std::string& key, Ref<Node> item, uint32_t count) {
  // Hooks that run while copies are made may destroy the item, so it is tested in each round, and
  // the list is looked up afresh for each copy.
  for (; count > 0 && item; --count) {
    Node* copy = Engine::Instantiate(*item, m_parent);
    if (!copy) continue;
    PutAway(*copy);
    m_itemTable[key].push_back({copy, {}});
  }
}

void MVUIPool::PutAway(Node& item) const {
  item.SetParent(m_parent);
  m_isMoveHide ? SetMovedAway(item, true) : item.SetActive(false);
}

Node* MVUIPool::Pop(std::string_view key, Hash hash) {
  if (key.empty()) {
    ReportPoolMisuse("can not pop item by null key");
    return nullptr;
  }
  std::vector<Entry>* entries = m_itemTable.Find(key);
  Ref<Node> item;
  if (entries && entries->size() > 1) {
    const auto hasHash = [&](const Entry& entry) { return entry.hash == hash; };
    auto taken = hash ? std::find_if(entries->begin() + 1, entries->end(), hasHash) : entries->end();
    // No spare has that hash, or none was asked for, so the last one is taken. With the template
    // and spares a, b and c, where a has hash "x", asking for "x" gives a, and asking for "y" or
    // nothing gives c.
    if (taken == entries->end()) --taken;
    item = taken->item;
    entries->erase(taken);
  }
  // Reached without spares, or when the spare taken was destroyed meanwhile.
  if (!item && entries && entries->front().item) item = Engine::Instantiate(*entries->front().item, m_parent);
  if (!item) {
    ReportUnknownKey("pop item", key);
    return nullptr;
  }
  item->SetName(key);
  // A pool that hides by SetActive doesn't show the item here; that is left to the caller.
  if (m_isMoveHide) SetMovedAway(*item, false);
  return item;
}

void MVUIPool::Push(std::string_view key, Node* item, Hash hash) {
  if (key.empty()) return ReportPoolMisuse("can not push item by null key");
  if (!item) return ReportPoolMisuse("can not push null item");
  std::vector<Entry>* entries = m_itemTable.Find(key);
  // An item with an unknown key is not taken in and stays as it is.
  if (!entries) return ReportUnknownKey("push item", key);
  // A hash marks at most one entry in the whole pool, the one pushed last. The earlier holder
  // stays as a plain spare.
  if (hash) ForgetHash(*hash);
  // Listed first: hiding runs hooks, which may clear the pool.
  entries->push_back({item, std::optional<std::string>(hash)});
  PutAway(*item);
}

void MVUIPool::ForgetHash(std::string_view hash) {
  for (auto& [key, entries] : m_itemTable) {
    for (Entry& entry : entries) {
      if (entry.hash == hash) entry.hash.reset();
    }
  }
}

Node* MVUIPool::GetTemplate(std::string_view key) const {
  const std::vector<Entry>* entries = m_itemTable.Find(key);
  if (!entries) ReportUnknownKey("Get Template", key);
  return entries ? entries->front().item.Get() : nullptr;
}

bool MVUIPool::HasUsableObj(std::string_view key, Hash hash) const {
  const std::vector<Entry>* entries = m_itemTable.Find(key);
  // A list of one holds just the template.
  if (!entries || entries->size() < 2) return false;
  const auto hasHash = [&](const Entry& entry) { return entry.hash == hash; };
  // Stricter than Pop: false means that Pop would hand out another spare, not that it would fail.
  return !hash || std::any_of(entries->begin() + 1, entries->end(), hasHash);
}

void MVUIPool::DeactiveItems() {
  // Collected first, because hiding runs hooks that may change the table during the loop.
  // Templates are hidden too.
  Engine::ReusableList<Node> shown;
  for (const auto& [key, entries] : m_itemTable) {
    for (const Entry& entry : entries) {
      if (entry.item && entry.item->IsActive()) shown->push_back(entry.item);
    }
  }
  for (Node* item : shown) item->SetActive(false);
}

void MVUIPool::SetOtherPosition() {
  for (const auto& [key, entries] : m_itemTable) {
    for (const Entry& entry : entries) {
      if (entry.item) SetMovedAway(*entry.item, true);
    }
  }
}

void MVUIPool::Clear(std::string_view key) {
  const std::vector<Entry>* entries = m_itemTable.Find(key);
  if (!entries) return ReportUnknownKey("clear items", key);
  // This includes the template, so the key is unknown until the next Prepare. Items that are
  // popped at the time are in no list and live on.
  for (const Entry& entry : *entries) Engine::Destroy(entry.item);
  m_itemTable.Remove(key);
}

void MVUIPool::ClearAll() {
  // Clear removes its key from the table, so the loop goes over the keys and not over the table.
  for (const std::string& key : m_itemTable.Keys()) Clear(key);
}

void MVUIPoolItem::Init(std::string_view key, ReturnCallback onReturn) {
  m_key = key;
  m_onReturn = std::move(onReturn);
}

void MVUIPoolItem::Return() {
  // Taken out before the call, so that a callback which runs Init again keeps the new one.
  const ReturnCallback onReturn = std::exchange(m_onReturn, {});
  if (!m_isDestroy) onReturn(m_key, &GetNode());
}
