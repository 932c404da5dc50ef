#pragma once

#include <span>
#include <string_view>

#include "ui/widgets/text/TextProcessing.h"

namespace Engine {
class MeshBuilder;
class Text;
class TextGenerator;
struct TextVertex;
}  // namespace Engine

namespace Widgets {

// Adds to the glyph mesh of a text what the platform doesn't draw. It is made for one build of the mesh, which has four
// vertices for each unit of the text, and decorates in the order of its methods.
class TextDecorator {
 public:
  TextDecorator(Engine::Text& text, Engine::MeshBuilder& mesh);

  // Turns the glyph where the text is cut into "…". Glyphs before it give way until that fits.
  void AddEllipsis();
  // Tells each emoji that is seen where its picture goes, and hides its placeholder.
  void PlaceEmoji(std::span<TextImgInfo> emoji);
  // One quad for each line of each run.
  void AddUnderlines(std::span<const UnderLineInfo> runs);

 private:
  using Glyph = std::span<const Engine::TextVertex, 4>;

  Glyph LayOutGlyph(std::u16string_view character) const;
  void PlaceOneEmoji(TextImgInfo& emoji, int32_t firstVertex);
  void AddUnderline(int32_t line, int32_t first, int32_t end, const Engine::Colour& colour);

  Engine::Text& m_text;
  Engine::MeshBuilder& m_mesh;
  std::u16string_view m_units;
  const Engine::TextGenerator& m_layout;
  float m_pixelsPerUnit;
  int32_t m_shownCount;  // of units: the visible ones, less those that gave way to the ellipsis
};

}  // namespace Widgets
