#pragma once

#include <vector>

#include "fightgame/sim/skills/CSkillLogic.h"

namespace MavoGame {

class CImpact;
class CSkillObjectBase;

// Carries a skill out once its request is accepted, by the LogicId of its skill-data row: starts it, finds its targets,
// rolls the critical hits and hands each target to EffectOnUnitOnce. A logic has no state: all that belongs to a use is
// in the caster's CSkillInfo and CTarDepParams.
class CSkillDataLogic {
 public:
  // That of the creature's last use of the skill, or null.
  static const CSkillDataLogic* Of(CCreature& me, int32_t skillId);

  virtual ~CSkillDataLogic() = default;
  virtual int32_t getLogicId() const { return -1; }
  virtual void EffectOnUnitOnceBefore(CCreature& /*me*/, int32_t /*skillId*/) const {}  // once in a use
  virtual void EffectOnUnitOnce(CCreature& /*me*/, CCreature& /*obj*/, bool /*criticalFlag*/,
                                int32_t /*skillId*/) const {}

  // False when it is aimed at a friend.
  bool targetCheckForactivateOnce(CCreature& me, int32_t skillId) const;
  bool StartLaunching(CCreature& me, int32_t skillId) const;
  // With a charge time it only tells EffectOnUnitOnceBefore, and never launches.
  bool StartCharging(CCreature& me, int32_t skillId) const;
  bool StartChanneling(CCreature& me, int32_t skillId) const;

  // The ways of applying it: at once, in a channel's tick, where a projectile hits, where a delayed object goes off.
  bool ActivateOnce(CSkillObjectBase* skillObject, CCreature& me, int32_t skillId) const;
  bool activateEachTick(CCreature& me, int32_t skillId, bool firstCallBack) const;
  bool ActivateOnceFly(CSkillObjectBase& skillObject, CCreature& me, CCreature& target, int32_t skillId) const;
  bool ActivateOnceFlyDelay(CSkillObjectBase& skillObject, CCreature& me, int32_t skillId, bool isCriticalFlag) const;

  static std::vector<CCreature*> CalculateTargetList(CCreature& me, const SkillCsvInfo& skill);
  static std::vector<CCreature*> ScanUnitForTarget(const SkillCsvInfo& skill, CCreature& me, Vector2d scanPos);
  // Draws from the stage's generator, unless it is a friend.
  static bool CriticalHitThisTarget(CCreature& me, const CCreature& obj);
  static bool RegisterImpactEvent(CCreature& receiver, CCreature& sender, CImpact& impact, bool criticalHit);

 private:
  using SkillLogicHook = void (CSkillLogic::*)(SkillApplication&) const;

  static CCreature* GetTargetObj(CCreature& me, int32_t skillId);
  static void cooldownProcess(CCreature& me, const SkillCsvInfo& skill);
  static const SkillCsvInfo* SkillOfFlight(CCreature& me, int32_t skillId);
  void Apply(SkillApplication application, CSkillObjectBase* skillObject, SkillLogicHook hook,
             bool isAlwaysCritical) const;
};

}  // namespace MavoGame
