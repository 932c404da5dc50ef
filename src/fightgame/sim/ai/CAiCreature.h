#pragma once

#include <optional>

#include "base/math/Hash.h"
#include "fightgame/sim/stage/Enumerations.h"
#include "fightgame/sim/stage/StagePart.h"

namespace MavoGame {

class CCreature;

// What an AI has its creature do.
enum class EAiState { AiState_Invalid, AiState_Idle, AiState_Combat, AiState_Approach, AiState_Patrol, AiState_Follow };

// What the three AIs share: the state, the target and the way to it.
//
// Its creature steps it once in each logic frame, which runs the handler of the state; after a change of state the new
// handler runs in the next frame. Every peer runs the same AIs, so they move their creatures directly, and their skills
// start in the next frame without a message.
class CAiCreature : public StagePart {
 public:
  explicit CAiCreature(CCreature& creature);
  virtual ~CAiCreature() = default;

  // Its step in a logic frame. The creature calls it.
  void AiLogic(int32_t frameId);
  bool ChangeState(EAiState state);  // false when it is in that state
  // What it has its creature do.
  EAiState GetAiState() const { return mState; }
  // The creature that it decides for.
  CCreature* GetCreature() const { return &mCreature; }

  // Has the creature look for enemies. It doesn't end its move.
  virtual void ToIdle();
  // Has the creature fight its enemy.
  void ToAttack() { ChangeState(EAiState::AiState_Combat); }
  // Has no effect while the creature cannot use a skill. Always SYSMSG_OK.
  SystemMessageKey ObjUseSkill(int32_t skillId, const CCreature* target, Vector2d targetPos, Vector2d targetDir);
  // Ends the creature's walk or its skill, as CCreature.DoIdle does.
  SystemMessageKey Stop();

  CCreature* GetCurEnemy() const;  // dead or alive; null when its own creature is dead
  // Whether it has a living enemy.
  bool HasEnemy() const { return LivingEnemy(); }
  void SetCurEnemy(const CCreature* enemy);  // ignores null and the dead
  // Forgets its enemy.
  virtual void DelEnemy();
  virtual void ForceChangeEnemy(int64_t monsterUid);  // the player has chosen this one

  virtual void AddTo(Hash& hash) const;

  // The creature does not step it. CAiMasterPlayer has IsAiMode instead.
  bool IsPause = false;

  static void Describe(Engine::TypeInfo<CAiCreature>& type);

 protected:
  static constexpr int64_t kNoEnemy = -1;
  static constexpr int32_t s_RePlanInterval = 1000;

  virtual void AiLogicIdle(int32_t /*frameId*/) {}
  virtual void AiLogicCombat(int32_t /*frameId*/) {}
  virtual void AiLogicApproach(int32_t /*frameId*/) {}
  virtual void AiLogicPatrol(int32_t /*frameId*/) {}
  virtual void AiLogicFollow(int32_t /*frameId*/) {}

  static bool IsPlanOld(int32_t planFrame, int32_t frameId) {
    return (frameId - planFrame) * kFrameMs > s_RePlanInterval;
  }
  // The plan is old, and the target is no longer where it was then.
  static bool MustPlanAgain(int32_t planFrame, int32_t frameId, Vector2d plannedFor, const CCreature& target);

  CCreature* LivingEnemy() const;
  void TakeEnemy(const CCreature& enemy);
  std::optional<int64_t> RangeOf(int32_t skillId) const;  // nothing for a skill without a row
  SystemMessageKey UseSkillOn(int32_t skillId, const CCreature& target);

  // The two approach points: four fifths of the range towards the target, and a free place around a hero.
  Vector2d PointTowards(const CCreature& target, int64_t range) const;
  Vector2d PlaceAround(CCreature& hero, float distance);

  CCreature& mCreature;
  EThingType mCurEnemyType = THINGCLASS_NONE;
  int64_t mCurEnemyId = kNoEnemy;

 private:
  EAiState mState = EAiState::AiState_Idle;
};

}  // namespace MavoGame
