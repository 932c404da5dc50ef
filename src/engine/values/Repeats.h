#pragma once

namespace Engine {

// How often an animation, a video or the like can come round in one frame. Beyond that nobody sees a difference, and a
// damaged file may name lengths and speeds for which the true number never ends.
constexpr int kMostRepeats = 1000;

}  // namespace Engine
