/*
 * Gives units bonuses, healing or new skill rules depending on how a fight is going, mostly on how
 * much HP the holder, its friends or its enemies have left. Every class does its checking in
 * OnFrameUpdate, so an answer is at most as old as the last frame. The bonuses go into numbers on
 * the unit that other buffs change too. Classes that switch a bonus on and off therefore keep the
 * present state in a member, so that it is applied once per crossing and the same amount is taken
 * off again.
 */
#include <algorithm>

#include "cardbattle/buffs/calculator/TargetPicks.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/core/UndoableChange.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Buffs that watch somebody's HP and act when it crosses a threshold.

using enum EnumBSMBuffType::Id;

namespace {

// The holder takes less damage while it is low.
class BSMBuffHPLessThanDecreaseDamage : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    mHpLessThan = Factor();
    // Stored as the factor left over: a share of 0.3 gives 0.7. Switch uses this same number both
    // ways, so what is taken off matches what was put on.
    mDecreaseDamage = fp::_1 - Share(1);
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    // HP exactly at the threshold does not count as low.
    Switch(Buffs::HpLeft(*target_card->m_card) < mHpLessThan);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    Switch(false);
  }

 private:
  void Switch(bool on) {
    // Scaling adds up with each call, so repeated frames on the same side must stop here. It also
    // makes the call from OnRemoved harmless when the bonus is off.
    if (on == mHasDecreasedDamage) return;
    mHasDecreasedDamage = on;
    Scale<&BSMBuffImpact::damage_reduction>(target_card, mDecreaseDamage, on);
    if (on) View().Play(target_card, UnitCue::SelfIncreasedDefenseHud);
  }

  fp mHpLessThan, mDecreaseDamage;
  bool mHasDecreasedDamage = false;
};

// The holder takes less damage the more hits it has taken of late.
class BSMBuffSufferDamageMoreDecreaseDamageMore : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    mRecentSecondFrame = Buffs::FramesOf(fp(effect_value));
    mDecreasePerDamage = Share(1);
    mMaxDecreaseDamage = Share(2);
    View().Play(target_card, UnitCue::SelfIncreasedDefenseHud);
  }
  void OnHPChange(const BuffEvent& event) override {
    // Heals are left out, and so is an event without an amount, which counts as 0.
    if (event.change_hp.value_or(0) < 0 && IsHolder(event.change_hp_character)) {
      mDamageFrameList.push_back(target_card->m_cur_frame);
    }
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    const int32_t now = target_card->m_cur_frame;
    // Frames are appended in rising order, so everything before the first recent one is too old.
    // With a window of 60, a hit at frame 100 still counts at 160 and is dropped at 161. If none
    // is recent, the whole list is emptied.
    const auto recent = std::ranges::find_if(mDamageFrameList,
                                             [this, now](int32_t frame) { return now - frame <= mRecentSecondFrame; });
    mDamageFrameList.erase(mDamageFrameList.begin(), recent);
    const auto count = static_cast<int32_t>(mDamageFrameList.size());
    if (count == mLastDamageCount) return;
    // The old reduction must come off before the count changes, because ReduceDamage works out its
    // factor from mLastDamageCount.
    ReduceDamage(false);
    mLastDamageCount = count;
    ReduceDamage(true);
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    ReduceDamage(false);
  }

 private:
  void ReduceDamage(bool on) const {
    // With 0.05 per hit and a maximum of 0.3, four hits give a factor of 0.8, and eight hits stop
    // at 0.7.
    const fp reduction = fixmath::Min(mMaxDecreaseDamage, fp(mLastDamageCount) * mDecreasePerDamage);
    Scale<&BSMBuffImpact::damage_reduction>(target_card, fp::_1 - reduction, on);
  }

  std::vector<int32_t> mDamageFrameList;  // when the holder was hit, on its own frames
  int32_t mRecentSecondFrame = 0, mLastDamageCount = 0;
  fp mDecreasePerDamage, mMaxDecreaseDamage;
};

