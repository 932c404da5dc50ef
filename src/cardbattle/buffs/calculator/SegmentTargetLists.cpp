/*
 * Turns a skill segment into the units it strikes and the effects each of them receives.
 * GetTargetCardList packs its arguments into a query and leaves the choice to
 * GetRealTargetCardList. FilterSegDamageList builds one attack per damage target, and
 * FilterSegAllList starts from that result and folds the effects of the segment into it. Target
 * lists are keyed by target type and range, so an effect aimed like the damage reuses the units
 * already found. The last two methods narrow a finished attack list and leave the one passed in
 * unchanged.
 */
#include <algorithm>

#include "cardbattle/buffs/calculator/RPGBattleCalculator.h"
#include "cardbattle/buffs/calculator/TargetPicks.h"
#include "cardbattle/sim/unit/ReversedCamp.h"

CharacterList RPGBattleCalculator::GetTargetCardList(LogicCharacter* card, EnumBSMTargetType target_type,
                                                     ShapeType range_type, fp damage_range_x, fp damage_range_y,
                                                     SegmentTargets* targets_dict, int32_t cur_skill_seg_index,
                                                     BSMSkillSegment* skill_seg, bool consider_range) {
  // A named local, so it lives until the targets have been picked; a temporary would be destroyed
  // at the end of this statement.
  const ReversedCamp reversed(card->m_card);
  // Holds the dictionary alive during the query, which carries just the raw pointer. If the owner
  // is gone, the query gets null.
  const auto one_targets = m_skill_segment_one_targets_dict.lock();
  return GetRealTargetCardList({.card = card,
                                .target_type = target_type,
                                .range_type = range_type,
                                .damage_range_x = damage_range_x,
                                .damage_range_y = damage_range_y,
                                .skill_segment_targets_dict = targets_dict,
                                .skill_segment_one_targets_dict = one_targets.get(),
                                .cur_skill_seg_index = cur_skill_seg_index,
                                .skill_seg = skill_seg,
                                .consider_range = consider_range});
}

// Keeps the order of the attacks. Both branches pass false for consider_range, so the general step
// that adds units around the first target is skipped. With include_buff_target, All as the
// duration lets every effect through, so units reached by an effect alone are listed too.
CharacterList RPGBattleCalculator::GetSkillSemgentDamageTargetList(BSMSkillSegment* segment, LogicCharacter* attacker,
                                                                   SegmentTargets& targets_dict,
                                                                   bool include_buff_target) {
  CharacterList targets;
  for (const AtkOnSkillSegment& attack :
       include_buff_target ? FilterSegAllList(attacker, segment, targets_dict, BSMEffectDurationType::All,
                                              BSMEffectDurationType::All, false)
                           : FilterSegDamageList(attacker, segment, targets_dict, false)) {
    targets.push_back(attack.target);
  }
  return targets;
}

// Scales the ranges to whole numbers so that they make stable text. Type 3 with ranges 1.5 and 2
// gives "3-15000-20000". Ranges that differ by less than a ten-thousandth can share a key.
std::string RPGBattleCalculator::GetTargetTypeKey(EnumBSMTargetType target_type, fp range_x, fp range_y) {
  const auto number = [](fp range) { return std::to_string((range * fp::_10000).AsInt()); };
  return std::to_string(static_cast<int32_t>(target_type)) + "-" + number(range_x) + "-" + number(range_y);
}

namespace {

// Leaves damage and effects for the callers to fill in, since an attack may carry one without the
// other.
AtkOnSkillSegment MakeAttack(LogicCharacter* attacker, LogicCharacter* target, const BSMSkillSegment& segment) {
  AtkOnSkillSegment attack;
  attack.attacker = attacker;
  attack.target = target;
  attack.skill_seg.index = segment.index;
  attack.skill_seg.source_skill = segment.source_skill;
  return attack;
}

}  // namespace

