/*
 * Hands out nodes by name and takes them back for reuse. Init fills the table of kinds from the
 * parent's children: the first of a name becomes its template, later ones go to its free list.
 * GetItem takes the newest free copy or clones the template, and AddItem puts a node back. Names
 * pass through KeyOf, except in TransHasDestroyed. Nodes may be destroyed elsewhere while the pool
 * still lists them, so the lookups test for that.
 */
#include "worldmap/borders/MapItemPool.h"

#include <algorithm>
#include <functional>
#include <iterator>

#include "assets/resources/ResMgr.h"
#include "core/scene/NodeSearch.h"
#include "core/text/Parameters.h"
#include "engine/content/Instantiate.h"
#include "engine/device/Log.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Activity.h"
#include "worldmap/map/MVMapUtil.h"

namespace {

bool IsMissingMapItem(Engine::Node* item) {
  return IsTransNull(item) || Engine::IsDoomed(*item);
}

}  // namespace

void MapItemPool::Init(Node& parent, int32_t /*itemTypeCount*/, int32_t itemCount) {
  m_item_count = itemCount;
  m_kinds.Clear();
  m_up_to_lower_dic.Clear();
  m_parent_trans = &parent;
  const std::vector<Engine::Ref<Node>> children(parent.Children().begin(), parent.Children().end());
  for (const Engine::Ref<Node>& child : children) {
    // The template is chosen first, so AddItem recognises the same node and merely hides it. In
    // the other order it would land in the free list as well.
    AddTempItem(child);
    AddItem(child);
  }
}

// Caches the lower-case form of each spelling: "Tree" and "tree" take two entries here but lead to
// one kind.
const std::string& MapItemPool::KeyOf(std::string_view name) {
  if (const std::string* key = m_up_to_lower_dic.Find(name)) return *key;
  return m_up_to_lower_dic.Add(std::string(name), Engine::ToLower(name));
}

void MapItemPool::AddTempItem(Node* item) {
  if (IsMissingMapItem(item)) return;
  Kind& kind = m_kinds[KeyOf(item->Name())];
  // A template that has been destroyed gives way to the next node of its name.
  if (IsMissingMapItem(kind.original)) kind.original = item;
}

void MapItemPool::AddItem(Node* item, int32_t, int32_t) {
  if (IsMissingMapItem(item)) return;
  RemoveParamList(item);
  MVMapUtil::StopActionMove(*item);
  Kind& kind = m_kinds[KeyOf(item->Name())];
  if (kind.original.Get() == item) return item->SetActive(false);
  // An item returned twice must not be listed twice, or two callers would be given the same node.
  if (kind.free.Has(*item)) return;
  // With a bound of 10 and ten free copies, the eleventh is destroyed instead of kept.
  if (m_can_remove && std::ssize(kind.free.All()) >= m_item_count) return Engine::Destroy(item);
  kind.free.Add(*item);
}

bool MapItemPool::HasItem(std::string_view name) {
  Kind* kind = m_kinds.Find(KeyOf(name));
  if (!kind) return false;
  // Drops dead copies from the end until a live one is last, so GetItem can take the last one
  // unchecked right after a true result.
  while (Node* last = kind->free.Last()) {
    if (!IsMissingMapItem(last)) return true;
    kind->free.Remove(*last);
  }
  return !IsMissingMapItem(kind->original);
}

Engine::Node* MapItemPool::GetItem(std::string_view name, bool activeAllChildren) {
  if (!HasItem(name)) {
    Engine::Log::Error("[Error, GetItem !m_item_dict.ContainsKey:" + KeyOf(name));
    return nullptr;
  }
  Kind& kind = m_kinds.At(KeyOf(name));
  Engine::Ref<Node> item;
  if (Node* last = kind.free.Last()) {
    item = last;
    kind.free.Remove(*last);
  } else {
    item = Engine::Instantiate(*kind.original, m_parent_trans);
  }
  if (m_parent_trans) item->SetParent(m_parent_trans);
  activeAllChildren ? MVUI::SetActive(true, item) : MVUI::SetActiveSelf(true, item);
  item->SetName(name);
  item->SetLocalPosition({});
  item->SetLocalScale(Engine::Vector3::One);
  return item;
}

// A snapshot, because hiding an item runs hooks, which may use the pool.
std::vector<Engine::Ref<Engine::Node>> MapItemPool::IdleItems() {
  std::vector<Engine::Ref<Node>> items;
  for (auto& [name, kind] : m_kinds) {
    std::ranges::copy_if(kind.free.All(), std::back_inserter(items), std::not_fn(&IsMissingMapItem));
    // Unlike the copies, the template goes in untested, so callers must check for null.
    items.push_back(kind.original);
  }
  return items;
}

void MapItemPool::SetOtherDeactive() {
  for (Node* item : IdleItems()) {
    if (item) item->SetActive(false);
  }
}

void MapItemPool::SetOtherPosition(float x, float y, float z) {
  for (Node* item : IdleItems()) {
    if (item) item->SetPosition({x, y, z});
  }
}

void MapItemPool::ClearAllItem() {
  for (auto& [name, kind] : m_kinds) {
    // Templates stay, so GetItem can go on cloning.
    for (Node* item : kind.free.All()) Engine::Destroy(item);
    kind.free = {};
  }
}

void MapItemPool::TransHasDestroyed(std::string_view objectPath) {
  // Without a separator, find_last_of gives npos, and npos + 1 wraps to 0, which keeps the whole
  // path. "a/b/tree" gives "tree".
  m_kinds.Remove(objectPath.substr(objectPath.find_last_of("/\\") + 1));
}

void MapItemPool::PoolDeleteCallbackRegister(std::string_view poolType) {
  if (delete_obj_call_back.IsEmpty()) {
    // The weak pointer keeps the registered callback from prolonging the pool's life; once the
    // pool is gone, the call does nothing.
    delete_obj_call_back = [self = weak_from_this()](const std::string& path) {
      if (const std::shared_ptr<MapItemPool> pool = self.lock()) pool->TransHasDestroyed(path);
    };
  }
  ResMgr::AddDeleteCallback(poolType, delete_obj_call_back);
}
