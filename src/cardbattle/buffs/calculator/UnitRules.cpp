/*
 * Answers target queries that depend on the units themselves: a rule takes units from the query or
 * its battle, filters or orders them by slot, position, HP, attack or defence, or draws by chance,
 * and gives back a list that may be empty. Where a rule calls std::ranges::sort, the card id
 * settles equal keys, because that sort may swap equals. Random rules differ in what they
 * remember: some draw afresh, some go through PickOnce, and some also keep the unit in the source
 * skill, where a later rule can find it. Lists that get sorted or trimmed are copies.
 */
#include "cardbattle/buffs/calculator/UnitRules.h"

#include <algorithm>
#include <tuple>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/core/ShapeUtil.h"

namespace {

constexpr auto kId = UnitRules::kOfCard<&RPGBattleCard::id>;
constexpr auto kPos = UnitRules::kOfCard<&RPGBattleCard::m_pos>;

// Units of one half of a formation stand against those of the same half.
bool IsOfOddHalf(const TargetQuery& query) {
  const int32_t pos = query.card->m_card->m_pos;
  return pos == 1 || pos == 3 || pos == 5;
}

CharacterList AtSlots(const CharacterList& units, std::initializer_list<int32_t> slots) {
  // The lambda's copy of the slots still points at the caller's array, which is enough because the
  // filter runs before that array goes.
  return Buffs::Where(
      units, [slots](const LogicCharacter* unit) { return std::ranges::find(slots, kPos(unit)) != slots.end(); });
}

}  // namespace

CharacterList UnitRules::OrLog(CharacterList found, std::string_view rule) {
  // An empty list is logged but still handed back, so the caller has to cope with it.
  if (found.empty()) {
    Debuger::LogError("GetTargetCardList!!! " + std::string(rule) + "!!! 没有一个存活的敌人!!!");
  }
  return found;
}

CharacterList UnitRules::FarestAndClosetEnemy(const TargetQuery& query) {
  const CharacterList enemies = OrLog(query.EnemiesByDistance(), "FarestAndClosetEnemy");
  // A lone enemy is listed once, not both as the nearest and the farthest. An empty list returns
  // here too, since front() and back() need an element.
  return enemies.size() < 2 ? enemies : CharacterList{enemies.front(), enemies.back()};
}

// The battle remembers the dead of all waves; those of earlier ones stand on no list any more.
CharacterList UnitRules::RecentDeadFriend(const TargetQuery& query) {
  const CharacterList& dead = query.Battle().m_cur_wave_die_character;
  const CharacterList side = query.Battle().GetSelfCampCharacterList(query.card, true);
  // Walks from the back, so the death recorded last wins: with A, X, B on the list and X from the
  // other side, the pick is B.
  const auto latest = std::find_if(dead.rbegin(), dead.rend(),
                                   [&side](const LogicCharacter* unit) { return Buffs::Contains(side, unit); });
  return latest == dead.rend() ? CharacterList() : CharacterList{*latest};
}

CharacterList UnitRules::TwoHighestAttackFriend(const TargetQuery& query) {
  CharacterList friends = query.Friends();
  std::ranges::sort(friends, std::greater(), [](const LogicCharacter* unit) {
    const RPGBattleCard& card = *unit->m_card;
    // Magic attack matters only between equal physical attacks: 500 and 100 come before 400 and
    // 900.
    return std::tuple(card.TotalPhysicalAttack(), card.TotalMagicAttack(), card.id);
  });
  return Buffs::First(std::move(friends), 2);
}

CharacterList UnitRules::HighestAttack(const TargetQuery& query) {
  return Buffs::One(Buffs::Highest(query.Enemies(), [](const LogicCharacter* unit) {
    // The stronger of the two attacks counts, not their sum: 300 and 900 beat 800 and 800.
    return std::max(unit->m_card->TotalPhysicalAttack(), unit->m_card->TotalMagicAttack());
  }));
}

CharacterList UnitRules::RandomFriendOrFarestEnemy(const TargetQuery& query) {
  CharacterList candidates = RemoveCardFromList(query.Friends(), query.card);
  // The inner query carries no segment, so nothing is remembered for it. Three other friends and
  // one farthest enemy make four candidates, and a second call draws again.
  std::ranges::copy(GetRealTargetCardList({.card = query.card, .target_type = EnumBSMTargetType::FarestEnemy}),
                    std::back_inserter(candidates));
  return Buffs::One(DrawCard(candidates, query.Battle()));
}

