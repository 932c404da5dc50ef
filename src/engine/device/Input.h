#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Printable keys have their ASCII code, letters that of the small one: 97 is the A key. Mouse buttons are keys too.
enum class Key : int32_t {
  None = 0,
  Backspace = 8,
  Tab = 9,
  Return = 13,
  Escape = 27,  // also the phone's button for "back"
  Space = 32,
  Delete = 127,
  Up = 200,
  Down,
  Left,
  Right,
  Home,
  End,
  PageUp,
  PageDown,
  Shift,
  Control,
  Alt,
  F1 = 282,
  F2,
  F3,
  F4,
  F5,
  F6,
  F7,
  F8,
  F9,
  F10,
  F11,
  F12,
  MouseLeft = 323,
  MouseRight,
  MouseMiddle,
};

// What a finger has done in this frame. Cancelled: the system has taken the touch away.
enum class TouchPhase : int32_t { Began, Moved, Stationary, Ended, Cancelled };

// A finger on the screen in this frame.
struct Touch {
  int32_t id = 0;  // the same from the finger's first to its last frame
  // What the finger has done in this frame.
  TouchPhase phase = TouchPhase::Began;
  // Where it is, in pixels from the lower left corner.
  Vector2 position;
  // How often it has tapped there in short order.
  int32_t tapCount = 1;

  static void Describe(TypeInfo<Touch>& type);
};

// What the player's fingers, mouse and keys do in this frame. Positions are pixels from the bottom left of the screen.
// The mouse follows the first finger, but a finger presses no button.
class Input {
 public:
  // Whether a key or mouse button is down now.
  static bool IsHeld(Key key);
  static bool WentDown(Key key);  // in this frame
  // Whether a key or mouse button was let go of in this frame.
  static bool WentUp(Key key);

  // Where the mouse, or the first finger, is: in pixels from the lower left corner.
  static Vector2 MousePosition();
  // Button 0 is the left one, 1 the right one, 2 the middle one.
  static bool IsButtonHeld(int32_t button) { return IsHeld(KeyOfButton(button)); }
  // Whether a mouse button was pressed in this frame: 0 is the left one, 1 the right one, 2 the middle one.
  static bool ButtonWentDown(int32_t button) { return WentDown(KeyOfButton(button)); }
  // Whether a mouse button was let go of in this frame: 0 is the left one, 1 the right one, 2 the middle one.
  static bool ButtonWentUp(int32_t button) { return WentUp(KeyOfButton(button)); }
  // The movement in this frame: "Mouse X" and "Mouse Y" in pixels, "Mouse ScrollWheel" in notches, up is positive.
  static float Axis(std::string_view name);

  // The fingers on the screen, in the order in which they came. The mouse counts as one while its left button is down.
  static const std::vector<Touch>& Touches();

  static Key KeyOfButton(int32_t button) { return static_cast<Key>(static_cast<int32_t>(Key::MouseLeft) + button); }

  static void Describe(TypeInfo<Input>& type);
};

}  // namespace Engine
