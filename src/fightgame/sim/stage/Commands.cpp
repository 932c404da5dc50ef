/*
 * Builds the command records whose fields need working out: an angle becomes one of four run
 * directions, and a creature becomes its type and id, so that the record keeps no pointer to it.
 */
#include "fightgame/sim/stage/Commands.h"

#include "fightgame/sim/creatures/CCreature.h"

namespace MavoGame {
namespace {

// Quarters around the facing, clockwise. Exactly 45 is right, 135 back, and 225 and 315 are left.
MoveEnum MoveEnumOfAngle(float angle) {
  if (angle < 45 || angle > 315) return MoveEnum::eFront;
  if (angle < 135) return MoveEnum::eRight;
  return angle < 225 ? MoveEnum::eBack : MoveEnum::eLeft;
}

void NameCreature(const CCreature* creature, EThingType& type, int64_t& uid) {
  // Without a creature the record keeps its defaults, THINGCLASS_NONE and 0.
  if (!creature) return;
  type = creature->GetClassId();
  uid = creature->GetUid();
}

}  // namespace

CmdFspLogicMove::CmdFspLogicMove(Engine::Vector3 dir, float angle) : m_dir(dir), m_moveDir(MoveEnumOfAngle(angle)) {}

CmdFspSendSkill::CmdFspSendSkill(int32_t id, const CCreature* target, Engine::Vector3 startPos, Engine::Vector3 dir) {
  // These fields belong to the base CastCommand, so the initializer list can't set them.
  skillId = id;
  NameCreature(target, targetType, targetId);
  m_startPos = startPos;
  m_dirPos = dir;
}

CmdFspSendChargeSkill::CmdFspSendChargeSkill(int32_t id, const CCreature*, float x, float y, float z, float dirX,
                                             float dirY, float dirZ) {
  // The creature is ignored, so the target fields keep their defaults.
  skillId = id;
  m_startPos = {x, y, z};
  m_dirPos = {dirX, dirY, dirZ};
}

CmdFspLogicSendSkill::CmdFspLogicSendSkill(int32_t id, const CCreature* target, Vector2d pos, Vector2d dir)
    : skillId(id), m_targetPos(pos), m_dirPos(dir) {
  NameCreature(target, targetType, targetId);
}

CmdFspLogicCancelSkill::CmdFspLogicCancelSkill(int32_t id, const CCreature* owner) : skillId(id) {
  NameCreature(owner, ownerType, ownerId);
}

}  // namespace MavoGame
