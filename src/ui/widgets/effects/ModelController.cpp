/*
 * Turns drags into a rotation of the model, or into an orbit of a camera around it. SetModel makes
 * the centre node that both ways turn about, and its addCamera flag decides which way OnDrag takes
 * from then on. TurnModel works from the centre and scale stored at that moment, while OrbitCamera
 * works from two summed angles. Reset clears both states, so it belongs before a new SetModel.
 */
#include "ui/widgets/effects/ModelController.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Clock.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Owners.h"
#include "ui/widgets/pointer/MVUIEvent.h"

using Engine::kRadians;
using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

namespace {

// Unlike std::clamp it bears limits in the wrong order, which a template may have.
float KeepWithin(float value, float low, float high) {
  // The lower limit is applied last, so it wins when the two are swapped: a value of 5 with low 10
  // and high 0 gives 10.
  return std::max(low, std::min(value, high));
}

}  // namespace

void ModelController::OnCreated() {
  // In a hidden window the model is set before this hook runs, and has to stay.
  if (!m_model) Reset();
}

void ModelController::Reset() {
  Engine::Destroy(m_modelCenter);
  if (m_camera) Engine::Destroy(&m_camera->GetNode());
  // The nodes may live until the frame ends, but with these references cleared OnDrag already
  // ignores further drags.
  m_model = m_modelCenter = nullptr;
  m_camera = nullptr;
  m_initialCenter = {};
  m_initialScale = {1, 1, 1};
  m_scale = m_angleX = m_angleY = 0;
}

void ModelController::SetModel(Node* model, bool addCamera, RotationCallback onRotated) {
  m_model = model;
  if (!model) return;
  const auto* collider = model->Get<Engine::Collider>();
  m_modelCenter = Node::Make("ModelCenter");
  m_modelCenter->SetPosition(collider ? collider->WorldBounds().centre : model->Position());
  m_modelCenter->SetParent(model);
  m_rotateSynchronous = std::move(onRotated);
  if (addCamera) return AddCamera();
  m_initialCenter = m_modelCenter->Position();
  m_initialScale = model->LocalScale();
}

void ModelController::AddCamera() {
  Node* node = Node::Make("ModelCamera");
  m_camera = node->Add<Engine::Camera>();
  node->SetParent(m_model);
  node->SetPosition(m_modelCenter->Position());
  // The camera takes the centre's x and y in the model's space and stands at z = radius, so the
  // radius is in the model's local units.
  node->SetLocalPosition({node->LocalPosition().x, node->LocalPosition().y, radius});
  node->LookAt(m_modelCenter->Position());
  m_camera->clear = Engine::CameraClear::Nothing;
  m_camera->cullingMask = 1 << (layer & Node::kLastLayer);
  if (const Engine::Camera* drawing = MVUI::GetTransCamera(m_model)) m_camera->depth = drawing->depth;
  MVUI::SetLayer(layer, m_model);
  MVUI::SetLayer(layer, node);
}

void ModelController::SetClickZoom(Node* area) {
  if (area) MVUIEvent::Bind(*area).onDrag = {this, &ModelController::OnDrag};
}

void ModelController::OnDrag(Node*, Vector2 delta) {
  if (!IsEnabled() || !m_model || !m_modelCenter) return;
  // A drag that is nearly straight turns about one axis only.
  constexpr float kAxisLock = 5;
  // A drag of (12, 2) loses its y because 12 > 5 * 2, while (8, 2) keeps both parts.
  if (std::abs(delta.x) > kAxisLock * std::abs(delta.y)) {
    delta.y = 0;
  } else if (std::abs(delta.y) > kAxisLock * std::abs(delta.x)) {
    delta.x = 0;
  }
  // With a speed of 10 and a frame of 0.02 seconds, a drag of 20 units turns by 4 degrees.
  const Vector2 turn = delta * rotateSpeed * Engine::Clock::Delta();
  m_camera ? OrbitCamera(turn) : TurnModel(turn);
  m_rotateSynchronous(m_model->LocalEuler());
}

void ModelController::TurnModel(Vector2 turn) {
  Node& model = *m_model;
  // The spin is about the model's own up axis, but the tilt below is about a fixed world axis, so
  // it looks the same however far the model has spun.
  model.RotateAround(m_modelCenter->Position(), model.Up(), -turn.x);
  const float tilt = LimitTilt(-turn.y);
  model.RotateAround(m_initialCenter, {-1, 0, 0}, tilt);

  m_scale = KeepWithin(m_scale - InScaleUnits(tilt), -InScaleUnits(rotateLimitUp), InScaleUnits(rotateLimitDown));
  // Growth counts in full and shrinking by half. At 180 degrees per unit, a tilt of -18 gives 1.1
  // and one of +18 gives 0.95.
  model.SetLocalScale(m_initialScale * (m_scale > 0 ? 1 + m_scale : 1 + m_scale / 2));
  // The distance is measured after the scaling, which moves the centre node too. The model is then
  // put that far below the initial centre along its up axis.
  model.SetPosition(m_initialCenter - model.Up() * Vector3::Distance(m_modelCenter->Position(), model.Position()));
}

float ModelController::LimitTilt(float step) const {
  const float range = rotateLimitUp + rotateLimitDown;
  step = KeepWithin(step, -range, range);
  const Vector3 up = m_model->Up();
  const float tilt = Vector3::Angle({0, up.y, up.z}, Vector3::Up) * (up.z > 0 ? -1.0f : 1.0f);
  // With an upper limit of 30, a tilt of 25 and a step of 10, the limit is passed. If the up axis
  // has no x share, the step returned is 5.
  const bool passesLimit = step > 0 ? tilt + step > rotateLimitUp : step < 0 && tilt + step < -rotateLimitDown;
  if (!passesLimit) return step;

  // The up axis that leans by the limit and keeps its share along x, seen from the side.
  const float y = std::cos((step > 0 ? rotateLimitUp : rotateLimitDown) * kRadians);
  const float z = std::sqrt(std::max(0.0f, 1 - up.x * up.x - y * y));
  const float limit = Vector3::Angle({0, y, z}, Vector3::Up);
  return (step > 0 ? limit : -limit) - tilt;
}

void ModelController::OrbitCamera(Vector2 turn) {
  m_angleX += turn.x;
  m_angleY = KeepWithin(m_angleY + turn.y, -rotateLimitUp, rotateLimitDown);
  // The camera nears as the angle grows: radius 3 and 18 degrees at 180 per unit give 2.7.
  const float distance = (1 - InScaleUnits(m_angleY)) * radius;
  // The limit is multiplied by the degrees of a radian, not divided: the templates' limits are tuned to that.
  const float slope = std::tan(rotateLimitUp * Engine::kDegrees);
  // A limit of 0 would divide by zero twice, in the slope and in the ratio, so the lift is then 0.
  const float lift = rotateLimitUp == 0 ? 0 : radius / slope * (m_angleY / rotateLimitUp);
  Node& camera = m_camera->GetNode();
  camera.SetLocalPosition({distance * std::sin(m_angleX * kRadians), m_modelCenter->LocalPosition().y + lift,
                           distance * std::cos(m_angleX * kRadians)});
  camera.LookAt(m_modelCenter->Position());
}
