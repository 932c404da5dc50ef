#pragma once

#include "fightgame/sim/ai/CAiCreature.h"
#include "fightgame/sim/ai/MasterAIOperation.h"

namespace MavoGame {

class CMasterPlayer;
class CPlayer;

// Automatic play of the local hero, while IsAiMode is on: it walks to the point that the stage's script forces on it,
// shoots at what comes within the range of its first skill, and runs the scripted operations that stage events start.
//
// It changes the stage without commands, so it is solo only: in a room it neither steps nor hears events.
class CAiMasterPlayer : public CAiCreature {
 public:
  explicit CAiMasterPlayer(CPlayer& localHero);

  void Init();
  void ListenEvent(int32_t eventId);
  void ForceChangeEnemy(int64_t monsterUid) override;

  void SetForceMoveToPos(Vector2d pos, bool sprint);
  bool HasForcedMove() const { return mForceMoveToPos.has_value(); }
  bool IsWalkingToStartPoint() const { return IsAiMode && isFirstIdle && m_hasStartPoint; }  // teammates wait for that
  bool ScanEnemy();
  void ToApproach(int32_t frameId);
  void CheckSendSkill(int32_t frameId);
  void PauseWithFullEnergy();
  CMasterPlayer& Hero() const { return m_hero; }
  MasterAIOperation& Operations() { return mSerialOperation; }

  void AddTo(Hash& hash) const override;

  bool IsAiMode = false;
  bool CanExitShoot = true;  // false keeps the hero in shoot combat
  bool isFirstIdle = false;  // no forced move has arrived yet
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
