#pragma once

#include <cstdint>
#include <string_view>

#include "engine/values/Vectors.h"

namespace MavoGame {

struct IFspCmdType;

// The port from one creature, or from the skill objects of one cast, to what shows it. StageView makes them; a thing
// may have none. Vectors and speeds are in scene units. `index` is the part of the view: 0 for a creature, the number
// of the projectile for a cast.
class ThingView {
 public:
  virtual ~ThingView() = default;

  // The record lives for the call only. CmdFspMtBaseDestory is the last one that a thing sends, but for the projectiles
  // of a cast that has several: they end with CmdFspDynamicEffect.
  virtual void DoCmd(const IFspCmdType& /*cmd*/) {}

  virtual void AddMoveInfo() {}  // one more part that moves
  virtual void SetPos(Engine::Vector3 /*pos*/, int32_t /*index*/) {}
  virtual void SetDir(Engine::Vector3 /*dir*/, int32_t /*index*/) {}
  virtual void SetSpeed(float /*speed*/, int32_t /*index*/, bool /*resetAni*/) {}
  virtual void SetTeleport(bool /*isTeleport*/, int32_t /*index*/) {}
  virtual void SetBarrier(bool /*isBarrier*/, int32_t /*index*/) {}

  // Of creatures.
  virtual void SetAccelerate(float /*speed*/) {}
  virtual void SetBarrierData(Engine::Vector3 /*pos*/, float /*dir*/, Engine::Vector3 /*scale*/) {}
  // To the main entity, when it is a battle entity.
  virtual void PlayAnima(int32_t /*animaId*/) {}
  virtual void SetTrigger(std::string_view /*name*/) {}
  virtual void SetBool(std::string_view /*name*/, bool /*value*/) {}
  virtual void SetInt(std::string_view /*name*/, int32_t /*value*/) {}
  virtual void ReplaceSkillAnimId(int32_t /*skillId*/, int32_t /*animId*/) {}

  // Of casts: a single bullet stays where it is.
  virtual void StopMove() {}
  // Of casts: the cast record gets another start and direction.
  virtual void SetSkillStart(Engine::Vector3 /*startPos*/, Engine::Vector3 /*dir*/) {}

  // The entity handle of a part, or 0. Only scripts and other views ask for it.
  virtual int32_t GetHId(int32_t /*index*/) const { return 0; }
};

}  // namespace MavoGame
