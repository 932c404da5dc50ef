#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "engine/text/Markup.h"

namespace Engine {

struct TextSettings;

// Measures a text at one size and breaks it into lines, in pixels. Lines break at blanks, soft hyphens and U+200B,
// beside ideographs and inline images, and elsewhere in a word only when it is longer than a line. Blanks at the end of
// a line hang over its edge.
//
// Everything counts UTF-16 units. The first unit of an image tag or of a surrogate pair is as wide as the whole, the
// others 0.
class LineBreaker {
 public:
  struct Line {
    int32_t first = 0, end = 0;
    float width = 0;  // without the blanks at which it was broken
    float solid = 0;  // without any blanks at its end
    float height = 0, baseline = 0;
  };

  static int32_t ToPixels(int32_t size, float pixelsPerUnit);
  // Of the characters or the image in a stretch of a text that is laid out at this size.
  static int32_t PixelsOf(const TextStretch& stretch, const TextSettings& settings, int32_t size);

  // A limit of 0 wraps nothing.
  void Break(std::u16string_view text, std::span<const TextStretch> stretches, const TextSettings& settings,
             int32_t size, float limit);

  std::span<const Line> Lines() const { return m_lines; }
  std::span<const float> Widths() const { return m_widths; }  // for each unit
  // False for tags, control and formatting characters and the second half of a surrogate pair. Combining marks have a
  // glyph but no width. A soft hyphen has one where a line breaks at it: that of a hyphen.
  bool HasGlyph(size_t unit) const { return m_roles[unit] >= Role::Letter; }
  // The words that were broken because they are longer than a line, by their first units.
  const std::vector<int32_t>& SplitWords() const { return m_splitWords; }
  float Width() const;
  // The height of the first `lines` lines.
  float Height(size_t lines, float spacing) const;
  float Height(float spacing) const { return Height(m_lines.size(), spacing); }
  bool FitsInto(Vector2 extent, float spacing) const;

 private:
  enum class Role : uint8_t {
    Hidden,
    Blank,
    SoftHyphen,
    LineBreak,
    Letter,
    OpeningMark,
    ClosingMark,
    Ideograph,
    WideOpeningMark,
    WideClosingMark
  };
  static Role RoleOf(char32_t character);
  static bool IsEastAsian(Role role) { return role >= Role::Ideograph; }
  static bool MayBreakBetween(Role last, Role next);
  void Measure(std::u16string_view text, std::span<const TextStretch> stretches, const TextSettings& settings,
               int32_t size);
  void MeasureHeights(std::span<const TextStretch> stretches, const TextSettings& settings, int32_t size);
  void Place(int32_t unit);
  void AllowBreak(int32_t unit, float hyphen = 0);
  void MakeRoom(int32_t unit, float width);
  void BreakLine();
  void SplitWord(int32_t unit);
  void EndLine(int32_t end, float width, float solid);

  std::vector<Role> m_roles;
  std::vector<float> m_widths;
  std::vector<Line> m_lines;
  std::vector<int32_t> m_splitWords;
  float m_pixelsPerUnit = 1;

  // The line that is being filled, and the last position in it where it may break.
  float m_limit = 0, m_pen = 0, m_solid = 0;
  int32_t m_first = 0, m_break = 0;
  float m_breakPen = 0, m_breakSolid = 0, m_breakHyphen = 0;
  int32_t m_word = 0;
  Role m_last = Role::Hidden;
};

}  // namespace Engine
