#pragma once

#include <functional>
#include <string_view>

#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// The base of all kinds of buffs. A kind overrides the hooks of the events that it cares for and says in its folder's
// list of kinds which ids it serves (BuffRegistry.h). `target_card` is its holder, `giver_card` who gave it.
//
// A new buff runs OnAdded before it is on the holder's list. A hook that wants its own buff to end sets
// `to_be_deleted`; the next tick removes it. Timers and callbacks may go on after that: the battle keeps the buff
// readable to its end, and for the same reason a buff should be small.
class Buff : public BSMBuffBase {
 public:
  // The base steps. A kind that overrides one of them calls it if it wants this, too.
  void OnAdded(const BuffEvent& event) override;           // the buff ends when its channelled skill is broken off
  void OnRemoved(const BuffEvent& event) override;         // its visual effects are removed
  void JustRemoveEffect(const BuffEvent& event) override;  // likewise
  void OnFrameUpdate() override;  // the interval and the duration run; without it the buff never runs out by itself
  void OnAbsorbDamage(BSMBuffBase* shield, int32_t amount) override;  // tells the giver's other buffs

  // The value itself, or that share of the base, as the effect has it.
  int32_t GetFinalEffectValue(int32_t base_value) const;
  // Mostly the value is a share per ten thousand of some amount. What is divided first decides what gets lost: a half
  // of 300 is 150 by factor and 149 by parts.
  fp Factor() const { return fp(effect_value) / fp::_10000; }
  int32_t ByFactor(int32_t amount) const { return fixmath::Times(Factor(), fp(amount)).AsInt(); }
  int32_t ByParts(int32_t amount) const { return Buffs::PartsOf(amount, effect_value); }
  // Evaluates a row of the source skill's factors for the giver, against the holder.
  fp CalculateSkillSementValue(int32_t row) const;
  fp GiverValue(int32_t row) const;   // for the giver alone
  fp HolderValue(int32_t row) const;  // for the holder alone
  // The rows from the buff's own on, in the same three ways: as they are, as whole numbers, or per ten thousand.
  fp Row(int32_t number) const { return CalculateSkillSementValue(factor_index + number); }
  fp GiverRow(int32_t number) const { return GiverValue(factor_index + number); }
  fp HolderRow(int32_t number) const { return HolderValue(factor_index + number); }
  int32_t Parameter(int32_t number) const { return Row(number).AsInt(); }
  int32_t GiverParameter(int32_t number) const { return GiverRow(number).AsInt(); }
  int32_t HolderParameter(int32_t number) const { return HolderRow(number).AsInt(); }
  fp Share(int32_t number) const { return Row(number) / fp::_10000; }
  fp GiverShare(int32_t number) const { return GiverRow(number) / fp::_10000; }
  fp HolderShare(int32_t number) const { return HolderRow(number) / fp::_10000; }
  // The passive effects of a skill that wait for this, with the holder as their source. Target rules can ask for the
  // segment's target meanwhile.
  void TriggerSkillPassiveEffect(LogicCharacter* segment_target, RPGBattleSkill* skill,
                                 BSMEffectTriggerCondition trigger);
  void RemoveEffectList();
  // Scales factors of a unit, or takes that back with `on` false. A factor of 0 takes the whole for good.
  template <auto... Factors>
  void Scale(LogicCharacter* unit, fp factor, bool on = true) const {
    BSMBuffImpact& impact = unit->m_card->round_buff_impact;
    if (!on && factor == fp::_0) NameLoss(unit);
    ((on ? impact.*Factors *= factor : impact.*Factors /= factor), ...);
  }
  // The two attacks and the two defences of a unit mostly change together.
  void ScaleAttack(LogicCharacter* unit, fp factor, bool on = true) const {
    Scale<&BSMBuffImpact::m_physical_attack, &BSMBuffImpact::m_magic_attack>(unit, factor, on);
  }
  void ScaleDefense(LogicCharacter* unit, fp factor, bool on = true) const {
    Scale<&BSMBuffImpact::m_physical_defense, &BSMBuffImpact::m_magic_defense>(unit, factor, on);
  }
  // Some buffs do more for a giver whose equipment names them.
  bool IsImproved() const { return GiverImpact().be_affected_buff.contains(effect_id); }

