/*
 * Buffs whose action is gated by frame counts. Some step in before a hit and return the damage
 * that still gets through, one answers a death, one feeds a growing bonus into the damage formula,
 * and the others look for their condition on each frame update. OnAdded turns the configured times
 * into frames. After that a buff either counts its own updates or compares frame numbers, and
 * these come from the battle in one case and from the giver in RecoveryTime, so the two must not
 * be mixed.
 */
#include <algorithm>
#include <utility>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Buffs that act when something happens and then need their time before they can act again.

using enum EnumBSMBuffType::Id;

namespace {

// The holder escapes a hit by casting the buff's skill. Each further hit brings the next escape nearer.
class BSMBuffTeleportWhenGetHurt : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    m_cd = Buffs::FramesOf(fp(effect_value));
    m_get_hurt_decrease_cd = Buffs::FramesOf(Row(1));
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (!m_can_teleport) Wait(1);
  }
  int32_t OnBeforeAttack(LogicCharacter* attacker, int32_t damage, EnumBSMDamageCalculateMode) override {
    if (damage <= 0 || IsHolder(attacker)) return damage;
    const bool escapes = std::exchange(m_can_teleport, false);
    if (escapes) {
      m_elapse_time = 0;
      // The cast is handed to AfterCast rather than made here, so the holder may be dead when it
      // runs and is checked then. The lambda copies the holder and the skill and so does not
      // depend on the buff itself.
      AfterCast(giver_card, [holder = target_card, skill = source_skill] {
        if (!holder->m_card->is_dead) holder->CastPassiveSkill(skill, skill);
      });
    }
    // This runs for the escaped hit too. With an m_cd of 600 and a decrease of 60, an escape
    // leaves 540 frames to wait, and each further hit takes off another 60.
    Wait(m_get_hurt_decrease_cd);
    return escapes ? 0 : damage;
  }

 private:
  void Wait(int32_t frames) {
    m_elapse_time += frames;
    m_can_teleport = m_elapse_time >= m_cd;
  }

  bool m_can_teleport = true;
  int32_t m_elapse_time = 0, m_cd = 0, m_get_hurt_decrease_cd = 0;
};

// Large hits cost the holder energy in place of HP, however little it has.
class BSMBuffMerchantExpendEnergyResistDamage : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    m_resist_max_damage_ratio = Parameter(1);
    m_expend_energy_max = Parameter(2);
    m_resist_cd = Buffs::FramesOf(Row(3));
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    ++m_elpase_time;
  }
  int32_t OnBeforeAttack(LogicCharacter* attacker, int32_t damage, EnumBSMDamageCalculateMode) override {
    const fp ratio = fp(damage) / fp(target_card->m_card->m_real_max_hp);
    const bool is_ready = !m_have_resisted_once || m_elpase_time >= m_resist_cd;
    if (!is_ready || ratio < Factor() || IsHolder(attacker)) return damage;
    m_have_resisted_once = true;
    m_elpase_time = 0;
    // Energy is charged in proportion to the hit. With m_resist_max_damage_ratio at 5000 and
    // m_expend_energy_max at 400, a hit for 25 % of maximum HP costs 0.25 / 0.5 * 400 = 200; from
    // 50 % on the cap of 400 holds. The ratio is a divisor and must not be 0.
    const fp price = ratio / (fp(m_resist_max_damage_ratio) / fp::_10000) * fp(m_expend_energy_max);
    target_card->DecreaseEnergy(std::min(m_expend_energy_max, price.AsInt()), true, EnumEnergyChangeType::General);
    return 0;
  }

 private:
  int32_t m_resist_max_damage_ratio = 0, m_expend_energy_max = 0, m_resist_cd = 0, m_elpase_time = 0;
  bool m_have_resisted_once = false;
};

