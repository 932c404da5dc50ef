/*
 * Fills the registry with buffs that alter attack, defence, speed, maximum HP, cooldowns and
 * similar numbers of a unit. A table pairs a kind with the units it applies to and a function that
 * makes the change. The functions written out here hand Keep an UndoableChange that points at the
 * changed field, so a change may sit on the giver or on a skill and still belong to the one buff.
 * Weakness has a class instead, since it works out its share from the giver at both ends.
 */
#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/modifiers/Modifier.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"

// Buffs that change a unit's attributes while they last.

using namespace Modify;
using enum EnumBSMBuffType::Id;
using enum ModifierRow::Whom;
using enum ModifierRow::Trait;

namespace {

// The holder is weaker by this share, and the giver stronger by what it makes of the holder's attack without buffs.
template <auto Attack, auto Factor, auto Flat>
void StealAttack(Modifier& buff, LogicCharacter* holder) {
  // The holder loses through a factor, but the giver gains a flat number that is fixed here. Later
  // changes to the holder's attack don't move it, and the undo subtracts exactly this number.
  const int32_t stolen = buff.ByParts(holder->m_card->*Attack);
  Lower<Factor>(buff, holder);
  buff.Keep(UndoableChange::Add(ImpactOf(buff.giver_card).*Flat, stolen));
}

// One buff value goes into two different fields: the slowdown of the holder and the increase of
// the giver. The row in the table names the cue for the slowdown, so the giver's own cue is played
// here.
void StealSpeed(Modifier& buff, LogicCharacter* holder) {
  Add<&Impact::m_skill_speed_slowdown_value>(buff, holder);
  Add<&Impact::m_skill_speed_increase_value>(buff, buff.giver_card);
  buff.View().Play(buff.giver_card, UnitCue::SpeedUpSkillHud);
}

// Both attacks fall under a single buff. Each call names the factor and the flat field of one
// attack, in that order.
void LowerAttacks(Modifier& buff, LogicCharacter* holder) {
  buff.special_show = true;
  buff.KeepEffect(holder);
  LowerEither<&Impact::m_physical_attack, &Impact::m_physical_attack_value>(buff, holder);
  LowerEither<&Impact::m_magic_attack, &Impact::m_magic_attack_value>(buff, holder);
}

// An aura, which may outlive the units that it affects.
void ShareBloodSucking(Modifier& buff, LogicCharacter* holder) {
  buff.special_show = true;
  // Both flags come from one switch of the giver, which is read only now. If it is on, neither
  // death removes the aura; turning it on later does not change an aura that already stands.
  buff.removed_when_giver_died = buff.removed_when_target_died =
      !ImpactOf(buff.giver_card).sucking_blood_continue_to_exist_when_die;
  // Reach is worked out once, when the buff is added. This loop gives nothing to a unit that comes
  // near afterwards.
  for (LogicCharacter* unit : buff.InReach()) Add<&Impact::m_steal_life_ratio>(buff, unit);
  if (buff.IsGiver(holder)) buff.KeepEffect(holder);
}

// Current HP is left alone here, so a unit at full HP is no longer full afterwards. The two
// functions below deal with current HP as well.
void RaiseMaxHp(Modifier& buff, LogicCharacter* holder) {
  const int32_t added = buff.GetFinalEffectValue(holder->m_card->m_real_max_hp);
  buff.Keep(UndoableChange::Add(ImpactOf(holder).m_max_hp, added));
}

void RaiseMaxHpAndKeepShare(Modifier& buff, LogicCharacter* holder) {
  RPGBattleCard& card = *holder->m_card;
  // The share must be taken before the maximum changes, and MaxHp() read after it. With 500 of
  // 1000 HP the share is 0.5, and a maximum raised to 1200 gives 600 HP. Only the maximum is
  // recorded for the undo, not the new current HP.
  const fp share = Buffs::HpLeft(card);
  Add<&Impact::m_max_hp>(buff, holder);
  Buffs::SetCurrentHp(card, (fp(card.MaxHp()) * share).AsInt());
}

void RaiseMaxHpAndHeal(Modifier& buff, LogicCharacter* holder) {
  // Both amounts are worked out before anything changes, one from the maximum and one from the
  // current HP. The maximum rises before AddHP runs, so the heal meets the raised one. The heal
  // itself is not recorded for the undo.
  const int32_t added = buff.ByFactor(holder->m_card->m_real_max_hp);
  const int32_t heal = buff.ByFactor(holder->m_card->m_real_cur_hp);
  buff.Keep(UndoableChange::Add(ImpactOf(holder).m_max_hp, added));
  holder->AddHP(heal, buff.giver_card, false);
}

// The value is the skill's index here, not its position in the list.
void ShortenCooldown(Modifier& buff, LogicCharacter* holder) {
  const int32_t amount = buff.Parameter(1);
  RPGBattleSkill* skill = holder->m_card->m_normal_attack;
  // An effect_value of 0 means the normal attack. Otherwise 3, for example, means the skill whose
  // skill_index is 3, wherever it stands in the list. If the unit has no such skill, the buff
  // changes nothing.
  if (buff.effect_value != 0) {
    const auto& skills = holder->m_card->m_skill_list;
    const auto found = std::ranges::find(skills, buff.effect_value, &RPGBattleSkill::skill_index);
    if (found == skills.end()) return;
    skill = *found;
  }
  // The factor falls because a negative amount is added. With an amount of 20 the change is -20,
  // and the undo subtracts -20, which gives the 20 back.
  buff.Keep(UndoableChange::Add(skill->cd_factor, -amount));
}

void ImproveCures(Modifier& buff, LogicCharacter* holder) {
  Debuger::LogError("+++++++++++++++++++++治疗效果提升");
  Add<&Impact::cure_improve>(buff, holder);
}

// A row holds the kind, whom it applies to, the function, and optionally traits and a cue.
// IncreaseArmor2 and IncreaseMagicDefense2 differ from their namesakes only in ending with their
// giver. EnhanceBloodSucking is a Holder row because ShareBloodSucking goes through the units in
// reach by itself.
constexpr ModifierRow kAttributeRows[] = {
    {IncreaseAgile, AllInReach, Add<&Impact::m_agile>},
    {IncreaseIntelligence, AllInReach, Add<&Impact::m_intelligence>},
    {IncreasePower, AllInReach, Add<&Impact::m_power>},
    {IncreaseCritical, AllInReach, Add<&Impact::m_critical>},
    {IncreaseDodge, AllInReach, Add<&Impact::m_dodge>},
    {IncreaseArmorPenetration, AllInReach, Add<&Impact::m_armor_penetration>},
    {IncreaseSpellPenetration, AllInReach, Add<&Impact::m_spell_penetration>},
    {EnhanceBloodSucking, Holder, ShareBloodSucking},

    {IncreaseArmor, AllInReach, RaiseEither<&Impact::m_physical_defense, &Impact::m_physical_defense_value>, 0,
     UnitCue::SelfIncreasedDefenseHud},
    {IncreaseArmor2, AllInReach, RaiseEither<&Impact::m_physical_defense, &Impact::m_physical_defense_value>,
     EndsWithGiver, UnitCue::SelfIncreasedDefenseHud},
    {IncreaseMagicDefense, AllInReach, RaiseEither<&Impact::m_magic_defense, &Impact::m_magic_defense_value>, 0,
     UnitCue::SelfIncreasedDefenseHud},
    {IncreaseMagicDefense2, AllInReach, RaiseEither<&Impact::m_magic_defense, &Impact::m_magic_defense_value>,
     EndsWithGiver, UnitCue::SelfIncreasedDefenseHud},
    {DecreaseArmor, AllInReach, LowerEither<&Impact::m_physical_defense, &Impact::m_physical_defense_value>, TextOnEach,
     UnitCue::DecreaseDefenseHud},
    {DecreaseMagicDefense, AllInReach, LowerEither<&Impact::m_magic_defense, &Impact::m_magic_defense_value>,
     TextOnEach, UnitCue::DecreaseDefenseHud},

    {DecreaseMagicalAttack, AllInReach, LowerEither<&Impact::m_magic_attack, &Impact::m_magic_attack_value>, 0,
     UnitCue::SelfDecreasedDamageHud},
    {DecreasePhysicalAttack, Holder, LowerEither<&Impact::m_physical_attack, &Impact::m_physical_attack_value>, 0,
     UnitCue::SelfDecreasedDamageHud},
    {DecreaseAttack, Holder, LowerAttacks, 0, UnitCue::SelfDecreasedDamageHud},
    {StealPhysicalAttackOnAdded, Holder,
     StealAttack<&RPGBattleCard::m_real_physical_attack, &Impact::m_physical_attack, &Impact::m_physical_attack_value>,
     EndsWithCast, UnitCue::SelfIncreasedDamageHud},
    {StealMagicAttackOnAdded, Holder,
     StealAttack<&RPGBattleCard::m_real_magic_attack, &Impact::m_magic_attack, &Impact::m_magic_attack_value>,
     EndsWithCast, UnitCue::SelfIncreasedDamageHud},
    {IncreaseCriticalDamage, Holder, Add<&Impact::m_critical_damage>, 0, UnitCue::SelfIncreasedDamageHud},

    {IncreaseMaxHP, Holder, RaiseMaxHp},
    {IncreaseMaxHPBaseAttack, Holder, RaiseMaxHpAndKeepShare},
    {IncreaseLifeAndMaxLife, Holder, RaiseMaxHpAndHeal},
    {ImproveCure2, Holder, ImproveCures},

    {SlowdownMoveSpeed, Holder, Add<&Impact::m_slow_down_move_speed>},
    {SpeedUpSkill, Holder, Add<&Impact::m_skill_speed_increase_value>, 0, UnitCue::SpeedUpSkillHud},
    {SlowDownSkill, Holder, Add<&Impact::m_skill_speed_slowdown_value>, 0, UnitCue::SlowDownSkillHud},
    {StealSkillSpeed, Holder, StealSpeed, EndsWithCast, UnitCue::SlowDownSkillHud},
    {DecreaseCD, Holder, ShortenCooldown},
};

// How weak it makes its holder is up to its giver, who may have changed by the end.
class BSMBuffWeakness : public Buff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    // This call and the one in OnRemoved are a pair: the last argument there, false, takes the
    // scaling back. No UndoableChange is kept for it, so a change to one call needs the same
    // change to the other.
    ScaleDefense(target_card, Buffs::LoweredBy(GiverImpact().weakness_value));
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    ScaleDefense(target_card, Buffs::LoweredBy(GiverImpact().weakness_value), false);
  }
};

}  // namespace

void AddAttributeKinds(BuffRegistry& kinds) {
  AddRows(kinds, kAttributeRows);
  kinds.Add<BSMBuffWeakness>(Weakness);
}
