#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "engine/values/PluggedIn.h"

namespace Engine {
class Camera;
class Node;
}  // namespace Engine

// The render effects of world map and city that the UI switches. They live in worldmap/, which fills this port.
class SceneLooks : public Engine::PluggedIn<SceneLooks> {
 public:
  virtual ~SceneLooks() = default;

  // Adds a ScreenFadeController to the camera's node.
  virtual void FadeScreen(Engine::Camera& /*camera*/, bool /*fadeIn*/, float /*duration*/) {}

  // From now on the camera's field of view picks the global colour between these two HTML colours.
  virtual void InitGlobalColorConfig(float /*fovMin*/, float /*fovMax*/, std::string_view /*fovMinColour*/,
                                     std::string_view /*fovMaxColour*/) {}

  // The sand over the city's locked areas. A node without a CitySandMaterialController is left alone.
  virtual void SetCitySandDistance(Engine::Node& /*node*/, int32_t /*distance*/) {}
  virtual void UnlockCitySand(Engine::Node& /*node*/, std::span<const int32_t> /*areas*/) {}
  virtual void TweenUnlockCitySand(Engine::Node& /*node*/, std::span<const int32_t> /*areas*/, float /*duration*/) {}
  // The cells' x and y; both have the same length.
  virtual void UnlockCitySandCells(Engine::Node& /*node*/, std::span<const int32_t> /*xs*/,
                                   std::span<const int32_t> /*ys*/, float /*startTime*/, float /*duration*/) {}

  // Cameras that draw over the base camera's image.
  virtual void AddOverlayCamera(Engine::Camera& /*camera*/) {}
  virtual void RemoveOverlayCamera(Engine::Camera& /*camera*/) {}
};
