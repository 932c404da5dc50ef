#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "desktop/window/Typing.h"
#include "desktop/window/WheelPinch.h"

union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_MouseButtonEvent;
struct SDL_TouchFingerEvent;
struct SDL_WindowEvent;

namespace Desktop {

// Reports the window's events to the engine. The game believes that it runs on a phone, so the left mouse button is
// also finger 0, and the wheel with Control held is a pinch.
class WindowInput {
 public:
  // While it lives, the program's clipboard is the system's.
  WindowInput();
  ~WindowInput();
  WindowInput(const WindowInput&) = delete;
  WindowInput& operator=(const WindowInput&) = delete;

  // Takes all events that wait. Positions of the mouse are multiplied by the pixels per unit.
  void Poll(float pixelsPerUnit);
  void Take(const SDL_Event& event);
  bool IsMinimised() const { return m_isMinimised; }

 private:
  void TakeWindow(const SDL_WindowEvent& event);
  void TakeKey(const SDL_KeyboardEvent& event);
  void TakeButton(const SDL_MouseButtonEvent& event);
  void TakeFinger(const SDL_TouchFingerEvent& event);
  int32_t CountTap(uint32_t milliseconds, Engine::Vector2 position);
  void MoveMouse(int32_t x, int32_t y);
  void TurnWheel(float notches);
  Engine::Vector2 MousePosition() const;  // from the bottom left

  float m_pixelsPerUnit = 1;
  Engine::Vector2 m_mouse;                     // from the top left, as Gui counts
  std::optional<Engine::Vector2> m_pressedAt;  // while the left button is held
  Engine::Vector2 m_mouseBeforeFrame;
  std::map<int64_t, int32_t> m_fingers;  // the system's ids and the game's
  struct Tap {
    uint32_t milliseconds = 0;
    Engine::Vector2 position;
    int32_t count = 0;
  };
  Tap m_lastTap;  // of any finger
  bool m_isControlHeld = false, m_isMinimised = false;
  Typing m_typing;
  WheelPinch m_pinch;
};

}  // namespace Desktop
