/*
 * Works out how far the ground lies along the view's upper and lower edges, and draws a yellow
 * outline through four corners each frame. OnStart finds the camera, and without one OnFrame does
 * nothing.
 */
#include "worldmap/view/CameraViewportEditor.h"

#include <cmath>

#include "engine/device/Application.h"
#include "engine/render/Lines.h"
#include "engine/scene/Scene.h"

void CameraViewportEditor::OnStart() {
  const Engine::Platform platform = Engine::Application::current.platform;
  // The component destroys itself here, so nothing after this may touch its members.
  if (platform == Engine::Platform::Android || platform == Engine::Platform::Ios) return Engine::DestroyNow(this);
  if (!theCamera) theCamera = GetNode().Get<Engine::Camera>();
}

void CameraViewportEditor::OnFrame() {
  if (!theCamera) return;
  // Takes the ground as y = 0. At height 10, pitch 60 and a field of view of 30, the edges stand
  // 15 and 45 degrees from the vertical, giving about 10.4 and 14.1. The upper edge must point
  // below the horizon, since the cosine reaches 0 at 90 degrees.
  const float height = GetNode().Position().y, fromVertical = 90 - GetNode().LocalEuler().x;
  const float halfView = theCamera->fieldOfView * 0.5f;
  lowerDistance = height / std::cos((fromVertical - halfView) * Engine::kRadians);
  upperDistance = height / std::cos((fromVertical + halfView) * Engine::kRadians);

  constexpr Engine::Colour kYellow(1, 0.92156863f, 0.015686275f);
  const Engine::Vector3 corners[] = {Corner(upperDistance, -1, 1), Corner(upperDistance, 1, 1),
                                     Corner(lowerDistance, 1, -1), Corner(lowerDistance, -1, -1)};
  Engine::Lines::Use(nullptr);
  for (size_t i = 0; i < 4; ++i) Engine::Lines::Draw(corners[i], corners[(i + 1) % 4], kYellow);
}

Engine::Vector3 CameraViewportEditor::Corner(float distance, float horizontalSide, float verticalSide) const {
  const Engine::Node& eye = theCamera->GetNode();
  const float halfHeight = std::tan(theCamera->fieldOfView * 0.5f * Engine::kRadians) * distance;
  const float halfWidth = halfHeight * theCamera->Aspect();
  return eye.Position() + eye.Right() * (halfWidth * horizontalSide) + eye.Up() * (halfHeight * verticalSide) +
         eye.Forward() * distance;
}
