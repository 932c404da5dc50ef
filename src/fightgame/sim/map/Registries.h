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
  // The thing of that id; nil when there is none.
  Thing* Get(int64_t uid) const {
    const std::shared_ptr<Thing>* thing = m_things.Find(uid);
    return thing ? thing->get() : nullptr;
  }
  // Makes a thing known under an id. Entering the map does that by itself. An id that is taken keeps its thing.
  void Add(int64_t uid, Thing& thing) {
    if (!IsOnSameStage(thing) || m_things.Contains(uid)) return;
    m_things.Add(uid, std::static_pointer_cast<Thing>(thing.shared_from_this()));
  }
  // Takes the thing out, off the map too, and ends its view.
  void Remove(int64_t uid) {
    const std::shared_ptr<Thing>* found = m_things.Find(uid);
    if (!found) return;
    const std::shared_ptr<Thing> thing = *found;
    if (thing->IsOnMap()) thing->Stage().Map().Leave(thing.get());
    thing->Destory();
    m_things.Remove(uid);
  }
  // Takes all things out, off the map too, and ends their views.
  void CleanUp() {
    for (const int64_t uid : m_things.Keys()) Remove(uid);
    m_lastUid = 0;
  }

  // The next free id, counted from 1.
  int64_t GenerateUid() {
    while (m_things.Contains(++m_lastUid)) continue;
    return m_lastUid;
  }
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

  // Makes a teammate, without putting him on the map. When there is a hero of that id already, it gives that one.
  CPlayer* Create(int64_t uid);
  // Makes the hero of the player at this device, without putting him on the map. When there is a hero of that id
  // already, it gives that one.
  CPlayer* CreateMaster(int64_t uid);
  void CleanUp();

  // The hero of the player at this device; nil while there is none.
  CMasterPlayer* GetMaster() const;
  CPlayer* GetLeader() const;  // the first steered hero
  // The hero with that place in the team; nil when there is none.
  CPlayer* GetPlayerByIndex(int32_t index) const;
  bool IsAnyAlive() const;
  // The living hero with the highest taunt ratio in the hero table; nil when all are dead.
  CPlayer* GetMaxTauntPlayer() const;
  // The middle between the living heroes, in 65536ths of a map unit.
  Vector2d GetAllPlayerCenterPos() const;

  // Has the teammates take their places behind a leader who has turned round. They keep them from then on.
  void ChangeFollow();
  // Has all other heroes stop and face as the leader does.
  void StopPlayerAction();
  // Stops or resumes what the teammates decide by themselves.
  void PausePlayerAi(bool isPause);

  // A place beside the leader, one for even and one for odd numbers. The teammates' own are in
  // `HeroCsvData.FollowPos1`.
  static Engine::Vector3 GetFollowVecBySkinId(int32_t skinId);
  // Always 19. How far behind a teammate may fall is in the hero table.
  static int32_t GetToFollowDisBySkinId(int32_t /*skinId*/) { return 19; }

 private:
  int64_t m_masterId = 0;
};

class MonsterRegistry : public ThingRegistry<CMonster> {
 public:
  using ThingRegistry::ThingRegistry;
  static constexpr int64_t kNoSelection = -1;

  // Makes a monster of that row of the monster table, without putting it on the map. CMap.CreateMonster does both.
  CMonster* Create(int32_t typeId) { return Create(typeId, GenerateUid()); }
  CMonster* Create(int32_t typeId, int64_t uid);

  // The first boss with a row in the boss table, also a dead one until it leaves the map; nil when there is none.
  CMonster* GetBoss() const;
  // The first monster of that row of the monster table, also a dead one until it leaves the map; nil when there is
  // none.
  CMonster* GetMonster(int32_t monsterId) const;
  // All monsters of that row of the monster table, also dead ones until they leave the map.
  std::vector<CMonster*> GetMonsters(int32_t monsterId) const;

  // Whether an oil drum still stands.
  bool IsExistOilDrun() const;
  // Whether a treasure chest still stands.
  bool IsExistTreasureChest() const;
  // Whether a monster is alive that has to be killed.
  bool IsExistMonster() const;
  // Whether the monster of that id is alive and has to be killed.
  bool IsExistMonsterByUId(int64_t uid) const;
  // Whether a monster of that camp is alive and has to be killed.
  bool IsExistMonsterByCamp(int32_t camp) const;
  // Whether a monster of that spawn group is alive and has to be killed.
  bool IsExistMonsterByGroupId(int32_t groupId) const;
  // Whether a monster of that shot is alive and has to be killed. A shot is a part of the stage.
  bool IsExistMonsterByShotId(int32_t shotId) const;
  // Whether a monster of that row of the monster table is alive and has to be killed.
  bool IsExistMonsterByMonsterId(int32_t monsterId) const;

  // Stops or resumes the decisions of all living monsters with that AI.
  void PauseMonsterAiByType(bool isPause, int32_t type);
  // Stops or resumes the decisions of all living monsters of that shot.
  void PauseMonsterAiByShot(bool isPause, int32_t shotId);
  // Switches the animation "born" of all ordinary monsters on or off.
  void SetBorn(bool active);
  // Shows how the doors of that row of the monster table open. What barred the way still does.
  void SetDoorOpen(int32_t typeId);

  // Makes a monster the player's target, in place of the one before.
  void SetSelectMonster(int64_t uid);
  int64_t GetSelectedMonster() const { return curMon_Selected; }

 private:
  int64_t curMon_Selected = kNoSelection;
};

class MapAreaRegistry : public ThingRegistry<CMapAreaObj> {
 public:
  using ThingRegistry::ThingRegistry;

  // Makes an area of the map of that type, without putting it on the map.
  CMapAreaObj* Create(int32_t typeId) { return Create(typeId, GenerateUid()); }
  CMapAreaObj* Create(int32_t typeId, int64_t uid);
  // The first area of that type; nil when there is none.
  CMapAreaObj* GetByDataType(int32_t dataId) const;
  // Whether the map has any area.
  bool IsExistMapAreaObj() const { return !All().IsEmpty(); }
  // Whether any area is shown.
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
