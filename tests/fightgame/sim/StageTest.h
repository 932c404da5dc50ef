/*
 * Gives the stage tests a fixture that builds a running stage from the test tables and drives it
 * frame by frame. A test edits tables, switches, mapId or grid first, then calls Start, which
 * takes the stage through creation, map loading and the first shot; after that Step advances it,
 * and host, view and log show what happened. A second Start builds a fresh stage, but the earlier
 * records stay until the test clears them.
 */
#pragma once

#include <gmock/gmock.h>

#include "fightgame/sim/RecordingPorts.h"
#include "fightgame/sim/TestTables.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "support/LogCapture.h"

namespace MavoGame {

using testing::ElementsAre;
using testing::IsEmpty;

// A solo stage on the test tables, which a test changes before Start. Player 7 is local.
class StageTest : public testing::Test, public TestTables {
 protected:
  // Loaded, under control and in its first shot.
  void Start(std::vector<PlayerData> players = {PlayerOf(7)}) {
    stage = FightStage::Create(tables, host, view);
    // A failed ASSERT leaves only Start, not the test, and hero then keeps its former value, null
    // the first time.
    ASSERT_TRUE(stage->Start(StartRecord(std::move(players), 0, mapId), {.localActorId = 7, .switches = switches}));
    stage->MapLoaded(grid);
    stage->Shots().BeginShot();
    hero = stage->Players().GetMaster();
  }
  void Step(int frames = 1) {
    while (frames-- > 0) stage->FixedUpdate();
  }
  // The frames, of the next so many, in which the value changes.
  template <class Read>
  std::vector<int32_t> FramesThatChange(int frames, const Read& read, const std::function<void()>& beforeEach = {}) {
    std::vector<int32_t> changes;
    while (frames-- > 0) {
      // Read ahead of beforeEach, so that a change made by that call itself counts for the coming
      // frame.
      const auto before = read();
      if (beforeEach) beforeEach();
      Step();
      if (read() != before) changes.push_back(stage->Frame());
    }
    return changes;
  }

  CMonster& Spawn(int32_t monsterId, double x, double y) {
    return *stage->Map().CreateMonster(monsterId, {x, y}, 0, 0, {}, 2, 2);
  }
  void Walk(Vector2d dir) { hero->SendMoveMessage({dir, MoveEnum::eFront}); }
  void Use(int32_t skillId, const CCreature& target) {
    hero->SendSkill(skillId, target.GetPos(), hero->DirTo(target), &target);
  }
  // From the hero's own place.
  void Shoot(int32_t skillId, Vector2d dir = Vector2d::up) { hero->SendSkill(skillId, hero->GetPos(), dir, nullptr); }

  // In a grid of 64 × 64 cells.
  void Block(int32_t x, int32_t y) {
    // Four cells share a byte: cell (63, 63) falls in byte 4 + 4095 / 4 = 1027, the last of 1028.
    grid.resize(4 + 32 * 32);
    grid[0] = 32;
    grid[4 + (y + x * 64) / 4] |= 2 << y % 4;
  }

  static RecordingThingView& ViewOf(const CObject& obj) { return static_cast<RecordingThingView&>(*obj.GetMtBase()); }
  static double X(const CObject& obj) { return FixedMath::ToDouble(obj.GetPos().x); }
  static double Y(const CObject& obj) { return FixedMath::ToDouble(obj.GetPos().y); }
  int64_t Logged(std::string_view part) const {
    return std::ranges::count_if(log.Texts(), [&](const std::string& line) { return line.find(part) != line.npos; });
  }

  LogCapture log;
  RecordingHost host;
  RecordingStageView view;
  StageSwitches switches;
  Engine::Bytes grid;
  // Declared after host and view, so it is destroyed before them.
  std::shared_ptr<FightStage> stage;
  CMasterPlayer* hero = nullptr;
};

}  // namespace MavoGame
