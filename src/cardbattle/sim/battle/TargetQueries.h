#pragma once

#include "cardbattle/sim/battle/BattlePart.h"
#include "cardbattle/sim/core/FixedVectors.h"

// Who stands where: the units of a side, those in a range, those that a unit shall attack first. The answers are
// copies, in the order of the side unless they are sorted, so the caller may hit, kill and summon while it iterates.
//
// Sorted means: by squared distance, then by card id.
class TargetQueries : public BattlePart {
 public:
  using BattlePart::BattlePart;

  CharacterList GetSelfCampCharacterList(const LogicCharacter* character, bool include_dead) const;
  CharacterList GetCampCharacterList(bool is_player, bool include_dead) const;
  CharacterList GetEnemyCampCharacterList(const LogicCharacter* character, bool include_dead) const;
  CharacterList GetEnemyCampCharacterObjectList(const LogicCharacter* character, bool include_dead) const;
  CharacterList GetCharacters(bool is_player, bool include_dead) const;
  CharacterList GetLeftCharacters(bool include_dead, bool include_reviving) const;
  CharacterList GetRightCharacters(bool include_dead, bool include_reviving) const;
  fp GetUnitLength() const;
  fp GetUnitWidth() const;

  // Around a unit as it looks, or around a point.
  CharacterList GetEnemiesInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y,
                                bool is_sort_by_dis, bool include_dead) const;
  CharacterList GetEnemiesInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type, fp dis_x, fp dis_y,
                                bool is_sort_by_dis, bool include_dead, EnumTarget orientation) const;
  CharacterList GetTeamatesInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type, fp dis_x, fp dis_y,
                                 bool is_sort_by_dis, bool include_dead, EnumTarget orientation) const;
  CharacterList GetFriendsInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y, bool include_self,
                                bool is_sort_by_dis, bool include_dead) const;
  CharacterList GetEnemiesObjectInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type, fp dis_x, fp dis_y,
                                      bool is_sort_by_dis, bool include_dead, EnumTarget orientation) const;
  CharacterList GetFriendsObjectInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y,
                                      bool include_self, bool is_sort_by_dis, bool include_dead) const;

  static void SortByDistance(CharacterList& list, const LogicCharacter* character);
  static void SortByDistance(CharacterList& list, const Vector3Fix& pos);
  CharacterList GetAliveEnemiesSortByDis(LogicCharacter* character) const;  // or those to attack first
  CharacterList GetHasMoveAliveEnemiesSortBydis(LogicCharacter* character) const;
  CharacterList GetAliveFriendsSortByDis(LogicCharacter* character) const;

  // What the player wants attacked first. Only the left side has such targets.
  CharacterList GetAliveAndPriorityEnemiesWithoutDistance(const LogicCharacter* character) const;
  CharacterList GetAliveTargetWithPriority(const LogicCharacter* character, CharacterList result_list) const;
  CharacterList GetAliveAndPriorityEnemiesWithDistance(const LogicCharacter* character,
                                                       const CharacterList& result_list) const;
  CharacterList GetAliveEnemiesWithPriority(LogicCharacter* character, bool find_target) const;
  bool IsHavePriority(const LogicCharacter* character) const;

  CharacterList m_cur_right_wave_character_priority_without_distance;
  CharacterList m_cur_right_wave_character_priority_with_distance;  // once in the alert range
};
