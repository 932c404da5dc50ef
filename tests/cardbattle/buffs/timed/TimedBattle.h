#pragma once

#include "cardbattle/buffs/BuffBattle.h"

// A battle for buffs that act over time.
struct TimedBattle : BuffBattle {
  BSMBuffBase* GiveTicking(int32_t effect_id, int32_t value, int32_t duration, int32_t interval,
                           int32_t value_type = 0) {
    BSMEffect* effect = Effect(effect_id, duration);
    effect->take_effect_interval = interval;
    effect->effect_value_type = value_type;
    return Give(effect, value);
  }
  // All enemies of the left side far away from it.
  void SendEnemiesAway() const {
    for (LogicCharacter* enemy : *battle->m_cur_right_wave_character) MoveTo(enemy, 10000, 0);
  }
};
