#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/LineBreaker.h"
#include "engine/text/MarkRise.h"
#include "engine/text/TextSettings.h"

namespace Engine {

struct TextVertex {
  Vector2 position, texture;
  Colour32 colour;
};

// Lays texts out: where each character stands, and the quad of its glyph. Texts, input fields and whoever only wants
// to measure use one each, or share one; it lays out again only when text or settings differ from the last ones.
//
// Everything counts UTF-16 units of the text with its markup, and is in pixels around the rectangle's pivot, y up:
// divide by the pixels per unit to get back to the rectangle's own measure.
class TextGenerator {
 public:
  struct Line {
    int32_t first;  // its first unit
    float top, height;
  };
  struct Character {
    float x, width;
  };

  // Measuring without laying out: the width without wrapping, and the height when wrapped to the extent's width.
  float PreferredWidth(std::u16string_view text, const TextSettings& settings);
  float PreferredHeight(std::u16string_view text, const TextSettings& settings);

  void Populate(std::u16string_view text, const TextSettings& settings);
  void Invalidate();

  // Units before the first one that was cut; all of them when the text fits.
  int32_t VisibleCount() const { return m_visibleCount; }
  // Units on the lines that are laid out, which may be hidden ones, too.
  int32_t PlacedCount() const;
  int32_t Size() const { return m_size; }  // the one that fitted best, else that of the settings
  std::span<const Line> Lines() const { return m_lines; }
  // One for each unit and one for the end. Truncated ones stand after the last visible one, with a width of 0.
  std::span<const Character> Characters() const { return m_characters; }
  // Four vertices for each unit: top left, top right, bottom right, bottom left. They coincide for a unit without a
  // glyph. The vertices of <quad> images stand at the tag's index when the text is truncated; otherwise they follow at
  // the end, in their order.
  std::span<const TextVertex> Vertices() const { return m_vertices; }

  // The line at a height: -1 above the first one, the number of lines below the last. Between two lines it is the
  // nearer.
  int32_t LineAt(float y) const;
  int32_t LineOf(int32_t unit) const;
  // Its last unit, which is the break when it ends with one; the number of placed units for the last line.
  int32_t EndOfLine(int32_t line) const;
  // Behind its last word. Only the end of the text keeps its blanks: those at which a line was wrapped hang over its
  // edge.
  int32_t EndOfWords(int32_t line) const;
  // The caret position for a click at this point.
  int32_t UnitAt(Vector2 point) const;
  // The character that lies under this point; -1 beside the text.
  int32_t CharacterUnder(Vector2 point) const;

  int32_t Layouts() const { return m_layouts; }  // made so far, measuring included

 private:
  // What was laid out last.
  struct Work {
    std::u16string text;
    TextSettings settings;
    bool isDone = false;
    // False when text and settings are unchanged.
    bool Begin(std::u16string_view newText, const TextSettings& newSettings);
  };

  // Returns the font size that was used.
  int32_t BreakLines(std::u16string_view text, const TextSettings& settings);
  void PlaceAll();
  size_t CountVisibleLines(float& height) const;
  void PlaceLine(const LineBreaker::Line& line, Vector2& pen, size_t& stretch);
  void PlaceUnit(size_t unit, const TextStretch& stretch, Vector2 pen);
  void PlaceRest(Vector2 pen, size_t stretch);

  Work m_work, m_widthWork, m_heightWork;
  float m_preferredWidth = 0, m_preferredHeight = 0;
  std::vector<TextStretch> m_stretches;
  LineBreaker m_breaker;
  MarkRise m_marks;
  int32_t m_size = 0, m_visibleCount = 0, m_layouts = 0, m_textureVersion = 0;
  std::vector<Line> m_lines;
  std::vector<Character> m_characters;
  std::vector<TextVertex> m_vertices;
  std::vector<TextVertex> m_pictures;  // the vertices of inline images, which follow at the end
};

}  // namespace Engine
