#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/values/Vectors.h"

// 1234567 is "1.23m" with two decimals, and "1.234567m" with 0, which keeps about seven digits; nothing above
// "999.99t". Below 1000, and below zero, all digits stay.
std::string LongValueToString(int64_t value, int32_t decimals);
std::string LongValueToCommaString(int64_t value);  // "-1,234,567"
int32_t RandomRange(int32_t min, int32_t max);      // both ends inclusive

namespace Core {

Engine::Vector3 Round(Engine::Vector3 value);      // halves to the even neighbour
int64_t Max(const std::vector<int64_t>& numbers);  // an empty list gives the smallest int64
int64_t Min(const std::vector<int64_t>& numbers);  // an empty list gives the largest int64

}  // namespace Core
