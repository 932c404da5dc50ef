#pragma once

#include <algorithm>

#include "engine/values/Vectors.h"

// How the camera of the story's city pans and zooms. Sizes are orthographic sizes; lengths are units of the scene.
namespace City::CameraRules {

constexpr float kDragOvershoot = 50;
constexpr float CameraSizeStaticMin = 0.8f, CameraSizeStaticMax = 2.8f;  // beyond them it springs back
constexpr float CameraSizeMin = 0.7f, CameraSizeMax = 3;
constexpr float ScreenDigonalLineLen = 1153.7764f;  // of 960 x 640 pixels
constexpr float kPixelsPerNotch = 50;

// Where the camera may be so that its view stays in the scene. A view that is larger ends at the lower limit.
inline Engine::Vector3 ValidCameraPos(Engine::Vector3 position, const Engine::Bounds& scene, Engine::Vector2 view,
                                      float overshoot) {
  const auto limit = [overshoot](float value, float centre, float sceneSize, float viewSize) {
    const float range = (sceneSize - viewSize) / 2;
    return std::max(std::min(value, centre + range + overshoot), centre - range - overshoot);
  };
  return {limit(position.x, scene.centre.x, scene.Size().x, view.x),
          limit(position.y, scene.centre.y, scene.Size().y, view.y), position.z};
}

// The scene may be shown over a paused game, whose frames take no time.
inline Engine::Vector3 DragSpeed(Engine::Vector3 move, float seconds) {
  return seconds > 0 ? move / seconds : Engine::Vector3();
}

// How far the camera glides on after a drag.
inline Engine::Vector3 Glide(Engine::Vector3 speed, float size) {
  return speed * std::min(size / CameraSizeStaticMax * 0.8f, 0.2f);
}

// A positive number of pixels zooms in.
inline float Zoomed(float size, float pixels) {
  return std::clamp(size - pixels * 10 / (2 * ScreenDigonalLineLen), CameraSizeMin, CameraSizeMax);
}

inline bool SpringsBack(float size) {
  return size > CameraSizeStaticMax || size < CameraSizeStaticMin;
}

inline float SprungBack(float size, float seconds) {
  const float rest = size > CameraSizeStaticMax ? 2.7f : 0.9f;
  return size + (rest - size) * std::clamp(seconds * 4, 0.0f, 1.0f);
}

}  // namespace City::CameraRules
