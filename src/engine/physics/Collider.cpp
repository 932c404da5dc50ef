/*
 * Keeps the list of enabled colliders and turns each shape into a solid in world space. Enabling
 * puts a collider into the list; disabling or destroying it takes it out. Solids are worked out
 * from the node at each call, so they follow it without any update step.
 */
#include "engine/physics/Collider.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Mesh.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

// These pointers own nothing, so a collider must leave before its memory goes.
std::vector<Collider*> g_present;  // by order

// Finds the collider's own place or, if it is absent, the place where it belongs. This needs the
// list to stay sorted.
auto PlaceOf(const Collider& collider) {
  return std::lower_bound(g_present.begin(), g_present.end(), collider.Order(),
                          [](const Collider* other, uint64_t order) { return other->Order() < order; });
}

float Largest(Vector3 scale) {
  return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
}

Solid SolidAt(const Node& node, Vector3 localCentre) {
  const Quaternion turn = node.Rotation();
  Solid solid;
  solid.centre = node.ToWorld(localCentre);
  for (Vector3& axis : solid.axes) axis = turn * axis;
  return solid;
}

}  // namespace

Collider::Collider() {
  // The number is kept for life: when the second of three colliders is disabled and enabled again,
  // it returns to the middle.
  static uint64_t count = 0;
  m_order = ++count;
}

const std::vector<Collider*>& Collider::Present() {
  return g_present;
}

void Collider::OnEnabled() {
  g_present.insert(PlaceOf(*this), this);
}

void Collider::OnDisabled() {
  Leave();
}

void Collider::AtDestruction() {
  Leave();
}

void Collider::Leave() {
  const auto place = PlaceOf(*this);
  // A collider that was disabled has already left when it is destroyed. Without the comparison,
  // its neighbour would be erased instead.
  if (place != g_present.end() && *place == this) g_present.erase(place);
}

Solid Collider::WorldBox(const Bounds& local) const {
  Solid solid = SolidAt(GetNode(), local.centre);
  const Vector3 half = Vector3::Scale(local.extents, GetNode().Scale());
  // A negative scale mirrors the node, but extents must stay positive.
  solid.extents = {std::abs(half.x), std::abs(half.y), std::abs(half.z)};
  return solid;
}

Solid SphereCollider::WorldSolid() const {
  Solid solid = SolidAt(GetNode(), m_centre);
  solid.radius = std::abs(m_radius) * Largest(GetNode().Scale());
  return solid;
}

Solid CapsuleCollider::WorldSolid() const {
  Solid solid = SolidAt(GetNode(), m_centre);
  const Vector3 scale = GetNode().Scale();
  solid.radius = std::abs(m_radius) * Largest({scale.x, 0, scale.z});
  // Half the straight part, without the round end: height 4 and radius 0.5 at scale 1 give 1.5. A
  // capsule lower than its two round ends becomes a sphere.
  solid.extents[1] = std::max(std::abs(m_height * scale.y) / 2 - solid.radius, 0.0f);
  return solid;
}

Mesh* MeshCollider::GetMesh() const {
  return m_mesh;
}
void MeshCollider::SetMesh(Mesh* mesh) {
  m_mesh = mesh;
}
Solid MeshCollider::WorldSolid() const {
  return WorldBox(m_mesh ? m_mesh->GetBounds() : Bounds());
}

// A line from the point to the right crosses the edges an odd number of times when the point is inside.
bool PolygonCollider::Contains(Vector3 worldPoint) const {
  const Vector3 point = GetNode().ToLocal(worldPoint);
  bool isInside = false;
  // It starts with the edge that closes the shape. Without points the subtraction wraps round, but
  // the loop never runs.
  for (size_t i = 0, last = m_points.size() - 1; i < m_points.size(); last = i++) {
    const Vector2 a = m_points[i], b = m_points[last];
    // Edges with both ends on one side are skipped, level ones too, so the division below is never
    // by zero.
    if ((a.y > point.y) == (b.y > point.y)) continue;
    // For an edge from (2, 0) to (4, 4) and a point at y 1, the crossing is at x 2.5.
    if (point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y)) isInside = !isInside;
  }
  return isInside;
}

}  // namespace Engine