// A skill's passive effects help the holder when it is low.
class BSMBuffTriggerBuffWhenUnderHP : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    trigger_count = HolderParameter(1);
    trigger_skill_index = HolderParameter(2);
  }
  void OnFrameUpdate() override {
    const RPGBattleCard& card = *target_card->m_card;
    // A negative count means no limit, while 0 means the effects never trigger.
    const bool has_limit = trigger_count >= 0;
    if (has_limit && count >= trigger_count) return;
    if (card.m_real_cur_hp >= ByParts(card.MaxHp())) return;
    const RPGBattleSkill* skill = FindSkill(card, trigger_skill_index, SkillNumber::kEquipSkill, source_skill);
    BSMBuffUtil::TriggerSkillPassivePartEffect(target_card, skill, BSMEffectTriggerCondition::BuffTigger);
    // Counts frames, not crossings: with a limit of 3, a holder that stays low triggers in three
    // updates running. The count does not start again when HP recovers.
    ++count;
  }

 private:
  int32_t trigger_count = 0, trigger_skill_index = 0, count = 0;
};

// All the holder's friends cast faster while one of them is low.
class BSMBuffTriggerSpeedupTeamateSkill : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override { special_show = special_show_icon = true; }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    CharacterList friends = mLogicBattleManager->GetCharacters(target_card->m_card->is_player, false);
    // The holder's own HP must not set this off, nor does the holder get the speed.
    std::erase_if(friends, [this](const LogicCharacter* unit) { return IsHolder(unit); });
    // Goes on only when the answer differs from the state in force, so each friend's speed changes
    // once per crossing.
    if (std::ranges::any_of(friends, IsLow) == has_triggerd) return;
    has_triggerd = !has_triggerd;
    std::ranges::for_each(friends, [this](LogicCharacter* unit) { has_triggerd ? SpeedUp(unit) : SlowDown(unit); });
    if (!has_triggerd) RemoveEffectList();
  }

 private:
  static bool IsLow(const LogicCharacter* unit) {
    // Low means 30% or less: with 1000 maximum HP, 300 still counts.
    return unit->m_card->m_real_cur_hp <= (fp::_3 / fp::_10 * fp(unit->m_card->m_real_max_hp)).AsInt();
  }
  void SpeedUp(LogicCharacter* unit) {
    unit->m_card->round_buff_impact.m_skill_speed_increase_value += effect_value;
    KeepEffect(unit);
    View().AddShowIconBuff(unit, this);
    View().Play(unit, UnitCue::SpeedUpSkillHud);
  }
  void SlowDown(LogicCharacter* unit) {
    unit->m_card->round_buff_impact.m_skill_speed_increase_value -= effect_value;
    View().RemoveShowIconBuff(unit, this);
  }

  bool has_triggerd = false;
};

// A holder that fights by itself keeps its ultimate for enemies that are low: for its target, and an improved one for
// any.
class BSMBuffCantCastUltimateAboveHP : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override { FindEnemies(); }
  void OnFrameUpdate() override { DoUpdate(); }
  void OnAutoBattleChange(bool) override { DoUpdate(); }
  void OnDead(const BuffEvent&) override {
    // Only the rule for any enemy looks at the single entries of the list. The rule for the
    // current target needs it just to be non-empty.
    if (WatchesAll()) FindEnemies();
  }

 private:
  void FindEnemies() { enemy_list = mLogicBattleManager->GetEnemyCampCharacterList(target_card, false); }
  bool WatchesAll() const { return Impact().be_affected_buff.contains(effect_id); }
  bool IsLow(const LogicCharacter* unit) const { return unit->m_card->m_real_cur_hp < ByParts(unit->m_card->MaxHp()); }

  void DoUpdate() {
    if (enemy_list.empty()) FindEnemies();
    if (!mLogicBattleManager->m_is_auto_battle) {
      // A player who controls the battle by hand may cast the ultimate at any time.
      has_set = false;
    } else if (!enemy_list.empty()) {
      has_set = HoldsBack();
    }
    Impact().disable_ultimate_skill = has_set;
  }
  // An enemy with 0 HP is no reason to release the ultimate. For a single target the present state
  // matters as well: at 0 HP a held ultimate stays held and a free one stays free. Without a
  // target nothing changes.
  bool HoldsBack() const {
    const auto is_worth_it = [this](const LogicCharacter* unit) {
      return unit->m_card->m_real_cur_hp != 0 && IsLow(unit);
    };
    if (WatchesAll()) return std::ranges::none_of(enemy_list, is_worth_it);
    const LogicCharacter* target = target_card->m_cur_target;
    if (!target) return has_set;
    return has_set ? !is_worth_it(target) : !IsLow(target);
  }

  CharacterList enemy_list;
  bool has_set = true;
};

