#pragma once

#include <optional>

#include "engine/values/Vectors.h"

// How the tutorial's camera moves over the ground, the plane y = 0. Its focus is where its view meets the ground; a
// view that is level has none, and gives nothing.
namespace Story {

struct CameraPose {
  Engine::Vector3 position;
  Engine::Quaternion rotation;
};

std::optional<Engine::Vector3> GroundPoint(const Engine::Ray& ray);

// Orbits the focus at the same height.
std::optional<CameraPose> TurnedCamera(const CameraPose& camera, float degrees);

// The camera's position after the pointer has moved by `move` world units. The focus stays within `min` and `max`,
// which are x and z on the ground.
std::optional<Engine::Vector3> DraggedCamera(const CameraPose& camera, Engine::Vector2 move, Engine::Vector2 min,
                                             Engine::Vector2 max);

}  // namespace Story
