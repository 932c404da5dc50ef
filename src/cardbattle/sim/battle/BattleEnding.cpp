/*
 * Decides when a wave or the battle is over and brings the units to rest. A death leads to WaveEnd
 * or BattleEnd, and WaveEnd either starts the next wave or ends the battle as won. BattleEnd stops
 * the simulation first and then builds the results; a hidden battle is finished there. In a shown
 * one, units rest as their casts finish, counted by m_unitsToRest, or a timer forces them, until
 * BattleEnd2 announces the result. m_battle_end keeps later deaths and time-outs from ending the
 * battle again.
 */
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "core/json/JSONObject.h"

using enum EnumRPGBattleResult;

// -- Deaths

void LogicBattleManager::HandleCharacterDie(LogicCharacter* character) {
  // Only the side of the dead unit is examined. If the last units of both sides fall together in
  // the last wave, the death handled first decides the result. A fallen underground boss ends its
  // wave even while other enemies stand.
  if (IsOnHookBattle()) return;
  if (character->m_card->is_player) {
    if (GetLeftCharacters(false, true).empty()) BattleEnd(false, Defeated, false);
  } else if (CheckCharacterDieBattleEnd(character) || GetRightCharacters(false, true).empty()) {
    WaveEnd();
  }
}

// Its units have started without HP, or its last hope, a revival, has failed.
void LogicBattleManager::EndEmptyWave(int32_t wave) {
  // The caller names the wave it meant, so a late call does nothing once the battle has moved on.
  // The left side is tested first: if both are empty, the battle is lost.
  if (m_cur_right_wave != wave || IsOnHookBattle()) return;
  if (GetLeftCharacters(false, true).empty()) {
    BattleEnd(false, Defeated, false);
  } else if (GetRightCharacters(false, true).empty()) {
    WaveEnd();
  }
}

void LogicBattleManager::AddCurWaveDieCharacter(LogicCharacter* character) {
  m_cur_wave_die_character.push_back(character);
}

void LogicBattleManager::RemoveCurWaveDieCharacter(LogicCharacter* character) {
  // Removes every entry of the unit, and does nothing if it has none.
  std::erase(m_cur_wave_die_character, character);
}

bool LogicBattleManager::CheckCharacterDieBattleEnd(const LogicCharacter* character) const {
  return m_battle_type == EnumRPGBattleType::UndergroundCardBattle && character->m_card->IsUndergroundBoss();
}

// -- Waves

void LogicBattleManager::WaveEnd() {
  if (m_battle_end) return;  // what clears the field after the battle may still kill
  // Waves count from 1, so in a battle of three the end of wave 3 is the win.
  if (m_cur_right_wave == m_right_waves) return BattleEnd(true, Win, false);

  StopCountDown();
  if (m_skip_show) AnyView().InitCountDown();
  // The number of the current wave is also the index of the next one. At the end of wave 1 this
  // takes index 1, the second list, and the number becomes 2.
  m_cur_right_wave_character = &m_right_character.at(m_cur_right_wave++);
  m_battle_data.enemy_list = m_cur_right_wave_character;

  m_wave_end = true;
  for (LogicCharacter* character : GetLeftCharacters(false, false)) PutToRest(character);
  // The buff may kill the new wave and so enter WaveEnd again, which moves on and starts the
  // following wave itself. The remembered number reveals this; going on here would start a wave
  // twice.
  const int32_t wave = m_cur_right_wave;
  TriggerRightCharacterMainArtifactBuff();
  if (m_cur_right_wave != wave || m_battle_end) return;  // that has killed the new wave at once
  AnyView().WaveEnd(false);
  StartCurWave();
}

void LogicBattleManager::SetLeftCharactersWaveEnd() {
  for (LogicCharacter* character : GetLeftCharacters(false, false)) character->WaveEnd();
}

void LogicBattleManager::PutToRest(LogicCharacter* character) {
  character->m_need_break = true;
  character->SwitchState(EnumCharacterState::WaveOrBattleEnd);
  character->StopCurMove();
}

// -- The time limit

void LogicBattleManager::StartCountDown() {
  // Without a countdown an on-hook battle does not run out of time.
  if (!IsOnHookBattle()) mLogicCountDown.StartCountDown();
}

void LogicBattleManager::StopCountDown() {
  mLogicCountDown.StopCountDown();
}

void LogicBattleManager::action_time_out() {
  // In a test the limit passes without effect and the battle goes on.
  if (!View().IsTest()) BattleEnd(false, TimeOut, false);
}

