/*
 * Gives walking orders to the four city managers and checks where one figure goes on a grid of 10
 * by 10 cells. Send and Run pass orders in as messages or script calls, Step lets time pass, and
 * Calls, Errors and the figure's Walker show what came of them. A grid number has the column in
 * its tens and the row in its ones, and a cell is half a unit wide: 13 is cell (1, 3) and lies at
 * (0.5, 0, 1.5). Expected values branch on isOlder and isJson where the managers differ.
 */
#include "WalkerWorld.h"
#include "city/Sectors.h"
#include "engine/animation/Animator.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "ui/widgets/effects/MVSpriteAnimation.h"
#include "worldmap/march/RTSBattlePath.h"

namespace {

using City::Cell;
using Engine::Vector3;
using Lines = std::vector<std::string>;

// The closing brace is left off so that a test can append fields such as target_id. Its start, 43,
// is cell (4, 3), inside the wall of column 4.
constexpr std::string_view kTownsperson = R"({"ori_id": 43, "speed": 5, "ignore_diagonal": 0, "standby_interval": 0.5)";
constexpr std::string_view kSquadQuery =
    R"({"grid": 87, "ignore_diagonal": 0, "grid_list": [76, 86, 77, 87], "current_grid_x": 1, "current_grid_y": 3})";

// Runs each test once for every manager name. testing::Test has a Run of its own, so without the
// using line the name would be ambiguous between the two bases. Arrival is the cell beside the
// building where a run ends, as the callback notes it.
class EveryWalkerManager : public testing::TestWithParam<std::string>, public WalkerWorld {
 protected:
  using WalkerWorld::Run;

