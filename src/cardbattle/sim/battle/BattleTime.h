#pragma once

#include "cardbattle/sim/BattleRules.h"

// How fast the battle is watched, the pause, and the focus of an ultimate, for which everybody else stands still.
// None of it changes a battle's outcome.
class BattleTime {
 public:
  explicit BattleTime(LogicBattleManager& battle) : m_battle(battle) {}

  void Init();  // takes the speed-up of the battle's rules
  void SetTimeScale(fp time_scale);
  fp GetCurTimeScale() const { return m_cur_time_scale; }
  void UpdateTimeScale(bool use_btn_speed);
  void SetBtnSpeedUp(int32_t speed_up) { m_btn_speed_up = speed_up; }  // per ten thousand
  void StopSpeedUp() { UpdateTimeScale(false); }
  void ResumeSpeedUp() { UpdateTimeScale(true); }
  BattleSpeedUp& WholeSpeedUp() { return *m_whole_speed_up; }
  void StartSkillCdSpeedUp();
  void StopSkillCdSpeedUp();
  void SetHudTimeScale();
  void SetCountDownSpeed(float speed);
  void PauseCountDown();  // the player's pause; a focus holds the count-down by itself
  void ResumeCountDown();
  void Pause();
  void Resume();
  bool IsPaused() const { return m_is_paused; }

  void PauseCharacterDisplayerNotInFocus();  // and the count-down
  void ReleaseFocus();                       // everybody goes on when no unit is in focus any more
  bool HasFocusCharacter() const;

 private:
  void SetPaused(bool paused);

  LogicBattleManager& m_battle;
  std::shared_ptr<BattleSpeedUp> m_whole_speed_up;
  int32_t m_btn_speed_up = 10000;
  fp m_cur_time_scale = fp::_1;
  bool m_is_paused = false;
};
