/*
 * Turns named messages into calls of handlers and keeps the grid on which routes are searched.
 * AddListener registers a listener for each table row that fits the manager's rules; a message,
 * from the bus or through Handle, then passes Run, which checks for a grid before it calls the
 * handler. An init action builds m_planner through TakeGrid, and later updates change walls and
 * blocks in it and call OnGridChanged once they are done. Searches go through FindRoute, which
 * applies the rules on diagonals and budget.
 */
#include "city/walkers/WalkerManager.h"

#include "city/BusMessage.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/settings/Const.h"

namespace City {

namespace {

constexpr int32_t kRouteSearchBudget = 1000000;

// Which managers answer an action.
enum ManagerSet : uint8_t {
  // Each value is one bit, so a row can name several managers while SetOfRules gives a manager
  // exactly one. BothArrays is 3, BothJson 12 and AllManagers 15.
  CurrentArrays = 1,
  OlderArrays = 2,
  CurrentJson = 4,
  OlderJson = 8,
  BothArrays = CurrentArrays | OlderArrays,
  BothJson = CurrentJson | OlderJson,
  AllManagers = BothArrays | BothJson
};

// What an action does before the first grid.
enum class WithoutGrid : uint8_t { Refused, Ignored, Runs };

ManagerSet SetOfRules(const ManagerRules& rules) {
  if (rules.generation == Generation::Older) return rules.takesJsonGrid ? OlderJson : OlderArrays;
  return rules.takesJsonGrid ? CurrentJson : CurrentArrays;
}

}  // namespace

// One row of the action table. A row that gives only name and handler is answered by all managers
// and refused before the first grid.
struct WalkerManager::Action {
  std::string_view name;
  void (WalkerManager::*handler)(const BusMessage&);
  // An int, because combining two ManagerSet values with | yields an int that doesn't convert back
  // by itself.
  int managers = AllManagers;
  WithoutGrid withoutGrid = WithoutGrid::Refused;
};

std::vector<const WalkerManager::Action*> WalkerManager::Actions() const {
  using M = WalkerManager;
  // The table is static, so pointers to its rows stay valid and are the same at every call; the
  // comparison of listeners depends on that. A name may stand in two rows if their manager sets
  // don't overlap, as with "action_init_grid_basic_info"; otherwise one message would run two
  // handlers.
  static constexpr Action kActions[] = {
      {"action_init_grid_basic_info", &M::InitBasicGridInfo, BothJson, WithoutGrid::Runs},
      {"action_init_grid_basic_info", &M::Ignore, OlderArrays, WithoutGrid::Runs},
      {"action_init_grid_basic_info_new", &M::InitBasicGridInfoNew, BothArrays, WithoutGrid::Runs},
      {"action_update_grid_info", &M::UpdateGridInfo, BothJson, WithoutGrid::Ignored},
      {"action_update_grid_info_by_area", &M::UpdateGridInfoByArea, BothArrays, WithoutGrid::Ignored},
      {"action_update_grid_info_by_build", &M::UpdateGridInfoByBuild, BothArrays, WithoutGrid::Ignored},
      {"action_update_need_block_grid_info", &M::UpdateNeedBlockGridInfo, BothArrays, WithoutGrid::Ignored},
      {"action_soldier_train_end", &M::CreateNpcMoveToTarget},
      {"action_add_random_npc", &M::CreateRandomNpcMoveToTarget},
      {"action_remove_npc", &M::RemoveNpcCtl},
      {"action_npc_restart", &M::OnNpcRestartInfo},
      {"action_add_worker", &M::AddWorker},
      {"action_worker_loaf_about", &M::OnWorkerLoafAbout, BothArrays | OlderJson},
      {"action_worker_run", &M::WorkerRunToGrid},
      {"action_worker_rest", &M::WorkerRest},
      {"action_worker_stop", &M::WorkerStop},
      {"action_worker_teleport", &M::WorkerTeleportToGrid},
      {"action_worker_teleport_pos", &M::WorkerTeleportToPos, BothArrays},
      {"action_worker_keep_idle", &M::SetWorkerKeepIdle, BothArrays},
      {"action_get_run_paths", &M::GetRunPaths},
      {"action_citizen_stop", &M::StopCitizenMove, BothArrays},
      {"action_citizen_teleport_run", &M::CitizenTeloportRun, BothArrays},
  };
  std::vector<const Action*> own;
  for (const Action& action : kActions) {
    // BothArrays | OlderJson is 11, for example; 11 & CurrentJson (4) is 0, so that manager gets
    // no such action.
    if (action.managers & SetOfRules(m_rules)) own.push_back(&action);
  }
  return own;
}

MsgManager::TableListener WalkerManager::ListenerOf(const Action& action) {
  // Unlike a lambda it can be compared, so the bus finds it again for removal.
  struct Listener {
    WalkerManager* manager;
    const Action* action;

    void operator()(const Engine::Table& parameters) const { manager->Run(*action, parameters); }
    // Two listeners are equal if manager and row are the same, so one built anew in RemoveListener
    // matches the one that was added.
    bool operator==(const Listener&) const = default;
  };
  return {this, Listener{this, &action}};
}

// The bus is asked, because a reload empties it while the manager may live on.
void WalkerManager::AddListener() {
  for (const Action* action : Actions()) {
    const std::string key = MsgHelper::Action(m_rules.plugin, action->name);
    const MsgManager::TableListener listener = ListenerOf(*action);
    // Without registersOnce a repeated AddListener adds a second copy, and each message is then
    // handled twice.
    if (!m_rules.registersOnce || !Messenger::HasListener(key, listener)) MsgManager::AddListener(key, listener);
  }
}

// Removes in a loop until the bus holds no copy, since a manager without registersOnce may have
// added several. Calling it with nothing registered does nothing.
void WalkerManager::RemoveListener() {
  for (const Action* action : Actions()) {
    const std::string key = MsgHelper::Action(m_rules.plugin, action->name);
    const MsgManager::TableListener listener = ListenerOf(*action);
    while (Messenger::HasListener(key, listener)) MsgManager::RemoveListener(key, listener);
  }
}

void WalkerManager::Handle(std::string_view name, const Engine::Table& parameters) {
  for (const Action* action : Actions()) {
    if (action->name == name) Run(*action, parameters);
  }
}

void WalkerManager::Run(const Action& action, const Engine::Table& parameters) {
  // Updates that come before the first grid are dropped without a report.
  if (!m_planner && action.withoutGrid == WithoutGrid::Ignored) return;
  HandleOrReport(action.name, [&] {
    // Checked inside the callback, so that the exception reaches HandleOrReport. Actions marked
    // Runs skip the check, as the init actions are what creates the grid.
    if (action.withoutGrid == WithoutGrid::Refused) RequireGrid();
    (this->*action.handler)(BusMessage(parameters));
  });
}

RoutePlanner& WalkerManager::RequireGrid() const {
  if (!m_planner) throw BadMessage("the manager has no grid yet");
  return *m_planner;
}

CellRoute WalkerManager::FindRoute(Cell start, Cell target, bool ignoresDiagonals) {
  // With alwaysDiagonal the wish is overruled: true && !true is false.
  SearchRequest request{start, target, ignoresDiagonals && !m_rules.alwaysDiagonal, Const::AStarPathWeightValue};
  // Only the current generation gets this budget; the older one keeps the default of
  // SearchRequest.
  if (m_rules.generation == Generation::Current) request.budget = kRouteSearchBudget;
  return RequireGrid().Search(request, Const::AStarUseLineCheck);
}

// If the grid is missing or the message is bad, the failure is reported and the caller gets an
// empty route.
CellRoute WalkerManager::RouteBetween(Engine::Vector2 start, Engine::Vector2 target, bool ignoresDiagonals) {
  CellRoute route;
  HandleOrReport("GenerateWalkPath", [&] {
    // FindRoute is virtual, so the grid is checked here and an override isn't entered without one.
    RequireGrid();
    route = FindRoute(CellAt(start), CellAt(target), ignoresDiagonals);
  });
  return route;
}

void WalkerManager::TakeGrid(BasicNpcGridInfo description) {
  try {
    // The new planner is complete before it replaces the old one. If its constructor throws, the
    // former grid stays in use and OnGridChanged isn't called.
    m_planner = std::make_unique<RoutePlanner>(std::move(description), m_rules.generation);
  } catch (const Engine::ArgumentError& error) {
    throw BadMessage(error.Message());
  }
  OnGridChanged();
}

// Needs a planner. An unknown id is skipped, and the caller has to call OnGridChanged after its
// last cell.
void WalkerManager::SetWall(int32_t id, bool isWall) {
  if (const SceneGrid* cell = m_planner->FindCell(id)) m_planner->Grid().SetIsWall(cell->x, cell->y, isWall);
}

void WalkerManager::SetBlocks(const std::vector<int32_t>& ids, bool isBlock) {
  for (const int32_t id : ids) {
    if (const SceneGrid* cell = m_planner->FindCell(id)) m_planner->Grid().SetIsBlock(cell->x, cell->y, isBlock);
  }
  OnGridChanged();
}

void WalkerManager::InitBasicGridInfo(const BusMessage& message) {
  TakeGrid(message.JsonRecord<BasicNpcGridInfo>());
}

// Builds the grid from parallel lists in which one index stands for one cell. The id list sets the
// count: with 3 ids, a column of 4 values is read up to the third, and one of 2 is refused. All
// lists are read before TakeGrid, so a bad message leaves the former grid alone.
void WalkerManager::InitBasicGridInfoNew(const BusMessage& message) {
  const auto ids = message.List<int32_t>("grid_id_list");
  // The second parameter is there only for its type: 0 reads a column of integers, 0.0f one of
  // floats.
  const auto column = [&]<class T>(std::string_view name, T) {
    std::vector<T> values = message.List<T>(name);
    if (values.size() < ids.size()) throw BadMessage('"' + std::string(name) + "\" is shorter than the list of ids");
    return values;
  };
  const auto x = column("x_list", 0), y = column("y_list", 0);
  const auto worldX = column("pos_x_list", 0.0f), worldZ = column("pos_z_list", 0.0f);
  const auto canWalk = column("can_walk_list", 0), needBlock = column("need_block_list", 0);

  BasicNpcGridInfo description{message.Get<int32_t>("size"), {}};
  std::vector<int32_t> blocked;
  for (size_t i = 0; i < ids.size(); ++i) {
    // The height is always 0; the cell's y belongs to the world's z.
    description.grid_id_2_coord_list.push_back({ids[i], x[i], y[i], canWalk[i], {worldX[i], 0, worldZ[i]}});
    if (needBlock[i] == 1) blocked.push_back(ids[i]);
  }
  TakeGrid(std::move(description));
  // Blocks are set on the planner that TakeGrid has just stored, so they can't come earlier.
  // OnGridChanged therefore runs twice here.
  SetBlocks(blocked, true);
}

void WalkerManager::UpdateGridInfo(const BusMessage& message) {
  const auto update = message.JsonRecord<UserNpcGridInfo>();
  // Status 0 makes the cell a wall, any other value opens it.
  for (const UserGrid& cell : update.grid_id_list) SetWall(cell.id, cell.status == 0);
  OnGridChanged();
}

void WalkerManager::UpdateGridInfoByArea(const BusMessage& message) {
  // Takes the block off every listed cell; walls stay as they are.
  SetBlocks(message.List<int32_t>("area_gid_list"), false);
}

void WalkerManager::UpdateGridInfoByBuild(const BusMessage& message) {
  const auto ids = message.List<int32_t>("id_list"), statuses = message.List<int32_t>("status_list");
  // Tested before the first SetWall, so lists of unequal length change nothing.
  if (ids.size() != statuses.size()) throw BadMessage("\"id_list\" and \"status_list\" differ in length");
  for (size_t i = 0; i < ids.size(); ++i) SetWall(ids[i], statuses[i] == 0);
  OnGridChanged();
}

void WalkerManager::UpdateNeedBlockGridInfo(const BusMessage& message) {
  const MessageJson json = message.Json();
  // Without "grid_list" nothing happens. Without "need_block" the listed cells are unblocked.
  if (json.Has("grid_list")) SetBlocks(json.Ints("grid_list"), json.OptionalBool("need_block").value_or(false));
}

}  // namespace City