  EveryWalkerManager() : WalkerWorld(GetParam()) {}
  std::string Arrival() const { return isOlder ? "6 8" : "6 7"; }
};

// A suite of its own, because gtest binds the parameters to the suite: tests of this class run for
// two of the four managers alone.
class ArrayWalkerManager : public EveryWalkerManager {};

std::string NameOfManager(const testing::TestParamInfo<std::string>& info) {
  return info.param;
}
INSTANTIATE_TEST_SUITE_P(City, EveryWalkerManager,
                         testing::Values("NpcMgr", "CityPathFindMgr", "NpcMgr_old", "CityPathFindMgr_old"),
                         NameOfManager);
INSTANTIATE_TEST_SUITE_P(City, ArrayWalkerManager, testing::Values("NpcMgr", "NpcMgr_old"), NameOfManager);

// A search has to open the building's cells to reach it, so every query is followed by a look at
// whether they are walls again.
TEST_P(EveryWalkerManager, AnswersQueriesAndClosesTheFootprintAgain) {
  AddWorker();
  Send("action_get_run_paths", kSquadQuery);
  // The same query again must give the same answer, which it would not if the first had left the
  // building's cells open.
  Send("action_get_run_paths", kSquadQuery);
  const std::string answer = isOlder ? "[3,4,6] [7,8,8]" : "[3,6] [8,7]";
  EXPECT_EQ(Calls(), answer + "; " + answer);

  Run("query = {trans = figure, str = [==[" + std::string(kRunToBuilding) + "}]==]}");
  EXPECT_NEAR(*Evaluate("return manager:GetPathLength(query)").AsFloat(), isOlder ? 5.005 : 5.242, 0.001);
  // The route has one point more than the answer above has cells, 4 against 3 or 3 against 2, and
  // index 0 holds row 3, where the figure stands.
  EXPECT_EQ(Run("local p = manager:GetWorkerRunToGridPath(query) return p.Count .. ' ' .. math.floor(p[0].y)"),
            isOlder ? "4 3" : "3 3");
  EXPECT_TRUE(IsWall(7, 6) && IsWall(8, 6) && IsWall(7, 7) && IsWall(8, 7));
  EXPECT_EQ(Errors(), Lines());
}

// Follows one run from the order to the end state, together with the line that shows the way.
TEST_P(EveryWalkerManager, AWorkerRunsToTheBuildingAndShowsItsWay) {
  Engine::Node* lineNode = Make("line");
  auto* line = lineNode->Add<Engine::LineRenderer>();
  lineNode->Add<RTSBattlePath>();
  SetGlobal("line", lineNode);
  AddWorker(R"(, "not_loaf": true)", "path_trans = line");
  // Adding the worker hides the line for some managers only; once the run is under way it is
  // visible for all of them.
  EXPECT_EQ(lineNode->IsActive(), isJson);

  RunToBuilding(R"(, "end_state": 8)");
  Step(50);
  EXPECT_EQ(Walker().State(), WalkState::Run);
  EXPECT_TRUE(lineNode->IsActive());
  // The line still begins at the start cell, slightly above the ground. The part already walked is
  // hidden by the gradient's alpha, 0 at 0.3 and 1 at 0.7, and not by dropping points.
  EXPECT_EQ(line->Points().front(), Vector3(0.5f, 0.002f, 1.5f));
  EXPECT_EQ(line->GetGradient().At(0.3f).a, 0);
  EXPECT_EQ(line->GetGradient().At(0.7f).a, 1);

  Step(200);
  EXPECT_EQ(Calls(), Arrival());
  EXPECT_EQ(Walker().State(), WalkState::Collect);
  EXPECT_EQ(figure->LocalPosition(), Vector3(3, 0, isOlder ? 4 : 3.5f));
  EXPECT_FALSE(lineNode->IsActive());
}

// The callback gives a new order while the arrival is still being handled, so the walker must not
// overwrite that run afterwards. Only the second run notes its end, at grid 0, hence the single "0
// 0".
TEST_P(EveryWalkerManager, AnArrivalMayStartTheNextRun) {
  AddWorker();
  RunToBuilding("", R"(callback = function()
    Send("action_worker_run", '{"grid": 0, "speed": 9, "ignore_diagonal": 0, "grid_list": {}}', {callback = Note})
  end)");
  Step(400);
  EXPECT_EQ(Calls(), "0 0");
  EXPECT_EQ(Walker().State(), WalkState::Idle) << "a worker that must not loaf asks for nothing";
}

// No route exists from a place off the grid. The callback gets -1, -1 within the order itself,
// without a step, and although it raises an error the building's cells must be walls again.
TEST_P(EveryWalkerManager, AFailedRunCallsBackWithTheFootprintClosed) {
  AddWorker();
  figure->Get<City::Walker>()->TeleportToPos({-5, 0, 0});
  RunToBuilding("", "callback = function(x, y) Note(x, y) error('broken') end");
  EXPECT_EQ(Calls(), "-1 -1");
  EXPECT_EQ(Errors().at(0), "工人寻路失败!!");
  EXPECT_TRUE(IsWall(8, 7));
  // Asked for the route alone, the older managers give nil and the newer ones a list.
  EXPECT_EQ(Run("return manager:GetWorkerRunToGridPath{trans = figure, str = [==[" + std::string(kRunToBuilding) +
                "}]==]} == nil"),
            isOlder ? "True" : "False");
}

// The way from 9 to 99 runs along row 9 from column 0 to column 9, longer than the limit of 3, so
// the walker is put further along it before it starts.
TEST_P(EveryWalkerManager, ALongRunLosesItsBeginning) {
  AddWorker();
  // Teleports back to column 0 first, since the previous run moved the walker. No step follows, so
  // the column returned is the one where the run begins.
  const auto run = [&](int kept) {
    Send("action_worker_teleport", R"({"grid": 9})");
    Send("action_worker_run", R"({"grid": 99, "speed": 2, "ignore_diagonal": 0, "grid_list": [], )"
                              R"("path_length_limited": 3, "path_length_max": )" +
                                  std::to_string(kept) + "}");
    return Walker().m_current_grid.x;
  };
  // With 2 to keep, the run begins in column 8, or 7 for these managers. With 0 the others cut
  // nothing and begin in column 0, while these jump to the end, column 9.
  const bool jumpsToLastCut = isOlder && isJson;
  EXPECT_EQ(run(2), jumpsToLastCut ? 7 : 8);
  EXPECT_EQ(run(0), jumpsToLastCut ? 9 : 0);
}

// The route given in the message decides the way: the run ends in its last cell, (4, 2), and not
// at grid 87.
TEST_P(EveryWalkerManager, ARunAlongAGivenRouteBeginsAtItsFirstPoint) {
  AddWorker();
  Run(R"(manager:WorkerRunToGridByPath{trans = figure, callback = Note, str = [[{"grid": 87, "speed": 1,
    "ignore_diagonal": 0, "path": [{"x": 2, "y": 2, "Pos": {"x": 1, "y": 7, "z": 1}},
                                   {"x": 4, "y": 2, "Pos": {"x": 2, "y": 7, "z": 1}}]}]]})");
  // The figure is moved within the call, before any step. The older managers keep the height of 7
  // from the route, the newer ones put the figure on the ground.
  EXPECT_EQ(figure->LocalPosition(), Vector3(1, isOlder ? 7 : 0, 1));
  Step(60);
  EXPECT_EQ(Calls(), "4 2");
}