CharacterList UnitRules::Nearest3rdAnd4thEnemy(const TargetQuery& query) {
  const CharacterList enemies = query.Enemies();
  CharacterList found;
  // The order of the slots stands in for a distance. With enemies in 1, 4 and 5, the rule finds 4,
  // 1, 5 and keeps 4 and 1.
  for (const int32_t pos : {3, 4, 2, 1, 5}) {
    if (LogicCharacter* unit = FindCardByPos(enemies, pos)) found.push_back(unit);
  }
  return Buffs::First(std::move(found), 2);
}

// Among equals, as at the start of a battle, the one with the most HP.
CharacterList UnitRules::EnemyMaxCurrentHPPercent(const TargetQuery& query) {
  const CharacterList enemies = query.Enemies();
  // Looks for two neighbours whose shares differ; if there are none, all are equal, which also
  // holds for one enemy or none. Shares of 1, 1 and 0.9 differ at the second pair, so the share
  // decides.
  const bool are_equal = std::ranges::adjacent_find(enemies, std::not_equal_to(), GetHPShare) == enemies.end();
  return Buffs::One(are_equal ? Buffs::Highest(enemies, kOfCard<&RPGBattleCard::MaxHp>)
                              : Buffs::Highest(enemies, GetHPShare));
}

CharacterList UnitRules::RandomEnemyInClosestThree(const TargetQuery& query) {
  const RememberedPick pick = PickOnce(query, Buffs::First(query.EnemiesByDistance(), 3));
  // A new draw is also left in the skill, where SkillRandomTarget finds it and returns the same
  // unit. A remembered pick leaves the skill's target alone.
  if (pick.is_new && query.SourceSkill()) query.SourceSkill()->random_target = pick.unit;
  return Buffs::One(pick.unit);
}

CharacterList UnitRules::CorrespondingThreeEnemies(const TargetQuery& query) {
  // Slot 1 belongs to both groups. A unit in slot 3 looks at 1, 3 and 5, one in slot 4 at 1, 2 and
  // 4.
  CharacterList enemies =
      IsOfOddHalf(query) ? AtSlots(query.Enemies(), {1, 3, 5}) : AtSlots(query.Enemies(), {1, 2, 4});
  LogicBattleManager::SortByDistance(enemies, query.card);
  return enemies;
}

CharacterList UnitRules::CorrespondingTwoEnemies(const TargetQuery& query) {
  // Unlike the rule for three, this one doesn't sort by distance.
  return IsOfOddHalf(query) ? AtSlots(query.Enemies(), {1, 5}) : AtSlots(query.Enemies(), {1, 4});
}

CharacterList UnitRules::SamePositionEnemy(const TargetQuery& query) {
  CharacterList enemies = query.Enemies();
  std::ranges::stable_sort(enemies, {}, kPos);  // summoned units share the slot of their source
  // Takes the same slot or else the next higher one, which needs the ascending order from above.
  // With enemies in 1, 2 and 4, a unit in slot 3 gets 4; a unit in slot 5 finds none and gets the
  // last, again 4.
  const auto found = std::ranges::find_if(
      enemies, [&query](const LogicCharacter* unit) { return kPos(unit) >= query.card->m_card->m_pos; });
  return found == enemies.end() ? Buffs::Last(enemies) : CharacterList{*found};
}

// Enemies below a share of their HP come first; the buff that keeps an ultimate for them says which share.
CharacterList UnitRules::UnderLineMinHPEnemy(const TargetQuery& query) {
  const RPGBattleCard& card = *query.card->m_card;
  const CharacterList enemies = query.Battle().GetAliveEnemiesSortByDis(query.card);
  int32_t line = 0;
  if (!card.round_buff_impact.be_affected_buff.empty()) {
    for (const BSMBuffBase* buff : card.buff_list) {
      // If several such buffs are on the list, the last one sets the line.
      if (buff->effect_id == EnumBSMBuffType::CantCastUltimateAboveHP) line = buff->effect_value;
    }
  }
  const CharacterList below = Buffs::Where(enemies, [line](const LogicCharacter* unit) {
    // A line of 0 means that no such buff was found, so nobody qualifies and the nearest enemy is
    // taken below. The comparison is strict: with a maximum of 300 and a line of 5000 the limit is
    // 149, so 148 HP qualifies and 149 doesn't.
    return line != 0 && unit->m_card->m_real_cur_hp < Buffs::PartsOf(unit->m_card->MaxHp(), line);
  });
  LogicCharacter* weakest =
      Buffs::Lowest(below, [](const LogicCharacter* unit) { return Buffs::HpLeft(*unit->m_card); });
  return weakest ? Buffs::One(weakest) : Buffs::First(enemies);
}

