/*
 * Implements the SceneLooks interface, so that the UI can reach the world map's effects without
 * including their headers. It adds no state: each call names the camera or node it acts on, except
 * for the global colours.
 */
#pragma once

#include "ui/root/SceneLooks.h"

// What the UI asks of the world map's effects.
class WorldSceneLooks : public SceneLooks {
 public:
  void FadeScreen(Engine::Camera& camera, bool fadeIn, float duration) override;
  void InitGlobalColorConfig(float fovMin, float fovMax, std::string_view fovMinColour,
                             std::string_view fovMaxColour) override;

  // The four sand calls have no effect on a node without a CitySandMaterialController.
  void SetCitySandDistance(Engine::Node& node, int32_t distance) override;
  void UnlockCitySand(Engine::Node& node, std::span<const int32_t> areas) override;
  void TweenUnlockCitySand(Engine::Node& node, std::span<const int32_t> areas, float duration) override;
  void UnlockCitySandCells(Engine::Node& node, std::span<const int32_t> xs, std::span<const int32_t> ys,
                           float startTime, float duration) override;

  void AddOverlayCamera(Engine::Camera& camera) override;
  void RemoveOverlayCamera(Engine::Camera& camera) override;
};
