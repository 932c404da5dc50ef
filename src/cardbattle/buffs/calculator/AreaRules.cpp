/*
 * Picks the targets of skills and normal attacks by range. Most rules collect units around a
 * point, add special objects where these count, and then filter, sort or cut the list. The order
 * of a list matters, because First and Last cut by position. EnemyInCenterRange and
 * EnemiesInFrontRange do not call the filter for units that must not be selected, so their callers
 * get the list without it.
 */
#include "cardbattle/buffs/calculator/AreaRules.h"

#include "cardbattle/buffs/calculator/HistoryRules.h"
#include "cardbattle/buffs/calculator/TargetPicks.h"
#include "cardbattle/sim/core/ShapeUtil.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"

namespace {

void Append(CharacterList& list, const CharacterList& more) {
  list.insert(list.end(), more.begin(), more.end());
}

CharacterList UnitsAround(const TargetQuery& query, const Vector3Fix& point, fp range_x, fp range_y) {
  return query.Battle().GetEnemiesInDis(point, query.card->m_card->is_player, query.range_type, range_x, range_y, true,
                                        false, EnumTarget::TargetLeft);
}

// Whom a normal attack can strike, by distance. A charmed unit stands among its own enemies.
CharacterList Attackable(const TargetQuery& query, const CharacterList& around) {
  return query.Battle().GetAliveAndPriorityEnemiesWithDistance(
      query.card, FilterOutForbidSelectedCharacter(RemoveCardFromList(around, query.card)));
}

// The limit is clamped before it becomes unsigned: -1 would otherwise turn into a huge count and
// lift the limit, while now it means no victims.
size_t MostVictims(const TargetQuery& query) {
  return std::max(query.card->m_card->m_normal_attack_max_target_num, 0);
}

}  // namespace

CharacterList AreaRules::EnemiesAround(const TargetQuery& query, const Vector3Fix& point) {
  CharacterList around = UnitsAround(query, point, query.damage_range_x, query.damage_range_y);
  Append(around, query.Battle().GetEnemiesObjectInDis(point, query.card->m_card->is_player, query.range_type,
                                                      query.damage_range_x, query.damage_range_y, true, false,
                                                      EnumTarget::TargetLeft));
  return around;
}

CharacterList AreaRules::EnemyInCenterRange(const TargetQuery& query) {
  return EnemiesAround(query, LogicSkillPlayer::GetEnemyCenter(query.card));
}

CharacterList AreaRules::RangeEnemy(const TargetQuery& query) {
  return FilterOutForbidSelectedCharacter(EnemiesAround(query, query.card->GetPosition()));
}

// Uses the units alone. With EnemiesAround the special objects would stand at the end of the list,
// and Last would pick one of them whatever its distance.
CharacterList AreaRules::EnemyFarestInRange(const TargetQuery& query) {
  return Buffs::Last(FilterOutForbidSelectedCharacter(
      UnitsAround(query, query.card->GetPosition(), query.damage_range_x, query.damage_range_y)));
}

// Friends and enemies go into one pool before the draw, so the three may come from either side in
// any mixture. Special objects are not in it.
CharacterList AreaRules::RandomThreeCardExcludeSelf(const TargetQuery& query) {
  CharacterList around = query.Battle().GetFriendsInDis(query.card, query.range_type, query.damage_range_x,
                                                        query.damage_range_y, false, true, false);
  Append(around, UnitsAround(query, query.card->GetPosition(), query.damage_range_x, query.damage_range_y));
  return GetRandomCardByCount(FilterOutForbidSelectedCharacter(around), 3, query.Battle());
}

CharacterList AreaRules::Nearest3rdAndBehindRange(const TargetQuery& query) {
  // The last of the first three is the third nearest, or the farthest one there is when fewer
  // enemies stand.
  const CharacterList third = Buffs::Last(Buffs::First(query.EnemiesByDistance(), 3));
  if (third.empty()) return {};
  // One range further ahead, in the unit's direction.
  const Vector3Fix& place = third.front()->GetPosition();
  // The side on which the third enemy stands decides the direction, and an equal x counts as
  // right. With a range of 2 and a unit length of 1, the centre lies 2 to the right of an enemy at
  // the same x or beyond, and 2 to the left of one behind.
  const bool is_right = place.x >= query.card->GetPosition().x;
  const fp offset = (is_right ? query.damage_range_x : -query.damage_range_x) * query.Battle().GetUnitLength();
  CharacterList struck =
      FilterOutForbidSelectedCharacter(EnemiesAround(query, place + Vector3Fix(offset, fp::_0, fp::_0)));
  // The shifted area need not cover the third enemy itself, so it is added here, but not a second
  // time when it was found already.
  if (!Buffs::Contains(struck, third.front())) struck.push_back(third.front());
  return struck;
}

CharacterList AreaRules::EnemiesInFrontRange(const TargetQuery& query) {
  LogicBattleManager& battle = query.Battle();
  // The range is widened by 0.05 and the centre moved ahead by slightly less than that. A range of
  // 2 with a unit length of 1 gives a width of 2.05 and a shift of 1.95.
  const fp width = query.damage_range_x + fp::_0_10 / fp::_2;
  const fp shift = width * battle.GetUnitLength() - fp::_0_10;
  const Vector3Fix center = query.card->GetPosition() + battle.GetBattleField3D(query.card) * shift;
  CharacterList enemies = query.Enemies();
  Append(enemies, battle.GetEnemyCampCharacterObjectList(query.card, false));
  return Buffs::Where(std::move(enemies), [&](const LogicCharacter* unit) {
    return ShapeUtil::CheckInRange(query.range_type, center, unit->GetPosition(), width, query.damage_range_y,
                                   query.card->m_cur_target_dir, battle);
  });
}

