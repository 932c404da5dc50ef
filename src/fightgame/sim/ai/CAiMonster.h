#pragma once

#include <vector>

#include "fightgame/sim/ai/CAiCreature.h"

namespace MavoGame {

class CMonster;

// A monster's AI. Idle, it wanders near its home and looks for the hero with the highest taunt ratio, wherever that is;
// it approaches at double speed, walks home when it has strayed beyond its leash, and in combat chooses a skill by
// distance. A boss with a rage rule follows its rotation instead, and uses its rage skill once when its HP are low.
class CAiMonster : public CAiCreature {
 public:
  explicit CAiMonster(CMonster& monster);

  // Begins anew, with the monster's rows.
  void Init();
  // Forgets its enemy, and has its patrol begin anew.
  void CleanUp();
  // Takes the living hero with the highest taunt ratio in the hero table as its enemy.
  void InitTarget();
  // Attacks the hero whom InitTarget takes. False when there is none, or when it has looked a moment ago.
  bool ScanEnemy();
  void ToIdle() override;
  void DelEnemy() override;
  // Walks toward its enemy, or attacks when that is near enough. False when it has none, or has to go home.
  bool ToApproachtar();
  // Uses a skill on the target when one is ready, or goes nearer. Always SYSMSG_OK.
  SystemMessageKey ToSkill(const CCreature& target);
  Vector2d GetBestPos(CCreature& target);

  // 0 when it has to wait. It may take the next skill of the rotation, which then moves on.
  int32_t SelectSkill(const CCreature& target);
  // The next skill of the rotation, which then moves on; 0 without one.
  int32_t GetSkillFromFixedSkillSeq();
  // The last skill of its list that reaches and is ready, or else the first; -1 without skills or without a row.
  int32_t ChangeSkillFromDistance(const CCreature& target) const;

  // Begins its patrol, or goes on with it; one that has ended begins anew. This only counts the points: the function of
  // RegisterPatrolPosEvent has to make it walk.
  void StartPatrol();
  // Sets `mContinuePatrol` to false.
  void PausePatrol() { mContinuePatrol = false; }
  // Ends its patrol.
  void PatrolEnd();
  // The index of a point of its patrol, from 1: the one after that which the function of RegisterPatrolPosEvent is told
  // now, or will be told next.
  int32_t GetPatrolMoveTo() const { return mIndexOfMoveTo + 1; }

  void AddTo(Hash& hash) const override;

  bool _triggerRage = false;  // the rage skill has started
  bool mContinuePatrol = false;

  static void Describe(Engine::TypeInfo<CAiMonster>& type);

 private:
  void AiLogicIdle(int32_t frameId) override;
  void AiLogicCombat(int32_t frameId) override;
  void AiLogicApproach(int32_t frameId) override;
  void AiLogicPatrol(int32_t frameId) override;

  bool TargetMostTaunting();
  CCreature* EnemyOrTaunter();
  void Wander(int32_t frameId);
  bool IsBeyondLeash() const;
  void GiveUp();

  CMonster& m_monster;
  std::vector<int32_t> _fixedSkillSeq;
  int32_t _skillSeqIndex = 0;
  int32_t mScanTimer = -1;
  int32_t mRePlanTime = -1;  // a frame
  int32_t mIndexOfMoveTo = 1;
  bool mPatrolEnd = false;
  int64_t mSkillMaxRange = 0;
  Vector2d m_CurApproachPos;  // where the target was when the approach was planned
};

}  // namespace MavoGame
