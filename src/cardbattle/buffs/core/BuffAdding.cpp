/*
 * Turns an effect into a buff on a unit, or drops it; the caller gets no answer either way.
 * AddEffectToTarget rolls the chance and works out the value from the giver,
 * AddBuffToTargetNotBySkill builds an effect from an order, and both end in AddBuffToTarget. There
 * the target is checked, the buff is made, filled and handed to the battle's arena, and a rival
 * may have to leave. Only then does the buff start and join the target's buff_list. The questions
 * at the end read the lists and change nothing.
 */
#include <algorithm>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/NestingLimit.h"
#include "cardbattle/buffs/core/SkillFactors.h"
#include "cardbattle/sim/data/CardModels.h"

// From an effect to a buff on a unit. The order of the checks is part of the rules: some of them draw random numbers,
// and what a refusal has used up by then stays used up.

using enum EnumBSMDamageCalculateMode;

void BSMBuffUtil::AddEffectToTarget(LogicCharacter* giver, LogicCharacter* target, BSMEffect* effect, bool is_no_hit) {
  // A miss stops only effects that are not marked is_buff. It does so before the draw, so they use
  // up no random number.
  if (is_no_hit && !effect->is_buff) return;
  // With a rate of 2500 a draw of 2500 still passes and 2501 is refused. A rate of 10000 cannot
  // fail, but the number is drawn all the same.
  if (effect->rate < giver->mLogicBattleManager->m_random_generator.RandRangeInt(0, 10000)) return;
  const RPGBattleCard& card = *giver->m_card;
  // Equal attacks count as physical: 500 against 500 makes the comparison false.
  const auto mode = card.m_real_physical_attack < card.m_real_magic_attack ? MagicDamage : PhysicalDamage;
  const fp value = CalculateSkillSegmentValue(giver, effect->source_skill, effect->factor_index, mode, false, target);
  AddBuffToTarget(giver, target, effect, value.AsInt());
}

namespace {

bool CanReachDead(const BSMEffect& effect) {
  return effect.can_add_to_dead || effect.effect_id == EnumBSMBuffType::Revive ||
         effect.effect_id == EnumBSMBuffType::NotPhysicalDieRevive || effect.effect_id == EnumBSMBuffType::DelayRevive;
}

bool IsImmuneToDebuff(const RPGBattleCard& card, const BSMEffect& effect) {
  // The flag of the round stops every debuff, while CanImmuneDebuff is asked only about one that
  // can be dispelled.
  return card.round_buff_impact.is_immune_debuff || (effect.can_be_dispel && card.CanImmuneDebuff());
}

bool IsImmuneToControl(const RPGBattleCard& card) {
  return card.round_buff_impact.is_immune_controll_debuff || card.CanImmuneControllDebuff();
}

bool IsAdmitted(const LogicCharacter* giver, LogicCharacter* target, const BSMEffect& effect) {
  const RPGBattleCard& card = *target->m_card;
  if (card.is_dead && !target->Reviving() && !CanReachDead(effect)) return false;
  if (giver != target && card.round_buff_impact.m_forbid_selected) return false;
  if (!effect.CanTrigger()) return false;
  if (!effect.is_buff && IsImmuneToDebuff(card, effect)) return false;
  // The cue plays only when the checks above have passed. The other refusals, the count below
  // included, are silent.
  if (effect.is_controll_buff && IsImmuneToControl(card)) {
    target->mLogicBattleManager->View().Play(target, UnitCue::ImmuneControllHud);
    return false;
  }
  return !BSMBuffUtil::IsBuffExceedMaxCount(effect, giver, target);
}

// Must run before MakeRoomFor, which compares the effect id, source skill, accumulation flags and
// duration that are copied here.
void Fill(BSMBuffBase& buff, LogicCharacter* giver, LogicCharacter* target, BSMEffect* effect, int32_t effect_value) {
  buff.effect_id = effect->effect_id;
  buff.giver_card = giver;
  buff.target_card = target;
  buff.is_enbuff = effect->is_buff;
  buff.is_accumulation = effect->is_accumulation;
  buff.is_accumulation_with_same_skill = effect->is_accumulation_with_same_skill;
  buff.effect_from = effect->effect_from;
  buff.is_passive_segment = effect->is_passive_segment;
  buff.source_skill = effect->source_skill;
  buff.source_skill_segment = effect->source_skill_segment;
  buff.source_effect = effect;
  buff.effect_value = effect_value;
  buff.duration = buff.original_duration = effect->duration;
  buff.duration_type = effect->duration_type;
  buff.rate = effect->rate;
  buff.affect_range = effect->affect_range;
  buff.effect_value_type = effect->effect_value_type;
  buff.range_x = effect->range_x;
  buff.range_y = effect->range_y;
  buff.take_effect_interval = buff.original_take_effect_interval = effect->take_effect_interval;
  buff.show_icon = effect->show_icon;
  buff.buff_icon_list = effect->buff_icon_list;
  buff.factor_index = effect->factor_index;
  buff.break_with_skill = effect->source_skill && effect->source_skill->is_continous_cast;
  buff.is_controll_buff = effect->is_controll_buff;
  buff.can_be_dispel = effect->can_be_dispel;
}

// The newest buff that cannot stand beside the new one gives way, unless it would last longer.
bool MakeRoomFor(const BSMBuffBase& buff, LogicCharacter* target) {
  const auto& buffs = target->m_card->buff_list;
  const auto rival = std::find_if(buffs.rbegin(), buffs.rend(), [&buff](const BSMBuffBase* old) {
    return !BSMBuffUtil::CanTwoBuffExistAtSameTime(*old, buff);
  });
  if (rival == buffs.rend()) return true;
  // A new buff of 2 against a rival's 3 is refused; with 3 against 3 the old one goes. A
  // persistent newcomer skips the comparison, so its duration number does not matter.
  if (buff.duration_type != BSMEffectDurationType::Persistent && buff.duration < (*rival)->duration) return false;
  // Only this one rival goes, even if older ones clash as well. The iterator must not be used
  // afterwards, as the removal changes the list it points into.
  BSMBuffUtil::RemoveBuff(*rival, target);
  return true;
}

}  // namespace

