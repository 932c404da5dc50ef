#pragma once

#include <optional>

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "worldmap/BackgroundJob.h"
#include "worldmap/ParallelLists.h"

namespace Engine {
class Texture2D;
}

// The fog of a map of diamond-shaped cells, with soft edges; the renderers below its node get it as "_MaskTex". The
// main thread only records the alpha of each cell. A background job draws all recorded cells (RhombusRaster.h), and
// what changes meanwhile is drawn by the next one.
class RhombusGridFog final : public Engine::Component {
 public:
  using Integers = WorldMap::Integers;
  static constexpr int32_t kNoStartCell = -1;

  // With `tween` the change takes a second. The fog lifts first near the start cell, whose id is x * 10000 + y; when it
  // comes back, it stays thinner there. Without a start cell, -1, all cells change alike.
  void SetGridXYListVisible(const Integers& xs, const Integers& ys, bool visible, bool tween = false,
                            int32_t startGridId = kNoStartCell);
  // Shows full fog until the next change, which brings back all cells that were ever set.
  void Reset();

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<RhombusGridFog>& type);

 private:
  // With a start cell, the nearer cells are clearer than `alpha`.
  void SetGridXYListColor(const Integers& xs, const Integers& ys, float alpha, std::optional<int32_t> startGridId);
  void StopTween();
  void ShowFullFog();

  Engine::Ref<Engine::Texture2D> m_mask_tex;
  Engine::Dictionary<int32_t, float> m_cellAlphas;
  bool m_hasChanges = false;
  Engine::TweenHandle m_tween;
  BackgroundJob m_job;
};
