#pragma once

namespace Engine {

// Smooth two-dimensional gradient noise from 0 to 1, with features about one unit apart; 0.5 at whole coordinates. It
// uses only exactly rounded operations, so every machine gives the same bits.
float GradientNoise(float x, float y);

}  // namespace Engine
