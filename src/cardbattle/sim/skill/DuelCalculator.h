#pragma once

#include "cardbattle/sim/BattleCalculator.h"

// The calculator of battles without the rules of buffs: each segment strikes the nearest living enemy with the caster's
// attack, or heals the caster by it. It draws no random numbers, so it also serves to try the simulation alone.
class DuelCalculator : public BattleCalculator {
 public:
  CharacterList CalculateSkillSegment(BSMSkillSegment* segment, LogicCharacter* attacker, RPGBattleSkill* skill,
                                      SegmentTargets& targets_dict, const DisPlaySkillExtraData* data,
                                      int32_t displayer_id, SegmentTargets& one_targets_dict) override;
  CharacterList GetSkillSemgentDamageTargetList(BSMSkillSegment* segment, LogicCharacter* attacker,
                                                SegmentTargets& targets_dict, bool include_buff_target) override;
  CharacterList GetTargetCardList(LogicCharacter* card, EnumBSMTargetType target_type, ShapeType range_type,
                                  fp damage_range_x, fp damage_range_y, SegmentTargets* targets_dict,
                                  int32_t cur_skill_seg_index, BSMSkillSegment* skill_seg,
                                  bool consider_range) override;
  int32_t DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage, bool is_attack_damage,
                   EnumBSMAttackEffect attack_effect, EnumBSMDamageCalculateMode calc_mode, BSMSkillSegment* segment,
                   RPGBattleSkill* skill, bool recover_energy) override;
};
