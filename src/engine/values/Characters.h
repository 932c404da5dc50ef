#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Text is UTF-8. Names are truncated by bytes elsewhere, so an invalid sequence is normal: it reads as U+FFFD and never
// fails. Where the game's rules count lengths and positions in UTF-16 code units, these functions count them.
namespace Engine {

constexpr char32_t kBrokenCharacter = 0xFFFD;

void AppendCharacter(std::string& text, char32_t character);  // surrogates and numbers beyond Unicode count as invalid
// Decodes the character at byte `position` and advances past it. At the end it returns 0 and doesn't advance.
char32_t ReadCharacter(std::string_view text, size_t& position);
// Replaces invalid sequences with U+FFFD.
std::string RepairText(std::string_view text);
std::string_view WithoutByteOrderMark(std::string_view text);

inline int32_t UnitsOf(char32_t character) {
  return character > 0xFFFF ? 2 : 1;
}
int32_t UnitCount(std::string_view text);
// The byte offset of the character that contains this UTF-16 unit; the text's size for positions past the end.
size_t ByteAtUnit(std::string_view text, int32_t unit);
int32_t UnitAtByte(std::string_view text, size_t byte);
// The longest prefix of at most this many UTF-16 units that ends with a whole character.
std::string_view CutToUnits(std::string_view text, int32_t units);
// Removes the characters that need a surrogate pair in UTF-16.
std::string WithoutPairs(std::string_view text);

// Converts to UTF-16, for files and rules that work on code units.
std::u16string ToUnits(std::string_view text);
std::string FromUnits(std::u16string_view units);

}  // namespace Engine
