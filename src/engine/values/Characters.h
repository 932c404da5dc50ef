#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Text is UTF-8. Names are cut at so many bytes elsewhere, so a broken sequence is normal: it reads as U+FFFD and never
// fails. Where the game's rules count lengths and positions in 16-bit units, these are the functions that count them.
namespace Engine {

constexpr char32_t kBrokenCharacter = 0xFFFD;

void AppendCharacter(std::string& text, char32_t character);  // half a pair and numbers beyond Unicode are broken ones
// The character at a byte; `position` moves behind it. At the end it gives 0 and stays.
char32_t ReadCharacter(std::string_view text, size_t& position);
// The same text with U+FFFD for what is broken.
std::string RepairText(std::string_view text);
std::string_view WithoutByteOrderMark(std::string_view text);

inline int32_t UnitsOf(char32_t character) {
  return character > 0xFFFF ? 2 : 1;
}
int32_t UnitCount(std::string_view text);
// The byte at which the character with this unit begins; the end for positions past it.
size_t ByteAtUnit(std::string_view text, int32_t unit);
int32_t UnitAtByte(std::string_view text, size_t byte);
// The longest beginning of at most so many units that ends with a whole character.
std::string_view CutToUnits(std::string_view text, int32_t units);
// Without the characters that need two units.
std::string WithoutPairs(std::string_view text);

// For files and rules that hold the units themselves.
std::u16string ToUnits(std::string_view text);
std::string FromUnits(std::u16string_view units);

}  // namespace Engine
