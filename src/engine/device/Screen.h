#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

enum class ScreenOrientation : int32_t { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// What the game is shown on, in pixels. The window keeps `current` up to date; tests replace it.
struct Screen {
  int32_t width = 1280;
  int32_t height = 720;
  Rectangle safeArea = {0, 0, 1280, 720};  // without notches and round corners
  ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
  bool canTurnToPortrait = false;
  bool canTurnToPortraitUpsideDown = false;
  bool canTurnToLandscapeLeft = true;
  bool canTurnToLandscapeRight = true;
  float refreshRate = 60;
  int32_t sleepTimeout = 60;  // seconds without a touch until it goes dark; -1 is never

  static Screen current;
  static void Describe(TypeInfo<Screen>& type);
};

}  // namespace Engine
