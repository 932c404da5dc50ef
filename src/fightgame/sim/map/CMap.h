#pragma once

#include <array>
#include <optional>
#include <span>

#include "base/math/Hash.h"
#include "engine/values/Callback.h"
#include "fightgame/sim/map/Grids.h"
#include "fightgame/sim/map/ZoneGrid.h"
#include "fightgame/sim/stage/StageHost.h"
#include "fightgame/sim/stage/StagePart.h"

namespace MavoGame {

class CImpact;
class CMapAreaObj;
class CPlayer;
class CSkillObjectBase;

// Where a monster comes from. All zero: not from a spawner.
struct SpawnMonsterInfo {
  bool operator==(const SpawnMonsterInfo&) const = default;

  int32_t SpawnId = 0, StageId = 0, ShotId = 0;
  bool IsSummon = false, CanFocus = false, PauseAi = false;

  static void Describe(Engine::TypeInfo<SpawnMonsterInfo>& type);
};

// The world of a stage. It holds the live objects by class, steps them once in each logic frame and then the shots and
// spawners, answers where one can walk, and ends the stage.
//
// An object that enters is found and scanned at once, but joins its class list, and is first stepped, when the next
// step of the map begins.
class CMap : public StagePart {
 public:
  using Objects = Engine::Dictionary<int64_t, std::shared_ptr<CObject>>;
  static constexpr int32_t kNoScene = INT32_MIN;
  static constexpr float kWorldScale = 0.5f;  // scene units in a map unit
  static constexpr float kFlightHeight = 1;   // of projectiles, in the scene

  using StagePart::StagePart;

  // The stage calls these, in this order.
  void Init(int32_t mapId, int32_t difficulty);
  std::optional<SceneRequest> CreateScene();  // nothing, and an error line, without a scene row
  void MapLoaded(std::span<const uint8_t> staticData, std::span<const uint8_t> heightData);
  void InitCombat();
  void EnterFrame(int32_t frameIndex);
  void Destroy();

  // The row of the map table that the fight was started with.
  int32_t GetSceneId() const { return m_sceneId; }
  // On this map no hit takes a steered hero below 5 % of his HP.
  bool IsMasterLockHP() const { return _isMasterLockHP; }
  // In automatic play on this map it is the scripts that have the hero shoot, also while he walks: see
  // BattleControlModule::UpdateMasterBattleHandler.
  bool IsMasterCanMoveShoot() const { return _isMasterCanMoveShoot; }
  static Engine::Vector3 ToWorldPos(Vector2d pos) { return pos.ToVector3(0) * kWorldScale; }

  // Puts a thing on the map. False for one without a row in its table, and for one of another stage.
  bool Enter(CObject& obj);
  // Takes a thing off the map. False for nil and for a thing of another stage.
  bool Leave(CObject* obj);
  const Objects& GetObjList(int32_t objType) const;
  // The camp of the player's hero; -1 until control begins.
  int32_t GetMasterCombatCamp() const { return m_masterCombatCamp; }

  // `dir` is in degrees; len and width are the half sizes of its barrier. A monster without a row does not enter.
  CMonster* CreateMonster(int32_t monsterId, Vector2d pos, int32_t dir, int32_t bornAnimId = 0,
                          Engine::Callback<void(CMonster*)> onViewLoad = {}, float len = 0, float width = 0,
                          const SpawnMonsterInfo& info = {});
  // On a random free point within `depth`; null when none is found.
  CMonster* CreateAreaMonster(int32_t monsterId, Vector2d pos, int32_t dir, int32_t depth,
                              const SpawnMonsterInfo& info);
  // Makes an area of that type and puts it on the map.
  CMapAreaObj* CreateCMapAreaObj(int32_t typeId);

