/*
 * Answers the damage formula with a flat amount to add for the unit being hit, or 0 if the buff
 * has no say in that hit. Bonuses that need no memory are rows of a table: DamageBonus keeps a
 * pointer to its row and passes the question on to the row's function. The other four are classes
 * of their own, because their answer changes state, energy or HP as well. For those, asking is not
 * free of effects, so one question per unit hit is a condition for right results.
 */
#include <algorithm>
#include <optional>

#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"

// Buffs that add to the damage of their holder's hits, before any factor. The formula asks them once for each unit that
// is hit; who is missed or immune is not counted.

using enum EnumBSMBuffType::Id;

namespace {

// Compares the type field directly, while other bonuses here ask IsNormalAttack(). Keep the two
// tests apart when moving a rule from one to the other.
bool IsOfNormalType(const RPGBattleSkill& skill) {
  return skill.skill_type == EnumRPGBattleSkillType::NormalAttack;
}

// -- Those that only have a formula

class DamageBonus;
// A row without a third entry gets the default text. Only an explicit std::nullopt keeps the buff
// silent.
struct DamageBonusRow {
  int32_t effect_id;
  int32_t (*answer)(const DamageBonus& buff, LogicCharacter* attacker, LogicCharacter* target,
                    const RPGBattleSkill& skill);
  std::optional<UnitCue> text = UnitCue::SelfIncreasedDamageHud;  // floating text over the holder when it gets the buff
};

class DamageBonus : public ReactingBuff {
 public:
  explicit DamageBonus(const DamageBonusRow* row) : m_row(row) {}

  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    if (m_row->text) View().Play(target_card, *m_row->text);
  }
  int32_t CalculateDamage(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment*,
                          RPGBattleSkill* skill) override {
    return m_row->answer(*this, attacker, target, *skill);
  }

 private:
  const DamageBonusRow* m_row;
};

int32_t ByLostHp(const DamageBonus& buff, LogicCharacter*, LogicCharacter*, const RPGBattleSkill& skill) {
  if (!skill.IsNormalAttack()) return 0;
  const RPGBattleCard& card = *buff.target_card->m_card;
  const fp max_hp(card.m_real_max_hp);
  // With 250 of 1000 HP left and an effect_value of 200, this is 750 / 1000 * 200 = 150.
  const fp damage = (max_hp - fp(card.m_real_cur_hp)) / max_hp * fp(buff.effect_value);
  // The cap matters if current HP is below zero: -100 of 1000 would give 220 and is cut to 200.
  return std::min(damage.AsInt(), buff.effect_value);
}

int32_t ByPiercing(const DamageBonus& buff, LogicCharacter* attacker, LogicCharacter* target,
                   const RPGBattleSkill& skill) {
  if (!IsOfNormalType(skill)) return 0;
  // All or nothing, and a tie counts: a penetration of 300 against a defense of 300 earns the
  // whole value, 299 earns none.
  return attacker->m_card->TotalArmorPenetration() >= target->m_card->TotalPhysicalDefense() ? buff.effect_value : 0;
}

// The farther the target, the more. The farthest of all gets the whole value.
int32_t ByDistance(const DamageBonus& buff, LogicCharacter* attacker, LogicCharacter* target, const RPGBattleSkill&) {
  if (!buff.IsGiver(attacker)) return 0;
  const LogicBattleManager& battle = *buff.mLogicBattleManager;
  const CharacterList enemies = battle.GetAliveEnemiesSortByDis(attacker);
  // back() below needs at least one living enemy.
  if (enemies.empty()) return 0;
  const auto distance = [&](const LogicCharacter* unit) {
    return RPGBattleMapUtil::GetDistanceX(unit->GetPosition(), attacker->GetPosition(), battle);
  };
  // The last of the sorted enemies sets the scale. At a distance of 3 when that one is at 6, an
  // effect_value of 120 gives 60.
  return (distance(target) / distance(enemies.back()) * fp(buff.effect_value)).AsInt();
}

// The lambdas capture nothing, which is what lets them turn into the plain function pointers that
// a row holds.
constexpr DamageBonusRow kExtraDamageRows[] = {
    {AdditionalInjuryBaseLifeValue, ByLostHp},
    {ArmorPenetrationBonusDamage, ByPiercing},
    {DamageByDistance, ByDistance, std::nullopt},
    {EnhanceSkill1PureDamage,
     [](const DamageBonus& buff, LogicCharacter*, LogicCharacter*, const RPGBattleSkill& skill) {
       return skill.IsActiveSkill() ? buff.effect_value : 0;
     }},
    {ExtraDamage,
     [](const DamageBonus& buff, LogicCharacter* attacker, LogicCharacter*, const RPGBattleSkill& skill) {
       return IsOfNormalType(skill) ? buff.ByParts(attacker->m_card->TotalPhysicalAttack()) : 0;
     }},
    {ExtraDamageBaseMaxHP,
     [](const DamageBonus& buff, LogicCharacter* attacker, LogicCharacter*, const RPGBattleSkill&) {
       return buff.IsHolder(attacker) ? buff.ByParts(attacker->m_card->MaxHp()) : 0;
     }},
};

