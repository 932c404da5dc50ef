#pragma once

#include <cstdint>

// The margins that windows leave for notches, and the screen's shape.

// The notch in pixels, as it was at the first call; Android before 9 knows of none.
int32_t GetAndroidAdaptHeight();
// The height of the notch in the units of windows, whose root is that high.
int32_t GetAdaptHeight(float rootActiveHeight);
// What the notch leaves of a width that spans the screen, in any unit. Both sides stay free.
float WidthWithoutNotch(float width);
// The screen is much longer than wide: more than 2.164 to 1, held sideways.
bool IsHighScreen();
// The screen has the proportions of a tablet's: less than 1.45 times as high as wide. So every screen that is held
// sideways counts.
bool IsIpad();
// The edges of the part without notches, in pixels from the bottom left.
void GetScreenSafeArea(float& left, float& bottom, float& right, float& top);
