#include "worldmap/fog/RhombusRaster.h"

#include <algorithm>

#include "engine/values/Numbers.h"

namespace WorldMap::RhombusRaster {
namespace {

constexpr float GridWidthPixel = 4.251554f, GridHeightPixel = 2.125777f;  // per half step of the grid
constexpr Engine::Vector2 GridOriginPixel{-191.31993f, 0};
constexpr Engine::IntVector2 TextureCenter{256, TextureHeight / 2};
constexpr int32_t kKeyStride = 10000, kLastCoordinate = 100;

// The diamond has three rows, of 3, 4 and 3 pixels.
void SetGridAlpha(std::vector<float>& alphas, Engine::IntVector2 cell, float alpha) {
  const float x = static_cast<float>(cell.x), y = static_cast<float>(cell.y);
  const auto rounded = [](float value) { return Engine::ToInteger(Engine::RoundHalfEven(value)); };
  const int32_t centreX = rounded(((y - 1) / 2 + x / 2) * GridWidthPixel + GridOriginPixel.x) + TextureCenter.x;
  const int32_t centreY = rounded(((y - 1) / 2 - (x - 1) / 2) * GridHeightPixel + GridOriginPixel.y) + TextureCenter.y;
  for (int32_t row = std::max(centreY - 1, 0); row <= std::min(centreY + 1, TextureHeight - 1); ++row) {
    const int32_t first = std::max(centreX - (row == centreY ? 2 : 1), 0);
    const int32_t last = std::min(centreX + 1, TextureWidth - 1);
    for (int32_t column = first; column <= last; ++column) alphas[row * TextureWidth + column] = alpha;
  }
}

// Clear neighbours count as less than clear, which keeps the blur from eating into the open ground.
float Weight(float alpha) {
  return alpha > 0.5f ? alpha : alpha - 0.2f;
}

// In place, so the row before and the pixel to the left are blurred already. The exact bytes depend on that, and on the
// order of the sum.
void BlurVisibility(std::vector<float>& alphas) {
  for (int32_t y = 0; y < TextureHeight; ++y) {
    float* const row = &alphas[y * TextureWidth];
    const float* const up = y > 0 ? row - TextureWidth : row;
    const float* const down = y < TextureHeight - 1 ? row + TextureWidth : row;
    for (int32_t x = 0; x < TextureWidth; ++x) {
      const int32_t left = x > 0 ? x - 1 : x, right = x < TextureWidth - 1 ? x + 1 : x;
      const float sum = row[x] + Weight(row[left]) + Weight(row[right]) + Weight(up[x]) + Weight(down[x]) +
                        Weight(up[left]) + Weight(up[right]) + Weight(down[left]) + Weight(down[right]);
      row[x] = sum > 0 ? sum / 9 : 0;
    }
  }
}

}  // namespace

int32_t KeyOf(int32_t x, int32_t y) {
  const auto stored = [](int32_t value) { return value >= 0 ? value : kLastCoordinate - value; };
  return stored(x) * kKeyStride + stored(y);
}

Engine::IntVector2 CellOf(int32_t key) {
  const auto read = [](int32_t stored) { return stored <= kLastCoordinate ? stored : kLastCoordinate - stored; };
  return {read(key / kKeyStride), read(key % kKeyStride)};
}

std::vector<uint8_t> Draw(const std::vector<Cell>& cells) {
  std::vector<float> alphas(TextureWidth * TextureHeight, 1);
  for (const Cell& cell : cells) SetGridAlpha(alphas, CellOf(cell.key), cell.alpha);
  BlurVisibility(alphas);
  std::vector<uint8_t> bytes(alphas.size());
  // Rounded as Colour32 does it, without a call for each pixel.
  std::ranges::transform(alphas, bytes.begin(),
                         [](float alpha) { return static_cast<uint8_t>(std::min(alpha, 1.0f) * 255 + 0.5f); });
  return bytes;
}

}  // namespace WorldMap::RhombusRaster