void BSMBuffUtil::AddBuffToTarget(LogicCharacter* giver, LogicCharacter* target, BSMEffect* effect,
                                  int32_t effect_value) {
  LogicBattleManager& battle = *target->mLogicBattleManager;
  const NestingLimit nesting(battle, effect->source_skill);
  // The nesting object lives until the method returns, so buffs that OnAdded adds in turn are made
  // while it is still held.
  if (!nesting || !IsAdmitted(giver, target, *effect)) return;
  Buff* buff = BSMBuffFactory::GetBuffByEffectId(effect->effect_id, &battle);
  if (!buff) return;

  // The id is taken before a rival is looked for, so a refused buff leaves a gap: after 7 the
  // refused one takes 8 and the next gets 9.
  buff->buff_id = ++battle.m_battle_data.cur_buff_id;
  Fill(*buff, giver, target, effect, effect_value);
  battle.m_arena.Join(effect, buff);  // one that no skill has
  if (!MakeRoomFor(*buff, target)) return battle.m_arena.Retire(buff);
  // Counted only now, so a buff that a rival kept out does not count as a trigger.
  effect->AddTriggerCount();
  // The buff is still off the list here, so a GetBuffCount made inside the hook does not include
  // it.
  buff->OnAdded({});
  if (target->m_card->is_dead) battle.Wake(target);
  target->m_card->buff_list.push_back(buff);
  battle.View().AddBuff(target, buff);
}

void BSMBuffUtil::AddBuffToTargetNotBySkill(const BuffOrder& order) {
  auto* effect = order.target->mLogicBattleManager->m_arena.New<BSMEffect>();
  effect->effect_id = order.type;
  effect->duration = order.duration;
  effect->duration_type = GetEffectDurationType(order.duration);
  effect->take_effect_interval = order.interval;
  effect->effect_from = order.effect_from;
  effect->source_skill = order.source_skill;
  effect->effect_value_type = order.effect_value_type;
  effect->affected_by_enemey_lv = true;
  effect->show_icon = order.show_icon;
  SetEffectFixedProperty(*effect);
  // Goes past AddEffectToTarget, so no rate is rolled and the order's value is used as it is. The
  // effect must be complete by now, since the checks and Fill read it.
  AddBuffToTarget(order.giver, order.target, effect, order.effect_value);
  order.target->mLogicBattleManager->m_arena.Retire(effect);  // unless a buff has it
}

// -- Questions

// A giver without an entry for weakness cannot give it.
bool BSMBuffUtil::IsBuffExceedMaxCount(const BSMEffect& effect, const LogicCharacter* giver,
                                       const LogicCharacter* target) {
  // The limit is the giver's, but the buffs counted are those on the target, whoever gave them.
  // With a limit of 3, a target that has 2 gets another and one that has 3 does not.
  const int32_t* most = giver->m_card->round_buff_impact.buff_max_count_dict.Find(effect.effect_id);
  if (!most) return effect.effect_id == EnumBSMBuffType::Weakness;
  return GetBuffCount(target, effect.effect_id) >= *most;
}

int32_t BSMBuffUtil::GetBuffCount(const LogicCharacter* unit, int32_t effect_id) {
  return static_cast<int32_t>(std::ranges::count(unit->m_card->buff_list, effect_id, &BSMBuffBase::effect_id));
}

// Skills are the same when they have the same slot, whoever they belong to.
bool BSMBuffUtil::CanTwoBuffExistAtSameTime(const BSMBuffBase& old_buff, const BSMBuffBase& new_buff) {
  if (old_buff.effect_id != new_buff.effect_id) return true;
  const RPGBattleSkill *old_skill = old_buff.source_skill, *new_skill = new_buff.source_skill;
  const bool is_same_skill = old_skill && new_skill && old_skill->skill_index == new_skill->skill_index;
  // Only the new buff's flags decide, so swapping the two can change the answer. Two buffs from
  // slot 1 ask the same-skill flag; slots 1 and 2, or a buff without a skill, ask is_accumulation.
  return is_same_skill ? new_buff.is_accumulation_with_same_skill : new_buff.is_accumulation;
}

// Goes by the id alone, unlike IsAdmitted, which reads the effect's is_controll_buff.
bool BSMBuffUtil::IsControlTypeBuff(int32_t effect_id) {
  switch (effect_id) {
    case EnumBSMBuffType::BSMBuffTypeDizzy:
    case EnumBSMBuffType::Sleep:
    case EnumBSMBuffType::Twining:
    case EnumBSMBuffType::BlowUp:
    case EnumBSMBuffType::Frozen:
    case EnumBSMBuffType::CantSelectedAndMove:
    case EnumBSMBuffType::Hypnosis:
    case EnumBSMBuffType::Exile:
    case EnumBSMBuffType::Imprison:
      return true;
    default:
      return false;
  }
}

// Looks only at the id, not at the can_be_dispel flag that ClearAllDeBuff goes by.
bool BSMBuffUtil::BuffCanBeDispeled(const BSMBuffBase& buff) {
  return buff.effect_id != EnumBSMBuffType::Imprison;
}

bool BSMBuffUtil::IsSkillSegmentContainsBuff(const BSMSkillSegment* segment, int32_t effect_id) {
  return std::ranges::find(segment->effect_list, effect_id, &BSMEffect::effect_id) != segment->effect_list.end();
}
