#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/values/Vectors.h"

namespace Engine {

// The indices of the points that give a line its shape, with its two ends. Those left out lie evenly spaced on the
// straight line between their neighbours here, so that the texture doesn't show their absence, either.
std::vector<uint32_t> BendsOf(std::span<const Vector3> points);

}  // namespace Engine
