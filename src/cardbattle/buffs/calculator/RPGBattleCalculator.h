#pragma once

#include <string>

#include "cardbattle/sim/BattleCalculator.h"

// One entry of a segment that is being resolved: what it does to one unit.
struct AtkOnSkillSegment {
  LogicCharacter* attacker = nullptr;
  LogicCharacter* target = nullptr;
  BSMSkillSegment skill_seg;       // made for this unit, with the effects that reach it
  bool have_skill_damage = false;  // it also takes the segment's damage
};

// The battle's calculator with all the rules: it picks a segment's targets, applies its effects as buffs, and deals its
// damage, heals and revivals, telling the buffs at fixed points. One resolution may run inside another, because buffs
// cast and revive on their own.
class RPGBattleCalculator : public BattleCalculator {
 public:
  explicit RPGBattleCalculator(LogicBattleManager* manager) : mLogicBattleManager(manager) {}

  // -- Resolving a segment (SegmentResolution.cpp)
  CharacterList CalculateSkillSegment(BSMSkillSegment* segment, LogicCharacter* attacker, RPGBattleSkill* skill,
                                      SegmentTargets& targets_dict, const DisPlaySkillExtraData* data,
                                      int32_t displayer_id, SegmentTargets& one_targets_dict) override;

  // -- Whom a segment reaches, and with what (SegmentTargetLists.cpp)
  CharacterList GetTargetCardList(LogicCharacter* card, EnumBSMTargetType target_type, ShapeType range_type,
                                  fp damage_range_x, fp damage_range_y, SegmentTargets* targets_dict = nullptr,
                                  int32_t cur_skill_seg_index = 0, BSMSkillSegment* skill_seg = nullptr,
                                  bool consider_range = false) override;
  CharacterList GetSkillSemgentDamageTargetList(BSMSkillSegment* segment, LogicCharacter* attacker,
                                                SegmentTargets& targets_dict, bool include_buff_target) override;

  using Attacks = std::vector<AtkOnSkillSegment>;
  using TargetsByKey = Engine::Dictionary<std::string, CharacterList>;
  // Within one segment, queries with the same key share one result and one random draw.
  static std::string GetTargetTypeKey(EnumBSMTargetType target_type, fp range_x, fp range_y);
  // One entry for each time that the damage rule lists a unit.
  Attacks FilterSegDamageList(LogicCharacter* attacker, BSMSkillSegment* segment, SegmentTargets& targets_dict,
                              bool consider_range, TargetsByKey* target_list_map = nullptr);
  // Then the effects of either duration: with the first entry of their unit, or in an entry without damage.
  Attacks FilterSegAllList(LogicCharacter* attacker, BSMSkillSegment* segment, SegmentTargets& targets_dict,
                           BSMEffectDurationType dur_type, BSMEffectDurationType second_dur_type, bool consider_range);
  static Attacks FilterSegByExcludeCharacterList(const Attacks& seg_list, const CharacterList& excluded);
  static Attacks FilterSegForTarget(const LogicCharacter* target, const Attacks& seg_list);

  // -- Damage and heals, from whatever source (DamageChain.cpp)
  int32_t DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage, bool is_attack_damage,
                   EnumBSMAttackEffect attack_effect, EnumBSMDamageCalculateMode calc_mode, BSMSkillSegment* segment,
                   RPGBattleSkill* skill, bool recover_energy) override;
  BuffDamage CalBuffDamage(int32_t damage, LogicCharacter* attacker, LogicCharacter* target,
                           EnumBSMDamageCalculateMode mode, bool consider_critical) override;
  void TakeCure(LogicCharacter* healer, LogicCharacter* target, int32_t amount, bool force = false,
                const DisPlaySkillExtraData* data = nullptr) override;

 private:
  struct Cast;
  class Resolution;
  CharacterList Damage(const Cast& cast);
  void Hit(const Cast& cast, LogicCharacter* target, EnumBSMAttackEffect attack_effect, bool is_single_damage);
  CharacterList Cure(const Cast& cast);
  CharacterList ApplyAtOnce(const Cast& cast);
  void TakeCureOf(const Cast& cast, LogicCharacter* target, bool force);

  int32_t HandleBuffOnHurtBefore(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                                 EnumBSMAttackEffect attack_effect, EnumBSMDamageCalculateMode mode);
  int32_t TakeShelter(LogicCharacter* attacker, LogicCharacter* target, int32_t damage,
                      EnumBSMAttackEffect attack_effect);

  LogicBattleManager* const mLogicBattleManager;
  bool m_isResolving = false;
  // The first unit of each blow of the cast that was resolved last. Its player may be gone.
  std::weak_ptr<const SegmentTargets> m_skill_segment_one_targets_dict;
};
