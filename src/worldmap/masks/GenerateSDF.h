#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Texture2D;
}

// Softens the edges of square masks on the main thread: a 3 x 3 smoothing filter and a signed distance field. Pixel
// arrays lie row by row. Source and destination may be one texture; unless they are square and of one size,
// ArgumentError is thrown. The caller uploads the destination.
class GenerateSDF {
 public:
  using Colours = std::vector<Engine::Colour>;
  // A pixel with its distance to the mask's edge.
  struct Pixel {
    bool isIn = false;
    float distance = 0;  // in whole pixels, negative outside
    Engine::Colour color;

    static void Describe(Engine::TypeInfo<Pixel>& type);
  };
  using PixelGrid = std::vector<std::vector<Pixel>>;  // by x, then y

  static constexpr int32_t sourceWidth = 75, sourceHeight = 75;  // of the city's masks

  // One pass over red and green; blue and alpha become 1. It also transposes the image, so use an even number of them.
  static Colours Smooth(const Colours& pixels, int32_t side, float radius);
  // One pass of the smoothing filter. It also transposes the image, so use an even number of them.
  static void GenerateSDFTex2(Engine::Texture2D& source, Engine::Texture2D& destination, float radius);

  // Inside is where green is 1. Green becomes the distance to the edge, scaled so that the field spans 0 to 1.
  static PixelGrid DistanceField(const Colours& pixels, int32_t side, int32_t searchDistance);
  static PixelGrid GenerateSDFTex(Engine::Texture2D& source, Engine::Texture2D& destination, int32_t searchDistance);

  // The coordinates are clamped; in a flat array x is the row. Both throw RangeError when that is still outside.
  static Engine::Colour GetColor(const Colours& colours, int32_t x, int32_t y, int32_t width, int32_t height);
  static Engine::Colour GetColor(const PixelGrid& grid, int32_t x, int32_t y, int32_t width, int32_t height);

  static void Describe(Engine::TypeInfo<GenerateSDF>& type);
};
