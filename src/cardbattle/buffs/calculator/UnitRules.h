#pragma once

#include <string_view>

#include "cardbattle/buffs/calculator/TargetPicks.h"

// The target rules that look at the units themselves: their numbers, their slots and positions, or chance. Those of a
// shape are templates, so that the table of rules says in its row what is special about each.
namespace UnitRules {

template <auto Attribute>  // of the card
constexpr auto kOfCard = [](const LogicCharacter* unit) { return std::invoke(Attribute, *unit->m_card); };

template <auto Attribute>
CharacterList HighestEnemy(const TargetQuery& query) {
  return Buffs::One(Buffs::Highest(query.Enemies(), kOfCard<Attribute>));
}
template <auto Attribute>
CharacterList LowestEnemy(const TargetQuery& query) {
  return Buffs::One(Buffs::Lowest(query.Enemies(), kOfCard<Attribute>));
}

// The unit in this slot, or else the first of the others in their order.
template <int32_t Pos>
CharacterList UnitAtPos(const CharacterList& units) {
  constexpr int32_t kSlots = 5;
  LogicCharacter* found = FindCardByPos(units, Pos);
  for (int32_t pos = 1; !found && pos <= kSlots; ++pos) found = FindCardByPos(units, pos);
  return Buffs::One(found);
}
template <int32_t Pos>
CharacterList EnemyAtPos(const TargetQuery& query) {
  return UnitAtPos<Pos>(query.Enemies());
}

template <int32_t Count>
CharacterList RandomEnemies(const TargetQuery& query) {
  return GetRandomTargetList(query.skill_seg, query.Enemies(), Count, query.Battle());
}

// For the rules that log when they find no living enemy.
CharacterList OrLog(CharacterList found, std::string_view rule);

CharacterList FarestAndClosetEnemy(const TargetQuery& query);
CharacterList RecentDeadFriend(const TargetQuery& query);
CharacterList TwoHighestAttackFriend(const TargetQuery& query);
CharacterList HighestAttack(const TargetQuery& query);
CharacterList RandomFriendOrFarestEnemy(const TargetQuery& query);
CharacterList Nearest3rdAnd4thEnemy(const TargetQuery& query);
CharacterList EnemyMaxCurrentHPPercent(const TargetQuery& query);
CharacterList RandomEnemyInClosestThree(const TargetQuery& query);
CharacterList CorrespondingThreeEnemies(const TargetQuery& query);
CharacterList CorrespondingTwoEnemies(const TargetQuery& query);
CharacterList SamePositionEnemy(const TargetQuery& query);
CharacterList UnderLineMinHPEnemy(const TargetQuery& query);
CharacterList SelfCampRear(const TargetQuery& query);
CharacterList SkillRandomTarget(const TargetQuery& query);
CharacterList RandomFriendOrEnemy(const TargetQuery& query);
CharacterList NearestEnemyInY(const TargetQuery& query);
CharacterList RandomNoRepetitionEnemy(const TargetQuery& query);
CharacterList MinPhysicalDefenseMagicianEnemy(const TargetQuery& query);
CharacterList FrontLineNearestFriend(const TargetQuery& query);
CharacterList NearestEnemyAtBack(const TargetQuery& query);

}  // namespace UnitRules
