/*
 * Edits the holder's skill data in place, writes flags into its aggregate, or does nothing because
 * the presence of the buff is what counts. The skill functions look up a skill or the skill list
 * of a form, then change the effects, damage entries or effect lists of its segments. None of this
 * goes through Keep, so Modifier::OnRemoved has nothing to take back, and a further buff of the
 * same kind works on what the earlier one left. DetonateFoxfires shows the last case from the
 * other side: it looks on its giver for FoxfireFrozenRate, which has an empty action here.
 */
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/modifiers/Modifier.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"

// Buffs that rewrite their holder's skills, set a flag for other kinds, or are only there to be found by them. What
// they change stays for the rest of the battle.

using namespace Modify;
using enum EnumBSMBuffType::Id;
using enum ModifierRow::Whom;
using enum ModifierRow::Trait;

namespace {

// -- Skills

template <class Change>
void ForEffects(const std::vector<BSMSkillSegment*>& segments, int32_t effect_id, Change change) {
  for (const BSMSkillSegment* segment : segments) {
    // The lists hold pointers, so the change reaches the effect object itself. An effect that is
    // listed twice is changed twice, which matters for an addition but not for an assignment.
    for (BSMEffect* effect : segment->effect_list) {
      if (effect->effect_id == effect_id) change(*effect);
    }
  }
}

void RetargetEffect(Modifier& buff, LogicCharacter* holder) {
  const int32_t effect_id = buff.HolderParameter(1);
  const auto rule = static_cast<EnumBSMTargetType>(buff.HolderParameter(2));
  // The value names the skill, parameter 1 the effect in it and parameter 2 the new rule. A holder
  // without that skill is left as it is.
  RPGBattleSkill* skill = FindSkill(*holder->m_card, buff.effect_value, SkillNumber::kEquipOrFifth);
  if (!skill) return;
  const auto retarget = [rule](BSMEffect& effect) { effect.target_type = rule; };
  ForEffects(skill->normal_skill, effect_id, retarget);
  ForEffects(skill->passive_skill, effect_id, retarget);
}

void LengthenEffect(Modifier& buff, LogicCharacter* holder) {
  const int32_t effect_id = buff.Parameter(1);
  const int32_t extra = Buffs::FramesOf(buff.Row(2));
  // A value of 0 asks for a skill of the other type with index -1; from 1 on, the value counts the
  // skills, so 3 asks for false and index 2.
  RPGBattleSkill* skill = holder->GetSkillByTypeAndIndex(buff.effect_value == 0, buff.effect_value - 1);
  if (!skill) return;
  // The frames are added to what is there: two buffs with 60 extra frames lengthen the effect by
  // 120.
  const auto lengthen = [extra](BSMEffect& effect) { effect.duration += extra; };
  ForEffects(skill->passive_skill, effect_id, lengthen);
  ForEffects(skill->normal_skill, effect_id, lengthen);
}

void LetAttackHeal(Modifier& buff, LogicCharacter* holder) {
  RPGBattleSkill* attack = NormalAttackOfForm(*holder->m_card, *buff.source_skill);
  if (!attack) return;
  // The camp of the skill and the target of its segments have to change together: the attack turns
  // to its own side, and each segment then heals the friend with the least HP.
  attack->target_camp = EnumBSMTargetCamp::Oneself;
  for (const BSMSkillSegment* segment : attack->normal_skill) {
    segment->skill_damage->target_type = EnumBSMTargetType::FriendMinCurrentHP;
    segment->skill_damage->damage_type = EnumBSMDamageType::Cure;
  }
}

void LetAttackBeMagic(Modifier& buff, LogicCharacter* holder) {
  RPGBattleSkill* attack = NormalAttackOfForm(*holder->m_card, *buff.source_skill);
  if (!attack) return;
  // The mode is kept in two places, on the skill and on each damage entry. Strike, for one, reads
  // the skill's, so changing just one of them would let the two disagree.
  attack->calc_mode = EnumBSMDamageCalculateMode::MagicDamage;
  for (const BSMSkillSegment* segment : attack->normal_skill) {
    for (BSMDamageInfo& info : segment->skill_damage->damage_info_list) {
      info.damage_calculate_mode = EnumBSMDamageCalculateMode::MagicDamage;
    }
  }
}

// The segments with this effect get those of the buff's own segment, too, once more with each buff. That segment may be
// among them: then its effects double each time, and with them these buffs.
BSMBuffUtil::EffectList EffectsToAppend(const Modifier& buff) {
  return BSMBuffUtil::GetSkillSegmentEffectListByTriggerCondition(buff.source_skill_segment,
                                                                  BSMEffectTriggerCondition::SkillUsed);
}
void AppendEffects(const Modifier& buff, const RPGBattleSkill& skill, int32_t beside,
                   const BSMBuffUtil::EffectList& effects) {
  constexpr size_t kMostEffects = 10000;  // more than a frame can carry out
  for (BSMSkillSegment* segment : skill.normal_skill) {
    if (!BSMBuffUtil::IsSkillSegmentContainsBuff(segment, beside)) continue;
    // The test comes before the insertion, so a list never grows past the limit here. If a segment
    // starts with 3 effects and all of them are its own to append, eleven buffs bring it to 6144,
    // and the twelfth gives up. Segments handled earlier in the same call keep what they got.
    if (segment->effect_list.size() + effects.size() > kMostEffects) {
      return buff.mLogicBattleManager->GiveUp("a segment has more than " + std::to_string(kMostEffects) + " effects",
                                              buff.source_skill, "adds its own again and again");
    }
    segment->effect_list.insert(segment->effect_list.end(), effects.begin(), effects.end());
  }
}

void EnrichBanOnHeals(Modifier& buff, LogicCharacter* holder) {
  // The effects are collected once, before any segment grows. All segments thus get the same set,
  // even if the buff's own segment is one of them.
  const BSMBuffUtil::EffectList effects = EffectsToAppend(buff);
  for (const RPGBattleSkill* skill : SkillListOfForm(*holder->m_card, *buff.source_skill)) {
    AppendEffects(buff, *skill, ForbidCure, effects);
  }
}

void EnrichHeals(Modifier& buff, LogicCharacter* holder) {
  constexpr int32_t kSharesUltimate = 15;  // the type whose two forms heal with one ultimate
  const BSMBuffUtil::EffectList effects = EffectsToAppend(buff);
  for (const RPGBattleSkill* skill : SkillListOfForm(*holder->m_card, *buff.source_skill)) {
    AppendEffects(buff, *skill, Cure, effects);
  }
  // The loop above covers the skills of the source skill's form. For a twin skill of this type,
  // the active skills in m_skill_list get the effects as well. The type is read from the giver,
  // while the skills are the holder's.
  if (!buff.source_skill->is_twin_skill || buff.giver_card->m_card->type_id != kSharesUltimate) return;
  for (const RPGBattleSkill* skill : holder->m_card->m_skill_list) {
    if (skill->IsActiveSkill()) AppendEffects(buff, *skill, Cure, effects);
  }
}

// Others look for the buff itself.
void BeFound(Modifier&, LogicCharacter*) {}

// EndsWithCast lets Buff::OnAdded take part in the arrival. It bears on how long the buff stays,
// not on the change, which no row takes back.
constexpr ModifierRow kSkillChangeRows[] = {
    {ReplaceBuffTarget, Holder, RetargetEffect},
    {AddSpecifySkillSpecifyBuffDuration, Holder, LengthenEffect, EndsWithCast},
    {ChangeNormalAttackToCure, Holder, LetAttackHeal},
    {ChangeNormalAttackToMagicDamage, Holder, LetAttackBeMagic},
    {EnhanceCure, Holder, EnrichHeals},
    {EnhanceForbidCure, Holder, EnrichBanOnHeals},
    {ExclusiveEquipAffectSkill, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // Without such a skill nothing happens. Otherwise the suffix replaces the one that was
       // there, so repeating it makes no difference.
       RPGBattleSkill* skill = FindSkill(*holder->m_card, buff.effect_value);
       if (skill) skill->skill_show_id_suffix = "equip";
     }},