// The holder casts its ultimate in place of dying, and for a while nothing hurts it.
class BSMBuffOnFatalDamageCastActiveSkill : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    m_can_cast_active_skill_count = effect_value;
    m_cast_cd = Share(1).AsInt() * 60;  // in whole seconds
    // Multiplied before the cut to an integer, so parts of a second survive: 15000 gives 90
    // frames.
    m_immuate_damage_cd = (Row(2) * fp(60) / fp::_10000).AsInt();
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (m_immuneFrames > 0) --m_immuneFrames;
  }
  int32_t OnBeforeAttack(LogicCharacter*, int32_t damage, EnumBSMDamageCalculateMode) override {
    // During immunity the damage is set to 0 before the test for a deadly hit, so a living holder
    // does not trigger a second cast then.
    const int32_t passing = m_immuneFrames > 0 ? 0 : damage;
    // A hit that leaves 1 HP is not deadly: with 100 HP, 99 passes and 100 triggers the cast.
    const bool is_deadly = target_card->m_card->m_real_cur_hp - passing < 1;
    if (!is_deadly || !CanCast()) return passing;
    target_card->CastActiveSkill();
    --m_can_cast_active_skill_count;
    m_last_cast_frame = mLogicBattleManager->CurrentFrame();
    // At least one frame, so that a further hit before the next update finds the holder immune.
    m_immuneFrames = std::max(1, m_immuate_damage_cd);
    return 0;
  }

 private:
  bool CanCast() const {
    // A last frame of -1 means no cast yet. The comparison includes the end: with a cooldown of
    // 600 and a cast at frame 100, the next is possible at 701.
    const bool is_resting =
        m_last_cast_frame >= 0 && m_cast_cd >= mLogicBattleManager->CurrentFrame() - m_last_cast_frame;
    return m_can_cast_active_skill_count > 0 && !is_resting && target_card->GetSkillByTypeAndIndex(false, 0);
  }

  int32_t m_can_cast_active_skill_count = 0, m_cast_cd = 0, m_last_cast_frame = -1;
  int32_t m_immuate_damage_cd = 0, m_immuneFrames = 0;
};

// The buff's skill answers the holder's death, unless that came by plain physical damage.
class BSMBuffNotPhysicalDieRevive : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    // The buff has to outlast the death that it answers, or its cooldown would be lost with it.
    removed_when_target_died = false;
    m_revive_cd = Buffs::FramesOf(fp(effect_value));
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (!m_can_revive && ++m_elapase_time >= m_revive_cd) m_can_revive = true;
  }
  void OnDead(const BuffEvent& event) override {
    if (!IsHolder(event.dead_character) || !m_can_revive) return;
    const RPGBattleCard& card = *target_card->m_card;
    if (card.LastDamageAttackEffect != EnumBSMAttackEffect::Pure &&
        card.LastDamageCalculateMode != EnumBSMDamageCalculateMode::MagicDamage) {
      return;
    }
    UseSourceSkill();
    m_can_revive = false;
    m_elapase_time = 0;
  }

 private:
  int32_t m_revive_cd = 0, m_elapase_time = 0;
  bool m_can_revive = true;
};

// The holder's damage grows in steps. A bonus of 1 or more is taken for the whole factor, so there it falls again.
class BSMBuffIncrearseDamageByTime : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    effect_interval_time = Buffs::FramesOf(Row(0));
    increase_num = Share(1);
    max_increase_time = Parameter(2);
  }
  void OnFrameUpdate() override {
    // The frame counter stands still once no steps are left. With an interval of 120, a step of
    // 0.1 and three steps, the bonus is 0.1 after 120 updates and stays at 0.3 from 360 on.
    if (max_increase_time < 1 || ++update_time < effect_interval_time) return;
    --max_increase_time;
    update_time = 0;
    damage_mutiple += increase_num;
  }
  fp CalculateDamageMutiple(LogicCharacter*, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill*, bool) override {
    return damage_mutiple;
  }
  void OnRemoved(const BuffEvent&) override {}

 private:
  int32_t effect_interval_time = 0, max_increase_time = 0, update_time = 0;
  fp increase_num, damage_mutiple;
};

// A buff's cooldown, in its giver's frames. A use in the very first one does not count.
class RecoveryTime {
 public:
  void Set(int32_t frames) { recoveryFrame = frames; }
  bool IsOver(const LogicCharacter* giver) const {
    // A lastUsedFrame of 0 stands for never used. A use at frame 100 with a recovery of 300 is
    // over at frame 400.
    return lastUsedFrame == 0 || giver->m_cur_frame - lastUsedFrame >= recoveryFrame;
  }
  void Begin(const LogicCharacter* giver) { lastUsedFrame = giver->m_cur_frame; }

 private:
  int32_t lastUsedFrame = 0, recoveryFrame = 0;
};

