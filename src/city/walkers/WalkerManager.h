#pragma once

#include <memory>

#include "city/walkers/RoutePlanner.h"
#include "city/walkers/Walker.h"
#include "engine/values/Value.h"

namespace City {

class BusMessage;
class MessageJson;

// Where a worker is put when its run was too long and lost its beginning.
enum class ShortcutJump : uint8_t { FirstKept, FirstKeptIfCut, LastCut };

// What differs between the four managers.
struct ManagerRules {
  std::string_view plugin;
  Generation generation = Generation::Current;
  bool takesJsonGrid = false;   // else arrays, with blocks; each form has its own actions
  bool alwaysDiagonal = false;  // "ignore_diagonal" doesn't reach the search
  bool wandersWidely = true;    // eight neighbours and out of walls; else four and never
  bool addsWalkers = true;      // a run and a teleport give a figure without a walker one
  bool hidesNewPathLine = true;
  bool registersOnce = true;
  ShortcutJump jump = ShortcutJump::FirstKept;
  bool needsUnusedMembers = false;  // "grid_list" for every run and "speed" for a preview
  bool readsRest = true;            // of a run along a given route
};

// Steers the city's walking figures. Scripts add one of the four managers (WalkerManagers.h), call AddListener and send
// it the grid; then their messages name a figure under "trans" and what it is to do as JSON under "str". The manager
// keeps no list of figures and loads none.
//
// A message that cannot be read whole changes nothing and is one error line. Script callbacks run last in every
// handler, so they may send the next message.
class WalkerManager : public Engine::Component {
 public:
  // Lets the manager hear the messages under "MainCityNpc", or under "CityPathFindMgr" if it is that one or its older
  // form. Call it once, before you send the grid.
  void AddListener();
  // Ends what AddListener began.
  void RemoveListener();

  // As if the message had come over the bus. An action that this manager doesn't have does nothing.
  void Handle(std::string_view action, const Engine::Table& parameters);

  // How far it is to the target cell of an action_worker_run with these parameters, which need a `grid_list`; the run
  // itself ends before those cells. The largest float without a way.
  float GetPathLength(const Engine::Table& parameters);
  // An action_worker_run along a given way: the list "path" in its JSON, of cells such as
  // {"x": 1, "y": 2, "Pos": {"x": 0.75, "y": 0, "z": 1.25}}. Of several, the figure is put on the first.
  void WorkerRunToGridByPath(const Engine::Table& parameters);

  const RoutePlanner* Planner() const { return m_planner.get(); }  // null before the first grid

  void OnDestroyed() override { RemoveListener(); }

  static void Describe(Engine::TypeInfo<WalkerManager>& type);

 protected:
  explicit WalkerManager(const ManagerRules& rules) : m_rules(rules) {}

  // Every search of a route comes through here. Needs a grid.
  virtual CellRoute FindRoute(Cell start, Cell target, bool ignoresDiagonals);
  virtual void OnGridChanged() {}

  // What scripts ask for directly, before the managers give it the form of their generation.
  CellRoute RouteBetween(Engine::Vector2 start, Engine::Vector2 target, bool ignoresDiagonals);
  std::optional<Route> PreviewRun(const Engine::Table& parameters);
  std::optional<CellRoute> FindPath_Fast(Cell start, int32_t leastBudget = kWanderBudget);
  std::optional<CellRoute> FindPath_Fast2(Cell start, Engine::IntRectangle area, int32_t leastBudget);

 private:
  struct Action;
  struct RunOrder;
  struct Stroll {
    Engine::Vector3 start;
    Route route;
  };

  static constexpr int32_t kWanderBudget = 200;

  // WalkerManager.cpp: the actions and the grid.
  std::vector<const Action*> Actions() const;
  Engine::Callback<void(Engine::Table)> ListenerOf(const Action& action);
  void Run(const Action& action, const Engine::Table& parameters);
  RoutePlanner& RequireGrid() const;
  void TakeGrid(BasicNpcGridInfo description);
  void SetWall(int32_t id, bool isWall);
  void SetBlocks(const std::vector<int32_t>& ids, bool isBlock);
  void Ignore(const BusMessage&) {}
  void InitBasicGridInfo(const BusMessage& message);
  void InitBasicGridInfoNew(const BusMessage& message);
  void UpdateGridInfo(const BusMessage& message);
  void UpdateGridInfoByArea(const BusMessage& message);
  void UpdateGridInfoByBuild(const BusMessage& message);
  void UpdateNeedBlockGridInfo(const BusMessage& message);

  // FigureOrders.cpp: spawning, wandering and the simple orders.
  Walker* FindWalker(const Engine::Node* figure) const;
  Walker* WalkerOf(const BusMessage& message) const;
  Walker& TakeWalker(Engine::Node& figure) const;
  Engine::Node* FigureToSend(const BusMessage& message) const;
  const SceneGrid& OriginOf(const MessageJson& json) const;
  const SceneGrid* FindTarget(int32_t id) const;
  std::optional<Engine::Vector3> FacePointOf(const MessageJson& json) const;
  WanderRequest WanderAnywhere(Cell start, int32_t leastBudget) const;
  std::optional<CellRoute> TryWander(WanderRequest request);
  std::optional<CellRoute> Wander(const WanderRequest& request);  // logs a failure
  static void ReportNoWay(Cell start);
  std::optional<Stroll> FindStroll(std::optional<RoutePoint> start);
  void CreateNpcMoveToTarget(const BusMessage& message);
  void CreateRandomNpcMoveToTarget(const BusMessage& message);
  void RemoveNpcCtl(const BusMessage& message);
  void OnNpcRestartInfo(const BusMessage& message);
  void AddWorker(const BusMessage& message);
  void OnWorkerLoafAbout(const BusMessage& message);
  void WorkerRest(const BusMessage& message);
  void WorkerStop(const BusMessage& message);
  void WorkerTeleportToGrid(const BusMessage& message);
  void WorkerTeleportToPos(const BusMessage& message);
  void SetWorkerKeepIdle(const BusMessage& message);
  void StopCitizenMove(const BusMessage& message);

  // RunOrders.cpp: routes to a cell.
  RunOrder ReadRunOrder(const BusMessage& message, const MessageJson& json) const;
  RouteOrder ReadRunRoute(const MessageJson& json) const;
  bool QueryIgnoresDiagonals(const MessageJson& json) const;
  std::optional<PlannedRoute> Plan(const RouteOrder& order, bool ignoresDiagonals);
  std::optional<Cell> JumpOf(const PlannedRoute& planned) const;
  void StartRun(Walker& walker, const RunOrder& run, RouteOrder order);
  void WorkerRunToGrid(const BusMessage& message);
  void CitizenTeloportRun(const BusMessage& message);
  void GetRunPaths(const BusMessage& message);

  const ManagerRules m_rules;
  std::unique_ptr<RoutePlanner> m_planner;
};

}  // namespace City
