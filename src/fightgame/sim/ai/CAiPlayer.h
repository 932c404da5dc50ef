#pragma once

#include <vector>

#include "fightgame/sim/ai/CAiCreature.h"

namespace MavoGame {

class CPlayer;

// A teammate's AI. It keeps to a slot beside the leader, attacks the nearest monster within its scan distance with the
// last of its skills that is ready and reaches, and goes back to the leader when it has no target.
class CAiPlayer : public CAiCreature {
 public:
  explicit CAiPlayer(CPlayer& hero);

  // Begins anew.
  void Init();
  // Takes his place behind a leader who has turned round, and keeps it from then on. Only the heroes 1 and 2 of the
  // team have one.
  void ChangeFollowPos();
  Vector2d GetFollowPos() const;  // zero without a living leader
  // Whether the hero has no enemy and has fallen too far behind the leader. False when asked again within 300 ms.
  bool CheckNeedFollow(int32_t frameId);
  // Has the hero go to his place beside the leader.
  void ToFollow();
  // Looks for an enemy within the hero's sight. False when there is none.
  bool ScanEnemy();
  // Walks toward his enemy, or attacks when that is near enough. False when he has none.
  bool ToApproachtar();
  // Uses his energy skill on his enemy: SYSMSG_OK, or what was in the way. While he is busy it gives SYSMSG_OK and does
  // nothing. He never does that by himself.
  SystemMessageKey ToUltimateSkill();

  void AddTo(Hash& hash) const override;

  static void Describe(Engine::TypeInfo<CAiPlayer>& type);

 private:
  struct SkillChoice {
    int32_t skillId;
    bool isPassive;
  };

  void AiLogicIdle(int32_t frameId) override;
  void AiLogicCombat(int32_t frameId) override;
  void AiLogicApproach(int32_t frameId) override;
  void AiLogicFollow(int32_t frameId) override;

  void TakeSlot(Engine::Vector3 followPos, float toFollowDis);
  bool LeavesFight(int32_t frameId);
  bool IsInOpeningWalk() const;
  int64_t FollowSpeed() const;
  std::optional<SkillChoice> ChangeSkillFromDistance(const CCreature& target);

  CPlayer& m_hero;
  const CPlayer* mFollowTarget = nullptr;
  bool mIsFollowMode = false;
  int32_t mLastCheckToFollowFrame = 0, mLastApproachPlanTime = -1;
  Engine::Vector3 mFollowPos;  // x to the leader's right, z ahead
  float mFollowDis = 0, maxScanDis = -1, maxToFollowDis = -1;

  std::vector<int32_t> mSkillIdList;
  int32_t mUltimateSkillId = 0;
  int64_t mSkillMaxRange = 0;  // the distance to the target when a skill was ready last time, else -1
  Vector2d mCurApproachPos;
};

}  // namespace MavoGame
