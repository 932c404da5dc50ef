#pragma once

#include "cardbattle/sim/data/SkillRecords.h"
#include "engine/values/Dictionary.h"

// For each segment of a cast the units that it reached, in that order. Code that keeps it beyond the call that passed
// it must use weak_from_this(), because casts end.
struct SegmentTargets : Engine::Dictionary<int32_t, CharacterList>, std::enable_shared_from_this<SegmentTargets> {
  using Dictionary::Dictionary;
};

// Picks targets and works out what a skill does to them. A battle has one; cardbattle/buffs/ has the real one
// (RPGBattleCalculator), and DuelCalculator serves battles without buffs.
//
// A query may draw random numbers, and their order is part of the battle's result: never leave one out because its
// answer is not needed, never ask twice.
class BattleCalculator {
 public:
  virtual ~BattleCalculator() = default;

  // Applies the segment to the targets that its rule picks, and returns them.
  virtual CharacterList CalculateSkillSegment(BSMSkillSegment* /*segment*/, LogicCharacter* /*attacker*/,
                                              RPGBattleSkill* /*skill*/, SegmentTargets& /*targets_dict*/,
                                              const DisPlaySkillExtraData* /*data*/, int32_t /*displayer_id*/,
                                              SegmentTargets& /*one_targets_dict*/) {
    return {};
  }
  virtual CharacterList GetSkillSemgentDamageTargetList(BSMSkillSegment* /*segment*/, LogicCharacter* /*attacker*/,
                                                        SegmentTargets& /*targets_dict*/,
                                                        bool /*include_buff_target*/) {
    return {};
  }
  virtual CharacterList GetTargetCardList(LogicCharacter* /*card*/, EnumBSMTargetType, ShapeType, fp /*damage_range_x*/,
                                          fp /*damage_range_y*/, SegmentTargets* /*targets_dict*/ = nullptr,
                                          int32_t /*cur_skill_seg_index*/ = 0, BSMSkillSegment* /*skill_seg*/ = nullptr,
                                          bool /*consider_range*/ = false) {
    return {};
  }
  // The HP that the target lost. Segment and skill may be absent; without a skill the target gains no energy.
  virtual int32_t DoDamage(LogicCharacter* /*attacker*/, LogicCharacter* /*target*/, int32_t /*damage*/,
                           bool /*is_attack_damage*/, EnumBSMAttackEffect, EnumBSMDamageCalculateMode, BSMSkillSegment*,
                           RPGBattleSkill*, bool /*recover_energy*/) {
    return 0;
  }
  // What a buff's own blow comes to, before DoDamage deals it. Whether it is critical draws a random number.
  struct BuffDamage {
    int32_t damage = 0;
    EnumBSMAttackEffect attack_effect{};
  };
  virtual BuffDamage CalBuffDamage(int32_t damage, LogicCharacter* /*attacker*/, LogicCharacter* /*target*/,
                                   EnumBSMDamageCalculateMode, bool /*consider_critical*/) {
    return {damage, EnumBSMAttackEffect::Normal};
  }
  // When forced, it also heals the dead.
  virtual void TakeCure(LogicCharacter* /*healer*/, LogicCharacter* /*target*/, int32_t /*amount*/,
                        bool /*force*/ = false, const DisPlaySkillExtraData* = nullptr) {}
};
