/*
 * Decides which windows the pool gives up and how they end. The constructor hands the pool three
 * hooks: Evict runs before a window is added, CanEvict judges a single window, and Release
 * receives what the pool lets go. Windows destroyed elsewhere leave null entries, which Evict
 * clears first so that they don't count towards the size.
 */
#include "ui/root/windows/WindowCache.h"

#include <algorithm>
#include <vector>

#include "engine/device/Log.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"

using Engine::Node;
using Engine::Ref;

WindowCache::WindowCache(UncountedReport reportUncounted, int32_t size)
    : ObjectPool(size), m_reportUncounted(reportUncounted) {
  HandlePreAddCallback = {this, &WindowCache::Evict};
  CanRemove = &CanEvict;
  HandleRemove = {this, &WindowCache::Release};
}

Node* WindowCache::Find(std::string_view key) {
  return (*this)[std::string(key)];
}

void WindowCache::Remove(std::string_view key) {
  const Ref<Node> window = Find(key);
  if (!window) return;
  // It leaves first: the hooks of its end may ask for a new window of this key.
  Take(std::string(key));
  window->SetActive(false);
  Engine::DestroyNow(window);
}

void WindowCache::Evict() {
  DropDestroyed();
  // With a size of 7, six windows are left alone. At seven the pass removes every hidden window
  // that it can weigh, not just one.
  if (GetUsedSize() < m_pool_size) return;

  struct NodeStat {
    int32_t nodeCount;
    std::string key;
  };
  std::vector<NodeStat> leaving;
  for (const auto& [key, window] : GetObjectHash()) {
    if (!CanEvict(key, window)) continue;
    if (const auto* view = window->Get<CountedView>()) {
      // Only keys are collected here, since deleting changes the table that this loop walks
      // through.
      leaving.push_back({view->TotalNodeCount(), key});
    } else {
      m_reportUncounted(key);
    }
  }
  std::ranges::stable_sort(leaving, std::greater(), &NodeStat::nodeCount);
  for (const NodeStat& stat : leaving) {
    // The end of an earlier one may have shown or removed it.
    const Ref<Node>* window = GetObjectHash().Find(stat.key);
    if (window && CanEvict(stat.key, *window)) DeleteObject(stat.key);
  }
}

bool WindowCache::CanEvict(std::string_view key, const Node* window) {
  // An entry without a window may go under any key, even that of the chat.
  return !window || (!window->IsActive() && !IsWhiteListed(key));
}

void WindowCache::Release(std::string_view key, Node* window) {
  if (window && window->IsActive()) {
    AddObject(std::string(key), window);
    return;
  }
  if (window) {
    Engine::Log::Warning(Engine::Format(
        "The hidden window \"{0}\" is destroyed, because the cache was full when another one was made.", key));
  }
  Engine::DestroyNow(window);
}

void WindowCache::DropDestroyed() {
  for (const auto& [key, window] : GetObjectHash()) {
    if (!window) Take(key);
  }
}
