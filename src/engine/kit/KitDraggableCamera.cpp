/*
 * Scrolls by moving the camera's node instead of the content: Scroll turns a drag in pixels into
 * world units and moves the node the opposite way. ConstraintOffset compares the widgets below the
 * bounds root with what the camera sees, and both ConstrainToBounds and CameraOffset build on it.
 * Without a camera, a root or widgets that offset is zero, so nothing pulls the camera back.
 */
#include "engine/kit/KitDraggableCamera.h"

#include "engine/kit/KitBounds.h"
#include "engine/kit/KitConstraint.h"
#include "engine/kit/KitSpring.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"

namespace Engine {

void KitDraggableCamera::SetBoundsRoot(Node* root) {
  m_boundsRoot = root;
}

const Camera* KitDraggableCamera::ViewedBy() const {
  return GetNode().Get<Camera>();
}

Bounds KitDraggableCamera::ContentBounds() const {
  return m_boundsRoot ? KitBounds::InWorld(*m_boundsRoot) : Bounds();
}

Vector3 KitDraggableCamera::ConstraintOffset() const {
  const Camera* camera = ViewedBy();
  if (!camera || !m_boundsRoot || !KitBounds::HasWidgets(*m_boundsRoot)) return {};
  const Bounds content = ContentBounds();
  const Rectangle area =
      Rectangle::FromMinMax(Vector2(camera->ViewportToWorld({0, 0})), Vector2(camera->ViewportToWorld({1, 1})));
  const Vector2 offset =
      KitConstraint::OfContent(Rectangle::FromMinMax(Vector2(content.Min()), Vector2(content.Max())), area);
  // An axis with scale 0 cannot be dragged, so it is not corrected either.
  return {scale.x != 0 ? offset.x : 0, scale.y != 0 ? offset.y : 0};
}

Vector3 KitDraggableCamera::CameraOffset() const {
  return GetNode().ToLocal(GetNode().Position() + ConstraintOffset());
}

bool KitDraggableCamera::ConstrainToBounds(bool immediate) {
  const Vector3 offset = ConstraintOffset();
  if (offset == Vector3()) return false;
  Node& node = GetNode();
  // With an offset of 30 on x, a camera at x 100 goes to 70.
  const Vector3 place = node.Position() - offset;
  if (immediate) {
    node.SetPosition(place);
    return true;
  }
  const auto* spring = node.Get<KitSpringPosition>();
  if (spring && spring->IsEnabled()) return false;
  // The spring gets its target in the parent's space, unlike SetPosition above.
  KitSpringPosition::Begin(node, node.Parent() ? node.Parent()->ToLocal(place) : place);
  return true;
}

void KitDraggableCamera::Scroll(Vector2 pixels) {
  Node& node = GetNode();
  const Vector3 by = InWorld(pixels, m_boundsRoot ? m_boundsRoot->Position() : node.Position() + node.Forward());
  node.SetPosition(node.Position() - Vector3::Scale(by, scale));
}

void KitDraggableCamera::StopSpring() {
  if (auto* spring = GetNode().Get<KitSpringPosition>()) spring->SetEnabled(false);
}

}  // namespace Engine
