#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// Buffs that follow the HP of units: damage and heals that are gathered, held back or put to another use.

using enum EnumBSMBuffType::Id;

namespace {

// The holder stands still, and pays at the end for what it has taken meanwhile.
class BSMBuffHypnosis : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    Impact().is_hypnosis = true;
    target_card->StopByControlled(false);
    View().Play(target_card, UnitCue::Hit);
  }
  void OnHPChange(const BuffEvent& event) override {
    if (event.change_hp < 0 && IsHolder(event.change_hp_character)) m_suffer_damage -= *event.change_hp;
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    Impact().is_hypnosis = false;
    if (m_suffer_damage < 1) return;
    DoDamage(giver_card, target_card, ByParts(m_suffer_damage), source_skill->calc_mode,
             {.attack_effect = EnumBSMAttackEffect::Pure});
  }

 private:
  int32_t m_suffer_damage = 0;
};

// Heals that another buff forbids turn into damage at the end.
class BSMBuffForbidCureDamage : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {}
  void OnBeforeTakeCure(const BuffEvent& event) override {
    if (Impact().is_forbidon_heal) m_total_forbid_cure += *event.cure;
  }
  void OnRemoved(const BuffEvent&) override {
    if (m_total_forbid_cure < 1) return;
    DoDamage(giver_card, target_card, ByParts(m_total_forbid_cure), EnumBSMDamageCalculateMode::MagicDamage);
  }

 private:
  int32_t m_total_forbid_cure = 0;
};

// The holder heals better, and what is too much for the healed unit may become a shield. A unit that heals itself is
// asked twice, as healer and as healed, and gets two.
class BSMBuffImproveCure : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    Impact().cure_improve += effect_value;
    shield_percent = Parameter(1);
    special_show = true;
    shield_duration = Buffs::FramesOf(Row(2));
  }
  void OnRemoved(const BuffEvent&) override { Impact().cure_improve -= effect_value; }
  void OnCureOverflow(LogicCharacter* healer, LogicCharacter* healed, int32_t overflow, bool) override {
    if (shield_percent <= 0 || !IsHolder(healer)) return;
    const int32_t shield = Buffs::PartsOf(overflow, shield_percent);
    BSMBuffUtil::AddBuffToTargetNotBySkill({.type = UniversalShield,
                                            .giver = giver_card,
                                            .target = healed,
                                            .duration = shield_duration,
                                            .effect_value = shield,
                                            .effect_from = EnumBSMEffectFrom::NormalSkill,
                                            .source_skill = source_skill});
  }

 private:
  int32_t shield_percent = 0;
  int32_t shield_duration = 0;
};

// Swallows heals until one is as large as what is left to swallow. That one passes whole.
class BSMBuffStopCure : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    remainValue = effect_value;
  }
  int32_t OnCure(LogicCharacter*, int32_t amount) override {
    const bool is_swallowed = remainValue >= 1 && amount < remainValue;
    remainValue = is_swallowed ? remainValue - amount : 0;
    return is_swallowed ? 0 : amount;
  }

 private:
  int32_t remainValue = 0;
};

// The holder heals when a magical shield of its making takes damage, whomever it covers.
class BSMBuffShieldAbsortDamageToLife : public ReactingBuff {
 public:
  void HandleAbsorbDamage(BSMBuffBase* shield, int32_t amount) override {
    if (shield->effect_id == MagicalShield) Heal(target_card, target_card, ByFactor(amount));
  }
};

// Once, when the holder is weak: more magic, its third skill, and its other shape.
class BSMBuffIncreaseMagicAttackWhenHpLow : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    hp_percent = Row(0);
    increase_value = Row(1);
    hp_low_flag = true;
  }
  void OnRemoved(const BuffEvent&) override { hp_low_flag = false; }
  void OnHPChange(const BuffEvent&) override {
    const RPGBattleCard& card = *target_card->m_card;
    if (!hp_low_flag || fp(card.m_real_cur_hp) / fp(card.m_real_max_hp) * fp(100) >= hp_percent) return;
    hp_low_flag = false;
    if (effect_value_type != 0) {
      Impact().m_magic_attack *= fp::_1 + increase_value / fp::_10000;
    } else {
      Impact().m_magic_attack_value += increase_value.AsInt();
    }
    CastThirdSkillLater([holder = target_card] { holder->BossDeform(); });
  }

 private:
  fp hp_percent, increase_value;
  bool hp_low_flag = false;
};

}  // namespace

void AddHealthKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffHypnosis>(Hypnosis);
  kinds.Add<BSMBuffForbidCureDamage>(ForbidCureDamage);
  kinds.Add<BSMBuffImproveCure>(ImproveCure);
  kinds.Add<BSMBuffStopCure>(StopCure);
  kinds.Add<BSMBuffShieldAbsortDamageToLife>(ShieldAbsortDamageToLife);
  kinds.Add<BSMBuffIncreaseMagicAttackWhenHpLow>(IncreaseMagicAttackWhenHpLow);
}
