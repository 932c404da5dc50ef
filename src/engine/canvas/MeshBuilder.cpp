/*
 * Holds vertices and a list of indices, three for each triangle, which are added step by step or
 * replaced by a flat stream. ReadTriangles and SetTriangles make a round trip for code that
 * changes whole triangles, at the price that triangles no longer share vertices afterwards.
 */
#include "engine/canvas/MeshBuilder.h"

#include <algorithm>
#include <numeric>
#include <string>

#include "engine/values/Error.h"

namespace Engine {

void MeshBuilder::Clear() {
  m_vertices.clear();
  m_indices.clear();
}

const CanvasVertex& MeshBuilder::Vertex(int32_t index) const {
  if (index < 0 || index >= VertexCount()) {
    throw RangeError("There is no vertex " + std::to_string(index) + " of " + std::to_string(VertexCount()));
  }
  return m_vertices[index];
}

void MeshBuilder::SetVertex(int32_t index, const CanvasVertex& vertex) {
  // Called only for its range check, which throws before anything is written.
  Vertex(index);
  m_vertices[index] = vertex;
}

Rectangle MeshBuilder::BoundsWith(const Rectangle& rectangle) const {
  Vector2 low = rectangle.Min(), high = rectangle.Max();
  for (const CanvasVertex& vertex : m_vertices) {
    low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
    high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
  }
  return Rectangle::FromMinMax(low, high);
}

// The indices aren't checked here; ReadTriangles throws on one that has no vertex.
void MeshBuilder::AddTriangle(int32_t a, int32_t b, int32_t c) {
  m_indices.insert(m_indices.end(), {a, b, c});
}

void MeshBuilder::AddQuad(std::span<const CanvasVertex, 4> corners) {
  const int32_t first = VertexCount();
  m_vertices.insert(m_vertices.end(), corners.begin(), corners.end());
  AddTriangle(first, first + 1, first + 2);
  AddTriangle(first + 2, first + 3, first);
}

void MeshBuilder::ReadTriangles(std::vector<CanvasVertex>& stream) const {
  stream.clear();
  stream.reserve(m_indices.size());
  for (const int32_t index : m_indices) stream.push_back(Vertex(index));
}

void MeshBuilder::SetTriangles(std::span<const CanvasVertex> stream) {
  m_vertices.assign(stream.begin(), stream.end());
  // Vertices after the last whole triangle stay without indices: 8 vertices give 6 indices.
  m_indices.resize(stream.size() / 3 * 3);
  std::iota(m_indices.begin(), m_indices.end(), 0);
}

}  // namespace Engine
