#include "cardbattle/sim/battle/BattleEnding.h"

#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "core/json/JSONObject.h"

using enum EnumRPGBattleResult;

// -- Deaths

void BattleEnding::HandleCharacterDie(LogicCharacter* character) {
  if (m_battle.IsOnHookBattle()) return;
  if (character->m_card->is_player) {
    if (m_battle.GetLeftCharacters(false, true).empty()) BattleEnd(false, Defeated, false);
  } else if (CheckCharacterDieBattleEnd(character) || m_battle.GetRightCharacters(false, true).empty()) {
    WaveEnd();
  }
}

void BattleEnding::AddCurWaveDieCharacter(LogicCharacter* character) {
  m_battle.m_cur_wave_die_character.push_back(character);
}

void BattleEnding::RemoveCurWaveDieCharacter(LogicCharacter* character) {
  std::erase(m_battle.m_cur_wave_die_character, character);
}

bool BattleEnding::CheckCharacterDieBattleEnd(const LogicCharacter* character) const {
  return m_battle.m_battle_type == EnumRPGBattleType::UndergroundCardBattle && character->m_card->IsUndergroundBoss();
}

// -- Waves

void BattleEnding::WaveEnd() {
  if (m_battle_end) return;  // what clears the field after the battle may still kill
  if (m_battle.m_cur_right_wave == m_battle.m_right_waves) return BattleEnd(true, Win, false);

  StopCountDown();
  if (m_battle.m_skip_show) m_battle.AnyView().InitCountDown();
  m_battle.m_cur_right_wave_character = &m_battle.m_right_character.at(m_battle.m_cur_right_wave++);
  m_battle.m_battle_data.enemy_list = m_battle.m_cur_right_wave_character;

  m_battle.m_wave_end = true;
  for (LogicCharacter* character : m_battle.GetLeftCharacters(false, false)) PutToRest(character);
  const int32_t wave = m_battle.m_cur_right_wave;
  m_battle.TriggerRightCharacterMainArtifactBuff();
  if (m_battle.m_cur_right_wave != wave || m_battle_end) return;  // that has killed the new wave at once
  m_battle.AnyView().WaveEnd(false);
  m_battle.StartCurWave();
}

void BattleEnding::SetLeftCharactersWaveEnd() {
  for (LogicCharacter* character : m_battle.GetLeftCharacters(false, false)) character->WaveEnd();
}

void BattleEnding::PutToRest(LogicCharacter* character) {
  character->m_need_break = true;
  character->SwitchState(EnumCharacterState::WaveOrBattleEnd);
  character->StopCurMove();
}

// -- The time limit

void BattleEnding::StartCountDown() {
  if (!m_battle.IsOnHookBattle()) m_battle.mLogicCountDown.StartCountDown();
}

void BattleEnding::StopCountDown() {
  m_battle.mLogicCountDown.StopCountDown();
}

void BattleEnding::action_time_out() {
  if (!m_battle.View().IsTest()) BattleEnd(false, TimeOut, false);
}

// -- The end

void BattleEnding::action_end_battle() {
  BattleEnd(false, Quit, false);
}

void BattleEnding::BattleEnd(bool is_win, EnumRPGBattleResult result_type, bool need_to_end_immediately) {
  if (m_battle_end) return;
  if (m_battle.m_battle_type == EnumRPGBattleType::AllianceHunt) {
    is_win = true;
    if (result_type != Quit && result_type != ChallengeAgain) result_type = Win;
  }
  m_is_win = is_win;
  m_result_type = result_type;
  // It may show a hidden battle again, so that the player sees the end of one that was skipped.
  if (const auto call_back = std::exchange(m_battle_end_call_back, nullptr)) call_back();

  StopBattle();
  m_result_record = m_battle.BuildBattleEndDataModel(is_win, result_type);
  m_battle.BattleResult = std::make_shared<JSONObject>(m_battle.BuildBattleResultJSONObject(is_win, result_type));
  if (m_battle.m_skip_show) return;

  BringAllToRest();
  const bool is_skipped = m_battle.m_skip_battle;
  const bool has_no_time = is_skipped && (m_battle.m_battle_type == EnumRPGBattleType::Arena ||
                                          m_battle.m_battle_type == EnumRPGBattleType::Expedition);
  const fp most_time = has_no_time ? fp::_0 : fp(RPGBattleConfig::GetConfig().battle_end_last_most_time);
  m_most_battle_end_time_id =
      m_battle.mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(most_time), [this] { ForceAllToRest(); });
  if (need_to_end_immediately || is_skipped) ForceAllToRest();
}

