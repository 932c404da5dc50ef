/*
 * Draws the camera on its node from inside the rendering of other cameras. The hook is added on
 * enabling and removed on disabling, together with the shared grab flag.
 */
#include "ui/widgets/pictures/UpdateCamera.h"

#include "core/device/PostProcessingManager.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"

void UpdateCamera::OnEnabled() {
  PostProcessingManager::OpenKawaseGrab = true;
  Engine::Camera::BeginRendering().AddOnce(this, &UpdateCamera::RenderInside);
}

void UpdateCamera::OnDisabled() {
  // Somebody may still wait for a picture of his own.
  PostProcessingManager::OpenKawaseGrab = !PostProcessingManager::NeedKawaseCameras.empty();
  Engine::Camera::BeginRendering().Remove(this, &UpdateCamera::RenderInside);
}

void UpdateCamera::RenderInside(Engine::Camera* other) {
  auto* camera = GetNode().Get<Engine::Camera>();
  // The camera's own turn is passed over, so it isn't drawn from within itself.
  if (camera && camera != other) camera->Render();
}
