#pragma once

namespace Engine {

// Whether a time has been reached, with a tolerance. Frame times add up with rounding errors, and three frames of 0.1 s
// must make 0.3 s.
inline bool HasCome(double moment, double now) {
  return now >= moment - 1e-7;
}

}  // namespace Engine
