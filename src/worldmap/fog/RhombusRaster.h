#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/IntVector2.h"

// The mask of the rhombus fog, as a function of its cells: all fog, a small diamond for each cell, and one blur.
namespace WorldMap::RhombusRaster {

constexpr int32_t TextureWidth = 513, TextureHeight = 321;

struct Cell {
  int32_t key;
  float alpha;  // 1 is fog
};

// A negative coordinate v is kept as 100 - v, so coordinates above 100 read back as negative ones.
int32_t KeyOf(int32_t x, int32_t y);
Engine::IntVector2 CellOf(int32_t key);

// The alphas, row by row. Neighbouring diamonds overlap, and the later cell wins.
std::vector<uint8_t> Draw(const std::vector<Cell>& cells);

}  // namespace WorldMap::RhombusRaster
