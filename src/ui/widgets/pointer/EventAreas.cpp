/*
 * Decides which screen points count as hits on a node, by pixel, polygon, ring or mask, and passes
 * pointer events on to a callback. A filter that works on shapes first brings the point into the
 * node's plane, and refuses it when that fails.
 */
#include "ui/widgets/pointer/EventAreas.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/physics/Collider.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"

using Engine::Camera;
using Engine::Vector2;

void IrregularButton::OnCreated() {
  if (auto* image = GetNode().Get<Engine::Image>()) image->hitThreshold = 0.1f;
}

bool PolygonEventArea::AcceptsHit(Vector2 screenPoint, Camera* camera) {
  if (!m_missing.Check(polygonArea, *this, "polygonArea")) return false;
  const std::optional<Vector2> point = Engine::ScreenToLocal(GetNode(), screenPoint, camera);
  // The polygon is tested in world space, so the local point is turned back.
  return point && polygonArea->Contains(GetNode().ToWorld(*point));
}

bool CircleEventArea::AcceptsHit(Vector2 screenPoint, Camera* camera) {
  const std::optional<Vector2> point = Engine::ScreenToLocal(GetNode(), screenPoint, camera);
  // With radii 50 and 20, lengths 20 and 50 are refused and 21 is taken. The test for 0 keeps a
  // disc's exact centre.
  return point && point->Length() < radius && !(innerRadius > 0 && point->Length() <= innerRadius);
}

bool RectMask2DEventProxy::AcceptsHit(Vector2 screenPoint, Camera* camera) {
  // Without a mask every point passes, while a missing polygon refuses all.
  return !mask || mask->AcceptsHit(screenPoint, camera);
}

UIDragListener& UIDragListener::Get(Engine::Node& node) {
  return *node.GetOrAdd<UIDragListener>();
}

void UIDragListener::Tell(eDragEvent kind, const Engine::PointerEvent& event) const {
  OnDragEvent(kind, event.delta);
}
