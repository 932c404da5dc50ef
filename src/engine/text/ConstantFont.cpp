/*
 * Computes the boxes of characters from the size alone, and gives visible characters a cell in a
 * sheet that all these fonts share. FindGlyph asks the sheet for the cell, which may append the
 * character; SheetCharacters tells by cell what belongs there. The texture is made at its first
 * use.
 */
#include "engine/text/ConstantFont.h"

#include "engine/content/AssetKinds.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/text/CharacterKinds.h"

namespace Engine {

namespace {

struct GlyphSheet {
  static constexpr size_t kAscii = 128, kCells = ConstantFont::kSheetSide * ConstantFont::kSheetSide;
  Ref<Texture2D> texture;
  std::u32string characters;

  // A character's index is its cell, so the ASCII codes must come first and in order.
  GlyphSheet() {
    while (characters.size() < kAscii) characters.push_back(static_cast<char32_t>(characters.size()));
  }
  void ResetForTests() { characters.resize(kAscii); }
  size_t CellOf(char32_t character) {
    if (character < kAscii) return character;
    if (const size_t cell = characters.find(character, kAscii); cell != characters.npos) return cell;
    // With all 256 cells taken, further characters share cell 127 and leave the sheet as it is.
    if (characters.size() == kCells) return kAscii - 1;
    characters.push_back(character);
    return characters.size() - 1;
  }
};

constexpr float kCell = 1.0f / ConstantFont::kSheetSide;

// Cell 65 is in column 1 and row 4, so its corner is (0.0625, 0.25).
Vector2 CornerOf(size_t cell) {
  constexpr size_t kSide = ConstantFont::kSheetSide;
  return Vector2{static_cast<float>(cell % kSide), static_cast<float>(cell / kSide)} * kCell;
}

}  // namespace

bool ConstantFont::IsSheet(const Texture& texture) {
  return &texture == FreshState<GlyphSheet>().texture.Get();
}

const std::u32string& ConstantFont::SheetCharacters() {
  return FreshState<GlyphSheet>().characters;
}

Texture* ConstantFont::GetTexture() {
  Ref<Texture2D>& texture = FreshState<GlyphSheet>().texture;
  if (!texture) texture = New<Texture2D>();
  return texture;
}

Vector2 ConstantFont::SolidPoint() {
  return CornerOf(kSolidCell) + Vector2{kCell, kCell} * 0.5f;
}

Asset* ConstantFont::Load(AssetFile) {
  return New<ConstantFont>();
}

int32_t ConstantFont::Advance(char32_t character, int32_t size, FontStyle) {
  return character < 128 ? (size + 1) / 2 : size;
}

bool ConstantFont::FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) {
  glyph = {};
  glyph.advance = Advance(character, size, style);
  // A blank has an advance but an empty quad, and takes no cell.
  if (IsBlank(character)) return true;
  glyph.maxX = glyph.advance;
  // A fifth of the size, rounded to the nearest: size 13 reaches from -3 to 10.
  glyph.minY = -(size + 2) / 5;
  glyph.maxY = glyph.minY + size;
  const Vector2 corner = CornerOf(FreshState<GlyphSheet>().CellOf(character));
  glyph.bottomLeft = corner;
  glyph.bottomRight = corner + Vector2{kCell, 0};
  glyph.topRight = corner + Vector2{kCell, kCell};
  glyph.topLeft = corner + Vector2{0, kCell};
  return true;
}

}  // namespace Engine
