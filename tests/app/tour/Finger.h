#pragma once

#include <string_view>

#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}
class SampleGame;

// Plays the game through the platform's input. Each operation takes at least a frame. Points are pixels from the bottom
// left.
class Finger {
 public:
  explicit Finger(SampleGame& game) : m_game(game) {}

  // Reports what the window does for the left mouse button, which is also the first finger.
  bool isMouse = false;

  void Press(Engine::Vector2 point);
  void MoveTo(Engine::Vector2 point);
  void Release();  // does nothing when it is up
  bool IsDown() const { return m_isDown; }

  void Tap(Engine::Vector2 point);
  // Waits until that node of a canvas is shown, and taps its middle. Whatever lies over it gets the tap.
  void Tap(std::string_view path);
  void Drag(Engine::Vector2 from, Engine::Vector2 to, int frames = 8);

  // Where a node of a canvas is seen, and where the camera on that node shows a place.
  static Engine::Vector2 PointOf(const Engine::Node& node);
  static Engine::Vector2 PointOf(Engine::Vector3 place, std::string_view cameraPath);
  // Fractions of the screen's width and height.
  static Engine::Vector2 OnScreen(float x, float y);

 private:
  SampleGame& m_game;
  Engine::Vector2 m_point;
  bool m_isDown = false;
};
