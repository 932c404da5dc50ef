#pragma once

#include "fightgame/sim/creatures/CCreature.h"

namespace MavoGame {

class CAiMonster;
struct MonsterAICSV;
struct MonsterCSV;

// The parameter of the event MiniMapInfo.
struct MiniMapObjectInfo {
  enum EventType : int32_t { kEntered, kLeft, kMoved };

  int64_t uid = 0;
  int32_t ObjectType = 0;  // the monster's type
  int32_t eventType = kEntered;
  Engine::Vector2 curPos;

  static void Describe(Engine::TypeInfo<MiniMapObjectInfo>& type);
};

// The effects that sound a monster's death.
struct CombatSound {
  static constexpr int32_t sCombatNormalMonsterDieSound[] = {340000016, 340000017};
  static constexpr std::pair<int32_t, int32_t> sSpecialMonsterDieSound[] = {  // by monster id
      {140008, 340000018},
      {120001, 340000019},
      {120002, 340000020},
      {120003, 340000020},
      {120004, 340000019}};
};

// Every creature that is no hero: enemies and bosses, but also pillars, barriers, cars, drums and chests. All that it
// is comes from its row of the monster table. It leaves the map the row's DieLeaveTime after its death, and with 0
// never.
class CMonster : public CCreature {
 public:
  static constexpr int32_t ANIMA_RUN = 3, ANIMA_DIE = 18;
  using PatrolEvent = Engine::Callback<void(int32_t patrolId, int32_t index)>;

  CMonster(FightStage& stage, int32_t typeId, int64_t uid);
  ~CMonster() override;

  void SetPublicPropList();  // from the row, scaled by the difficulty on a field stage
  bool CreateRenderInterface() override;
  void EnterScene() override;
  bool EnterFrame(int32_t frameIndex) override;
  void LeaveScene() override;
  void Detach() override;
  bool DoMove(int64_t speed, int32_t skillId, Vector2d dir, bool isBarrier, int32_t from, MoveEnum moveEnum) override;
  void DoStop() override;
  void OnDie(CCreature* killer) override;
  void AddTo(Hash& hash) const override;

  // Without a row in the table these are an empty one's.
  const MonsterCSV& Row() const { return m_monsterCsv; }
  // Its row in the table of AIs; without one an empty row.
  const MonsterAICSV& GetAi() const { return m_MonsterAICSV; }
  eMonsterType GetMonsterType() const override;
  bool IsBoss() const override;
  bool IsRealBoss() const override { return m_isRealBoss; }
  bool IsBarrier() const override;
  int32_t GetModelID() const override;
  // Its row in the monster table.
  int32_t GetMonsterID() const;
  // Its row in the table of AIs; 0 is none.
  int32_t GetAiId() const;
  bool IsCanKill() const;  // whether a wave waits for its death
  CAiMonster* GetAiMonster() const { return m_AiMonster.get(); }

  // Sets CanFocus, and shows the button above its head that makes it the player's target, unless it is that already;
  // both only if its row has CanBeLock.
  void SetCanFocus(bool canFocus);
  // Gives its model the place, direction and size of a barrier, in the scene. No effect until the model has loaded.
  void SetBarrierData(Engine::Vector3 pos, float dir, Engine::Vector3 scale);
  // Whether the player's hero is near enough to interact with it.
  bool CheckNearMaster() const;
  // Plays the last animation of a police car, and does nothing for others. The listeners don't hear of it.
  void OnPatrolEnd(int32_t patrolId, int32_t index);

  // Lets its row's attack bonus come BossFightSec milliseconds after it woke; when they have passed, once more in the
  // next frame.
  void InitCanAddAtkAfterSeconds();
  // Counts the time until AddAtkAfterSeconds.
  void CheckAddAtkAfterSeconds();
  // Raises its attack by the BossFightAtk of its row, per mille, as bosses do when a fight takes long.
  void AddAtkAfterSeconds();

  const int32_t m_MonsterID;  // as it was asked for
  Vector2d m_DefaultPos;      // its home
  // The spawner that made it, or 0; the part of the stage that it came with, or 0; its team, which has the number of
  // its spawner at first.
  int32_t SpawnGroupId = 0, ShotId = 0, TeamId = 0;
  // The creature that its team is angry at; -1 is none.
  int64_t TeamTauntTargetId = -1;
  int32_t LastRandMoveTime = 0;  // a frame
  // The patrol that it is on, and a number for scripts.
  int32_t m_PatrolId = 0, PatrolType = 0;
  // The logic frame in which it appeared.
  int32_t m_CreateObjFrameIndex = 0;
  // It was summoned by another; what SetCanFocus has set, which keeps nobody from choosing it; it enters the map
  // asleep, until somebody wakes it.
  bool IsSummon = false, CanFocus = false, PauseAi = false;
  PatrolEvent PatrolPosEvent, PatrolEndEvent;  // the AI only counts the points: walking is for these listeners
  // Called once, when its model is there.
  Engine::Callback<void(CMonster*)> onViewLoadEvent;

  // For monsters that scripts make interactive.
  float mCheckNearDis = -1;  // within it the local hero can interact; 0 or less is off
  // So many milliseconds until it dies, while mCheckNearDis is above 0; -1 is never.
  int32_t mDelayDieFrameMs = -1;
  // The handle of the effect with which a script shows that it can be used; 0 is none. Its death skill ends the effect.
  int32_t mInteractBuildEffectHid = 0;

  static void Describe(Engine::TypeInfo<CMonster>& type);

 protected:
  void ApplyAttrs(int32_t propType, int32_t newValue, int32_t oldValue) override;
  void OnSkillStarted(int32_t skillId) override;
  void EnterDie() override;

 private:
  bool ScaleByDifficulty();
  MtCreatureInfo ViewInfo() const;
  void OnViewLoaded();
  void TellMiniMap(MiniMapObjectInfo::EventType eventType);
  bool CountDownToLeaving();
  void UseDeathSkill();
  void PlayDeathSound();

  const MonsterCSV& m_monsterCsv;
  const MonsterAICSV& m_MonsterAICSV;
  const bool m_isRealBoss;
  bool m_isDying = false;
  bool _canAddAtkAfterSeconds = false;
  int32_t _addAtkAfterSeconds = 0;
  int32_t m_BeginDieFrameIndex = 0;  // milliseconds until the body leaves
  std::unique_ptr<CAiMonster> m_AiMonster;
};

// Such a monster is scenery for now: scans and aims pass it over.
bool IsPausedMonster(const CCreature& creature);

}  // namespace MavoGame