// After one step the townsperson has left the wall it was added in. With a target it does not
// wander on, and at the end of its walk the figure itself is destroyed.
TEST_P(EveryWalkerManager, ATownspersonWithATargetWalksOnceAndFades) {
  figure->Add<Engine::SpriteRenderer>();
  Send("action_add_random_npc", std::string(kTownsperson) + R"(, "target_id": 1})");
  Step();
  EXPECT_FALSE(IsWall(Walker().m_current_grid.x, Walker().m_current_grid.y));
  Step(300);
  EXPECT_EQ(figure, nullptr);
}

// In turn: a missing standby_interval, a start cell off the grid, text that is not JSON, and a
// grid given as text. Each leaves one error that begins with the action's name, and no walker is
// added.
TEST_P(EveryWalkerManager, ABadMessageIsOneLineAndChangesNothing) {
  const std::pair<const char*, const char*> messages[] = {
      {"action_add_worker", R"({"ori_id": 13, "speed": 2, "ignore_diagonal": 0})"},
      {"action_add_worker", R"({"ori_id": 500, "speed": 2, "ignore_diagonal": 0, "standby_interval": 1})"},
      {"action_add_random_npc", "{oops"},
      {"action_get_run_paths", R"({"grid": "87"})"},
  };
  for (size_t count = 0; const auto& [action, json] : messages) {
    Send(action, json);
    ASSERT_EQ(Errors().size(), ++count);
    EXPECT_TRUE(Errors().back().starts_with(action));
  }
  EXPECT_EQ(figure->Get<City::Walker>(), nullptr);

  const City::RoutePlanner* before = manager->Planner();
  // Three sizes that are refused bring the errors from four to seven and leave the planner in
  // place.
  Run("SendGrid(0, 0) SendGrid(2000, 1) SendGrid(9, 100)");
  EXPECT_EQ(Errors().size(), 7u);
  EXPECT_EQ(manager->Planner(), before);
  Run("SendGrid(10, 99)");
  // For a size that is accepted the older managers keep the same planner object, while the newer
  // ones replace it.
  EXPECT_EQ(manager->Planner() == before, isOlder);
}

// A teleport for a figure without a walker adds one only where isJson is false, and only there is
// the bad cell 500 reported.
TEST_P(EveryWalkerManager, OnlyTheArrayManagersAddWalkersAndRegisterOnce) {
  Send("action_worker_teleport", R"({"grid": 500})");
  EXPECT_EQ(figure->Get<City::Walker>() == nullptr, isJson);
  EXPECT_EQ(Errors(), isJson ? Lines() : Lines{"不合法的格子500"});

  // A second registration, then a removal. The calls are counted over both queries, so a manager
  // that registered twice, or stayed registered, would show up in the total.
  Run("manager:AddListener()");
  Send("action_get_run_paths", kSquadQuery);
  Run("manager:RemoveListener()");
  Send("action_get_run_paths", kSquadQuery);
  EXPECT_EQ(Run("return #calls"), isJson ? "2" : "1");
}

// Speed 0 must neither move the figure nor end the run, and removing the walker has to work while
// that run is still pending.
TEST_P(EveryWalkerManager, AWalkerAtSpeedZeroStandsAndARemovedOneStops) {
  AddWorker();
  Send("action_worker_run", R"({"grid": 19, "speed": 0, "ignore_diagonal": 0, "grid_list": []})");
  Step(10);
  EXPECT_EQ(figure->LocalPosition(), Vector3(0.5f, 0, 1.5f));
  Send("action_remove_npc", "");
  EXPECT_EQ(figure->Get<City::Walker>(), nullptr);
}