 protected:
  // Tells the author of the tables what an effect that ends has taken from a living unit for good.
  void NameLoss(const LogicCharacter* unit) const;

  BattleView& View() const { return mLogicBattleManager->View(); }  // silent while the battle is hidden
  BattleCalculator& Calculator() const;
  BSMBuffImpact& Impact() const { return target_card->m_card->round_buff_impact; }  // on the holder
  BSMBuffImpact& GiverImpact() const { return giver_card->m_card->round_buff_impact; }
  // Units are known by their card ids.
  bool IsHolder(const LogicCharacter* unit) const { return unit && unit->m_card->id == target_card->m_card->id; }
  bool IsGiver(const LogicCharacter* unit) const { return unit && unit->m_card->id == giver_card->m_card->id; }
  // From 0 to 10000. Each call draws a random number, so call it where and only where the rule wants it.
  int32_t Roll() const { return mLogicBattleManager->m_random_generator.RandRangeInt(0, 10000); }
  CharacterList Targets(LogicCharacter* unit, EnumBSMTargetType rule, ShapeType shape = ShapeType::Rectangle,
                        fp range_x = fp::_0, fp range_y = fp::_0) const;
  // The holder, then the others whom the effect's rule picks for it.
  CharacterList InReach() const;
  // The living around the holder, the nearest first: those on the other side than `is_player`, or on its own with
  // itself.
  CharacterList EnemiesAroundHolder(bool is_player, fp range_x, fp range_y) const;
  CharacterList FriendsAroundHolder(ShapeType shape, fp range_x, fp range_y) const;

  // All segments of the source skill at once and without a cast, as the holder's.
  void UseSourceSkill() const;
  // As soon as the unit plays no skill.
  static void AfterCast(LogicCharacter* unit, std::function<void()> then);
  // The holder's, after its cast, if it still lives by then.
  void CastThirdSkillLater(std::function<void()> afterwards = {}) const;
  // Dizziness, blindness or a watermark, as from the source skill.
  void Impair(int32_t type, LogicCharacter* giver, LogicCharacter* target, int32_t frames) const;

  // A blow of the buff itself, with its source segment and skill. The HP lost.
  struct Blow {
    EnumBSMAttackEffect attack_effect = EnumBSMAttackEffect::Normal;
    bool is_attack_damage = false;
    bool recover_energy = true;
  };
  int32_t DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage, EnumBSMDamageCalculateMode mode,
                   Blow blow) const;
  int32_t DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                   EnumBSMDamageCalculateMode mode) const {
    return DoDamage(attacker, target, damage, mode, Blow());
  }

  // One of the visual effects that the tables have for this buff, shown on a unit; none while the battle is hidden.
  // What is kept in m_eff_list goes with the base removal.
  Shown ShowEffect(LogicCharacter* unit, std::string_view suffix = {}, bool ignore_close_effect = false) const;
  void KeepEffect(LogicCharacter* unit, std::string_view suffix = {});
  void PlaySound(BattleSound sound) const { View().PlaySound(sound, giver_card, effect_id); }
  // The icon of another kind on a unit. The slot keeps the buff that lends it.
  void ShowIcon(LogicCharacter* unit, Buff*& slot, int32_t type, bool on) const;
};

namespace Buffs {

// The tables have times as ten-thousandths of a second.
constexpr int32_t FramesOf(fp time) {
  return LogicBattleUtil::TimeToFrame(time / fp::_10000);
}

// Factors that go with a value per ten thousand.
constexpr fp RaisedBy(int32_t value) {
  return fp::_1 + fp(value) / fp::_10000;
}
constexpr fp LoweredBy(int32_t value) {
  return fp::_1 - fp(value) / fp::_10000;
}

}  // namespace Buffs
