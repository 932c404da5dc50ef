#include "base/runtime/LiveEventLists.h"

#include <algorithm>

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
  const std::shared_ptr<List> list = *found;
  for (size_t index = 0; index < list->size(); ++index) {
    const FGEventDelegate listener = (*list)[index];
    listener(value);
  }
}

int32_t LiveEventLists::ListenerCount() const {
  size_t count = 0;
  for (const auto& [key, list] : m_lists) count += list->size();
  return static_cast<int32_t>(count);
}

}  // namespace MavoGame
