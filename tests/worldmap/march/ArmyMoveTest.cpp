/*
 * Steps marches by hand and checks where the centre, the soldiers and the path line are after each
 * step. Script callbacks write what happened into one trace string, which Steps returns and
 * empties, so each expectation covers just the steps before it. The manager makes the moves and
 * updates them all, and tests of single functions follow at the end. Most steps last 0.4 seconds
 * at speed 2, so the centre covers 0.8 in each.
 */
#include "worldmap/march/ArmyMove.h"

#include <gmock/gmock.h>

#include "engine/canvas/Canvas.h"
#include "engine/render/Camera.h"
#include "engine/render/EffectRenderers.h"
#include "worldmap/MapWorld.h"
#include "worldmap/march/ArmyMoveMgr.h"
#include "worldmap/march/RTSBattlePath.h"
#include "worldmap/march/WorldMarchRoadUtil.h"

namespace {

using Engine::Vector3;

// The nodes a move works on. The centre and the soldiers share a parent, which lets a test shift
// the whole map, and the soldier's model starts below "soldiers".
struct March : testing::Test {
  MapWorld world;
  Engine::Node* centre = world.MakeShown("centre", world.MakeShown("map"));
  Engine::Node* soldiers = world.MakeShown("soldiers", centre->Parent());
  Engine::Node* soldier = world.MakeShown("soldier", soldiers);
  Engine::Node* collider = world.MakeShown("collider");

  March() {
    Engine::Clock::SetTargetFrameRate(30);
    // Hook makes a callback that first notes the event and then runs whatever a test has put in
    // hooks under that name. The step format prints nothing for y, so (2, 0, 0.8) reads "2,0.8".
    // The way has an angle and is 2 + 1 = 3 long.
    world.Run(R"(V, trace, hooks = Engine.Vector3, "", {}
      local function Hook(name, note)
        return function(...)
          if note then trace = trace .. note:format(...) .. " " end
          if hooks[name] then hooks[name](...) end
        end
      end
      function Make(fps, path)
        local made = ArmyMoveMgr.Instance():CreateArmyMove()
        made:Init(fps or 30, path, 100, centre, collider, soldiers, Hook("turn"), Hook("soldier", "soldier %d"),
                  Hook("arrival", "arrived"), Hook("step", "%.3g,%.0s%.3g"))
        made:SetSpeed(2) made:SetSoldierSpeed(1) made:SetCurLayout(4, 4)
        return made
      end
      function AddSoldiers()
        move:AddLayoutFollowPoint(4, {V(0, 0, -1)}) move:AddLayoutFollowPoint(4, {})
        move:InitSoldierData(2) move:SetSoldierPos(0, 0, 0, -1) move:AddSoldierTrans(0, soldier)
      end
      way = {V(0, 0, 0), V(2, 0, 0), V(2, 0, 1)})");
  }

