/*
 * Draws wire spheres, and gives components a way to draw lines in the SceneView. While such a
 * component is enabled it listens for cameras that have finished rendering. For a SceneView camera
 * it makes the line material if there is none, selects it and calls the derived class's
 * DrawInSceneView, which can therefore draw at once. Disabling stops the listening and destroys
 * the material.
 */
#include "devtools/gizmos/LineDrawing.h"

#include <cmath>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/scene/Scene.h"

namespace DevTools {

using Engine::Vector3;

Engine::Material* MakeLinesMaterial() {
  return Engine::New<Engine::Material>(Engine::Shader::Find("Lines"));
}

void DrawWireSphere(Vector3 centre, float radius, const Engine::Colour& colour) {
  constexpr int kSegments = 32;
  const auto drawCircle = [&](Vector3 first, Vector3 second) {
    const auto corner = [&](int index) {
      const float angle = 2 * Engine::kPi * static_cast<float>(index) / kSegments;
      return centre + (first * std::cos(angle) + second * std::sin(angle)) * radius;
    };
    // Corner 32 lies at the full turn, on corner 0 again, so the last segment closes the circle.
    for (int index = 0; index < kSegments; ++index) Engine::Lines::Draw(corner(index), corner(index + 1), colour);
  };
  drawCircle(Vector3::Right, Vector3::Up);
  drawCircle(Vector3::Up, Vector3::Forward);
  drawCircle(Vector3::Forward, Vector3::Right);
}

void SceneViewDrawer::OnEnabled() {
  Engine::Camera::FinishedRendering().Add(this, &SceneViewDrawer::OnCameraFinished);
}

void SceneViewDrawer::OnDisabled() {
  Engine::Camera::FinishedRendering().Remove(this, &SceneViewDrawer::OnCameraFinished);
  Engine::DestroyNow(m_material);
}

void SceneViewDrawer::OnCameraFinished(Engine::Camera* camera) {
  if (camera->kind != Engine::CameraKind::SceneView) return;
  if (!m_material) m_material = MakeLinesMaterial();
  Engine::Lines::Use(m_material);
  DrawInSceneView();
}

}  // namespace DevTools
