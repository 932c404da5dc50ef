#pragma once

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/Buff.h"
#include "cardbattle/buffs/core/BuffTypes.h"

// Which of a unit's skills a buff cares for.
using SkillTest = bool (RPGBattleSkill::*)() const;
constexpr SkillTest kAnySkill = nullptr;
constexpr SkillTest kNormalAttack = &RPGBattleSkill::IsNormalAttack;
constexpr SkillTest kUltimate = &RPGBattleSkill::IsActiveSkill;

// Sets a flag for the length of a scope.
class Raised {
 public:
  explicit Raised(bool& flag) : m_flag(flag) { m_flag = true; }
  ~Raised() { m_flag = false; }
  Raised(const Raised&) = delete;
  Raised& operator=(const Raised&) = delete;

 private:
  bool& m_flag;
};

// What the buffs that answer and react have in common.
class ReactingBuff : public Buff {
 public:
  static bool Fits(const RPGBattleSkill* skill, SkillTest test) { return test == kAnySkill || (skill->*test)(); }

  // The source skill's passive effects that wait for this. The target is there for their rules.
  void Trigger(BSMEffectTriggerCondition trigger, LogicCharacter* target) {
    TriggerSkillPassiveEffect(target, source_skill, trigger);
  }
  void Heal(LogicCharacter* healer, LogicCharacter* healed, int32_t amount) const {
    Calculator().TakeCure(healer, healed, amount);
  }
  using Buff::DoDamage;
  using Buff::Impair;
  using Buff::IsGiver;
  using Buff::IsHolder;
  using Buff::Roll;
  using Buff::View;

 protected:
  std::vector<Shown> ShowLaser(LogicCharacter* from, LogicCharacter* to, std::string_view suffix) const;
  void ReturnEffects(std::vector<Shown>& effects) const;
};
