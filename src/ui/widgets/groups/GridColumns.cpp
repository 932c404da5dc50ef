/*
 * Parses a column style and divides a row's width by it.
 */
#include "ui/widgets/groups/GridColumns.h"

#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

std::optional<Widgets::GridColumns> Widgets::GridColumns::Of(std::string_view style, int32_t rowWidth, int32_t count) {
  const std::vector<std::string_view> terms = Engine::Split(style, ":");
  const std::optional<int32_t> share = Engine::ReadInt32(terms.front()), whole = Engine::ReadInt32(terms.back());
  if (terms.size() != 2 || !share || !whole || *whole < 1) return {};
  const int32_t first =
      Engine::ToInteger(static_cast<float>(*share) / static_cast<float>(*whole) * static_cast<float>(rowWidth));
  // A single column has no others, which avoids a division by zero. Style "1:2", width 400 and 4
  // columns give 200 and 66; 2 units stay unused.
  return GridColumns{rowWidth, first, count > 1 ? (rowWidth - first) / (count - 1) : 0};
}
