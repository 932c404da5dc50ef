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
    attack = holder->m_card->m_normal_attack;
    ultimate = holder->m_card->m_skill_list[0];
  }

  BSMBuffImpact& Impact(const LogicCharacter* unit) const { return unit->m_card->round_buff_impact; }
  BSMBuffImpact& Impact() const { return Impact(holder); }
  void Remove(BSMBuffBase* buff) const { BSMBuffUtil::RemoveBuff(buff, buff->target_card); }
  void MoveTo(LogicCharacter* unit, int32_t x) const { unit->SetPosition({fp(x), fp::_0, fp::_0}); }

  // What the holder's buffs add to a hit, and the factor that a unit's give it.
  int32_t Bonus(RPGBattleSkill* with, LogicCharacter* target) const {
    return holder->m_card->GetExtraDamage(holder, target, with->normal_skill.front(), with);
  }
  fp Factor(LogicCharacter* asked, LogicCharacter* attacker, LogicCharacter* target, RPGBattleSkill* with) const {
    return asked->m_card->GetDamageMutiple(attacker, target, with->normal_skill.front(), with);
  }
  void Hit(LogicCharacter* attacker, LogicCharacter* target, RPGBattleSkill* with, int32_t damage = 1000,
           EnumBSMAttackEffect outcome = EnumBSMAttackEffect::Normal, int32_t displayer_id = 0) const {
    BSMBuffUtil::HandleBuffOnAttackSpeical(outcome, attacker, target, with);
    BSMBuffUtil::HandleBuffOnAttack({.attacker = attacker,
                                     .target = target,
                                     .skill = with,
                                     .damage = damage,
                                     .attack_effect = outcome,
                                     .calc_mode = with->calc_mode,
                                     .displayer_id = displayer_id});
  }

  // A passive effect of a skill that leaves a mark on whom the calculator picks.
  BSMEffect* AddPassiveEffect(RPGBattleSkill* to, BSMEffectTriggerCondition trigger, int32_t mark,
                              int32_t duration = 600) {
    BSMEffect* effect = Effect(mark, duration);
    effect->trigger_condition = trigger;
    auto* segment = battle->m_arena.New<BSMSkillSegment>();
    segment->effect_list.push_back(effect);
    to->passive_skill.push_back(segment);
    return effect;
  }
  int32_t Count(const LogicCharacter* unit, int32_t effect_id) const {
    return BSMBuffUtil::GetBuffCount(unit, effect_id);
  }
  // Random numbers drawn by something.
  int Draws(const std::function<void()>& action) const {
    RandomGeneraotr generator = battle->m_random_generator;
    action();
    int draws = 0;
    for (; generator.m_seed != Seed() && draws < 100; ++draws) generator.GenRandNum();
    return draws;
  }

  RPGBattleSkill *attack, *ultimate;
};
