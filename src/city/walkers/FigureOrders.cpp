// The walker manager's orders that need no route to a cell: spawning, wandering, resting, stopping, teleporting.

#include <algorithm>
#include <utility>

#include "city/BusMessage.h"
#include "city/walkers/WalkerManager.h"
#include "engine/device/Log.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "worldmap/march/RTSBattlePath.h"

using Engine::Node;
using Engine::Random;
using Engine::Vector3;

namespace City {

namespace {

// Below leaves out its upper bound, so each search gets 0 to 99 on top of its least budget.
constexpr int32_t kWanderBudgetSpread = 100;
constexpr int kWanderTriesPerStart = 6;
// With six tries for each start, FindStroll makes at most 20 * 6 = 120 searches before it gives
// up.
constexpr int kMostStrollStarts = 20;

// How a figure strolls when it has nothing to do.
struct Pace {
  explicit Pace(const MessageJson& json)
      : speed(json.Float("speed")),
        ignoresDiagonals(json.IsOne("ignore_diagonal")),
        idleTime(json.Float("standby_interval")) {}

  float speed;
  bool ignoresDiagonals;
  float idleTime;
};

// A missing figure and a null one end the order alike. Callers do this before they change
// anything, so the exception leaves no half-done order behind.
Node& RequireFigure(const BusMessage& message) {
  Node* figure = message.Find<Node*>("trans");
  if (!figure) throw BadMessage("\"trans\" is missing");
  return *figure;
}

}  // namespace

// The generation in the rules decides which component class is looked up, here and in TakeWalker;
// the two must agree, or TakeWalker would add a walker that FindWalker can't find. A null figure
// has no walker, so callers may pass on what a message lookup gave them.
Walker* WalkerManager::FindWalker(const Node* figure) const {
  if (!figure) return nullptr;
  if (m_rules.generation == Generation::Older) return figure->Get<NpcCtl_old>();
  return figure->Get<NpcCtl>();
}

Walker* WalkerManager::WalkerOf(const BusMessage& message) const {
  return FindWalker(message.Find<Node*>("trans"));
}

// Adds a component when the figure has no walker yet. Call it after the message has been read in
// full, so that a bad message doesn't leave a new walker on the figure.
Walker& WalkerManager::TakeWalker(Node& figure) const {
  if (Walker* walker = FindWalker(&figure)) return *walker;
  if (m_rules.generation == Generation::Older) return *figure.Add<NpcCtl_old>();
  return *figure.Add<NpcCtl>();
}

// The figure of a run or a teleport; null when the order is to do nothing.
Node* WalkerManager::FigureToSend(const BusMessage& message) const {
  // Where the rules add walkers, a figure without one passes and TakeWalker equips it later.
  // Otherwise only a figure that already has a walker passes. A missing figure gives null in both
  // cases and raises no error, unlike in RequireFigure.
  Node* figure = message.Find<Node*>("trans");
  return m_rules.addsWalkers || FindWalker(figure) ? figure : nullptr;
}

// An unknown origin ends the order with an exception, whereas FindTarget only logs an unknown
// target. The reference points into the planner's own list of cells.
const SceneGrid& WalkerManager::OriginOf(const MessageJson& json) const {
  const int32_t id = json.Int("ori_id");
  const SceneGrid* cell = m_planner->FindCell(id);
  if (!cell) throw BadMessage("\"ori_id\" " + Engine::ToText(id) + " names no cell");
  return *cell;
}

const SceneGrid* WalkerManager::FindTarget(int32_t id) const {
  const SceneGrid* cell = m_planner->FindCell(id);
  if (!cell) Engine::Log::Error("不合法的格子" + Engine::ToText(id));
  return cell;
}

// Facing a point is optional: a missing id and an id that names no cell both give nothing, without
// a log entry, and the order goes on.
std::optional<Vector3> WalkerManager::FacePointOf(const MessageJson& json) const {
  const std::optional<int32_t> id = json.OptionalInt("move_end_face_grid");
  const SceneGrid* cell = id ? m_planner->FindCell(*id) : nullptr;
  return cell ? std::optional(cell->position) : std::nullopt;
}

std::optional<CellRoute> WalkerManager::FindPath_Fast(Cell start, int32_t leastBudget) {
  if (!m_planner) return std::nullopt;
  return Wander(WanderAnywhere(start, leastBudget));
}

// Uses m_planner unchecked, so a grid must be there before this is called; FindPath_Fast tests for
// it first.
WanderRequest WalkerManager::WanderAnywhere(Cell start, int32_t leastBudget) const {
  const Engine::IntRectangle wholeGrid{0, 0, m_planner->Grid().Width(), m_planner->Grid().Height()};
  return {start, leastBudget, wholeGrid, m_rules.wandersWidely, m_rules.wandersWidely};
}

std::optional<CellRoute> WalkerManager::FindPath_Fast2(Cell start, Engine::IntRectangle area, int32_t leastBudget) {
  if (!m_planner) return std::nullopt;
  return Wander({start, leastBudget, area, true, m_rules.wandersWidely});
}

// The request's budget is the least one; the search gets a random one above it.
std::optional<CellRoute> WalkerManager::TryWander(WanderRequest request) {
  // Capping before adding keeps the sum in range: a least budget of INT32_MAX becomes INT32_MAX -
  // 100, and at most 99 comes on top. The request is a copy, so repeated tries don't pile up their
  // random parts.
  request.budget = std::min(request.budget, INT32_MAX - kWanderBudgetSpread);
  request.budget += Random::Shared().Below(0, kWanderBudgetSpread);
  return m_planner->Wander(request);
}

// Reports a failure after a single search. FindStroll calls TryWander instead, so that its many
// tries end in one report at most.
std::optional<CellRoute> WalkerManager::Wander(const WanderRequest& request) {
  std::optional<CellRoute> route = TryWander(request);
  if (!route) ReportNoWay(request.start);
  return route;
}

void WalkerManager::ReportNoWay(Cell start) {
  Engine::Log::Error("NPCLoafException: Out Of Bound. " + Engine::ToText(start.x) + " " + Engine::ToText(start.y));
}

// From that start, or from random free cells when there is none, it isn't free or leads nowhere.
std::optional<WalkerManager::Stroll> WalkerManager::FindStroll(std::optional<RoutePoint> start) {
  // Settled once, before the loop: a start that is missing or not free is passed over, and even
  // the first round then draws a cell.
  const bool isUsable = start && m_planner->Grid().IsFree(start->cell);
  RoutePoint from = start.value_or(RoutePoint());
  for (int starts = 0; starts < kMostStrollStarts; ++starts) {
    // The given start serves the first round only. If its six tries fail, each of the 19 rounds
    // left draws a new cell, so the stroll may begin far from where the caller asked.
    if (starts > 0 || !isUsable) {
      const SceneGrid& drawn = m_planner->FindWalkablePoint(Random::Shared());
      from = {CellOf(drawn), drawn.position};
    }
    for (int tries = 0; tries < kWanderTriesPerStart; ++tries) {
      // Each try draws its own budget, so a repeat from the same cell needn't be the same search
      // again.
      const auto cells = TryWander(WanderAnywhere(from.cell, kWanderBudget));
      if (cells) return Stroll{from.position, m_planner->PointsOf(*cells)};
    }
  }
  ReportNoWay(from.cell);
  return std::nullopt;
}

// Trained soldiers don't walk anywhere; a broken message is reported all the same.
void WalkerManager::CreateNpcMoveToTarget(const BusMessage& message) {
  const MessageJson json = message.Json();
  // The values are dropped; they are read only for the checks that reading them makes.
  json.Int("ori_id");
  json.Int("target_id");
  json.Float("speed");
  RequireFigure(message);
}

void WalkerManager::CreateRandomNpcMoveToTarget(const BusMessage& message) {
  const MessageJson json = message.Json();
  const Pace pace(json);
  const SceneGrid& origin = OriginOf(json);
  Node& figure = RequireFigure(message);

  // The origin is only a wish: the stroll brings its own start, which differs when the origin
  // isn't free or leads nowhere.
  std::optional<Stroll> stroll = FindStroll(RoutePoint{CellOf(origin), origin.position});
  Walker& walker = TakeWalker(figure);
  // The figure must stand where the route begins before the walker sets off. Without a stroll it
  // stays where it is.
  if (stroll) figure.SetLocalPosition(stroll->start);
  // A walker without a stroll still receives its pace, along with an empty route, and is then told
  // to wait for a real one.
  walker.WalkToTarget(stroll ? std::move(stroll->route) : Route(), pace.speed, !json.Has("target_id"),
                      pace.ignoresDiagonals, pace.idleTime);
  if (!stroll) walker.WaitForRoute();
}

void WalkerManager::RemoveNpcCtl(const BusMessage& message) {
  // At once, so that an order in the same frame doesn't go to a walker that is about to end.
  if (Walker* walker = WalkerOf(message)) Engine::DestroyNow(walker);
}

void WalkerManager::OnNpcRestartInfo(const BusMessage& message) {
  Walker* walker = WalkerOf(message);
  if (!walker) return;
  std::optional start = RoutePoint{{message.Get<int32_t>("x"), message.Get<int32_t>("y")}, message.Get<Vector3>("Pos")};
  // The exchange clears the flag, so one request for another start counts for one restart. Without
  // a start, FindStroll draws a random free cell.
  if (std::exchange(walker->needChangeStartPoint, false)) start.reset();

  std::optional<Stroll> stroll = FindStroll(start);
  if (!stroll) return walker->WaitForRoute();
  // This is the message's own "Pos" if its start was used, or else the position of the drawn cell.
  walker->GetNode().SetLocalPosition(stroll->start);
  walker->Restart(std::move(stroll->route));
}

void WalkerManager::AddWorker(const BusMessage& message) {
  const MessageJson json = message.Json();
  const Pace pace(json);
  const SceneGrid origin = OriginOf(json);
  // Without a "state" the worker begins idle. The number is cast as it comes, with no check
  // against the enumerators.
  const auto state = static_cast<WalkState>(json.OptionalInt("state").value_or(static_cast<int32_t>(WalkState::Idle)));
  // Kept optional so that a message without this member leaves the walker's present setting alone.
  const std::optional<bool> doesNotLoaf = json.OptionalBool("not_loaf");
  const Node* lineNode = message.Find<Node*>("path_trans");
  const auto onIdle = message.Find<Engine::Callback<void()>>("idle_callback");
  // The last step that can refuse the message here; the figure is changed only from the next line
  // on.
  Node& figure = RequireFigure(message);

  figure.SetLocalPosition(origin.position);
  Walker& walker = TakeWalker(figure);
  if (lineNode) {
    walker.SetPathComponent(lineNode->Get<RTSBattlePath>());
    // The line stays hidden until a run order is sent, which switches it on.
    if (m_rules.hidesNewPathLine) walker.SetPathActive(false);
  }
  // Later strolls and runs are planned from this cell, so it has to match the position given to
  // the figure above.
  walker.m_current_grid = CellOf(origin);
  if (doesNotLoaf) walker.m_not_loaf = *doesNotLoaf;
  walker.WorkerInit(pace.speed, true, pace.ignoresDiagonals, pace.idleTime, state, onIdle);
}

void WalkerManager::OnWorkerLoafAbout(const BusMessage& message) {
  Walker* walker = WalkerOf(message);
  if (!walker || walker->m_not_loaf) return;
  // A failed search has been logged by then, so the walker just goes on with what it was doing.
  std::optional<CellRoute> cells = FindPath_Fast(walker->m_current_grid);
  if (!cells) return;

  // A route that escapes begins inside walls; the worker doesn't walk that part.
  if (m_rules.wandersWidely) {
    const auto isFree = [&](Cell cell) { return m_planner->Grid().IsFree(cell); };
    // A free start is kept and the cut begins behind it; a start inside a wall is cut too. With w
    // for walls, "S w w a b" becomes "S a b", and "w w a b" becomes "a b".
    const auto afterStart = cells->begin() + (isFree(cells->front()) ? 1 : 0);
    cells->erase(afterStart, std::find_if(afterStart, cells->end(), isFree));
    // The figure is put on the first cell that is left. If no cell was free, none is left: there
    // is no teleport, and the walker gets an empty route.
    if (!cells->empty()) walker->TeleportToPos(m_planner->PointOf(cells->front()).position);
  }
  walker->WalkToTarget(m_planner->PointsOf(*cells), walker->m_loaf_about_speed, true, walker->m_ignore_diagonal,
                       walker->m_idle_time);
}

void WalkerManager::WorkerRest(const BusMessage& message) {
  Walker* walker = WalkerOf(message);
  if (!walker) return;
  const Pace pace(message.Json());
  // The order of the arguments differs from WalkToTarget, where the diagonal flag comes before the
  // idle time. bool and float convert into each other silently, so a mix-up may well compile.
  walker->Rest(pace.speed, pace.idleTime, pace.ignoresDiagonals);
}

void WalkerManager::WorkerStop(const BusMessage& message) {
  if (Walker* walker = WalkerOf(message)) walker->Stop();
}

void WalkerManager::WorkerTeleportToGrid(const BusMessage& message) {
  Node* figure = FigureToSend(message);
  if (!figure) return;
  const MessageJson json = message.Json();
  // Both members are read before TakeWalker, so a message that fails here adds no walker.
  const int32_t targetId = json.Int("grid");
  const std::optional<Vector3> facePoint = FacePointOf(json);

  Walker& walker = TakeWalker(*figure);
  const SceneGrid* target = FindTarget(targetId);
  if (!target) return;
  if (facePoint) walker.FaceTo(*facePoint);
  walker.TeleportToPos(target->position);
}

void WalkerManager::WorkerTeleportToPos(const BusMessage& message) {
  Walker* walker = WalkerOf(message);
  if (!walker) return;
  const MessageJson json = message.Json();
  // The message gives no height; the figure is placed at height 0 in either generation.
  const Vector3 position(json.Float("x"), 0, json.Float("z"));
  if (const std::optional<Vector3> facePoint = FacePointOf(json)) walker->FaceTo(*facePoint);
  walker->TeleportToPos(position);
}

void WalkerManager::SetWorkerKeepIdle(const BusMessage& message) {
  Walker* walker = WalkerOf(message);
  if (!walker) return;
  walker->KeepIdle(message.Json().IsOne("keep_idle_state"));
}

void WalkerManager::StopCitizenMove(const BusMessage& message) {
  if (Walker* walker = WalkerOf(message)) walker->CitizenStop();
}

}  // namespace City
