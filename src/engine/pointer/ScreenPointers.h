#pragma once

#include <cstdint>
#include <vector>

#include "engine/pointer/PointerEvent.h"

namespace Engine {

// What one pointer does in this frame: a button of the mouse, or a finger.
struct ScreenPointer {
  int32_t id = -1;  // -1, -2 and -3 are the buttons of the mouse, fingers count from 0
  PointerButton button = PointerButton::Left;
  Vector2 position;  // in pixels from the bottom left
  bool isHeld = false, wentDown = false, wentUp = false;
  bool wasCancelled = false;  // it went up because the system cancelled the touch
};

// The mouse and the fingers in one form, for all that sends pointer events.
class ScreenPointers {
 public:
  // The fingers, or the mouse with all its buttons while no finger is there. A mouse that only follows a finger doesn't
  // count: nothing lies under it once the finger has gone.
  static std::vector<ScreenPointer> Now();
};

}  // namespace Engine
