#include "engine/text/TextReveal.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/text/CharacterKinds.h"

namespace Engine {
namespace {

struct Piece {
  std::u16string_view units;
  bool isTag;
};

// The length of a tag like <name ...> or </name> at the start of the text; 0 when there is none.
size_t TagLength(std::u16string_view text) {
  if (text.size() < 3 || text[0] != '<') return 0;
  const char16_t first = text[1] == '/' ? text[2] : text[1];
  if (first < 'a' || first > 'z') return 0;
  const size_t end = text.find_first_of(u"<>", 1);
  return end != text.npos && text[end] == '>' ? end + 1 : 0;
}

std::vector<Piece> Split(std::u16string_view text) {
  std::vector<Piece> pieces;
  while (!text.empty()) {
    const size_t tag = TagLength(text);
    const size_t length = tag ? tag : static_cast<size_t>(UnitsOf(CharacterAt(text, 0)));
    const std::u16string_view units = text.substr(0, length);
    pieces.push_back({units, tag > 0 && !units.starts_with(u"<quad ")});
    text.remove_prefix(length);
  }
  return pieces;
}

}  // namespace

std::u16string RevealText(std::u16string_view text, float part) {
  const std::vector<Piece> pieces = Split(text);
  const auto characters = std::ranges::count(pieces, false, &Piece::isTag);
  auto left = std::lround(static_cast<float>(characters) * std::clamp(part, 0.0f, 1.0f));
  std::u16string seen;
  for (const Piece& piece : pieces) {
    if (piece.isTag || left-- > 0) seen += piece.units;
  }
  return seen;
}

}  // namespace Engine
