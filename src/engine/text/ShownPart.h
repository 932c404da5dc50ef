#pragma once

#include <cstdint>
#include <string_view>

#include "engine/values/Vectors.h"

namespace Engine {

class TextGenerator;

// The part of a typed text that its label has room for, scrolled just enough to keep the caret visible. The layouts are
// those of the whole text with its hidden lines, and the room is in their pixels.
struct ShownPart {
  int32_t first = 0, end = 0;

  // The text is laid out on a single line.
  void ScrollInLine(const TextGenerator& layout, std::u16string_view text, int32_t caret, float room);
  // By whole lines. All that follows the first one is the label's, which cuts it.
  void ScrollByLines(const TextGenerator& layout, std::u16string_view text, int32_t caret, float room);
};

// The position that the caret takes for a click at this point of a text that is laid out. It is never inside a
// character nor on the line below the point, where a caret behind the last character of a wrapped line would be.
int32_t CaretAt(const TextGenerator& layout, std::u16string_view text, Vector2 point);

}  // namespace Engine
