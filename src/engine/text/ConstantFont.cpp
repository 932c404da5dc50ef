#include "engine/text/ConstantFont.h"

#include "engine/content/AssetKinds.h"
#include "engine/scene/Scene.h"
#include "engine/text/CharacterKinds.h"

namespace Engine {

Asset* ConstantFont::Load(AssetFile) {
  return New<ConstantFont>();
}

int32_t ConstantFont::Advance(char32_t character, int32_t size, FontStyle) {
  return character < 128 ? (size + 1) / 2 : size;
}

bool ConstantFont::FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) {
  glyph = {};
  glyph.advance = Advance(character, size, style);
  if (IsBlank(character)) return true;
  glyph.maxX = glyph.advance;
  glyph.minY = -(size + 2) / 5;
  glyph.maxY = glyph.minY + size;
  // As if the characters lay in a texture of 16 rows and columns.
  constexpr float kCell = 1.0f / 16;
  const Vector2 corner{static_cast<float>(character % 16) * kCell, static_cast<float>(character / 16 % 16) * kCell};
  glyph.bottomLeft = corner;
  glyph.bottomRight = corner + Vector2{kCell, 0};
  glyph.topRight = corner + Vector2{kCell, kCell};
  glyph.topLeft = corner + Vector2{0, kCell};
  return true;
}

}  // namespace Engine
