#pragma once

#include "engine/device/Input.h"

namespace Desktop {

// Turns the mouse wheel into a pinch: two fingers come down beside the pointer, spread or close with each notch, and
// lift when the wheel has rested for a moment.
class WheelPinch {
 public:
  void Turn(Engine::Vector2 pointer, float notches);
  void BeforeFrame();

 private:
  void Report(Engine::TouchPhase phase) const;

  bool m_isDown = false;
  Engine::Vector2 m_centre;
  float m_reach = 0;    // from the centre to each finger
  float m_notches = 0;  // that the fingers have yet to follow
  double m_lastTurn = 0;
};

}  // namespace Desktop
