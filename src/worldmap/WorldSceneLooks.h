#pragma once

#include "ui/root/SceneLooks.h"

// What the UI asks of the world map's effects.
class WorldSceneLooks : public SceneLooks {
 public:
  void FadeScreen(Engine::Camera& camera, bool fadeIn, float duration) override;
  void InitGlobalColorConfig(float fovMin, float fovMax, std::string_view fovMinColour,
                             std::string_view fovMaxColour) override;

  void AddOverlayCamera(Engine::Camera& camera) override;
  void RemoveOverlayCamera(Engine::Camera& camera) override;
};
