#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// How the device is held.
enum class ScreenOrientation : int32_t { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// What the game is shown on, in pixels. The window keeps the size and the refresh rate up to date; tests replace them.
struct Screen {
  // The width of the screen or window, in pixels.
  int32_t width = 1280;
  // The height of the screen or window, in pixels.
  int32_t height = 720;
  Rectangle safeArea = {0, 0, 1280, 720};  // without notches and round corners
  // How the device is held. A window counts as LandscapeLeft, whatever its shape.
  ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
  // Whether the picture may turn so when the device is turned. Only stored.
  bool canTurnToPortrait = false;
  // Whether the picture may turn so when the device is turned. Only stored.
  bool canTurnToPortraitUpsideDown = false;
  // Whether the picture may turn so when the device is turned. Only stored.
  bool canTurnToLandscapeLeft = true;
  // Whether the picture may turn so when the device is turned. Only stored.
  bool canTurnToLandscapeRight = true;
  // How many frames a second the screen shows.
  float refreshRate = 60;
  int32_t sleepTimeout = 60;  // seconds without a touch until it goes dark; -1 is never. Only stored

  static Screen current;
  static void Describe(TypeInfo<Screen>& type);
};

}  // namespace Engine
