/*
 * Answers who can be targeted: the units or objects of one side, those within a shape around a
 * position, and those whom the player's priorities put first. Each query picks a source list by
 * side, filters it into a new list and, where asked, sorts it by distance. The player's side is
 * the left one, so an enemy query negates is_player. Priority queries build on the sorted lists
 * and fall back to them when no preferred target is left. Sorting writes SqrDistance into the
 * units, even though the queries are const.
 */
#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/ShapeUtil.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

// Keeps the order of the source list, so a sorted list stays sorted after filtering.
template <class Fits>
CharacterList Select(const CharacterList& units, Fits fits) {
  CharacterList selected;
  selected.reserve(units.size());
  std::copy_if(units.begin(), units.end(), std::back_inserter(selected), fits);
  return selected;
}

// With include_dead the list comes back whole, and include_reviving no longer matters. Otherwise a
// unit marked as dead passes only if include_reviving is set and it is being revived.
CharacterList SelectAlive(const CharacterList& units, bool include_dead, bool include_reviving = false) {
  if (include_dead) return units;
  return Select(units, [include_reviving](const LogicCharacter* unit) {
    return !unit->m_card->is_dead || (include_reviving && unit->Reviving());
  });
}

const CharacterList& UnitsOf(const LogicBattleManager& battle, bool is_player) {
  return is_player ? battle.m_cur_left_wave_character : *battle.m_cur_right_wave_character;
}

// The dead may be among them, but none who is being revived is missing.
const CharacterList& AwakeOrAll(const LogicBattleManager& battle, bool is_player, bool include_dead) {
  return include_dead ? UnitsOf(battle, is_player) : battle.GetAwake(is_player);
}

const CharacterList& ObjectsOf(const LogicBattleManager& battle, bool is_player) {
  return is_player ? battle.m_cur_left_wave_character_object : battle.m_cur_right_wave_character_object;
}

// A position from which a range is measured.
struct Range {
  Vector3Fix center;
  ShapeType shape;
  fp x, y;
  EnumTarget orientation;

  CharacterList Find(const LogicBattleManager& battle, const CharacterList& units, bool is_sort_by_dis,
                     bool include_dead, const LogicCharacter* except = nullptr) const {
    // The excepted unit is recognised by its card's id, not by its address. Without is_sort_by_dis
    // the result keeps the order of the side's list.
    CharacterList found = Select(units, [&](const LogicCharacter* unit) {
      return (include_dead || !unit->m_card->is_dead) && !(except && unit->m_card->id == except->m_card->id) &&
             ShapeUtil::CheckInRange(shape, center, unit->GetPosition(), x, y, orientation, battle);
    });
    if (is_sort_by_dis) LogicBattleManager::SortByDistance(found, center);
    return found;
  }
};

// Measured from the first unit, with its own warning range on both axes and its own direction.
// Swapping the two units can therefore change the answer.
bool IsInAlertRange(const LogicBattleManager& battle, const LogicCharacter* character, const LogicCharacter* other) {
  const fp range = character->m_card->m_warning_range;
  return ShapeUtil::CheckInRange(ShapeType::Ellipse, character->GetPosition(), other->GetPosition(), range, range,
                                 character->m_cur_target_dir, battle);
}

// Those of the listed types, type by type. A type that is listed twice counts twice.
CharacterList SelectByTypes(const CharacterList& types, const CharacterList& units) {
  // The order of the types outranks that of the units: types A, B and units b1, a1, a2 give a1,
  // a2, b1. Within a type the units keep their order, so the nearest stays first if they came
  // sorted.
  CharacterList selected;
  for (const LogicCharacter* wanted : types) {
    for (LogicCharacter* unit : units) {
      if (unit->m_card->character_type == wanted->m_card->character_type) selected.push_back(unit);
    }
  }
  return selected;
}

}  // namespace

// -- Sides

CharacterList LogicBattleManager::GetSelfCampCharacterList(const LogicCharacter* character, bool include_dead) const {
  return GetCampCharacterList(character->m_card->is_player, include_dead);
}

CharacterList LogicBattleManager::GetCampCharacterList(bool is_player, bool include_dead) const {
  // The second filter is needed because the awake list may still hold dead units. Those being
  // revived are dropped here, too; only GetLeftCharacters and GetRightCharacters can keep them.
  return SelectAlive(AwakeOrAll(*this, is_player, include_dead), include_dead);
}

CharacterList LogicBattleManager::GetEnemyCampCharacterList(const LogicCharacter* character, bool include_dead) const {
  return GetCampCharacterList(!character->m_card->is_player, include_dead);
}

