/*
 * Keeps the enabled drawables in tree order and tests boxes against a camera's view. Enabling and
 * disabling only append to the shared list or blank a place in it; All tidies and sorts it later.
 * CameraView computes its planes once, so it doesn't follow a camera that moves afterwards.
 */
#include "engine/render/Drawable.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Camera.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/TreeOrder.h"

namespace Engine {
namespace {

// Null entries were disabled since the list was last sorted.
std::vector<Drawable*> g_enabled;
uint32_t g_sortedAt = 0;  // the tree's change count

}  // namespace

void Drawable::OnEnabled() {
  Destruction::NoteArrival();
  m_listed = g_enabled.size();
  g_enabled.push_back(this);
  g_sortedAt = 0;
}

void Drawable::OnDisabled() {
  // Blanked and not erased, because erasing would shift the later entries and make their m_listed
  // wrong.
  g_enabled[m_listed] = nullptr;
  g_sortedAt = 0;
}

const std::vector<Drawable*>& Drawable::All() {
  if (g_sortedAt == TreeOrder::Changes()) return g_enabled;
  g_sortedAt = TreeOrder::Changes();
  std::erase(g_enabled, nullptr);
  const auto order = [](const Drawable* drawable) { return TreeOrder::Of(drawable->GetNode()); };
  if (!std::ranges::is_sorted(g_enabled, {}, order)) std::ranges::stable_sort(g_enabled, {}, order);
  for (size_t i = 0; i < g_enabled.size(); ++i) g_enabled[i]->m_listed = i;
  return g_enabled;
}

CameraView::CameraView(const Camera& camera) : camera(camera), worldToCamera(camera.WorldToCamera()) {
  const Matrix4 projection = camera.Projection() * worldToCamera;
  const auto& rows = projection.m;
  for (size_t i = 0; i < m_planes.size(); ++i) {
    // Two planes come from each row: i = 2 gives w + y >= 0, and i = 3 gives w - y >= 0.
    const std::array<float, 4>& row = rows[i / 2];
    const float side = i % 2 == 0 ? 1 : -1;
    m_planes[i] = {rows[3][0] + side * row[0], rows[3][1] + side * row[1], rows[3][2] + side * row[2],
                   rows[3][3] + side * row[3]};
  }
}

bool CameraView::Meets(const Bounds& box) const {
  return std::ranges::all_of(m_planes, [&](const Vector4& plane) {
    const float middle = plane.x * box.centre.x + plane.y * box.centre.y + plane.z * box.centre.z + plane.w;
    // How far the box extends along the plane's normal: with a middle of -2 and a reach of 3, a
    // part is still inside.
    const float reach =
        std::abs(plane.x) * box.extents.x + std::abs(plane.y) * box.extents.y + std::abs(plane.z) * box.extents.z;
    return middle + reach >= 0;
  });
}

}  // namespace Engine
