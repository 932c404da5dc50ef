#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Widgets {

// The columns of a table, in whole units: the first has its own share of the row, and the others share the rest.
struct GridColumns {
  int32_t rowWidth = 0, firstWidth = 0, otherWidth = 0;

  // The style "1:4" gives the first column a quarter. None unless it is two integers, the second above 0.
  static std::optional<GridColumns> Of(std::string_view style, int32_t rowWidth, int32_t count);

  // Columns count from 0, places from the middle of the row.
  int32_t Width(int32_t column) const { return column == 0 ? firstWidth : otherWidth; }
  int32_t RightEdge(int32_t column) const { return -(rowWidth / 2) + firstWidth + column * otherWidth; }
  double Centre(int32_t column) const { return RightEdge(column) - Width(column) * 0.5; }
};

}  // namespace Widgets
