/*
 * Sets the speed at which the battle is shown and handles the player's pause and the standstill
 * around a unit in focus. The speed is the battle's own speed-up times the player's button, kept
 * as one scale and passed to the view. The pause stops the frame updates as a whole, while a focus
 * pauses single characters. Init must come first, because outside PvE the speed functions use the
 * object it makes.
 */
#include "cardbattle/sim/battle/BattleTime.h"

#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

constexpr int32_t kNormalSpeed = 10000;

}  // namespace

// -- Speed

void BattleTime::Init() {
  m_whole_speed_up = m_battle.Rules().MakeSpeedUp(&m_battle);
  // The callback keeps this pointer, so the object must not move or die while the speed-up can
  // still call. The new speed is ignored here because UpdateTimeScale reads it itself.
  m_whole_speed_up->ChangeCallback = [this](int32_t) { UpdateTimeScale(true); };
}

void BattleTime::SetTimeScale(fp time_scale) {
  if (!m_battle.m_battle_end) m_cur_time_scale = time_scale;
}

void BattleTime::UpdateTimeScale(bool use_btn_speed) {
  const bool speeds_up = !m_battle.m_is_pve && m_whole_speed_up->Started();
  // Both factors are per ten thousand: 15000 and 20000 multiply to 300000000, which divided by
  // 100000000 gives a scale of 3.
  const int64_t own = speeds_up ? m_whole_speed_up->CurrentSpeedUp() : kNormalSpeed;
  const int64_t button = use_btn_speed ? m_btn_speed_up : kNormalSpeed;
  // In one step: a division of two fp numbers wraps from the product 2³¹ on, and the battle would stand still.
  const fp time_scale = fp::FromRaw(own * button * fp::ONE / (kNormalSpeed * kNormalSpeed));
  SetTimeScale(time_scale);
  m_battle.View().ChangeTimeScale(time_scale.AsFloat());
  m_battle.View().SetAllCharacterPlaySpeed(time_scale.AsFloat());
}

void BattleTime::StartSkillCdSpeedUp() {
  if (m_battle.m_is_pve) return;
  m_whole_speed_up->StartFrameUpdate();
  m_whole_speed_up->StartSpeedUp();
}

void BattleTime::StopSkillCdSpeedUp() {
  if (m_battle.m_is_pve) return;
  m_whole_speed_up->EndFrameUpdate();
  m_whole_speed_up->StopSpeedUp();
}

void BattleTime::SetHudTimeScale() {
  m_battle.View().SetHudTimeScale(m_cur_time_scale.AsFloat());
}

void BattleTime::SetCountDownSpeed(float speed) {
  m_battle.mLogicCountDown.SetTimeSpeed(speed);
}

// -- The player's pause

void BattleTime::PauseCountDown() {
  m_battle.mLogicCountDown.Pause();
}

void BattleTime::ResumeCountDown() {
  m_battle.mLogicCountDown.Resume();
}

void BattleTime::Pause() {
  if (!m_is_paused) SetPaused(true);
}

void BattleTime::Resume() {
  // Done even when the battle is not paused, since PauseCountDown can stop the count-down alone.
  ResumeCountDown();
  if (m_is_paused) SetPaused(false);
}

void BattleTime::SetPaused(bool paused) {
  m_is_paused = paused;
  paused ? m_battle.mLogicFrameUpdateMgr.Pause() : m_battle.mLogicFrameUpdateMgr.Resume();
  for (LogicCharacter* character : m_battle.GetBothSides()) m_battle.View().Play(character, UnitCue::FollowPause);
}

// -- The focus of an ultimate

void BattleTime::PauseCharacterDisplayerNotInFocus() {
  m_battle.mLogicCountDown.PauseForFocus();
  m_battle.ForEachAlive([](LogicCharacter* character) {
    if (!character->m_in_focus) character->Pause();
  });
}

void BattleTime::ReleaseFocus() {
  // The unit that is done must have lost its m_in_focus before this call, or nothing resumes. With
  // two units in focus, the first release does nothing and the second wakes everybody.
  if (HasFocusCharacter()) return;
  m_battle.mLogicCountDown.ResumeAfterFocus();
  m_battle.View().SetTimeScale(m_cur_time_scale.AsFloat());
  for (LogicCharacter* character : m_battle.GetBothSides()) {
    character->Resume();
    if (character->m_card->is_player) m_battle.View().Play(character, UnitCue::FocusSkillEnd);
  }
}

bool BattleTime::HasFocusCharacter() const {
  return std::ranges::any_of(m_battle.GetBothSides(),
                             [](const LogicCharacter* character) { return character->m_in_focus; });
}
