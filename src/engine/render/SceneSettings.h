#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Texture;

enum class FogMode : int32_t { Linear = 1, Exponential = 2, ExponentialSquared = 3 };
enum class LightKind : int32_t { Spot, Directional, Point };
enum class LightmapMode : int32_t { NonDirectional, Directional };
enum class AnisotropicFiltering : int32_t { Disable, Enable, ForceEnable };

struct Lightmap {
  Ref<Texture> colour, direction, shadowMask;
  static void Describe(TypeInfo<Lightmap>& type);
};

// How the whole scene is lit and fogged.
struct SceneSettings {
  bool fog = false;
  Colour fogColour = {0.5f, 0.5f, 0.5f, 1};
  FogMode fogMode = FogMode::ExponentialSquared;
  float fogDensity = 0.01f, fogStart = 0, fogEnd = 300;
  Colour ambientColour = {0.212f, 0.227f, 0.259f, 1};
  std::vector<Lightmap> lightmaps;
  LightmapMode lightmapMode = LightmapMode::NonDirectional;
  AnisotropicFiltering anisotropicFiltering = AnisotropicFiltering::Enable;

  static SceneSettings current;
  static void Describe(TypeInfo<SceneSettings>& type);
};

class Light final : public Component {
 public:
  static void Describe(TypeInfo<Light>& type);

  LightKind kind = LightKind::Point;
  Colour colour = {1, 1, 1, 1};
  float intensity = 1, range = 10;
  int32_t cullingMask = -1;
};

}  // namespace Engine
