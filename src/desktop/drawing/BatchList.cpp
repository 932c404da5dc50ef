/*
 * Gathers the geometry of a frame in shared vertex and index arrays, cut into batches by look. The
 * quads, rectangles and built meshes all go through Add, which reserves room and extends or opens
 * a batch; stored meshes only leave a reference in a batch of their own. Drawing order is the
 * order of the calls.
 */
#include "desktop/drawing/BatchList.h"

#include "engine/canvas/MeshBuilder.h"
#include "engine/values/Rectangles.h"

namespace Desktop {

void BatchList::Clear() {
  m_vertexCount = m_indexCount = 0;
  m_batches.clear();
}

std::span<Vertex> BatchList::Add(const Look& look, size_t vertexCount, std::span<const int32_t> indices) {
  // A stored mesh has no indices in the arrays, so nothing can be appended to its batch, even with
  // an equal look.
  if (m_batches.empty() || m_batches.back().mesh || m_batches.back().look != look)
    m_batches.push_back({look, static_cast<uint32_t>(m_indexCount), 0, nullptr, {}});
  m_batches.back().indexCount += static_cast<uint32_t>(indices.size());
  // Growing to twice the need makes resizes rare: 6 indices in an empty list make room for 12. A
  // resize moves the arrays, so a span from Add must be filled before the next call.
  if (m_indexCount + indices.size() > m_indices.size()) m_indices.resize(2 * (m_indexCount + indices.size()));
  if (m_vertexCount + vertexCount > m_vertices.size()) m_vertices.resize(2 * (m_vertexCount + vertexCount));

  const auto first = static_cast<uint32_t>(m_vertexCount);
  uint32_t* target = m_indices.data() + m_indexCount;
  // With 4 vertices already in the list, index 2 of the caller becomes 6.
  for (const int32_t index : indices) *target++ = first + static_cast<uint32_t>(index);
  m_indexCount += indices.size();
  m_vertexCount += vertexCount;
  return {m_vertices.data() + first, vertexCount};
}

void BatchList::AddMesh(const Look& look, const Engine::MeshBuilder& mesh, const Engine::Matrix4& toWorld,
                        float alpha) {
  if (mesh.Indices().empty()) return;
  const Engine::Matrix4 matrix = toWorld;  // a copy, which the writes below cannot alias
  // Full alpha is 256, not 255, so that the shift by 8 keeps it exact: 255 * 256 >> 8 is 255,
  // while an alpha of 0.5 gives 128 and 255 * 128 >> 8 is 127.
  const int32_t factor = alpha >= 1 ? 256 : alpha > 0 ? static_cast<int32_t>(alpha * 256) : 0;
  Vertex* target = Add(look, mesh.Vertices().size(), mesh.Indices()).data();
  for (const Engine::CanvasVertex& source : mesh.Vertices()) {
    *target = {ToWorld(matrix, source.position), source.texture, source.colour};
    target++->colour.a = static_cast<uint8_t>(source.colour.a * factor >> 8);
  }
}

void BatchList::AddStored(const Look& look, const Engine::Mesh& mesh, const Engine::Matrix4& toWorld) {
  // Only the address is kept, so the mesh must outlive the drawing of the list.
  m_batches.push_back({look, 0, 0, &mesh, toWorld});
}

void BatchList::AddQuad(const Look& look, const std::array<Engine::Vector3, 4>& corners, Engine::Colour32 colour,
                        const Engine::Rectangle& part) {
  const std::span<Vertex> vertices = Add(look, corners.size(), kQuadIndices);
  const std::array<Engine::Vector2, 4> coordinates = Engine::CornersOf(part);
  for (size_t i = 0; i < corners.size(); ++i) vertices[i] = {corners[i], coordinates[i], colour};
}

void BatchList::AddRectangle(const Look& look, const Engine::Rectangle& rectangle, const Engine::Matrix4& toWorld,
                             Engine::Colour32 colour) {
  const auto [a, b, c, d] = Engine::CornersOf(rectangle);
  AddQuad(look, {ToWorld(toWorld, a), ToWorld(toWorld, b), ToWorld(toWorld, c), ToWorld(toWorld, d)}, colour);
}

}  // namespace Desktop
