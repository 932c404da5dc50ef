/*
 * Passes the UI's requests on to the world map's effects and keeps no state of its own. The sand
 * calls look up a controller on the given node and do nothing when it has none. Colours and
 * overlay cameras go to static functions, and a fade is a component added to the camera's node.
 */
#include "worldmap/WorldSceneLooks.h"

#include "engine/scene/Node.h"
#include "worldmap/effects/CameraEffects.h"
#include "worldmap/looks/ShaderGlobalColorCtl.h"
#include "worldmap/looks/URPBaseCamera.h"
#include "worldmap/masks/CitySandMaterialController.h"

void WorldSceneLooks::FadeScreen(Engine::Camera& camera, bool fadeIn, float duration) {
  // Each call adds a controller. Its two fields are set after Add has returned, so whatever runs
  // inside Add still sees their defaults.
  auto* fade = camera.GetNode().Add<ScreenFadeController>();
  fade->fade_in = fadeIn;
  fade->duration = duration;
}

void WorldSceneLooks::InitGlobalColorConfig(float fovMin, float fovMax, std::string_view fovMinColour,
                                            std::string_view fovMaxColour) {
  ShaderGlobalColorCtl::InitGlobalColorConfig(fovMin, fovMax, fovMinColour, fovMaxColour);
}

void WorldSceneLooks::SetCitySandDistance(Engine::Node& node, int32_t distance) {
  if (auto* sand = node.Get<CitySandMaterialController>()) sand->SetDistance(distance);
}

void WorldSceneLooks::UnlockCitySand(Engine::Node& node, std::span<const int32_t> areas) {
  // The span only borrows the caller's numbers; the pair of iterators builds the list that
  // UnlockAreas takes.
  if (auto* sand = node.Get<CitySandMaterialController>()) sand->UnlockAreas({areas.begin(), areas.end()});
}

void WorldSceneLooks::TweenUnlockCitySand(Engine::Node& node, std::span<const int32_t> areas, float duration) {
  if (auto* sand = node.Get<CitySandMaterialController>())
    sand->TweenUnlockAreas({areas.begin(), areas.end()}, duration);
}

void WorldSceneLooks::UnlockCitySandCells(Engine::Node& node, std::span<const int32_t> xs, std::span<const int32_t> ys,
                                          float startTime, float duration) {
  if (auto* sand = node.Get<CitySandMaterialController>()) {
    sand->UnlockByPosList({xs.begin(), xs.end()}, {ys.begin(), ys.end()}, startTime, duration);
  }
}

void WorldSceneLooks::AddOverlayCamera(Engine::Camera& camera) {
  URPBaseCamera::AddOverlayCamera(camera);
}

void WorldSceneLooks::RemoveOverlayCamera(Engine::Camera& camera) {
  URPBaseCamera::RemoveOverlayCamera(&camera);
}
