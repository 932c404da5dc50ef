#pragma once

#include <functional>
#include <memory>

#include "cardbattle/sim/battle/BattlePart.h"

struct RPGBattleEndDataModel;

// Deaths, the ends of waves and the one end of the battle. A hidden battle is over with BattleEnd; a shown one waits
// until its units have come to rest and then announces the result.
class BattleEnding : public BattlePart {
 public:
  using BattlePart::BattlePart;

  void HandleCharacterDie(LogicCharacter* character);
  void AddCurWaveDieCharacter(LogicCharacter* character);
  void RemoveCurWaveDieCharacter(LogicCharacter* character);
  bool CheckCharacterDieBattleEnd(const LogicCharacter* character) const;
  void WaveEnd();
  void BattleEnd(bool is_win, EnumRPGBattleResult result_type, bool need_to_end_immediately);
  void action_end_battle();
  void action_time_out();
  void StartCountDown();
  void StopCountDown();

  void SetLeftCharactersWaveEnd();
  void StopAllCharacter();
  void StopAllCharacterHud();
  void RestartAllCharacterHud();
  void ForceStopCurrentSkill();
  void SwitchAllState(EnumCharacterState state, bool is_left, bool is_right);
  void SetAllNeedBreak();
  void KillAllMove();
  static void SetCharacterListDead(const CharacterList& characters);
  void SetAllCharacterSharderNormal(bool battle_end);
  void SetAllCharacterIdle();

  bool NeedToStop = false;  // the scripted boss has halted the battle: no clicks
  bool m_battle_end = false;
  bool m_is_win = false;
  EnumRPGBattleResult m_result_type{};
  int32_t m_quit_battle_duration = 0;
  bool play_win_anim = false;
  std::function<void()> m_battle_end_call_back;  // once, when the battle ends
  std::shared_ptr<RPGBattleEndDataModel> m_result_record;

 private:
  void StopBattle();
  void BringAllToRest();
  void ForceAllToRest();
  void RestAfterSkill(LogicCharacter* character, bool is_winner);
  static void PutToRest(LogicCharacter* character);
  void BattleEnd2();  // announces the result

  int32_t m_units_to_rest = 0;
  int32_t m_most_battle_end_time_id = -1;
  bool waitResult = true;
};