// -- The end

void LogicBattleManager::action_end_battle() {
  BattleEnd(false, Quit, false);
}

bool LogicBattleManager::SkipToKnownEnd() {
  const bool is_great_arena = m_battle_type == EnumRPGBattleType::GreatArena;
  // Only these battles have an end that needs no simulation; for others, false tells the caller
  // that nothing was ended. A record takes its stored outcome, even in the great arena. An on-hook
  // battle that is no record ends with is_win false.
  if (!m_is_record && !is_great_arena && !IsOnHookBattle()) return false;
  BattleEnd(m_is_record ? m_is_win_already : is_great_arena && mFinalResult, Skip, false);
  return true;
}

void LogicBattleManager::BattleEnd(bool is_win, EnumRPGBattleResult result_type, bool need_to_end_immediately) {
  if (m_battle_end) return;
  // An alliance hunt counts as won however it ends. Defeated with false becomes Win with true,
  // while Quit and ChallengeAgain keep their type but also carry true.
  if (m_battle_type == EnumRPGBattleType::AllianceHunt) {
    is_win = true;
    if (result_type != Quit && result_type != ChallengeAgain) result_type = Win;
  }
  m_is_win = is_win;
  m_result_type = result_type;
  // It may show a hidden battle again, so that the player sees the end of one that was skipped.
  if (const auto call_back = std::exchange(m_battle_end_call_back, nullptr)) call_back();

  // This must come before the results are built, since it still changes the statistics, the quit
  // duration and, in a maze, the health of the units.
  StopBattle();
  m_result_record = BuildBattleEndDataModel(is_win, result_type);
  BattleResult = std::make_shared<JSONObject>(BuildBattleResultJSONObject(is_win, result_type));
  // Read after the callback, so a battle that it has made visible goes on to the resting phase.
  if (m_skip_show) return;

  BringAllToRest();
  const bool is_skipped = m_skip_battle;
  const bool has_no_time =
      is_skipped && (m_battle_type == EnumRPGBattleType::Arena || m_battle_type == EnumRPGBattleType::Expedition);
  // A skipped arena or expedition battle gets a limit of zero; others get the configured time for
  // their casts to finish.
  const fp most_time = has_no_time ? fp::_0 : fp(RPGBattleConfig::GetConfig().battle_end_last_most_time);
  m_most_battle_end_time_id =
      mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(most_time), [this] { ForceAllToRest(); });
  if (need_to_end_immediately || is_skipped) ForceAllToRest();
}

// From here on nothing counts any more.
void LogicBattleManager::StopBattle() {
  // If the current frame is 900 and the first wave started at 300, this stores 600. Other endings
  // leave the value alone.
  if (m_result_type == Quit) m_quit_battle_duration = CurrentFrame() - m_first_start_wave_time;
  m_player_inputs.StopRecordQuitBattle();
  mSkillPlayerMgr->SetDamageEnable(false);
  m_time.StopSkillCdSpeedUp();
  m_has_first_enter_atk_state_player = false;
  NeedToStop = false;
  m_statistics.AddNoDamage(m_cur_left_wave_character);
  // Goes through all the right waves, including those that were never reached.
  for (const CharacterList& wave : m_right_character) m_statistics.AddNoDamage(wave);
  m_time.SetTimeScale(fp::_1);
  View().SetTimeScale(1.0f);
  View().ReleaseMusic();
  if (m_battle_type == EnumRPGBattleType::Maze && m_result_type == TimeOut) {
    // Running out of time in a maze costs the player the whole current wave of units, and this
    // happens before the results read their health.
    SetCharacterListDead(m_cur_left_wave_character);
  }
  m_battle_end = true;
  StopCountDown();
}

