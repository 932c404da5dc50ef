// The triangles of the kit's widgets. Only a drawing device asks for them, so none are kept.

#include "engine/canvas/PictureMesh.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitRoot.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/text/StrokeThickness.h"
#include "engine/values/Rectangles.h"

namespace Engine {
namespace {

// The directions in which a label's effect repeats its glyphs: a shadow takes the first, an outline four.
constexpr Vector2 kEffectDirections[] = {{1, -1}, {-1, 1}, {1, 1}, {-1, -1}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};

// The number is how many entries are used from the start of kEffectDirections, so the order of
// that table decides where the copies lie.
size_t EffectCopies(KitTextEffect effect) {
  return effect == KitTextEffect::Shadow     ? 1
         : effect == KitTextEffect::Outline  ? 4
         : effect == KitTextEffect::Outline8 ? 8
                                             : 0;
}

void AddGlyphs(std::span<const TextVertex> vertices, Vector2 offset, const Colour* effectColour, MeshBuilder& builder) {
  std::array<CanvasVertex, 4> corners;
  // Takes four vertices for each glyph, so the span's size has to be a multiple of 4.
  for (size_t first = 0; first < vertices.size(); first += corners.size()) {
    for (size_t i = 0; i < corners.size(); ++i) {
      const TextVertex& vertex = vertices[first + i];
      corners[i].position = vertex.position + offset;
      corners[i].texture = vertex.texture;
      // An effect keeps its own colour but takes over the glyph's alpha, so it fades along with
      // the text: 0.8 behind a glyph at 0.5 becomes 0.4.
      corners[i].colour =
          effectColour ? Colour32(*effectColour * Colour(1, 1, 1, Colour(vertex.colour).a)) : vertex.colour;
    }
    builder.AddQuad(corners);
  }
}

// A stroke below each character of the runs, in its colour.
void AddUnderlines(const TextGenerator& text, const KitText& read, Vector2 solidPoint, float unitsPerPixel,
                   std::vector<TextVertex>& vertices) {
  // A tenth of the text's size but at least 2 before it is fitted to pixels: size 40 asks for 4,
  // size 16 for 2 rather than 1.6.
  const float thickness = StrokeThickness(std::max(static_cast<float>(text.Size()) / 10, 2.0f), unitsPerPixel);
  // How many units have glyphs here, taken before strokes are appended to the same vector. For a
  // partly revealed text it also ends the strokes at the last revealed character.
  const auto end = static_cast<int32_t>(vertices.size() / 4);
  for (const KitText::Run& run : read.underlined) {
    int32_t lineIndex = -1, endOfWords = 0;
    for (int32_t unit = run.begin; unit < std::min({run.end, end, text.VisibleCount()}); ++unit) {
      const TextGenerator::Character& character = text.Characters()[static_cast<size_t>(unit)];
      if (const int32_t unitsLine = text.LineOf(unit); unitsLine != lineIndex) {
        lineIndex = unitsLine;
        endOfWords = text.EndOfWords(lineIndex);
      }
      // Blanks after the last word of a line get no stroke.
      if (character.width == 0 || unit >= endOfWords) continue;
      const TextGenerator::Line& line = text.Lines()[static_cast<size_t>(lineIndex)];
      const float bottom = line.top - line.height;
      // A copy, since push_back may move the vertices while the stroke is being added.
      const Colour32 colour = vertices[static_cast<size_t>(unit) * 4].colour;
      // All four corners use the same point of the font's texture, so the stroke has one even
      // colour and can be drawn together with the glyphs.
      for (const Vector2 corner : CornersOf({character.x, bottom, character.width, thickness}))
        vertices.push_back({corner, solidPoint, colour});
    }
  }
}

}  // namespace

void KitPicture::BuildMesh(MeshBuilder& builder) {
  const Texture* texture = GetTexture();
  if (!texture || m_drawType == KitDrawType::Waiting) return;
  PictureMesh picture{.rectangle = LocalRectangle(), .colour = GetColour(), .outer = TextureCoordinates()};
  if (m_drawType == KitDrawType::Sliced) {
    const Vector4 border = picture.border = Border();
    const auto width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
    // Moves each edge inwards by its border as a share of the texture: with borders of 8 on a
    // texture of 64 by 64, outer edges at 0 and 1 become 0.125 and 0.875.
    picture.inner = picture.outer + Vector4{border.x / width, border.y / height, -border.z / width, -border.w / height};
  } else if (m_drawType == KitDrawType::Filled) {
    picture.fillMethod = static_cast<FillMethod>(m_fillDirection);  // both enumerations have the same three values
    picture.fillAmount = m_fillAmount;
    picture.fillsFromEnd = m_isFillInverted;
  }
  picture.Build(builder);
}

Vector4 KitSprite::TextureCoordinates() const {
  return GetSprite()->OuterCoordinates();
}

void KitLabel::BuildMesh(MeshBuilder& builder) {
  // Lays the text out first; m_read and m_generator, used below, are current only after that.
  std::span<const TextVertex> vertices = LaidOut().Vertices();
  if (m_revealed >= 0) {
    // The revealed text has no tags, so its length is first turned into a position among the
    // laid-out units, each with four vertices: position 10 keeps 40. The minimum covers a text of
    // which less was laid out.
    const auto end = static_cast<size_t>(m_read.EndOfPart(static_cast<int32_t>(RevealedUnits().size())));
    vertices = vertices.first(std::min(vertices.size(), end * 4));
  }
  std::vector<TextVertex> withUnderlines;
  if (!m_read.underlined.empty()) {
    // The generator's vertices are read-only, so strokes go into a copy. It is declared outside
    // this block because the span points into it until the end.
    withUnderlines.assign(vertices.begin(), vertices.end());
    const KitRoot* root = KitRoot::Of(&GetNode());
    AddUnderlines(m_generator, m_read, GetFont().SolidPoint(), root ? root->UnitsPerPixel() : 1, withUnderlines);
    vertices = withUnderlines;
  }
  // Effects go in before the text, so that it is drawn over them. The strokes are among the
  // vertices by now and get the effect too.
  for (size_t i = 0; i < EffectCopies(m_effect); ++i) {
    const Vector2 offset{kEffectDirections[i].x * m_effectDistance.x, kEffectDirections[i].y * m_effectDistance.y};
    AddGlyphs(vertices, offset, &m_effectColour, builder);
  }
  AddGlyphs(vertices, {}, nullptr, builder);
}

const TextGenerator& KitLabel::LaidOut() {
  ProcessText();
  return m_generator;
}

}  // namespace Engine