// From here on nothing counts any more.
void BattleEnding::StopBattle() {
  if (m_result_type == Quit) m_quit_battle_duration = m_battle.CurrentFrame() - m_battle.m_first_start_wave_time;
  m_battle.StopRecordQuitBattle();
  m_battle.mSkillPlayerMgr->SetDamageEnable(false);
  if (!m_battle.m_is_pve) {
    m_battle.m_whole_speed_up->EndFrameUpdate();
    m_battle.m_whole_speed_up->StopSpeedUp();
  }
  m_battle.m_has_first_enter_atk_state_player = false;
  NeedToStop = false;
  m_battle.AddNoDamage();
  m_battle.SetTimeScale(fp::_1);
  m_battle.View().SetTimeScale(1.0f);
  m_battle.View().ReleaseMusic();
  if (m_battle.m_battle_type == EnumRPGBattleType::Maze && m_result_type == TimeOut) {
    SetCharacterListDead(m_battle.m_cur_left_wave_character);
  }
  m_battle_end = true;
  StopCountDown();
}

void BattleEnding::BringAllToRest() {
  const CharacterList winners = m_battle.GetCharacters(m_is_win, false);
  const CharacterList losers = m_battle.GetCharacters(!m_is_win, false);
  const bool is_challenge_again = m_result_type == ChallengeAgain;
  m_units_to_rest = static_cast<int32_t>(winners.size() + losers.size());
  for (LogicCharacter* loser : losers) {
    RestAfterSkill(loser, false);
    m_battle.Rules().ClearAllBuff(loser, true, true, is_challenge_again);
  }
  waitResult = true;
  KillAllMove();
  const bool is_announced_now = is_challenge_again || winners.empty();
  for (LogicCharacter* winner : winners) {
    if (!is_announced_now) RestAfterSkill(winner, true);
    m_battle.Rules().ClearAllBuff(winner, true, true, true);
  }
  if (!is_announced_now) return;
  ForceStopCurrentSkill();
  SetAllNeedBreak();
  SetAllCharacterSharderNormal(true);
  SetAllCharacterIdle();
  BattleEnd2();
}

void BattleEnding::RestAfterSkill(LogicCharacter* character, bool is_winner) {
  const auto rest = [this, character, is_winner] {
    PutToRest(character);
    if (is_winner && play_win_anim) m_battle.View().Play(character, UnitCue::ShowActionTwice);
    if (--m_units_to_rest == 0) BattleEnd2();
  };
  character->WaitUntil([character] { return !character->IsPlayingSkill(); }, rest);
}

// Ends every cast, and with that everything that the announcement waits for.
void BattleEnding::ForceAllToRest() {
  ForceStopCurrentSkill();
  SetAllNeedBreak();
  SwitchAllState(EnumCharacterState::WaveOrBattleEnd, true, true);
}

void BattleEnding::BattleEnd2() {
  if (!std::exchange(waitResult, false)) return;
  if (m_most_battle_end_time_id != -1) {
    m_battle.mLogicFrameTimer->RemoveDelayFrame(std::exchange(m_most_battle_end_time_id, -1));
  }
  m_battle.mLogicExcuteBattleEnd.ExcuteAllWhenBattleEnd();
  m_battle.View().BattleEnd(m_is_win, m_result_record, m_result_type);
}

// -- What is done to everybody

void BattleEnding::StopAllCharacter() {
  for (LogicCharacter* character : m_battle.GetBothSides()) character->m_need_stop = true;
}

void BattleEnding::StopAllCharacterHud() {
  for (LogicCharacter* character : m_battle.GetBothSides()) m_battle.View().Play(character, UnitCue::PauseHud);
}

void BattleEnding::RestartAllCharacterHud() {
  for (LogicCharacter* character : m_battle.GetBothSides()) m_battle.View().Play(character, UnitCue::RestartHud);
}

void BattleEnding::ForceStopCurrentSkill() {
  m_battle.ForEachAlive([](LogicCharacter* character) { character->StopCastCurrentSkill(EnumStopSkillType::ByForce); });
}

void BattleEnding::SwitchAllState(EnumCharacterState state, bool is_left, bool is_right) {
  for (const auto& [is_player, is_chosen] : {std::pair(true, is_left), std::pair(false, is_right)}) {
    if (!is_chosen) continue;
    for (LogicCharacter* character : m_battle.GetCharacters(is_player, true)) {
      if (!character->m_card->is_dead) character->SwitchState(state);
      if (state == EnumCharacterState::WaveOrBattleEnd) character->m_need_break = true;
    }
  }
}

void BattleEnding::SetAllNeedBreak() {
  m_battle.ForEachAlive([](LogicCharacter* character) { character->m_need_break = true; });
}

void BattleEnding::KillAllMove() {
  m_battle.ForEachAlive([](LogicCharacter* character) { character->StopCurMove(); });
}

void BattleEnding::SetCharacterListDead(const CharacterList& characters) {
  for (const LogicCharacter* character : characters) {
    character->m_card->m_real_cur_hp = 0;
    character->m_card->is_dead = true;
  }
}

void BattleEnding::SetAllCharacterSharderNormal(bool battle_end) {
  for (LogicCharacter* character : m_battle.GetBothSides()) character->NormalSelf(battle_end);
}

void BattleEnding::SetAllCharacterIdle() {
  for (LogicCharacter* character : m_battle.GetBothSides()) m_battle.View().Play(character, UnitCue::Idle);
}
