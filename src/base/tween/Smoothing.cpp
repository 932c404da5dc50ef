/*
 * Works out the pace of the motions: each family's Smooth uses its SmoothType as an index into its
 * own table of curves. The order of a table therefore has to match the order of that family's
 * enum.
 */
#include <cmath>

#include "base/tween/MVTweenExtend.h"
#include "base/tween/cctween.h"

// The easing curves of both families: they map the elapsed fraction, 0 to 1, to the progress.
namespace {

using Curve = float (*)(float time);

float Linear(float time) {
  return time;
}

float Sine(float time) {
  return -0.5f * (std::cos(Engine::kPi * time) - 1);
}

float Quadratic(float time) {
  const float a = 2 * time;
  // At 0.25, a is 0.5 and the result 0.125; at 0.75, a is 1.5 and the result 0.875.
  return time < 0.5f ? 0.5f * a * a : -0.5f * ((a - 1) * (a - 3) - 1);
}

float Quartic(float time) {
  const float a = 2 * time;
  const float b = a - 2;
  return time < 0.5f ? 0.5f * a * a * a * a : -0.5f * (b * b * b * b - 2);
}

float Exponential(float time) {
  // The formula only comes near the ends: at 1 it gives about 0.9995, and a motion that waits for
  // a smoothed value of 1 would not finish.
  if (time == 0 || time == 1) return time;
  const float power = 10 * (2 * time - 1);
  return time < 0.5f ? 0.5f * std::exp2(power) : 0.5f * (2 - std::exp2(-power));
}

// Draws back first and overshoots at the end.
float BackBothWays(float time) {
  constexpr float kDraw = 2.5949094f;
  const float a = 2 * time;
  const float b = a - 2;
  return time < 0.5f ? 0.5f * a * a * ((kDraw + 1) * a - kDraw) : 0.5f * b * b * ((kDraw + 1) * b + kDraw) + 1;
}

// Only overshoots.
float BackAtTheEnd(float time) {
  constexpr float kDraw = 1.70158f;
  const float left = time - 1;
  return left * left * ((kDraw + 1) * left + kDraw) + 1;
}

template <size_t Count>
float SmoothBy(const Curve (&curves)[Count], int type, float time) {
  // A type outside the table runs linearly.
  return type >= 0 && type < static_cast<int>(Count) ? curves[type](time) : time;
}

}  // namespace

float MVTweenExtend::Family::Smooth(SmoothType type, float time) {
  static constexpr Curve kCurves[] = {Linear, Sine, Quartic, Quadratic, Exponential, BackBothWays};
  return SmoothBy(kCurves, static_cast<int>(type), time);
}

float cctween::Family::Smooth(SmoothType type, float time) {
  // Quadratic comes before Quartic here, unlike in the table above.
  static constexpr Curve kCurves[] = {Linear, Sine, Quadratic, Quartic, BackAtTheEnd};
  return SmoothBy(kCurves, static_cast<int>(type), time);
}