// Needs a segment with both skill_damage and source_skill, as neither is checked before use.
// FilterSegAllList runs through here and needs the same.
RPGBattleCalculator::Attacks RPGBattleCalculator::FilterSegDamageList(LogicCharacter* attacker,
                                                                      BSMSkillSegment* segment,
                                                                      SegmentTargets& targets_dict, bool consider_range,
                                                                      TargetsByKey* target_list_map) {
  const RPGBattleSkillDamage& damage = *segment->skill_damage;
  const CharacterList targets =
      GetTargetCardList(attacker, damage.target_type, segment->source_skill->range_type, damage.damage_range_x,
                        damage.damage_range_y, &targets_dict, segment->index, segment, consider_range);
  // Hands the list to FilterSegAllList under its key, so that an effect with the same key need not
  // run the rule again.
  if (target_list_map) {
    (*target_list_map)[GetTargetTypeKey(damage.target_type, damage.damage_range_x, damage.damage_range_y)] = targets;
  }
  Attacks attacks;
  for (LogicCharacter* target : targets) {
    AtkOnSkillSegment& attack = attacks.emplace_back(MakeAttack(attacker, target, *segment));
    // Set just for damage targets; an attack that FilterSegAllList adds for an effect goes without
    // these two.
    attack.skill_seg.skill_damage = segment->skill_damage;
    attack.have_skill_damage = true;
  }
  return attacks;
}

// Merges damage and effects into one attack per effect target. If the damage strikes A and B and
// an effect reaches B and C, the result is A with damage, B with damage and the effect, and C with
// the effect alone. Damage targets come first, and the others follow in the order in which effects
// reach them.
RPGBattleCalculator::Attacks RPGBattleCalculator::FilterSegAllList(LogicCharacter* attacker, BSMSkillSegment* segment,
                                                                   SegmentTargets& targets_dict,
                                                                   BSMEffectDurationType dur_type,
                                                                   BSMEffectDurationType second_dur_type,
                                                                   bool consider_range) {
  TargetsByKey targets_by_key;
  Attacks attacks = FilterSegDamageList(attacker, segment, targets_dict, consider_range, &targets_by_key);
  for (BSMEffect* effect : segment->effect_list) {
    const BSMEffectDurationType duration = effect->duration_type;
    // All in dur_type switches the filter off, whatever second_dur_type is. Otherwise an effect
    // passes when its duration equals either of the two.
    if (dur_type != BSMEffectDurationType::All && duration != dur_type && duration != second_dur_type) continue;
    const std::string key = GetTargetTypeKey(effect->target_type, effect->range_x, effect->range_y);
    if (!targets_by_key.Contains(key)) {
      // Runs without the segment dictionary and with index 0, unlike the damage lookup. The shape
      // can stay out of the key because all lookups in one call share that of the source skill.
      targets_by_key[key] = GetTargetCardList(attacker, effect->target_type, segment->source_skill->range_type,
                                              effect->range_x, effect->range_y, nullptr, 0, segment, consider_range);
    }
    for (LogicCharacter* target : targets_by_key.At(key)) {
      const auto id_of = [](const AtkOnSkillSegment& attack) { return attack.target->m_card->id; };
      auto attack = std::ranges::find(attacks, target->m_card->id, id_of);
      // insert returns the place of the new entry, so the line below works for a found attack and
      // an added one alike.
      if (attack == attacks.end()) attack = attacks.insert(attack, MakeAttack(attacker, target, *segment));
      attack->skill_seg.effect_list.push_back(effect);
    }
  }
  return attacks;
}

// Works on a copy and compares units by pointer, where FilterSegAllList matches them by card id.
RPGBattleCalculator::Attacks RPGBattleCalculator::FilterSegByExcludeCharacterList(const Attacks& seg_list,
                                                                                  const CharacterList& excluded) {
  Attacks left = seg_list;
  std::erase_if(left,
                [&excluded](const AtkOnSkillSegment& attack) { return Buffs::Contains(excluded, attack.target); });
  return left;
}

// Gives at most one attack, the first at this target, and an empty list when there is none.
RPGBattleCalculator::Attacks RPGBattleCalculator::FilterSegForTarget(const LogicCharacter* target,
                                                                     const Attacks& seg_list) {
  const auto found = std::ranges::find(seg_list, target, &AtkOnSkillSegment::target);
  return found == seg_list.end() ? Attacks() : Attacks{*found};
}
