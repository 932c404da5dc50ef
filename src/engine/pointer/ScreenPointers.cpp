#include "engine/pointer/ScreenPointers.h"

#include "engine/device/Input.h"
#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

bool g_hasMouse = false;

bool MouseIsUsed() {
  for (int32_t button = 0; button < 3; ++button) {
    if (Input::IsButtonHeld(button) || Input::ButtonWentUp(button)) return true;
  }
  return Input::Axis("Mouse X") != 0 || Input::Axis("Mouse Y") != 0 || Input::Axis("Mouse ScrollWheel") != 0;
}

}  // namespace

std::vector<ScreenPointer> ScreenPointers::Now() {
  SceneControl::AtReset([] { g_hasMouse = false; });
  std::vector<ScreenPointer> pointers;
  for (const Touch& touch : Input::Touches()) {
    const bool wentUp = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    pointers.push_back({.id = touch.id,
                        .position = touch.position,
                        .isHeld = !wentUp,
                        .wentDown = touch.phase == TouchPhase::Began,
                        .wentUp = wentUp,
                        .wasCancelled = touch.phase == TouchPhase::Cancelled});
  }
  g_hasMouse = pointers.empty() && (g_hasMouse || MouseIsUsed());
  for (int32_t button = 0; g_hasMouse && button < 3; ++button) {
    pointers.push_back({.id = -1 - button,
                        .button = static_cast<PointerButton>(button),
                        .position = Input::MousePosition(),
                        .isHeld = Input::IsButtonHeld(button),
                        .wentDown = Input::ButtonWentDown(button),
                        .wentUp = Input::ButtonWentUp(button)});
  }
  return pointers;
}

}  // namespace Engine
