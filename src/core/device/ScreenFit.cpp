/*
 * Computes from the engine's current screen how much room a notch takes and what shape the screen
 * has. MeasureNotch gives pixels, GetAndroidAdaptHeight keeps the first result, and the two
 * functions for windows scale that into their own units.
 */
#include "core/device/ScreenFit.h"

#include <cmath>
#include <optional>

#include "core/device/DeviceTexts.h"
#include "core/settings/Const.h"
#include "engine/device/Screen.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"

using Engine::Screen;

namespace {

// Empty means not measured yet, so a measured height of 0 is kept as well.
struct Notch {
  std::optional<int32_t> height;
};

// The wider of the two strips beside the safe area. With size 2400, start 80 and area 2240 the far
// strip is 2400 - 2320 = 80; with start 0 and area 2300 it is 100.
float LargerRest(float size, float areaStart, float areaSize) {
  return std::max(areaStart, std::abs(size - (areaSize + areaStart)));
}

int32_t MeasureNotch() {
  constexpr int32_t kLastWithout = 27;
  if (GetAndroidSdkLevel() <= kLastWithout) return 0;
  const Screen& screen = Screen::current;
  const auto& area = screen.safeArea;
  // Held sideways, the notch takes from the width, otherwise from the height.
  const bool isLandscape = screen.orientation == Engine::ScreenOrientation::LandscapeLeft ||
                           screen.orientation == Engine::ScreenOrientation::LandscapeRight;
  return Engine::ToInteger(isLandscape ? LargerRest(static_cast<float>(screen.width), area.x, area.width)
                                       : LargerRest(static_cast<float>(screen.height), area.y, area.height));
}

}  // namespace

int32_t GetAndroidAdaptHeight() {
  std::optional<int32_t>& height = Engine::FreshState<Notch>().height;
  if (!height) height = MeasureNotch();
  return *height;
}

// For a root 720 high on a screen of 1080 pixels, a notch of 90 pixels becomes 720 / 1080 * 90 =
// 60.
int32_t GetAdaptHeight(float rootActiveHeight) {
  const auto height = static_cast<float>(Screen::current.height);
  return Engine::ToInteger(rootActiveHeight / height * static_cast<float>(GetAndroidAdaptHeight()));
}

float WidthWithoutNotch(float width) {
  if (IsiPhoneX()) return width - 2 * static_cast<float>(IPhoneXAdaptHeight());
  if (std::string_view(GetPlatform()) != "android") return width;
  // Width 1600 on 2400 pixels with a notch of 90 loses 1600 / 2400 * 90 * 2 = 120, which leaves
  // 1480.
  return width - width / static_cast<float>(Screen::current.width) * static_cast<float>(GetAndroidAdaptHeight()) * 2;
}

bool IsHighScreen() {
  return static_cast<float>(Screen::current.width) / static_cast<float>(Screen::current.height) > 2.164f;
}

bool IsIpad() {
  const double ratio = static_cast<double>(Screen::current.height) / Screen::current.width;
  // Between 1.45 and 1.55 the shape alone doesn't decide, so the build's constant does: 1.5 counts
  // only with IS_IPAD.
  return ratio < 1.45 || (ratio <= 1.55 && Const::IS_IPAD);
}

void GetScreenSafeArea(float& left, float& bottom, float& right, float& top) {
  const auto& area = Screen::current.safeArea;
  left = area.x;
  bottom = area.y;
  // An edge, not a margin: x 80 and width 2240 give 2320.
  right = area.x + area.width;
  top = area.y + area.height;
}
