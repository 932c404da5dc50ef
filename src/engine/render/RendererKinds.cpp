/*
 * Works out how much room mesh, sprite, line and trail renderers take up, and keeps the data
 * behind that. A mesh renderer swaps a shared mesh for its own copy once somebody wants to change
 * it. A line measures itself by the bends that Bends() caches, so whatever changes its points must
 * drop that cache. A trail records the places of its node whenever its path is asked for.
 */
#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/content/Instantiate.h"
#include "engine/device/Clock.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/LineBends.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Rectangles.h"

namespace Engine {

// The first call replaces the shared mesh with a copy; later calls return that copy, as both
// references then name it. If another mesh was set since, that one is copied and the earlier copy
// destroyed.
Mesh* MeshRenderer::OwnMesh() {
  if (m_mesh && !m_mesh.IsSame(m_ownMesh)) {
    Mesh* copy = Instantiate(*m_mesh);
    DestroyNow(m_ownMesh);
    copy->MarkOwn();
    m_mesh = m_ownMesh = copy;
  }
  return m_mesh;
}

void MeshRenderer::OnCreated() {
  Renderer::OnCreated();
  // A mesh marked as own was copied for one renderer, so a renderer that starts out with it takes
  // a copy of its own unless it already holds it.
  if (m_mesh && m_mesh->IsOwn()) OwnMesh();
}

Bounds MeshRenderer::LocalBounds() const {
  return m_mesh ? m_mesh->GetBounds() : Bounds();
}

void MeshRenderer::AtDestruction() {
  // Destroys just the copy; a shared mesh stays for its other users.
  DestroyNow(m_ownMesh);
  Renderer::AtDestruction();
}

Sprite* SpriteRenderer::GetSprite() const {
  return m_sprite;
}
void SpriteRenderer::SetSprite(Sprite* sprite) {
  m_sprite = sprite;
}

Vector2 SpriteRenderer::Size() const {
  // Only the simple mode follows the sprite: 200 by 100 pixels at 100 per unit give 2 by 1.
  if (m_drawMode != SpriteDrawMode::Simple) return m_size;
  return m_sprite ? m_sprite->GetRectangle().Size() / m_sprite->PixelsPerUnit() : Vector2();
}

Bounds SpriteRenderer::LocalBounds() const {
  if (!m_sprite) return {};
  const Rectangle box = AroundPivot(Size(), m_sprite->Pivot());
  const Vector2 centre = box.Centre();
  // A flip mirrors the box about the pivot: a centre at x = 1 moves to -1, while the extents stay.
  return {{flipX ? -centre.x : centre.x, flipY ? -centre.y : centre.y, 0}, {box.width / 2, box.height / 2, 0}};
}

Bounds StripRenderer::WithWidth(Bounds bounds) const {
  // Half the width lies on each side of the path, so a width of 0.4 adds 0.2. A negative
  // multiplier must not shrink the box.
  const float reach = std::abs(widthMultiplier) / 2;
  bounds.extents += Vector3(reach, reach, reach);
  return bounds;
}

size_t LineRenderer::Place(int32_t index) const {
  // Checked before the cast, which would turn a negative index into a huge one.
  if (index >= 0 && index < PointCount()) return static_cast<size_t>(index);
  throw RangeError("A line of " + ToText(PointCount()) + " points has no point " + ToText(index));
}
Vector3 LineRenderer::GetPoint(int32_t index) const {
  return m_points[Place(index)];
}
void LineRenderer::SetPoint(int32_t index, Vector3 point) {
  m_points[Place(index)] = point;
  m_hasBends = false;
}
void LineRenderer::SetPointCount(int32_t count) {
  m_points.resize(static_cast<size_t>(std::max(count, 0)));
  m_hasBends = false;
}
void LineRenderer::SetPoints(std::vector<Vector3> points) {
  m_points = std::move(points);
  m_hasBends = false;
}
// The caller can now change points without a setter, so from here on Bends() compares them with
// those it last saw.
std::vector<Vector3>& LineRenderer::SharedPoints() {
  m_arePointsShared = true;
  m_hasBends = false;
  return m_points;
}

const std::vector<uint32_t>& LineRenderer::Bends() const {
  const auto areKnown = [this] {
    if (m_knownPoints.size() != m_points.size()) return false;
    // The sizes are equal here, so the comparison stays within both lists.
    return m_points.empty() ||
           std::memcmp(m_knownPoints.data(), m_points.data(), m_points.size() * sizeof(Vector3)) == 0;
  };
  if (!m_hasBends || (m_arePointsShared && !areKnown())) {
    m_bends = BendsOf(m_points);
    m_hasBends = true;
    if (m_arePointsShared) m_knownPoints = m_points;
  }
  return m_bends;
}

Bounds LineRenderer::WorldBounds() const {
  // The base class handles points that move with the node; the width is added either way.
  if (m_points.empty() || !usesWorldSpace) return WithWidth(Renderer::WorldBounds());
  Bounds bounds{m_points[0], {}};
  for (const uint32_t bend : Bends()) bounds.Include(m_points[bend]);
  return WithWidth(bounds);
}

Bounds LineRenderer::LocalBounds() const {
  Bounds bounds;
  for (const uint32_t bend : Bends()) {
    const Vector3 point = usesWorldSpace ? GetNode().ToLocal(m_points[bend]) : m_points[bend];
    // Starts the box at the first point, or it would also take in the origin. Index 0 must come
    // first among the bends, as moving the centre later would shift a box that has already grown.
    if (bend == 0) bounds.centre = point;
    bounds.Include(point);
  }
  return bounds;
}

// The newest point is in front. A node at rest adds none, and old ones leave at the back: with a
// `time` of 0.5, at second 10 those from before 9.5 go. The path can thus become empty.
const std::deque<TrailRenderer::Point>& TrailRenderer::Path() const {
  const Point now{GetNode().Position(), Clock::PreciseTime()};
  if (m_path.empty() || m_path.front().position != now.position) m_path.push_front(now);
  while (!m_path.empty() && m_path.back().time + time < now.time) m_path.pop_back();
  return m_path;
}

Bounds TrailRenderer::WorldBounds() const {
  Bounds bounds{GetNode().Position(), {}};
  for (const Point& point : Path()) bounds.Include(point.position);
  return WithWidth(bounds);
}

void TrailRenderer::Clear() {
  m_path.clear();
  ++m_clears;
}

void TrailRenderer::OnDisabled() {
  Renderer::OnDisabled();
  // Points younger than `time` would otherwise link the old place to wherever the trail is enabled
  // again.
  m_path.clear();
}

}  // namespace Engine
