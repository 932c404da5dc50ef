/*
 * Filters, sorts and draws units for the target rules. The filters take their list by value and
 * return what is left, so the caller's list stays as it was, while SortByRange works in place.
 * Random picks use the battle's generator, and PickOnce and GetRandomTargetList store their result
 * in the skill segment to repeat it later.
 */
#include "cardbattle/buffs/calculator/TargetPicks.h"

#include <algorithm>
#include <utility>

#include "cardbattle/sim/core/ShapeUtil.h"

CharacterList FilterOutForbidSelectedCharacter(CharacterList characters) {
  return Buffs::Where(std::move(characters), [](const LogicCharacter* unit) {
    const BSMBuffImpact& impact = unit->m_card->round_buff_impact;
    return !impact.m_forbid_selected && !impact.m_forbid_single_attack;
  });
}

CharacterList RemoveCardFromList(CharacterList characters, const LogicCharacter* card) {
  const auto place = std::ranges::find(characters, card);
  if (place != characters.end()) characters.erase(place);
  return characters;
}

bool Buffs::Contains(const CharacterList& characters, const LogicCharacter* card) {
  return std::ranges::find(characters, card) != characters.end();
}

// A unit with 450 of 1200 HP gives 3750. The maximum must not be zero.
int32_t GetHPShare(const LogicCharacter* unit) {
  return (fp(unit->m_card->m_real_cur_hp) / fp(unit->m_card->m_real_max_hp) * fp::_10000).AsInt();
}

// The limit is exclusive, so 10001 still admits a unit at full HP, whose share is 10000.
LogicCharacter* GetMinHPPercentCard(const CharacterList& characters) {
  return Buffs::Lowest(characters, GetHPShare, 10001);
}

LogicCharacter* FindCardByPos(const CharacterList& characters, int32_t pos) {
  const auto found = std::ranges::find(characters, pos, [](const LogicCharacter* unit) { return unit->m_card->m_pos; });
  return found == characters.end() ? nullptr : *found;
}

// Equal distances are settled by card id, so the result does not depend on the incoming order.
void SortByRange(CharacterList& characters, const Vector3Fix& from) {
  std::ranges::sort(characters, {}, [&from](const LogicCharacter* unit) {
    return std::pair(ShapeUtil::Distance(from, unit->GetPosition(), *unit->mLogicBattleManager), unit->m_card->id);
  });
}

// -- At random

LogicCharacter* DrawCard(const CharacterList& characters, LogicBattleManager& battle) {
  if (characters.empty()) return nullptr;
  return characters[battle.m_random_generator.PickIndex(static_cast<int32_t>(characters.size()))];
}

// Uses one random number per unit and never draws the same entry twice. Asked for three out of
// two, it returns both after two draws.
CharacterList GetRandomCardByCount(CharacterList characters, int32_t count, LogicBattleManager& battle) {
  CharacterList drawn;
  for (; count > 0 && !characters.empty(); --count) {
    const int32_t index = battle.m_random_generator.PickIndex(static_cast<int32_t>(characters.size()));
    drawn.push_back(characters[index]);
    characters.erase(characters.begin() + index);
  }
  return drawn;
}

// A remembered unit is returned without looking at the candidates. When they are empty nothing is
// remembered, so the next call tries again. Without a segment, each call draws anew.
RememberedPick PickOnce(const TargetQuery& query, const CharacterList& candidates) {
  BSMSkillSegment* segment = query.skill_seg;
  if (segment && segment->random_target) return {segment->random_target, false};
  LogicCharacter* drawn = DrawCard(candidates, query.Battle());
  if (segment) segment->random_target = drawn;
  return {drawn, drawn != nullptr};
}

CharacterList GetRandomTargetList(BSMSkillSegment* segment, const CharacterList& characters, int32_t count,
                                  LogicBattleManager& battle) {
  if (!segment) return GetRandomCardByCount(characters, count, battle);
  // Once filled, the list is returned whole, whatever count or characters are passed.
  if (segment->random_target_list.empty()) {
    segment->random_target_list = GetRandomCardByCount(characters, count, battle);
  }
  return segment->random_target_list;
}
