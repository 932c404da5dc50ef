#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;

// Triangles and their vertex attributes. The lists of colours, normals and texture coordinates are empty or as long as
// that of the vertices; each can be replaced alone.
//
// A ".mesh" file lists simple shapes:
//
//   colour 1 0.5 0 1     of the vertices that follow
//   box 0 1 0 1 2 1      centre and size
//   vertex 0 0 0 0 1     position, and texture coordinates if it has any
//   triangle 0 1 24      vertices count from 0; a box has 24
class Mesh final : public Asset {
 public:
  static void Describe(TypeInfo<Mesh>& type);
  static Asset* Load(AssetFile file);

  // The corners. Assign a whole list: changes to the one that you read count for nothing.
  const std::vector<Vector3>& Vertices() const { return m_vertices; }
  void SetVertices(std::vector<Vector3> vertices);  // also recomputes the bounds
  // How many corners there are.
  int32_t VertexCount() const { return static_cast<int32_t>(m_vertices.size()); }
  // Three indices (from 0) of corners for each triangle.
  const std::vector<int32_t>& Triangles() const { return m_triangles; }
  // Three vertex indices for each triangle. Throws ArgumentError for an index out of range.
  void SetTriangles(std::vector<int32_t> triangles);
  // Which point of the texture belongs to each corner, from 0 to 1.
  const std::vector<Vector2>& TextureCoordinates() const { return m_textureCoordinates; }
  void SetTextureCoordinates(std::vector<Vector2> coordinates);
  // The colour of each corner.
  const std::vector<Colour>& Colours() const { return m_colours; }
  void SetColours(std::vector<Colour> colours);
  // The direction in which the surface faces at each corner, for the light.
  const std::vector<Vector3>& Normals() const { return m_normals; }
  void SetNormals(std::vector<Vector3> normals);
  // Computes `normals` from the triangles.
  void ComputeNormals();

  // The box around all corners.
  const Bounds& GetBounds() const { return m_bounds; }
  void SetBounds(const Bounds& bounds) { m_bounds = bounds; }
  // Computes `bounds` from the corners. Setting the corners does so, too.
  void ComputeBounds();
  // Removes all corners and triangles.
  void Clear();

  int32_t Changes() const { return m_changes; }  // grows whenever what is drawn may have changed

  // Tells that its content will be replaced often.
  void MarkDynamic() { m_isDynamic = true; }
  bool IsDynamic() const { return m_isDynamic; }

  // Marks the mesh as a renderer's own copy.
  void MarkOwn() { m_isOwn = true; }
  bool IsOwn() const { return m_isOwn; }
  void TakeContent(const Asset& original) override;

  // A sphere of radius 0.5. The second function makes a node that shows it.
  static Mesh* Sphere();
  // A new node that shows a sphere of radius 0.5.
  static Node* MakeSphereNode();

 private:
  void RequireFitting(size_t count) const;

  std::vector<Vector3> m_vertices, m_normals;
  std::vector<int32_t> m_triangles;
  std::vector<Vector2> m_textureCoordinates;
  std::vector<Colour> m_colours;
  Bounds m_bounds;
  int32_t m_changes = 0;
  bool m_isDynamic = false, m_isOwn = false;
};

}  // namespace Engine
