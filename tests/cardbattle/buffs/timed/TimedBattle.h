#pragma once

#include "cardbattle/buffs/BuffBattle.h"

// A battle for buffs that act over time.
struct TimedBattle : BuffBattle {
  BSMBuffImpact& Impact(const LogicCharacter* unit) const { return unit->m_card->round_buff_impact; }
  BSMBuffImpact& Impact() const { return Impact(holder); }
  void SetHp(LogicCharacter* unit, int32_t hp, int32_t max_hp = 10000) const {
    unit->m_card->m_real_cur_hp = hp;
    unit->m_card->m_real_max_hp = max_hp;
  }
  BSMBuffBase* GiveTicking(int32_t effect_id, int32_t value, int32_t duration, int32_t interval,
                           int32_t value_type = 0) {
    BSMEffect* effect = Effect(effect_id, duration);
    effect->take_effect_interval = interval;
    effect->effect_value_type = value_type;
    return Give(effect, value);
  }
  void Remove(BSMBuffBase* buff) const { BSMBuffUtil::RemoveBuff(buff, buff->target_card); }
  void MoveTo(LogicCharacter* unit, int32_t x, int32_t z) const { unit->SetPosition({fp(x), fp::_0, fp(z)}); }
  // All enemies of the left side far away from it.
  void SendEnemiesAway() const {
    for (LogicCharacter* enemy : *battle->m_cur_right_wave_character) MoveTo(enemy, 10000, 0);
  }

  std::vector<int32_t> DamageDealt() const {
    std::vector<int32_t> dealt;
    for (const RecordingCalculator::Blow& blow : calculator->blows) dealt.push_back(blow.damage);
    return dealt;
  }
  std::vector<int32_t> Heals() const {
    std::vector<int32_t> amounts;
    for (const RecordingCalculator::Heal& heal : calculator->heals) amounts.push_back(heal.amount);
    return amounts;
  }
};
