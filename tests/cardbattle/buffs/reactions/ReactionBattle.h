/*
 * Gives the reaction tests a battle in which every unit starts with 10000 HP and fresh skills, so
 * that a share in parts of 10000 reads directly as HP. Bonus and Factor ask a card about the first
 * segment of a skill, and Hit reports a finished hit to the buffs with a damage the test chooses.
 */
#pragma once

#include "cardbattle/buffs/BuffBattle.h"

// A battle for buffs that wait for something. The holder's own skills are replaced: a normal attack, then three others.
struct ReactionBattle : BuffBattle {
  ReactionBattle() { Rearm(); }

  void Rearm() {
    for (LogicCharacter* unit : battle->GetBothSides()) {
      RPGBattleCard& card = *unit->m_card;
      card.m_real_max_hp = card.m_real_cur_hp = 10000;
      card.m_skill_list = {MakeSkill(1), MakeSkill(2), MakeSkill(3)};
      card.mEquipSkill = nullptr;
      card.m_normal_attack = MakeSkill(0);
      card.m_normal_attack->skill_type = EnumRPGBattleSkillType::NormalAttack;
    }
    // Both pointers belong to the present holder. They do not follow when a test puts another unit
    // into holder.
    attack = holder->m_card->m_normal_attack;
    ultimate = holder->m_card->m_skill_list[0];
  }

  // What the holder's buffs add to a hit, and the factor that a unit's give it.
  int32_t Bonus(RPGBattleSkill* with, LogicCharacter* target) const {
    // Const here does not mean without effect: the buffs asked may change their state or their
    // holder.
    return holder->m_card->GetExtraDamage(holder, target, with->normal_skill.front(), with);
  }
  fp Factor(LogicCharacter* asked, LogicCharacter* attacker, LogicCharacter* target, RPGBattleSkill* with) const {
    // The unit asked can be the attacker or the target, as its buffs may answer differently in
    // each part.
    return asked->m_card->GetDamageMutiple(attacker, target, with->normal_skill.front(), with);
  }
  void Hit(LogicCharacter* attacker, LogicCharacter* target, RPGBattleSkill* with, int32_t damage = 1000,
           EnumBSMAttackEffect outcome = EnumBSMAttackEffect::Normal, int32_t displayer_id = 0) const {
    // The outcome is reported before the damage. A test for a miss calls this first handler on its
    // own.
    BSMBuffUtil::HandleBuffOnAttackSpeical(outcome, attacker, target, with);
    BSMBuffUtil::HandleBuffOnAttack({.attacker = attacker,
                                     .target = target,
                                     .skill = with,
                                     .damage = damage,
                                     .attack_effect = outcome,
                                     .calc_mode = with->calc_mode,
                                     .displayer_id = displayer_id});
  }

  int32_t Count(const LogicCharacter* unit, int32_t effect_id) const {
    return BSMBuffUtil::GetBuffCount(unit, effect_id);
  }

  RPGBattleSkill *attack, *ultimate;
};
