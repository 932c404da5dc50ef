#pragma once

namespace Engine {
class Component;
}

// A component inside a list item that hears when the item's node is used again. The node stays active all the while, so
// no other hook tells it.
class IMVUIRecycleListener {
 public:
  virtual void OnUIRecycle() = 0;

 protected:
  ~IMVUIRecycleListener() = default;
};

// A widget that uses its item nodes again.
class IMVUIRecycler {
 public:
  // For the item node in which `component` lies. Throws ArgumentError unless `listener` is an IMVUIRecycleListener.
  virtual void AddUIRecycleListener(Engine::Component& listener, Engine::Component& component) = 0;
  virtual void RemoveUIRecycleListener(Engine::Component& listener) = 0;

 protected:
  ~IMVUIRecycler() = default;
};
