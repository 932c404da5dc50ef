#include "desktop/window/WheelPinch.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/InputControl.h"

namespace Desktop {

void WheelPinch::Turn(Engine::Vector2 pointer, float notches) {
  if (!m_isDown) m_centre = pointer;
  m_notches += notches;
  m_lastTurn = Engine::Clock::AwakeTime();
}

void WheelPinch::BeforeFrame() {
  constexpr float kFirstReach = 120, kMinReach = 10, kSpreadPerNotch = 1.12f;
  constexpr double kRestSeconds = 0.2;
  if (m_notches != 0 && !m_isDown) {
    // The fingers move from the next frame on, so that the game sees where they began.
    m_isDown = true;
    m_reach = kFirstReach;
    Report(Engine::TouchPhase::Began);
  } else if (m_notches != 0) {
    m_reach = std::max(kMinReach, m_reach * std::pow(kSpreadPerNotch, std::exchange(m_notches, 0)));
    Report(Engine::TouchPhase::Moved);
  } else if (m_isDown && Engine::Clock::AwakeTime() > m_lastTurn + kRestSeconds) {
    m_isDown = false;
    Report(Engine::TouchPhase::Cancelled);  // lifted fingers would click what lies under them
  }
}

void WheelPinch::Report(Engine::TouchPhase phase) const {
  Engine::InputControl::SetTouch(0, phase, m_centre - Engine::Vector2(m_reach, 0));
  Engine::InputControl::SetTouch(1, phase, m_centre + Engine::Vector2(m_reach, 0));
}

}  // namespace Desktop
