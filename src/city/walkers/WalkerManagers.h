#pragma once

#include "city/walkers/WalkerManager.h"
#include "engine/values/Dictionary.h"

// The four managers that scripts can add. They differ in their ManagerRules and in the form of the routes that they
// hand out, which are always copies.

namespace City {

// Routes as vectors: a cell, or cell x, cell y, position x, position z.
class CurrentWalkerManager : public WalkerManager {
 public:
  // The route between two cells, with a vector for each cell; empty without a way. Toward a cell that isn't free it is
  // one cell at most. In CityPathFindMgr the last argument has no effect.
  std::vector<Engine::Vector2> GenerateWalkPath(Engine::Vector2 start, Engine::Vector2 end, bool ignoresDiagonals);
  // A random stroll from a cell, at least that cell itself; nil when it meets one that the grid lacks. The last
  // argument has no effect.
  std::optional<CellRoute> GetRandomActivePath(int32_t x, int32_t y, bool ignoresDiagonals);
  // The way that an action_worker_run with these parameters would take: empty when no way leads there or the figure
  // stands on the cells of `grid_list` already, and nil when the parameters name no start or no target cell. They need
  // a `grid_list`, and may have `current_grid_x` and `current_grid_y` in place of a figure.
  std::optional<std::vector<Engine::Vector4>> GetWorkerRunToGridPath(const Engine::Table& parameters);

  static void Describe(Engine::TypeInfo<CurrentWalkerManager>& type);

 protected:
  using WalkerManager::WalkerManager;
};

// Routes as nodes, or nil.
class OlderWalkerManager : public WalkerManager {
 public:
  using Nodes = std::optional<std::vector<PathBlockNode>>;

  // The route between two cells, or nil.
  std::optional<std::vector<PathNode>> GenerateWalkPath(Engine::Vector2 start, Engine::Vector2 end,
                                                        bool ignoresDiagonals);
  // A random stroll from a cell, at least that cell itself; nil when it meets one that the grid lacks. The last
  // argument has no effect.
  Nodes GetRandomActivePath(int32_t x, int32_t y, bool ignoresDiagonals);
  // The way that an action_worker_run with these parameters would take: empty when the figure stands on the cells of
  // `grid_list` already, and nil when there is none. They need a `grid_list`, and may have `current_grid_x` and
  // `current_grid_y` in place of a figure.
  Nodes GetWorkerRunToGridPath(const Engine::Table& parameters);
  // A random stroll inside of an area of cells, or nil.
  Nodes FindPath_Fast2(int32_t x, int32_t y, Engine::IntRectangle area, int32_t leastBudget);
  static std::string GetNpcAssetName(int32_t typeId);

  static void Describe(Engine::TypeInfo<OlderWalkerManager>& type);

 protected:
  using WalkerManager::WalkerManager;

  std::vector<PathNode> SearchNodesOf(const CellRoute& cells) const;

 private:
  Nodes NodesOf(const std::optional<CellRoute>& cells) const;
};

}  // namespace City

// The manager of the main city. Its grid comes as arrays, from MVUtil.InitGridBasicInfoNew.
class NpcMgr final : public City::CurrentWalkerManager {
 public:
  NpcMgr();
  static void Describe(Engine::TypeInfo<NpcMgr>& type);

 private:
  City::CellRoute FindRoute(City::Cell start, City::Cell target, bool ignoresDiagonals) override;
};

// Its grid comes as JSON and has no blocks, and it lacks the orders to send or stop a citizen, to keep somebody idle,
// to put him to a position and to let a worker stroll.
class CityPathFindMgr final : public City::CurrentWalkerManager {
 public:
  CityPathFindMgr();
  static void Describe(Engine::TypeInfo<CityPathFindMgr>& type);
};

// From where to where a route leads, by which found routes are kept.
struct PathFindKey {
  Engine::Vector2 startPos, endPos;
  bool ignore_diagonal = false;

  bool operator==(const PathFindKey& other) const;  // exactly, unlike vectors

  static void Describe(Engine::TypeInfo<PathFindKey>& type);
};

template <>
struct std::hash<PathFindKey> {
  size_t operator()(const PathFindKey& key) const;
};

// NpcMgr with the older search. That is slower, so it keeps the routes of one frame for figures that go the same way.
class NpcMgr_old final : public City::OlderWalkerManager {
 public:
  NpcMgr_old();

  // Another frame number empties the cache. The first route of a key stays.
  std::optional<std::vector<PathNode>> GetRecordPath(const PathFindKey& key, int32_t frameCount);
  // Keeps a route for other figures that go the same way in this frame.
  void RecordFramePath(const PathFindKey& key, std::vector<PathNode> path, int32_t frameCount);

  static void Describe(Engine::TypeInfo<NpcMgr_old>& type);

 private:
  City::CellRoute FindRoute(City::Cell start, City::Cell target, bool ignoresDiagonals) override;
  void OnGridChanged() override { recordPathDic.Clear(); }
  void EnterFrame(int32_t frameCount);

  int32_t curRecordFrameCount = 0;
  Engine::Dictionary<PathFindKey, std::vector<PathNode>> recordPathDic;
};

// CityPathFindMgr with the older search, with the heights of its cells, and with the order to let a worker stroll.
class CityPathFindMgr_old final : public City::OlderWalkerManager {
 public:
  CityPathFindMgr_old();
  static void Describe(Engine::TypeInfo<CityPathFindMgr_old>& type);
};
