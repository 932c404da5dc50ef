#pragma once

#include "engine/values/Vectors.h"

// The measures of a list view's window.
namespace Legacy {

inline constexpr float c_view_extra_distance = 600;   // by which the window is longer than the view
inline constexpr float c_view_drag_distance = 300;    // the length of the stable area
inline constexpr float c_view_offset_distance = 150;  // by which both are shifted in the direction of motion
inline constexpr int32_t kLookAhead = 5;              // records that are placed past the one that is needed

inline constexpr Engine::Vector3 kParkingPlace{0, 100000};  // of instances that show no record in the window

inline Engine::Rectangle RectangleAround(Engine::Vector3 centre, Engine::Vector2 size) {
  return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
}

}  // namespace Legacy
