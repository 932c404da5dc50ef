/*
 * Supplies the behaviour that kinds of buffs share. After OnAdded has tied a buff to its skill's
 * player, OnFrameUpdate drives its interval and duration, and removal hands its visual effects
 * back to the view. Values come from the effect itself or from the source skill's factors, worked
 * out for the giver or the holder. Target searches and blows go through the one calculator of the
 * battle's skill player manager. The functions for effects and icons do nothing while the battle
 * skips its show.
 */
#include "cardbattle/buffs/core/Buff.h"

#include <utility>

#include "base/runtime/GameMistakes.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/BuffWalks.h"
#include "cardbattle/buffs/core/SkillFactors.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "engine/values/Format.h"

using enum EnumBSMDamageCalculateMode;

// -- The base steps of the hooks

void Buff::OnAdded(const BuffEvent&) {
  if (!break_with_skill || !source_skill) return;
  // The player is held weakly: if it has already gone, there is no cast left to break and no
  // callback is set. The callback captures this buff, so the buff must stay readable for as long
  // as the player may call it.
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
  // Counts only when there is an interval. With 30, the first 29 frames just count and the 30th
  // fires. The counter is reset before the hook runs, so the hook already sees a new interval.
  if (take_effect_interval > 0 && ++m_take_effect_interval_elapse >= take_effect_interval) {
    m_take_effect_interval_elapse = 0;
    OnTakeEffectInterval();
  }
  // Other duration types keep their number unchanged. The interval hook has run by now, so it
  // still saw the duration from before this frame.
  if (duration_type == BSMEffectDurationType::Delay) --duration;
}

void Buff::OnAbsorbDamage(BSMBuffBase* shield, int32_t amount) {
  for (BSMBuffBase* buff : LiveWalk(giver_card, BuffHook::HandleAbsorbDamage)) {
    // The shield is told apart by its buff_id and doesn't hear of its own absorption.
    if (buff->buff_id != shield->buff_id) buff->HandleAbsorbDamage(shield, amount);
  }
}

// -- Values

int32_t Buff::GetFinalEffectValue(int32_t base_value) const {
  // With a value of 5000 and a base of 300, type 0 gives 5000 whatever the base is, and other
  // types give 149.
  return effect_value_type == 0 ? effect_value : ByParts(base_value);
}

fp Buff::CalculateSkillSementValue(int32_t row) const {
  return CalculateSkillSegmentValue(giver_card, source_skill, row, PhysicalDamage, false, target_card);
}
fp Buff::GiverValue(int32_t row) const {
  // No target is passed, so the row is worked out without the holder.
  return CalculateSkillSegmentValue(giver_card, source_skill, row, PhysicalDamage, false, nullptr);
}
fp Buff::HolderValue(int32_t row) const {
  // The holder takes the giver's place here, while the factors are still those of the giver's
  // skill.
  return CalculateSkillSegmentValue(target_card, source_skill, row, PhysicalDamage, false, nullptr);
}

// An author who writes 10000 for five seconds means these five seconds. What has no end may go on in the next buff or
// wave, but not when the giver's death ends it.
void Buff::NameLoss(const LogicCharacter* unit) const {
  // For a dead unit or a finished battle the loss no longer matters.
  if (unit->m_card->is_dead || mLogicBattleManager->m_battle_end) return;
  const bool is_endless = duration_type == BSMEffectDurationType::Persistent;
  if (is_removed && is_endless && !giver_card->m_card->is_dead) return;
  const std::string skill = source_skill ? " of the skill " + source_skill->skill_id : "";
  // A value of 10000 lowers a factor by 1 to 0, and no division brings that back. With 9999 a
  // factor of 0.0001 remains, which can be divided out again.
  LogMistake(
      Engine::Format("The effect {0}{1} takes the whole of something, which doesn't come back when it ends: use "
                     "9999 for 10000",
                     effect_id, skill));
}

// -- What kinds do