// -- Those that remember something, or have a price

// More with each normal attack on the same target, in five steps.
class BSMBuffInjuryMark : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { View().Play(target_card, UnitCue::SelfIncreasedDamageHud); }
  int32_t CalculateDamage(LogicCharacter*, LogicCharacter* target, BSMSkillSegment*, RPGBattleSkill* skill) override {
    if (!skill->IsNormalAttack()) return 0;
    const bool is_same = target->m_card->id == last_target_id;
    last_target_id = target->m_card->id;
    // The answer is also stored as the start for the next hit. With an effect_value of 100, hits
    // on one target add 0, 20, 40, 60, 80, 100 and then stay at 100; a change of target starts
    // again at 0. Other skills return earlier and leave the count as it is.
    return damage = std::min(is_same ? damage + effect_value / 5 : 0, effect_value);
  }

 private:
  int32_t last_target_id = -1;
  int32_t damage = 0;
};

// The holder pays for its normal attacks with HP, once for each unit that it hits.
class BSMBuffBurn2 : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    // The table value counts in ten-thousandths: 15000 becomes a factor of 1.5, so 80 HP paid add
    // 120 damage.
    damage_factor = CalculateSkillSementValue(1) / fp::_10000;
    target_card->m_card->m_normal_attack->skill_show_id_suffix = "enhance";
  }
  void OnRemoved(const BuffEvent&) override { target_card->m_card->m_normal_attack->skill_show_id_suffix.clear(); }
  int32_t CalculateDamage(LogicCharacter* attacker, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill* skill) override {
    if (!IsHolder(attacker) || !skill->IsNormalAttack()) return 0;
    // The price comes from current HP, so it is worked out anew for each unit hit, after the
    // earlier payments have been made.
    const int32_t hp = GetFinalEffectValue(target_card->m_card->m_real_cur_hp);
    target_card->DecreaseHP(hp, giver_card, EnumRPGBattleHudType::MagicDamage);
    return (fp(hp) * damage_factor).AsInt();
  }

 private:
  fp damage_factor;
};

// The ultimate takes energy from whom it hits.
class BSMBuffEnhanceHero7MainSkillDamage : public ReactingBuff {
 public:
  // Settled once at the add; the hits later on all take this same amount.
  void OnAdded(const BuffEvent&) override { decrease_energy = GiverValue(1).AsInt(); }
  int32_t CalculateDamage(LogicCharacter*, LogicCharacter* target, BSMSkillSegment*, RPGBattleSkill* skill) override {
    if (!skill->IsActiveSkill()) return 0;
    target->DecreaseEnergy(decrease_energy, true, EnumEnergyChangeType::General);
    return effect_value;
  }

 private:
  int32_t decrease_energy = 0;
};

// One hit of the ultimate, paid with the holder's energy.
class BSMBuffEnhanceHero7MainSkillDecreaseEnergy : public ReactingBuff {
 public:
  int32_t CalculateDamage(LogicCharacter*, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill* skill) override {
    if (is_trigger || !skill->IsActiveSkill()) return 0;
    // Nothing in this class lowers the flag again. If an ultimate hits three units, only the first
    // one asked about gets the bonus, the price is paid once, and later casts add nothing.
    is_trigger = true;
    target_card->DecreaseEnergy(ByParts(target_card->m_card->m_max_energy), true, EnumEnergyChangeType::General);
    return effect_value;
  }

 private:
  bool is_trigger = false;
};

}  // namespace

void AddExtraDamageKinds(BuffRegistry& kinds) {
  // The row must be taken by reference: each buff keeps its address, which stays valid because the
  // table has static storage.
  for (const DamageBonusRow& row : kExtraDamageRows) kinds.Add<DamageBonus>(row.effect_id, &row);
  kinds.Add<BSMBuffInjuryMark>(InjuryMark);
  kinds.Add<BSMBuffBurn2>(Burn2);
  kinds.Add<BSMBuffEnhanceHero7MainSkillDamage>(EnhanceHero7MainSkillDamage);
  kinds.Add<BSMBuffEnhanceHero7MainSkillDecreaseEnergy>(EnhanceHero7MainSkillDecreaseEnergy);
}
