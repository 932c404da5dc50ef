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
// A list may change while it is called: an added listener is called in the same round. A removed one is replaced by the
// last one, which may then be skipped in that round. An error reaches the sender.
class LiveEventLists {
 public:
  bool Add(int32_t key, FGEventDelegate listener);            // false when it is listed already
  bool Remove(int32_t key, const FGEventDelegate& listener);  // false when it was not listed
  void Dispatch(int32_t key, const Engine::Value& value) const;
  void Clear() { m_lists.Clear(); }

  bool HasList(int32_t key) const { return m_lists.Contains(key); }  // a list stays when it becomes empty
  int32_t ListenerCount() const;                                     // of all keys

 private:
  using List = std::vector<FGEventDelegate>;

  // Shared with the rounds that are under way, which Clear does not end.
  Engine::Dictionary<int32_t, std::shared_ptr<List>> m_lists;
};

}  // namespace MavoGame
