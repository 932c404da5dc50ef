#pragma once

#include <memory>
#include <vector>

#include "base/math/Vector2d.h"
#include "fightgame/sim/stage/StagePart.h"

// The things of a stage by uid, one registry for each class, and the questions about all of a class. Things are created
// here and registered when they enter the map; heroes from the start.
namespace MavoGame {

class CCreature;
class CMapAreaObj;
class CMasterPlayer;
class CMonster;
class CPlayer;
class CSkillObjectBase;

template <class Thing>
class ThingRegistry : public StagePart {
 public:
  using StagePart::StagePart;
  using Things = Engine::Dictionary<int64_t, std::shared_ptr<Thing>>;

  const Things& All() const { return m_things; }
  Thing* Get(int64_t uid) const {
    const std::shared_ptr<Thing>* thing = m_things.Find(uid);
    return thing ? thing->get() : nullptr;
  }
  // A uid that is taken keeps its thing.
  void Add(int64_t uid, Thing& thing) {
    if (!IsOnSameStage(thing) || m_things.Contains(uid)) return;
    m_things.Add(uid, std::static_pointer_cast<Thing>(thing.shared_from_this()));
  }
  void Remove(int64_t uid) {
    const std::shared_ptr<Thing>* found = m_things.Find(uid);
    if (!found) return;
    const std::shared_ptr<Thing> thing = *found;
    thing->Destory();
    m_things.Remove(uid);
  }
  void CleanUp() {
    for (const std::shared_ptr<Thing>& thing : m_things.Values()) thing->Destory();
    m_things.Clear();
    m_lastUid = 0;
  }

  int64_t GenerateUid() { return ++m_lastUid; }
  int64_t LastUid() const { return m_lastUid; }

 protected:
  template <class Condition>
  Thing* FindFirst(const Condition& condition) const {
    for (const auto& [uid, thing] : m_things) {
      if (condition(*thing)) return thing.get();
    }
    return nullptr;
  }

 private:
  Things m_things;
  int64_t m_lastUid = 0;
};

class PlayerRegistry : public ThingRegistry<CPlayer> {
 public:
  using ThingRegistry::ThingRegistry;

  // Both give the registered hero of that uid when there is one.
  CPlayer* Create(int64_t uid);
  CPlayer* CreateMaster(int64_t uid);
  void CleanUp();

  CMasterPlayer* GetMaster() const;  // the local hero
  CPlayer* GetLeader() const;        // the first steered hero
  CPlayer* GetPlayerByIndex(int32_t index) const;
  bool IsAnyAlive() const;
  // Of the living heroes.
  CPlayer* GetMaxTauntPlayer() const;
  Vector2d GetAllPlayerCenterPos() const;

  void ChangeFollow();      // the leader has turned round: the teammates swap their slots
  void StopPlayerAction();  // all others stop and face as the leader does
  void PausePlayerAi(bool isPause);

  static Engine::Vector3 GetFollowVecBySkinId(int32_t skinId);
  static int32_t GetToFollowDisBySkinId(int32_t /*skinId*/) { return 19; }

 private:
  int64_t m_masterId = 0;
};

class MonsterRegistry : public ThingRegistry<CMonster> {
 public:
  using ThingRegistry::ThingRegistry;
  static constexpr int64_t kNoSelection = -1;

  CMonster* Create(int32_t typeId) { return Create(typeId, GenerateUid()); }
  CMonster* Create(int32_t typeId, int64_t uid);

  // Living or not.
  CMonster* GetBoss() const;
  CMonster* GetMonster(int32_t monsterId) const;
  std::vector<CMonster*> GetMonsters(int32_t monsterId) const;

  bool IsExistOilDrun() const;
  bool IsExistTreasureChest() const;
  // Of those that live and can be killed.
  bool IsExistMonster() const;
  bool IsExistMonsterByUId(int64_t uid) const;
  bool IsExistMonsterByCamp(int32_t camp) const;
  bool IsExistMonsterByGroupId(int32_t groupId) const;
  bool IsExistMonsterByShotId(int32_t shotId) const;
  bool IsExistMonsterByMonsterId(int32_t monsterId) const;

  void PauseMonsterAiByType(bool isPause, int32_t type);
  void PauseMonsterAiByShot(bool isPause, int32_t shotId);
  void SetBorn(bool active);
  void SetDoorOpen(int32_t typeId);

  // The focus monster: the local player's choice of target.
  void SetSelectMonster(int64_t uid);
  int64_t GetSelectedMonster() const { return curMon_Selected; }

 private:
  int64_t curMon_Selected = kNoSelection;
};

class MapAreaRegistry : public ThingRegistry<CMapAreaObj> {
 public:
  using ThingRegistry::ThingRegistry;

  CMapAreaObj* Create(int32_t typeId) { return Create(typeId, GenerateUid()); }
  CMapAreaObj* Create(int32_t typeId, int64_t uid);
  CMapAreaObj* GetByDataType(int32_t dataId) const;
  bool IsExistMapAreaObj() const { return !All().IsEmpty(); }
  bool IsExistShowMapAreaObj() const;
};

// Skill objects are not in the arena: one ends when it has left the map and nothing names it.
class SkillObjectRegistry : public ThingRegistry<CSkillObjectBase> {
 public:
  using ThingRegistry::ThingRegistry;

  // Those whose owner is there and no friend of this creature.
  std::vector<CSkillObjectBase*> GetEnemySkillObj(const CCreature& master) const;
};

}  // namespace MavoGame
