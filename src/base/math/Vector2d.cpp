/*
 * Ground vectors in fixed-point numbers: this code scales, blends, mirrors, measures and prints
 * them. Normalize and Angle both build on Magnitude, while Lerped and Reflected copy the vector
 * and run the in-place method on the copy.
 */
#include "base/math/Vector2d.h"

#include <cmath>

#include "base/math/CustomMath.h"
#include "base/math/PortableMath.h"
#include "base/math/Vector3d.h"
#include "engine/values/Numbers.h"

namespace MavoGame {

Vector2d::Vector2d(Vector2d vStart, Vector2d vTo, float t) : Vector2d(vStart + (vTo - vStart) * FixedMath::Create(t)) {}

void Vector2d::Normalize() {
  int64_t mag;
  Normalize(mag);
}

// The squared length drops 16 bits before the root, so a tiny vector such as (255, 0), with 65025
// >> 16 = 0, counts as having no length and stays unchanged.
void Vector2d::Normalize(int64_t& mag) {
  mag = Magnitude();
  if (mag != 0 && mag != FixedMath::One) *this = *this / mag;
}

void Vector2d::FastNormalize() {
  constexpr int64_t kLongest = 58618;  // 2 / √5
  // Longer side plus half the shorter replaces the root: (3, 4) gives 5.5 instead of 5, and ends
  // up about 0.81 units long.
  const int64_t mag = x > y ? x + y / 2 : y + x / 2;
  *this = *this / mag * kLongest;
}

void Vector2d::Lerp(int64_t targetx, int64_t targety, int64_t amount) {
  *this = {FixedMath::Lerp(x, targetx, amount), FixedMath::Lerp(y, targety, amount)};
}

Vector2d Vector2d::Lerped(Vector2d target, int64_t amount) const {
  Vector2d result = *this;
  result.Lerp(target, amount);
  return result;
}

void Vector2d::Reflect(int64_t axisX, int64_t axisY, int64_t projection) {
  *this = Vector2d(axisX, axisY) * projection * 2 - *this;
}

Vector2d Vector2d::Reflected(int64_t axisX, int64_t axisY) const {
  Vector2d result = *this;
  result.Reflect(axisX, axisY);
  return result;
}

float Vector2d::Angle(Vector2d other) const {
  const double cosine = static_cast<double>(Dot(other)) / static_cast<double>(Magnitude()) * FixedMath::OneD /
                        static_cast<double>(other.Magnitude());
  // Must come before the arc cosine, which takes NaN as 0 and would answer 90 degrees.
  if (std::isnan(cosine)) return static_cast<float>(cosine);
  if (cosine <= -1) return 180;
  const float rounded = static_cast<float>(std::min(cosine, 1.0));
  return static_cast<float>(Portable::ArcCosine(rounded)) * Engine::kDegrees;
}

Vector2d Vector2d::CreateRotation(int32_t angle) {
  return {CustomMath::GetCos(angle), CustomMath::GetSin(angle)};
}

Vector2d Vector2d::CreateDir(float eulerAngles) {
  // Swapping cosine and sine makes 0 degrees (0, 1), which is up.
  return CreateRotation(Engine::ToInteger(eulerAngles)).ToDirection();
}

std::string Vector2d::ToString() const {
  return "(" + Engine::ToText(FixedMath::ToFormattedDouble(x)) + ", " +
         Engine::ToText(FixedMath::ToFormattedDouble(y)) + ")";
}

Vector3d Vector2d::ToVector3d(int64_t z) const {
  return {x, z, y};
}

}  // namespace MavoGame