CharacterList LogicBattleManager::GetEnemyCampCharacterObjectList(const LogicCharacter* character,
                                                                  bool include_dead) const {
  // Objects have lists of their own, which are taken directly instead of through GetAwake.
  return SelectAlive(ObjectsOf(*this, !character->m_card->is_player), include_dead);
}

CharacterList LogicBattleManager::GetCharacters(bool is_player, bool include_dead) const {
  return GetCampCharacterList(is_player, include_dead);
}

CharacterList LogicBattleManager::GetLeftCharacters(bool include_dead, bool include_reviving) const {
  return SelectAlive(AwakeOrAll(*this, true, include_dead), include_dead, include_reviving);
}

CharacterList LogicBattleManager::GetRightCharacters(bool include_dead, bool include_reviving) const {
  return SelectAlive(AwakeOrAll(*this, false, include_dead), include_dead, include_reviving);
}

fp LogicBattleManager::GetUnitLength() const {
  return m_map_model.m_unit_length;
}

fp LogicBattleManager::GetUnitWidth() const {
  return m_map_model.m_unit_width;
}

// -- Ranges

CharacterList LogicBattleManager::GetEnemiesInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y,
                                                  bool is_sort_by_dis, bool include_dead) const {
  return GetEnemiesInDis(character->GetPosition(), character->m_card->is_player, range_type, dis_x, dis_y,
                         is_sort_by_dis, include_dead, character->m_cur_target_dir);
}

// Here is_player is the side that searches, not the one that is found: true looks through the
// right wave.
CharacterList LogicBattleManager::GetEnemiesInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type, fp dis_x,
                                                  fp dis_y, bool is_sort_by_dis, bool include_dead,
                                                  EnumTarget orientation) const {
  return Range{pos, range_type, dis_x, dis_y, orientation}.Find(*this, AwakeOrAll(*this, !is_player, include_dead),
                                                                is_sort_by_dis, include_dead);
}

CharacterList LogicBattleManager::GetTeamatesInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type,
                                                   fp dis_x, fp dis_y, bool is_sort_by_dis, bool include_dead,
                                                   EnumTarget orientation) const {
  // The side is negated here and once more in the called method, so the search ends up on the side
  // of is_player itself.
  return GetEnemiesInDis(pos, !is_player, range_type, dis_x, dis_y, is_sort_by_dis, include_dead, orientation);
}

CharacterList LogicBattleManager::GetFriendsInDis(LogicCharacter* character, ShapeType range_type, fp dis_x, fp dis_y,
                                                  bool include_self, bool is_sort_by_dis, bool include_dead) const {
  return Range{character->GetPosition(), range_type, dis_x, dis_y, character->m_cur_target_dir}.Find(
      *this, AwakeOrAll(*this, character->m_card->is_player, include_dead), is_sort_by_dis, include_dead,
      include_self ? nullptr : character);
}

CharacterList LogicBattleManager::GetEnemiesObjectInDis(const Vector3Fix& pos, bool is_player, ShapeType range_type,
                                                        fp dis_x, fp dis_y, bool is_sort_by_dis, bool include_dead,
                                                        EnumTarget orientation) const {
  return Range{pos, range_type, dis_x, dis_y, orientation}.Find(*this, ObjectsOf(*this, !is_player), is_sort_by_dis,
                                                                include_dead);
}

CharacterList LogicBattleManager::GetFriendsObjectInDis(LogicCharacter* character, ShapeType range_type, fp dis_x,
                                                        fp dis_y, bool include_self, bool is_sort_by_dis,
                                                        bool include_dead) const {
  return Range{character->GetPosition(), range_type, dis_x, dis_y, character->m_cur_target_dir}.Find(
      *this, ObjectsOf(*this, character->m_card->is_player), is_sort_by_dis, include_dead,
      include_self ? nullptr : character);
}

// -- Order and priority

void LogicBattleManager::SortByDistance(CharacterList& list, const LogicCharacter* character) {
  SortByDistance(list, character->GetPosition());
}

// Equal distances are decided by the card's id, since std::sort may leave equal elements in any
// order and a repeated battle must choose the same targets. Squared distances 4, 9, 4 with ids 7,
// 2, 3 give the order 3, 7, 2. The stored distances hold for this position only until the next
// sort overwrites them.
void LogicBattleManager::SortByDistance(CharacterList& list, const Vector3Fix& pos) {
  for (LogicCharacter* unit : list) unit->UpdateSqrDistance(pos);
  std::sort(list.begin(), list.end(), [](const LogicCharacter* a, const LogicCharacter* b) {
    return a->SqrDistance != b->SqrDistance ? a->SqrDistance < b->SqrDistance : a->m_card->id < b->m_card->id;
  });
}

