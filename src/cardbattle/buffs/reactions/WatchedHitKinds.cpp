/*
 * Lets through only the hits that fit a filter of attacker, skill, critical effect or count, and
 * answers them by firing effects, healing, making dizzy or changing numbers. OnAttack hooks get
 * the whole hit with its damage, OnAttackSpecial hooks just the effect, the two units and the
 * skill. What a row says is read in OnAdded; counts, the last target and the growth so far are
 * kept in the buff between hits. What a kind has put on its holder's impact it takes back in
 * OnRemoved.
 */
#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// Buffs that watch for certain hits only: those of one skill, critical ones, every third, the first, those on one
// target.

using enum EnumBSMBuffType::Id;

namespace {

// -- Hits of the skill whose number is the value

class BSMBuffAppointAttackTrigger : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { Debuger::LogError("指定攻击触发器:" + std::to_string(effect_value)); }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsGiver(hit.attacker) || hit.skill->skill_index != effect_value || hit.damage <= 0) return;
    Debuger::LogError("攻击触发:" + std::to_string(effect_value) + " damage:" + std::to_string(*hit.damage));
    Trigger(BSMEffectTriggerCondition::AppointAttackTrigger, hit.target);
  }
};

class BSMBuffAppointAttackAndCriticalTrigger : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    Debuger::LogError("监测特定技能以及暴击触发器:" + std::to_string(effect_value));
  }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsHolder(hit.attacker) || hit.skill->skill_index != effect_value) return;
    const bool is_critical = hit.attack_effect == EnumBSMAttackEffect::Critical;
    Debuger::LogError("攻击触发:" + std::to_string(effect_value) + " 暴击:" + (is_critical ? "True" : "False"));
    // Each watched hit goes one of two ways: a critical one fires the effects that wait for
    // BuffTigger, another one those for AppointAttackTrigger, never both.
    Trigger(is_critical ? BSMEffectTriggerCondition::BuffTigger : BSMEffectTriggerCondition::AppointAttackTrigger,
            hit.target);
  }
};

class BSMBuffAttackDamageToHP : public ReactingBuff {
 public:
  // effect_value is taken by the skill number, so the share comes from parameter 1. A share of
  // 0.25 turns 400 damage into 100 healing.
  void OnAdded(const BuffEvent&) override { cure = Share(1); }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsHolder(hit.attacker) || hit.damage <= 0 || hit.skill->skill_index != effect_value) return;
    Heal(target_card, target_card, (cure * fp(*hit.damage)).AsInt());
    ShowEffect(target_card, "extra");
  }

 private:
  fp cure;
};

class BSMBuffEnhanceHero18MainSkillDamage : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { special_show = true; }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsHolder(hit.attacker) || !hit.skill->IsActiveSkill() || hit.damage == 0) return;
    Heal(target_card, target_card, ByFactor(*hit.damage));
    ShowEffect(target_card);
  }
};

// -- Critical hits

class BSMBuffCritalBuffTrigger : public ReactingBuff {
 public:
  explicit BSMBuffCritalBuffTrigger(bool anySkill) : m_anySkill(anySkill) {}

  void OnAttackSpecial(EnumBSMAttackEffect attack_effect, LogicCharacter* attacker, LogicCharacter* target,
                       RPGBattleSkill* skill) override {
    if (attack_effect != EnumBSMAttackEffect::Critical || !IsHolder(attacker)) return;
    if (m_anySkill || skill->skill_index == effect_value) Trigger(BSMEffectTriggerCondition::BuffTigger, target);
  }

 private:
  const bool m_anySkill;  // or that whose number is the value
};

// They leave the target weaker for good, up to some times each.
class BSMBuffCriticalAddReceivedDamage : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    m_max_count = Parameter(1);
  }
  void OnCriticalStrike(const BuffEvent& event) override {
    if (!IsHolder(event.attacker)) return;
    RPGBattleCard& card = *event.target->m_card;
    // Counted by card id, so each target has its own limit.
    int32_t& count = m_card_buff_count[card.id];
    if (count >= m_max_count) return;
    ++count;
    // Steps multiply and do not add: two of 1.5 make 2.25, not 2.
    card.round_buff_impact.add_received_damage *= Buffs::RaisedBy(effect_value);
    View().Play(event.target, UnitCue::DecreaseDefenseHud);
  }

 private:
  int32_t m_max_count = 0;
  Engine::Dictionary<int32_t, int32_t> m_card_buff_count;
};

// -- Normal attacks

