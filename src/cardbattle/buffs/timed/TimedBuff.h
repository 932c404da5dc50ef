#pragma once

#include "base/math/FixedMath.h"
#include "cardbattle/buffs/core/Buff.h"

// Counts frames and starts again. A length of 0 or less is over in each frame.
class FrameCounter {
 public:
  bool Reaches(int32_t frames) {
    if (++m_elapsed < frames) return false;
    m_elapsed -= frames;
    return true;
  }

 private:
  int32_t m_elapsed = 0;
};

// What the buffs that act over time have in common.
class TimedBuff : public Buff {
 protected:
  // The part of the value that falls to each of the buff's actions. What does not divide is lost.
  int32_t ShareOfValue(int32_t interval) const {
    const int64_t actions = MavoGame::FixedMath::Divide(duration, interval);
    return static_cast<int32_t>(MavoGame::FixedMath::Divide(effect_value, actions));
  }

  // A blow that may be critical and that the attacker's buffs make stronger. What it comes to before the target's own
  // buffs weaken it.
  int32_t Strike(LogicCharacter* attacker, LogicCharacter* target, int32_t damage, EnumBSMDamageCalculateMode mode,
                 Blow blow) const {
    const auto [strengthened, attack_effect] = Calculator().CalBuffDamage(damage, attacker, target, mode, true);
    blow.attack_effect = attack_effect;
    DoDamage(attacker, target, strengthened, mode, blow);
    return strengthened;
  }
};
