#include <array>
#include <optional>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/reactions/ReactingBuff.h"
#include "cardbattle/buffs/reactions/ReactionKinds.h"
#include "cardbattle/sim/core/ShapeUtil.h"

// Buffs that multiply damage. The attacker's are asked while the damage is worked out, the target's when it falls, so
// those of a unit may be asked of what it deals and of what it takes. An answer below 1 is the bonus alone, and 0 is
// none. Answers that depend on chance draw a random number at each call.

using enum EnumBSMBuffType::Id;

namespace {

struct Hit {
  LogicCharacter* attacker;
  LogicCharacter* target;
  const BSMSkillSegment* segment;
  const RPGBattleSkill* skill;
};

// -- Those that only have a formula

class DamageFactor;
struct DamageFactorRow {
  enum Side : uint8_t { Either, Dealt, Taken };  // which hits of the holder

  int32_t effect_id;
  Side side;
  SkillTest skill;
  fp (*answer)(const DamageFactor& buff, const Hit& hit);
  int32_t rows = 0;  // the answer needs so many of the skill's factors, from the buff's own on, as they are at the add
  bool ends_with_cast = false;
  std::optional<UnitCue> text = {};  // floating text over the holder when it gets the buff
  std::string_view trace = {};
};

class DamageFactor : public ReactingBuff {
 public:
  explicit DamageFactor(const DamageFactorRow* row) : m_row(row) {}

  void OnAdded(const BuffEvent& event) override {
    if (m_row->ends_with_cast) Buff::OnAdded(event);
    if (!m_row->trace.empty()) Debuger::LogError(m_row->trace);
    for (int32_t i = 0; i < m_row->rows; ++i) m_numbers[i] = Row(i);
    if (m_row->text) View().Play(target_card, *m_row->text);
  }
  fp CalculateDamageMutiple(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment* segment,
                            RPGBattleSkill* skill, bool is_attacker) override {
    if (m_row->side != DamageFactorRow::Either && is_attacker != (m_row->side == DamageFactorRow::Dealt)) return fp::_0;
    return Fits(skill, m_row->skill) ? m_row->answer(*this, {attacker, target, segment, skill}) : fp::_0;
  }

  fp Number(int32_t row) const { return m_numbers[row]; }
  fp ShareAtAdd(int32_t row) const { return m_numbers[row] / fp::_10000; }

