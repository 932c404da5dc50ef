// Which character lies under a point of a text that is laid out.
#include <algorithm>

#include "engine/text/CharacterKinds.h"
#include "engine/text/TextGenerator.h"

namespace Engine {

// Tops fall from line to line, as y points up, so the first line whose bottom lies below y
// decides.
int32_t TextGenerator::LineAt(float y) const {
  for (size_t i = 0; i < m_lines.size(); ++i) {
    const Line& line = m_lines[i];
    const auto index = static_cast<int32_t>(i);
    if (y > line.top) {
      if (i == 0) return -1;
      const float gap = m_lines[i - 1].top - m_lines[i - 1].height - line.top;
      // The line before has already been ruled out, so y lies in the gap. With tops 10 and 4 and a
      // height of 4, the gap is 2 and its middle 5: 5.5 gives the upper line, 4.5 the lower.
      return y > line.top + gap / 2 ? index - 1 : index;
    }
    if (y > line.top - line.height) return index;
  }
  return static_cast<int32_t>(m_lines.size());
}

int32_t TextGenerator::LineOf(int32_t unit) const {
  const auto next = std::ranges::upper_bound(m_lines, unit, {}, &Line::first);
  return std::max(static_cast<int32_t>(next - m_lines.begin()) - 1, 0);
}

int32_t TextGenerator::EndOfLine(int32_t line) const {
  const size_t next = static_cast<size_t>(std::max(line, 0)) + 1;
  return next < m_lines.size() ? m_lines[next].first - 1 : PlacedCount();
}

int32_t TextGenerator::EndOfWords(int32_t line) const {
  int32_t end = line + 1 < std::ssize(m_lines) ? m_lines[line + 1].first : PlacedCount();
  if (end == std::ssize(m_work.text)) return end;
  while (end > m_lines[line].first && (m_characters[end - 1].width == 0 || IsBlank(m_work.text[end - 1]))) --end;
  return end;
}

int32_t TextGenerator::UnitAt(Vector2 point) const {
  if (m_lines.empty()) return 0;
  // A single line takes clicks at any height.
  const int32_t line = m_lines.size() == 1 ? 0 : LineAt(point.y);
  if (line < 0) return 0;
  if (line >= static_cast<int32_t>(m_lines.size())) return PlacedCount();
  const int32_t end = EndOfLine(line);
  for (int32_t unit = m_lines[static_cast<size_t>(line)].first; unit < end; ++unit) {
    const Character& character = m_characters[static_cast<size_t>(unit)];
    // Nearer to the left edge means before the unit; otherwise the next unit is tried, whose caret
    // position lies behind this one.
    if (point.x - character.x < character.x + character.width - point.x) return unit;
  }
  return end;
}

int32_t TextGenerator::CharacterUnder(Vector2 point) const {
  const int32_t line = LineAt(point.y);
  if (line < 0 || line >= std::ssize(m_lines)) return -1;
  const int32_t end = line + 1 < std::ssize(m_lines) ? m_lines[line + 1].first : PlacedCount();
  for (int32_t unit = m_lines[line].first; unit < end; ++unit) {
    const Character& character = m_characters[unit];
    // The right edge is excluded, so units without a width are passed over.
    if (point.x >= character.x && point.x < character.x + character.width) return unit;
  }
  return -1;
}

}  // namespace Engine
