/*
 * Maps each target type to the rule that picks its units. GetRealTargetCardList first swaps a
 * delegating type for the one behind it, then looks up the rule in a sorted table, runs it, adds
 * units around the first target where a range applies, and finally drops those that may not be
 * selected. The rules draw on the unit, area and history helpers and on the filtered lists of
 * TargetQuery. The traits in the table also answer whether a blow counts as a single attack.
 */
#include "cardbattle/buffs/calculator/TargetRules.h"

#include <algorithm>

#include "cardbattle/buffs/calculator/AreaRules.h"
#include "cardbattle/buffs/calculator/HistoryRules.h"
#include "cardbattle/buffs/calculator/UnitRules.h"

using enum EnumBSMTargetType;

namespace {

using Query = const TargetQuery&;
using Unit = const LogicCharacter*;

// Bit flags, so a rule can have both: EnemyFarestInRange stores 1 | 2 = 3 and passes either test.
enum Trait : uint8_t {
  Single = 1,   // a blow under this rule counts as one at a single unit, whether or not it strikes more
  OwnRange = 2  // it uses the range itself; the others take in who stands around their first unit
};

// pick is a plain function pointer, so a lambda in the table must not capture anything. Without
// traits, a rule does not count as single, and a range may be added around its first unit.
struct TargetRule {
  EnumBSMTargetType type;
  CharacterList (*pick)(Query);
  uint8_t traits = 0;
};

// Indexed by rule number. An unlisted rule picks nobody.
constexpr TargetRule kRules[] = {
    {EnemyCamp, [](Query query) { return query.Battle().GetEnemyCampCharacterList(query.card, false); }},
    {ClosestEnemy,
     [](Query query) { return Buffs::First(UnitRules::OrLog(query.EnemiesByDistance(), "ClosestEnemy")); }, Single},
    {CurrentTarget, [](Query query) { return Buffs::One(query.Battle().m_battle_data.CurrentSkillSegmentTarget); }},
    {OneselfCamp, [](Query query) { return query.Battle().GetSelfCampCharacterList(query.card, false); }},
    {FriendMinCurrentHP, [](Query query) { return Buffs::One(GetMinHPPercentCard(query.Friends())); }, Single},
    {Oneself, [](Query query) { return Buffs::One(query.card); }, Single},
    {EnemyInCenterRange, AreaRules::EnemyInCenterRange, OwnRange},
    {FarestEnemy, [](Query query) { return Buffs::Last(query.EnemiesByDistance()); }, Single},
    {EnemyMinCurrentHP, [](Query query) { return Buffs::One(GetMinHPPercentCard(query.Enemies())); }, Single},
    {EveryEnemy, HistoryRules::NearestExcludeAllFrontSkillSegmentTargets},  // one, whatever its name says
    {RandomEnemy, [](Query query) { return Buffs::One(PickOnce(query, query.Enemies()).unit); }, Single},
    {RangeEnemy, AreaRules::RangeEnemy, OwnRange},
    {RandomExcludeLastSkillSegmentTargets, HistoryRules::RandomExcludeLastSkillSegmentTargets, Single},
    {NearestExcludeAllFrontSkillSegmentTargets, HistoryRules::NearestExcludeAllFrontSkillSegmentTargets, Single},
    {RandomWaterMarkFirst,
     [](Query query) {
       // Marked enemies take precedence; if none is marked, the draw is among all enemies. The
       // drawn unit then stays with the segment even if marks change.
       const auto is_marked = UnitRules::kOfCard<&RPGBattleCard::IsWatermarked>;
       return Buffs::One(PickOnce(query, Buffs::Preferring(query.Enemies(), is_marked)).unit);
     },
     Single},
    {FarestAndClosetEnemy, UnitRules::FarestAndClosetEnemy},
    {RecentDeadFriend, UnitRules::RecentDeadFriend, Single},
    {NearestCycle, HistoryRules::NearestCycle},
    {SkillSegmentDamageRandom, HistoryRules::SkillSegmentDamageRandom, Single},
    {LastSkillSegmentDamageRandom, HistoryRules::LastSkillSegmentDamageRandom, Single},
    {HighestInteliigence, UnitRules::HighestEnemy<&RPGBattleCard::TotalIntelligence>, Single},
    {HighestMagicalAttack, UnitRules::HighestEnemy<&RPGBattleCard::TotalMagicAttack>, Single},
    {FoxFireFlag,
     [](Query query) {
       // Takes every flagged enemy and, unlike the rules that prefer a mark, picks nobody when no
       // flag is set.
       return Buffs::Where(query.Enemies(),
                           [](Unit unit) { return unit->m_card->round_buff_impact.m_fox_fire_flag > 0; });
     }},
    {ClosestTwoEnemies, [](Query query) { return Buffs::First(query.EnemiesByDistance(), 2); }},
    {MaxEnergyEnemy, UnitRules::HighestEnemy<&RPGBattleCard::m_cur_energy>, Single},
    {RandomTeamMate,
     [](Query query) { return Buffs::One(PickOnce(query, RemoveCardFromList(query.Friends(), query.card)).unit); },
     Single},
    {MinPhysicalDefenseEnemy, UnitRules::LowestEnemy<&RPGBattleCard::TotalPhysicalDefense>, Single},
    {EnemyFarestInRange, AreaRules::EnemyFarestInRange, Single | OwnRange},
    {SecondCloseEnemy,
     [](Query query) {
       // Cuts the list to two and takes the last. Enemies at distances 3, 5 and 8 give the one at
       // 5, and a lone enemy is picked itself.
       return Buffs::Last(Buffs::First(UnitRules::OrLog(query.EnemiesByDistance(), "SecondCloseEnemy"), 2));
     },
     Single},
    {HighestHp, UnitRules::HighestEnemy<&RPGBattleCard::m_real_cur_hp>, Single},
    {RandomThreeEnmey, UnitRules::RandomEnemies<3>},
    {RandomTwoEnmey, UnitRules::RandomEnemies<2>},
    {FollowTarget,
     [](Query query) {
       // A card that follows nobody targets itself, so this rule does not come back empty for lack
       // of a follow target.
       LogicCharacter* followed = query.card->GetFollowTarget();
       return Buffs::One(followed ? followed : query.card);
     },
     Single},
    {RandomThreeCardExcludeSelf, AreaRules::RandomThreeCardExcludeSelf},
    {TwoHighestAttackFriend, UnitRules::TwoHighestAttackFriend},
    {HighestAttack, UnitRules::HighestAttack, Single},
    {RandomFriendOrFarestEnemy, UnitRules::RandomFriendOrFarestEnemy, Single},
    {Nearest3rdAnd4thEnemy, UnitRules::Nearest3rdAnd4thEnemy},
    {EnemyMinCurrentHPValue, UnitRules::LowestEnemy<&RPGBattleCard::m_real_cur_hp>, Single},
    {FrontEnemies,
     [](Query query) { return Buffs::Where(query.Enemies(), [&](Unit unit) { return query.card->IsAtFront(unit); }); }},
    {EnemyMaxCurrentHPPercent, UnitRules::EnemyMaxCurrentHPPercent},
    {RandomEnemyInClosestThree, UnitRules::RandomEnemyInClosestThree},
    {CorrespondingThreeEnemies, UnitRules::CorrespondingThreeEnemies},
    {WithoutWeaknessMarkFirst,
     [](Query query) {
       // A value of 0 or less counts as unmarked. If every enemy is marked, the draw is among all
       // of them.
       const auto is_unmarked = [](Unit unit) { return unit->m_card->round_buff_impact.is_weakness_marked_mute < 1; };
       return Buffs::One(PickOnce(query, Buffs::Preferring(query.Enemies(), is_unmarked)).unit);
     }},
    {SamePositionEnemy, UnitRules::SamePositionEnemy},
    {CorrespondingTwoEnemies, UnitRules::CorrespondingTwoEnemies},
    {UnderLineMinHPEnemy, UnitRules::UnderLineMinHPEnemy},
    {SelfCampRear, UnitRules::SelfCampRear},
    {RandomThreeTeammate,
     [](Query query) { return GetRandomTargetList(query.skill_seg, query.Friends(), 3, query.Battle()); }},
    {NearestExcludeAllFrontSkillSegmentOneTargets, HistoryRules::NearestExcludeAllFrontSkillSegmentOneTargets},
    {Nearest3rdAndBehindRange, AreaRules::Nearest3rdAndBehindRange, OwnRange},
    {RandomEnemyInBackRow,
     [](Query query) {
       // Positions 3 to 5 make up the back row. There is no fallback to other enemies: with that
       // row empty, a fresh draw yields nobody.
       const auto is_behind = [](Unit unit) { return unit->m_card->m_pos >= 3 && unit->m_card->m_pos <= 5; };
       return Buffs::One(PickOnce(query, Buffs::Where(query.Enemies(), is_behind)).unit);
     }},
    {EnemiesInFrontRange, AreaRules::EnemiesInFrontRange, OwnRange},
    {EnemiesInFrontRangeExcludeLastSegmentTarget, AreaRules::EnemiesInFrontRangeExcludeLastSegmentTarget, OwnRange},
    {SkillRandomTarget, UnitRules::SkillRandomTarget},
    {RandomFriendOrEnemy, UnitRules::RandomFriendOrEnemy},
    {RandomEnemyInNormalAttackRange, AreaRules::RandomEnemyInNormalAttackRange},
    {NearestEnemyInY, UnitRules::NearestEnemyInY},
    {Pos1Enemy, UnitRules::EnemyAtPos<1>},
    {Pos2Enemy, UnitRules::EnemyAtPos<2>},
    {Pos3Enemy, UnitRules::EnemyAtPos<3>},
    {Pos4Enemy, UnitRules::EnemyAtPos<4>},
    {Pos5Enemy, UnitRules::EnemyAtPos<5>},
    {RandomNoRepetitionEnemy, UnitRules::RandomNoRepetitionEnemy},
    {MinPhysicalDefenseMagicianEnemy, UnitRules::MinPhysicalDefenseMagicianEnemy},
    {MinMaxHpEnemy, UnitRules::LowestEnemy<&RPGBattleCard::MaxHp>},
    {FarestEnemyAndNear, AreaRules::FarestEnemyAndNear, OwnRange},
    {LastSkillSegmentBumpTarget, HistoryRules::LastSkillSegmentBumpTarget},
    {ClosestEnemyWithPriority,
     [](Query query) {
       // This list does not come from the TargetQuery helpers, so the filter has to be applied
       // here, before OrLog sees the result.
       const CharacterList enemies = query.Battle().GetAliveEnemiesWithPriority(query.card, false);
       return Buffs::First(UnitRules::OrLog(FilterOutForbidSelectedCharacter(enemies), "ClosestEnemy"));
     },
     Single},
    {NearestExcludeAllFrontSkillSegmentTargetsWithPriority,
     HistoryRules::NearestExcludeAllFrontSkillSegmentTargetsWithPriority},
    {Pos3Friend, [](Query query) { return UnitRules::UnitAtPos<3>(query.Friends()); }},
    {SameCampFriend,
     [](Query query) {
       // Compares with the camp type of the asking card, which itself matches if Friends()
       // contains it.
       const EnumCampType camp = query.card->m_card->m_camp_type;
       return Buffs::Where(query.Friends(), [camp](Unit unit) { return unit->m_card->m_camp_type == camp; });
     }},
    {DiffCampFriend,
     [](Query query) {
       // The asking card can never match here, since its camp type equals its own.
       const EnumCampType camp = query.card->m_card->m_camp_type;
       return Buffs::Where(query.Friends(), [camp](Unit unit) { return unit->m_card->m_camp_type != camp; });
     }},
    {FrontLineNearestFriend, UnitRules::FrontLineNearestFriend},
    {OneselfCampWithoutMe, [](Query query) { return RemoveCardFromList(query.Friends(), query.card); }},
    {OneselfCampInRangeWithoutMe,
     [](Query query) { return Buffs::One(query.card); }},  // the units around it are added after the rule
    {NormalAttackEnemy, AreaRules::NormalAttackEnemy},
    {NormalAttackSelf, AreaRules::NormalAttackSelf},
    {MaxForceFriend,
     [](Query query) {
       // The card is taken out first, or it could win by its own force. A card without other
       // selectable friends gets nobody.
       return Buffs::One(Buffs::Highest(RemoveCardFromList(query.Friends(), query.card),
                                        UnitRules::kOfCard<&RPGBattleCard::m_force>));
     },
     Single},
    {NearestEnemyAtBack, UnitRules::NearestEnemyAtBack},
    {LastSkillSegmentTargetList, HistoryRules::LastSkillSegmentTargetList}};
// FindRule searches by halves and would miss rules in an unsorted table. A new rule therefore
// belongs at the place given by its enum value, and a misplaced one stops the build.
static_assert(std::ranges::is_sorted(kRules, {}, &TargetRule::type));

// lower_bound stops at the first rule that is not below the type. For an unlisted type that is the
// next higher rule or the end, hence both checks.
const TargetRule* FindRule(EnumBSMTargetType type) {
  const TargetRule* rule = std::ranges::lower_bound(kRules, type, {}, &TargetRule::type);
  return rule != std::end(kRules) && rule->type == type ? rule : nullptr;
}

// Two rules delegate to another as long as no special case applies.
EnumBSMTargetType GetRuleBehind(Query query) {
  switch (query.target_type) {
    case NearestExcludeAllFrontSkillSegmentTargetsWithPriority:
      // Without a priority in force, the plain rule of the same kind does the work.
      return query.Battle().IsHavePriority(query.card) ? query.target_type : NearestExcludeAllFrontSkillSegmentTargets;
    case NormalAttackEnemy:
      // Forced targets keep the normal attack rule itself in charge. Otherwise the card's
      // m_normal_attack_target names the rule to use, so a buff impact can redirect normal
      // attacks.
      return AreaRules::ForcedTargets(query).empty() ? query.card->m_card->round_buff_impact.m_normal_attack_target
                                                     : query.target_type;
    default:
      return query.target_type;
  }
}

// Those on the side of the first unit who stand around it.
void AddAround(CharacterList& targets, Query query) {
  // The list must not be empty. The pointer is taken once, before anything is appended, so both
  // searches below share the same centre even when the list grows.
  LogicCharacter* first = targets.front();
  // Takes a pointer to a member function, so units and objects are searched with identical
  // arguments.
  const auto add = [&](auto find) {
    const CharacterList around =
        (query.Battle().*find)(first, query.range_type, query.damage_range_x, query.damage_range_y, false, true, false);
    targets.insert(targets.end(), around.begin(), around.end());
  };
  add(&LogicBattleManager::GetFriendsInDis);
  add(&LogicBattleManager::GetFriendsObjectInDis);
}

}  // namespace

