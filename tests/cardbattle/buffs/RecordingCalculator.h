/*
 * Answers the questions of buffs with fixed or prepared results and keeps a list of the calls for
 * each sort of question. A test fills `targets` and, if needed, `on_damage` before the buffs act,
 * and reads the lists afterwards. Nothing is cleared in between, so the lists grow over the whole
 * life of the calculator.
 */
#pragma once

#include <functional>
#include <vector>

#include "cardbattle/sim/BattleCalculator.h"

// Stands for the damage rules: it writes down what buffs ask of it and changes nobody's HP, unless a test wants it to.
class RecordingCalculator : public BattleCalculator {
 public:
  // The fields stand in the order in which DoDamage fills them, so a new one has to be added in
  // both places.
  struct Blow {
    LogicCharacter *attacker, *target;
    int32_t damage;
    bool is_attack_damage = false;
    EnumBSMAttackEffect attack_effect{};
    EnumBSMDamageCalculateMode mode{};
    bool recover_energy = false;
  };
  struct Heal {
    LogicCharacter *healer, *target;
    int32_t amount;
    const DisPlaySkillExtraData* data = nullptr;
  };

  CharacterList CalculateSkillSegment(BSMSkillSegment* segment, LogicCharacter*, RPGBattleSkill*, SegmentTargets&,
                                      const DisPlaySkillExtraData*, int32_t, SegmentTargets&) override {
    segments.push_back(segment);
    return targets;
  }
  // `targets` is empty unless a test fills it, so every rule but Oneself then finds nobody.
  CharacterList GetTargetCardList(LogicCharacter* card, EnumBSMTargetType rule, ShapeType, fp, fp, SegmentTargets*,
                                  int32_t, BSMSkillSegment*, bool) override {
    rules.push_back(rule);
    return rule == EnumBSMTargetType::Oneself ? CharacterList{card} : targets;
  }
  int32_t DoDamage(LogicCharacter* attacker, LogicCharacter* target, int32_t damage, bool is_attack_damage,
                   EnumBSMAttackEffect attack_effect, EnumBSMDamageCalculateMode mode, BSMSkillSegment*,
                   RPGBattleSkill*, bool recover_energy) override {
    blows.push_back({attacker, target, damage, is_attack_damage, attack_effect, mode, recover_energy});
    // The handler gets a reference into `blows`. If it causes another blow, the vector may move,
    // so it has to read what it needs first.
    if (on_damage) on_damage(blows.back());
    return damage;
  }
  // Hands the damage back unchanged, so 300 stays 300 whatever the defence. `formula` tells such
  // damage from damage that went straight to DoDamage.
  BuffDamage CalBuffDamage(int32_t damage, LogicCharacter*, LogicCharacter*, EnumBSMDamageCalculateMode,
                           bool) override {
    formula.push_back(damage);
    return {damage, EnumBSMAttackEffect::Normal};
  }
  void TakeCure(LogicCharacter* healer, LogicCharacter* target, int32_t amount, bool,
                const DisPlaySkillExtraData* data) override {
    heals.push_back({healer, target, amount, data});
  }

  CharacterList targets;                       // whom every rule but Oneself picks
  std::function<void(const Blow&)> on_damage;  // what else a blow does
  std::vector<EnumBSMTargetType> rules;        // asked for
  std::vector<int32_t> formula;                // damage that went through CalBuffDamage
  std::vector<Blow> blows;
  std::vector<Heal> heals;
  std::vector<const BSMSkillSegment*> segments;
};
