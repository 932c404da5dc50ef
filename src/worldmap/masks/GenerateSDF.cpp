/*
 * Filters square masks on the CPU. Both filters take all pixels out of the source, compute into
 * separate storage and set the destination at the end, which is why one texture can serve as both.
 * Smooth averages each pixel with its eight neighbours; DistanceField sorts the pixels into inside
 * and outside, measures how far each is from the other side and scales the result into green.
 */
#include "worldmap/masks/GenerateSDF.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Texture.h"
#include "engine/values/Error.h"

namespace {

int32_t CommonMaskSide(const Engine::Texture2D& source, const Engine::Texture2D& destination) {
  const int32_t side = source.Width();
  if (source.Height() == side && destination.Width() == side && destination.Height() == side) return side;
  throw Engine::ArgumentError("The source and the destination of a mask filter must be square and of one size.");
}

// A length of 0 gives -1, an index that MaskEntry rejects.
int64_t ClampedToMask(int32_t coordinate, int32_t length) {
  return std::min<int64_t>(std::max(coordinate, 0), int64_t{length} - 1);
}

template <class Item>
const Item& MaskEntry(const std::vector<Item>& items, int64_t index) {
  if (index < 0 || index >= std::ssize(items)) throw Engine::RangeError("The pixels don't have the given size.");
  return items[index];
}

// To the nearest pixel on the other side of the edge. The window reaches from -reach to reach - 1.
int64_t DistanceAcrossEdge(const GenerateSDF::PixelGrid& grid, int64_t x, int64_t y, int64_t reach) {
  const int64_t side = std::ssize(grid);
  // The result when no such pixel lies in the window, and so the upper limit of the distances.
  int64_t nearest = reach;
  for (int64_t otherX = std::max<int64_t>(0, x - reach); otherX < std::min(side, x + reach); ++otherX) {
    for (int64_t otherY = std::max<int64_t>(0, y - reach); otherY < std::min(side, y + reach); ++otherY) {
      if (grid[otherX][otherY].isIn == grid[x][y].isIn) continue;
      const int64_t squared = (otherX - x) * (otherX - x) + (otherY - y) * (otherY - y);
      // The root is cut to a whole number: a diagonal neighbour counts as 1, not 1.41, and a pixel
      // 2 across and 1 down counts as 2.
      nearest = std::min(nearest, static_cast<int64_t>(std::sqrt(static_cast<double>(squared))));
    }
  }
  return nearest;
}

}  // namespace

Engine::Colour GenerateSDF::GetColor(const Colours& colours, int32_t x, int32_t y, int32_t width, int32_t height) {
  return MaskEntry(colours, ClampedToMask(x, width) * width + ClampedToMask(y, height));
}

Engine::Colour GenerateSDF::GetColor(const PixelGrid& grid, int32_t x, int32_t y, int32_t width, int32_t height) {
  return MaskEntry(MaskEntry(grid, ClampedToMask(x, width)), ClampedToMask(y, height)).color;
}

GenerateSDF::Colours GenerateSDF::Smooth(const Colours& pixels, int32_t side, float radius) {
  const float kept = 1 - std::clamp(radius, 0.0f, 1.0f);
  // The nine weights add up to 1, so an even area keeps its value. Radius 0.2 gives 0.64 for the
  // centre, 0.08 for each edge and 0.01 for each corner: 0.64 + 0.32 + 0.04.
  const float centreWeight = kept * kept, edgeWeight = kept * (1 - kept) / 2,
              cornerWeight = (1 - kept) * (1 - kept) / 4;
  Colours smoothed(pixels.size());
  for (int32_t row = 0; row < side; ++row) {
    for (int32_t column = 0; column < side; ++column) {
      const auto at = [&](int32_t rows, int32_t columns) {
        return GetColor(pixels, row + rows, column + columns, side, side);
      };
      const Engine::Colour edges = at(1, 0) + at(0, 1) + at(-1, 0) + at(0, -1);
      const Engine::Colour corners = at(1, 1) + at(-1, 1) + at(-1, -1) + at(1, -1);
      const Engine::Colour sum = at(0, 0) * centreWeight + edges * edgeWeight + corners * cornerWeight;
      // Row and column change places: with side 75, the result for row 1, column 2 goes to index
      // 151, not 77.
      smoothed[column * side + row] = {sum.r, sum.g, 1, 1};
    }
  }
  return smoothed;
}

void GenerateSDF::GenerateSDFTex2(Engine::Texture2D& source, Engine::Texture2D& destination, float radius) {
  const int32_t side = CommonMaskSide(source, destination);
  destination.SetPixels(Smooth(source.GetPixels(), side, radius));
}

GenerateSDF::PixelGrid GenerateSDF::DistanceField(const Colours& pixels, int32_t side, int32_t searchDistance) {
  PixelGrid grid(side, std::vector<Pixel>(side));
  // Each isIn must be filled in before distances are measured, since the search window also looks
  // at later pixels. The grid goes by column, then row.
  for (int32_t i = 0; i < side * side; ++i) grid[i % side][i / side] = {pixels[i].g == 1, 0, pixels[i]};

  float deepest = -static_cast<float>(searchDistance), farthest = static_cast<float>(searchDistance);
  size_t insideCount = 0;
  for (int32_t i = 0; i < side * side; ++i) {
    Pixel& pixel = grid[i % side][i / side];
    const auto distance = static_cast<float>(DistanceAcrossEdge(grid, i % side, i / side, searchDistance));
    pixel.distance = pixel.isIn ? distance : -distance;
    if (pixel.isIn) deepest = std::max(deepest, pixel.distance);
    if (!pixel.isIn) farthest = std::min(farthest, pixel.distance);
    insideCount += pixel.isIn;
  }

  // Without both kinds of pixel, or with a searchDistance of 0, there is no range to scale by and
  // green becomes the plain mask. Otherwise, with deepest 3 and farthest -5, a pixel at -1 gets
  // (-1 + 5) / 8 = 0.5.
  const bool hasEdge = insideCount > 0 && insideCount < pixels.size() && deepest != farthest;
  for (std::vector<Pixel>& column : grid) {
    for (Pixel& pixel : column)
      pixel.color.g = hasEdge ? (pixel.distance - farthest) / (deepest - farthest) : pixel.isIn;
  }
  return grid;
}

GenerateSDF::PixelGrid GenerateSDF::GenerateSDFTex(Engine::Texture2D& source, Engine::Texture2D& destination,
                                                   int32_t searchDistance) {
  const int32_t side = CommonMaskSide(source, destination);
  Colours pixels = source.GetPixels();
  PixelGrid grid = DistanceField(pixels, side, searchDistance);
  // The same index mapping as in DistanceField, so the image isn't transposed; only green differs
  // from the source.
  for (int32_t i = 0; i < side * side; ++i) pixels[i] = grid[i % side][i / side].color;
  destination.SetPixels(pixels);
  return grid;
}
