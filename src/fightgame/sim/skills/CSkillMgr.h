#pragma once

#include "base/math/Vector2d.h"

namespace MavoGame {

class CCreature;

// The request to use a skill: checks it, records its aim, binds the skill to the data of its level and starts it by its
// type. Each operation answers false with the reason in the m_errCode of the creature's CTarDepParams.
//
// Nothing checks that the skill is learned, that the target is in range or that the energy is full.
class CSkillMgr {
 public:
  static bool ProcessSkillRequest(CCreature& me, int32_t skillId, int32_t level, const CCreature* target,
                                  Vector2d startPos, Vector2d targetPos, Vector2d targetDir);
  static bool ActiveSkill(CCreature& me, int32_t skillId);
  static bool instanceSkill(CCreature& me, int32_t skillId, int32_t level);
};

}  // namespace MavoGame
