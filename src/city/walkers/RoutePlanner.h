#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <variant>

#include "city/paths/CBHAStar.h"
#include "city/paths/SpatialAStar.h"
#include "city/paths/WanderSearch.h"
#include "city/walkers/GridRecords.h"
#include "city/walkers/RoutePoint.h"

namespace Engine {
class Random;
}

namespace City {

// A route of more than `threshold` cells keeps only its last `kept` ones. A threshold below 1 is no limit.
struct LengthLimit {
  int32_t threshold = 0, kept = 0;
};

struct RouteOrder {
  Cell start, target;
  std::vector<int32_t> footprint;  // ids of the cells that are open for this route: the target's building
  bool stopsAtFootprint = true;
  LengthLimit limit;
};

struct PlannedRoute {
  Route points;  // smoothed, with its first cell; empty when all of it lay in the footprint or was cut
  // Both only when the length limit applied.
  std::optional<Cell> firstKept, lastCut;
};

// One city grid: its cells with their ids and positions, its path finder and its wander search. It knows no figure and
// no message.
class RoutePlanner {
 public:
  using Searcher = std::function<CellRoute(Cell start, Cell target)>;

  // Throws ArgumentError for a grid that doesn't hold together. The older generation needs every cell listed.
  RoutePlanner(BasicNpcGridInfo description, Generation generation);
  RoutePlanner(const RoutePlanner&) = delete;

  FlagGrid& Grid() const { return m_grid; }
  const SceneGrid* FindCell(int32_t id) const;
  RoutePoint PointOf(Cell cell) const;  // a cell that isn't listed lies at the origin
  Route PointsOf(const CellRoute& cells) const;
  PathBlockNode NodeOf(Cell cell) const;

  // Empty when there is no route.
  CellRoute Search(const SearchRequest& request, bool usesLineCheck);

  // Opens the footprint, searches, trims, limits and smooths, and closes it again. Nothing when there is no route.
  std::optional<PlannedRoute> Plan(const RouteOrder& order, const Searcher& search);

  std::optional<CellRoute> Wander(const WanderRequest& request) { return m_wander.Run(request); }

  // The first listed cell when no draw hits a free one.
  const SceneGrid& FindWalkablePoint(Engine::Random& random) const;

 private:
  using Finder = std::variant<MavoGame::CBHAStar, SpatialAStar_old>;

  static Finder MakeFinder(int32_t size, Generation generation);
  void ListCell(int32_t listIndex);

  Generation m_generation;
  std::vector<SceneGrid> m_cells;
  Finder m_finder;
  FlagGrid& m_grid;  // the finder's
  WanderSearch m_wander;
  std::unordered_map<int32_t, int32_t> m_listIndexById;
  std::vector<int32_t> m_listIndexByCell;  // -1 for one that isn't listed
};

inline Cell CellOf(const SceneGrid& record) {
  return {record.x, record.y};
}

}  // namespace City
