// The walker manager's routes to a cell: runs of workers and citizens, and what scripts ask about them beforehand.

#include <limits>

#include "city/BusMessage.h"
#include "city/walkers/WalkerManager.h"
#include "engine/device/Log.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

using Engine::Node;
using Engine::Vector3;

namespace City {

namespace {

constexpr std::string_view kNoRouteForWorker = "工人寻路失败!!";

// A missing member gives nothing, which leaves the walker's own state in force.
std::optional<WalkState> ReadWalkState(const MessageJson& json, std::string_view name) {
  return json.Has(name) ? std::optional(static_cast<WalkState>(json.Int(name))) : std::nullopt;
}

LengthLimit ReadLengthLimit(const MessageJson& json) {
  const int32_t threshold = json.OptionalInt("path_length_limited").value_or(0);
  // The number of cells to keep is read only when there is a limit, so a message without one may
  // omit it.
  return {threshold, threshold >= 1 ? json.Int("path_length_max") : 0};
}

Cell ReadCurrentCell(const MessageJson& json) {
  return {json.Int("current_grid_x"), json.Int("current_grid_y")};
}

Route ReadGivenRoute(const MessageJson& json, Generation generation) {
  Route route;
  for (const JSONObject& item : json.Items("path")) {
    if (!item.IsTable()) throw BadMessage("\"path\" holds something that is not an object");
    const MessageJson point(item), position = point.Object("Pos");
    // Only the older generation reads a height, so "y" may be missing for the current one.
    const float height = generation == Generation::Older ? position.Float("y") : 0;
    route.push_back({{point.Int("x"), point.Int("y")}, {position.Float("x"), height, position.Float("z")}});
  }
  return route;
}

// The first point is where the figure stands.
Route WithoutStart(Route route) {
  // A route of a single point keeps it, so that this never empties a route.
  if (route.size() > 1) route.erase(route.begin());
  return route;
}

}  // namespace

// What a run tells the walker, whoever makes its route.
struct WalkerManager::RunOrder {
  int32_t targetId;
  float speed;
  bool ignoresDiagonals;
  std::optional<WalkState> runState, endState;
  std::optional<Vector3> endFacePoint;
  Walker::ArrivalCallback onArrival;

  // Only what the message named is overwritten; the walker keeps its earlier end state and facing
  // point otherwise. Call it before Send, so that the walker knows them when it sets off.
  void SetArrival(Walker& walker) const {
    if (endState) walker.m_run_end_state = *endState;
    if (endFacePoint) walker.m_move_end_face_pos = endFacePoint;
  }

