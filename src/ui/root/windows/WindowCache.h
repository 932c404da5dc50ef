#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/containers/ObjectPool.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

// For the view component on a window's node: tells the cache how much memory the window holds.
class CountedView {
 public:
  virtual ~CountedView() = default;
  virtual int32_t TotalNodeCount() const = 0;  // as counted when the window was last hidden
};

// The windows that exist, shown or hidden, by their keys.
//
// When a window arrives and the cache is full, with seven or as many as SetMaxPoolSize has set, all hidden windows with
// a CountedView are destroyed, the largest first. If there are still too many, the other hidden ones go, the longest
// unused first.
// Shown windows and the chat never go, so the cache may grow beyond its size.
//
// A window's hooks run while it is destroyed, and may use the cache again.
class WindowCache final : public ObjectPool<std::string, Engine::Ref<Engine::Node>> {
 public:
  static constexpr int32_t MAX_WINDOW_NUM = 7;
  // Hears the key of each hidden window that the eviction pass cannot weigh, for lack of a CountedView.
  using UncountedReport = void (*)(const std::string& key);

  explicit WindowCache(UncountedReport reportUncounted, int32_t size = MAX_WINDOW_NUM);
  WindowCache(const WindowCache&) = delete;
  WindowCache& operator=(const WindowCache&) = delete;

  // The window of that key, or nil. It counts as used now.
  Engine::Node* Find(std::string_view key);
  void Remove(std::string_view key);  // destroys the window at once, shown or not

  // The pool's three hooks.
  void Evict();
  static bool CanEvict(std::string_view key, const Engine::Node* window);
  void Release(std::string_view key, Engine::Node* window);  // a shown one comes back, a hidden one is destroyed

  static bool IsWhiteListed(std::string_view key) { return key == "Chat_uiwindow"; }

  static void Describe(Engine::TypeInfo<WindowCache>& type);

 private:
  void DropDestroyed();

  UncountedReport m_reportUncounted;
};