CharacterList LogicBattleManager::GetAliveEnemiesSortByDis(LogicCharacter* character) const {
  // Living units of the priority list without distance replace all other enemies. They come in the
  // order of that list, not by distance.
  const CharacterList first = GetAliveAndPriorityEnemiesWithoutDistance(character);
  return first.empty() ? GetHasMoveAliveEnemiesSortBydis(character) : first;
}

CharacterList LogicBattleManager::GetHasMoveAliveEnemiesSortBydis(LogicCharacter* character) const {
  CharacterList enemies = GetEnemyCampCharacterList(character, false);
  SortByDistance(enemies, character);
  return enemies;
}

CharacterList LogicBattleManager::GetAliveFriendsSortByDis(LogicCharacter* character) const {
  CharacterList friends = GetSelfCampCharacterList(character, false);
  SortByDistance(friends, character);
  return friends;
}

CharacterList LogicBattleManager::GetAliveAndPriorityEnemiesWithoutDistance(const LogicCharacter* character) const {
  // The priority lists hold units of the right wave, which are enemies only to the player's side.
  // For the other side an empty result sends the callers on to their normal choice.
  if (!character->m_card->is_player) return {};
  return SelectAlive(m_cur_right_wave_character_priority_without_distance, false);
}

// Applies the preferred types to the whole list, however far away the units are. If none of them
// is in it, the list comes back unchanged, so a preference never leaves a unit without a target.
CharacterList LogicBattleManager::GetAliveTargetWithPriority(const LogicCharacter* character,
                                                             CharacterList result_list) const {
  if (!character->m_card->is_player) return result_list;
  CharacterList wanted = SelectByTypes(m_cur_right_wave_character_priority_with_distance, result_list);
  if (wanted.empty()) return result_list;
  return wanted;
}

// Expects the list sorted by distance, nearest first, and looks for preferred types only up to the
// farthest unit in the alert range. Such a preference doesn't draw a unit towards targets far
// beyond that range.
CharacterList LogicBattleManager::GetAliveAndPriorityEnemiesWithDistance(const LogicCharacter* character,
                                                                         const CharacterList& result_list) const {
  if (!character->m_card->is_player || m_cur_right_wave_character_priority_with_distance.empty()) return result_list;
  const auto farthest = std::find_if(result_list.rbegin(), result_list.rend(), [&](const LogicCharacter* unit) {
    return IsInAlertRange(*this, character, unit);
  });
  // base() of a reverse iterator points one past its element, so the farthest unit is included. If
  // of five units those at 0 and 3 are in range, units 0 to 3 are searched, with 1 and 2 among
  // them although they are outside. With nobody in range base() would be the beginning and leave
  // nothing to search, so the whole list is taken instead.
  const auto end = farthest == result_list.rend() ? result_list.end() : farthest.base();
  const CharacterList wanted =
      SelectByTypes(m_cur_right_wave_character_priority_with_distance, CharacterList(result_list.begin(), end));
  return wanted.empty() ? result_list : wanted;
}

// Three stages: living units of the list without distance win outright; otherwise the enemies are
// sorted, and the preferred types are picked from them. find_target decides whether that choice
// covers all enemies or heeds the alert range.
CharacterList LogicBattleManager::GetAliveEnemiesWithPriority(LogicCharacter* character, bool find_target) const {
  const CharacterList first = GetAliveAndPriorityEnemiesWithoutDistance(character);
  if (!first.empty()) return first;
  CharacterList enemies = GetHasMoveAliveEnemiesSortBydis(character);
  return find_target ? GetAliveTargetWithPriority(character, std::move(enemies))
                     : GetAliveAndPriorityEnemiesWithDistance(character, enemies);
}

// A living unit of the list without distance counts wherever it stands, one of the list with
// distance only within the character's alert range. For the enemy side the answer is false.
bool LogicBattleManager::IsHavePriority(const LogicCharacter* character) const {
  if (!character->m_card->is_player) return false;
  const auto isAlive = [](const LogicCharacter* unit) { return !unit->m_card->is_dead; };
  return std::ranges::any_of(m_cur_right_wave_character_priority_without_distance, isAlive) ||
         std::ranges::any_of(m_cur_right_wave_character_priority_with_distance, [&](const LogicCharacter* unit) {
           return isAlive(unit) && IsInAlertRange(*this, character, unit);
         });
}