  // The world moves the clock on first, and then the manager is updated by hand, as nothing else
  // does it here.
  std::string Steps(int count, double seconds = 0.4) {
    for (int i = 0; i < count; ++i) {
      world.Step(1, seconds, seconds);
      ArmyMoveMgr::Instance()->Update();
    }
    return world.Run("local all = trace trace = '' return all");
  }
};

TEST_F(March, TheCentreRestsOnEachWayPointAndDimsThePathBehindIt) {
  Engine::Node* line = world.Make("line");
  const auto* renderer = line->Add<Engine::LineRenderer>();
  world.AddTo<RTSBattlePath>(line);
  // The way has the points 0 to 2. Starting at 3 or at 0 is no move, so the next step writes
  // nothing.
  world.Run(
      "it:SetWayPoint(way) move = Make(30, it) move:StartMove(3, way, way, 4, 1) move:StartMove(0, way, way, 4, 1)");
  EXPECT_EQ(Steps(1), "");
  world.Run("move:StartMove(1, way, way, 4, 1)");
  // The step that would pass the corner ends on it, and the centre stays there for another step
  // before it goes on.
  EXPECT_EQ(Steps(5), "0.8,0 1.6,0 2,0 2,0 2,0.8 ");
  // Of a length of 4, 1 was already behind at the start. The first leg of 2 and another 0.8 make
  // 3.8 / 4.
  EXPECT_FLOAT_EQ(renderer->GetGradient().AlphaKeys().at(1).time, (1 + 2 + 0.8f) / 4);
  EXPECT_EQ(Steps(1), "2,1 ");
  EXPECT_EQ(Steps(3), "2,1 arrived ");
  EXPECT_EQ(collider->Position(), Vector3(2, 0, 1));
  EXPECT_EQ(centre->Rotation(), Engine::Quaternion()) << "a loose formation doesn't turn";

  world.Run("move:StartMove(2, {}, way, 4, 0)");
  Steps(1);
  // A whole length of 0 leaves nothing to divide by, and the path counts as fully walked.
  world.Run("move:StartMove(1, way, way, 0, 0)");
  Steps(1);
  EXPECT_EQ(renderer->GetGradient().AlphaKeys().at(1).time, 1);
  // The move must not change the table of points it was given.
  EXPECT_EQ(world.Run("move:StopMove() return #way"), "3");
}

TEST_F(March, ANewOrderShowsItsProgressAtOnce) {
  Engine::Node* line = world.Make("line");
  const auto* renderer = line->Add<Engine::LineRenderer>();
  world.AddTo<RTSBattlePath>(line);
  world.Run("it:SetWayPoint(way) move = Make(30, it) move:StartMove(1, way, way, 4, 2)");
  const auto progress = [&] { return renderer->GetGradient().AlphaKeys().at(1).time; };
  // No step has run yet, so StartMove itself sets the share to 2 / 4.
  EXPECT_FLOAT_EQ(progress(), 0.5f);
  Steps(1, 0.03);
  world.Run("it:SetWayPoint(way) move:StartMove(1, way, way, 4, 1)");
  const float before = progress();
  EXPECT_NEAR(before, 0.25f, 0.05f);
  Steps(1, 0.03);
  EXPECT_GT(progress(), before);
}

TEST_F(March, ALowerRateStepsWithAllTheTimeThatHasPassed) {
  world.Run("move = Make(10) move:StartMove(1, way, way, 3, 0)");
  // At 10 steps a second the move waits until at least 0.1 seconds have gathered, which takes
  // three frames of 0.04. It then goes 0.12 * 2 = 0.24, not 0.2.
  EXPECT_EQ(Steps(7, 0.04), "0.24,0 0.48,0 ");
}

TEST_F(March, SoldiersFollowAndTellTheirArrivalOnceTheCentreStands) {
  // The second soldier has no model, but his place is still kept. His slot has no points, so he
  // stands on the centre.
  world.Run("move = Make() AddSoldiers() move:StartMove(1, way, {V(0, 0, 0), V(0.8, 0, 0)}, 1, 0)");
  EXPECT_EQ(Steps(1), "0.8,0 ");
  EXPECT_EQ(soldier->Position(), Vector3(0.8f, 0, -1));
  // The arrival of the centre comes first in the trace, and the soldiers report only after it.
  EXPECT_EQ(Steps(3), "0.8,0 arrived soldier 1 soldier 2 ");
  EXPECT_EQ(world.Run("return ('%.1f %.1f %.1f'):format(move:GetSoldierPosXYZ(1))"), "0.8 0.0 0.0");
}

TEST_F(March, SoldiersSlowDownNearTheirSlots) {
  world.Run("move = Make() AddSoldiers()");
  // Each case is a move type, the distance to the slot and the factor on the soldier's speed of 1.
  // The factor falls as the slot gets near.
  const std::tuple<int, float, float> cases[] = {{0, 0.2f, 5}, {0, 0.05f, 1.8f}, {0, 0.005f, 1}, {1, 0.005f, 1.8f}};
  for (const auto& [type, distance, factor] : cases) {
    world.Run("move:SetMoveType(" + std::to_string(type) + ") move:SetSoldierPos(0, " + std::to_string(distance) +
              ", 0, -1) move:StartSoldierMove(true)");
    // One millisecond is so short that the distance hardly changes. At 0.2 the factor 5 moves the
    // soldier by 0.005.
    Steps(1, 0.001);
    EXPECT_NEAR(distance - soldier->Position().x, factor * 0.001f, 1e-6f);
  }
}

TEST_F(March, SoldiersRideWithTheCentreAndWalkWhileItTurns) {
  centre->SetLocalPosition({1, 0, 0});
  world.Run("move = Make() AddSoldiers() move:SetSoldierPos(0, 1, 0, -1) move:SetMoveType(EnumMoveType.CenterMove)");
  // Riding puts the soldier below the centre, so his place is now relative to it.
  EXPECT_EQ(soldier->LocalPosition(), Vector3(0, 0, -1));
  world.Run("move:SetCurLayout(3, 4) move:SetSpeed(0.1) hooks.turn = function() turns = (turns or 0) + 1 end");
  Steps(1);
  world.Run("move:StartMove(1, way, way, 3, 0)");
  Steps(1);
  // The way leads along x, a turn of 90 degrees. At the 100 degrees a second given to Init, 0.4
  // seconds make 40.
  EXPECT_NEAR(centre->Euler().y, 40, 0.01);
  Steps(8);
  EXPECT_EQ(world.Run("return turns"), "3");
  // The slot lies one behind the centre, which after the turn is one back along x.
  EXPECT_EQ(soldier->Position(), centre->Position() - Vector3(1, 0, 0));
  world.Run("move:SetSpeed(0)");  // they only mount again in a step that finds them at their slots
  Steps(1);
  // With no speed of his own the soldier can only keep up because the centre carries him.
  world.Run("move:SetSpeed(0.1) move:SetSoldierSpeed(0)");
  Steps(2);
  EXPECT_EQ(soldier->Position(), centre->Position() - Vector3(1, 0, 0));

  world.Run("move:StartMove(1, way, {V(1, 0, 1), V(1, 0, 1)}, 3, 0) move:SetMoveType(0)");
  // Two equal points give no direction, so the heading stays at 90 degrees about y, whose
  // quaternion has 0.71 in y and w.
  EXPECT_EQ(world.Run("return ('%.2f %.2f %.2f %.2f'):format(move:GetTargetRotation())"), "0.00 0.71 0.00 0.71");
  EXPECT_EQ(soldiers->Position(), Vector3());
  // Leaving the centre must not move the soldier in the world, although his parent changes.
  EXPECT_EQ(soldier->Position(), centre->Position() - Vector3(1, 0, 0));
  EXPECT_EQ(world.Run("return V(move:GetSoldierPosXYZ(1)) == centre.position"), "True") << "his model is still loading";
}

// Runs every action from inside every callback, where the update is still in the middle of its
// work on the same move. Each hook clears the table first, so its action happens once.
TEST_F(March, CallbacksMayDoAnythingToTheMove) {
  for (const std::string hook : {"step", "arrival", "soldier", "turn"}) {
    for (const char* action :
         {"move:StopMove()", "move:UnInit()", "move:ClearSoldierObjList()", "move:ClearLayoutFollowPoint()",
          "move:StartMove(1, {}, {V(0, 0, 0), V(0, 0, 1)}, 1, 0)", "ArmyMoveMgr.Instance():RemoveArmyMove(move)"}) {
      // The centre is put back each round, as the last action may have moved or turned it.
      centre->SetLocalPosition({2, 0, 1});
      centre->SetLocalEuler({0, 90, 0});
      world.Run(
          "move = Make() AddSoldiers() move:SetCurLayout(0, 4) move:StartMove(2, way, way, 3, 0) called = false hooks "
          "= {" +
          hook + " = function() hooks, called = {}, true " + action + " end}");
      Steps(12);
      EXPECT_EQ(world.Run("return called"), "True") << hook << action;
      // Without this the next round would also update the moves left from this one.
      ArmyMoveMgr::Instance()->Reset();
    }
  }
  EXPECT_THAT(world.log.Texts(), testing::IsEmpty());

  centre->SetLocalPosition({2, 0, 1});
  world.Run(
      "move = Make() move:StartMove(2, way, way, 3, 0) hooks.step = function() hooks = {} move:StartMove(1, way, way, "
      "3, 0) end");
  // The first step stands on the last point. The order given in the callback then holds from the
  // next step on: back towards (2, 0, 0), first to 0.2 and then onto it.
  EXPECT_EQ(Steps(3), "2,1 2,0.2 2,0 ");
}

TEST_F(March, TheManagerRecyclesMovesAndGoesOnAfterErrors) {
  // Both moves push the same centre. The one made inside the callback is still stepped in the same
  // update, so one step shows 0.8 and 1.6, despite the error raised in between.
  world.Run(R"(move = Make() move:StartMove(1, way, way, 3, 0)
               hooks.step = function() hooks = {} other = Make() other:StartMove(1, way, way, 3, 0) error("no") end)");
  EXPECT_EQ(Steps(1), "0.8,0 1.6,0 ");
  EXPECT_EQ(world.log.Texts(Engine::LogType::Exception).size(), 1u);
  world.Run(
      "local all = ArmyMoveMgr.Instance() move:SetUpdate(false) all:RemoveArmyMove(move) all:RemoveArmyMove(move)");
  EXPECT_EQ(Steps(1), "2,0 ");
  // Removing a move twice must put it up for reuse only once, or both new moves would be the same
  // object.
  EXPECT_EQ(world.Run("return Make() == move and Make() ~= move and not move:IsDeleted()"), "True");
  world.Run("other:StopMove() move:StartMove(2, way, way, 3, 0)");
  // The move was switched off before it was removed, and it steps again now, so reuse has turned
  // its updating on.
  EXPECT_EQ(Steps(1), "2,0.8 ");
  Engine::DestroyNow(centre);
  // Moves whose centre is destroyed go quiet without raising a further error.
  EXPECT_EQ(Steps(2), "");
  EXPECT_EQ(world.log.Texts(Engine::LogType::Exception).size(), 1u);
}

TEST_F(March, ScriptsMayStepSoldiersAndConvertPlacesThemselves) {
  centre->Parent()->SetLocalPosition({10, 0, 0});
  centre->SetLocalEuler({0, 90, 0});
  // The map lies at x = 10 and the centre faces x, so the slot one ahead is at (11, 0, 0). From 10
  // the soldier goes 0.5 in 0.1 seconds, and from 10.8 he goes 0.18. Nearness ignores height, as 5
  // above the slot still counts as there. SetTransPos returns the place in the other space: local
  // 1 is 11 in the world, and world 1 is -9 locally.
  EXPECT_EQ(world.ErrorOf(R"(local Util = WorldMarchRoadUtil
    assert(not Util.UpdateSoldierPos(V(0, 0, 1), centre, soldier, false, 1, 0.1, 2, 0) and soldier.position == V(10.5, 0, 0))
    local isThere, place, own = Util.UpdateSoldierPosNew(V(0, 0, 1), centre, V(10.8, 0, 0), false, 1, 0.1, -1, 10, soldier)
    assert(not isThere and place == V(10.98, 0, 0) and own == V(0.98, 0, 0))
    assert(Util.UpdateSoldierPosNew(V(0, 0, 1), centre, V(10.995, 5, 0), false, 1, 0.1, -1, 10, nil))
    assert(not Util.UpdateSoldierPosNew(V(0, 0, 1), centre, V(11, 0, 0), true, 1, 0.1, -1, 10, nil))

    local first, second = Util.SetTransPos(centre, 1, 2, 3, true), Util.SetTransPos(centre, 1, 2, 3, false)
    assert(first[1] == 11 and second[1] == -9 and Util.SetTransRot(nil, 1, 0, 0, 0, true)[4] == 1)
    assert(select(3, Util.SetTransPosNew(centre, 0, 0, 4, true)) == 4)
    assert(Util.TransformLocal2WorldPos(centre, 0, 0, 1) == V(11, 0, 4) and Util.TransformWorld2LocalPos(nil, 0, 0, 0) == V(1, 1, 1)))"),
            "");
  // Two of the calls above pass nil as the node, but only one of them logs.
  EXPECT_THAT(world.log.Texts(), testing::ElementsAre("WorldMarchUtil转换坐标错误!!!"));
}

TEST_F(March, ABattleAvatarStandsOnTheSideAwayFromTheEnemy) {
  auto& camera = *world.Make("camera")->Add<Engine::Camera>();
  // Each case is the enemy's place, the avatar's offset and the collider's angle. An enemy above
  // puts the avatar 2 below, and an enemy on the very same spot gives no side, so the offset is
  // zero.
  const std::tuple<Vector3, Vector3, float> cases[] = {
      {{0, 1, 5}, {0, -2, 0}, 90}, {{0, -1, 5}, {0, 2, 0}, 270}, {{0, 0, 5}, {}, 180}};
  for (const auto& [enemy, place, angle] : cases) {
    WorldMarchRoadUtil::UpdateBattleAvatarPosition(camera, {0, 0, 5}, enemy, *soldier, *collider, 2);
    EXPECT_EQ(soldier->LocalPosition(), place);
    // For the first case this is half of (0, -2, 5), which is (0, -1, 2.5).
    EXPECT_EQ(collider->Position(), (place + Vector3(0, 0, 5)) / 2);
    EXPECT_NEAR(collider->LocalEuler().z, angle, 0.01);
  }
}

TEST_F(March, AnItemOfTheUiLiesOverItsArmyWhicheverCameraShowsTheCanvas) {
  auto& scene = *world.Make("camera")->Add<Engine::Camera>();
  auto& ui = *world.Make("ui camera")->Add<Engine::Camera>();
  ui.isOrthographic = true;
  auto* canvas = world.MakeShown("canvas")->Add<Engine::Canvas>();
  canvas->SetMode(Engine::CanvasMode::BeforeCamera);
  Engine::Node* item = world.MakeShown("item", &canvas->GetNode());
  centre->SetPosition({1, 2, 20});
  const Vector3 pixel = scene.WorldToScreen(centre->Position());
  // Without a camera the item's position is already in pixels. With one it is a place in the world
  // that has to be projected before the two can be compared.
  for (Engine::Camera* camera : {static_cast<Engine::Camera*>(nullptr), &ui}) {
    canvas->SetCamera(camera);
    // The canvas gets a step to take up its new camera before the item is placed.
    world.Step();
    WorldMarchRoadUtil::UpdateItem2ScreenPos({item}, scene, *centre);
    const Vector3 place = camera ? camera->WorldToScreen(item->Position()) : item->Position();
    // Only x and y count, because depth differs between the two ways of showing the canvas.
    EXPECT_LT(Engine::Vector2::Distance(Engine::Vector2(place), Engine::Vector2(pixel)), 0.01f);
  }
}

}  // namespace