CharacterList UnitRules::SelfCampRear(const TargetQuery& query) {
  CharacterList side = query.Battle().GetSelfCampCharacterList(query.card, false);
  std::ranges::sort(side, {}, [](const LogicCharacter* unit) { return std::pair(unit->GetPosition().x, kId(unit)); });
  // The rear is at the low end of x for the player's side and at the high end for the other.
  return query.card->m_card->is_player ? Buffs::First(side) : Buffs::Last(side);
}

CharacterList UnitRules::SkillRandomTarget(const TargetQuery& query) {
  RPGBattleSkill* skill = query.SourceSkill();
  if (!skill) return {};
  // Draws only while the skill has no target yet; after that, calls return the kept one and use up
  // no random number.
  if (!skill->random_target) skill->random_target = DrawCard(query.Enemies(), query.Battle());
  return Buffs::One(skill->random_target);
}

CharacterList UnitRules::RandomFriendOrEnemy(const TargetQuery& query) {
  CharacterList candidates = query.Enemies();
  // Friends() includes the picking unit, so it can draw itself.
  std::ranges::copy(query.Friends(), std::back_inserter(candidates));
  return Buffs::One(PickOnce(query, candidates).unit);
}

// By distance in depth only, ignoring the distance across the field.
CharacterList UnitRules::NearestEnemyInY(const TargetQuery& query) {
  CharacterList enemies = query.Enemies();
  // Gives the search below a fixed order in which to meet enemies at equal distance.
  std::ranges::sort(enemies, {},
                    [](const LogicCharacter* unit) { return std::pair(unit->GetPosition().z, kId(unit)); });
  return Buffs::One(Buffs::Lowest(enemies, [&query](const LogicCharacter* unit) {
    // Squaring drops the sign, so before and behind count alike: from 5, an enemy at 3 gives 4 and
    // beats one at 8 with 9.
    const fp way = unit->GetPosition().z - query.card->GetPosition().z;
    return way * way;
  }));
}

CharacterList UnitRules::RandomNoRepetitionEnemy(const TargetQuery& query) {
  RPGBattleSkill* skill = query.SourceSkill();
  CharacterList left = query.Enemies();
  if (query.skill_seg) {
    std::erase_if(
        left, [skill](const LogicCharacter* unit) { return !skill || Buffs::Contains(skill->attacked_targets, unit); });
  }
  const RememberedPick pick = PickOnce(query, left);
  // Recorded only when newly drawn, so asking again for a remembered pick doesn't enter it twice.
  if (pick.is_new && skill) skill->attacked_targets.push_back(pick.unit);
  return Buffs::One(pick.unit);
}

CharacterList UnitRules::MinPhysicalDefenseMagicianEnemy(const TargetQuery& query) {
  const auto is_magician = [](const LogicCharacter* unit) {
    return unit->m_card->m_main_property == EnumMainProperty::Intelligence;
  };
  return Buffs::One(
      Buffs::Lowest(Buffs::Preferring(query.Enemies(), is_magician), kOfCard<&RPGBattleCard::TotalPhysicalDefense>));
}

CharacterList UnitRules::FrontLineNearestFriend(const TargetQuery& query) {
  const CharacterList friends = query.Friends();
  const int32_t pos = query.card->m_card->m_pos;
  // The two front slots pick each other: 1 gets 2, and 2 gets 1. If that friend is missing, no
  // back slot is tried. Units further back get the nearer of the two.
  if (pos < 3) return Buffs::One(FindCardByPos(friends, pos == 1 ? 2 : 1));
  CharacterList front = Buffs::One(FindCardByPos(friends, 1));
  if (LogicCharacter* second = FindCardByPos(friends, 2)) front.push_back(second);
  LogicBattleManager::SortByDistance(front, query.card);
  return Buffs::First(front);
}

CharacterList UnitRules::NearestEnemyAtBack(const TargetQuery& query) {
  // Enemies in front are left out before distances are compared, and they don't serve as a
  // substitute when nobody stands behind.
  const CharacterList behind =
      Buffs::Where(query.Enemies(), [&query](const LogicCharacter* unit) { return !query.card->IsAtFront(unit); });
  return Buffs::One(Buffs::Lowest(behind, [&query](const LogicCharacter* unit) {
    return ShapeUtil::Distance(query.card->GetPosition(), unit->GetPosition(), query.Battle());
  }));
}
