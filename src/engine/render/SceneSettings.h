#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Texture;

// How the fog grows with the distance.
enum class FogMode : int32_t { Linear = 1, Exponential = 2, ExponentialSquared = 3 };
// The shape of a light: a cone, parallel rays like the sun's, or all around a point.
enum class LightKind : int32_t { Spot, Directional, Point };
// Whether baked light knows from where it comes.
enum class LightmapMode : int32_t { NonDirectional, Directional };
// Whether textures stay sharp that are seen from the side.
enum class AnisotropicFiltering : int32_t { Disable, Enable, ForceEnable };

// The baked light of a scene, which its renderers name by an index.
struct Lightmap {
  Ref<Texture> colour, direction, shadowMask;
  static void Describe(TypeInfo<Lightmap>& type);
};

// How the whole scene is lit and fogged.
struct SceneSettings {
  // Far meshes fade into `fogColour`; pictures, lines and particles don't.
  bool fog = false;
  // The colour of the fog.
  Colour fogColour = {0.5f, 0.5f, 0.5f, 1};
  // How the fog grows: evenly between `fogStart` and `fogEnd`, or by `fogDensity`.
  FogMode fogMode = FogMode::ExponentialSquared;
  // How dense the fog is, unless it grows evenly.
  float fogDensity = 0.01f;
  // The distance at which evenly growing fog begins.
  float fogStart = 0;
  // The distance from which on evenly growing fog hides everything.
  float fogEnd = 300;
  // The light that comes from everywhere. The desktop only stores it.
  Colour ambientColour = {0.212f, 0.227f, 0.259f, 1};
  // Light that was computed when the scene was made. The desktop only stores it.
  std::vector<Lightmap> lightmaps;
  // Whether those know from where the light comes.
  LightmapMode lightmapMode = LightmapMode::NonDirectional;
  // Whether textures stay sharp that are seen from the side. The desktop only stores it.
  AnisotropicFiltering anisotropicFiltering = AnisotropicFiltering::Enable;

  static SceneSettings current;
  static void Describe(TypeInfo<SceneSettings>& type);
};

// A lamp or the sun. The desktop only stores it: there, meshes stand in one fixed light.
class Light final : public Component {
 public:
  static void Describe(TypeInfo<Light>& type);

  // Whether it shines in a cone, from afar on everything alike, or to all sides.
  LightKind kind = LightKind::Point;
  // The colour of the light.
  Colour colour = {1, 1, 1, 1};
  // How bright it is.
  float intensity = 1;
  // How far it reaches.
  float range = 10;
  // The engine layers that it lights, with a bit for each; -1 is all.
  int32_t cullingMask = -1;
};

}  // namespace Engine