// The holder hunts the weakest enemy, with its normal attack and its third skill, as long as one is low.
class BSMFixedAttackWhenEnemyLowHP : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override { speed_up = Parameter(1); }
  void OnFrameUpdate() override {
    // Unlocking comes first, so that when the old target dies and another enemy is low, the bonus
    // is taken off and put on again within one frame.
    if (lock_target && (lock_target->m_card->is_dead || !IsLow(lock_target))) UnLockAttack();
    const CharacterList enemies = Targets(giver_card, EnumBSMTargetType::EnemyMinCurrentHP);
    if (enemies.empty() || !IsLow(enemies.front())) return;
    // A non-null lock_target means the bonus and the aiming rules are in force. Moving on to a
    // weaker enemy only replaces the pointer, so the speed is not added twice.
    if (!lock_target) LockAttack();
    lock_target = enemies.front();
  }

 private:
  bool IsLow(const LogicCharacter* unit) const { return GetHPShare(unit) < effect_value; }
  void LockAttack() {
    const RPGBattleCard& card = *target_card->m_card;
    Impact().m_skill_speed_increase_value += speed_up;
    Aim(card.m_normal_attack->normal_skill);
    if (const RPGBattleSkill* third = FindSkill(card, 3)) {
      Aim(third->normal_skill);
      Aim(third->passive_skill);
    }
  }
  void Aim(const std::vector<BSMSkillSegment*>& segments) {
    for (const BSMSkillSegment* segment : segments) {
      // A reference into the segment's own damage data, so the new rule acts on the skill itself
      // until it is undone.
      EnumBSMTargetType& rule = segment->skill_damage->target_type;
      record.push_back(UndoableChange::Set(rule, EnumBSMTargetType::EnemyMinCurrentHP, rule));
    }
  }
  void UnLockAttack() {
    Impact().m_skill_speed_increase_value -= speed_up;
    for (const UndoableChange& change : record) change.Undo();
    record.clear();
    lock_target = nullptr;
  }

  LogicCharacter* lock_target = nullptr;
  int32_t speed_up = 0;
  std::vector<UndoableChange> record;  // the segments' own rules
};

// Heals the holder when it comes out of the state in which it cannot fall below some HP, unless it was controlled
// there.
class BSMHero24CureWhenSkill1End : public TimedBuff {
 public:
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (target_card->HasBuff(ChangeMinHp)) {
      has_in_skill_1 = true;
      // One controlled frame is enough to lose the heal, even if the holder is free again before
      // the state ends.
      has_been_controlled_in_skill |= target_card->m_card->Controlled();
      return;
    }
    if (has_in_skill_1 && !has_been_controlled_in_skill) {
      Calculator().TakeCure(target_card, target_card, effect_value);
    }
    // Cleared on leaving the state, so the heal comes once and the next stay is judged afresh.
    has_in_skill_1 = has_been_controlled_in_skill = false;
  }

 private:
  bool has_in_skill_1 = false, has_been_controlled_in_skill = false;
};

// Slows the holder's energy recovery for as long as the giver lives, at most for the buff's own
// time. The factor is worked out from effect_value both when added and when removed, so that value
// must not change in between.
class BSMBuffDecreaseEnergyRecoverUtilReleaseDie : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    Scale<&BSMBuffImpact::m_decrease_energy_recover_factor>(target_card, Buffs::LoweredBy(effect_value));
    View().Play(target_card, UnitCue::DecreaseEnergyRecoverHud);
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (giver_card->m_card->is_dead) to_be_deleted = true;
  }
  void OnRemoved(const BuffEvent&) override {
    Scale<&BSMBuffImpact::m_decrease_energy_recover_factor>(target_card, Buffs::LoweredBy(effect_value), false);
  }
};

}  // namespace

void AddHpKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffHPLessThanDecreaseDamage>(HPLessThanDecreaseDamage);
  kinds.Add<BSMBuffSufferDamageMoreDecreaseDamageMore>(SufferDamageMoreDecreaseDamageMore);
  kinds.Add<BSMBuffTriggerBuffWhenUnderHP>(TriggerBuffWhenUnderHP);
  kinds.Add<BSMBuffTriggerSpeedupTeamateSkill>(TriggerSpeedupTeamateSkill);
  kinds.Add<BSMBuffCantCastUltimateAboveHP>(CantCastUltimateAboveHP);
  kinds.Add<BSMFixedAttackWhenEnemyLowHP>(FixedAttackWhenEnemyLowHP);
  kinds.Add<BSMHero24CureWhenSkill1End>(Hero24CureWhenSkill1End);
  kinds.Add<BSMBuffDecreaseEnergyRecoverUtilReleaseDie>(DecreaseEnergyRecoverUtilReleaseDie);
}