// Routes pass between scripts and managers in both directions, and a route starts at the cell that
// was asked for.
TEST_P(EveryWalkerManager, ScriptsGetRoutesAndHandThemToAWalker) {
  AddWorker();
  Run("route = " + std::string(isJson ? "manager:GenerateWalkPath(Engine.Vector2(1, 3), Engine.Vector2(8, 3), true)"
                                      : "manager:GenerateWalkPath(1, 3, 8, 3, true)"));
  EXPECT_EQ(*Evaluate("return route.Count").AsInt32() == 14, !isJson || isOlder);
  EXPECT_EQ(Run("return manager:GetRandomActivePath(2, 5, false)[0].y"), "5");

  SetGlobal("walker", &Walker());
  // One route may mix both kinds of point: a Vector4 holds column, row and the place's x and z, a
  // PathBlockNode holds the cell and a full position.
  Run("walker:WalkToTarget({Engine.Vector4(2, 3, 1, 1.5), PathBlockNode(2, 4, false, Engine.Vector3(1, 0, 2))}, 5, "
      "true, false, 1)");
  Step(30);
  EXPECT_EQ(Run("return walker.m_current_grid.x .. ' ' .. walker.m_current_grid.y"), "2 4");
}

// Counts the changes from standing to walking. Two or more show that a new walk follows the pause
// and that the first was not the only one.
TEST_P(ArrayWalkerManager, ATownspersonWandersAgainAfterItsPause) {
  Send("action_add_random_npc", std::string(kTownsperson) + "}");
  int walks = 0;
  for (int frame = 0; frame < 500; ++frame) {
    const bool wasIdle = Walker().State() == WalkState::Idle;
    Step();
    walks += wasIdle && Walker().State() == WalkState::Walk;
  }
  EXPECT_GE(walks, 2);
  EXPECT_EQ(Errors(), Lines());
}

// The place (2.1, 1.6) lies in cell (4, 3), within a wall. A held worker stays exactly there; once
// released it finds its way out of column 4 with the next step.
TEST_P(ArrayWalkerManager, AWorkerLoafsOutOfAWallUnlessItIsHeld) {
  AddWorker("", "idle_callback = function() Note('idle') end");
  Send("action_worker_keep_idle", R"({"keep_idle_state": 1})");
  Send("action_worker_teleport_pos", R"({"x": 2.1, "z": 1.6})");
  Step(10);
  EXPECT_EQ(figure->LocalPosition(), Vector3(2.1f, 0, 1.6f));

  Send("action_worker_keep_idle", R"({"keep_idle_state": 0})");
  Step();
  EXPECT_EQ(Walker().State(), WalkState::Walk);
  EXPECT_NE(Walker().m_current_grid.x, 4);
  Step(200);
  EXPECT_TRUE(Calls().starts_with("idle"));

  // After a stop a new run order no longer moves the worker. The rest order sets it walking again
  // at once, without a step.
  Send("action_worker_stop", "");
  const Vector3 stoppedAt = figure->LocalPosition();
  RunToBuilding();
  Step(20);
  EXPECT_EQ(figure->LocalPosition(), stoppedAt);
  Send("action_worker_rest", R"({"speed": 1, "ignore_diagonal": 0, "standby_interval": 1})");
  EXPECT_EQ(Walker().State(), WalkState::Walk);
}

// Unlike a townsperson with a target, a citizen is still there after its arrival.
TEST_P(ArrayWalkerManager, ACitizenStaysAndMayBeDestroyedByItsCallback) {
  figure->Add<Engine::SpriteRenderer>();
  const std::string run = std::string(kRunToBuilding) + R"(, "tele_grid": 13})";
  Send("action_citizen_teleport_run", run);
  Step(250);
  EXPECT_EQ(Calls(), Arrival());
  ASSERT_NE(figure, nullptr);

  // With empty routes the walker arrives at once and calls back. The callback destroys the
  // walker's own figure, so nothing of it may be touched after the call.
  Walker().WorkerToTarget({}, {}, 1, [&](int, int) { Engine::DestroyNow(figure); }, false, false, {});
  Step(2);
  EXPECT_EQ(figure, nullptr);
  EXPECT_EQ(log.Texts(Engine::LogType::Exception), Lines());
}

