#pragma once

#include <vector>

#include "base/math/Vector2d.h"

namespace MavoGame {

class CCreature;
struct SkillCsvInfo;

// One application of a skill.
struct SkillApplication {
  const SkillCsvInfo& skill;
  CCreature& me;
  std::vector<CCreature*> targets;
  Vector2d targetPos;  // the aimed direction instead, for an instant skill with Select_Dir
  std::vector<bool> listCriticalFlag = {};
};

// What a skill does to its targets as a whole, by the LogicId of its row: it moves them, or its caster. It is told once
// in each application, before the data logic acts on each target. A logic has no state.
class CSkillLogic {
 public:
  // With the meaning of the row's two Param. Lengths are map units, times milliseconds.
  enum eCSkillLogicType : int32_t {
    CSkill000,  // nothing
    CSkill001,  // the caster dashes along its aim: speed, distance
    CSkill002,  // the targets are pulled to the caster: time
    CSkill003,  // the caster jumps back: distance, time
    CSkill004,  // the targets are knocked away from the caster: distance, time
    CSkill005,  // the targets are pulled to the position: time
    CSkill006   // the caster blinks ahead, to the nearest free point: distance
  };

  virtual ~CSkillLogic() = default;
  virtual int32_t getLogicId() const { return -1; }
  virtual void onServerActivateOnce(SkillApplication& /*application*/) const {}
  virtual void onServerActivateEachTick(SkillApplication& /*application*/) const {}  // in a channel's first tick only

  static int32_t getParamByIndex(const SkillCsvInfo& skill, int32_t index);
};

}  // namespace MavoGame
