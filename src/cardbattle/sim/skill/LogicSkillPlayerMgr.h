#pragma once

#include "cardbattle/sim/skill/LogicSkillPlayer.h"

// Where casts begin. It numbers and keeps the running players, has the battle's calculator and removes players two
// seconds after their end. Of a caster's two notices at most one is delivered: the one whose moment comes first.
class LogicSkillPlayerMgr : public LogicFrameUpdateObject {
 public:
  explicit LogicSkillPlayerMgr(LogicBattleManager* manager);  // makes the calculator

  // The callbacks and the data may be absent. The first cast of the battle starts its count-down.
  std::shared_ptr<LogicSkillPlayer> DisplaySkill(LogicCharacter* attacker, RPGBattleSkill* skill,
                                                 LogicSkillPlayer::EndCallback end_callback,
                                                 LogicSkillPlayer::EndCallback can_release_next_skill_callback,
                                                 LogicSkillPlayer::ExtraData data);
  void SetDamageEnable(bool enable);  // for running casts and for those to come
  void StopSkill(LogicCharacter* card, RPGBattleSkill* skill);
  // In two seconds of the battle, when the last effects have faded.
  void EndLater(int32_t player_id, void (LogicSkillPlayer::*end)());
  void ResetCurWaveFirstAttackFlag() { m_cur_wave_first_attack = false; }
  BattleCalculator& Calculator() { return *m_calculator; }

 private:
  bool m_cur_wave_first_attack = false;
  bool m_damage_enabled = true;
  std::unique_ptr<BattleCalculator> m_calculator;
  int32_t m_displayer_assign_id = 0;
  Engine::Dictionary<int32_t, std::shared_ptr<LogicSkillPlayer>> m_displayer_dict;
};
