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

  // The living on the other side than `is_player`, around the holder, the nearest first.
  CharacterList EnemiesAroundHolder(bool is_player, fp range_x, fp range_y) const {
    return mLogicBattleManager->GetEnemiesInDis(target_card->GetPosition(), is_player, source_skill->range_type,
                                                range_x, range_y, true, false, EnumTarget::TargetLeft);
  }
};

// The two attacks and the two defences of a unit mostly change together. With `on` false a change is taken back.
template <auto... Factors>
void Scale(BSMBuffImpact& impact, fp factor, bool on = true) {
  ((on ? impact.*Factors *= factor : impact.*Factors /= factor), ...);
}
inline void ScaleAttack(BSMBuffImpact& impact, fp factor, bool on = true) {
  Scale<&BSMBuffImpact::m_physical_attack, &BSMBuffImpact::m_magic_attack>(impact, factor, on);
}
inline void ScaleDefense(BSMBuffImpact& impact, fp factor, bool on = true) {
  Scale<&BSMBuffImpact::m_physical_defense, &BSMBuffImpact::m_magic_defense>(impact, factor, on);
}
