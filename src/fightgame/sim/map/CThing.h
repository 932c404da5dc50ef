#pragma once

#include <memory>

#include "fightgame/sim/stage/Enumerations.h"
#include "fightgame/sim/stage/StagePart.h"

namespace MavoGame {

// The identity and the kind of everything on a stage.
//
//   CThing - CObject - CCreature - CPlayer - CMasterPlayer
//                    |           \ CMonster
//                    | CSkillObjectBase and its four kinds
//                    \ CMapAreaObj
class CThing : public StagePart, public std::enable_shared_from_this<CThing> {
 public:
  CThing(FightStage& stage, EThingType classId, int64_t uid) : StagePart(stage), m_classId(classId), m_uId(uid) {}
  virtual ~CThing() = default;

  // Its kind: hero, monster, area of the map, skill in flight.
  EThingType GetClassId() const { return m_classId; }
  // Its id, which no other thing of its kind has: a hero and a monster may share one.
  int64_t GetUid() const { return m_uId; }
  // Ends its view.
  virtual void Destory() {}

  // It is a hero, steered or not.
  bool IsPlayer() const { return m_classId == THINGCLASS_ACTOR; }
  // It is a creature but no hero: an enemy, and also a car or a chest.
  bool IsMonster() const { return m_classId == THINGCLASS_MONSTER; }
  // It is a hero or a monster.
  bool IsCreature() const { return IsPlayer() || IsMonster(); }
  // It is an area of the map into which heroes can walk.
  bool IsMapAreaObj() const { return m_classId == THINGCLASS_MAPAREA; }
  // Always false on the stages of this game.
  bool IsSlgCreature() const { return m_classId == THINGCLASS_SLGCREATURE; }

  // It is the hero of the player at this device. Each peer has another one, so nothing that all of them must agree on
  // may depend on it.
  virtual bool IsMaster() const { return false; }
  // It is a hero whom a player steers, here or elsewhere.
  virtual bool IsSteered() const { return false; }

  // What kind of monster it is; none for heroes and skills.
  virtual eMonsterType GetMonsterType() const { return eMonsterType::MONSTER_TYPE_NONE; }
  // It is a monster in the narrow sense, also a boss or a guard: no NPC, car, chest or the like.
  bool IsNormalMonster() const { return GetMonsterType() == eMonsterType::MONSTER_TYPE_MONSTER; }
  // It is a pillar.
  bool IsPilar() const { return GetMonsterType() == eMonsterType::MONSTER_TYPE_PILAR; }
  // It is a police car that cannot be destroyed.
  bool IsPoliceCar() const { return GetMonsterType() == eMonsterType::PoliceCar; }
  // It is a police car that can be destroyed.
  bool IsCanDestroyPoliceCar() const { return GetMonsterType() == eMonsterType::CanDestroyedPoliceCar; }
  // It is an oil drum.
  bool IsOilDrum() const { return GetMonsterType() == eMonsterType::OilDrum; }
  // It is a treasure chest.
  bool IsTreasureChest() const { return GetMonsterType() == eMonsterType::TreasureChest; }
  // It is a boss, by its row in the monster table.
  virtual bool IsBoss() const { return false; }
  // It is a boss with a row in the boss table.
  virtual bool IsRealBoss() const { return false; }
  // It is a monster that only stands in the way.
  virtual bool IsBarrier() const { return false; }

  // It is a projectile that flies straight.
  virtual bool IsFlySkill() const { return false; }
  // It is a projectile that follows its target.
  virtual bool IsFlyReach() const { return false; }
  // It is a skill that acts some time after its use.
  virtual bool IsDelaySkill() const { return false; }
  // It is a skill that builds a barrier.
  virtual bool IsBarrierSkill() const { return false; }
  // Always false on the stages of this game.
  virtual bool IsHookSkill() const { return false; }
  // Always false on the stages of this game.
  virtual bool IsSpeical() const { return false; }

  static void Describe(Engine::TypeInfo<CThing>& type);

 private:
  const EThingType m_classId;
  const int64_t m_uId;
};

// The thing as the parameter of an event: a record of its real class that keeps its stage.
Engine::Value ValueOf(CThing& thing);

}  // namespace MavoGame
