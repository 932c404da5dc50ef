#pragma once

#include <cstdint>
#include <vector>

class RandomGeneraotr;

namespace Scripting {

// Picks a random index, weighted by the list's values; the last one when all weights are 0. With a battle's generator
// the picks are the same in every run; without one they are not reproducible.
int32_t Choose(const std::vector<float>& weights, RandomGeneraotr* generator);

}  // namespace Scripting
