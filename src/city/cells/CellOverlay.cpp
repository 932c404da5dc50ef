/*
 * Hands the arrays of a CellMesh to a renderer. ShowBelow uploads all of them and so has to follow
 * Build; after that UpdateUV sends only texture coordinates.
 */
#include "city/cells/CellOverlay.h"

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

namespace City {

void CellOverlay::ShowBelow(const Engine::Node* holder) {
  m_meshFilter = holder ? holder->GetBelow<Engine::MeshRenderer>(true) : nullptr;
  if (!m_meshFilter) return;

  // A renderer owns only meshes that it has copied.
  Engine::Mesh* empty = Engine::New<Engine::Mesh>();
  m_meshFilter->SetMesh(empty);
  Engine::Mesh* mesh = m_meshFilter->OwnMesh();
  Engine::DestroyNow(empty);
  mesh->SetVertices(Vertices);
  mesh->SetTriangles(Triangles);
  mesh->SetTextureCoordinates(UV);
}

void CellOverlay::UpdateUV(const std::vector<int32_t>& ids, const std::vector<int32_t>& statuses) {
  SetStatuses(ids, statuses);
  // Without a renderer the new statuses stay in the arrays, and the next ShowBelow uploads them.
  if (Engine::Mesh* mesh = m_meshFilter ? m_meshFilter->OwnMesh() : nullptr) mesh->SetTextureCoordinates(UV);
}

}  // namespace City
