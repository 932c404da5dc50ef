#pragma once

#include "engine/text/Font.h"

namespace Engine {

// A font whose characters are boxes of known sizes, so that layouts have the same numbers on every machine: at size s
// an ASCII character is half of s wide, rounded up, any other one s. A line is s high, with its baseline at a fifth.
// Blanks have no glyph. A file with the extension "font" is one, whatever it contains.
//
// All of them share one texture without pixels, a sheet of 16 by 16 cells, for which a drawing device paints real
// glyphs. ASCII characters have the cell of their code, others get one at their first use, and when none is left that
// of DEL.
class ConstantFont final : public Font {
 public:
  static void Describe(TypeInfo<ConstantFont>& type);
  static Asset* Load(AssetFile file);

  static constexpr int32_t kSheetSide = 16;  // in cells; the first row is at the bottom
  static constexpr int32_t kSolidCell = 0;   // is painted all over
  static bool IsSheet(const Texture& texture);
  static const std::u32string& SheetCharacters();  // by cell

  Texture* GetTexture() override;
  Vector2 SolidPoint() override;
  bool Has(char32_t character) const override { return character >= ' '; }
  bool FindGlyph(char32_t character, int32_t size, FontStyle style, Glyph& glyph) override;
  int32_t Advance(char32_t character, int32_t size, FontStyle style) override;
  int32_t LineHeight(int32_t size) const override { return size; }
  float Baseline(int32_t size) const override { return static_cast<float>(size) / 5; }
};

}  // namespace Engine