CharacterList AreaRules::EnemiesInFrontRangeExcludeLastSegmentTarget(const TargetQuery& query) {
  // The lookup runs on a copy with another target type, so the caller's query keeps its own. What
  // comes back is then reduced by the units that the history reports as reached for the current
  // segment index.
  TargetQuery all = query;
  all.target_type = EnumBSMTargetType::EnemiesInFrontRange;
  return Buffs::Where(GetRealTargetCardList(all), [&query](const LogicCharacter* unit) {
    return !HistoryRules::WasReached(query.skill_segment_targets_dict, query.cur_skill_seg_index, unit);
  });
}

CharacterList AreaRules::RandomEnemyInNormalAttackRange(const TargetQuery& query) {
  const RPGBattleCard& card = *query.card->m_card;
  // Shape and ranges come from the card's normal attack and its own values, not from the damage
  // range in the query, which belongs to the skill that asks.
  const CharacterList in_range = Buffs::Where(query.Enemies(), [&](const LogicCharacter* unit) {
    return ShapeUtil::CheckInRange(card.m_normal_attack->range_type, query.card->GetPosition(), unit->GetPosition(),
                                   card.MoveAttackRangeX(), card.MoveAttackRangeZ(), query.card->m_cur_target_dir,
                                   query.Battle());
  });
  return Buffs::One(PickOnce(query, in_range).unit);
}

CharacterList AreaRules::FarestEnemyAndNear(const TargetQuery& query) {
  const CharacterList farthest = Buffs::Last(query.EnemiesByDistance());
  if (farthest.empty()) return {};
  const Vector3Fix& place = farthest.front()->GetPosition();
  CharacterList around = EnemiesAround(query, place);
  LogicBattleManager::SortByDistance(around, place);  // the objects among the units
  return FilterOutForbidSelectedCharacter(std::move(around));
}

// -- Normal attacks

CharacterList AreaRules::ForcedTargets(const TargetQuery& query) {
  const BSMBuffImpact& impact = query.card->m_card->round_buff_impact;
  const std::set<int32_t>& wanted = impact.m_normal_attack_priority_target_set;
  // A negative id means that no taunt is in force. Forced targets are taken from all enemies of
  // the query without a range check here, so a taunting unit can be struck from beyond the attack
  // range.
  if (impact.m_taunt_id < 0 && wanted.empty()) return {};
  const auto is_forced = [&](const LogicCharacter* unit) {
    return unit->m_card->id == impact.m_taunt_id || wanted.contains(unit->m_card->id);
  };
  return Buffs::First(Buffs::Where(query.Enemies(), is_forced), MostVictims(query));
}

// The nearest one in range, and the others in the smaller range around the attacker.
CharacterList AreaRules::NormalAttackEnemy(const TargetQuery& query) {
  const RPGBattleCard& card = *query.card->m_card;
  const CharacterList forced = ForcedTargets(query);
  // When a buff has redirected the normal attack to another kind of target, only the forced ones
  // are left for this rule.
  if (card.round_buff_impact.m_normal_attack_target != EnumBSMTargetType::NormalAttackEnemy) return forced;
  CharacterList victims = Buffs::First(
      Attackable(query, query.Battle().GetEnemiesInDis(query.card, query.range_type, card.TotalAttackRangeX(),
                                                       card.TotalAttackRangeZ(), true, false)));
  if (victims.empty()) return forced;
  const CharacterList near = Attackable(
      query, UnitsAround(query, query.card->GetPosition(), card.m_sputtering_range_x, card.m_sputtering_range_z));
  Append(victims, RemoveCardFromList(near, victims.front()));

  // Forced targets come first and are not listed twice. With a limit of 3, A forced, B nearest and
  // A, C and D near, the list becomes A, B, C, D, and the cut leaves A, B and C.
  CharacterList struck = forced;
  Append(struck, Buffs::Where(std::move(victims),
                              [&forced](const LogicCharacter* unit) { return !Buffs::Contains(forced, unit); }));
  return Buffs::First(std::move(struck), MostVictims(query));
}

// The counterpart of NormalAttackEnemy for an attack on the unit's own side, without forced
// targets. The first friend in attack range opens the list; if there is none, the smaller range is
// not looked at either.
CharacterList AreaRules::NormalAttackSelf(const TargetQuery& query) {
  const RPGBattleCard& card = *query.card->m_card;
  const auto friends_within = [&query](fp range_x, fp range_y) {
    return FilterOutForbidSelectedCharacter(
        query.Battle().GetFriendsInDis(query.card, query.range_type, range_x, range_y, false, true, false));
  };
  CharacterList reached = Buffs::First(friends_within(card.TotalAttackRangeX(), card.TotalAttackRangeZ()));
  if (reached.empty()) return {};
  const CharacterList near = friends_within(card.m_sputtering_range_x, card.m_sputtering_range_z);
  Append(reached, RemoveCardFromList(near, reached.front()));
  return Buffs::First(std::move(reached), MostVictims(query));
}
