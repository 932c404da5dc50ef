#pragma once

#include <type_traits>

#include "cardbattle/sim/BSMBuffBase.h"

// The events that are told only to the buffs that listen. Most buffs hear next to nothing, and some events come with
// every change of HP.
enum class BuffHook : uint8_t {
  OnOtherBuffRemoved,
  OnSkillSegmentUsed,
  OnAttackSpecial,
  OnAttack,
  OnCastSkill,
  OnCastSkillAfter,
  OnTeammateCastSkill,
  OnCriticalStrike,
  OnDead,
  OnRevive,
  OnHPChange,
  OnWaveEnd,
  OnKillEnemy,
  OnSegDamageBefore,
  OnSegDamageAfter,
  HandleAbsorbDamage,
  OnCharacterAttackBegin,
  OnCureOverflow,
  OnCure,
  OnLinked,
  OnLinkBroken,
  OnTotemShow,
  OnTotemDisappear,
  OnAutoBattleChange,
  OnBeforeTakeCure
};

namespace Buffs {

constexpr uint32_t BitOf(BuffHook hook) {
  return uint32_t{1} << static_cast<int>(hook);
}

// The bit of a hook if some class below BSMBuffBase has overridden it: a member belongs to the class that declares it.
template <class Result, class Owner, class... Args>
constexpr uint32_t BitIfOwn(BuffHook hook, Result (Owner::*)(Args...)) {
  return std::is_same_v<Owner, BSMBuffBase> ? 0 : BitOf(hook);
}

// What a class of buffs hears, read from the hooks that it overrides. They must be public.
template <class Kind>
constexpr uint32_t HooksOf() {
  using enum BuffHook;
  return BitIfOwn(OnOtherBuffRemoved, &Kind::OnOtherBuffRemoved) |
         BitIfOwn(OnSkillSegmentUsed, &Kind::OnSkillSegmentUsed) | BitIfOwn(OnAttackSpecial, &Kind::OnAttackSpecial) |
         BitIfOwn(OnAttack, &Kind::OnAttack) | BitIfOwn(OnCastSkill, &Kind::OnCastSkill) |
         BitIfOwn(OnCastSkillAfter, &Kind::OnCastSkillAfter) |
         BitIfOwn(OnTeammateCastSkill, &Kind::OnTeammateCastSkill) |
         BitIfOwn(OnCriticalStrike, &Kind::OnCriticalStrike) | BitIfOwn(OnDead, &Kind::OnDead) |
         BitIfOwn(OnRevive, &Kind::OnRevive) | BitIfOwn(OnHPChange, &Kind::OnHPChange) |
         BitIfOwn(OnWaveEnd, &Kind::OnWaveEnd) | BitIfOwn(OnKillEnemy, &Kind::OnKillEnemy) |
         BitIfOwn(OnSegDamageBefore, &Kind::OnSegDamageBefore) | BitIfOwn(OnSegDamageAfter, &Kind::OnSegDamageAfter) |
         BitIfOwn(HandleAbsorbDamage, &Kind::HandleAbsorbDamage) |
         BitIfOwn(OnCharacterAttackBegin, &Kind::OnCharacterAttackBegin) |
         BitIfOwn(OnCureOverflow, &Kind::OnCureOverflow) | BitIfOwn(OnCure, &Kind::OnCure) |
         BitIfOwn(OnLinked, &Kind::OnLinked) | BitIfOwn(OnLinkBroken, &Kind::OnLinkBroken) |
         BitIfOwn(OnTotemShow, &Kind::OnTotemShow) | BitIfOwn(OnTotemDisappear, &Kind::OnTotemDisappear) |
         BitIfOwn(OnAutoBattleChange, &Kind::OnAutoBattleChange) | BitIfOwn(OnBeforeTakeCure, &Kind::OnBeforeTakeCure);
}

}  // namespace Buffs
