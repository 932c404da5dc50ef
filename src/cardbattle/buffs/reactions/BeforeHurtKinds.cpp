#include <algorithm>

#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// Buffs that can change a blow just before it lands. The target's are asked first, then the attacker's, and the first
// to reduce the damage to 0 is the last to be asked.

using enum EnumBSMBuffType::Id;

namespace {

// Sends physical blows back. A reflected blow is not reflected again, or two such units would recurse for ever.
class BSMBuffReboundPhysicalAttacks : public ReactingBuff {
 public:
  void OnRemoved(const BuffEvent&) override {}
  int32_t OnBeforeAttack(LogicCharacter* attacker, int32_t damage, EnumBSMDamageCalculateMode mode) override {
    static thread_local bool is_reflecting = false;  // a blow is dealt in one go, on the thread of its battle
    if (mode != EnumBSMDamageCalculateMode::PhysicalDamage || IsHolder(attacker) || is_reflecting) return damage;
    const Raised reflecting(is_reflecting);
    DoDamage(target_card, attacker, damage, mode);
    return 0;
  }
};

// The last of so many blows provokes the holder's third skill.
class BSMBuffReboundDamage : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { on_damage_time = effect_value; }
  int32_t OnBeforeAttack(LogicCharacter*, int32_t damage, EnumBSMDamageCalculateMode) override {
    if (on_damage_time > 0 && --on_damage_time == 0) CastThirdSkillLater();
    return damage;
  }

 private:
  int32_t on_damage_time = 0;
};

// The giver guards the holder. It takes the blow that would kill it, or the first after the holder has become weak, and
// from then on a share of each.
class BSMBuffTransferInjuryAfterSublethalDamage : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    health_percent = Row(1);
    start_entity_list = ShowLaser(giver_card, target_card, "Normal");
    PlaySound(BattleSound::BuffNormal);
  }
  void OnRemoved(const BuffEvent&) override { ReturnEffects(start_entity_list); }
  void OnDead(const BuffEvent& event) override {
    if (IsHolder(event.dead_character) || IsGiver(event.dead_character)) to_be_deleted = true;
  }
  void OnHPChange(const BuffEvent& event) override {
    if (event.change_hp >= 0 || !IsHolder(event.change_hp_character)) return;
    const RPGBattleCard& card = *target_card->m_card;
    // An fp would wrap for strong units.
    const int64_t share = (int64_t{card.m_real_cur_hp} * 10000) << fp::FRACTIONAL_PLACES;
    if (fp::FromRaw(MavoGame::FixedMath::Divide(share, card.MaxHp())) <= health_percent) HelpSublethal = true;
  }
  int32_t OnBeforeAttack(LogicCharacter* attacker, int32_t damage, EnumBSMDamageCalculateMode mode) override {
    if (damage <= 0 || m_isPassingOn) return damage;
    if (giver_card->m_card->is_dead || GiverImpact().m_imprison || IsHolder(attacker)) return damage;
    if (!HaveSublethalDamage) {
      if (damage < target_card->m_card->m_real_cur_hp && !HelpSublethal) return damage;
      TakeOver();
      PassOn(attacker, damage, mode);
      return 0;
    }
    const int32_t share = std::min(damage, Buffs::ShareOf(damage, fp(effect_value)));
    PassOn(attacker, share, mode);
    return damage - share;
  }

 private:
  void TakeOver() {
    HaveSublethalDamage = true;
    for (LogicCharacter* unit : {giver_card, target_card}) {
      BSMBuffUtil::TriggerSkillPassivePartEffect(unit, source_skill, BSMEffectTriggerCondition::BuffTigger);
    }
    ReturnEffects(start_entity_list);
    start_entity_list = ShowLaser(giver_card, target_card, "Max");
    start_entity_list.push_back(ShowEffect(target_card, "extra"));
    PlaySound(BattleSound::BuffSpecial);
  }
  void PassOn(LogicCharacter* attacker, int32_t damage, EnumBSMDamageCalculateMode mode) {
    const Raised passing_on(m_isPassingOn);
    DoDamage(attacker, giver_card, damage, mode);
  }

  bool HaveSublethalDamage = false;  // the giver has stepped in
  bool HelpSublethal = false;        // the holder is weak
  bool m_isPassingOn = false;
  fp health_percent;  // per ten thousand
  std::vector<Shown> start_entity_list;
};

