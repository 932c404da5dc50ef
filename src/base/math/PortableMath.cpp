#include "base/math/PortableMath.h"

#include <algorithm>
#include <cmath>

namespace MavoGame::Portable {
namespace {

constexpr double kHalfCircle = 3.14159265358979323846;
constexpr double kQuarterCircle = kHalfCircle / 2;

double ClampToUnit(double x) {
  return std::isnan(x) ? 0 : std::clamp(x, -1.0, 1.0);
}

// The series of the arc sine, for -0.5 to 0.5.
double SmallArcSine(double x) {
  double sum = x;
  double term = x;
  for (double n = 1; sum + term != sum; n += 2) {
    term *= x * x * n * n / ((n + 1) * (n + 2));
    sum += term;
  }
  return sum;
}

// The series of the sine, for -π/2 to π/2.
double SmallSine(double x) {
  double sum = x;
  double term = x;
  for (double n = 2; sum + term != sum; n += 2) {
    term *= -x * x / (n * (n + 1));
    sum += term;
  }
  return sum;
}

// The same direction as an angle from -π to π. The IEEE remainder is exact.
double Wrapped(double angle) {
  return std::isfinite(angle) ? std::remainder(angle, 2 * kHalfCircle) : 0;
}

}  // namespace

double Root(double x) {
  return x > 0 ? std::sqrt(x) : 0;
}

double Sine(double angle) {
  const double x = Wrapped(angle);
  return SmallSine(std::abs(x) > kQuarterCircle ? std::copysign(kHalfCircle, x) - x : x);
}

double Cosine(double angle) {
  return SmallSine(kQuarterCircle - std::abs(Wrapped(angle)));
}

double ArcSine(double x) {
  x = ClampToUnit(x);
  return std::abs(x) <= 0.5 ? SmallArcSine(x) : kQuarterCircle - ArcCosine(x);
}

double ArcCosine(double x) {
  x = ClampToUnit(x);
  if (x > 0.5) return 2 * SmallArcSine(Root((1 - x) / 2));
  if (x < -0.5) return kHalfCircle - 2 * SmallArcSine(Root((1 + x) / 2));
  return kQuarterCircle - SmallArcSine(x);
}

double ArcTangent(double y, double x) {
  const double length = Root(x * x + y * y);
  if (length == 0) return 0;
  // Each arc function is taken where it is well conditioned.
  if (std::abs(y) > std::abs(x)) return std::copysign(ArcCosine(x / length), y);
  const double angle = ArcSine(y / length);
  return x > 0 ? angle : std::copysign(kHalfCircle, y) - angle;
}

}  // namespace MavoGame::Portable
