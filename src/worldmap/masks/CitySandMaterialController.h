#pragma once

#include <array>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"
#include "worldmap/ParallelLists.h"

namespace Engine {
class Texture2D;
}

// The sand that recedes from the city as areas are unlocked. The renderer of its node gets, in its property block, a
// smoothed mask "_ExploredTex" with the present sand in green and that before the latest unlock in red, and a value
// "_StartExploreTime" that blends from one to the other as it runs from 0 to "_EndExploreTime". Unlocks are never
// undone.
class CitySandMaterialController final : public Engine::Component {
 public:
  using Integers = WorldMap::Integers;
  using Pixels = std::vector<Engine::Colour32>;

  Engine::Ref<Engine::Texture2D> exploredTex;  // square; the red byte of a pixel is the id of its area
  float startTime = 2;                         // where a transition ends
  float BlurRadius = 0.2f;
  int32_t BlurInteraction = 2;  // the passes of the smoothing
  int32_t m_distance = 3;       // only kept for the scripts

  void UnlockAreas(const Integers& areas);
  void TweenUnlockAreas(const Integers& areas, float seconds);
  // x is the row of a pixel and y its column. Without a duration the transition is set to `transition`.
  void UnlockByPosList(const Integers& xs, const Integers& ys, float transition, float seconds);

  // Notes an unlock, which shows with the next one, and gives the next mask before its smoothing.
  const Pixels& GenNewPixels(const Integers& areas);
  const Pixels& GetNewPixelsByPos(const Integers& xs, const Integers& ys);

  void SetDistance(int32_t distance) { m_distance = distance; }
  void SetBlurRadius(float radius) { BlurRadius = radius; }
  void SetBlurInteraction(int32_t passes) { BlurInteraction = passes; }

  void OnCreated() override;

  static void Describe(Engine::TypeInfo<CitySandMaterialController>& type);

 private:
  void AtDestruction() override;
  void MakeMask();  // scripts may unlock before the node is first shown
  void KeepPreviousSand();
  void WriteMask(const Pixels& pixels);
  void SetTransition(float value);
  void TweenTransition(float seconds);

  Engine::Ref<Engine::Texture2D> modifiedExploredTex;
  std::array<Integers, 256> m_color_pixel_dict;  // the pixel indices of each area
  Pixels m_last_pixel;
};
