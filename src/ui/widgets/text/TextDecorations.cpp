/*
 * Edits the mesh of a laid-out text in place: it turns the glyph at the cut into an ellipsis,
 * records where emoji pictures go while it collapses their placeholders, and appends quads for
 * underlined runs. The layout counts in pixels and the mesh in units, so lengths taken from a
 * generator are divided by m_pixelsPerUnit. AddEllipsis has to come first because it may lower
 * m_shownCount, at which PlaceEmoji stops. AddUnderlines has to come last because its quads raise
 * the vertex count against which the emoji quads are checked.
 */
#include "ui/widgets/text/TextDecorations.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Markup.h"
#include "engine/text/StrokeThickness.h"
#include "engine/text/Text.h"
#include "ui/widgets/text/AtlasIndexAsset.h"

namespace Widgets {
namespace {

using Engine::CanvasVertex;
using Engine::Colour32;
using Engine::Vector2;

constexpr int32_t kGlyphVertices = 4;
constexpr float kEllipsisDrop = 0.85f;  // from the top of its line, in line heights
constexpr float kThinnestUnderline = 2.5f;

struct DecorationState {
  Engine::TextGenerator DecoGenerator;  // lays out anew whenever the settings differ, so nobody has to invalidate it
};

// The corners in the order of a glyph's vertices.
std::array<Vector2, 4> GlyphCorners(float left, float bottom, float right, float top) {
  return {{{left, top}, {right, top}, {right, bottom}, {left, bottom}}};
}

}  // namespace

TextDecorator::TextDecorator(Engine::Text& text, Engine::MeshBuilder& mesh)
    : m_text(text),
      m_mesh(mesh),
      m_units(text.Units()),
      m_layout(text.LaidOut()),
      m_pixelsPerUnit(text.PixelsPerUnit()),
      m_shownCount(m_layout.VisibleCount()) {}

// Lays out one character with the settings of the whole text. The result is a view of the shared
// generator's vertices, so it holds only until that generator is populated again.
TextDecorator::Glyph TextDecorator::LayOutGlyph(std::u16string_view character) const {
  Engine::TextGenerator& generator = Engine::FreshState<DecorationState>().DecoGenerator;
  generator.Populate(character, m_text.SettingsFor(m_text.Rect().Size()));
  return generator.Vertices().first<4>();
}

void TextDecorator::AddEllipsis() {
  int32_t cut = m_layout.VisibleCount();
  // Only a cut text has a unit at index cut that isn't visible and whose four vertices can be
  // reused.
  if (cut < 1 || cut >= std::ssize(m_units)) return;
  const Glyph glyph = LayOutGlyph(u"…");
  const Vector2 diagonal = (glyph[2].position - glyph[0].position) / m_pixelsPerUnit;
  const float width = std::abs(diagonal.x), height = std::abs(diagonal.y);
  const auto leftOf = [&](int32_t unit) { return m_mesh.Vertex(unit * kGlyphVertices).position.x; };

  // The ellipsis has the colour of the last character up to the cut that can be seen.
  Colour32 colour(0, 0, 0, 0);
  // Blanks and transparent glyphs are passed over. If nothing else is found, the colour stays
  // transparent and so does the ellipsis.
  for (int32_t unit = cut; unit >= 0 && colour.a == 0; --unit) {
    if (m_units[unit] != u' ' && m_units[unit] != u'\u00A0') colour = m_mesh.Vertex(unit * kGlyphVertices).colour;
  }

  // With the right edge at 100 and an ellipsis 12 wide, a glyph that begins at 95 leaves only 5
  // and turns transparent. If the one before it begins at 86, that leaves 14, and the ellipsis
  // goes there. The search ends at unit 1 even if the room is still too small, so the first glyph
  // stays.
  for (; cut > 1 && m_text.Rect().Rect().Max().x - leftOf(cut) < width; --cut) {
    for (int32_t index = cut * kGlyphVertices; index < (cut + 1) * kGlyphVertices; ++index) {
      CanvasVertex vertex = m_mesh.Vertex(index);
      vertex.colour = Colour32(0, 0, 0, 0);
      m_mesh.SetVertex(index, vertex);
    }
  }
  m_shownCount = cut;

  // Looked up after the search, since cut may have moved to another line by now.
  const Engine::TextGenerator::Line& line = m_layout.Lines()[m_layout.LineOf(cut)];
  const float left = leftOf(cut), bottom = (line.top - kEllipsisDrop * line.height) / m_pixelsPerUnit;
  const std::array<Vector2, 4> corners = GlyphCorners(left, bottom, left + width, bottom + height);
  for (int32_t corner = 0; corner < kGlyphVertices; ++corner) {
    CanvasVertex vertex = m_mesh.Vertex(cut * kGlyphVertices + corner);
    vertex.position = {corners[corner].x, corners[corner].y, vertex.position.z};
    vertex.texture = glyph[corner].texture;
    vertex.colour = colour;
    m_mesh.SetVertex(cut * kGlyphVertices + corner, vertex);
  }
}

void TextDecorator::PlaceEmoji(std::span<TextImgInfo> emoji) {
  for (TextImgInfo& entry : emoji) entry.display = false;
  if (emoji.empty()) return;
  // The quads of a text that is seen whole follow its glyphs. Those that a player typed by hand are among them.
  const bool isCut = m_layout.VisibleCount() < std::ssize(m_units);
  // In a text of 10 units that is seen whole, the first picture has quad 10, which begins at
  // vertex 40, and the second begins at 44. In a cut text the quad is the one at the emoji's own
  // index.
  auto quad = static_cast<int32_t>(m_units.size());
  auto entry = emoji.begin();
  for (const Engine::TextStretch& stretch : Engine::ReadStretches(m_units, m_text.SettingsFor({}))) {
    if (stretch.kind != Engine::TextStretch::Kind::Picture) continue;
    while (entry != emoji.end() && entry->index < stretch.begin) ++entry;
    // Stretches and entries both ascend, so one pass pairs them, and the first entry beyond the
    // shown part ends it. This needs the emoji sorted by index, as ProcessText lists them.
    if (entry == emoji.end() || entry->index >= m_shownCount) return;
    if (entry->index == stretch.begin) PlaceOneEmoji(*entry, (isCut ? entry->index : quad) * kGlyphVertices);
    ++quad;
  }
}

void TextDecorator::PlaceOneEmoji(TextImgInfo& emoji, int32_t firstVertex) {
  if (firstVertex + kGlyphVertices > m_mesh.VertexCount()) return;
  for (int32_t corner = 0; corner < kGlyphVertices; ++corner) {
    CanvasVertex vertex = m_mesh.Vertex(firstVertex + corner);
    // The first turn stores the top left corner, and each vertex then moves onto it. The quad
    // stays in the mesh without any area, so the placeholder isn't drawn while its colour can
    // still be read below.
    emoji.pos[corner] = vertex.position;
    vertex.position = emoji.pos[0];
    m_mesh.SetVertex(firstVertex + corner, vertex);
  }
  if (!emoji.frame || emoji.pos[0].x > emoji.pos[2].x) return;
  emoji.display = m_mesh.Vertex(firstVertex).colour.a > 0;  // else its text is only there to keep the room
  emoji.uv = emoji.frame->uv;
  const std::vector<float>& offset = emoji.frame->offset;
  if (offset.size() < 4) return;
  // The offsets stand in the order left, right, top, bottom, as fractions of the emoji's size. At
  // font size 20 that size is 18, so a left offset of 0.1 shifts both left corners by 1.8.
  const std::array<Vector2, 4> shifts = GlyphCorners(offset[0], offset[3], offset[1], offset[2]);
  const int32_t fontSize = m_text.HasBestFit() ? m_layout.Size() : m_text.FontSize();
  const float size = static_cast<float>(fontSize) * kEmojiScale;
  for (int32_t corner = 0; corner < kGlyphVertices; ++corner) emoji.pos[corner] += shifts[corner] * size;
}

void TextDecorator::AddUnderlines(std::span<const UnderLineInfo> runs) {
  if (runs.empty() || m_layout.Lines().empty()) return;
  for (const UnderLineInfo& run : runs) {
    // A run from 5 to 30 in a text with 20 visible units ends at 20.
    const int32_t end = std::min(run.endIdx, m_layout.VisibleCount());
    int32_t first = run.startIdx;
    for (int32_t line = m_layout.LineOf(first); first < end; ++line) {
      AddUnderline(line, first, std::min(end, m_layout.EndOfWords(line)), run.color);
      first = m_layout.EndOfLine(line) + 1;
    }
  }
}

void TextDecorator::AddUnderline(int32_t line, int32_t first, int32_t end, const Engine::Colour& colour) {
  if (first >= end) return;
  const auto characters = m_layout.Characters();
  const float left = characters[first].x / m_pixelsPerUnit;
  const float edge = (characters[end - 1].x + characters[end - 1].width) / m_pixelsPerUnit;
  const float right = std::min(edge, m_text.Rect().Rect().Max().x);
  if (right <= left) return;  // all of it lies beyond the edge, in a text that may be wider than its rectangle
  const float bottom = (m_layout.Lines()[line].top - m_layout.Lines()[line].height) / m_pixelsPerUnit;
  // A tenth of the font size, so the minimum of 2.5 holds up to size 25: size 14 would give 1.4
  // and gets 2.5, size 40 gets 4.
  const float thickness = std::max(static_cast<float>(m_text.FontSize()) / 10, kThinnestUnderline);
  const float top = bottom + Engine::StrokeThickness(thickness, 1 / Engine::Canvas::ScaleAt(m_text.GetNode()));

  const Vector2 solidPoint = m_text.GetFont()->SolidPoint();
  const std::array<Vector2, 4> corners = GlyphCorners(left, bottom, right, top);
  std::array<CanvasVertex, 4> quad;
  for (int32_t corner = 0; corner < kGlyphVertices; ++corner) {
    quad[corner].position = corners[corner];
    // All four corners share one point of the font's texture, so the quad is filled evenly with
    // the run's colour.
    quad[corner].texture = solidPoint;
    quad[corner].colour = colour;
  }
  m_mesh.AddQuad(quad);
}

}  // namespace Widgets
