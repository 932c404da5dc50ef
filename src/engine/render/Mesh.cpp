/*
 * Keeps the lists of a mesh consistent while they are replaced one at a time. The vertices come
 * first: the other setters check their input against the current vertex count and throw before
 * anything changes. Replacing the vertices updates the bounds but not the normals, which must be
 * set or computed once vertices and triangles are in place. Each change of a list raises
 * m_changes, so a reader can compare it with the number it saw last.
 */
#include "engine/render/Mesh.h"

#include <algorithm>
#include <cmath>

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {

// An empty list passes because it means that the mesh lacks the attribute. With 24 vertices, 0 or
// 24 values fit and 23 throw.
void Mesh::RequireFitting(size_t count) const {
  if (count == 0 || count == m_vertices.size()) return;
  throw ArgumentError("A mesh of " + ToText(VertexCount()) + " vertices cannot take " + ToText(int64_t(count)) +
                      " values");
}

void Mesh::SetVertices(std::vector<Vector3> vertices) {
  const bool hasOtherCount = vertices.size() != m_vertices.size();
  ++m_changes;
  m_vertices = std::move(vertices);
  if (hasOtherCount) {
    // The old vertices' attributes no longer apply.
    m_normals.clear();
    m_textureCoordinates.clear();
    m_colours.clear();
    // VertexCount() is already the new one. Going from 4 vertices to 3 keeps the triangle 0 1 2,
    // but a single 0 2 3 among them clears the whole list.
    const auto isGone = [&](int32_t place) { return place >= VertexCount(); };
    if (std::ranges::any_of(m_triangles, isGone)) m_triangles.clear();
  }
  ComputeBounds();
}

void Mesh::SetTriangles(std::vector<int32_t> triangles) {
  if (triangles.size() % 3 != 0) throw ArgumentError("The number of triangle indices must be a multiple of 3");
  for (const int32_t place : triangles) {
    if (place < 0 || place >= VertexCount()) throw ArgumentError("A mesh has no vertex " + ToText(place));
  }
  ++m_changes;
  m_triangles = std::move(triangles);
}

void Mesh::SetTextureCoordinates(std::vector<Vector2> coordinates) {
  RequireFitting(coordinates.size());
  ++m_changes;
  m_textureCoordinates = std::move(coordinates);
}
void Mesh::SetColours(std::vector<Colour> colours) {
  RequireFitting(colours.size());
  ++m_changes;
  m_colours = std::move(colours);
}
void Mesh::SetNormals(std::vector<Vector3> normals) {
  RequireFitting(normals.size());
  ++m_changes;
  m_normals = std::move(normals);
}

// Adds up the normals of the triangles around each vertex, then normalizes the sums. Swapping two
// corners of a triangle flips its normal. Vertices at the same place but with different indices
// are not smoothed together.
void Mesh::ComputeNormals() {
  ++m_changes;
  m_normals.assign(m_vertices.size(), {});
  for (size_t i = 0; i < m_triangles.size(); i += 3) {
    const int32_t* corners = &m_triangles[i];
    const Vector3 a = m_vertices[corners[0]], b = m_vertices[corners[1]], c = m_vertices[corners[2]];
    const Vector3 normal = Vector3::Cross(b - a, c - a);  // larger triangles count for more
    for (int corner = 0; corner < 3; ++corner) m_normals[corners[corner]] += normal;
  }
  for (Vector3& normal : m_normals) normal = normal.Normalized();
}

void Mesh::ComputeBounds() {
  m_bounds = {};
  if (m_vertices.empty()) return;
  // Starts at a real vertex, since the box would otherwise also cover the default centre.
  m_bounds.centre = m_vertices[0];
  for (const Vector3& vertex : m_vertices) m_bounds.Include(vertex);
}

void Mesh::Clear() {
  m_triangles.clear();
  SetVertices({});
}

// The change count is raised, not copied, so that readers of this mesh notice. Whether it is a
// renderer's own copy stays as it was.
void Mesh::TakeContent(const Asset& original) {
  const auto& other = static_cast<const Mesh&>(original);
  ++m_changes;
  m_vertices = other.m_vertices;
  m_normals = other.m_normals;
  m_triangles = other.m_triangles;
  m_textureCoordinates = other.m_textureCoordinates;
  m_colours = other.m_colours;
  m_bounds = other.m_bounds;
  m_isDynamic = other.m_isDynamic;
}

Mesh* Mesh::Sphere() {
  constexpr int32_t kRings = 12, kSegments = 24;
  Mesh* mesh = New<Mesh>();
  mesh->SetName("Sphere");
  std::vector<Vector3> vertices;
  std::vector<Vector2> coordinates;
  std::vector<int32_t> triangles;
  for (int32_t ring = 0; ring <= kRings; ++ring) {
    const float down = kPi * static_cast<float>(ring) / kRings;
    // The last column repeats the positions of the first, because the texture ends at 1 there and
    // starts at 0 here.
    for (int32_t segment = 0; segment <= kSegments; ++segment) {
      const float around = 2 * kPi * static_cast<float>(segment) / kSegments;
      vertices.push_back(Vector3(std::sin(down) * std::sin(around), std::cos(down), std::sin(down) * std::cos(around)) *
                         0.5f);
      coordinates.push_back({static_cast<float>(segment) / kSegments, 1 - static_cast<float>(ring) / kRings});
      if (ring == kRings || segment == kSegments) continue;
      // Each ring has 25 vertices: ring 1, segment 2 gives here 27 and below 52, thus the
      // triangles 27 52 28 and 28 52 53.
      const int32_t here = ring * (kSegments + 1) + segment, below = here + kSegments + 1;
      triangles.insert(triangles.end(), {here, below, here + 1, here + 1, below, below + 1});
    }
  }
  mesh->SetVertices(std::move(vertices));
  mesh->SetTriangles(std::move(triangles));
  mesh->SetTextureCoordinates(std::move(coordinates));
  std::vector<Vector3> normals;
  // Vertices lie 0.5 from the centre, so doubling them gives unit normals.
  for (const Vector3& vertex : mesh->m_vertices) normals.push_back(vertex * 2);
  mesh->SetNormals(std::move(normals));
  return mesh;
}

Node* Mesh::MakeSphereNode() {
  Node* node = Node::Make("Sphere");
  auto* renderer = node->Add<MeshRenderer>();
  renderer->SetMesh(Sphere());
  renderer->SetSharedMaterial(Material::DefaultOfMeshes());
  return node;
}

}  // namespace Engine