 private:
  const DamageFactorRow* m_row;
  std::array<fp, 4> m_numbers;
};

// Once more for each further unit that the segment hits.
fp ByHitCount(const DamageFactor& buff, const Hit& hit) {
  const size_t count = hit.segment->segment_targets.size();
  if (count < 2) return fp::_0;
  const fp step = Buffs::RaisedBy(buff.effect_value);
  fp factor = step;
  for (size_t i = 2; i < count; ++i) factor *= step;
  return factor;
}

// Both chances are drawn, the second only when the first has failed.
fp ByTwoChances(const DamageFactor& buff, const Hit& hit) {
  if (buff.Roll() < buff.Number(3).AsInt() && BSMBuffUtil::HasDeBuff(hit.target)) return buff.ShareAtAdd(2);
  return buff.Roll() < buff.Number(1).AsInt() ? buff.Factor() : fp::_0;
}

// Between two distances it grows linearly.
fp ByDistance(const DamageFactor& buff, const Hit& hit) {
  const fp min_distance = buff.ShareAtAdd(0), min_damage = buff.ShareAtAdd(1);
  const fp max_distance = buff.ShareAtAdd(2), max_damage = buff.ShareAtAdd(3);
  const fp distance =
      ShapeUtil::Distance(hit.attacker->GetPosition(), hit.target->GetPosition(), *buff.mLogicBattleManager);
  if (distance <= min_distance) return min_damage;
  if (distance >= max_distance) return max_damage;
  return (max_damage - min_damage) / (max_distance - min_distance) * (distance - min_distance) + min_damage;
}

fp ByOwnLostHp(const DamageFactor& buff, const Hit& hit) {
  if (!buff.IsHolder(hit.attacker)) return fp::_0;
  return buff.Number(0) * (fp::_1 - Buffs::HpLeft(*hit.attacker->m_card)) / fp::_10000;
}

fp ByLostHpOfTarget(const DamageFactor& buff, const Hit& hit) {
  if (!buff.IsHolder(hit.attacker)) return fp::_0;
  const RPGBattleCard& card = *hit.target->m_card;
  const fp max_hp(card.MaxHp());
  return fp::_1 + (max_hp - fp(card.m_real_cur_hp)) / max_hp * buff.Factor();
}

template <EnumBSMDamageCalculateMode Mode>
fp ForMode(const DamageFactor& buff, const Hit& hit) {
  return hit.skill->calc_mode == Mode ? buff.Factor() : fp::_0;
}
constexpr auto kForMagic = ForMode<EnumBSMDamageCalculateMode::MagicDamage>;
constexpr auto kForPhysical = ForMode<EnumBSMDamageCalculateMode::PhysicalDamage>;

using enum DamageFactorRow::Side;
constexpr DamageFactorRow kDamageFactorRows[] = {
    {IncreasePhysicalDamage, Taken, kAnySkill, kForPhysical, 0, true, UnitCue::DecreaseDefenseHud},
    {IncreaseMagicalDamage, Taken, kAnySkill, kForMagic, 0, true, UnitCue::DecreaseDefenseHud},
    {IncreaseBeAttackMagicDamage, Taken, kAnySkill, kForMagic, 0, false, UnitCue::DecreaseDefenseHud},
    {.effect_id = IncreaseDamageWhenMarked,
     .side = Taken,
     .skill = kAnySkill,
     .answer =
         [](const DamageFactor& buff, const Hit& hit) {
           return hit.target->m_card->round_buff_impact.sucked_mute >= 1 ? Buffs::RaisedBy(buff.effect_value) : fp::_0;
         },
     .trace = "有标记时增加伤害"},

    {.effect_id = AllMultipleDamageByHitCount,
     .side = Dealt,
     .skill = kUltimate,
     .answer = ByHitCount,
     .trace = "攻击到的敌人越多进行多个伤害叠加"},
    {AttackMultipleDamage, Dealt, kNormalAttack,
     [](const DamageFactor& buff, const Hit&) { return buff.Roll() < buff.effect_value ? buff.ShareAtAdd(1) : fp::_0; },
     2},
    {NormalAttackCriticalHit, Dealt, kNormalAttack, ByTwoChances, 4},

    {MultipleDamageBaseTargetHP, Either, kAnySkill, ByLostHpOfTarget, 0, true},
    {IncreaseAttributeByCurrentLoseHPPercent, Either, kAnySkill, ByOwnLostHp, 1},
    {IncrearseDamageByDistanceFromEnemy, Either, kAnySkill, ByDistance, 4},
    {.effect_id = RandomExtraDamage,
     .side = Either,
     .skill = kUltimate,
     .answer =
         [](const DamageFactor& buff, const Hit& hit) {
           return buff.IsGiver(hit.attacker) && buff.Roll() < buff.effect_value ? buff.ShareAtAdd(1) : fp::_0;
         },
     .rows = 2,
     .ends_with_cast = true,
     .trace = "大招概率触发额外伤害"},
};

// -- Those that find out more when they are added, or remember something

class BSMBuffAimFlag : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { ShowEffect(giver_card, "extra"); }
  fp CalculateDamageMutiple(LogicCharacter*, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill*,
                            bool is_attacker) override {
    return is_attacker ? fp::_0 : Factor();
  }
};

// The third skill strikes once, twice or four times as hard. The weights share out the whole roll, whatever their sum.
class BSMBuffEnhanceSkill3DamageMutilple : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    const fp twice(effect_value), four_times(GiverValue(1).AsInt());
    damage_mutiple_rate_list = {fixmath::Max(fp::_0, fp::_10000 - twice - four_times), twice, four_times};
  }
  fp CalculateDamageMutiple(LogicCharacter*, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill* skill,
                            bool is_attacker) override {
    if (!is_attacker || skill->skill_index != 3) return fp::_0;
    fp sum;
    for (fp weight : damage_mutiple_rate_list) sum += weight;
    fp rest = fp(Roll()) / fp::_10000 * sum;
    size_t choice = 0;
    while (choice < 2 && rest >= damage_mutiple_rate_list[choice]) rest -= damage_mutiple_rate_list[choice++];
    return fp(2 * choice);
  }

 private:
  std::array<fp, 3> damage_mutiple_rate_list;
};

// Beside a certain friend the holder strikes harder at units with a certain buff.
class BSMBuffExistFriendIncreaseAttackWithBuffEnemy : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    buff_type_id = HolderParameter(1);
    increase_attack_factor = HolderShare(2);
    for (const LogicCharacter* unit : mLogicBattleManager->GetSelfCampCharacterList(target_card, true)) {
      if (unit->m_card->type_id == effect_value) find_target = true;
    }
  }
  fp CalculateDamageMutiple(LogicCharacter*, LogicCharacter* target, BSMSkillSegment*, RPGBattleSkill*,
                            bool is_attacker) override {
    return is_attacker && find_target && target->HasBuff(buff_type_id) ? increase_attack_factor : fp::_0;
  }

 private:
  int32_t buff_type_id = 0;
  fp increase_attack_factor;
  bool find_target = false;
};

