#include "city/module.h"

#include "city/paths/CBHAStar.h"
#include "city/paths/GridLines.h"
#include "city/paths/SpatialAStar.h"
#include "core/settings/Const.h"
#include "engine/values/TypeInfo.h"

using Engine::TypeInfo;
using Engine::Vector2;

namespace {

using ScriptRoute = std::vector<Vector2>;

ScriptRoute PositionsOfCells(const City::CellRoute& cells) {
  return ScriptRoute(cells.begin(), cells.end());
}

template <class Finder>
void DescribeFlagGrid(TypeInfo<Finder>& type) {
  type.template Constructor<int32_t, int32_t>()
      .template Property<&Finder::Width>("Width")
      .template Property<&Finder::Height>("Height")
      // True when something is in the way between the two positions, in cells. Those at the grid's edge always are.
      .template Extension<[](Finder& grid, Vector2 from, Vector2 to) {
        return City::Linecast(grid, City::CellAt(from), City::CellAt(to));
      }>("Linecast")
      // The route without the points that it can pass by in a straight line.
      .template Extension<[](Finder& grid, const ScriptRoute& route) {
        City::CellRoute cells;
        for (const Vector2 position : route) cells.push_back(City::CellAt(position));
        return PositionsOfCells(City::LinearizePath(grid, cells));
      }>("LinearizePath");
}

template <class Finder>
void DescribeSpatialFinder(TypeInfo<Finder>& type) {
  DescribeFlagGrid(type);
  type.template Method<&Finder::TargetWalkable>("TargetWalkable")
      .template Method<&Finder::ChangeNodeProperty>("ChangeNodeProperty")
      // Whether one can go straight from one position to the other, in cells.
      .template Extension<[](Finder& grid, Vector2 from, Vector2 to) { return City::CheckLineLegal(grid, from, to); }>(
          "CheckLineLegal")
      // A route between two positions, in cells; nil when there is none. Outside the grid it throws RangeError. With
      // `ignoresDiagonals` it has no diagonal steps, unless the straight line is clear.
      .template Extension<[](Finder& finder, Vector2 from, Vector2 to, bool ignoresDiagonals) {
        const City::CellRoute route =
            finder.SearchTotal({City::CellAt(from), City::CellAt(to), ignoresDiagonals, Const::AStarPathWeightValue},
                               Const::AStarUseLineCheck);
        return route.empty() ? std::nullopt : std::optional(PositionsOfCells(route));
      }>("SearchTotal");
}

}  // namespace

void MavoGame::CBHAStar::Describe(TypeInfo<CBHAStar>& type) {
  DescribeFlagGrid(type);
  type.Method<&CBHAStar::CanWalk>("CanWalk")
      .Method<&CBHAStar::IsWall>("IsWall")
      .Method<&CBHAStar::IsBlock>("IsBlock")
      .Method<&CBHAStar::SetIsWall>("SetIsWall")
      .Method<&CBHAStar::SetIsBlock>("SetIsBlock")
      .Method<&CBHAStar::ChangeToWalk>("ChangeToWalk")
      .Method<&CBHAStar::GetErrorType>("GetErrorType")
      // A route between two positions, in cells; empty when there is none within so many steps of the search. With
      // `ignoresDiagonals` it has no diagonal steps, unless the straight line is clear. Toward a cell that isn't free
      // it is one cell at most: the last one of the straight line before anything is in the way.
      .Extension<[](CBHAStar& finder, Vector2 from, Vector2 to, int32_t budget, bool ignoresDiagonals) {
        City::CellRoute route;
        finder.FindPath({City::CellAt(from), City::CellAt(to), ignoresDiagonals, Const::AStarPathWeightValue, budget},
                        route);
        return PositionsOfCells(route);
      }>("FindPath");
}

void SpatialAStar_old::Describe(TypeInfo<SpatialAStar_old>& type) {
  DescribeSpatialFinder(type);
}

void SpatialAStar::Describe(TypeInfo<SpatialAStar>& type) {
  DescribeSpatialFinder(type);
}

void DescribeCityPaths(Engine::ClassRegistry& registry) {
  registry.Add<MavoGame::CBHAStar>();
  registry.Add<SpatialAStar_old>();
  registry.Add<SpatialAStar>();
}
