/*
 * Decides when a shot is complete. GameShotMgr has Create build the condition as the shot starts,
 * which notes the frame, and asks IsMathConditional once the start events have completed. Timed
 * kinds measure from that frame; the others look at what the stage still holds. An unknown kind or
 * a missing time is logged and holds at once, so the row can't block the shots behind it.
 */
#include "fightgame/sim/waves/Conditions.h"

#include "base/runtime/GameMistakes.h"
#include "engine/values/Text.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// Takes the first part that isn't empty: "|5000|7" gives 5000. If that part is no number, later
// ones aren't tried.
std::optional<int32_t> FirstArgument(const std::string& arguments) {
  for (std::string_view argument : Engine::Split(arguments, "|")) {
    if (!argument.empty()) return Engine::ReadInt32(argument);
  }
  return std::nullopt;
}

bool IsKnown(ConditionalTypeId type) {
  using enum ConditionalTypeId;
  return (type >= Default && type <= NoTreasureChest) || type == WaitTrigger;
}

}  // namespace

ShotCondition ShotCondition::Create(FightStage& stage, const GameShotCSV& shot) {
  using enum ConditionalTypeId;
  const auto type = static_cast<ConditionalTypeId>(shot.CompleteContionalId);
  if (!IsKnown(type)) {
    LogMistake("GameShot", "Stage {0}, shot {1}: the condition {2} is unknown, so the shot is over at once.",
               {shot.StageId, shot.WaveId, shot.CompleteContionalId});
  }
  ShotCondition condition{type, shot.WaveId, stage.Executor().GetCurrentFrameIndex()};
  if (type == WaitTrigger) stage.Shots().SetWaitTrigger(true);
  if (type != DurationTime && type != NoMonsterOrDurationTime && type != NoMonsterAndLimitDuration) return condition;

  const std::optional<int32_t> duration = FirstArgument(shot.CompleteArg);
  if (!duration) {
    LogMistake("GameShot", "Stage {0}, shot {1}: the condition needs a time in milliseconds.",
               {shot.StageId, shot.WaveId});
    return {};
  }
  // With 0, NoMonsterOrDurationTime gets INT32_MAX, which elapsed can't exceed, so clearing alone
  // ends the shot. DurationTime keeps its 0.
  condition.conditionalDurationTime = *duration < 1 && type != DurationTime ? INT32_MAX : *duration;
  return condition;
}

bool ShotCondition::IsMathConditional(FightStage& stage) const {
  const int32_t elapsed = (stage.Executor().GetCurrentFrameIndex() - startTime) * kFrameMs;
  // A group between two spawns has monsters to come; without the first test, killing the early
  // ones would end the shot.
  const auto isCleared = [&] {
    return !stage.Spawners().IsExistGroupInShot(ShotId) && !stage.Monsters().IsExistMonster();
  };
  switch (TypeId) {
    case ConditionalTypeId::DurationTime:
      // Strictly longer: at elapsed 1000 a duration of 1000 doesn't hold here yet, while
      // NoMonsterAndLimitDuration accepts it.
      return elapsed > conditionalDurationTime;
    case ConditionalTypeId::NoMonster:
      return isCleared();
    case ConditionalTypeId::NoMonsterOrDurationTime:
      return elapsed > conditionalDurationTime || isCleared();
    case ConditionalTypeId::NoMonsterAndLimitDuration:
      return elapsed >= conditionalDurationTime && isCleared();
    case ConditionalTypeId::NoMapAreaObj:
      return !stage.Areas().IsExistShowMapAreaObj();
    case ConditionalTypeId::NoOilDrum:
      return !stage.Monsters().IsExistOilDrun();
    case ConditionalTypeId::NoTreasureChest:
      return !stage.Monsters().IsExistTreasureChest();
    case ConditionalTypeId::WaitTrigger:
      return !stage.Shots().WaitTrigger();
    default:
      return true;
  }
}

}  // namespace MavoGame
