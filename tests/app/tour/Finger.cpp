/*
 * Turns taps and drags into touch 0 of the input control, and into mouse moves and button 0 when
 * isMouse is set, then steps the game so that it sees each change in a frame of its own. Tap and
 * Drag are built from Press, MoveTo and Release, which share m_isDown and the last point. Paths
 * and places become pixels through PointOf.
 */
#include "app/tour/Finger.h"

#include "app/tour/SampleGame.h"
#include "engine/canvas/Canvas.h"
#include "engine/device/InputControl.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"

using Engine::InputControl;
using Engine::TouchPhase;
using Engine::Vector2;

void Finger::Press(Vector2 point) {
  // A finger that is still down first ends at its old point, which costs one more frame.
  Release();
  m_isDown = true;
  m_point = point;
  if (isMouse) InputControl::MoveMouse(point);
  InputControl::SetTouch(0, TouchPhase::Began, point);
  if (isMouse) InputControl::SetButton(0, true);
  m_game.Step();
}

void Finger::MoveTo(Vector2 point) {
  m_point = point;
  if (isMouse) InputControl::MoveMouse(point);
  if (m_isDown) InputControl::SetTouch(0, TouchPhase::Moved, point);
  m_game.Step();
}

void Finger::Release() {
  if (!m_isDown) return;
  m_isDown = false;
  InputControl::SetTouch(0, TouchPhase::Ended, m_point);
  if (isMouse) InputControl::SetButton(0, false);
  m_game.Step();
}

void Finger::Tap(Vector2 point) {
  Press(point);
  Release();
  m_game.Step();  // scenes ignore a finger that comes down in the frame after a tap on the UI
}

void Finger::Tap(std::string_view path) {
  m_game.UntilShown(path);
  m_game.Step();  // a new node is laid out at the end of its first frame
  Tap(PointOf(m_game.UntilShown(path)));
}

void Finger::Drag(Vector2 from, Vector2 to, int frames) {
  Press(from);
  for (int frame = 1; frame <= frames; ++frame) {
    // With 8 frames, frame 2 lies a quarter of the way along and frame 8 at the end. With 0 the
    // finger lifts where it came down.
    MoveTo(from + (to - from) * (static_cast<float>(frame) / static_cast<float>(frames)));
  }
  Release();
}

Vector2 Finger::PointOf(const Engine::Node& node) {
  const Engine::Canvas* canvas = Engine::Canvas::Of(node);
  // Without a camera the node's position is taken as pixels as it is.
  const Engine::Camera* camera = canvas ? canvas->Root().GetCamera() : nullptr;
  return Vector2(camera ? camera->WorldToScreen(node.Position()) : node.Position());
}

Vector2 Finger::PointOf(Engine::Vector3 place, std::string_view cameraPath) {
  const Engine::Ref<Engine::Node> camera = Engine::Scene::Find(cameraPath);
  return Vector2(camera->Get<Engine::Camera>()->WorldToScreen(place));
}

Vector2 Finger::OnScreen(float x, float y) {
  const Engine::Screen& screen = Engine::Screen::current;
  return {x * static_cast<float>(screen.width), y * static_cast<float>(screen.height)};
}
