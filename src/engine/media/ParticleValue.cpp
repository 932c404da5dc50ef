/*
 * Evaluates a particle setting in its four modes, finds its upper end and scales it. Time selects
 * the point on a curve, and chance the place between two constants or curves; the multiplier
 * applies to curves alone. A missing curve counts as 0.
 */
#include "engine/media/ParticleValue.h"

#include <algorithm>

#include "engine/values/Curve.h"

namespace Engine {
namespace {

float Between(float from, float to, float way) {
  return from + (to - from) * way;
}

float CurveAt(const std::shared_ptr<Curve>& curve, float time) {
  return curve ? curve->At(time) : 0;
}

float Highest(const std::shared_ptr<Curve>& curve) {
  if (!curve || curve->Keys().empty()) return 0;
  return std::ranges::max(curve->Keys(), {}, &CurveKey::value).value;
}

}  // namespace

float ParticleValue::At(float time, float chance) const {
  switch (mode) {
    case ParticleValueMode::Constant:
      return constant;
    case ParticleValueMode::TwoConstants:
      // With constantMin 2 and constant 6, a chance of 0.25 gives 3.
      return Between(constantMin, constant, chance);
    case ParticleValueMode::Curve:
      return CurveAt(curve, time) * multiplier;
    case ParticleValueMode::TwoCurves:
      return Between(CurveAt(curveMin, time), CurveAt(curve, time), chance) * multiplier;
  }
  return 0;
}

float ParticleValue::Largest() const {
  switch (mode) {
    case ParticleValueMode::Constant:
      return constant;
    case ParticleValueMode::TwoConstants:
      // Nothing makes constantMin the smaller of the two, so both are compared.
      return std::max(constantMin, constant);
    case ParticleValueMode::Curve:
      return Highest(curve) * multiplier;
    case ParticleValueMode::TwoCurves:
      return std::max(Highest(curve), Highest(curveMin)) * multiplier;
  }
  return 0;
}

void ParticleValue::Scale(float ratio) {
  switch (mode) {
    // Both ends of the range must grow, so this case goes on into the next.
    case ParticleValueMode::TwoConstants:
      constantMin *= ratio;
      [[fallthrough]];
    case ParticleValueMode::Constant:
      constant *= ratio;
      break;
    case ParticleValueMode::Curve:
    case ParticleValueMode::TwoCurves:
      // The curves are held by shared pointers and other values may use them too, so the
      // multiplier changes and their keys don't.
      multiplier *= ratio;
  }
}

}  // namespace Engine
