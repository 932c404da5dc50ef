#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/text/Font.h"

namespace Engine {

// Fonts draw a combining mark as it stands over a small letter. Over a capital, or over another mark, it has to rise.
// One goes along with each text, glyph by glyph.
class MarkRise {
 public:
  // How far the next glyph rises, in pixels.
  int32_t Next(char32_t character, const Glyph& glyph, bool isMark) {
    if (!isMark) {
      m_letterTop = m_top = glyph.maxY;
      return 0;
    }
    // Marks below the letter, through it or at its side stay where they are.
    constexpr char32_t kHorn = 0x31B;
    if (character == kHorn || glyph.minY <= m_letterTop / 2) return 0;
    const int32_t rise = std::max(m_top + 1 - glyph.minY, 0);
    m_top = glyph.maxY + rise;
    return rise;
  }

 private:
  int32_t m_letterTop = 0, m_top = 0;  // without and with its marks
};

}  // namespace Engine
