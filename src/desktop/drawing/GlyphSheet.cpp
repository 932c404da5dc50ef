#include "desktop/drawing/GlyphSheet.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/device/ContentMistakes.h"
#include "engine/text/ConstantFont.h"

namespace Desktop {
namespace {

constexpr const char* kSheetFont = "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf";  // of fonts-dejavu-core
// At this size the font's characters advance by a cell's width, and the baseline is at a fifth of its height.
constexpr int32_t kGlyphSize = 52, kBaseline = 13;
// For the Chinese texts of the developer tools, of fonts-droid-fallback. Its square glyphs are squeezed into a cell,
// which is drawn twice as wide for such characters.
constexpr const char* kFallbackFont = "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf";

void CopyGlyph(const FT_GlyphSlotRec& glyph, int32_t cell, GlyphSheet& sheet) {
  const int32_t left = cell % Engine::ConstantFont::kSheetSide * GlyphSheet::kCellWidth;
  const int32_t bottom = cell / Engine::ConstantFont::kSheetSide * GlyphSheet::kCellHeight;
  for (int32_t row = 0; std::cmp_less(row, glyph.bitmap.rows); ++row) {
    for (int32_t column = 0; std::cmp_less(column, glyph.bitmap.width); ++column) {
      const int32_t x = glyph.bitmap_left + column, y = kBaseline + glyph.bitmap_top - 1 - row;
      // The outermost pixels stay blank, so that filtering takes nothing from the next cell.
      if (x < 1 || x >= GlyphSheet::kCellWidth - 1 || y < 1 || y >= GlyphSheet::kCellHeight - 1) continue;
      sheet.coverage[static_cast<size_t>((bottom + y) * sheet.width + left + x)] =
          glyph.bitmap.buffer[row * glyph.bitmap.pitch + column];
    }
  }
}

void FillSolidCell(GlyphSheet& sheet) {
  static_assert(Engine::ConstantFont::kSolidCell == 0);
  for (int32_t y = 0; y < GlyphSheet::kCellHeight; ++y) {
    std::fill_n(sheet.coverage.begin() + static_cast<std::ptrdiff_t>(y) * sheet.width, GlyphSheet::kCellWidth, 255);
  }
}

}  // namespace

GlyphSheet GlyphSheet::Paint(std::u32string_view characters) {
  GlyphSheet sheet{Engine::ConstantFont::kSheetSide * kCellWidth, Engine::ConstantFont::kSheetSide * kCellHeight, {}};
  sheet.coverage.resize(static_cast<size_t>(sheet.width * sheet.height));
  FillSolidCell(sheet);
  FT_Library library = nullptr;
  FT_Init_FreeType(&library);
  const std::unique_ptr<FT_LibraryRec_, FT_Error (*)(FT_Library)> closing(library, FT_Done_FreeType);
  FT_Face face = nullptr;
  if (FT_New_Face(library, kSheetFont, 0, &face) != 0) {
    Engine::ReportMistake("Texts without a font stay blank: the package fonts-dejavu-core is missing");
    return sheet;
  }
  FT_Set_Pixel_Sizes(face, 0, kGlyphSize);
  FT_Face fallback = nullptr;
  const bool hasFallback = FT_New_Face(library, kFallbackFont, 0, &fallback) == 0;
  if (hasFallback) FT_Set_Pixel_Sizes(fallback, GlyphSheet::kCellWidth - 2, kGlyphSize);
  for (size_t cell = ' '; cell < characters.size(); ++cell) {
    // A character that both fonts lack gives the replacement box.
    const char32_t character = characters[cell];
    const bool usesFallback =
        hasFallback && !FT_Get_Char_Index(face, character) && FT_Get_Char_Index(fallback, character);
    const FT_Face chosen = usesFallback ? fallback : face;
    if (FT_Load_Char(chosen, character, FT_LOAD_RENDER) == 0)
      CopyGlyph(*chosen->glyph, static_cast<int32_t>(cell), sheet);
  }
  return sheet;
}

}  // namespace Desktop
