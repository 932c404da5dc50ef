/*
 * Keeps a vertex array with two buffers for each mesh that was drawn, found by the asset's id.
 * Bind creates it, has Upload fill it when the mesh's count of changes differs from the stored
 * one, and leaves it bound for the draw call. Entries stay until FreeDestroyed finds their asset
 * gone.
 */
#include "desktop/drawing/GlMeshes.h"

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

#include "desktop/drawing/ClosedMesh.h"
#include "desktop/drawing/GlVertices.h"

namespace Desktop {
namespace {

// The Vertex comes first, so MakeVertexArray only needs the larger stride, and Bind adds the
// normal as attribute 3.
struct MeshVertex {
  Vertex vertex;
  Engine::Vector3 normal;  // zero is unlit
};

}  // namespace

// OpenGL ignores the name 0, so an entry without buffers may go too.
GlMeshes::Entry::~Entry() {
  glDeleteBuffers(2, buffers);
  glDeleteVertexArrays(1, &vertexArray);
}

const GlMeshes::Copy& GlMeshes::Bind(const Engine::Mesh& mesh) {
  Entry& entry = m_entries[mesh.Id()];
  entry.asset = &mesh;
  if (!entry.vertexArray) {
    entry.vertexArray = MakeVertexArray(entry.buffers, sizeof(MeshVertex));
    glVertexAttribPointer(3, 3, GL_FLOAT, GL_FALSE, sizeof(MeshVertex), BufferOffset(offsetof(MeshVertex, normal)));
    glEnableVertexAttribArray(3);
  }
  glBindVertexArray(entry.vertexArray);
  // Stores the new count while comparing the old one, so even a mesh that can't be drawn is looked
  // at once per change. The vertex array must be bound already, as Upload fills its index buffer.
  if (std::exchange(entry.uploaded, mesh.Changes()) != mesh.Changes()) Upload(mesh, entry);
  return entry.copy;
}

void GlMeshes::Upload(const Engine::Mesh& mesh, Entry& entry) {
  // The lists of a mesh are replaced one at a time, so they may disagree in between.
  const size_t count = mesh.Vertices().size();
  const std::vector<int32_t>& indices = mesh.Triangles();
  // The maximum of an empty list is undefined, so that is asked first. With 3 vertices an index of
  // 3 is already too high.
  const bool isWhole = !indices.empty() && std::ranges::max(indices) < mesh.VertexCount();
  // This also resets the turn to 0, so a mesh that has changed is no longer culled.
  entry.copy = {.indexCount = isWhole ? static_cast<GLsizei>(indices.size()) : 0};
  if (!isWhole) return;
  // It takes a few milliseconds, so not for a mesh that changes again and again.
  constexpr size_t kMostIndices = 60'000;
  // The flag is cleared whatever the other conditions say, so only the first upload of a whole
  // mesh can set the turn.
  if (std::exchange(entry.isFirst, false) && !mesh.IsDynamic() && indices.size() <= kMostIndices) {
    entry.copy.turn = TurnOfClosedMesh(mesh.Vertices(), indices);
    // Begins at a vertex, because an empty box would draw in the origin.
    entry.copy.bounds = {mesh.Vertices()[0], {}};
    for (const Engine::Vector3& vertex : mesh.Vertices()) entry.copy.bounds.Include(vertex);
  }
  // A list of another length than the vertices is ignored as a whole: 3 normals for 4 vertices
  // leave all 4 unlit.
  const auto valueOf = [&](const auto& values, size_t i, auto fallback) {
    return values.size() == count ? values[i] : fallback;
  };
  std::vector<MeshVertex> vertices(count);
  for (size_t i = 0; i < count; ++i) {
    vertices[i] = {{mesh.Vertices()[i], valueOf(mesh.TextureCoordinates(), i, Engine::Vector2()),
                    valueOf(mesh.Colours(), i, Engine::Colour::White)},
                   valueOf(mesh.Normals(), i, Engine::Vector3())};
  }
  glBindBuffer(GL_ARRAY_BUFFER, entry.buffers[0]);
  FillBuffer(GL_ARRAY_BUFFER, std::span<const MeshVertex>(vertices), GL_STATIC_DRAW);
  FillBuffer(GL_ELEMENT_ARRAY_BUFFER, std::span(indices), GL_STATIC_DRAW);
}

void GlMeshes::FreeDestroyed() {
  std::erase_if(m_entries, [](const auto& entry) { return !entry.second.asset; });
}

}  // namespace Desktop
