#include "worldmap/WorldSceneLooks.h"

#include "engine/scene/Node.h"
#include "worldmap/effects/CameraEffects.h"
#include "worldmap/looks/ShaderGlobalColorCtl.h"
#include "worldmap/looks/URPBaseCamera.h"

void WorldSceneLooks::FadeScreen(Engine::Camera& camera, bool fadeIn, float duration) {
  auto* fade = camera.GetNode().Add<ScreenFadeController>();
  fade->fade_in = fadeIn;
  fade->duration = duration;
}

void WorldSceneLooks::InitGlobalColorConfig(float fovMin, float fovMax, std::string_view fovMinColour,
                                            std::string_view fovMaxColour) {
  ShaderGlobalColorCtl::InitGlobalColorConfig(fovMin, fovMax, fovMinColour, fovMaxColour);
}

void WorldSceneLooks::AddOverlayCamera(Engine::Camera& camera) {
  URPBaseCamera::AddOverlayCamera(camera);
}

void WorldSceneLooks::RemoveOverlayCamera(Engine::Camera& camera) {
  URPBaseCamera::RemoveOverlayCamera(&camera);
}
