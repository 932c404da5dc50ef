#pragma once

#include <cstdint>

namespace MavoGame {

class FightStage;
struct GameShotCSV;

// "No monster" means no group of the shot and no living killable monster of any shot. The timed kinds take the
// milliseconds from the shot's first argument.
enum class ConditionalTypeId {
  Default,  // always, like every unknown id
  DurationTime,
  NoMonster,
  NoMonsterOrDurationTime,
  NoMonsterAndLimitDuration,
  NoMapAreaObj,  // none is shown
  NoOilDrum,
  NoTreasureChest,
  WaitTrigger = 100  // until GameShotMgr::SetWaitTrigger(false)
};

// When a shot is complete.
struct ShotCondition {
  // Starts its clock. A timed kind without its argument is logged, and holds at once.
  static ShotCondition Create(FightStage& stage, const GameShotCSV& shot);
  bool IsMathConditional(FightStage& stage) const;

  ConditionalTypeId TypeId = ConditionalTypeId::Default;
  int32_t ShotId = 0;
  int32_t startTime = 0;  // a frame
  int32_t conditionalDurationTime = 0;
};

}  // namespace MavoGame
