#pragma once

#include <cstdint>
#include <memory>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Curve;

// Whether all particles share a number or a curve, or each one gets its own between two.
enum class ParticleValueMode : int32_t { Constant, Curve, TwoCurves, TwoConstants };

// A number of a particle system: the same for all particles, or following a curve over time. Of two constants or two
// curves each particle takes a value somewhere between.
struct ParticleValue {
  ParticleValue(float constant = 0) : constant(constant) {}
  static void Describe(TypeInfo<ParticleValue>& type);

  ParticleValueMode mode = ParticleValueMode::Constant;
  float constant;         // the number; with two constants one end of their range
  float constantMin = 0;  // the other end of that range
  float multiplier = 1;   // of the curves
  std::shared_ptr<Curve> curve, curveMin;

  // `time` and the random factor `chance` go from 0 to 1; at chance 1 the result is the first of the two values.
  float At(float time, float chance) const;
  float Largest() const;
  void Scale(float ratio);
};

}  // namespace Engine
