#pragma once

#include "fightgame/sim/ai/CAiCreature.h"
#include "fightgame/sim/ai/MasterAIOperation.h"

namespace MavoGame {

class CMasterPlayer;
class CPlayer;

// Automatic play of the local hero, while IsAiMode is on: it walks to the point that the stage's script forces on it,
// uses the skills of `mCurCanUseSkillIdList` on what comes within the range of its first skill, and runs the scripted
// operations that stage events start.
//
// It changes the stage without commands, so it is solo only: in a room it neither steps nor hears events.
class CAiMasterPlayer : public CAiCreature {
 public:
  explicit CAiMasterPlayer(CPlayer& localHero);

  // Begins anew.
  void Init();
  // An event of the stage has happened: starts what the hero does then; see PlayerAIOperationCSV.
  void ListenEvent(int32_t eventId);
  void ForceChangeEnemy(int64_t monsterUid) override;

  // Has the hero walk to a point, or run.
  void SetForceMoveToPos(Vector2d pos, bool sprint);
  bool HasForcedMove() const { return mForceMoveToPos.has_value(); }
  bool IsWalkingToStartPoint() const { return IsAiMode && isFirstIdle && m_hasStartPoint; }  // teammates wait for that
  // Looks for an enemy in reach. False when there is none.
  bool ScanEnemy();
  // Has the hero walk to the forced point.
  void ToApproach(int32_t frameId);
  // Uses a skill of `mCurCanUseSkillIdList` on the enemy when one is ready, unless the hero has to walk to a forced
  // point. Where CMap::IsMasterCanMoveShoot is true it leaves that to the scripts.
  void CheckSendSkill(int32_t frameId);
  void PauseWithFullEnergy();
  CMasterPlayer& Hero() const { return m_hero; }
  MasterAIOperation& Operations() { return mSerialOperation; }

  void AddTo(Hash& hash) const override;

  // Automatic play is on.
  bool IsAiMode = false;
  bool CanExitShoot = true;  // false keeps the camera at the hero's shoulder when he has stopped shooting
  bool isFirstIdle = false;  // no forced move has arrived yet
  // The middle of the area in which the hero walks about.
  Engine::Vector2 mAiPatrolOriginPos;
  std::vector<int32_t> mCurCanUseSkillIdList;  // tried from the last; only the opening map's script fills it

  static void Describe(Engine::TypeInfo<CAiMasterPlayer>& type);

 private:
  void AiLogicIdle(int32_t frameId) override;
  void AiLogicCombat(int32_t frameId) override;
  void AiLogicApproach(int32_t frameId) override;

  void TakeOpeningStep(int32_t eventId);
  void Arrive();
  void FireSkill();

  CMasterPlayer& m_hero;
  std::optional<Vector2d> mForceMoveToPos;
  bool mSprint = false, m_hasStartPoint = false;
  int32_t mLastApproachPlanTime = -1;
  int64_t mSkillRange = 0;
  MasterAIOperation mSerialOperation{*this};
};

}  // namespace MavoGame
