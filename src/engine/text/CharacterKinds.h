#pragma once

#include <algorithm>
#include <string_view>

#include "engine/values/Characters.h"

namespace Engine {

// The code point that begins at this UTF-16 unit; a lone surrogate is invalid.
inline char32_t CharacterAt(std::u16string_view text, size_t unit) {
  const char32_t first = text[unit];
  if ((first & 0xF800) != 0xD800) return first;
  const char32_t second = unit + 1 < text.size() ? text[unit + 1] : 0;
  const bool isPair = first < 0xDC00 && (second & 0xFC00) == 0xDC00;
  return isPair ? 0x10000 + ((first & 0x3FF) << 10) + (second & 0x3FF) : kBrokenCharacter;
}

// White space, which has no glyph. Lines may break at all of it except U+00A0.
constexpr bool IsBlank(char32_t character) {
  return character == ' ' || character == '\t' || character == 0xA0 || character == 0x3000;
}
constexpr bool IsBreakingBlank(char32_t character) {
  return IsBlank(character) && character != 0xA0;
}

// Soft hyphens, zero-width blanks and joiners, direction marks and variation selectors: they steer other characters,
// and are never seen nor take room, though some fonts have pictures for them and others show a box.
constexpr bool IsFormatting(char32_t character) {
  return (character >= 0x200B && character <= 0x200F) || (character >= 0x2028 && character <= 0x202E) ||
         (character >= 0x2060 && character <= 0x206F) || (character >= 0xFE00 && character <= 0xFE0F) ||
         character == 0xAD || character == 0x34F || character == 0x61C || character == 0xFEFF || character >= 0xE0000;
}

// Marks in a word at which a line may break, though nothing is seen of them within a line. One that breaks at a soft
// hyphen ends with a hyphen. Languages without blanks between their words, like Thai, need U+200B there.
constexpr char32_t kSoftHyphen = 0xAD, kZeroWidthBlank = 0x200B;
constexpr bool IsBreakMark(char32_t character) {
  return character == kSoftHyphen || character == kZeroWidthBlank;
}

// Stand for an emoji that a text without markup shows as a picture: the first one has the picture, and the others fill
// up the emoji's length, so that positions in what was written and in what is laid out are the same.
constexpr char16_t kPicture = 0xFFFC, kPictureFiller = 0x2060;

// Characters that are words by themselves, so that lines may break on both sides of them: those of East Asia with their
// marks, and all beyond the Basic Multilingual Plane, which are rare ideographs and emoji.
constexpr bool IsIdeograph(char32_t character) {
  return (character >= 0x2E80 && character < 0xD800) || (character >= 0xF900 && character < 0xFB00) ||
         (character >= 0xFF00 && character < 0xFFF0) || character > 0xFFFF;
}

// Marks beside ideographs: no line ends with an opening one or begins with a closing one. Korean has only those of
// Latin texts, and Chinese has its quotation marks from there.
constexpr std::u32string_view kOpeningMarks = U"([{‘“〈《「『【〔（［｛｢";
constexpr std::u32string_view kClosingMarks = U"!%),.:;?]}’”…、。々〉》」』】〕・！％），．：；？］｝｣";
static_assert(std::ranges::is_sorted(kOpeningMarks) && std::ranges::is_sorted(kClosingMarks), "They are searched.");

constexpr bool IsOpeningMark(char32_t character) {
  return std::ranges::binary_search(kOpeningMarks, character);
}
constexpr bool IsClosingMark(char32_t character) {
  return std::ranges::binary_search(kClosingMarks, character);
}

}  // namespace Engine