// The holder has the strength of a friend until its next ultimate ends, or until a blow comes that could kill it.
class BSMBuffCopyAllyAttributes : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    RPGBattleCard& card = *target_card->m_card;
    m_saved = StrengthOf(card, card.m_real_max_hp);
    CopyPercent = Factor();
    ImmuneDamageTime = Buffs::FramesOf(Row(1));
    RecoverHpPercent = Share(2);
    const CharacterList friends = Targets(target_card, EnumBSMTargetType::RandomTeamMate);
    if (friends.empty()) {
      to_be_deleted = true;
      return;
    }
    Strength borrowed = StrengthOf(*friends.front()->m_card, friends.front()->m_card->MaxHp());
    for (int32_t* number : {&borrowed.max_hp, &borrowed.physical_attack, &borrowed.magic_attack,
                            &borrowed.physical_defense, &borrowed.magic_defense}) {
      *number = (fp(*number) * CopyPercent).AsInt();
    }
    SetStrength(borrowed);
    Buffs::SetCurrentHp(card, card.m_real_max_hp);

    constexpr int32_t kFramesBetween = 25;
    ShowEffect(friends.front(), "team");
    PlaySound(BattleSound::BuffNormal);
    mLogicBattleManager->mLogicFrameTimer->DelayFrame(kFramesBetween, [this] {
      ShowEffect(target_card, "me");
      PlaySound(BattleSound::BuffSpecial);
    });
  }
  void OnRemoved(const BuffEvent&) override {}
  void OnSkillEnd(RPGBattleSkill* skill) override {
    if (skill->IsActiveSkill()) Reset();
  }
  int32_t OnBeforeAttack(LogicCharacter*, int32_t damage, EnumBSMDamageCalculateMode) override {
    if (damage >= target_card->m_card->m_real_cur_hp) Reset();
    return damage;
  }

 private:
  struct Strength {
    int32_t max_hp, physical_attack, magic_attack, physical_defense, magic_defense;
  };
  static Strength StrengthOf(const RPGBattleCard& card, int32_t max_hp) {
    return {max_hp, card.m_real_physical_attack, card.m_real_magic_attack, card.m_real_physical_defense,
            card.m_real_magic_defense};
  }
  void SetStrength(const Strength& strength) {
    RPGBattleCard& card = *target_card->m_card;
    card.m_real_max_hp = strength.max_hp;
    card.m_real_physical_attack = strength.physical_attack;
    card.m_real_magic_attack = strength.magic_attack;
    card.m_real_physical_defense = strength.physical_defense;
    card.m_real_magic_defense = strength.magic_defense;
  }

  void Reset() {
    if (to_be_deleted) return;
    to_be_deleted = true;
    RPGBattleCard& card = *target_card->m_card;
    const fp left = Buffs::HpLeft(card);
    SetStrength(m_saved);
    Buffs::SetCurrentHp(card, (left * fp(m_saved.max_hp)).AsInt());
    BSMBuffUtil::AddBuffToTargetNotBySkill({.type = ImmuneDamage,
                                            .giver = target_card,
                                            .target = target_card,
                                            .duration = ImmuneDamageTime,
                                            .effect_value = effect_value,
                                            .effect_from = EnumBSMEffectFrom::PurePassiveSkill});
    Heal(target_card, target_card, (fp(card.MaxHp()) * RecoverHpPercent).AsInt());
  }

  Strength m_saved{};  // the holder's own
  fp CopyPercent;
  int32_t ImmuneDamageTime = 0;
  fp RecoverHpPercent;
};

}  // namespace

void AddBeforeHurtKinds(BuffRegistry& kinds) {
  kinds.Add<BSMBuffReboundPhysicalAttacks>(ReboundPhysicalAttacks);
  kinds.Add<BSMBuffReboundDamage>(ReboundDamage);
  kinds.Add<BSMBuffTransferInjuryAfterSublethalDamage>(TransferInjuryAfterSublethalDamage);
  kinds.Add<BSMBuffCopyAllyAttributes>(CopyAllyAttributes);
}