    // Flags for the kinds that these units give or hold
    {ExclusiveEquipAffectBuff, Holder,
     [](Modifier& buff, LogicCharacter* holder) { ImpactOf(holder).be_affected_buff.insert(buff.effect_value); }},
    {AddContinuousDamageAndSuckDamage, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // Values of several buffs add up here.
       ImpactOf(holder).addContinousDamageAndSuckDamage += buff.effect_value;
     },
     EndsWithCast},
    {EnhanceTotemCure, Holder,
     [](Modifier& buff, LogicCharacter* holder) { ImpactOf(holder).enhance_totem_cure_value += buff.effect_value; }},
    {EvilSelectTargetAgain, Holder,
     [](Modifier&, LogicCharacter* holder) { ImpactOf(holder).evil_select_target_again = true; }, EndsWithCast},
    {EvilUpgrade, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // These two are assigned, so the last buff of this kind wins. The duration in the next row
       // is summed up instead.
       ImpactOf(holder).evil_atk_decrease_energy = buff.effect_value;
       ImpactOf(holder).evil_interrupt_target_rate = buff.Parameter(1);
     },
     EndsWithCast},
    {IncreaseEvilDuration, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // The value is turned into frames before it is added, so the field holds frames throughout.
       ImpactOf(holder).increase_evil_duration += Buffs::FramesOf(fp(buff.effect_value));
     },
     EndsWithCast},
    {WeaknessUpgrade, Holder,
     [](Modifier& buff, LogicCharacter* holder) {
       // The limit is stored under the id of the Weakness kind and replaces an earlier entry. It
       // belongs to this holder alone, not to the kind as a whole.
       ImpactOf(holder).buff_max_count_dict[Weakness] = buff.effect_value;
       ImpactOf(holder).weakness_value = buff.Parameter(1);
     },
     EndsWithCast},

    {Gen2Clone, Holder, BeFound},
    {EnhanceClone, Holder, BeFound, EndsWithCast},
    {FoxfireFrozenRate, Holder, BeFound, EndsWithCast},
    {IncreaseMagicFlagDamage, Holder, BeFound, EndsWithCast},
    {ChangeSkillShow, Holder, BeFound, EndsWithCast},
};

}  // namespace

void AddSkillChangeKinds(BuffRegistry& kinds) {
  AddRows(kinds, kSkillChangeRows);
}
