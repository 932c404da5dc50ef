// A node's transform. The world matrix is cached until the node or an ancestor moves; world rotation and scale are
// computed up the tree on demand.

#include <cmath>

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {
namespace {

// An axis of scale 0 cannot be inverted, so it gives 0.
float Divided(float value, float scale) {
  return scale == 0 ? 0 : value / scale;
}
Vector3 Divided(Vector3 value, Vector3 scale) {
  return {Divided(value.x, scale.x), Divided(value.y, scale.y), Divided(value.z, scale.z)};
}

// The parent's matrix times that of the node itself. Most nodes aren't rotated, so most of the factors are 0.
Matrix4 Placed(const Matrix4& parent, Vector3 position, const Quaternion& rotation, Vector3 scale) {
  if (rotation.x != 0 || rotation.y != 0 || rotation.z != 0)
    return parent * Matrix4::Transform(position, rotation, scale);
  Matrix4 world;
  for (size_t i = 0; i < 4; ++i) {
    const std::array<float, 4>& row = parent.m[i];
    world.m[i] = {row[0] * scale.x, row[1] * scale.y, row[2] * scale.z,
                  row[0] * position.x + row[1] * position.y + row[2] * position.z + row[3]};
  }
  return world;
}

// Degrees from 0 to 360, with the rounding errors of Quaternion::Euler.
float WithinOneTurn(float degrees) {
  constexpr float kNoise = 1e-3f;
  const float rest = std::fmod(degrees, 360.0f);
  if (rest >= 0) return rest;
  return rest > -kNoise ? 0 : rest + 360;
}

}  // namespace

// A node whose matrix is stale has already invalidated its descendants.
void Node::MarkMoved() {
  if (!m_worldIsCurrent) return;
  m_worldIsCurrent = false;
  m_changed = true;
  ++m_moves;
  for (Node* child : m_children) child->MarkMoved();
}

void Node::NoteChange() {
  for (Node* node = this; node; node = node->m_parent) ++node->m_changesBelow;
}

uint32_t Node::PlaceNumber() const {
  WorldMatrix();  // or the next move would not be counted
  return m_moves;
}

void Node::ClearChanged() {
  WorldMatrix();  // or the next move would not be noticed
  m_changed = false;
}

const Matrix4& Node::WorldMatrix() const {
  if (!m_worldIsCurrent) {
    m_world = m_parent ? Placed(m_parent->WorldMatrix(), m_position, m_rotation, m_scale)
                       : Matrix4::Transform(m_position, m_rotation, m_scale);
    m_worldIsCurrent = true;
  }
  return m_world;
}

void Node::SetLocalPosition(Vector3 position) {
  m_position = position;
  if (m_rectangle) m_rectangle->FollowNode();
  MarkMoved();
  NoteMove();
}
void Node::SetLocalRotation(const Quaternion& rotation) {
  m_rotation = rotation;
  MarkMoved();
  NoteMove();
}
void Node::SetLocalScale(Vector3 scale) {
  m_scale = scale;
  MarkMoved();
  NoteMove();
}

// Each rotation has several angles: 110 degrees around x are also (70, 180, 180). As long as the node has the rotation
// that it was given by angles, it answers with those, so that whoever changes one of them finds the others unchanged.
Vector3 Node::EulerOf(const Quaternion& rotation) const {
  if (!(Quaternion::FromEuler(m_givenEuler) == rotation)) return rotation.Euler();
  return {WithinOneTurn(m_givenEuler.x), WithinOneTurn(m_givenEuler.y), WithinOneTurn(m_givenEuler.z)};
}
void Node::SetLocalEuler(Vector3 degrees) {
  m_givenEuler = degrees;
  SetLocalRotation(Quaternion::FromEuler(degrees));
}
void Node::SetEuler(Vector3 degrees) {
  m_givenEuler = degrees;
  SetRotation(Quaternion::FromEuler(degrees));
}

void Node::PlaceLike(const Node& other) {
  m_givenEuler = other.m_givenEuler;
  SetLocalPosition(other.m_position);
  SetLocalRotation(other.m_rotation);
  SetLocalScale(other.m_scale);
}

Vector3 Node::Position() const {
  const Matrix4& world = WorldMatrix();
  return {world.m[0][3], world.m[1][3], world.m[2][3]};
}

Quaternion Node::Rotation() const {
  return m_parent ? m_parent->Rotation() * m_rotation : m_rotation;
}

// Along the node's own axes. A parent that is stretched unevenly counts as far as each axis runs along the stretch.
Vector3 Node::Scale() const {
  if (!m_parent) return m_scale;
  const Vector3 above = m_parent->Scale();
  const bool isTurned = m_rotation.x != 0 || m_rotation.y != 0 || m_rotation.z != 0;
  if (!isTurned || (above.x == above.y && above.y == above.z)) return Vector3::Scale(above, m_scale);
  const auto along = [&](Vector3 axis) {
    const Vector3 turned = m_rotation * axis;
    return Vector3::Dot(turned, Vector3::Scale(above, turned));
  };
  return Vector3::Scale({along({1, 0, 0}), along({0, 1, 0}), along({0, 0, 1})}, m_scale);
}

void Node::SetPosition(Vector3 position) {
  SetLocalPosition(m_parent ? m_parent->ToLocal(position) : position);
}
void Node::SetRotation(const Quaternion& rotation) {
  SetLocalRotation(m_parent ? (m_parent->Rotation().Inverse() * rotation).Normalized() : rotation);
}
void Node::SetScale(Vector3 scale) {
  m_scale = {1, 1, 1};
  SetLocalScale(Divided(scale, Scale()));
}

void Node::SetForward(Vector3 direction) {
  if (direction.SquaredLength() > 0) SetRotation(Quaternion::LookRotation(direction));
}
void Node::SetRight(Vector3 direction) {
  SetRotation(Quaternion::FromTo({1, 0, 0}, direction));
}
void Node::SetUp(Vector3 direction) {
  SetRotation(Quaternion::FromTo({0, 1, 0}, direction));
}

Vector3 Node::ToWorld(Vector3 localPoint) const {
  const Matrix4& world = WorldMatrix();
  // Matrix4::Point without the perspective division, which a node's matrix never needs.
  const auto along = [&](const std::array<float, 4>& row) {
    return row[0] * localPoint.x + row[1] * localPoint.y + row[2] * localPoint.z + row[3];
  };
  return {along(world.m[0]), along(world.m[1]), along(world.m[2])};
}
Vector3 Node::ToLocal(Vector3 worldPoint) const {
  const Vector3 inParent = m_parent ? m_parent->ToLocal(worldPoint) : worldPoint;
  return Divided(m_rotation.Inverse() * (inParent - m_position), m_scale);
}
Vector3 Node::DirectionToWorld(Vector3 local) const {
  return Rotation() * local;
}
Vector3 Node::DirectionToLocal(Vector3 world) const {
  return Rotation().Inverse() * world;
}

void Node::LookAt(Vector3 target, Vector3 up) {
  const Vector3 direction = target - Position();
  if (direction.SquaredLength() > 0) SetRotation(Quaternion::LookRotation(direction, up));
}
void Node::Translate(Vector3 by, bool local) {
  SetPosition(Position() + (local ? DirectionToWorld(by) : by));
}
void Node::RotateAround(Vector3 point, Vector3 axis, float degrees) {
  const Quaternion turn = Quaternion::AngleAxis(degrees, axis);
  SetPosition(point + turn * (Position() - point));
  SetRotation((turn * Rotation()).Normalized());
}

}  // namespace Engine
