#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Engine {

// Where characters begin as their reader sees them, and the end of the text. An emoji of several code points is one
// character, and so is a letter with its marks. Positions count UTF-16 units.
std::vector<int32_t> CharacterBorders(std::u16string_view text);
// The last border up to this position, and the first one behind it. The text's end is followed by itself.
int32_t BorderBefore(std::u16string_view text, int32_t position);
int32_t BorderBehind(std::u16string_view text, int32_t position);

// Where the last thing that was typed begins, which the backspace key takes away. Marks are typed after their letter,
// so they go one by one; an emoji goes as a whole.
int32_t LastTyped(std::u16string_view text);

}  // namespace Engine
