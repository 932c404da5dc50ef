#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

struct CanvasVertex {
  Vector3 position, normal{0, 0, -1};
  Vector4 tangent{1, 0, 0, -1};
  Colour32 colour;
  Vector2 texture, texture1, texture2, texture3;
};

// Collects the mesh of a graphic, and lets effects change it.
class MeshBuilder {
 public:
  static void Describe(TypeInfo<MeshBuilder>& type);

  void Clear();
  int32_t VertexCount() const { return static_cast<int32_t>(m_vertices.size()); }
  const std::vector<CanvasVertex>& Vertices() const { return m_vertices; }
  const std::vector<int32_t>& Indices() const { return m_indices; }
  const CanvasVertex& Vertex(int32_t index) const;  // throws RangeError
  void SetVertex(int32_t index, const CanvasVertex& vertex);

  // The rectangle, made as large as all vertices need.
  Rectangle BoundsWith(const Rectangle& rectangle) const;

  void AddVertex(const CanvasVertex& vertex) { m_vertices.push_back(vertex); }
  void AddTriangle(int32_t a, int32_t b, int32_t c);
  void AddQuad(std::span<const CanvasVertex, 4> corners);  // as triangles 0 1 2 and 2 3 0

  // Three vertices for each triangle, six for a quad.
  void ReadTriangles(std::vector<CanvasVertex>& stream) const;
  void SetTriangles(std::span<const CanvasVertex> stream);

 private:
  std::vector<CanvasVertex> m_vertices;
  std::vector<int32_t> m_indices;
};

}  // namespace Engine
