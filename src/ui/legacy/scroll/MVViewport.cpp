/*
 * Turns the screen places of the two corners into the camera's rectangle, in fractions of the
 * screen.
 */
#include "ui/legacy/scroll/MVViewport.h"

#include "engine/device/Screen.h"

void MVViewport::UpdateCam() {
  if (!mCam) Init();
  if (!mCam || !sourceCamera || !topLeft || !bottomRight) return;
  const Engine::Vector3 first = sourceCamera->WorldToScreen(topLeft->Position());
  const Engine::Vector3 last = sourceCamera->WorldToScreen(bottomRight->Position());
  const auto width = static_cast<float>(Engine::Screen::current.width);
  const auto height = static_cast<float>(Engine::Screen::current.height);
  // Pixels (200, 800) and (700, 300) on 1000 by 1000 give {0.2, 0.3, 0.5, 0.5}, and then half of
  // fullSize.
  mCam->rectangle = {first.x / width, last.y / height, (last.x - first.x) / width, (first.y - last.y) / height};
  mCam->orthographicSize = fullSize * mCam->rectangle.height;
}
