/*
 * Encodes, decodes and measures UTF-8 text, and converts it to and from UTF-16. The functions that
 * walk through UTF-8 do so with ReadCharacter, so they agree on where an invalid sequence ends and
 * count it as one U+FFFD. Those that build UTF-8 write through AppendCharacter, which never emits
 * an encoded surrogate. Both work without shared state; the caller's position carries the
 * progress.
 */
#include "engine/values/Characters.h"

#include <algorithm>

namespace Engine {

void AppendCharacter(std::string& text, char32_t character) {
  const bool isHalfPair = character >= 0xD800 && character < 0xE000;
  if (isHalfPair || character > 0x10FFFF) character = kBrokenCharacter;
  if (character < 0x80) {
    text += static_cast<char>(character);
    return;
  }
  const int further = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  // The cast keeps the low byte, whose leading ones count the sequence's bytes. U+20AC has two
  // further bytes: 0xE0 | 0x2 gives E2, then 82 and AC follow.
  text += static_cast<char>((0xFF00 >> (further + 1)) | (character >> (6 * further)));
  for (int i = further - 1; i >= 0; --i) text += static_cast<char>(0x80 | ((character >> (6 * i)) & 0x3F));
}

char32_t ReadCharacter(std::string_view text, size_t& position) {
  // A NUL in the text also reads as 0, so loops must test the position, not the result.
  if (position >= text.size()) return 0;
  const auto byteAt = [&](size_t index) { return static_cast<uint8_t>(text[index]); };
  const uint8_t first = byteAt(position++);
  if (first < 0x80) return first;
  // The position has already moved past this byte, so loops progress on invalid text, too.
  if (first < 0xC2 || first > 0xF4) return kBrokenCharacter;

  const int further = first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
  char32_t character = first & (0x3F >> further);
  // The second byte's range excludes overlong encodings, surrogates and code points beyond Unicode.
  uint8_t least = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
  uint8_t most = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
  for (int i = 0; i < further; ++i) {
    // A truncated sequence is one invalid character, and the next one begins where it was cut.
    if (position >= text.size() || byteAt(position) < least || byteAt(position) > most) return kBrokenCharacter;
    character = (character << 6) | (byteAt(position++) & 0x3F);
    least = 0x80;
    most = 0xBF;
  }
  return character;
}

std::string RepairText(std::string_view text) {
  std::string repaired;
  repaired.reserve(text.size());
  for (size_t position = 0; position < text.size();) AppendCharacter(repaired, ReadCharacter(text, position));
  return repaired;
}

std::string_view WithoutByteOrderMark(std::string_view text) {
  return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
}

int32_t UnitCount(std::string_view text) {
  return UnitAtByte(text, text.size());
}

int32_t UnitAtByte(std::string_view text, size_t byte) {
  int32_t units = 0;
  // A byte inside a character counts that whole character, because only its start is compared.
  for (size_t position = 0; position < std::min(byte, text.size());) units += UnitsOf(ReadCharacter(text, position));
  return units;
}

size_t ByteAtUnit(std::string_view text, int32_t unit) {
  return CutToUnits(text, unit).size();
}

std::string_view CutToUnits(std::string_view text, int32_t units) {
  size_t end = 0;
  // The break skips `end = position`, so `end` stays at the start of the character that didn't
  // fit. A negative limit gives an empty prefix.
  for (size_t position = 0; position < text.size(); end = position) {
    units -= UnitsOf(ReadCharacter(text, position));
    if (units < 0) break;
  }
  return text.substr(0, end);
}

std::string WithoutPairs(std::string_view text) {
  std::string kept;
  for (size_t position = 0; position < text.size();) {
    const char32_t character = ReadCharacter(text, position);
    if (UnitsOf(character) == 1) AppendCharacter(kept, character);
  }
  return kept;
}

std::u16string ToUnits(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  for (size_t position = 0; position < text.size();) {
    const char32_t character = ReadCharacter(text, position);
    if (UnitsOf(character) == 2) {
      // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 contributes after the shift. U+1F600 gives
      // 0xD7C0 + 0x7D = D83D, then DE00.
      units += static_cast<char16_t>(0xD7C0 + (character >> 10));
      units += static_cast<char16_t>(0xDC00 | (character & 0x3FF));
    } else {
      units += static_cast<char16_t>(character);
    }
  }
  return units;
}

std::string FromUnits(std::u16string_view units) {
  std::string text;
  text.reserve(units.size());
  for (size_t i = 0; i < units.size(); ++i) {
    const bool isPair = (units[i] & 0xFC00) == 0xD800 && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00;
    if (isPair) {
      AppendCharacter(text, 0x10000 + ((units[i] & 0x3FF) << 10) + (units[i + 1] & 0x3FF));
      ++i;
    } else {
      // An unpaired surrogate becomes U+FFFD in AppendCharacter.
      AppendCharacter(text, units[i]);
    }
  }
  return text;
}

}  // namespace Engine
