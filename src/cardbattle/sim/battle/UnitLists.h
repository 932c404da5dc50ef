#pragma once

#include <deque>
#include <functional>

#include "cardbattle/sim/battle/BattlePart.h"
#include "cardbattle/sim/core/FixedVectors.h"

class LogicFrameTimer;

// The units of both sides, in the order of their slots, and what adds them, takes them out or lets them step.
class UnitLists : public BattlePart {
 public:
  using BattlePart::BattlePart;

  // Far more than any real battle has, living ones and objects of both sides. A buff asks before it brings another one:
  // beyond the limit the answer is false, and the battle ends after this frame.
  static constexpr size_t kMostUnits = 500;
  bool HasRoomForUnit();
  bool IsOvercrowded() const { return m_is_overcrowded; }
  size_t CountUnits() const;

  LogicCharacter* MakeCharacter(RPGBattleCard* card, bool looks_right);  // starts it, on no list yet
  LogicCharacter* AddCharacter(RPGBattleCard* card);
  LogicCharacter* AddCharacter(LogicCharacter* source_character, const Vector3Fix& position);  // a copy
  // Sends a unit that has come late into the fight, where it stays until the wave's end. The source has brought it.
  void JoinFight(LogicCharacter* character, LogicCharacter* source_character, const Vector3Fix& position);
  RPGBattleCard* AddCardModel(RPGBattleCard* source);
  RPGBattleCard* AddCardModel(RPGBattleCard* source, int32_t type_id);  // with the source's strength
  RPGBattleCard* AddCharacterObject(RPGBattleCard* source);
  void add_new_character_object(LogicCharacter* character, bool is_player);
  void remove_new_character_object(LogicCharacter* character, bool is_player);
  void RemoveCharacter(LogicCharacter* character);
  void RetireUnit(LogicCharacter* character);  // it is on no list any more
  void SweepRetired();
  void RemoveAllCharacterShow();
  void AddWaveEndToClear(LogicCharacter* character) { m_wave_end_to_clear_character.push_back(character); }
  void ClearWaveEndToClearCharacters();
  static void SortByPos(CharacterList& characters);  // by slot, then by card id

  // Both sides as they stand now, the left one first, with the dead.
  CharacterList GetBothSides() const;
  // Those of them who are alive when their turn comes: what is done to one may kill the next.
  void ForEachAlive(const std::function<void(LogicCharacter*)>& action) const;

  void MoveBeforeAttack(const CharacterList& characters);
  static void MoveAttackPoint(LogicCharacter* character);
  static void RestSecondThenFindTarget(LogicCharacter* character, LogicFrameTimer& timer);
  bool JudgeCanMove(LogicCharacter* ch, const Vector3Fix& target);
  bool CanMoveTargetByArea(LogicCharacter* ch, const Vector3Fix& target);
  bool CanMoveTargetByRange(LogicCharacter* ch, const Vector3Fix& target);
  fp GetMapMinZ() const;
  fp GetMapMaxZ() const;
  fp GetCameraCenterX() const;  // in the current wave

  bool IsFirstEnterAttackStatePlayer(LogicCharacter* character);
  void BeginFirstCastSkillInitCD();
  static void StartFirstCastInitCD(RPGBattleSkill* skill);
  void SetLeftHasCastSkill() { m_left_has_cast_skill = true; }
  bool CheckNewhandAllCanCastSkill() const;
  bool CheckAllCanCastSkill() const;  // the left side has full energy

  bool m_left_has_cast_skill = false;
  std::deque<CharacterList> m_right_character;             // by wave
  CharacterList m_cur_left_wave_character;                 // in all waves
  CharacterList* m_cur_right_wave_character = &m_no_wave;  // the current wave's entry of m_right_character
  CharacterList m_wave_end_to_clear_character;
  CharacterList m_cur_left_wave_character_object, m_cur_right_wave_character_object;
  CharacterList m_cur_wave_die_character;  // in the order of death, over the whole battle
  bool m_has_first_enter_atk_state_player = false;

 private:
  CharacterList m_no_wave;  // before the set-up
  bool m_is_overcrowded = false;
};
