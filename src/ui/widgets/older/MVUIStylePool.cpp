/*
 * Lends out style nodes from lists by key, all kept below one pool node. LoadStyle turns the file
 * name into a key and pops an item if there is one, else it tries to load the style. Prepare and
 * Push both end in Keep, which moves the item below the pool and lists it. Prepare has to come
 * first for a key: Push refuses one that has no list yet.
 */
#include "ui/widgets/older/MVUIStylePool.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "engine/content/Instantiate.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::Node;

namespace {

constexpr std::string_view kStylePoolName = "StylePool";

struct StylePoolState {
  Engine::Ref<MVUIStylePool> m_instance;
};

}  // namespace

MVUIStylePool* MVUIStylePool::instance() {
  Engine::Ref<MVUIStylePool>& pool = Engine::FreshState<StylePoolState>().m_instance;
  if (pool) return pool;
  MVUIManager::Init();
  // A pool node left from before goes at once, so that the new one is the only one of its name.
  Engine::DestroyNow(MVUIManager::root()->Find(kStylePoolName));
  Node* node = MVUIManager::CreateElement<Node>();
  node->SetName(kStylePoolName);
  node->SetPosition({20000, 0, 0});
  node->SetSiblingIndex(2);
  return pool = node->Add<MVUIStylePool>();
}

std::string MVUIStylePool::Name2Key(std::string_view fileName) {
  return Engine::Replace(fileName, "/", "@");
}

Node* MVUIStylePool::LoadStyle(std::string_view fileName, Node* parent) {
  const std::string key = Name2Key(fileName);
  if (Has(key)) return Pop(key, parent);
  Node* loaded = LoadPrefab(fileName, parent);
  if (loaded && cacheNewLoadItem) Prepare(key, loaded, 1, true);
  return loaded;
}

void MVUIStylePool::OnItemReturn(std::string_view fileName, Node* item) {
  // Only nodes with a Rect are taken back; others are logged and left as they are.
  if (!item || !item->Rect()) return Debuger::LogError("can not return Transform item to MVUIStylePool.");
  Push(Name2Key(fileName), item);
}

bool MVUIStylePool::Has(std::string_view key) const {
  const auto* items = m_itemTable.Find(key);
  // A list that holds nothing but nulls counts as empty. Pop relies on this: after it has erased
  // the nulls, at least one item is left for back().
  return items && std::ranges::any_of(*items, [](Node* item) { return item != nullptr; });
}

void MVUIStylePool::Prepare(std::string_view key, Node* item, int32_t size, bool includeThis) {
  if (key.empty()) return Debuger::LogError("[MVUIPool] can not prepare pool item by null key");
  if (!item) return Debuger::LogError("[MVUIPool] can not prepare null pool item");
  if (size <= 0) return Debuger::LogError("[MVUIPool] can not prepare 0 size pool item");
  const std::string name(key);
  for (int32_t count = 0; count < size; ++count) {
    // With size 3 and `includeThis`, the item itself and two copies are listed; without it, three
    // copies, and the item stays where it is.
    const bool isOriginal = includeThis && count == 0;
    Node& added = isOriginal ? *item : *Engine::Instantiate(*item, &GetNode());
    added.SetName(name);
    Keep(name, added, isOriginal ? Engine::Vector3::One : Engine::Vector3::Zero);
  }
}

Node* MVUIStylePool::Pop(std::string_view key, Node* parent) {
  if (key.empty() || !Has(key)) {
    Debuger::LogError(key.empty() ? "[MVUIPool] can not pop item by null key"
                                  : "[MVUIPool] pop item faild, can not find '" + std::string(key) + "' cache list");
    return nullptr;
  }
  auto& items = m_itemTable.At(key);
  std::erase(items, nullptr);
  Engine::Ref<Node> item = items.back();
  // The last item left is copied and stays listed, so a key never runs dry through Pop. From A, B
  // and C, the calls give C, then B, and from then on copies of A.
  if (items.size() > 1) {
    items.pop_back();
    item->SetParent(parent);
  } else {
    item = Engine::Instantiate(*item, parent);
  }
  if (item) item->SetActive(true);
  return item;
}

void MVUIStylePool::Push(std::string_view key, Node* item) {
  if (key.empty()) return Debuger::LogError("[MVUIPool] can not push item by null key");
  if (!item) return Debuger::LogError("[MVUIPool] can not push null item");
  // Has would not do here: a list whose items are all null may still take one back.
  if (!m_itemTable.Contains(key)) {
    return Debuger::LogError("[MVUIPool] push item faild, can not find '" + std::string(key) + "' cache list");
  }
  Keep(std::string(key), *item, {});
}

// The position is set after the parent, as it is relative to the pool's node. The item isn't
// hidden.
void MVUIStylePool::Keep(const std::string& key, Node& item, Engine::Vector3 position) {
  if (item.Parent() != &GetNode()) item.SetParent(&GetNode());
  item.SetLocalPosition(position);
  auto& items = m_itemTable[key];
  // An item that is listed twice would be handed out twice.
  if (std::find(items.begin(), items.end(), &item) == items.end()) items.emplace_back(&item);
}
