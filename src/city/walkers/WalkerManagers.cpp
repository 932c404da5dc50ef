/*
 * Sets the rules of the four walker managers and turns routes of cells into the forms that scripts
 * get: vectors from the current generation, nodes from the older one. The cells come from the base
 * class, through RouteBetween, PreviewRun and the random strolls. Two managers also override
 * FindRoute: NpcMgr measures the time of the search, and NpcMgr_old looks first among the routes
 * that it has kept since the frame number last changed.
 */
#include "city/walkers/WalkerManagers.h"

#include <algorithm>
#include <ranges>
#include <span>
#include <utility>

#include "core/clocks/FunctionTimes.h"
#include "engine/device/Clock.h"
#include "engine/values/Numbers.h"

using City::Cell;
using City::CellRoute;
using City::Generation;
using City::ShortcutJump;
using Engine::Vector2;

NpcMgr::NpcMgr() : CurrentWalkerManager({.plugin = "MainCityNpc"}) {}

// Rules that aren't named here keep their defaults, as all but the plugin do in NpcMgr.
CityPathFindMgr::CityPathFindMgr()
    : CurrentWalkerManager({.plugin = "CityPathFindMgr",
                            .takesJsonGrid = true,
                            .alwaysDiagonal = true,
                            .addsWalkers = false,
                            .hidesNewPathLine = false,
                            .registersOnce = false}) {}

NpcMgr_old::NpcMgr_old()
    : OlderWalkerManager(
          {.plugin = "MainCityNpc", .generation = Generation::Older, .jump = ShortcutJump::FirstKeptIfCut}) {}

CityPathFindMgr_old::CityPathFindMgr_old()
    : OlderWalkerManager({.plugin = "CityPathFindMgr",
                          .generation = Generation::Older,
                          .takesJsonGrid = true,
                          .wandersWidely = false,
                          .addsWalkers = false,
                          .hidesNewPathLine = false,
                          .registersOnce = false,
                          .jump = ShortcutJump::LastCut,
                          .needsUnusedMembers = true,
                          .readsRest = false}) {}

namespace City {

std::vector<Vector2> CurrentWalkerManager::GenerateWalkPath(Vector2 start, Vector2 end, bool ignoresDiagonals) {
  const CellRoute cells = RouteBetween(start, end, ignoresDiagonals);
  return std::vector<Vector2>(cells.begin(), cells.end());
}

std::optional<CellRoute> CurrentWalkerManager::GetRandomActivePath(int32_t x, int32_t y, bool /*ignoresDiagonals*/) {
  return FindPath_Fast({x, y});
}

std::optional<std::vector<Engine::Vector4>> CurrentWalkerManager::GetWorkerRunToGridPath(
    const Engine::Table& parameters) {
  const std::optional<Route> route = PreviewRun(parameters);
  // Only a missing route becomes nil; an empty one passes through the loop as an empty list.
  if (!route) return std::nullopt;
  std::vector<Engine::Vector4> points;
  // The height is dropped: cell (3, 4) at position (1.5, 0.2, 2) becomes (3, 4, 1.5, 2).
  for (const auto& [cell, position] : *route) {
    points.push_back({static_cast<float>(cell.x), static_cast<float>(cell.y), position.x, position.z});
  }
  return points;
}

std::optional<std::vector<PathNode>> OlderWalkerManager::GenerateWalkPath(Vector2 start, Vector2 end,
                                                                          bool ignoresDiagonals) {
  const CellRoute cells = RouteBetween(start, end, ignoresDiagonals);
  // An empty route turns into nil here, whereas CurrentWalkerManager hands it out as an empty
  // vector.
  return cells.empty() ? std::nullopt : std::optional(SearchNodesOf(cells));
}

OlderWalkerManager::Nodes OlderWalkerManager::GetRandomActivePath(int32_t x, int32_t y, bool /*ignoresDiagonals*/) {
  return NodesOf(FindPath_Fast({x, y}));
}

OlderWalkerManager::Nodes OlderWalkerManager::FindPath_Fast2(int32_t x, int32_t y, Engine::IntRectangle area,
                                                             int32_t leastBudget) {
  // The method of the same name in this class hides the one of the base, so the call has to name
  // the base.
  return NodesOf(WalkerManager::FindPath_Fast2({x, y}, area, leastBudget));
}

OlderWalkerManager::Nodes OlderWalkerManager::GetWorkerRunToGridPath(const Engine::Table& parameters) {
  const std::optional<Route> route = PreviewRun(parameters);
  if (!route) return std::nullopt;
  CellRoute cells;
  for (const RoutePoint& point : *route) cells.push_back(point.cell);
  return NodesOf(cells);
}

std::string OlderWalkerManager::GetNpcAssetName(int32_t typeId) {
  return "soldier-" + Engine::ToText(typeId);
}

std::vector<PathNode> OlderWalkerManager::SearchNodesOf(const CellRoute& cells) const {
  std::vector<PathNode> nodes;
  // The planner is needed only once there is a cell; an empty route never touches it.
  for (const Cell cell : cells) nodes.push_back({cell.x, cell.y, Planner()->NodeOf(cell)});
  return nodes;
}

OlderWalkerManager::Nodes OlderWalkerManager::NodesOf(const std::optional<CellRoute>& cells) const {
  // Nil stays nil, and an empty route becomes an empty list.
  if (!cells) return std::nullopt;
  std::vector<PathBlockNode> nodes;
  for (const Cell cell : *cells) nodes.push_back(Planner()->NodeOf(cell));
  return nodes;
}

}  // namespace City