class BSMBuffDizzyByNormalAttack : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    dizzy_rate = Share(0);
    dizzy_time = Buffs::FramesOf(Row(1));
  }
  void OnAttack(const BuffEvent& hit) override {
    if (IsHolder(hit.target) || !hit.skill->IsNormalAttack()) return;
    // The roll becomes a share: 2500 is 0.25, and a rate of 0.25 still lets it pass.
    if (fp(Roll()) / fp::_10000 <= dizzy_rate) Impair(BSMBuffTypeDizzy, hit.attacker, hit.target, dizzy_time);
  }

 private:
  fp dizzy_rate;
  int32_t dizzy_time = 0;
};

// Each third one, or as the value has it.
class BSMBuffNormalAttackDizzy : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { dizzy_time = Buffs::FramesOf(GiverValue(1)); }
  void OnCastSkill(RPGBattleSkill* skill) override {
    // Casts are counted, not hits, so a cast that strikes several units treats them alike.
    if (skill->IsNormalAttack()) ++count;
  }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsHolder(hit.attacker) || !hit.skill->IsNormalAttack()) return;
    // With effect_value 3, casts 1 and 2 leave a remainder and the third leaves 0.
    if (MavoGame::FixedMath::Mod(count, effect_value) != 0) return;
    Impair(BSMBuffTypeDizzy, hit.attacker, hit.target, dizzy_time);
  }

 private:
  int32_t count = 0;
  int32_t dizzy_time = 0;
};

// The farther the target, the more the holder heals: linear from half a cell to eight.
class BSMNormalAttackCureBaseDistance : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    const fp nearest = GiverValue(0), farthest = GiverValue(1);
    // The line runs through nearest at 0.5 and farthest at 8, which are 7.5 cells apart. For 100
    // and 250, k is 20 and d is (200 - 20) / 2 = 90: half a cell gives 10 + 90 = 100, eight cells
    // give 160 + 90 = 250.
    k = (farthest - nearest) / (fp::_7 + fp::_0_50);
    d = (fp(2) * nearest - k) / fp(2);
  }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsHolder(hit.attacker) || !hit.skill->IsNormalAttack()) return;
    const fp distance =
        RPGBattleMapUtil::GetDistanceX(target_card->GetPosition(), hit.target->GetPosition(), *mLogicBattleManager);
    // Clamping first keeps the result between the two row values: a target 12 cells away heals
    // like one at 8.
    Heal(target_card, target_card, (fixmath::Clamp(distance, fp(1) / fp(2), fp::_8) * k + d).AsInt());
  }

 private:
  fp k, d;
};

// Missed ones, too.
class BSMBuffProbabilisticDestoryShieldByNormalAttack : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {}
  void OnAttackSpecial(EnumBSMAttackEffect, LogicCharacter* attacker, LogicCharacter* target,
                       RPGBattleSkill* skill) override {
    // The guard on the value is needed because the test below is inclusive: 0 would otherwise
    // still pass on a roll of 0.
    if (!IsHolder(attacker) || !skill->IsNormalAttack() || effect_value <= 0) return;
    if (effect_value >= Roll()) BSMBuffUtil::ClearAllShieldBuff(target);
  }
};

