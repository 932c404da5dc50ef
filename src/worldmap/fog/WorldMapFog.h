#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/IntVector2.h"
#include "worldmap/ParallelLists.h"
#include "worldmap/fog/Twinkles.h"

namespace Engine {
class Texture2D;
}

// Draws the province fog. The renderers below its node get two textures over the whole map: "_MaskTex", which shows
// WorldMapFogState with alpha 0.5 for fog, and "_FlashTex1", in which groups of cells twinkle. Changes only set a flag,
// so each texture is written at most once a frame.
class WorldMapFog final : public Engine::Component {
 public:
  using Integers = WorldMap::Integers;

  // How a twinkle gets brighter and darker.
  std::shared_ptr<Engine::Curve> curve;
  std::vector<TwinColor> color_list;  // those of the twinkle types 1 to 3 at these indices; all others share index 0
  // The colour of cells that don't twinkle, as of its creation.
  Engine::Colour no_twinkle_color;

  // The settings of the fog that was created last, which FogNearTwinkle shares.
  static inline std::shared_ptr<Engine::Curve> FogTwinkleCurve;
  static inline std::vector<TwinColor> FogTwinkleColorList;
  static inline Engine::Colour NoTwinkleColor;

  void Reset();  // all fogged, and nothing twinkles

  // Removes the fog from a rectangle of cells, or brings it back; the last cells belong to it. `tween` and
  // `startGridId` have no effect.
  void SetRectVisible(int32_t minX, int32_t minY, int32_t maxX, int32_t maxY, bool visible, bool tween = false,
                      int32_t startGridId = -1);
  // Removes the fog from single cells, or brings it back. The two lists belong together. `tween` and `startGridId` have
  // no effect.
  void SetGridXYListVisible(const Integers& xs, const Integers& ys, bool visible, bool tween = false,
                            int32_t startGridId = -1);
  // Removes the fog from provinces of a map, by their numbers, or brings it back.
  void SetProvinceVisible(int32_t mapId, const Integers& ids, bool visible);
  // Removes the fog from inner areas of a map, by their numbers, or brings it back.
  void SetInnerAreaVisible(int32_t mapId, const Integers& ids, bool visible);

  // Each type has at most one twinkle, which these replace. `beginTime` is on the real-time clock.
  void SetGridXYListTwinkle(const Integers& xs, const Integers& ys, int32_t type, float beginTime, bool isTwinkle);
  // The lists have the min and the max of one rectangle after the other.
  void SetGridXYRangeTwinkle(const Integers& xs, const Integers& ys, int32_t type, float beginTime, bool isTwinkle);
  // Ends the twinkle of that type.
  void ClearTwink(int32_t type) { m_twinkles.Stop(type); }
  // The colours of a type of twinkle: those at index 0 for all but 1 to 3. Nil when `color_list` is too short.
  std::optional<TwinColor> GetTwinkColor(int32_t type) const { return WorldMap::ColoursOfTwinkle(color_list, type); }

  void OnCreated() override;
  void OnLateFrame() override;  // what the frame has changed is seen at once
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<WorldMapFog>& type);

 private:
  // Clipped to the grid, with an exclusive end.
  struct CellRange {
    CellRange(int32_t minX, int32_t minY, int32_t maxX, int32_t maxY);
    Engine::IntVector2 begin, end;
  };
  struct FogTwinkStruct {
    std::vector<CellRange> ranges;
    float begin_time;
    TwinColor colors;
  };

  // A new map begins all fogged, with its first change or when it is created, whichever comes first.
  void BeginMap();
  void StartTwinkle(std::vector<CellRange> ranges, int32_t type, float beginTime);
  void ShowAll();
  void WriteMask();
  void WriteTwinkles();
  void Paint(const CellRange& range, Engine::Colour32 colour);

  Engine::Ref<Engine::Texture2D> m_mask_tex, m_twinkle_tex;
  std::vector<Engine::Colour32> m_twinklePixels;
  WorldMap::Twinkles<FogTwinkStruct> m_twinkles;
  bool m_hasBegun = false, mUpdateBufferReady = false, mUpdateTwinkleReady = false;
};
