#pragma once

#include "city/cells/CellOverlay.h"
#include "engine/scene/Component.h"

// The grid that is shown while a building is placed, drawn by the mesh renderer on or below its node. It keeps no
// statuses: the scripts say which tiles change.
class CityEditCell final : public Engine::Component, public City::CellOverlay {
 public:
  // Makes the grid. `size` is the side of a cell, and `gap` the part of it that the tile covers, such as 0.96.
  void InitEditCell(int32_t width, int32_t height, float size, float gap) {
    Build(width, height, size, gap);
    ShowBelow(&GetNode());
  }

  static void Describe(Engine::TypeInfo<CityEditCell>& type);
};
