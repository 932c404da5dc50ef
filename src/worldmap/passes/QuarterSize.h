#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/render/RenderTexture.h"

namespace WorldMap {

// The texture in which a picture of that size is blurred: a quarter of each side, without depth.
inline Engine::RenderTextureSize QuarterSize(int32_t width, int32_t height) {
  return {.width = std::max(width / 4, 1), .height = std::max(height / 4, 1)};
}

}  // namespace WorldMap
