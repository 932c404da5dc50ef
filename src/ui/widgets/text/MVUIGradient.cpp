/*
 * Recolours finished meshes, either glyph by glyph or as a whole. The first effect reads the mesh
 * as a triangle stream and hands six vertices at a time to AddBands, which appends coloured bands
 * to a second list that then takes the place of the mesh. The second effect leaves the vertices
 * where they are and overwrites their colours by height.
 */
#include "ui/widgets/text/MVUIGradient.h"

#include <algorithm>
#include <array>

#include "engine/scene/ReusableList.h"

using Engine::CanvasVertex;

namespace {

// A quad is six vertices of the triangle stream. These are its corners among them.
constexpr size_t kStreamedQuad = 6, kTopLeft = 0, kTopRight = 1, kBottomRight = 2, kBottomLeft = 4;

// The edge at which a gradient starts and the one at which it ends, with the corners that face each other.
struct GradientEdges {
  size_t start1, start2, end1, end2;
};
// Indexed by the value of EGradientDir, so the rows must keep the order of that enum.
constexpr std::array<GradientEdges, 4> kGradientEdges = {{
    {kTopLeft, kTopRight, kBottomLeft, kBottomRight},
    {kBottomLeft, kBottomRight, kTopLeft, kTopRight},
    {kTopLeft, kBottomLeft, kTopRight, kBottomRight},
    {kTopRight, kBottomRight, kTopLeft, kBottomLeft},
}};

}  // namespace

void MVUIGradient::SetGradientDir(EGradientDir direction) {
  m_GradientDir = direction;
  MarkGraphic();
}

void MVUIGradient::SetColorArray(std::vector<Engine::Colour> colours) {
  m_ColorArray = std::move(colours);
  MarkGraphic();
}

CanvasVertex MVUIGradient::CalcVertex(CanvasVertex vertex, const Engine::Colour& colour) {
  vertex.colour = colour;
  return vertex;
}

CanvasVertex MVUIGradient::CalcVertex(const CanvasVertex& a, const CanvasVertex& b, float t,
                                      const Engine::Colour& colour) {
  const auto between = [t](auto from, auto to) { return from + (to - from) * t; };
  CanvasVertex vertex;
  vertex.position = between(a.position, b.position);
  vertex.normal = between(a.normal, b.normal);
  vertex.tangent = between(a.tangent, b.tangent);
  vertex.texture = between(a.texture, b.texture);
  vertex.texture1 = between(a.texture1, b.texture1);
  vertex.colour = colour;
  return vertex;
}

void MVUIGradient::ChangeMesh(Engine::MeshBuilder& builder) {
  using Pool = Engine::ListPool<CanvasVertex>;
  std::vector<CanvasVertex> stream = Pool::Take(), bands = Pool::Take();
  builder.ReadTriangles(stream);
  // Guards the table index and the read of colour 0 in AddBands. When it fails, bands stays empty
  // and the graphic loses its triangles.
  if (m_ColorArray.size() >= 2 && static_cast<size_t>(m_GradientDir) < kGradientEdges.size()) {
    for (size_t first = 0; first + kStreamedQuad <= stream.size(); first += kStreamedQuad) {
      AddBands(&stream[first], bands);
    }
  }
  builder.SetTriangles(bands);
  Pool::GiveBack(std::move(bands));
  Pool::GiveBack(std::move(stream));
}

void MVUIGradient::AddBands(const CanvasVertex* quad, std::vector<CanvasVertex>& bands) const {
  const GradientEdges& edges = kGradientEdges[static_cast<size_t>(m_GradientDir)];
  const size_t last = m_ColorArray.size() - 1;
  // Finds the vertex of a colour on one side of the quad, measured back from the end. With three
  // colours, colour 1 has fromEnd 1/2 and lies in the middle; with five it has 3/4, which is a
  // quarter of the way from the start.
  const auto cut = [&](size_t start, size_t end, size_t colour) {
    if (colour == last) return CalcVertex(quad[end], m_ColorArray[colour]);
    const float fromEnd = static_cast<float>(last - colour) / static_cast<float>(last);
    return CalcVertex(quad[end], quad[start], fromEnd, m_ColorArray[colour]);
  };
  CanvasVertex start1 = CalcVertex(quad[edges.start1], m_ColorArray[0]);
  CanvasVertex start2 = CalcVertex(quad[edges.start2], m_ColorArray[0]);
  // A band starts on the vertices that ended the one before, so neighbours meet without a gap.
  // Three colours give two bands, twelve vertices in place of six.
  for (size_t colour = 1; colour <= last; ++colour) {
    const CanvasVertex end1 = cut(edges.start1, edges.end1, colour), end2 = cut(edges.start2, edges.end2, colour);
    bands.insert(bands.end(), {start1, start2, end2, end2, end1, start1});
    start1 = end1;
    start2 = end2;
  }
}

void UGUIGradient::ChangeMesh(Engine::MeshBuilder& builder) {
  // minmax needs at least one vertex.
  if (builder.VertexCount() == 0) return;
  const auto [lowest, highest] =
      std::ranges::minmax(builder.Vertices(), {}, [](const CanvasVertex& vertex) { return vertex.position.y; });
  const float height = highest.position.y - lowest.position.y;
  // A flat mesh would divide by zero below, so it keeps its colours.
  if (!(height > 0)) return;
  for (int32_t index = 0; index < builder.VertexCount(); ++index) {
    CanvasVertex vertex = builder.Vertex(index);
    const float t = std::clamp((vertex.position.y - lowest.position.y) / height, 0.0f, 1.0f);
    // The difference is an int and may be negative: from 200 to 100 at t 0.5 gives 150. Fractions
    // are cut off, so 0 to 255 gives 127.
    const auto channel = [t](uint8_t bottom, uint8_t top) {
      return static_cast<uint8_t>(static_cast<float>(bottom) + static_cast<float>(top - bottom) * t);
    };
    vertex.colour = {channel(bottomColor.r, topColor.r), channel(bottomColor.g, topColor.g),
                     channel(bottomColor.b, topColor.b), channel(bottomColor.a, topColor.a)};
    builder.SetVertex(index, vertex);
  }
}
