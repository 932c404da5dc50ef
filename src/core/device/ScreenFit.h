#pragma once

#include <cstdint>

// The margins that windows leave for notches, and the screen's shape.

// The notch in pixels, as it was at the first call; Android before 9 knows of none.
int32_t GetAndroidAdaptHeight();
// The same in the units of windows, whose root is that high.
int32_t GetAdaptHeight(float rootActiveHeight);
// What the notch leaves of a width that spans the screen, in any unit. Both sides stay free.
float WidthWithoutNotch(float width);
bool IsHighScreen();
bool IsIpad();  // or a screen of its aspect ratio
void GetScreenSafeArea(float& left, float& bottom, float& right, float& top);
