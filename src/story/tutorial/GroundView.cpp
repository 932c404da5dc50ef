/*
 * Works out where a ray or a camera's view meets the ground, and moves the camera in relation to
 * that point. The functions keep no state. Each asks DistanceToGround first and gives nothing when
 * that has no answer.
 */
#include "story/tutorial/GroundView.h"

#include <algorithm>
#include <cmath>

namespace Story {
namespace {

std::optional<float> DistanceToGround(float height, Engine::Vector3 direction) {
  constexpr float kLevel = 1e-5f;
  // The negated comparison also turns away a NaN, which `<=` would let through.
  if (!(std::abs(direction.y) > kLevel)) return std::nullopt;
  // From height 10, a direction with y = -0.5 needs a distance of 20.
  return std::abs(height / direction.y);
}

Engine::Vector3 ForwardOf(const Engine::Quaternion& rotation) {
  return rotation * Engine::Vector3(0, 0, 1);
}

}  // namespace

std::optional<Engine::Vector3> GroundPoint(const Engine::Ray& ray) {
  const std::optional<float> distance = DistanceToGround(ray.origin.y, ray.direction);
  if (!distance) return std::nullopt;
  return ray.At(*distance);
}

std::optional<CameraPose> TurnedCamera(const CameraPose& camera, float degrees) {
  const Engine::Vector3 forward = ForwardOf(camera.rotation);
  const std::optional<float> distance = DistanceToGround(camera.position.y, forward);
  if (!distance) return std::nullopt;
  const Engine::Quaternion rotation = Engine::Quaternion::FromEuler({0, degrees, 0}) * camera.rotation;
  // A turn about the vertical axis leaves forward.y as it was, so the same distance reaches the
  // same focus from the new position.
  return CameraPose{camera.position + (forward - ForwardOf(rotation)) * *distance, rotation};
}

std::optional<Engine::Vector3> DraggedCamera(const CameraPose& camera, Engine::Vector2 move, Engine::Vector2 min,
                                             Engine::Vector2 max) {
  const Engine::Vector3 forward = ForwardOf(camera.rotation), right = camera.rotation * Engine::Vector3(1, 0, 0);
  const float height = camera.position.y - right.y * move.x;
  const std::optional<float> distance = DistanceToGround(height, forward);
  if (!distance) return std::nullopt;
  const Engine::Vector3 view = forward * *distance;
  const Engine::Vector3 focus = camera.position - right * move.x - forward * move.y + view;
  // Not std::clamp: a designer may have swapped the corners.
  const float x = std::max(min.x, std::min(focus.x, max.x)), z = std::max(min.y, std::min(focus.z, max.y));
  // Going back from the limited focus by the same view puts the camera where it sees that point.
  // The shift along forward changes only x and z.
  return Engine::Vector3(x - view.x, height, z - view.z);
}

}  // namespace Story
