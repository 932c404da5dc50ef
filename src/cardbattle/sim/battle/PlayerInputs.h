#pragma once

#include "cardbattle/sim/data/BattleInput.h"

// What the player does during a battle. Each input is recorded with the frame that it belongs to, goes out with the
// result and can come back with a later battle's input, which then repeats it: at the start of the step that raises the
// battle to that frame, before anybody moves.
class PlayerInputs {
 public:
  explicit PlayerInputs(LogicBattleManager& battle) : m_battle(battle) {}

  void action_hero_click(int32_t idx);
  void RecordChangeAutoBattle(bool is_auto_battle);
  void action_change_priority(const std::vector<EnumCharacterType>& priority);

  // What has been recorded so far.
  const std::vector<RPGBattleCastUltimateSkill>& UltimateSkills() const { return m_cast_ultimate_skill_list; }
  const std::vector<RPGBattleChangeAutoBattle>& AutoBattleChanges() const { return m_change_auto_battle_list; }
  const std::vector<RPGBattleChangePriorityList>& PriorityChanges() const { return m_change_priority_list; }

  void ReplayInputs(int32_t frame);  // frames since the first start
  void StartRecordQuitBattle(int32_t time) { m_quitFrame = time; }
  void StopRecordQuitBattle() { m_quitFrame = 0; }
  void ReplayQuit(int32_t frame);  // at the end of the step

 private:
  void RecordCastUltimateSkill(int32_t card_id);
  void SetPriorityListCharacter(const RPGBattleChangePriorityList& change_data);
  int32_t ReplayFrame() const;

  LogicBattleManager& m_battle;
  std::vector<RPGBattleCastUltimateSkill> m_cast_ultimate_skill_list;
  std::vector<RPGBattleChangeAutoBattle> m_change_auto_battle_list;
  std::vector<RPGBattleChangePriorityList> m_change_priority_list;
  int32_t m_quitFrame = 0;  // 0: the recorded battle was not quit
};
