/*
 * Keeps a list of distinct listeners for each key and calls them while they may add or remove
 * others. Dispatch walks the live list first, then a copy from the start, and skips those already
 * called.
 */
#include "base/runtime/LiveEventLists.h"

#include <algorithm>

#include "engine/device/Guarded.h"

namespace MavoGame {

bool LiveEventLists::Add(int32_t key, FGEventDelegate listener) {
  std::shared_ptr<List>& list = m_lists[key];
  if (!list) list = std::make_shared<List>();
  if (std::ranges::find(*list, listener) != list->end()) return false;
  list->push_back(std::move(listener));
  return true;
}

bool LiveEventLists::Remove(int32_t key, const FGEventDelegate& listener) {
  const std::shared_ptr<List>* found = m_lists.Find(key);
  if (!found) return false;
  List& list = **found;
  const auto entry = std::ranges::find(list, listener);
  if (entry == list.end()) return false;
  *entry = list.back();
  list.pop_back();
  return true;
}

void LiveEventLists::Dispatch(int32_t key, const Engine::Value& value) const {
  const std::shared_ptr<List>* found = m_lists.Find(key);
  if (!found) return;
  // This second owner keeps the list alive when a listener calls Clear; the round then goes on
  // over the old list.
  const std::shared_ptr<List> list = *found;
  const List present = *list;
  List called;
  const auto callOnce = [&](const FGEventDelegate& listener) {
    if (std::ranges::find(called, listener) != called.end()) return;
    called.push_back(listener);
    Engine::Guarded([&] { listener(value); });
  };
  // If A removes itself from A, B, C, the list becomes C, B and the next index is 1: B is called
  // here, C in the second loop. The listener is copied because an Add may reallocate the list
  // during the call.
  for (size_t index = 0; index < list->size(); ++index) callOnce(FGEventDelegate((*list)[index]));
  // A removal moves the last listener to a place that the loop may have passed.
  for (const FGEventDelegate& listener : present) {
    if (std::ranges::find(*list, listener) != list->end()) callOnce(listener);
  }
}

bool LiveEventLists::HasListeners(int32_t key) const {
  const std::shared_ptr<List>* found = m_lists.Find(key);
  return found && !(*found)->empty();
}

int32_t LiveEventLists::ListenerCount() const {
  size_t count = 0;
  for (const auto& [key, list] : m_lists) count += list->size();
  return static_cast<int32_t>(count);
}

}  // namespace MavoGame
