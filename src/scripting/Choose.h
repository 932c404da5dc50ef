#pragma once

#include <cstdint>
#include <vector>

class RandomGeneraotr;

namespace Scripting {

// Draws a place of the list, each as likely as its weight says; the last one when all weigh nothing. The generator of a
// battle draws the same places in every run; without one it is chance.
int32_t Choose(const std::vector<float>& weights, RandomGeneraotr* generator);

}  // namespace Scripting
