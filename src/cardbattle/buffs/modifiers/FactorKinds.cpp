/*
 * Fills the registry with buffs that scale damage dealt and taken, healing and energy gain. Most
 * are table rows that name a factor or sum of the holder and the way to change it. Two classes pay
 * out at their end instead: they note a running total of the card when added and work with the
 * difference when removed, so only what happened in between counts. WatermarkDamage also reaches
 * into the skills of its holder and lengthens their effects.
 */
#include <algorithm>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/modifiers/Modifier.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"

// Buffs that scale what a unit deals, takes, heals and gains in energy, and those that pay out what they have gathered
// when they end.

using namespace Modify;
using enum EnumBSMBuffType::Id;
using enum ModifierRow::Whom;
using enum ModifierRow::Trait;

namespace {

// The value only says whether it needs its giver alive.
void LowerDamageTaken(Modifier& buff, LogicCharacter* holder) {
  // An effect_value of 0 ties the buff to its giver's life, and any other value lets it outlast
  // the giver. The size of the reduction therefore comes from Parameter(1).
  buff.removed_when_giver_died = buff.effect_value == 0;
  // Reductions multiply instead of adding up. Two factors of 0.5 leave 0.25, and the end of one
  // divides by 0.5, which leaves 0.5.
  buff.Keep(UndoableChange::Multiply(ImpactOf(holder).damage_reduction, Buffs::LoweredBy(buff.Parameter(1))));
}

void RaiseAttackEnergy(Modifier& buff, LogicCharacter* holder) {
  Debuger::LogError("--------------------------- 提升受攻击增加的能量值");
  // The factor stands on the card itself and not in Impact, where the fields given to Raise in the
  // table are. That is why this kind has a function of its own.
  buff.Keep(UndoableChange::Multiply(holder->m_card->m_attack_energy_factor, Buffs::RaisedBy(buff.effect_value)));
}

// Units with a watermark take more from the holder, and its skills daze for longer.
void UseWatermarks(Modifier& buff, LogicCharacter* holder) {
  SwitchOn<&Impact::water_mask_damage>(buff, holder);
  Set<&Impact::water_mask_damage_percent>(buff, holder);
  // The giver's value is made a whole number before it becomes a factor, so a fraction in it has
  // no effect.
  const fp factor = Buffs::RaisedBy(buff.GiverValue(1).AsInt());
  BSMBuffUtil::EffectList lengthened;  // one effect may stand in several segments
  // The source skill picks which list of the holder's skills is meant, so this kind must come from
  // a skill.
  for (const RPGBattleSkill* skill : SkillListOfForm(*holder->m_card, *buff.source_skill)) {
    for (const BSMSkillSegment* segment : skill->normal_skill) {
      for (BSMEffect* effect : segment->effect_list) {
        // Only dizzy effects are lengthened, and each one once. Without the second check, an
        // effect with a duration of 40 that stands in two segments would, at a factor of 1.5, go
        // to 60 and then to 90.
        if (effect->effect_id != BSMBuffTypeDizzy || std::ranges::count(lengthened, effect)) continue;
        lengthened.push_back(effect);
        const int32_t longer = (fp(effect->duration) * factor).AsInt();
        // The skill's own effect is changed, so whatever reads it meanwhile sees the longer
        // duration. The undo writes the old number back and does not divide, so no rounding error
        // is left.
        buff.Keep(UndoableChange::Set(effect->duration, longer, effect->duration));
      }
    }
  }
}

// Opposite kinds work on the same field, whatever its name suggests: ImproveEnergyRecover raises
// m_decrease_energy_recover_factor and DecreaseEnergyRecover lowers it. The same goes for
// m_add_hp_increase_factor and m_loss_hp_add_energy_rate. DamageReduction and AliveDecreaseDamage
// share damage_reduction, so their effects combine.
constexpr ModifierRow kFactorRows[] = {
    {AddPhysicalDamage, Holder, AddShare<&Impact::m_sum_physical_damage_multiple>, EndsWithCast,
     UnitCue::SelfIncreasedDamageHud},
    {AddMagicalDamage, Holder, AddShare<&Impact::m_sum_magical_damage_multiple>, EndsWithCast,
     UnitCue::SelfIncreasedDamageHud},
    {AddReceivePhysicalDamage, Holder, AddShare<&Impact::m_sum_receive_physical_damage_multiple>, EndsWithCast,
     UnitCue::DecreaseDefenseHud},
    {AddReceiveMagicalDamage, Holder, AddShare<&Impact::m_sum_receive_magical_damage_multiple>, EndsWithCast,
     UnitCue::DecreaseDefenseHud},

    {AddReceviedDamage, Holder, Raise<&Impact::add_received_damage>, EndsWithCast},
    {DamageReduction, Holder, Lower<&Impact::damage_reduction>, EndsWithCast},
    {AliveDecreaseDamage, Holder, LowerDamageTaken, EndsWithCast, UnitCue::SelfIncreasedDefenseHud},
    {DecreasePhysicalDamage, Holder, Lower<&Impact::m_decrease_physical_damage_factor>, EndsWithCast | EndsWithGiver,
     UnitCue::SelfIncreasedDefenseHud},
    {DecreaseMagicalDamage, Holder, Lower<&Impact::m_decrease_magical_damage_factor>, EndsWithCast | EndsWithGiver,
     UnitCue::SelfIncreasedDefenseHud},

    {DecreaseDamage, Holder, Lower<&Impact::decrease_attaker_damage>, EndsWithCast, UnitCue::SelfDecreasedDamageHud},
    {MultiDecreasePhysicalDamage, Holder, Lower<&Impact::decrease_attacker_physical_damage>, EndsWithCast,
     UnitCue::SelfDecreasedDamageHud},
    {MultiDecreaseMagicalDamage, Holder, Lower<&Impact::decrease_attacker_magical_damage>, EndsWithCast,
     UnitCue::SelfDecreasedDamageHud},
    {WatermarkDamage, Holder, UseWatermarks},

    {IncreaseHPRecover, Holder, Raise<&Impact::m_add_hp_increase_factor>},
    {DecreaseHPRecover, Holder, Lower<&Impact::m_add_hp_increase_factor>},
    {LessCure, Holder, Lower<&Impact::m_add_hp_increase_factor>},

    {ImproveEnergyRecover, Holder, Raise<&Impact::m_decrease_energy_recover_factor>, EndsWithCast,
     UnitCue::IncreasedEnergyRecoverHud},
    {DecreaseEnergyRecover, Holder, Lower<&Impact::m_decrease_energy_recover_factor>, EndsWithCast,
     UnitCue::DecreaseEnergyRecoverHud},
    {AddLossHPAddEnergy, Holder, Raise<&Impact::m_loss_hp_add_energy_rate>, EndsWithCast,
     UnitCue::IncreasedEnergyRecoverHud},
    {AddLossHPAddEnergy2, Holder, Raise<&Impact::m_loss_hp_add_energy_rate>, EndsWithCast | EndsWithGiver,
     UnitCue::IncreasedEnergyRecoverHud},
    {DecreaseLossHPAddEnergy, Holder, Lower<&Impact::m_loss_hp_add_energy_rate>, EndsWithCast},
    {AddAttackAddEnergy, Holder, RaiseAttackEnergy, EndsWithCast, UnitCue::IncreasedEnergyRecoverHud},
};

// At its end it heals its holder by a share of what its ultimate has dealt meanwhile.
class BSMBuffAddHpBaseDamage : public Buff {
 public:
  void OnAdded(const BuffEvent&) override { begin_damage = UltimateDamage(); }
  void OnRemoved(const BuffEvent&) override {
    // With a total of 5000 at the start and 8000 at the end, the heal is a share of 3000. The
    // holder is both healer and healed.
    Calculator().TakeCure(target_card, target_card, ByParts(UltimateDamage() - begin_damage));
  }