// Some time after a friend of the giver comes under a control effect, the effects of the buff's skill set in.
class BSMBuffDelayToTriggerWhenFriendsBeControlled : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    Debuger::LogError("--------------------------- 进行控制检测，延迟触发解控效果");
    delayFrame = Buffs::FramesOf(fp(effect_value));
    m_recovery.Set(Buffs::FramesOf(Row(1)));
    // The friends are listed once, so those who join the field later are not watched.
    target_list = Targets(giver_card, EnumBSMTargetType::OneselfCamp);
  }
  void OnFrameUpdate() override {
    if (!m_recovery.IsOver(giver_card) || std::ranges::none_of(target_list, IsControlled)) return;
    // Recovery starts at the detection, not when the effects set in. Otherwise a control that
    // lasts through the delay would schedule them again on each frame.
    m_recovery.Begin(giver_card);
    mLogicBattleManager->mLogicFrameTimer->DelayFrame(delayFrame, [this] {
      Debuger::LogError("--------------------------- 解除控制");
      TriggerSkillPassiveEffect(target_card, source_skill, BSMEffectTriggerCondition::BuffTigger);
    });
  }

 private:
  static bool IsControlled(const LogicCharacter* unit) {
    return !unit->m_card->is_dead && std::ranges::any_of(unit->m_card->buff_list, [](const BSMBuffBase* buff) {
      return buff->is_controll_buff || BSMBuffUtil::IsControlTypeBuff(buff->effect_id);
    });
  }

  int32_t delayFrame = 0;
  RecoveryTime m_recovery;
  CharacterList target_list;
};

// A friend with enough energy gets all that it lacks, in a package that the holder has ready.
class BSMBuffFullEnergyByThreshold : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    m_recovery.Set(Buffs::FramesOf(Row(1)));
    m_package = View().ShowPicture(BuffPicture::EnergyPackage, this, nullptr, 1);
    Debuger::LogError("回满能量buff");
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (!m_recovery.IsOver(giver_card)) return;
    ShowPackage(true);
    const CharacterList friends = Targets(giver_card, EnumBSMTargetType::OneselfCamp);
    const auto receiver = std::ranges::find_if(friends, [this](const LogicCharacter* unit) {
      // effect_value is the energy needed to qualify: at 600 of 1000, a friend with 700 receives
      // 300 and one with 500 gets nothing.
      return !unit->m_card->IsEnergyFull() && unit->m_card->m_cur_energy >= effect_value;
    });
    if (receiver == friends.end()) return;
    m_recovery.Begin(giver_card);
    ShowPackage(false);
    View().ThrowPackage(m_package, *receiver);
    const RPGBattleCard& card = *(*receiver)->m_card;
    (*receiver)->AddEnergy(card.m_max_energy - card.m_cur_energy, true, EnumEnergyChangeType::General, true);
    Debuger::LogError("回满能量");
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (m_package) View().EndPicture(m_package);
  }

 private:
  void ShowPackage(bool on) {
    // The view is told on a change alone, as this is called on each ready frame. The flag becomes
    // the picture's number, 1 or 0.
    if (std::exchange(m_hasPackage, on) != on) View().SetPictureNumber(m_package, on);
  }

  RecoveryTime m_recovery;
  bool m_hasPackage = true;
  Shown m_package;
};

// In the fight and with less than 30 % of its HP the holder casts the buff's skill again and again.
class BSMBuffLifeTrigger : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {}
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    ++m_elpase_time;
    const RPGBattleCard& card = *target_card->m_card;
    // Widened to 64 bits, because three times a large HP could overflow. The test is strict: of
    // 1000 HP, 299 counts as low and 300 does not.
    const bool is_low = card.m_real_cur_hp < int64_t{card.MaxHp()} * 3 / 10;
    if (!is_low || target_card->m_cur_state != EnumCharacterState::Attack || m_elpase_time < m_cd) return;
    target_card->CastPassiveSkill(source_skill, source_skill);
    m_elpase_time = 0;
    // m_cd starts at 0, so the first cast has no wait; from then on the interval applies.
    m_cd = take_effect_interval;
  }

 private:
  int32_t m_elpase_time = 0, m_cd = 0;
};

}  // namespace

void AddCooldownKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffTeleportWhenGetHurt>(TeleportWhenGetHurt);
  kinds.Add<BSMBuffMerchantExpendEnergyResistDamage>(MerchantExpendEnergyResistDamage);
  kinds.Add<BSMBuffOnFatalDamageCastActiveSkill>(OnFatalDamageCastActiveSkill);
  kinds.Add<BSMBuffNotPhysicalDieRevive>(NotPhysicalDieRevive);
  kinds.Add<BSMBuffIncrearseDamageByTime>(IncrearseDamageByTime);
  kinds.Add<BSMBuffDelayToTriggerWhenFriendsBeControlled>(DelayToTriggerWhenFriendsBeControlled);
  kinds.Add<BSMBuffFullEnergyByThreshold>(FullEnergyByThreshold);
  kinds.Add<BSMBuffLifeTrigger>(LifeTrigger);
}
