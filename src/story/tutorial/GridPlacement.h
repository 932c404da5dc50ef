#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "story/tutorial/BuildGrid.h"

namespace Story {

// Where something stands on the grid. The centre's x and y are the node's local x and z.
class GridPlacement : public Engine::Component {
 public:
  Engine::Vector2 CenterPos;
  int32_t xSize = 0, ySize = 0;  // in cells

  void SetCenterPos(float x, float y);
  // Snaps the centre and moves the node there: to the middle of a cell along an odd side, to its edge along an even
  // one.
  void OnCenterPosChanged();
  void SavePosData();  // the centre from the node, rounded
  bool CheckIsOverlap(const GridPlacement& other) const;
  Footprint GetFootprint() const { return Footprint::Around(CenterPos, xSize, ySize); }

  static void Describe(Engine::TypeInfo<GridPlacement>& type);

 protected:
  GridPlacement() = default;
};

}  // namespace Story

// Snaps scenery to the grid. It holds no cells.
class BuildingPosSetter final : public Story::GridPlacement {
 public:
  void OnCreated() override { OnCenterPosChanged(); }

  static void Describe(Engine::TypeInfo<BuildingPosSetter>& type);
};