 private:
  int32_t UltimateDamage() const { return target_card->m_card->GetAttackTotalDamage(1); }

  int32_t begin_damage = 0;
};

// At its end the holder strikes back for what it has taken meanwhile. The rule picks by itself, or within a shape that
// the skill gives.
class BSMBuffDamageTargetBaseSustainDamage : public Buff {
 public:
  // Without a shape, the rectangle and the default ranges below stay as they are. With one,
  // OnAdded reads them from the parameters.
  explicit BSMBuffDamageTargetBaseSustainDamage(bool hasShape) : m_hasShape(hasShape) {}

  void OnAdded(const BuffEvent&) override {
    begin_damage = target_card->m_card->TotalSustainDamage();
    if (m_hasShape) {
      // Parameter 1 is the shape, and 2 and 3 are its extent. The cast does not check the number,
      // so the table must give one that ShapeType has.
      shape = static_cast<ShapeType>(Parameter(1));
      affect_range_x = Share(2);
      affect_range_y = Share(3);
    }
    const BSMBuffImpact& impact = GiverImpact();
    // An improved buff sets off the equipment effect when it is added, not at its end, and only
    // once the count of triggering buffs has caught up with the skill uses: 2 against 2 sets it
    // off, 1 against 2 does not.
    if (IsImproved() && impact.skill_use_trigger_buff_count >= impact.skill_use_count) {
      BSMBuffUtil::TriggerEquipSkillEffect(giver_card, BSMEffectTriggerCondition::SkillUsed);
    }
  }

  void OnRemoved(const BuffEvent&) override {
    // If the total stood at 1200 when the buff came and is 2000 now, the strike is based on 800.
    // This is worked out before the loop, so damage that the holder takes during its own strike no
    // longer counts.
    const int32_t damage = GetFinalEffectValue(target_card->m_card->TotalSustainDamage() - begin_damage);
    const EnumBSMDamageCalculateMode mode = source_skill->calc_mode;
    // The targets are picked now, at the end, and not when the buff was added. Each of them gets a
    // blow worked out from the full amount, which is not divided among them.
    for (LogicCharacter* target : Targets(target_card, affect_range, shape, affect_range_x, affect_range_y)) {
      const int32_t blow = Calculator().CalBuffDamage(damage, target_card, target, mode, false).damage;
      DoDamage(target_card, target, blow, mode);
    }
  }

 private:
  const bool m_hasShape;
  int32_t begin_damage = 0;
  ShapeType shape = ShapeType::Rectangle;
  fp affect_range_x, affect_range_y;
};

}  // namespace

void AddFactorKinds(BuffRegistry& kinds) {
  AddRows(kinds, kFactorRows);
  kinds.Add<BSMBuffAddHpBaseDamage>(AddHpBaseDamage);
  // One class serves two kinds. The last argument goes to its constructor as hasShape, so only
  // DamageTargetRoundBaseSustainDamage reads a shape from its parameters.
  kinds.Add<BSMBuffDamageTargetBaseSustainDamage>(DamageTargetBaseSustainDamage, false);
  kinds.Add<BSMBuffDamageTargetBaseSustainDamage>(DamageTargetRoundBaseSustainDamage, true);
}