// Leaves out units that forbid selection or single attacks. Rules that read the camp list from the
// battle directly, such as OneselfCamp, do not get this filter.
CharacterList TargetQuery::Friends() const {
  return FilterOutForbidSelectedCharacter(Battle().GetSelfCampCharacterList(card, false));
}
CharacterList TargetQuery::Enemies() const {
  return FilterOutForbidSelectedCharacter(Battle().GetEnemyCampCharacterList(card, false));
}
// Filtering keeps the order by distance, on which the rules rely when they take the first unit as
// the closest and the last as the farthest.
CharacterList TargetQuery::EnemiesByDistance() const {
  return FilterOutForbidSelectedCharacter(Battle().GetAliveEnemiesSortByDis(card));
}

// Entry point for all target types. Returns an empty list when the type has no rule or the rule
// finds nobody.
CharacterList GetRealTargetCardList(const TargetQuery& query) {
  const EnumBSMTargetType behind = GetRuleBehind(query);
  if (behind != query.target_type) {
    // Works on a copy, as the query is const, and starts over because the new type may delegate
    // too. A normal attack can lead to the priority rule and from there to the plain one. That is
    // the longest chain, so the recursion ends.
    TargetQuery other = query;
    other.target_type = behind;
    return GetRealTargetCardList(other);
  }
  const TargetRule* rule = FindRule(query.target_type);
  if (!rule) return {};
  CharacterList targets = rule->pick(query);

  // Both sides must be above zero; a range of 3 by 0 counts as none.
  const bool has_range = query.damage_range_x > fp::_0 && query.damage_range_y > fp::_0;
  // Rules with OwnRange have already used the range, and adding units around their first target
  // would apply it a second time.
  const bool takes_range = query.consider_range && has_range && !(rule->traits & OwnRange);
  if (takes_range && !targets.empty()) AddAround(targets, query);
  // The rule itself returned just the card, as the centre for the search. This step does not
  // depend on consider_range, and the card is taken out only afterwards, because AddAround needs
  // it at the front.
  if (query.target_type == OneselfCampInRangeWithoutMe) {
    AddAround(targets, query);
    targets = RemoveCardFromList(std::move(targets), query.card);
  }
  // A unit may target itself even while others are forbidden to select it.
  if (query.target_type == Oneself) return targets;
  // Catches units that reached the list unfiltered: whole camps, the current target, a remembered
  // pick or those added by range. Only m_forbid_selected counts here, so a unit that merely
  // forbids single attacks can still be struck as part of a camp or an area.
  return Buffs::Where(std::move(targets), [](Unit unit) { return !unit->m_card->round_buff_impact.m_forbid_selected; });
}

// Tells whether the type is listed in the table, without running its rule or following a
// delegation.
bool IsTargetRule(EnumBSMTargetType target_type) {
  return FindRule(target_type) != nullptr;
}

bool IsNormalAttack(EnumBSMTargetType target_type) {
  return target_type == NormalAttackEnemy || target_type == NormalAttackSelf;
}

// Normal attacks are settled before the table, because their number of targets depends on the
// attacker: a maximum of 1 makes a single attack, 3 does not. For other types the attacker is not
// read, and an unlisted type is not single.
bool IsSingleAttack(EnumBSMTargetType target_type, const LogicCharacter* attacker) {
  if (IsNormalAttack(target_type)) return attacker->m_card->m_normal_attack_max_target_num < 2;
  const TargetRule* rule = FindRule(target_type);
  return rule && rule->traits & Single;
}
