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

  EThingType GetClassId() const { return m_classId; }
  int64_t GetUid() const { return m_uId; }
  virtual void Destory() {}

  bool IsPlayer() const { return m_classId == THINGCLASS_ACTOR; }
  bool IsMonster() const { return m_classId == THINGCLASS_MONSTER; }
  bool IsCreature() const { return IsPlayer() || IsMonster(); }
  bool IsMapAreaObj() const { return m_classId == THINGCLASS_MAPAREA; }
  bool IsSlgCreature() const { return m_classId == THINGCLASS_SLGCREATURE; }

  // The local hero. It differs between peers, so nothing that is hashed may depend on it: the logic asks IsSteered.
  virtual bool IsMaster() const { return false; }
  virtual bool IsSteered() const { return false; }

  virtual eMonsterType GetMonsterType() const { return eMonsterType::MONSTER_TYPE_NONE; }
  bool IsNormalMonster() const { return GetMonsterType() == eMonsterType::MONSTER_TYPE_MONSTER; }
  bool IsPilar() const { return GetMonsterType() == eMonsterType::MONSTER_TYPE_PILAR; }
  bool IsPoliceCar() const { return GetMonsterType() == eMonsterType::PoliceCar; }
  bool IsCanDestroyPoliceCar() const { return GetMonsterType() == eMonsterType::CanDestroyedPoliceCar; }
  bool IsOilDrum() const { return GetMonsterType() == eMonsterType::OilDrum; }
  bool IsTreasureChest() const { return GetMonsterType() == eMonsterType::TreasureChest; }
  virtual bool IsBoss() const { return false; }
  virtual bool IsRealBoss() const { return false; }  // and has a row in the boss table
  virtual bool IsBarrier() const { return false; }

  virtual bool IsFlySkill() const { return false; }
  virtual bool IsFlyReach() const { return false; }
  virtual bool IsDelaySkill() const { return false; }
  virtual bool IsBarrierSkill() const { return false; }
  virtual bool IsHookSkill() const { return false; }
  virtual bool IsSpeical() const { return false; }

  static void Describe(Engine::TypeInfo<CThing>& type);

 private:
  const EThingType m_classId;
  const int64_t m_uId;
};

// The thing as the parameter of an event: a record of its real class that keeps its stage.
Engine::Value ValueOf(CThing& thing);

}  // namespace MavoGame
