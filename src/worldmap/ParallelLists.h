#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/values/Error.h"

namespace WorldMap {

using Integers = std::vector<int32_t>;

// Scripts pass records as parallel lists. Throws ArgumentError when one of them has fewer than `count` entries.
template <class... Lists>
void RequireEntries(size_t count, const Lists&... lists) {
  if (((lists.size() < count) || ...)) {
    throw Engine::ArgumentError("Each of the parallel lists needs " + std::to_string(count) + " entries.");
  }
}

}  // namespace WorldMap
