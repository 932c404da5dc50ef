#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

namespace Legacy {

// Where a value lies on a bar that has one step of equal length for each of its ascending thresholds. The first step
// begins at 0.
struct ThresholdStep {
  int32_t index = 0;
  float part = 0;  // how far into the step; below 0 for a negative value

  // None when the value has reached the last threshold, or there is no threshold.
  template <class Thresholds>
  static std::optional<ThresholdStep> Find(const Thresholds& thresholds, int64_t value) {
    const auto end = std::ranges::find_if(thresholds, [&](int64_t threshold) { return value < threshold; });
    if (end == thresholds.end()) return {};
    const int64_t begin = end == thresholds.begin() ? 0 : *(end - 1);
    return ThresholdStep{static_cast<int32_t>(end - thresholds.begin()),
                         static_cast<float>(value - begin) / static_cast<float>(*end - begin)};
  }
};

}  // namespace Legacy