// Walls and blocks are kept apart, and a cell can be entered only if neither is set. No step lies
// between a change and the next search, so a planner must not answer from an old state.
TEST_P(ArrayWalkerManager, WallsAndBlocksChangeApartAndReachTheNextRouteAtOnce) {
  const auto hasRoute = [&] {
    return Run("local r = manager:GenerateWalkPath(1, 3, 8, 3, false) return r and r.Count > 0 or false");
  };
  EXPECT_EQ(hasRoute(), "True");
  // 40, 48 and 49 are the gaps in the wall of column 4, so closing them cuts the map in two; 500
  // is off the grid.
  Send("action_update_need_block_grid_info", R"({"grid_list": [40, 48, 49, 500], "need_block": true})");
  EXPECT_EQ(hasRoute(), "False");
  // A status from the buildings does not lift the block on 40, so there is still no route.
  Run("manager:UpdateGridInfoByBuild{id_list = {40}, status_list = {1}}");
  EXPECT_EQ(hasRoute(), "False");
  // The area does lift the block and so opens 40 again, but 41 was a wall before and stays one.
  Run("manager:UpdateGridInfoByArea{area_gid_list = {40, 41}}");
  EXPECT_EQ(hasRoute(), "True");
  EXPECT_TRUE(IsWall(4, 1));
}

// Each order comes in the middle of a run, when the figure is between two cells and must not glide
// on to the next one.
TEST_P(ArrayWalkerManager, AnOrderEndsTheStepUnderWay) {
  AddWorker();
  const auto stands = [&] {
    const Vector3 place = figure->LocalPosition();
    Step(20);
    return figure->LocalPosition() == place;
  };
  RunToBuilding();
  Step(10);
  Send("action_worker_keep_idle", R"({"keep_idle_state": 1})");
  EXPECT_TRUE(stands());
  Send("action_worker_keep_idle", R"({"keep_idle_state": 0})");

  RunToBuilding();
  Step(10);
  Send("action_citizen_stop", "{}");
  EXPECT_TRUE(stands());
  // Resets what the stop has set, so that the next run can begin.
  Walker().needStop = false;

  // Placed elsewhere it still reaches the target.
  RunToBuilding();
  Step(10);
  Send("action_worker_teleport_pos", R"({"x": 0, "z": 4})");
  Step(1);
  EXPECT_FALSE(stands());
  Step(400);
  EXPECT_NEAR(Vector3::Distance(figure->LocalPosition(), Vector3(3, 0, isOlder ? 4 : 3.5f)), 0, 0.01f);
}

// Orders end a movement that something else has started on the figure, but leave its scaling
// alone.
TEST_P(ArrayWalkerManager, AFigureGrowsOnWhileItIsSentAroundButNobodyElseMovesIt) {
  AddWorker();
  Run("Engine.Tweens.ScaleTo(figure, Engine.Vector3(3, 3, 3), 1) Engine.Tweens.MoveLocalTo(figure, Engine.Vector3(), "
      "9)");
  RunToBuilding();
  // 10 steps of 0.05 s and the 20 below make 1.5 s: the scaling of 1 s is over by then, while the
  // movement of 9 s would still be pulling the figure away.
  Step(10, 0.05);
  Send("action_worker_teleport_pos", R"({"x": 0, "z": 4})");
  Send("action_worker_stop", "{}");
  const Vector3 place = figure->LocalPosition();
  Step(20, 0.05);
  EXPECT_EQ(figure->LocalScale(), Vector3(3, 3, 3));
  EXPECT_EQ(figure->LocalPosition(), place);
}

// A run that is broken off must not leave its end state or its callback to the strolls that
// follow: these end in Idle, and nothing is ever noted.
TEST_P(ArrayWalkerManager, TheStrollAfterAnInterruptedRunEndsAsAStroll) {
  for (const auto& [action, order] :
       {std::pair("action_worker_keep_idle", R"({"keep_idle_state": 1})"),
        std::pair("action_add_worker", R"({"ori_id": 13, "speed": 2, "ignore_diagonal": 0, "standby_interval": 0.1})"),
        std::pair("action_add_random_npc",
                  R"({"ori_id": 13, "speed": 2, "ignore_diagonal": 0, "standby_interval": 0.1})")}) {
    AddWorker("");
    RunToBuilding(R"(, "end_state": 5)");
    Step(10);
    Send(action, order);
    // Needed after the first order, which holds the worker; without it there would be no stroll to
    // count.
    Send("action_worker_keep_idle", R"({"keep_idle_state": 0})");
    int strolls = 0;
    for (int frame = 0; frame < 1000; ++frame) {
      const bool wasWalking = Walker().State() == WalkState::Walk;
      Step();
      strolls += wasWalking && Walker().State() == WalkState::Idle;
    }
    EXPECT_GE(strolls, 1) << action;
    EXPECT_EQ(Calls(), "") << action;
  }
}

