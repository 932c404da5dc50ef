/*
 * Scrolls content by moving the panel's node under a region that stays in place. Direct moves end
 * in KitSpringPanel::Place, which also corrects the clip offset. The content and view rectangles
 * are compared in the panel's own space, and the offset between them is applied at once or handed
 * to a spring.
 */
#include "engine/kit/KitScrollView.h"

#include "engine/kit/KitBounds.h"
#include "engine/kit/KitConstraint.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitSpring.h"
#include "engine/scene/Node.h"

namespace Engine {

const Camera* KitScrollView::ViewedBy() const {
  return KitEventCamera::ForLayer(GetNode().Layer());
}

Vector2 KitScrollView::Axes() const {
  switch (movement) {
    case KitMovement::Horizontal:
      return {1, 0};
    case KitMovement::Vertical:
      return {0, 1};
    case KitMovement::Both:
      return {1, 1};
    default:
      return customMovement;
  }
}

Rectangle KitScrollView::ContentRectangle() const {
  const Bounds bounds = KitBounds::InOwnSpace(GetNode());
  return Rectangle::FromMinMax(Vector2(bounds.Min()), Vector2(bounds.Max()));
}

Rectangle KitScrollView::ViewRectangle() const {
  const auto* panel = GetNode().Get<KitPanel>();
  const Vector4 region = panel ? panel->FinalRegion() : Vector4();
  // The region has its centre in x and y and its size in z and w: (0, 10, 200, 100) gives a corner
  // at (-100, -40).
  return {region.x - region.z / 2, region.y - region.w / 2, region.z, region.w};
}

void KitScrollView::ResetPosition() {
  // A spring that still runs would pull the content away from its new place.
  StopSpring();
  if (!KitBounds::HasWidgets(GetNode())) return;
  const Vector2 point = PointOf(contentPivot);
  const auto pointIn = [&](const Rectangle& rectangle) {
    return Vector2(rectangle.x + rectangle.width * point.x, rectangle.y + rectangle.height * point.y);
  };
  MoveRelative(pointIn(ViewRectangle()) - pointIn(ContentRectangle()));
}

void KitScrollView::MoveAbsolute(Vector3 byWorld) {
  const Node* parent = GetNode().Parent();
  // ToLocal converts a point, not a distance. The parent's own position maps to its origin, so
  // adding the move to it leaves just the move, in the parent's units.
  MoveRelative(parent ? parent->ToLocal(parent->Position() + byWorld) : byWorld);
}
void KitScrollView::MoveRelative(Vector3 by) {
  KitSpringPanel::Place(GetNode(), GetNode().LocalPosition() + by);
}

Vector2 KitScrollView::ConstraintOffset() const {
  if (!KitBounds::HasWidgets(GetNode())) return {};
  const Vector2 axes = Axes();
  Vector2 offset = KitConstraint::OfContent(ContentRectangle(), ViewRectangle());
  // Without this, content would be pulled along an axis that is locked for dragging.
  if (axes.x == 0) offset.x = 0;
  if (axes.y == 0) offset.y = 0;
  return offset;
}

bool KitScrollView::ConstrainToBounds(bool immediate) {
  Node& node = GetNode();
  const Vector2 offset = ConstraintOffset();
  if (offset == Vector2()) return false;
  if (immediate) {
    MoveRelative(offset);
    return true;
  }
  const auto* spring = node.Get<KitSpringPanel>();
  // A running spring is left alone, as Begin would replace its target and drop its callback.
  if (spring && spring->IsEnabled()) return false;
  KitSpringPanel::Begin(node, node.LocalPosition() + offset);
  return true;
}

void KitScrollView::Scroll(Vector2 pixels) {
  MoveAbsolute(Vector3::Scale(InWorld(pixels, GetNode().Position()), Axes()));
}

void KitScrollView::StopSpring() {
  if (auto* spring = GetNode().Get<KitSpringPanel>()) spring->SetEnabled(false);
}

}  // namespace Engine
