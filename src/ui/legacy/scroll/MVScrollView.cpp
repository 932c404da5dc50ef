/*
 * Scrolls by moving a camera over the content. The base class runs TakeParts and, if that
 * succeeds, Prepare. The middle of the view is the camera's local position less the content
 * panel's, so the two nodes must share a parent. An animated move finds the camera already at its
 * end, puts it back at the start and lets a spring take it over.
 */
#include "ui/legacy/scroll/MVScrollView.h"

#include "engine/kit/KitBounds.h"
#include "engine/kit/KitConstraint.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitSpring.h"
#include "ui/legacy/scroll/DragRelays.h"
#include "ui/root/SceneLooks.h"

using Engine::Node;
using Engine::Rectangle;
using Engine::Vector2;
using Engine::Vector3;

// False leaves the view unstarted, and the next EnsureStarted tries again, so a part that is added
// later is still found.
bool MVScrollView::TakeParts() {
  if (!m_missing.Check(m_camera_trans, *this, "m_camera_trans")) return false;
  m_draggable_camera = m_camera_trans->Get<Engine::KitDraggableCamera>();
  m_camera = m_camera_trans->Get<Engine::Camera>();
  m_box_collider = m_camera_trans->Get<Engine::BoxCollider>();
  m_viewport = m_camera_trans->Get<MVViewport>();
  return m_missing.Check(m_draggable_camera, *this, "KitDraggableCamera") &&
         m_missing.Check(m_camera, *this, "Camera") && m_missing.Check(m_box_collider, *this, "BoxCollider") &&
         m_missing.Check(m_viewport, *this, "MVViewport");
}

void MVScrollView::Prepare() {
  m_missing.Check(m_scroll_bar, *this, "m_scroll_bar");  // it scrolls all the same
  ApplyDirection();
  m_draggable_camera->SetBoundsRoot(m_objects_panel_trans);
  m_viewport->Init();
  Engine::KitEventCamera::SortByDepth();
  AddDragCamera(*m_objects_panel_trans);
}

void MVScrollView::AddDragCamera(const Node& parent) {
  Legacy::AttachDragRelays<Engine::KitCameraDragRelay>(parent, m_draggable_camera.Get());
}

void MVScrollView::EnableRelays(bool enabled) {
  Legacy::EnableDragRelays<Engine::KitCameraDragRelay>(*m_objects_panel_trans, enabled);
}

// An axis that is off gets the factor 0: Horizontal gives {1, 0}, Both {1, 1} and None {0, 0}.
void MVScrollView::ApplyDirection() {
  const auto scaleAlong = [&](ScrollDirction axis) {
    return m_direction == axis || m_direction == ScrollDirction::Both ? 1.0f : 0.0f;
  };
  m_draggable_camera->scale = {scaleAlong(ScrollDirction::Horizontal), scaleAlong(ScrollDirction::Vertical)};
}

void MVScrollView::OnEnabled() {
  // This may run before TakeParts has, so the camera is looked up here as well.
  if (!m_camera && m_camera_trans) m_camera = m_camera_trans->Get<Engine::Camera>();
  if (m_is_camera_depth_init && m_camera) SceneLooks::Current().AddOverlayCamera(*m_camera);
}

void MVScrollView::OnDisabled() {
  ScrollViewBase::OnDisabled();
  if (m_is_camera_depth_init && m_camera) SceneLooks::Current().RemoveOverlayCamera(*m_camera);
}

Engine::KitDraggableCamera* MVScrollView::GetDraggableCamera() {
  EnsureStarted();
  return m_draggable_camera;
}

void MVScrollView::SetDragEffect(int32_t effect) {
  if (EnsureStarted())
    m_draggable_camera->effect = static_cast<Engine::KitDragEffect>(effect == 1 || effect == 2 ? effect : 0);
}

bool MVScrollView::CheckIsPressCamera() {
  return EnsureStarted() && m_draggable_camera->IsPressing();
}

