/*
 * Breaks a text into lines of a limited width, and measures them in pixels. Break resets the
 * state, and Measure gives units their roles and widths. Place then takes the units in order,
 * moves the pen and remembers the latest spot where the line may break. When a character doesn't
 * fit, MakeRoom ends the line at that spot or, if the line has none, inside the word.
 * MeasureHeights needs the finished lines and comes last. Width, Height and FitsInto read the
 * lines of the latest Break.
 */
#include "engine/text/LineBreaker.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/text/CharacterKinds.h"
#include "engine/text/TextSettings.h"

namespace Engine {
namespace {

// Sizes that were converted to canvas units and back must still fit what was measured.
constexpr float kTolerance = 0.01f;

// A line's ascent and descent.
struct Reach {
  float above = 0, below = 0;
  void Include(const Reach& other) {
    // Both sides grow separately, so a line can be higher than each of its parts: 8 above and 4
    // below, joined with 10 and 2, make 14.
    above = std::max(above, other.above);
    below = std::max(below, other.below);
  }
  // In steps of 1/64, so that a line of one size has exactly that height.
  float Height() const { return std::round((above + below) * 64) / 64; }
};

Reach ReachOf(const Font& font, int32_t size) {
  const float below = font.Baseline(size);
  return {static_cast<float>(font.LineHeight(size)) - below, below};
}
// Inline images have the descent of characters of their size.
Reach ReachOfPicture(int32_t size) {
  const float below = static_cast<float>(size) / 5;
  return {static_cast<float>(size) - below, below};
}

}  // namespace

int32_t LineBreaker::ToPixels(int32_t size, float pixelsPerUnit) {
  const float pixels = std::round(static_cast<float>(size) * pixelsPerUnit);
  // The upper bound is applied before the cast, so a huge size can't overflow the integer.
  return pixels >= 1 ? static_cast<int32_t>(std::min(pixels, static_cast<float>(Font::kLargestSize))) : 1;
}

int32_t LineBreaker::PixelsOf(const TextStretch& stretch, const TextSettings& settings, int32_t size) {
  if (stretch.size == 0) return ToPixels(size, settings.pixelsPerUnit);
  // Without a size of its own the text gives no ratio to scale by, and the division below needs
  // one above 0.
  if (!settings.hasBestFit || settings.size <= 0) return ToPixels(stretch.size, settings.pixelsPerUnit);
  // Tags and inline images name sizes that go with the text's own, so they follow when a best fit changes that.
  float factor = static_cast<float>(size) / static_cast<float>(settings.size);
  if (stretch.kind == TextStretch::Kind::Characters) {
    const float smallest = static_cast<float>(settings.smallestSize) / static_cast<float>(stretch.size);
    // Characters shrink no further than the smallest size, and never grow. If a text of 20 is
    // fitted at 10 with a smallest size of 9, a stretch of 12 gets 9 instead of 6, and one of 8
    // stays at 8.
    factor = std::min(std::max(factor, smallest), 1.0f);
  }
  return ToPixels(stretch.size, settings.pixelsPerUnit * factor);
}

void LineBreaker::Break(std::u16string_view text, std::span<const TextStretch> stretches, const TextSettings& settings,
                        int32_t size, float limit) {
  m_pixelsPerUnit = settings.pixelsPerUnit;
  m_limit = limit > 0 ? limit + kTolerance : INFINITY;
  m_lines.clear();
  m_splitWords.clear();
  m_first = m_break = m_word = 0;
  m_pen = m_solid = 0;
  m_last = Role::Hidden;
  Measure(text, stretches, settings, size);
  const auto end = static_cast<int32_t>(text.size());
  for (int32_t unit = 0; unit < end; ++unit) Place(unit);
  // The last line has no break behind it. So an empty text has one line, and a text that ends with
  // "\n" has an empty line after it.
  EndLine(end, m_pen, m_solid);
  MeasureHeights(stretches, settings, size);
}

LineBreaker::Role LineBreaker::RoleOf(char32_t character) {
  if (character == '\n') return Role::LineBreak;
  // Tabs, U+200B and soft hyphens would also pass the test for hidden characters, so they must be
  // recognised before it.
  if (IsBreakingBlank(character) || character == kZeroWidthBlank) return Role::Blank;
  if (character == kSoftHyphen) return Role::SoftHyphen;
  if (character < ' ' || IsFormatting(character)) return Role::Hidden;
  const bool isIdeograph = IsIdeograph(character);
  if (IsOpeningMark(character)) return isIdeograph ? Role::WideOpeningMark : Role::OpeningMark;
  if (IsClosingMark(character)) return isIdeograph ? Role::WideClosingMark : Role::ClosingMark;
  return isIdeograph ? Role::Ideograph : Role::Letter;
}

void LineBreaker::Measure(std::u16string_view text, std::span<const TextStretch> stretches,
                          const TextSettings& settings, int32_t size) {
  Font& font = settings.GetFont();
  const float spacing = settings.characterSpacing * m_pixelsPerUnit;
  m_widths.assign(text.size(), 0);
  // Units that the loop doesn't reach stay hidden and without width: those of tags, and the second
  // halves of surrogate pairs.
  m_roles.assign(text.size(), Role::Hidden);
  bool isQuoted = false;
  for (const TextStretch& stretch : stretches) {
    const int32_t pixels = PixelsOf(stretch, settings, size);
    const auto begin = static_cast<size_t>(stretch.begin), end = static_cast<size_t>(stretch.end);
    if (stretch.kind == TextStretch::Kind::Picture) {
      m_widths[begin] = static_cast<float>(pixels);
      // An image may have line breaks on both sides, like an ideograph.
      m_roles[begin] = Role::Ideograph;
    }
    if (stretch.kind != TextStretch::Kind::Characters) continue;
    for (size_t unit = begin; unit < end;) {
      const char32_t character = CharacterAt(text, unit);
      Role& role = m_roles[unit] = RoleOf(character);
      if (role == Role::LineBreak) isQuoted = false;
      // The same sign opens and closes.
      if (character == '"') role = std::exchange(isQuoted, !isQuoted) ? Role::ClosingMark : Role::OpeningMark;
      if (role != Role::Hidden && role != Role::LineBreak && character != kZeroWidthBlank) {
        // A combining mark belongs to the character before it, which has the spacing.
        const char32_t shown = role == Role::SoftHyphen ? U'-' : character;
        const auto advance = static_cast<float>(font.Advance(shown, pixels, stretch.style));
        m_widths[unit] = advance > 0 ? advance + spacing : 0;
      }
      unit += static_cast<size_t>(UnitsOf(character));
    }
  }
}

// Two characters without a blank between them.
bool LineBreaker::MayBreakBetween(Role last, Role next) {
  using enum Role;
  // Hidden stands for the start of a line here, as Place doesn't record hidden characters. After a
  // blank, the break has already been allowed.
  if (last == Hidden || last == Blank) return false;
  if (last == OpeningMark || last == WideOpeningMark || next == ClosingMark || next == WideClosingMark) return false;
  return IsEastAsian(last) || IsEastAsian(next);
}

void LineBreaker::Place(int32_t unit) {
  const Role role = m_roles[static_cast<size_t>(unit)];
  if (role == Role::Hidden) return;
  if (role == Role::LineBreak) {
    EndLine(unit + 1, m_pen, m_solid);
    m_word = unit + 1;
    m_last = Role::Hidden;
    return;
  }
  const float width = m_widths[static_cast<size_t>(unit)];
  if (role == Role::SoftHyphen) {
    // Measure stored the width of a visible hyphen. It is taken away here, and BreakLine gives it
    // back if the line ends at this spot.
    m_widths[static_cast<size_t>(unit)] = 0;
    const bool isInWord = m_last != Role::Hidden && m_last != Role::Blank;
    // The break counts only if the hyphen still fits into the line too.
    if (isInWord && m_pen + width <= m_limit) AllowBreak(unit + 1, width);
    return;
  }
  if (role == Role::Blank) {
    // Blanks may go beyond the limit without ending the line, and m_solid stays at the end of the
    // last visible character.
    m_pen += width;
    AllowBreak(unit + 1);
  } else {
    // This must come before MakeRoom, which may need the break right before this character.
    if (MayBreakBetween(m_last, role)) AllowBreak(unit);
    MakeRoom(unit, width);
    m_pen += width;
    m_solid = m_pen;
  }
  m_last = role;
}

// `hyphen` is the width of the one that is shown when the line breaks here.
void LineBreaker::AllowBreak(int32_t unit, float hyphen) {
  // The pen is saved along with the break, so that BreakLine can tell what was placed behind it.
  m_break = m_word = unit;
  m_breakPen = m_pen;
  m_breakSolid = m_solid;
  m_breakHyphen = hyphen;
}

// Ends lines until something of this width fits after the pen position.
void LineBreaker::MakeRoom(int32_t unit, float width) {
  // After BreakLine the rest of the word may still leave too little room. Then m_break equals
  // m_first, and the word is split. A character wider than the limit gets a line of its own,
  // because the loop stops when the pen is at 0.
  while (m_pen + width > m_limit && m_pen > 0) {
    m_break > m_first ? BreakLine() : SplitWord(unit);
  }
}

void LineBreaker::BreakLine() {
  if (m_breakHyphen > 0) {
    const auto softHyphen = static_cast<size_t>(m_break) - 1;
    m_widths[softHyphen] = m_breakHyphen;
    m_roles[softHyphen] = Role::Letter;
  }
  // What was placed behind the break moves to the next line. With the break at pen 60, visible
  // text up to 55 and the pen at 95, the line is 55 wide and the next one starts with 35. This is
  // computed before EndLine sets the pen to 0.
  const float rest = m_pen - m_breakPen, width = m_breakSolid + m_breakHyphen;
  EndLine(m_break, width, width);
  m_pen = m_solid = rest;
}

void LineBreaker::SplitWord(int32_t unit) {
  // A column that is one character wide also parts ideographs from their marks.
  const bool isAtMark = IsEastAsian(m_last) || IsEastAsian(m_roles[static_cast<size_t>(unit)]);
  // A word that is split over several lines is listed once, by its first unit.
  if (!isAtMark && (m_splitWords.empty() || m_splitWords.back() != m_word)) m_splitWords.push_back(m_word);
  EndLine(unit, m_pen, m_solid);
}

void LineBreaker::EndLine(int32_t end, float width, float solid) {
  m_lines.push_back({m_first, end, width, solid});
  // The next line begins where this one ends, so the lines cover the text without gaps.
  m_first = end;
  m_pen = m_solid = 0;
}

void LineBreaker::MeasureHeights(std::span<const TextStretch> stretches, const TextSettings& settings, int32_t size) {
  const Font& font = settings.GetFont();
  const Reach usual = ReachOf(font, ToPixels(size, m_pixelsPerUnit));
  size_t first = 0;
  for (Line& line : m_lines) {
    while (first < stretches.size() && stretches[first].end <= line.first) ++first;
    Reach reach;
    // A stretch that goes on over several lines counts in each of them, so `first` passes only
    // those that end before the line.
    for (size_t i = first; i < stretches.size() && stretches[i].begin < line.end; ++i) {
      const TextStretch& stretch = stretches[i];
      if (stretch.kind == TextStretch::Kind::Tag) continue;
      const int32_t pixels = PixelsOf(stretch, settings, size);
      reach.Include(stretch.kind == TextStretch::Kind::Picture ? ReachOfPicture(pixels) : ReachOf(font, pixels));
    }
    // A line without characters or images, like the empty one after a final "\n", has the height
    // of the text's own size.
    if (reach.above == 0) reach = usual;
    line.height = reach.Height();
    line.baseline = reach.below;
  }
}

float LineBreaker::Width() const {
  float width = 0;
  for (const Line& line : m_lines) width = std::max(width, line.width);
  return width;
}

float LineBreaker::Height(size_t lines, float spacing) const {
  float height = 0;
  // Spacing applies to every line but the last: two lines of 20 with a spacing of 1.5 are 50 high.
  for (size_t i = 0; i < lines; ++i) height += i + 1 < lines ? m_lines[i].height * spacing : m_lines[i].height;
  return height;
}

bool LineBreaker::FitsInto(Vector2 extent, float spacing) const {
  // Blanks at the end of a line may stick out, so the visible width decides.
  const bool isTooWide =
      std::ranges::any_of(m_lines, [&](const Line& line) { return line.solid > extent.x + kTolerance; });
  return !isTooWide && Height(spacing) <= extent.y + kTolerance;
}

}  // namespace Engine