// UnInit drops the listeners from the bus, so a manager that merely remembered having registered
// would stay deaf.
TEST(CityWalkers, AManagerThatOutlivesTheBusListensAgain) {
  WalkerWorld world("NpcMgr");
  MsgManager::UnInit();
  world.Run("manager:AddListener()");
  world.AddWorker();
  EXPECT_NE(world.figure->Get<NpcCtl>(), nullptr);
}

// A failed search for a stroll is reported once and not in each step, and the figure tries again
// after its pause, when the grid may have grown.
TEST(CityWalkers, WithoutAnyWanderRouteAFigureStaysAndAsksAgain) {
  WalkerWorld world("NpcMgr");
  world.Run("SendGrid(10, 44)");
  world.Send("action_add_random_npc", std::string(kTownsperson) + "}");
  world.Step(5);
  EXPECT_EQ(world.Errors().size(), 1u);
  EXPECT_TRUE(world.Errors()[0].starts_with("NPCLoafException: Out Of Bound. "));

  world.Run("SendGrid(10, 100)");
  world.Step(25);
  EXPECT_EQ(world.Walker().State(), WalkState::Walk);
}

TEST(CityWalkers, AWorkerWithoutAWayAsksOnceInEachPause) {
  WalkerWorld world("NpcMgr");
  world.Run("SendGrid(10, 44)");
  world.AddWorker("");
  // 25 steps of 0.1 s bring 3 errors and not 25, so the worker waits out its pause between two
  // searches.
  world.Step(25, 0.1);
  EXPECT_EQ(world.Errors().size(), 3u);
  world.Run("SendGrid(10, 100)");
  world.Step(11, 0.1);
  EXPECT_EQ(world.Walker().State(), WalkState::Walk);
}

// The target has the figure's own z of 1.5, so it lies straight to the right or left. To the left
// a clip of direction 2 is shown, with the node turned round.
TEST(CityWalkers, ASpriteFacesItsWayAndIsMirroredToTheLeft) {
  WalkerWorld world("NpcMgr");
  Engine::Node* root = world.Make("position_root", world.figure);
  root->Add<Engine::SpriteRenderer>();
  auto* animation = root->Add<MVSpriteAnimation>();
  animation->clipNames = {"idle_0", "idle_4", "idle_2", "collect_2", "walk_2"};
  animation->allSprites.assign(5, {{nullptr}, true, 10});
  world.AddWorker();

  world.Walker().FaceTo({9, 0, 1.5f});
  EXPECT_EQ(animation->GetPlayingAnimation(), "idle_4");
  EXPECT_EQ(root->Forward(), Vector3(0, 0, 1));
  world.Walker().FaceTo({-9, 0, 1.5f});
  world.Walker().SetState(WalkState::Collect);
  EXPECT_EQ(animation->GetPlayingAnimation(), "collect_2");
  // This state has no clip of its own in the list and shows the walking one.
  world.Walker().SetState(WalkState::ProduceReturn);
  EXPECT_EQ(animation->GetPlayingAnimation(), "walk_2");
  EXPECT_EQ(root->Forward(), Vector3(0, 0, -1));

  // Sectors are 45 degrees wide and count clockwise from 0 around 90 degrees. A border goes to one
  // side only: 67.5 lies between 0 and 1 and belongs to 0, 157.5 lies between 6 and 7 and belongs
  // to 6.
  const std::pair<float, int> borders[] = {{112.5f, 0}, {67.5f, 0}, {22.5f, 1}, {-157.5f, 5}, {157.5f, 6}, {130, 7}};
  for (const auto& [degrees, sector] : borders) EXPECT_EQ(City::SectorOfAngle(degrees), sector);
}

}  // namespace