void Buff::TriggerSkillPassiveEffect(LogicCharacter* segment_target, RPGBattleSkill* skill,
                                     BSMEffectTriggerCondition trigger) {
  LogicCharacter*& current = mLogicBattleManager->m_battle_data.CurrentSkillSegmentTarget;
  // The target has to be set before the effects fire, because their target rules may read it.
  // Afterwards the slot is null, not what it held before.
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

CharacterList Buff::InReach() const {
  // The holder comes first even if the rule doesn't pick it, and the check below keeps it from
  // appearing twice: B, holder, C becomes holder, B, C.
  CharacterList units{target_card};
  for (LogicCharacter* unit : Targets(target_card, affect_range)) {
    if (unit != target_card) units.push_back(unit);
  }
  return units;
}

CharacterList Buff::EnemiesAroundHolder(bool is_player, fp range_x, fp range_y) const {
  // Without a source skill there is no shape to go by, so a rectangle is used.
  const ShapeType shape = source_skill ? source_skill->range_type : ShapeType::Rectangle;
  return mLogicBattleManager->GetEnemiesInDis(target_card->GetPosition(), is_player, shape, range_x, range_y, true,
                                              false, EnumTarget::TargetLeft);
}

CharacterList Buff::FriendsAroundHolder(ShapeType shape, fp range_x, fp range_y) const {
  return mLogicBattleManager->GetTeamatesInDis(target_card->GetPosition(), target_card->m_card->is_player, shape,
                                               range_x, range_y, true, false, EnumTarget::TargetLeft);
}

void Buff::AfterCast(LogicCharacter* unit, std::function<void()> then) {
  unit->WaitUntil([unit] { return !unit->IsPlayingSkill(); }, std::move(then));
}

void Buff::CastThirdSkillLater(std::function<void()> afterwards) const {
  // Captures the holder and not the buff, so the callback doesn't depend on the buff's state when
  // it runs.
  AfterCast(target_card, [holder = target_card, afterwards = std::move(afterwards)] {
    // Checked when the wait is over, as the holder may die meanwhile; then `afterwards` is dropped
    // too. If only the third skill is missing, `afterwards` still runs.
    if (holder->m_card->is_dead) return;
    if (RPGBattleSkill* third = FindSkill(*holder->m_card, 3)) holder->CastPassiveSkill(third, third);
    if (afterwards) afterwards();
  });
}

void Buff::Impair(int32_t type, LogicCharacter* giver, LogicCharacter* target, int32_t frames) const {
  BSMBuffUtil::AddBuffToTargetNotBySkill(
      {.type = type, .giver = giver, .target = target, .duration = frames, .source_skill = source_skill});
}

void Buff::UseSourceSkill() const {
  const std::vector<BSMSkillSegment*> segments = source_skill->normal_skill;  // what they set off may change the skill
  for (BSMSkillSegment* segment : segments) {
    // Fresh for each segment, so none of them is told whom the earlier ones reached.
    SegmentTargets reached, reached_first;
    Calculator().CalculateSkillSegment(segment, target_card, source_skill, reached, nullptr, 0, reached_first);
  }
}

int32_t Buff::DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                       EnumBSMDamageCalculateMode mode, Blow blow) const {
  return Calculator().DoDamage(attacker, target, damage, blow.is_attack_damage, blow.attack_effect, mode,
                               source_skill_segment, source_skill, blow.recover_energy);
}

// -- Visual effects

Shown Buff::ShowEffect(LogicCharacter* unit, std::string_view suffix, bool ignore_close_effect) const {
  if (mLogicBattleManager->m_skip_show) return nullptr;
  const EffectInfo info = BSMBuffUtil::GetBuffEffectInfoByBuff(this, suffix);
  return info ? View().PlayEffectOnCharacter(unit, info.get(), true, ignore_close_effect) : nullptr;
}

void Buff::KeepEffect(LogicCharacter* unit, std::string_view suffix) {
  // An effect that wasn't shown is null and isn't kept.
  if (Shown effect = ShowEffect(unit, suffix)) m_eff_list.push_back(std::move(effect));
}

void Buff::ShowIcon(LogicCharacter* unit, Buff*& slot, int32_t type, bool on) const {
  if (mLogicBattleManager->m_skip_show) return;
  // Adding and removing must name the same icon buff, so the caller has to keep the slot between
  // the two calls.
  Buff* icon = BSMBuffFactory::GetFakeBuff(slot, type, mLogicBattleManager);
  mLogicBattleManager->m_arena.Join(icon, this);
  on ? View().AddShowIconBuff(unit, icon) : View().RemoveShowIconBuff(unit, icon);
}

void Buff::RemoveEffectList() {
  if (mLogicBattleManager->m_skip_show) return;
  for (const Shown& effect : m_eff_list) {
    if (effect) View().ReturnEffect(effect);
  }
  // Emptied so that a second call returns nothing twice, as when JustRemoveEffect is followed by
  // OnRemoved.
  m_eff_list.clear();
}