// The holder grows while it keeps striking at the same unit. A new one takes that back and begins with one step.
class BSMBuffIncreareAttributeByNormalAttackSameTarget : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { increae_percent = Share(1); }
  void OnRemoved(const BuffEvent&) override { Reset(); }
  void OnAttackSpecial(EnumBSMAttackEffect, LogicCharacter* attacker, LogicCharacter* target,
                       RPGBattleSkill* skill) override {
    if (!IsHolder(attacker) || !skill->IsNormalAttack()) return;
    // The first strike comes this way too, when Reset has nothing to take back. With a step of
    // 0.25, three strikes at one unit give 0.75, and a fourth at another falls to 0 and then rises
    // to 0.25.
    if (target->m_card->id != target_id) {
      target_id = target->m_card->id;
      Reset();
    } else if (!entity && !entity2) {
      // Shown from the second strike on the same unit; while either handle is held, no new pair is
      // made.
      entity = ShowEffect(target_card, "improve");
      entity2 = ShowEffect(target_card, "improve2");
    }
    Grow();
  }

 private:
  // effect_value is compared with these, so their numbers, 1 to 6, are part of what the data means
  // and must not shift.
  enum Attribute { PhysicalAttack = 1, MagicAttack, PhysicalDefense, MagicDefense, MaxHp, CurrentHp };

  // Of the four that are factors.
  fp* Multiplier() const {
    switch (effect_value) {
      case PhysicalAttack:
        return &Impact().m_physical_attack;
      case MagicAttack:
        return &Impact().m_magic_attack;
      case PhysicalDefense:
        return &Impact().m_physical_defense;
      case MagicDefense:
        return &Impact().m_magic_defense;
      default:
        // The two HP values end here, being amounts and not factors; so does any unknown number,
        // for which Grow then does nothing.
        return nullptr;
    }
  }

  void Grow() {
    if (fp* multiplier = Multiplier()) {
      *multiplier += increae_percent;
      // Remembered so that Reset can subtract this buff's own part and leave what others have
      // added.
      all_increae_percent += increae_percent;
    } else if (effect_value == MaxHp || effect_value == CurrentHp) {
      RPGBattleCard& card = *target_card->m_card;
      // Growth of current HP builds on itself: at 0.5, 1000 becomes 1500 and then 2250. From a
      // steady maximum of 1000 it is 500 each time.
      const int32_t base = effect_value == MaxHp ? card.MaxHp() : card.m_real_cur_hp;
      const int32_t growth = (increae_percent * fp(base)).AsInt();
      card.m_real_cur_hp += growth;
      all_increae_attribute += growth;
    }
  }

  void Reset() {
    if (fp* multiplier = Multiplier()) {
      *multiplier -= all_increae_percent;
    } else if (all_increae_attribute != 0) {
      // Takes off all that was added, whatever has been lost since: 1000 grown to 1200 and struck
      // down to 900 asks for 700.
      Buffs::SetCurrentHp(*target_card->m_card, target_card->m_card->m_real_cur_hp - all_increae_attribute);
    }
    // Without zeroing, a later target or the buff's removal would subtract the same sum again.
    all_increae_percent = fp::_0;
    all_increae_attribute = 0;
    for (Shown* effect : {&entity, &entity2}) {
      if (*effect) View().ReturnEffect(*effect, fp::minus_one);
      effect->reset();
    }
  }

  int32_t target_id = -1;
  fp increae_percent;
  fp all_increae_percent;
  int32_t all_increae_attribute = 0;
  Shown entity, entity2;
};

// -- Hits at the holder

// The attacker heals. Others count the marks.
class BSMBuffSucked : public ReactingBuff {
 public:
  // A count and not a flag, so that with two such buffs the mark stays until both have gone.
  void OnAdded(const BuffEvent&) override { ++Impact().sucked_mute; }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (Impact().sucked_mute > 0) --Impact().sucked_mute;
  }
  void OnAttack(const BuffEvent& hit) override {
    if (!IsHolder(hit.attacker) && hit.damage != 0) Heal(hit.attacker, hit.attacker, ByFactor(*hit.damage));
  }
};

// The first hit wakes the holder.
class BSMBuffSleep : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    Impact().is_sleep = true;
    target_card->StopByControlled(false);
  }
  void OnRemoved(const BuffEvent&) override { Impact().is_sleep = false; }
  void OnAttack(const BuffEvent&) override {
    // Cleared at once, as to_be_deleted merely marks the buff and OnRemoved comes later.
    Impact().is_sleep = false;
    to_be_deleted = true;
  }
};

}  // namespace

void AddWatchedHitKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffAppointAttackTrigger>(AppointAttackTrigger);
  kinds.Add<BSMBuffAppointAttackAndCriticalTrigger>(AppointAttackAndCriticalTrigger);
  kinds.Add<BSMBuffAttackDamageToHP>(AttackDamageToHP);
  kinds.Add<BSMBuffEnhanceHero18MainSkillDamage>(EnhanceHero18MainSkillDamage);
  // The last argument goes to the constructor: true for critical hits of any skill, false below
  // for the one skill numbered by effect_value.
  kinds.Add<BSMBuffCritalBuffTrigger>(CritalBuffTrigger, true);
  kinds.Add<BSMBuffCritalBuffTrigger>(SpecificSkillCriticalTriggerOtherBuff, false);
  kinds.Add<BSMBuffCriticalAddReceivedDamage>(CriticalAddReceivedDamage);
  kinds.Add<BSMBuffDizzyByNormalAttack>(DizzyByNormalAttack);
  kinds.Add<BSMBuffNormalAttackDizzy>(NormalAttackDizzy);
  kinds.Add<BSMNormalAttackCureBaseDistance>(NormalAttackCureBaseDistance);
  kinds.Add<BSMBuffProbabilisticDestoryShieldByNormalAttack>(ProbabilisticDestoryShieldByNormalAttack);
  kinds.Add<BSMBuffIncreareAttributeByNormalAttackSameTarget>(IncreareAttributeByNormalAttackSameTarget);
  kinds.Add<BSMBuffSucked>(SuckedFlag);
  kinds.Add<BSMBuffSleep>(Sleep);
}
