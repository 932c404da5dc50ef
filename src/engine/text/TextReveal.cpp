/*
 * Cuts a text for gradual display by splitting it into tags and characters and joining those that
 * are due. Tags have a width of 0 and are kept whatever the limit, so the markup stays balanced
 * while characters are still missing. Both ways of revealing share that split and differ in what
 * they count: characters or UTF-16 units.
 */
#include "engine/text/TextReveal.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/text/CharacterKinds.h"

namespace Engine {
namespace {

struct Piece {
  std::u16string_view units;
  int32_t width;  // the UTF-16 units that a reader sees: none of a tag, one for an inline image
};

// The length of a tag like <name ...> or </name> at the start of the text; 0 when there is none.
size_t TagLength(std::u16string_view text) {
  if (text.size() < 3 || text[0] != '<') return 0;
  const char16_t first = text[1] == '/' ? text[2] : text[1];
  if (first < 'a' || first > 'z') return 0;
  // Another < before the > makes the first one plain text: "<a <b>" doesn't begin with a tag.
  const size_t end = text.find_first_of(u"<>", 1);
  return end != text.npos && text[end] == '>' ? end + 1 : 0;
}

std::vector<Piece> Split(std::u16string_view text, bool hasMarkup = true) {
  std::vector<Piece> pieces;
  while (!text.empty()) {
    const size_t tag = hasMarkup ? TagLength(text) : 0;
    const int32_t character = tag ? 0 : UnitsOf(CharacterAt(text, 0));
    const std::u16string_view units = text.substr(0, tag ? tag : static_cast<size_t>(character));
    pieces.push_back({units, units.starts_with(u"<quad ") ? 1 : character});
    text.remove_prefix(units.size());
  }
  return pieces;
}

}  // namespace

std::u16string RevealText(std::u16string_view text, float part) {
  const std::vector<Piece> pieces = Split(text);
  const auto characters = std::ranges::count_if(pieces, [](const Piece& piece) { return piece.width > 0; });
  // Halves round up: 5 characters at 0.5 show 3.
  auto left = std::lround(static_cast<float>(characters) * std::clamp(part, 0.0f, 1.0f));
  std::u16string seen;
  for (const Piece& piece : pieces) {
    if (piece.width == 0 || left-- > 0) seen += piece.units;
  }
  return seen;
}

std::u16string RevealUnits(std::u16string_view text, int32_t units, bool hasMarkup) {
  std::u16string seen;
  for (const Piece& piece : Split(text, hasMarkup)) {
    // Once a character doesn't fit, the rest stays negative, so a narrower one behind it can't
    // slip in. The floor of -1 keeps long texts from counting down further.
    if (piece.width > 0) units = std::max(units - piece.width, -1);
    if (piece.width == 0 || units >= 0) seen += piece.units;
  }
  return seen;
}

size_t LengthOfTags(std::u16string_view text) {
  size_t end = 0;
  while (const size_t length = TagLength(text.substr(end))) end += length;
  return end;
}

}  // namespace Engine
