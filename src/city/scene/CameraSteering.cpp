/*
 * Turns touch events into moves and zooms of an orthographic camera. A drag runs through
 * OnDragStart, OnDrag and OnDragEnd, which hand on the last point and speed. A pinch begins with
 * OnScaleStart, which stores the point that CheckCameraCenter then holds in place after each
 * change of size. ValidCameraPos limits where all of them may put the camera.
 */
#include "city/scene/CameraSteering.h"

#include "city/input/SceneCamera.h"
#include "city/scene/CameraRules.h"
#include "engine/device/Clock.h"
#include "engine/motion/Moves.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"

using Engine::Vector2;
using Engine::Vector3;

namespace City {

CameraSteering::CameraSteering(SceneCamera& input, Engine::Camera& camera, const Engine::Bounds& scene)
    : m_input(&input), m_camera(&camera), m_scene(scene) {}

void CameraSteering::OnDragStart() {
  m_lastDragPoint = InCameraSpace(m_input->lastTouchPosition);
}

void CameraSteering::OnDrag() {
  m_isDragging = true;
  Engine::Node& node = m_camera->GetNode();
  // A glide from the last drag may still be running and would write the position as well.
  Engine::EndMoves(node);
  const Vector3 point = InCameraSpace(m_input->curTouchPosition);
  // Last minus current, so a finger that goes 2 units right moves the camera 2 units left and the
  // scene follows the finger. Both points are relative to the camera, so its own move doesn't
  // count as a drag.
  const Vector3 move(m_lastDragPoint.x - point.x, m_lastDragPoint.y - point.y);
  m_lastDragPoint = point;
  m_lastDragSpeed = CameraRules::DragSpeed(move, Engine::Clock::Delta());
  node.SetLocalPosition(ValidCameraPos(node.LocalPosition() + move));
}

void CameraSteering::OnDragEnd() {
  constexpr float kGlideSeconds = 0.4f;
  // Must come before ValidCameraPos below: without the overshoot of a drag, the glide also brings
  // back a camera pulled past the edge.
  m_isDragging = false;
  Engine::Node& node = m_camera->GetNode();
  const Vector3 target = node.LocalPosition() + CameraRules::Glide(m_lastDragSpeed, m_camera->orthographicSize);
  Engine::Tweens::MoveLocalTo(&node, ValidCameraPos(target), kGlideSeconds)->SetEase(Engine::Ease::OutQuart);
}

void CameraSteering::OnScaleStart(Vector2 screenPoint) {
  m_lastDragSpeed = {};  // a drag that turns into a pinch ends without a glide
  m_zoomCentreOnScreen = screenPoint;
  m_zoomCentreInWorld = m_camera->ScreenToWorld(screenPoint);
  m_zoomCentreInWorld.z = m_camera->GetNode().Position().z;
}

void CameraSteering::Zoom(float pixels) {
  m_camera->orthographicSize = CameraRules::Zoomed(m_camera->orthographicSize, pixels);
  CheckCameraCenter();
}

void CameraSteering::SpringBack() {
  if (!m_camera || !m_input || m_input->isZooming || !CameraRules::SpringsBack(m_camera->orthographicSize)) return;
  // From 2.9, a frame of 0.02 s gives 2.9 - 0.2 * 0.08 = 2.884; the easing ends once the size is
  // 2.8 or less.
  m_camera->orthographicSize = CameraRules::SprungBack(m_camera->orthographicSize, Engine::Clock::Delta());
  CheckCameraCenter();
}

Vector3 CameraSteering::InCameraSpace(Vector2 screenPoint) const {
  return m_camera->GetNode().ToLocal(m_camera->ScreenToWorld(screenPoint));
}

Vector3 CameraSteering::ValidCameraPos(Vector3 position) const {
  const float height = m_camera->orthographicSize * static_cast<float>(m_input->GetActiveHeight());
  return CameraRules::ValidCameraPos(position, m_scene, {height * m_camera->Aspect(), height},
                                     m_isDragging ? CameraRules::kDragOvershoot : 0);
}

// Moves the camera so that the point where the zoom began stays where it is on the screen.
void CameraSteering::CheckCameraCenter() {
  Engine::Node& node = m_camera->GetNode();
  // If zooming in pushes the point from pixel 600 to 720, the drift is 120, and moving the camera
  // 120 pixels the same way puts the point back at 600.
  const Vector2 drift = Vector2(m_camera->WorldToScreen(m_zoomCentreInWorld)) - m_zoomCentreOnScreen;
  node.SetPosition(m_camera->ScreenToWorld(Vector2(m_camera->WorldToScreen(node.Position())) + drift));
  node.SetLocalPosition(ValidCameraPos(node.LocalPosition()));
}

}  // namespace City
