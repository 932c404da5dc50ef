/*
 * Measures the fight simulation without views: its speed against real time, its growth with the
 * number of monsters, the cost of its state hash and the memory that skill uses leave behind.
 * Melee builds a stage from test tables, starts it, reports the map as loaded and adds the
 * monsters, in that order, then runs it a while. After that the benchmarks step it through Run, or
 * push their own commands before each FixedUpdate.
 */
#include <malloc.h>

#include "fightgame/sim/TestTables.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "support/Compare.h"

namespace MavoGame {
namespace {

constexpr int kMeasuredFrames = 200;

// Four heroes, three of them teammates that shoot, among monsters that run to the leader and strike once a second. The
// leader walks in circles, so they keep running. Nobody dies.
class Melee {
 public:
  explicit Melee(int32_t monsters) {
    TestTables rows;
    rows.Map().m_createPos = {128, 128};
    rows.Hero(2).FollowPos1 = {3, 0, -3};
    rows.Learn(2, rows.Skill(2).Id, 0);
    rows.Flight(2, 30);
    rows.Skill(2).MaxRange = 20;
    rows.Ai(1);
    // About a billion hit points, so that no blow ends the fight; 1 << 30 still fits in 32 bits.
    // The leader gets as many below.
    rows.Monster(1).lMaxHp = 1 << 30;
    stage = FightStage::Create(rows.tables, m_host, StageView::None());
    stage->Start(StartRecord({PlayerOf(7), PlayerOf(8, 2, true), PlayerOf(9, 2, true), PlayerOf(10, 2, true)}),
                 {.localActorId = 7});
    stage->MapLoaded();
    stage->Shots().BeginShot();
    leader = stage->Players().GetMaster();
    leader->SetPropNum(CREATURE_PROPID_HPMAXCUR, 1 << 30);
    leader->SetHp(1 << 30);
    for (int32_t index = 0; index < monsters; ++index) {
      // Spread around the leader at distances from 8 to 27: monster 21 stands at angle 777 and
      // distance 9.
      stage->Map().CreateMonster(1, leader->GetPos() + CAlgo::DirOfAngle(index * 37) * (8 + index % 20), 0);
    }
    // The opening frames run here, outside the measurement.
    Run(kMeasuredFrames);
  }

  void Run(int frames) {
    while (frames-- > 0) {
      // At frame 10 the angle is 40, at frame 20 it is 80, and so on round the circle. The command
      // is pushed before the update of its frame.
      if (stage->Frame() % 10 == 0)
        leader->PushCommand(CmdFspLogicMove(CAlgo::DirOfAngle(stage->Frame() * 4), MoveEnum::eFront));
      stage->FixedUpdate();
    }
  }

  std::shared_ptr<FightStage> stage;
  CMasterPlayer* leader = nullptr;

 private:
  StageHost m_host;
};

void FightFrames(benchmark::State& state) {
  Melee melee(100);
  for (auto _ : state) melee.Run(kMeasuredFrames);
  const double playedSeconds = static_cast<double>(state.iterations()) * kMeasuredFrames * EGameFSP::clientFrameScTime;
  // A rate is divided by the time measured, so 20 played seconds in 2 would show as 10.
  state.counters["times real time"] = {playedSeconds, benchmark::Counter::kIsRate};
}
BENCHMARK(FightFrames);

void FightWithTenTimesTheMonsters(benchmark::State& state) {
  Melee many(1000), few(100);
  // Cost that grows in step with the monsters would give about 10, and cost that grows with their
  // square about 100.
  Compare(
      state, "1000 / 100", [&] { many.Run(kMeasuredFrames); }, [&] { few.Run(kMeasuredFrames); });
}
BENCHMARK(FightWithTenTimesTheMonsters)->UseManualTime();

void FightStateHash(benchmark::State& state) {
  Melee melee(100);
  // The stage stands still while it is hashed, once for each frame that the other side plays.
  const auto hash = [&] {
    for (int frame = 0; frame < kMeasuredFrames; ++frame) benchmark::DoNotOptimize(melee.stage->StateHash());
  };
  Compare(state, "hash / frame", hash, [&] { melee.Run(kMeasuredFrames); });
}
BENCHMARK(FightStateHash)->UseManualTime();

// The commands are pushed, not sent, so no frame is recorded.
void FightMemoryOfSkillUses(benchmark::State& state) {
  for (auto _ : state) {
    Melee melee(1);
    melee.stage->SetSwitches({.cooldowns = false});
    const CMonster* monster = melee.stage->Monsters().Get(1);
    const auto bytesAfter = [&](int uses) {
      while (uses-- > 0) {
        // Skills 2 and 1 take turns, as uses has already been counted down here.
        melee.leader->PushCommand(CmdFspLogicSendSkill(1 + uses % 2, monster, monster->GetPos(), Vector2d::up));
        melee.stage->FixedUpdate();
      }
      return static_cast<double>(mallinfo2().uordblks);
    };
    // The first 1000 uses let containers grow to their working size; what the next 99,000 add is
    // growth that goes on.
    const double early = bytesAfter(1000);
    state.counters["bytes more after 100,000"] = bytesAfter(99000) - early;
  }
}
BENCHMARK(FightMemoryOfSkillUses)->Iterations(1);

}  // namespace
}  // namespace MavoGame
