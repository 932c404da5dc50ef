/*
 * Reflects a graphic's vertices about the centre of its node's rectangle. The flip moves the
 * vertices of the triangle stream, while the mirror squeezes the mesh into a half or a quarter and
 * appends reflected copies. The setters mark the graphic, since a new flag takes effect only in
 * ChangeMesh.
 */
#include "ui/widgets/layout/ImageEffects.h"

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

using Engine::CanvasVertex;
using Engine::MeshBuilder;

namespace {

// With a centre at x 50, x 20 becomes 2 * 50 - 20 = 80.
CanvasVertex MirroredVertex(CanvasVertex vertex, Engine::Vector2 centre, bool inX, bool inY) {
  if (inX) vertex.position.x = 2 * centre.x - vertex.position.x;
  if (inY) vertex.position.y = 2 * centre.y - vertex.position.y;
  return vertex;
}

void AppendMirroredCopy(MeshBuilder& builder, Engine::Vector2 centre, bool inX) {
  const int32_t count = builder.VertexCount();
  for (int32_t i = 0; i < count; ++i) builder.AddVertex(MirroredVertex(builder.Vertex(i), centre, inX, !inX));
  // Takes each four vertices in a row as a quad. Reflection reverses the winding, so the corners
  // are listed backwards.
  for (int32_t k = count; k + 3 < 2 * count; k += 4) {
    builder.AddTriangle(k + 2, k + 1, k);
    builder.AddTriangle(k, k + 3, k + 2);
  }
}

}  // namespace

void MVUIImageFlip::SetFlipType(EFlipType type) {
  m_FlipType = type;
  MarkGraphic();
}

void MVUIImageFlip::ChangeMesh(MeshBuilder& builder) {
  const Engine::Vector2 centre = Engine::NodeRectangle::Of(GetNode()).Rect().Centre();
  std::vector<CanvasVertex> stream;
  builder.ReadTriangles(stream);
  for (CanvasVertex& vertex : stream) {
    vertex = MirroredVertex(vertex, centre, m_FlipType != EFlipType::Vertical, m_FlipType != EFlipType::Horizontal);
  }
  builder.SetTriangles(stream);
}

void MVUIImageMirror::SetHorizontal(bool horizontal) {
  m_horizontal = horizontal;
  MarkGraphic();
}

void MVUIImageMirror::SetVertical(bool vertical) {
  m_vertical = vertical;
  MarkGraphic();
}

void MVUIImageMirror::ChangeMesh(MeshBuilder& builder) {
  const Engine::Rectangle rect = Engine::NodeRectangle::Of(GetNode()).Rect();
  for (int32_t i = 0; i < builder.VertexCount(); ++i) {
    CanvasVertex vertex = builder.Vertex(i);
    // With rect.x -50 and a width of 100, the right edge at 50 moves to 0, the centre.
    if (m_horizontal) vertex.position.x = (vertex.position.x + rect.x) / 2;
    if (m_vertical) vertex.position.y = (vertex.position.y + rect.Max().y) / 2;
    builder.SetVertex(i, vertex);
  }
  if (m_horizontal) AppendMirroredCopy(builder, rect.Centre(), true);
  // Copies the first copy too: with both flags, 4 vertices become 8 and then 16.
  if (m_vertical) AppendMirroredCopy(builder, rect.Centre(), false);
}
