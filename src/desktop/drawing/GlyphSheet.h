#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Desktop {

// Real glyphs for the cells of Engine::ConstantFont: one byte of coverage for each pixel, the bottom row first.
struct GlyphSheet {
  static constexpr int32_t kCellWidth = 32, kCellHeight = 64;
  int32_t width = 0, height = 0;
  std::vector<uint8_t> coverage;

  // The characters by cell. Without the system's monospaced font the cells stay blank, and the log says so.
  static GlyphSheet Paint(std::u32string_view characters);
};

}  // namespace Desktop
