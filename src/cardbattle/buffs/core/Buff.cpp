#include "cardbattle/buffs/core/Buff.h"

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffWalks.h"
#include "cardbattle/buffs/core/SkillFactors.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"

using enum EnumBSMDamageCalculateMode;

// -- The base steps of the hooks

void Buff::OnAdded(const BuffEvent&) {
  if (!break_with_skill || !source_skill) return;
  if (const auto player = source_skill->m_temp_skill_player.lock()) {
    player->AddBreakCallBack([this] { to_be_deleted = true; });
  }
}

void Buff::OnRemoved(const BuffEvent&) {
  RemoveEffectList();
}

void Buff::JustRemoveEffect(const BuffEvent&) {
  RemoveEffectList();
}

void Buff::OnFrameUpdate() {
  if (take_effect_interval > 0 && ++m_take_effect_interval_elapse >= take_effect_interval) {
    m_take_effect_interval_elapse = 0;
    OnTakeEffectInterval();
  }
  if (duration_type == BSMEffectDurationType::Delay) --duration;
}

void Buff::OnAbsorbDamage(BSMBuffBase* shield, int32_t amount) {
  for (BSMBuffBase* buff : LiveWalk(giver_card, BuffHook::HandleAbsorbDamage)) {
    if (buff->buff_id != shield->buff_id) buff->HandleAbsorbDamage(shield, amount);
  }
}

// -- Values

int32_t Buff::GetFinalEffectValue(int32_t base_value) const {
  return effect_value_type == 0 ? effect_value : ByParts(base_value);
}

fp Buff::CalculateSkillSementValue(int32_t row) const {
  return CalculateSkillSegmentValue(giver_card, source_skill, row, PhysicalDamage, false, target_card);
}
fp Buff::GiverValue(int32_t row) const {
  return CalculateSkillSegmentValue(giver_card, source_skill, row, PhysicalDamage, false, nullptr);
}
fp Buff::HolderValue(int32_t row) const {
  return CalculateSkillSegmentValue(target_card, source_skill, row, PhysicalDamage, false, nullptr);
}

// -- What kinds do

void Buff::TriggerSkillPassiveEffect(LogicCharacter* segment_target, RPGBattleSkill* skill,
                                     BSMEffectTriggerCondition trigger) {
  LogicCharacter*& current = mLogicBattleManager->m_battle_data.CurrentSkillSegmentTarget;
  current = segment_target;
  BSMBuffUtil::TriggerSkillPassivePartEffect(target_card, skill, trigger);
  current = nullptr;
}

BattleCalculator& Buff::Calculator() const {
  return mLogicBattleManager->mSkillPlayerMgr->Calculator();
}

CharacterList Buff::Targets(LogicCharacter* unit, EnumBSMTargetType rule, ShapeType shape, fp range_x,
                            fp range_y) const {
  return Calculator().GetTargetCardList(unit, rule, shape, range_x, range_y);
}

void Buff::UseSourceSkill() const {
  const std::vector<BSMSkillSegment*> segments = source_skill->normal_skill;  // what they set off may change the skill
  for (BSMSkillSegment* segment : segments) {
    SegmentTargets reached, reached_first;
    Calculator().CalculateSkillSegment(segment, target_card, source_skill, reached, nullptr, 0, reached_first);
  }
}

int32_t Buff::DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                       EnumBSMDamageCalculateMode mode, Blow blow) const {
  return Calculator().DoDamage(attacker, target, damage, blow.is_attack_damage, blow.attack_effect, mode,
                               source_skill_segment, source_skill, blow.recover_energy);
}

// -- Pictures

Shown Buff::ShowEffect(LogicCharacter* unit, std::string_view suffix) const {
  if (mLogicBattleManager->m_skip_show) return nullptr;
  const EffectInfo info = BSMBuffUtil::GetBuffEffectInfoByBuff(this, suffix);
  return info ? View().PlayEffectOnCharacter(unit, info.get()) : nullptr;
}

void Buff::KeepEffect(LogicCharacter* unit, std::string_view suffix) {
  if (Shown effect = ShowEffect(unit, suffix)) m_eff_list.push_back(std::move(effect));
}

void Buff::RemoveEffectList() {
  if (mLogicBattleManager->m_skip_show) return;
  for (const Shown& effect : m_eff_list) {
    if (effect) View().ReturnEffect(effect);
  }
  m_eff_list.clear();
}
