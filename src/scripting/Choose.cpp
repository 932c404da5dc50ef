/*
 * Picks a weighted random index by drawing a point within the sum of the weights and walking the
 * list until a weight covers it.
 */
#include "scripting/Choose.h"

#include "cardbattle/sim/core/FixedPoint.h"
#include "cardbattle/sim/core/RandomGenerator.h"
#include "engine/values/Numbers.h"

int32_t Scripting::Choose(const std::vector<float>& weights, RandomGeneraotr* generator) {
  fp sum;
  for (const float weight : weights) sum += fp(weight);
  const fp draw =
      generator ? fp(generator->RandRangeInt(0, 10000)) / fp::_10000 : fp(Engine::Random::Shared().Between(0.0f, 1.0f));
  fp rest = draw * sum;
  const auto last = static_cast<int32_t>(weights.size()) - 1;
  // Weights 1, 3, 6 and a draw of 0.35 give 3.5; past 1 it is 2.5, below 3, so index 1. The last
  // index is never tested, and an empty list gives -1.
  for (int32_t index = 0; index < last; ++index) {
    const fp weight(weights[index]);
    if (rest < weight) return index;
    rest -= weight;
  }
  return last;
}
