#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/device/Input.h"

namespace Engine {

// A text that the system's keyboard has made of the player's keys, or a key that went down.
struct Keystroke {
  std::string text;
  Key key = Key::None;    // when there is no text
  bool isRepeat = false;  // the system repeats a key that is held
  bool withShift = false, withControl = false;
};

// What the player types in this frame, in his order. Text fields go by this alone: after a long frame, Input tells of a
// key that went down twice in one frame after the other, but here it comes at once.
class Keystrokes {
 public:
  static const std::vector<Keystroke>& Now();
  // Leaves only these for the rest of the frame: what one text field has taken doesn't reach another.
  static void Leave(std::vector<Keystroke> rest);
  // Feeds the list beside InputControl, which feeds the keys.
  static void Type(std::string_view text);
};

}  // namespace Engine
