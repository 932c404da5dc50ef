/*
 * Chooses the part of a typed text that is shown, and the caret position for a click. Both scroll
 * methods start from the part shown before, so `first` must still hold its last value, and they
 * move it just as far as the caret and the free room demand.
 */
#include "engine/text/ShownPart.h"

#include <algorithm>
#include <vector>

#include "engine/text/TextGenerator.h"
#include "engine/text/WholeCharacters.h"

namespace Engine {

void ShownPart::ScrollInLine(const TextGenerator& layout, std::u16string_view text, int32_t caret, float room) {
  const std::vector<int32_t> borders = CharacterBorders(text);
  // The last border at or before the unit: with borders 0, 2 and 3, unit 1 gives index 0.
  const auto indexOf = [&](int32_t unit) { return std::ranges::upper_bound(borders, unit) - borders.begin() - 1; };
  const auto fits = [&](std::ptrdiff_t from, std::ptrdiff_t to) {
    return layout.Characters()[borders[to]].x - layout.Characters()[borders[from]].x <= room;
  };
  const std::ptrdiff_t caretsIndex = indexOf(caret), last = std::ssize(borders) - 1;
  // The start moves back while all the rest of the text fits, so that deleting leaves no room
  // empty, then forward until the caret fits. The end grows last, since it depends on the final
  // start.
  std::ptrdiff_t from = std::min(indexOf(first), caretsIndex), to = caretsIndex;
  while (from > 0 && fits(from - 1, last)) --from;
  while (from < caretsIndex && !fits(from, caretsIndex)) ++from;
  while (to < last && fits(from, to + 1)) ++to;
  first = borders[from];
  end = borders[to];
}

void ShownPart::ScrollByLines(const TextGenerator& layout, std::u16string_view text, int32_t caret, float room) {
  const auto& lines = layout.Lines();
  const auto fits = [&](int32_t from, int32_t to) {
    return lines[from].top - lines[to].top + lines[to].height <= room;
  };
  const int32_t caretsLine = layout.LineOf(caret), last = static_cast<int32_t>(std::ssize(lines)) - 1;
  int32_t line = std::min(layout.LineOf(first), caretsLine);
  while (line > 0 && fits(line - 1, last)) --line;
  while (line < caretsLine && !fits(line, caretsLine)) ++line;
  first = lines[line].first;
  end = static_cast<int32_t>(text.size());
}

int32_t CaretAt(const TextGenerator& layout, std::u16string_view text, Vector2 point) {
  const int32_t unit = layout.UnitAt(point);
  // The point lies behind the last placed unit of a cut text, so the caret goes before the
  // character there, which is still on a placed line.
  const bool isCut = unit == layout.PlacedCount() && unit < std::ssize(text);
  const int32_t begin = BorderBefore(text, isCut ? unit - 1 : unit);
  if (isCut || begin == unit) return begin;
  const int32_t end = BorderBehind(text, begin);
  return layout.LineOf(end) == layout.LineOf(begin) ? end : begin;
}

}  // namespace Engine