bool MVScrollView::HasCorners() {
  return m_missing.Check(m_viewport->topLeft, *this, "topLeft") &&
         m_missing.Check(m_viewport->bottomRight, *this, "bottomRight");
}

void MVScrollView::UpdateViewPort(Vector3 topLeft, Vector3 bottomRight) {
  if (!EnsureStarted() || !HasCorners()) return;
  m_viewport->topLeft->SetPosition(topLeft);
  m_viewport->bottomRight->SetPosition(bottomRight);
  m_viewport->UpdateCam();
  // y falls from the top left to the bottom right, so its sign is turned below: local corners at
  // (-100, 50) and (100, -50) give a diagonal of (200, -100) and a collider of 200 by 100.
  const Vector3 diagonal = m_viewport->bottomRight->LocalPosition() - m_viewport->topLeft->LocalPosition();
  m_box_collider->SetSize({diagonal.x, -diagonal.y, 0});
  m_box_collider->SetCentre({0, 0, m_box_collider->Centre().z});
}

Vector3 MVScrollView::ViewportCenter() {
  return HasCorners() ? (m_viewport->topLeft->LocalPosition() + m_viewport->bottomRight->LocalPosition()) / 2
                      : Vector3();
}

Vector3 MVScrollView::ViewportSize() const {
  return m_box_collider->Size();
}

Vector3 MVScrollView::OffsetShift() const {
  constexpr float kSpacing = 3000;
  // Index 2 gives 6000 units, along x for a vertical view and along y for the others, so that
  // scrolling on a single axis doesn't use up the distance.
  const float shift = static_cast<float>(m_offset_index) * kSpacing;
  return m_direction == ScrollDirction::Vertical ? Vector3(shift, 0) : Vector3(0, shift);
}

void MVScrollView::SetViewMiddle(Vector3 middle) {
  m_camera_trans->SetLocalPosition(m_objects_panel_trans->LocalPosition() + middle);
}

void MVScrollView::Reposition(Vector2 alignment) {
  m_camera_trans->SetLocalPosition(ViewportCenter() + OffsetShift());
  // ViewPlace reads the camera's position, so the camera has to be moved first.
  m_objects_panel_trans->SetLocalPosition(ViewPlace() + alignment);
}

void MVScrollView::RestoreContentPlace() {
  m_objects_panel_trans->SetLocalPosition(m_objects_panel_init_pos + OffsetShift());
}

void MVScrollView::MoveIntoView(Node& node) {
  const Engine::Bounds part = Engine::KitBounds::InWorld(node);
  const Rectangle area =
      Rectangle::FromMinMax(Vector2(m_camera->ViewportToWorld({0, 0})), Vector2(m_camera->ViewportToWorld({1, 1})));
  const Vector2 offset =
      Engine::KitConstraint::OfPart(Rectangle::FromMinMax(Vector2(part.Min()), Vector2(part.Max())), area);
  // The offset is the way the part would have to go, so the camera goes the opposite way.
  MoveViewInWorld(ViewInWorld() - WithoutLockedAxis(offset));
}

Engine::KitSpring* MVScrollView::Spring() const {
  return m_camera_trans->Get<Engine::KitSpringPosition>();
}

void MVScrollView::SpringFrom(Vector3 start, Action finished) {
  if ((ViewMiddle() - start).SquaredLength() <= 1) return finished();
  // The caller has left the view at its end. That place must be read before SetViewMiddle takes
  // the camera back to the start.
  const Vector3 target = ViewInWorld();
  SetViewMiddle(start);
  auto& spring = Engine::KitSpringPosition::Begin(*m_camera_trans, target);
  spring.isWorld = true;
  spring.onFinished = std::move(finished);
}

// The spring sets its own pace, so the duration has no effect here.
void MVScrollView::TravelFrom(Vector3 start, Action finished, float /*duration*/) {
  SpringFrom(start, std::move(finished));
}
