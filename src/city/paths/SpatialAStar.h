#pragma once

#include <array>
#include <cmath>
#include <numbers>

#include "city/paths/GridSearch.h"
#include "engine/values/TypeInfoFwd.h"

namespace City {

struct ShortestRouteRules {
  using Cost = double;
  static constexpr Cost kStraight = 1, kDiagonal = std::numbers::sqrt2;
  static constexpr bool kCutsCorners = true;
  static constexpr std::array<Cell, 8> kSteps{{{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}}};

  static Cost Estimate(Cell offset, int32_t /*weight*/) { return std::sqrt(offset.x * offset.x + offset.y * offset.y); }
};

struct WeightedRouteRules {
  using Cost = float;
  static constexpr Cost kStraight = 1, kDiagonal = std::numbers::sqrt2_v<float>;
  static constexpr bool kCutsCorners = true;
  static constexpr std::array<Cell, 8> kSteps{{{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};

  static Cost Estimate(Cell offset, int32_t weight) {
    return static_cast<float>(ShortestRouteRules::Estimate(offset, 1)) * static_cast<float>(weight);
  }
};

// A path finder that measures in cells and passes the corners of walls. A cell outside its grid is a RangeError.
template <class Rules>
class SpatialFinder : public FlagGrid {
 public:
  SpatialFinder(int32_t width, int32_t height) : FlagGrid(width, height) {}

  // Empty when there is no route. With `usesLineCheck` a clear straight line is taken, diagonal steps or not.
  CellRoute SearchTotal(const SearchRequest& request, bool usesLineCheck);

  // Whether the straight line is clear. Appends its cells, up to and including the first one that isn't free.
  bool CheckLineLegal_DK(Cell from, Cell to, CellRoute& cells) const;

  // Whether a route may end there. Throws RangeError outside the grid.
  bool TargetWalkable(int32_t x, int32_t y) const;
  // Notes both at once: whether something stands on the cell, and whether it is locked.
  void ChangeNodeProperty(int32_t x, int32_t y, bool isWall, bool isBlock);

 private:
  void RequireInside(Cell cell) const;

  GridSearch<Rules> m_search;
};

}  // namespace City

// The path finder of the older walker managers. Its searches find a shortest route.
class SpatialAStar_old : public City::SpatialFinder<City::ShortestRouteRules> {
 public:
  SpatialAStar_old(int32_t width, int32_t height) : SpatialFinder(width, height) {}
  static void Describe(Engine::TypeInfo<SpatialAStar_old>& type);
};

// A faster path finder with the rules of the older one, whose routes may be a little longer. The city's managers use
// CBHAStar in its place.
class SpatialAStar : public City::SpatialFinder<City::WeightedRouteRules> {
 public:
  SpatialAStar(int32_t width, int32_t height) : SpatialFinder(width, height) {}
  static void Describe(Engine::TypeInfo<SpatialAStar>& type);
};
