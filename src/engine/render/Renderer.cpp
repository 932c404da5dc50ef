/*
 * Manages a renderer's materials, its bounds and its place in a camera's drawing order. Shared
 * materials sit in slots until someone asks for an own copy, which then replaces the shared one in
 * its slot. For each camera, FindPlace decides whether the renderer is shown and supplies the
 * values by which it is sorted.
 */
#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/RenderPass.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeOrder.h"

namespace Engine {

void Renderer::SetSharedMaterial(Material* material) {
  if (m_materials.empty()) m_materials.emplace_back();
  m_materials[0] = material;
}

std::vector<Ref<Material>> Renderer::OwnMaterials() {
  for (Ref<Material>& place : m_materials) MakeOwn(place);
  return m_materials;
}

// Empty slots stay null, and a material that is already this renderer's own is returned as it is,
// so repeated reads make one copy.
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
    // A material that has an owner but isn't among m_ownCopies belongs to another renderer, so
    // MakeOwn copies it. Materials without an owner stay shared.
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
  const auto& rows = GetNode().WorldMatrix().m;
  // Half the size of the upright box around the turned one. After a quarter turn about z, row 0 is
  // (0, -1, 0), so extents (2, 1, 0) reach 1 along x and 2 along y. Without the absolute values,
  // opposite signs would cancel out.
  const auto reach = [&](size_t axis) {
    return std::abs(rows[axis][0]) * local.extents.x + std::abs(rows[axis][1]) * local.extents.y +
           std::abs(rows[axis][2]) * local.extents.z;
  };
  return {GetNode().ToWorld(local.centre), {reach(0), reach(1), reach(2)}};
}

std::optional<DrawPlace> Renderer::FindPlace(const CameraView& view) const {
  if (!m_isSwitchedOn || !view.camera.Shows(GetNode().Layer())) return {};
  const Bounds bounds = WorldBounds();
  if (!view.Meets(bounds)) return {};
  // Only the third row of the matrix is needed, as the sorting uses nothing but the depth of the
  // centre.
  const auto& depth = view.worldToCamera.m[2];
  const float z = depth[0] * bounds.centre.x + depth[1] * bounds.centre.y + depth[2] * bounds.centre.z + depth[3];
  const int32_t queue = DrawnMaterial()->RenderQueue();
  const bool isTransparent = queue > RenderQueueRange::kLastOpaque;
  // Transparent ones are drawn from far to near, so that they blend; opaque ones from near to far, which draws less.
  return DrawPlace{.isTransparent = isTransparent,
                   .layer = m_sortingLayer,
                   .order = m_sortingOrder,
                   .rank = queue,
                   .nearness = isTransparent ? z : -z,
                   .tree = TreeOrder::Of(GetNode())};
}

void Renderer::OnEnabled() {
  Drawable::OnEnabled();
  NoteSeen();
}

void Renderer::NoteSeen() {
  m_seenIn = Drawing::FrameCount();
}
// Seen in frame 7, it counts as visible while the frame count is 7 and no longer at 8, unless
// NoteSeen has run again.
bool Renderer::IsVisible() const {
  return m_isSwitchedOn && m_seenIn == Drawing::FrameCount();
}

void Renderer::Batch(Node& root) {
  for (Renderer* renderer : root.GetAllBelow<Renderer>(true)) renderer->m_isBatched = true;
}

}  // namespace Engine