CellRoute NpcMgr::FindRoute(Cell start, Cell target, bool ignoresDiagonals) {
  StatisticFuncTime("GenerateWalkPath", true);
  // The route waits in a local so that the closing call of the measurement comes after the search
  // and before the return.
  CellRoute route = WalkerManager::FindRoute(start, target, ignoresDiagonals);
  StatisticFuncTime("GenerateWalkPath", false);
  return route;
}

bool PathFindKey::operator==(const PathFindKey& other) const {
  return startPos.x == other.startPos.x && startPos.y == other.startPos.y && endPos.x == other.endPos.x &&
         endPos.y == other.endPos.y && ignore_diagonal == other.ignore_diagonal;
}

size_t std::hash<PathFindKey>::operator()(const PathFindKey& key) const {
  // Equal keys must give equal hashes, so this takes in the same five members as operator==. The
  // multiplication makes their order count, which tells the way there from the way back.
  size_t hash = key.ignore_diagonal;
  for (const float part : {key.startPos.x, key.startPos.y, key.endPos.x, key.endPos.y}) {
    hash = hash * 31 + std::hash<float>()(part);
  }
  return hash;
}

CellRoute NpcMgr_old::FindRoute(Cell start, Cell target, bool ignoresDiagonals) {
  const PathFindKey key{Vector2(start), Vector2(target), ignoresDiagonals};
  // Read once, so that the lookup and the record below work on the same frame.
  const int32_t frame = Engine::Clock::FrameNumber();
  CellRoute route;
  if (const auto cached = GetRecordPath(key, frame)) {
    for (const PathNode& node : *cached) route.push_back({node.X, node.Y});
  }
  // It may lead through a building that was open only for the figure before.
  const std::span<const Cell> way = std::span(route).subspan(0, route.empty() ? 0 : route.size() - 1);
  // The first and the last cell aren't tested: of A, B, C, D only B and C must be free. A route of
  // one or two cells therefore passes.
  const bool isOpen =
      std::ranges::all_of(way | std::views::drop(1), [&](Cell cell) { return Planner()->Grid().IsFree(cell); });
  if (route.empty() || !isOpen) {
    route = WalkerManager::FindRoute(start, target, ignoresDiagonals);
    // If a kept route was blocked, its key is still there and this new route is not recorded; the
    // next figure tests the old one again.
    RecordFramePath(key, SearchNodesOf(route), frame);
  }
  return route;
}

std::optional<std::vector<PathNode>> NpcMgr_old::GetRecordPath(const PathFindKey& key, int32_t frameCount) {
  EnterFrame(frameCount);
  const std::vector<PathNode>* path = recordPathDic.Find(key);
  // A recorded route without cells counts as not found, so FindRoute searches again for that key.
  return path && !path->empty() ? std::optional(*path) : std::nullopt;
}

void NpcMgr_old::RecordFramePath(const PathFindKey& key, std::vector<PathNode> path, int32_t frameCount) {
  EnterFrame(frameCount);
  if (!recordPathDic.Contains(key)) recordPathDic.Add(key, std::move(path));
}

void NpcMgr_old::EnterFrame(int32_t frameCount) {
  // Stores the new number and compares the one before: after 7, a call with 8 clears the
  // dictionary and a second call with 8 keeps it. A lower number clears it too.
  if (std::exchange(curRecordFrameCount, frameCount) != frameCount) recordPathDic.Clear();
}