  // Makes the thing an obstacle, with the corners that CalcBarrier has computed, or none any more.
  void SetPropBarrier(CObject& obj, bool state);
  // Whether a creature can stand at the position.
  bool IsCanGo(Vector2d pos) const;
  // Whether a step may be taken. `outDir` gets the direction in which to slide along a barrier, or zero.
  bool IsCanGo(Vector2d dir, Vector2d curPos, Vector2d nextPos, Vector2d& outDir, int64_t moveDistance) const;
  // Whether a thrown creature may take the step. `outDir` gets the direction in which it bounces off a barrier.
  bool IsCanGoBack(Vector2d dir, Vector2d curPos, Vector2d nextPos, Vector2d& outDir, int64_t moveDistance) const;
  // Moves `pos` to a random free point at most `depth` map units away in x and in y. False, with `pos` as it was, when
  // ten tries find none. Without `fspRandom` each peer gets another point.
  bool findRandomPos(Vector2d& pos, int32_t depth, bool fspRandom);
  // Moves `pos` to the nearest free point that is less than `depth` map units away in x and in y, and at most 64.
  // False, with `pos` as it was, when there is none.
  bool FindEmptyPos(Vector2d& pos, int32_t depth) const;
  // The nearest free place that somebody at `from` may be put to.
  bool FindEmptyPosFor(Vector2d from, Vector2d& pos, int32_t depth) const;
  // Whether the way leads through a closed outer wall, from where nobody comes back.
  bool LeavesArena(Vector2d from, Vector2d to) const;
  // The height of the ground there. Here x and y are whole map units.
  float GetBlockHeight(int32_t x, int32_t y) const { return m_heightBlock.GetHeight(x, y); }

  bool IsBeyond(Vector2d pos) const;  // outside a map that has an edge

  ZoneGrid& Zones() { return m_zones; }
  CZone* GetZone(int32_t zoneId);  // null, and a log line, outside the grid
  // The nearest enemy within the radius, in 65536ths of a map unit; nil when there is none. Hidden and invulnerable
  // ones don't count, and paused ones only on the maps up to 3.
  CCreature* ScanEnemy(CCreature& me, int64_t radius);

  // Shows that a skill's object hits the creature, and interrupts most monsters for a moment. It does no damage.
  void RegisterBeSkillEvent(CSkillObjectBase* skillObject, CCreature& receiver);
  // Shows that a skill's object hits the creature, and interrupts most monsters for a moment. It does no damage.
  void OnBeSkillEvent(CSkillObjectBase* skillObject, CCreature& receiver);
  // Gives the creature an impact. False for one without a logic; true also when the creature cannot have it.
  bool RegisterImpactEvent(CCreature& receiver, CCreature* sender, CImpact& impact);

  // A hero has died. When he was the last one, the fight ends and is lost.
  void OnPlayerDead();
  // A boss has died: the other monsters go too, and the fight ends.
  void OnBossDead();
  // The last part of the stage is over: ends the fight, and a little later tells the result.
  void OnAllShotOver();
  void HoldResult(bool isHeld);  // while a dialogue or a guide is open

  // Effects that end with the map at the latest.
  void AddEffectLst(int32_t handle);
  void DestroyEffect(int32_t& handle);  // any effect; the handle becomes 0

  void AddTo(Hash& hash) const;

  int32_t m_NormalId = 1;  // the difficulty
  bool IsWinGame = true;   // until all heroes are dead
  // For scripts: the fight neither sets nor reads it.
  bool IsReplayScene = false;

  static void Describe(Engine::TypeInfo<CMap>& type);

 private:
  enum class Phase { Loading, Fighting, Clearing, Over };

  void InitCampInfo();
  void JoinNewObjects();
  void NameIfBeyondMap(const CMonster& monster) const;
  // The edge of the first barrier that the step runs into.
  std::optional<Vector2d> FindBlockingEdge(Vector2d move, Vector2d curPos, Vector2d nextPos) const;

  int32_t m_sceneId = kNoScene;
  bool _isMasterLockHP = false, _isMasterCanMoveShoot = false;
  Phase m_phase = Phase::Loading;
  CStaticBlock m_StaticBlock;
  CHeightBlock m_heightBlock;
  ZoneGrid m_zones;

  std::array<Objects, THINGCLASS_MAX> m_dicThings;
  std::vector<std::shared_ptr<CObject>> m_addCacheObject, m_listBarrier;
  Engine::Dictionary<int32_t, std::vector<CPlayer*>> m_mapCombatCampPlayerDict;
  int32_t m_masterCombatCamp = -1;
  int32_t m_resultTimer = 0;
  std::vector<int32_t> m_effectEntity;
};

}  // namespace MavoGame