// Each hit at a weakened unit makes all that follow stronger, those that the holder takes among them.
class BSMBuffMultipleDamageEnemyUnderHP : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override { multiple = HolderRow(1); }
  fp CalculateDamageMutiple(LogicCharacter* attacker, LogicCharacter* target, BSMSkillSegment*, RPGBattleSkill*,
                            bool) override {
    const RPGBattleCard& card = *target->m_card;
    const bool is_weak = card.m_real_cur_hp < ByParts(card.MaxHp());
    if (IsHolder(attacker) && is_weak) final_multiple = fixmath::Times(final_multiple, multiple);
    return final_multiple;
  }

 private:
  fp multiple;
  fp final_multiple = fp::_1;
};

// For one skill, as long as its holder is weak.
class BSMBuffMultipleDamageSelfUnderHP : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    hp_percent = HolderParameter(1);
    increase_factor = HolderShare(2);
  }
  fp CalculateDamageMutiple(LogicCharacter* attacker, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill* skill,
                            bool) override {
    if (!IsHolder(attacker) || skill->skill_index != effect_value) return fp::_0;
    const RPGBattleCard& card = *target_card->m_card;
    return card.m_real_cur_hp < int64_t{card.MaxHp()} * hp_percent / 10000 ? increase_factor : fp::_0;
  }

 private:
  int32_t hp_percent = 0;
  fp increase_factor;
};

// Counts for a holder that stands in the middle before its giver when it gets the buff.
class BSMBuffMultipleDamageInFrontCenterRange : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    const fp x = Share(1), y = Share(2);
    const EnumTarget facing = giver_card->m_cur_target_dir;
    const bool looks_right = facing == EnumTarget::TargetRight;
    const fp half_step = fixmath::Abs(fp::_0_10) / fp(2);
    const fp offset = looks_right ? -fp::_0_10 : fp::_0_10;
    const fp reach = looks_right ? range_x + half_step : -(range_x + half_step);
    const Vector3Fix center = giver_card->GetPosition() + mLogicBattleManager->GetBattleField3D(giver_card) *
                                                              (offset + reach * mLogicBattleManager->GetUnitLength());
    multiple_damage = ShapeUtil::CheckInRange(source_skill->range_type, center, target_card->GetPosition(),
                                              x + half_step, y, facing, *mLogicBattleManager);
  }
  fp CalculateDamageMutiple(LogicCharacter* attacker, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill* skill,
                            bool) override {
    const bool is_own = IsGiver(attacker) && skill->skill_index == source_skill->skill_index;
    return is_own && multiple_damage ? Factor() : fp::_0;
  }

 private:
  bool multiple_damage = false;
};

// Some units strike the marked holder harder for a while after their ultimate.
class BSMBuffWeaknessMark : public ReactingBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    ++Impact().is_weakness_marked_mute;
    hitFrame = Buffs::FramesOf(Row(1));
    target_list = Targets(giver_card, static_cast<EnumBSMTargetType>(Parameter(3)));
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (Impact().is_weakness_marked_mute > 0) --Impact().is_weakness_marked_mute;
  }
  fp CalculateDamageMutiple(LogicCharacter* attacker, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill*,
                            bool is_attacker) override {
    if (is_attacker) return fp::_0;
    for (const LogicCharacter* unit : target_list) {
      if (unit->m_card->type_id != attacker->m_card->type_id) continue;
      return attacker->m_cur_frame - attacker->CastActiveFrame <= hitFrame ? Factor() : fp::_0;
    }
    return fp::_0;
  }

 private:
  int32_t hitFrame = 0;
  CharacterList target_list;
};

}  // namespace

void AddDamageFactorKinds(BuffRegistry& kinds) {
  for (const DamageFactorRow& row : kDamageFactorRows) kinds.Add<DamageFactor>(row.effect_id, &row);
  kinds.Add<BSMBuffAimFlag>(AimFlag);
  kinds.Add<BSMBuffEnhanceSkill3DamageMutilple>(EnhanceSkill3DamageMutilple);
  kinds.Add<BSMBuffExistFriendIncreaseAttackWithBuffEnemy>(ExistFriendIncreaseAttackWithBuffEnemy);
  kinds.Add<BSMBuffMultipleDamageEnemyUnderHP>(MultipleDamageEnemyUnderHP);
  kinds.Add<BSMBuffMultipleDamageSelfUnderHP>(MultipleDamageSelfUnderHP);
  kinds.Add<BSMBuffMultipleDamageInFrontCenterRange>(MultipleDamageInFrontCenterRange);
  kinds.Add<BSMBuffWeaknessMark>(WeaknessMark);
}