  void Send(Walker& walker, Vector3 target, Route route) const {
    walker.WorkerToTarget(target, std::move(route), speed, onArrival, false, ignoresDiagonals, runState);
    // AddWorker may have hidden the line, so each run shows it again before it is set.
    walker.SetPathActive(true);
    walker.SetPath();
  }
};

WalkerManager::RunOrder WalkerManager::ReadRunOrder(const BusMessage& message, const MessageJson& json) const {
  return {json.Int("grid"),
          json.Float("speed"),
          json.IsOne("ignore_diagonal"),
          ReadWalkState(json, "run_state"),
          ReadWalkState(json, "end_state"),
          FacePointOf(json),
          message.Find<Walker::ArrivalCallback>("callback")};
}

RouteOrder WalkerManager::ReadRunRoute(const MessageJson& json) const {
  RouteOrder order;
  // Rules that insist on unused members read the list even if it is missing, so that its absence
  // is treated like that of other required members.
  if (m_rules.needsUnusedMembers || json.Has("grid_list")) order.footprint = json.Ints("grid_list");
  order.limit = ReadLengthLimit(json);
  return order;
}

bool WalkerManager::QueryIgnoresDiagonals(const MessageJson& json) const {
  return !m_rules.alwaysDiagonal && json.IsOne("ignore_diagonal");
}

std::optional<PlannedRoute> WalkerManager::Plan(const RouteOrder& order, bool ignoresDiagonals) {
  // The planner calls this function while the footprint is open and doesn't keep it, so capturing
  // by reference is enough.
  return m_planner->Plan(order, [&](Cell start, Cell target) { return FindRoute(start, target, ignoresDiagonals); });
}

// Where the figure jumps when its route was shortened. With 15 cells of which 4 are kept, LastCut
// gives cell 10 and the other modes give cell 11. If the limit applied but nothing was cut,
// LastCut and FirstKeptIfCut give no jump, while firstKept alone still gives the first cell.
std::optional<Cell> WalkerManager::JumpOf(const PlannedRoute& planned) const {
  if (m_rules.jump == ShortcutJump::LastCut) return planned.lastCut;
  if (m_rules.jump == ShortcutJump::FirstKeptIfCut && !planned.lastCut) return std::nullopt;
  return planned.firstKept;
}

void WalkerManager::StartRun(Walker& walker, const RunOrder& run, RouteOrder order) {
  const SceneGrid* target = FindTarget(run.targetId);
  // An unknown target ends the order before the walker is changed, and the arrival callback isn't
  // called.
  if (!target) return;
  run.SetArrival(walker);

  order.start = walker.m_current_grid;
  order.target = CellOf(*target);
  std::optional<PlannedRoute> planned = Plan(order, run.ignoresDiagonals);
  // Only a search without a result comes here, and the callback hears of it as (-1, -1). A route
  // that was trimmed to nothing counts as found and is sent on empty.
  if (!planned) {
    Engine::Log::Error(kNoRouteForWorker);
    return run.onArrival(-1, -1);
  }
  // The part that was cut isn't walked; the jump takes the figure past it before the rest is sent.
  if (const std::optional<Cell> jump = JumpOf(*planned)) walker.TeleportToPos(m_planner->PointOf(*jump).position);
  // The walker gets the target's own position although the route stops short of the building's
  // box.
  run.Send(walker, target->position, WithoutStart(std::move(planned->points)));
}

void WalkerManager::WorkerRunToGrid(const BusMessage& message) {
  Node* figure = FigureToSend(message);
  if (!figure) return;
  const MessageJson json = message.Json();
  const RunOrder run = ReadRunOrder(message, json);
  const RouteOrder order = ReadRunRoute(json);
  // The walker is taken last, after the message has been read, so a bad message adds none.
  StartRun(TakeWalker(*figure), run, order);
}

void WalkerManager::CitizenTeloportRun(const BusMessage& message) {
  Node* figure = FigureToSend(message);
  if (!figure) return;
  const MessageJson json = message.Json();
  // Every member is read before the walker is touched, the start cell's id included.
  const int32_t startId = json.Int("tele_grid");
  const RunOrder run = ReadRunOrder(message, json);
  const RouteOrder order = ReadRunRoute(json);

  Walker& walker = TakeWalker(*figure);
  walker.CitizenStart();
  const SceneGrid* start = FindTarget(startId);
  if (!start) return;
  if (run.endFacePoint) walker.FaceTo(*run.endFacePoint);
  // The teleport has to come before StartRun, which plans from the walker's m_current_grid and
  // knows nothing of "tele_grid".
  walker.TeleportToPos(start->position);
  StartRun(walker, run, order);
}

void WalkerManager::WorkerRunToGridByPath(const Engine::Table& parameters) {
  // This call takes a raw table, so it checks for the grid and reports errors itself. A return
  // inside the function only ends the order.
  HandleOrReport("WorkerRunToGridByPath", [&] {
    RequireGrid();
    const BusMessage message(parameters);
    Walker* walker = WalkerOf(message);
    if (!walker) return;
    const MessageJson json = message.Json();
    const RunOrder run = ReadRunOrder(message, json);
    const std::optional<bool> rests = m_rules.readsRest ? json.OptionalBool("rest") : std::nullopt;
    // The script's points are taken as they are: no search, footprint or length limit applies to
    // them.
    Route route = ReadGivenRoute(json, m_rules.generation);

    const SceneGrid* target = FindTarget(run.targetId);
    if (!target) return;
    run.SetArrival(*walker);
    // The flag is the reverse of "rest", and a message without that member leaves it alone.
    if (rests) walker->needStop = !*rests;
    // The first point is where the walk begins, so the figure is put there and the point is then
    // dropped. A route of one point is walked to instead, without a teleport.
    if (route.size() > 1) walker->TeleportToPos(route.front().position);
    run.Send(*walker, target->position, WithoutStart(std::move(route)));
  });
}

void WalkerManager::GetRunPaths(const BusMessage& message) {
  const MessageJson json = message.Json();
  RouteOrder order;
  // No walker is involved here; the start comes from the message, and nothing is moved.
  order.start = ReadCurrentCell(json);
  order.footprint = json.Ints("grid_list");
  const bool ignoresDiagonals = QueryIgnoresDiagonals(json);
  const auto answer = message.Find<Engine::Callback<void(std::string, std::string)>>("callback");
  const SceneGrid* target = FindTarget(json.Int("grid"));
  // For an unknown target the callback isn't called at all; a failed search below answers with two
  // empty strings.
  if (!target) return;

  order.target = CellOf(*target);
  std::optional<PlannedRoute> planned = Plan(order, ignoresDiagonals);
  if (!planned) {
    Engine::Log::Error("英雄小队寻路失败!!");
    return answer("", "");
  }
  // Two lists of equal length, matched by index: the cells (3,4) and (5,4) give [3,5] and [4,4].
  std::vector<int32_t> xs, ys;
  for (const RoutePoint& point : WithoutStart(std::move(planned->points))) {
    xs.push_back(point.cell.x);
    ys.push_back(point.cell.y);
  }
  answer(Engine::ToJson(xs), Engine::ToJson(ys));
}

std::optional<Route> WalkerManager::PreviewRun(const Engine::Table& parameters) {
  std::optional<Route> route;
  HandleOrReport("GetWorkerRunToGridPath", [&] {
    RequireGrid();
    const BusMessage message(parameters);
    const Walker* walker = WalkerOf(message);
    // A message that names a figure without a walker gets no preview, even if it also gives a
    // current cell. That cell is used only when no figure is named.
    if (!walker && message.Has("trans")) return;
    const MessageJson json = message.Json();
    if (!walker && !(json.Has("current_grid_x") && json.Has("current_grid_y"))) return;

    RouteOrder order;
    order.start = walker ? walker->m_current_grid : ReadCurrentCell(json);
    order.footprint = json.Ints("grid_list");
    order.limit = ReadLengthLimit(json);
    const bool ignoresDiagonals = QueryIgnoresDiagonals(json);
    // Read for its check alone; a preview has no use for the speed.
    if (m_rules.needsUnusedMembers) json.Float("speed");
    const SceneGrid* target = FindTarget(json.Int("grid"));
    if (!target) return;

    order.target = CellOf(*target);
    if (std::optional<PlannedRoute> planned = Plan(order, ignoresDiagonals)) {
      // The first cell stays in, unlike in the route that StartRun sends to the walker.
      route = std::move(planned->points);
      return;
    }
    Engine::Log::Error(kNoRouteForWorker);
    // When the search fails, the current generation answers with an empty route and the older one
    // with none. An unknown target gives none in both.
    if (m_rules.generation == Generation::Current) route.emplace();
  });
  return route;
}

float WalkerManager::GetPathLength(const Engine::Table& parameters) {
  // Stays the answer whenever no length can be found, be it for want of a grid, walker, target or
  // route, so such a target compares as the farthest.
  float length = std::numeric_limits<float>::max();
  HandleOrReport("GetPathLength", [&] {
    RequireGrid();
    const BusMessage message(parameters);
    const Walker* walker = WalkerOf(message);
    if (!walker) return;
    const MessageJson json = message.Json();
    RouteOrder order;
    order.start = walker->m_current_grid;
    order.footprint = json.Ints("grid_list");
    // The way through the building up to the target cell counts as well, so nothing is trimmed.
    order.stopsAtFootprint = false;
    const bool ignoresDiagonals = QueryIgnoresDiagonals(json);
    const SceneGrid* target = FindTarget(json.Int("grid"));
    if (!target) return;

    order.target = CellOf(*target);
    if (const std::optional<PlannedRoute> planned = Plan(order, ignoresDiagonals)) {
      // Measured from where the figure stands, not from its cell: at x = 0 with points at x = 1
      // and x = 4, the length is 1 + 3 = 4.
      length = LengthOfRoute(walker->GetNode().LocalPosition(), planned->points);
    }
  });
  return length;
}

}  // namespace City
