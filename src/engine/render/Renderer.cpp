#include "engine/render/Renderer.h"

#include <algorithm>

#include "engine/scene/Scene.h"

namespace Engine {

void Renderer::SetSharedMaterial(Material* material) {
  if (m_materials.empty()) m_materials.emplace_back();
  m_materials[0] = material;
}

std::vector<Ref<Material>> Renderer::OwnMaterials() {
  for (Ref<Material>& place : m_materials) MakeOwn(place);
  return m_materials;
}

Material* Renderer::MakeOwn(Ref<Material>& place) {
  if (!place || IsOwn(place)) return place;
  place = place->Copy();
  place->SetOwner(this);
  // Kept even when it is replaced: a caller that has read it may assign it again.
  m_ownCopies.push_back(place);
  return place;
}

bool Renderer::IsOwn(const Ref<Material>& material) const {
  return std::ranges::any_of(m_ownCopies, [&](const Ref<Material>& own) { return own.IsSame(material); });
}

void Renderer::OnCreated() {
  for (Ref<Material>& place : m_materials) {
    if (place && place->HasOwner()) MakeOwn(place);
  }
}

void Renderer::AtDestruction() {
  for (const Ref<Material>& own : m_ownCopies) DestroyNow(own);
  m_ownCopies.clear();
}

std::string Renderer::SortingLayerName() const {
  return Scene::SortingLayerName(m_sortingLayer);
}
void Renderer::SetSortingLayerName(const std::string& name) {
  m_sortingLayer = Scene::SortingLayerByName(name);
}

Bounds Renderer::WorldBounds() const {
  const Bounds local = LocalBounds();
  const Vector3 min = local.Min(), max = local.Max();
  Bounds bounds{GetNode().ToWorld(local.centre), {}};
  for (int corner = 0; corner < 8; ++corner) {
    bounds.Include(
        GetNode().ToWorld({corner & 1 ? max.x : min.x, corner & 2 ? max.y : min.y, corner & 4 ? max.z : min.z}));
  }
  return bounds;
}

void Renderer::Batch(Node& root) {
  for (Renderer* renderer : root.GetAllBelow<Renderer>(true)) renderer->m_isBatched = true;
}

}  // namespace Engine
