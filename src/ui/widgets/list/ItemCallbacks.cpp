/*
 * Checks what scripts pass in when they add items: parallel lists of unequal length are logged and
 * counted by the shortest, and too large a total throws.
 */
#include "ui/widgets/list/ItemCallbacks.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"

size_t Widgets::CommonLength(std::initializer_list<ListLength> lists) {
  // Needs at least one list, since minmax has no result for an empty range.
  const auto [shortest, longest] = std::ranges::minmax(lists, {}, &ListLength::length);
  if (shortest.length != longest.length) {
    std::vector<std::string> lengths;
    for (const ListLength& list : lists) lengths.push_back(Engine::Format("{0}: {1}", list.name, list.length));
    Engine::Log::Error("Error: AddItemsByIndex Length Not Consistent: " + Engine::Join(lengths, ", "));
  }
  return shortest.length;
}

void Widgets::CheckItemCount(size_t present, int32_t added) {
  constexpr size_t kMaxItems = 2'000'000;
  // The sum is unsigned, so a negative count could wrap to a huge one; the first test keeps it
  // out.
  if (added > 0 && present + added > kMaxItems) {
    throw Engine::ArgumentError(Engine::Format("A list holds at most {0} items.", kMaxItems));
  }
}
