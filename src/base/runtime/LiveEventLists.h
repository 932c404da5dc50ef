#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"

namespace MavoGame {

using FGEventDelegate = Engine::Callback<void(const Engine::Value& para)>;

// The listeners of an event bus: a list for each key, which holds a listener once.
//
// Listeners may come and go while a list is called. Each that was there at the start and still is gets the event once.
// An added one gets it too, unless it takes the place of one that has been called: a successor doesn't hear what ended
// its predecessor. An error in a listener is logged and reaches neither the others nor the sender.
class LiveEventLists {
 public:
  bool Add(int32_t key, FGEventDelegate listener);            // false when it is listed already
  bool Remove(int32_t key, const FGEventDelegate& listener);  // false when it was not listed
  void Dispatch(int32_t key, const Engine::Value& value) const;
  void Clear() { m_lists.Clear(); }

  bool HasList(int32_t key) const { return m_lists.Contains(key); }  // a list stays when it becomes empty
  bool HasListeners(int32_t key) const;
  int32_t ListenerCount() const;  // of all keys

 private:
  using List = std::vector<FGEventDelegate>;

  // Shared with the rounds that are under way, which Clear does not end.
  Engine::Dictionary<int32_t, std::shared_ptr<List>> m_lists;
};

}  // namespace MavoGame
