#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/battle/UnitWalk.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "core/json/JSONObject.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"

// One frame of a battle, and whole battles without a view.

namespace {

// Only the first wave has a time limit. Two sides that cannot hurt each other later on would fight for ever.
constexpr int32_t kLongestBattle = 60 * 60 * 60;  // frames: one hour
constexpr int32_t kLongestOnHookBattle = 24 * kLongestBattle;

// Longer than casts, bullets and timers know somebody who is gone.
constexpr int32_t kFramesBetweenSweeps = 60 * 60;

}  // namespace

void LogicBattleManager::Step(const FrameCallback& after_frame) {
  if (m_time.IsPaused()) return;
  FrameUpdate();
  mLogicCountDown.FrameUpdate();
  // The player ends a battle between two frames, unless it has ended by itself.
  m_player_inputs.ReplayEnd(CurrentFrame() - m_first_start_wave_time);
  if (after_frame) after_frame(*this);
}

void LogicBattleManager::FrameUpdate() {
  if (m_time.IsPaused()) return;
  if (m_first_start_wave) m_player_inputs.ReplayInputs(CurrentFrame() - m_first_start_wave_time + 1);
  // After the repeated inputs: live ones count toward the frame before, too.
  m_newUnits = m_battle_data.frame_calls = 0;
  mLogicFrameUpdateMgr.FrameUpdate();
  UpdateBuff();
  if (!m_first_start_wave) return;
  EndEndlessBattle();
  EndGivenUpBattle();
  if (IsOnHookBattle() && CurrentFrame() % kFramesBetweenSweeps == 0) SweepRetired();
}

// A tick can kill and summon, which sorts the side again. It can even make the next wave current. The walks go over
// those who stood there when they began.
void LogicBattleManager::UpdateBuff() {
  for (const bool is_player : {true, false}) {
    for (LogicCharacter* character : UnitWalk(*this, {is_player})) {
      if (character->is_paused) continue;
      const std::vector<BSMBuffBase*>& buffs = character->m_card->buff_list;
      for (size_t index = buffs.size(); index-- > 0 && index < buffs.size();) {
        BSMBuffBase* buff = buffs[index];
        buff->OnFrameUpdate();
        const bool has_run_out = buff->duration_type == BSMEffectDurationType::Delay && buff->duration < 1;
        if (buff->to_be_deleted || has_run_out) m_rules->RemoveBuff(buff, character, false);
      }
    }
  }
}

void LogicBattleManager::EndEndlessBattle() {
  // On-hook battles go on until the player leaves, which nobody does when there is only a computer.
  const bool has_player = !mInput->skip_show && (!m_skip_show || m_player_inputs.HasEndToCome());
  const int32_t longest = IsOnHookBattle() && has_player ? kLongestOnHookBattle : kLongestBattle;
  if (CurrentFrame() - m_first_start_wave_time >= longest) action_time_out();
}

void LogicBattleManager::GiveUp(std::string_view what, const RPGBattleSkill* skill, std::string_view does) {
  if (IsGivenUp()) return;
  const std::string cause = skill ? "the skill " + skill->skill_id : "a skill or a buff";
  m_reasonToGiveUp = Engine::Format("{0}: {1} {2}", what, cause, does);
}

void LogicBattleManager::EndGivenUpBattle() {
  if (!IsGivenUp() || m_battle_end) return;
  LogMistake("The battle is lost, because " + m_reasonToGiveUp);
  BattleEnd(false, EnumRPGBattleResult::Defeated, true);
}

std::unique_ptr<LogicBattleManager> LogicBattleManager::MakeHidden(std::shared_ptr<RPGBattleInput> input) {
  if (const auto fault = FindFault(*input)) throw Engine::FormatError(*fault);
  // The view that is plugged in belongs to another battle.
  auto battle = std::make_unique<LogicBattleManager>(BattleView::None());
  battle->LogName = StaticLogName;
  battle->SetUp(std::move(input), "");
  battle->m_skip_show = true;
  return battle;
}

void LogicBattleManager::PlayToEnd(const FrameCallback& after_frame) {
  FirstStartCurWave();
  m_player_inputs.ReplayEnd(0);
  while (!m_battle_end) Step(after_frame);
}

std::unique_ptr<LogicBattleManager> LogicBattleManager::PlayHidden(std::shared_ptr<RPGBattleInput> input,
                                                                   const FrameCallback& after_frame) {
  auto battle = MakeHidden(std::move(input));
  battle->PlayToEnd(after_frame);
  return battle;
}

std::unique_ptr<LogicBattleManager> LogicBattleManager::PlayRecord(std::shared_ptr<RPGBattleInput> input,
                                                                   const RPGBattleEndDataModel& record) {
  auto battle = MakeHidden(std::move(input));
  battle->m_player_inputs.Repeat(record);
  battle->m_player_inputs.RepeatEnd(record);
  battle->PlayToEnd(nullptr);
  return battle;
}

void LogicBattleManager::CalculateResult(std::string_view input_str, std::string_view log_name,
                                         JSONObject& battle_result) {
  StaticLogName = log_name;
  auto input = std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(input_str));
  battle_result = *PlayHidden(std::move(input))->BattleResult;
}
