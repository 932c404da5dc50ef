/*
 * Lays a text out in pixels. Each entry point asks its own Work whether the input is new, and if
 * so BreakLines chooses the size and fills the stretches and the breaker. Populate then has
 * PlaceAll turn these into positions and quads. The breaker and the stretches are shared by
 * measuring and placing, so they hold whatever was broken last and must be read straight after
 * BreakLines. Characters and vertices are indexed by unit, with four vertices for each.
 */
#include "engine/text/TextGenerator.h"

#include <algorithm>
#include <array>

#include "engine/text/CharacterKinds.h"

namespace Engine {
namespace {

constexpr float kFitTolerance = 0.01f;
// A text with more characters than the texture holds would rebuild it for ever.
constexpr int kMostAttempts = 4;

using Quad = std::array<TextVertex, 4>;

// The corners run clockwise from the top left, with y pointing up. Equal `min` and `max` give a
// quad without area, which fills the place of a unit that draws nothing.
Quad MakeQuad(Vector2 min, Vector2 max, const Glyph& glyph, Colour32 colour) {
  return {{{{min.x, max.y}, glyph.topLeft, colour},
           {max, glyph.topRight, colour},
           {{max.x, min.y}, glyph.bottomRight, colour},
           {min, glyph.bottomLeft, colour}}};
}

}  // namespace

// A setting left out of this comparison could change without a new layout, because Work::Begin
// would take the old one for current.
bool TextSettings::operator==(const TextSettings& other) const {
  return font.IsSame(other.font) && size == other.size && style == other.style && colour == other.colour &&
         lineSpacing == other.lineSpacing && characterSpacing == other.characterSpacing && anchor == other.anchor &&
         horizontal == other.horizontal && vertical == other.vertical && hasBestFit == other.hasBestFit &&
         smallestSize == other.smallestSize && largestSize == other.largestSize && splitsWords == other.splitsWords &&
         smallestSizeForWords == other.smallestSizeForWords && hasMarkup == other.hasMarkup &&
         pictureSize == other.pictureSize && extent == other.extent && pivot == other.pivot &&
         pixelsPerUnit == other.pixelsPerUnit && hasHiddenLines == other.hasHiddenLines;
}

bool TextGenerator::Work::Begin(std::u16string_view newText, const TextSettings& newSettings) {
  TextSettings resolved = newSettings;
  // The font is stored as GetFont resolves it, so the comparison sees the one that is really used.
  resolved.font = &newSettings.GetFont();
  if (isDone && text == newText && settings == resolved) return false;
  text = newText;
  settings = resolved;
  isDone = true;
  return true;
}

void TextGenerator::Invalidate() {
  m_work.isDone = m_widthWork.isDone = m_heightWork.isDone = false;
}

float TextGenerator::PreferredWidth(std::u16string_view text, const TextSettings& settings) {
  TextSettings free = settings;
  free.horizontal = HorizontalOverflow::Overflow;
  if (m_widthWork.Begin(text, free)) {
    BreakLines(text, m_widthWork.settings);
    m_preferredWidth = m_breaker.Width();
  }
  return m_preferredWidth;
}

float TextGenerator::PreferredHeight(std::u16string_view text, const TextSettings& settings) {
  if (m_heightWork.Begin(text, settings)) {
    BreakLines(text, m_heightWork.settings);
    m_preferredHeight = m_breaker.Height(settings.lineSpacing);
  }
  return m_preferredHeight;
}

void TextGenerator::Populate(std::u16string_view text, const TextSettings& settings) {
  Font& font = settings.GetFont();
  // Begin has to come first, as it also records the new input. Even a known text is placed again
  // when the font texture has a new version, since its vertices then point to old glyph positions.
  if (!m_work.Begin(text, settings) && m_textureVersion == font.TextureVersion()) return;
  // This is repeated even if just the texture has changed, because a measurement in between may
  // have left other lines in the breaker.
  m_size = BreakLines(text, m_work.settings);
  // Looking up glyphs can rebuild the texture halfway, which spoils the quads made before, so the
  // pass is repeated. If the last attempt fails too, the noted version stays behind the font's and
  // the next call tries again.
  for (int attempt = 0; attempt < kMostAttempts; ++attempt) {
    m_textureVersion = font.TextureVersion();
    PlaceAll();
    if (m_textureVersion == font.TextureVersion()) break;
  }
}

int32_t TextGenerator::BreakLines(std::u16string_view text, const TextSettings& settings) {
  ++m_layouts;
  m_stretches = ReadStretches(text, settings);
  const Vector2 extent = settings.extent * settings.pixelsPerUnit;
  const float limit = settings.horizontal == HorizontalOverflow::Wrap ? extent.x : 0;
  if (!settings.hasBestFit || extent.x <= 0 || extent.y <= 0) {
    const int32_t size = settings.hasBestFit ? settings.smallestSize : settings.size;
    m_breaker.Break(text, m_stretches, settings, size, limit);
    return size;
  }

  // Words that are split even at a small size don't keep the text there.
  m_breaker.Break(text, m_stretches, settings, std::max(settings.smallestSize, settings.smallestSizeForWords), limit);
  // This is a copy, because the next Break overwrites the breaker's list.
  const std::vector<int32_t> longWords = m_breaker.SplitWords();
  // Going down from the largest size, the first that fits is the answer. With 10 and 40 it tries
  // 40 to 11; 10 is taken unchecked, after breaking once more, since the breaker still holds the
  // lines of a larger size.
  for (int32_t size = std::min(settings.largestSize, Font::kLargestSize); size > settings.smallestSize; --size) {
    m_breaker.Break(text, m_stretches, settings, size, limit);
    const bool keepsWords = settings.splitsWords || std::ranges::includes(longWords, m_breaker.SplitWords());
    if (keepsWords && m_breaker.FitsInto(extent, settings.lineSpacing)) return size;
  }
  m_breaker.Break(text, m_stretches, settings, settings.smallestSize, limit);
  return settings.smallestSize;
}

int32_t TextGenerator::PlacedCount() const {
  return m_work.settings.hasHiddenLines ? static_cast<int32_t>(m_work.text.size()) : m_visibleCount;
}

size_t TextGenerator::CountVisibleLines(float& height) const {
  const TextSettings& settings = m_work.settings;
  const float room = settings.extent.y * settings.pixelsPerUnit + kFitTolerance;
  // Some fonts, such as those for Thai, have lines that are much higher than their letters. If the letters of a first
  // line fit, it is seen.
  const bool hasRoomForLetters = static_cast<float>(LineBreaker::ToPixels(m_size, settings.pixelsPerUnit)) <= room;
  float top = 0;
  height = 0;
  size_t count = 0;
  for (const LineBreaker::Line& line : m_breaker.Lines()) {
    const bool isSeen = count == 0 && hasRoomForLetters;
    if (settings.vertical == VerticalOverflow::Truncate && !isSeen && top + line.height > room) break;
    // The spacing counts between lines but not below the last. Two lines of height 20 with a
    // spacing of 1.5 start at 0 and 30, and the height is 50.
    height = top + line.height;
    top += line.height * settings.lineSpacing;
    ++count;
  }
  return count;
}

void TextGenerator::PlaceAll() {
  const TextSettings& settings = m_work.settings;
  const std::span<const LineBreaker::Line> lines = m_breaker.Lines();
  const size_t units = m_work.text.size();
  float height = 0;
  const size_t visibleLines = CountVisibleLines(height);
  m_visibleCount = visibleLines < lines.size() ? lines[visibleLines].first : static_cast<int32_t>(units);
  m_lines.clear();
  m_pictures.clear();
  m_characters.assign(units + 1, {});
  m_vertices.assign(units * 4, {});

  const Vector2 extent = settings.extent * settings.pixelsPerUnit;
  const auto anchor = static_cast<int32_t>(settings.anchor);
  // The anchors count row by row from the upper left, three to a row. Anchor 5 gives row 0.5 and
  // column 1: middle, right.
  const float row = static_cast<float>(anchor / 3) / 2, column = static_cast<float>(anchor % 3) / 2;
  // The origin is the pivot. With an extent of 100, a pivot of 0.5, a height of 40 and row 0.5,
  // the top is 50 - 60 * 0.5 = 20.
  float top = (1 - settings.pivot.y) * extent.y - (extent.y - height) * row;
  Vector2 pen{-settings.pivot.x * extent.x, top};
  size_t stretch = 0;
  for (size_t i = 0; i < (settings.hasHiddenLines ? lines.size() : visibleLines); ++i) {
    const LineBreaker::Line& line = lines[i];
    // Blanks that hang over the edge don't push the line aside.
    const float width = std::clamp(extent.x, line.solid, std::max(line.solid, line.width));
    // A line with a solid width of 80 and a full width of 95 counts as 90 in an extent of 90. With
    // 95, a right-aligned line would start 5 pixels left of the edge.
    pen = {(extent.x - width) * column - settings.pivot.x * extent.x, top - line.height + line.baseline};
    m_lines.push_back({line.first, top, line.height});
    PlaceLine(line, pen, stretch);
    top -= line.height * settings.lineSpacing;
  }
  PlaceRest(pen, stretch);
  // When no line is cut off, images follow behind all the glyphs as extra quads, and their own
  // units keep empty ones. Otherwise PlaceUnit puts them at their units, so none is drawn twice.
  if (m_visibleCount == static_cast<int32_t>(units)) {
    m_vertices.insert(m_vertices.end(), m_pictures.begin(), m_pictures.end());
  }
}

// Leaves the pen at the end of the line.
void TextGenerator::PlaceLine(const LineBreaker::Line& line, Vector2& pen, size_t& stretch) {
  // The stretches are in order and without gaps, so skipping those that end at or before a unit
  // finds its own. The index never goes back and is carried from line to line.
  for (int32_t unit = line.first; unit < line.end; ++unit) {
    while (m_stretches[stretch].end <= unit) ++stretch;
    const float width = m_breaker.Widths()[static_cast<size_t>(unit)];
    m_characters[static_cast<size_t>(unit)] = {pen.x, width};
    PlaceUnit(static_cast<size_t>(unit), m_stretches[stretch], pen);
    pen.x += width;
  }
}

void TextGenerator::PlaceUnit(size_t unit, const TextStretch& stretch, Vector2 pen) {
  const float width = m_breaker.Widths()[unit];
  Quad quad = MakeQuad(pen, pen, {}, stretch.colour);
  // Just the first unit of an image tag has a width, so the image is made once. It reaches a fifth
  // below the baseline: 4 pixels at a width of 20.
  if (width > 0 && stretch.kind == TextStretch::Kind::Picture) {
    const Vector2 min = pen - Vector2{0, width / 5};
    const Quad picture = MakeQuad(min, min + Vector2{width, width}, {}, stretch.colour);
    m_pictures.insert(m_pictures.end(), picture.begin(), picture.end());
    if (m_visibleCount < static_cast<int32_t>(m_work.text.size())) quad = picture;
  } else if (stretch.kind == TextStretch::Kind::Characters && m_breaker.HasGlyph(unit)) {
    const char32_t written = CharacterAt(m_work.text, unit), character = written == kSoftHyphen ? U'-' : written;
    const int32_t size = LineBreaker::PixelsOf(stretch, m_work.settings, m_size);
    const bool isMark = width == 0;
    Glyph glyph;
    if (!IsBlank(character) && m_work.settings.font->FindGlyph(character, size, stretch.style, glyph)) {
      // The pen has already passed the spacing behind the letter, so a mark steps back over it.
      // The pen is a copy, and the line isn't affected.
      if (isMark) pen.x -= m_work.settings.characterSpacing * m_work.settings.pixelsPerUnit;
      // The marks keep the height reached so far, so glyphs must come here in text order, each
      // once in a pass.
      pen.y += static_cast<float>(m_marks.Next(character, glyph, isMark));
      const Vector2 min{static_cast<float>(glyph.minX), static_cast<float>(glyph.minY)};
      const Vector2 max{static_cast<float>(glyph.maxX), static_cast<float>(glyph.maxY)};
      quad = MakeQuad(pen + min, pen + max, glyph, stretch.colour);
    }
  }
  std::ranges::copy(quad, m_vertices.begin() + static_cast<std::ptrdiff_t>(unit) * 4);
}

// Gives positions to the truncated characters and to the end of the text.
void TextGenerator::PlaceRest(Vector2 pen, size_t stretch) {
  const size_t units = m_work.text.size();
  // Truncated units collect at the end of the last placed line with a width of 0. With hidden
  // lines every unit is placed already, and just the entry for the end of the text remains.
  for (auto unit = static_cast<size_t>(PlacedCount()); unit < units; ++unit) {
    while (m_stretches[stretch].end <= static_cast<int32_t>(unit)) ++stretch;
    m_characters[unit] = {pen.x, 0};
    std::ranges::copy(MakeQuad(pen, pen, {}, m_stretches[stretch].colour),
                      m_vertices.begin() + static_cast<std::ptrdiff_t>(unit) * 4);
  }
  m_characters[units] = {pen.x, 0};
}

}  // namespace Engine
