/*
 * Gives a graphic's mesh a shadow or an outline by adding copies of its vertices. ChangeMesh reads
 * the triangles, lets the virtual ChangeVertices alter them and writes them back, so an outline
 * replaces only that middle step. The setters mark the graphic because their values take effect
 * only when ChangeMesh runs.
 */
#include "engine/canvas/Shadow.h"

namespace Engine {

void Shadow::SetEffectColour(const Colour& colour) {
  m_colour = colour;
  MarkGraphic();
}
void Shadow::SetDistance(Vector2 distance) {
  m_distance = distance;
  MarkGraphic();
}
void Shadow::SetUsesGraphicAlpha(bool uses) {
  m_usesGraphicAlpha = uses;
  MarkGraphic();
}

void Shadow::ChangeMesh(MeshBuilder& builder) {
  static std::vector<CanvasVertex> vertices;  // reused for its capacity; meshes are built one at a time
  builder.ReadTriangles(vertices);
  ChangeVertices(vertices);
  builder.SetTriangles(vertices);
}

void Shadow::ChangeVertices(std::vector<CanvasVertex>& vertices) {
  ApplyShadow(vertices, 0, vertices.size(), m_distance);
}

void Shadow::ApplyShadow(std::vector<CanvasVertex>& vertices, size_t start, size_t end, Vector2 by) const {
  vertices.reserve(vertices.size() + end - start);
  for (size_t i = start; i < end; ++i) {
    vertices.push_back(vertices[i]);
    CanvasVertex& shadow = vertices[i];
    shadow.position += by;
    Colour colour = m_colour;
    // Must come before the colour is overwritten: an effect alpha of 0.5 on a vertex whose alpha
    // is 51 gives 0.1.
    if (m_usesGraphicAlpha) colour.a *= static_cast<float>(shadow.colour.a) / 255;
    shadow.colour = colour;
  }
}

void Outline::ChangeVertices(std::vector<CanvasVertex>& vertices) {
  const size_t count = vertices.size();
  const Vector2 by = Distance();
  size_t start = 0;
  // Each pass turns the untouched copies from the pass before into a shadow and appends new ones,
  // so 6 vertices become 30, the last 6 being the graphic.
  for (const Vector2 direction : {by, Vector2(by.x, -by.y), Vector2(-by.x, by.y), -by}) {
    ApplyShadow(vertices, start, start + count, direction);
    start += count;
  }
}

}  // namespace Engine
