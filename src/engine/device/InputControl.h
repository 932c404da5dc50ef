#pragma once

#include "engine/device/Input.h"

namespace Engine {

// Feeds Input: the window and tests report events here, which are visible from the next frame on.
// A key or finger changes once a frame at most: what comes after a second change waits, so that nobody misses a tap
// that was shorter than a frame, and a press counts where it came down.
class InputControl {
 public:
  static void SetKey(Key key, bool isHeld);
  static void SetButton(int32_t button, bool isHeld) { SetKey(Input::KeyOfButton(button), isHeld); }
  static void MoveMouse(Vector2 position);
  static void Scroll(float notches);
  // The phases that are reported: Began, Moved, Ended, Cancelled.
  static void SetTouch(int32_t id, TouchPhase phase, Vector2 position, int32_t tapCount = 1);

  static void BeginFrame();
};

}  // namespace Engine