void LogicBattleManager::BringAllToRest() {
  const CharacterList winners = GetCharacters(m_is_win, false);
  const CharacterList losers = GetCharacters(!m_is_win, false);
  const bool is_challenge_again = m_result_type == ChallengeAgain;
  // Counted before any wait is set up, so that a unit that rests at once cannot bring the count to
  // zero early. Two winners and three losers make 5.
  m_unitsToRest = static_cast<int32_t>(winners.size() + losers.size());
  for (LogicCharacter* loser : losers) {
    RestAfterSkill(loser, false);
    Rules().ClearAllBuff(loser, true, true, is_challenge_again);
  }
  waitResult = true;
  KillAllMove();
  // After a request to play again, or with nobody left to celebrate, the result is announced
  // without waiting. The losers' waits may still run later, but BattleEnd2 then finds waitResult
  // cleared.
  const bool is_announced_now = is_challenge_again || winners.empty();
  for (LogicCharacter* winner : winners) {
    if (!is_announced_now) RestAfterSkill(winner, true);
    Rules().ClearAllBuff(winner, true, true, true);
  }
  if (!is_announced_now) return;
  ForceStopCurrentSkill();
  SetAllNeedBreak();
  SetAllCharacterSharderNormal(true);
  SetAllCharacterIdle();
  BattleEnd2();
}

void LogicBattleManager::RestAfterSkill(LogicCharacter* character, bool is_winner) {
  // Runs once the unit no longer plays a skill. The last unit to rest, which takes the count from
  // 1 to 0, announces the result.
  const auto rest = [this, character, is_winner] {
    PutToRest(character);
    if (is_winner && play_win_anim) View().Play(character, UnitCue::ShowActionTwice);
    if (--m_unitsToRest == 0) BattleEnd2();
  };
  character->WaitUntil([character] { return !character->IsPlayingSkill(); }, rest);
}

// Ends every cast, and with that everything that the announcement waits for.
void LogicBattleManager::ForceAllToRest() {
  ForceStopCurrentSkill();
  SetAllNeedBreak();
  SwitchAllState(EnumCharacterState::WaveOrBattleEnd, true, true);
}

void LogicBattleManager::BattleEnd2() {
  // The first call clears the flag, so the count and the forced end cannot both announce the same
  // result.
  if (!std::exchange(waitResult, false)) return;
  // An id of -1 means that no timer is pending. Otherwise it is removed, so that it does not force
  // units to rest after the announcement.
  if (m_most_battle_end_time_id != -1) {
    mLogicFrameTimer->RemoveDelayFrame(std::exchange(m_most_battle_end_time_id, -1));
  }
  mLogicExcuteBattleEnd.ExcuteAllWhenBattleEnd();
  View().BattleEnd(m_is_win, m_result_record, m_result_type);
}

// -- What is done to everybody

void LogicBattleManager::StopAllCharacter() {
  for (LogicCharacter* character : GetBothSides()) character->m_need_stop = true;
}

void LogicBattleManager::StopAllCharacterHud() {
  for (LogicCharacter* character : GetBothSides()) View().Play(character, UnitCue::PauseHud);
}

void LogicBattleManager::RestartAllCharacterHud() {
  for (LogicCharacter* character : GetBothSides()) View().Play(character, UnitCue::RestartHud);
}

void LogicBattleManager::ForceStopCurrentSkill() {
  ForEachAlive([](LogicCharacter* character) { character->StopCastCurrentSkill(EnumStopSkillType::ByForce); });
}

void LogicBattleManager::SwitchAllState(EnumCharacterState state, bool is_left, bool is_right) {
  for (const auto& [is_player, is_chosen] : {std::pair(true, is_left), std::pair(false, is_right)}) {
    if (!is_chosen) continue;
    for (LogicCharacter* character : GetCharacters(is_player, true)) {
      // Dead units may be in this list. They keep their state but are still told to break, which
      // SetAllNeedBreak does for living units only.
      if (!character->m_card->is_dead) character->SwitchState(state);
      if (state == EnumCharacterState::WaveOrBattleEnd) character->m_need_break = true;
    }
  }
}

void LogicBattleManager::SetAllNeedBreak() {
  ForEachAlive([](LogicCharacter* character) { character->m_need_break = true; });
}

void LogicBattleManager::KillAllMove() {
  ForEachAlive([](LogicCharacter* character) { character->StopCurMove(); });
}

void LogicBattleManager::SetCharacterListDead(const CharacterList& characters) {
  for (const LogicCharacter* character : characters) {
    // Sets health and flag directly without going through HandleCharacterDie, so no further end of
    // the battle is set off.
    character->m_card->m_real_cur_hp = 0;
    character->m_card->is_dead = true;
  }
}

void LogicBattleManager::SetAllCharacterSharderNormal(bool battle_end) {
  for (LogicCharacter* character : GetBothSides()) character->NormalSelf(battle_end);
}

void LogicBattleManager::SetAllCharacterIdle() {
  for (LogicCharacter* character : GetBothSides()) View().Play(character, UnitCue::Idle);
}
