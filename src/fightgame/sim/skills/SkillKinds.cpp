// The game's data logic, which hands out impacts, and its skill logics, which move creatures.

#include <algorithm>

#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/skills/Combat.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// Param 0 to 3 of the skill data are impacts for each target, 4 and 5 for the caster.
class ImpactsOfSkillData : public CSkillDataLogic {
 public:
  int32_t getLogicId() const override { return 0; }

  // The caster is sender and receiver at once, and these impacts are never critical, since no
  // target has been rolled for yet.
  void EffectOnUnitOnceBefore(CCreature& me, int32_t skillId) const override {
    for (int32_t index : {4, 5}) Give(index, me, me, false, skillId);
  }
  void EffectOnUnitOnce(CCreature& me, CCreature& obj, bool criticalFlag, int32_t skillId) const override {
    for (int32_t index : {0, 1, 2, 3}) Give(index, me, obj, criticalFlag, skillId);
  }

 private:
  // Makes a new impact for each receiver, because the damage depends on that receiver's defence
  // and is stored in the impact. It must be worked out before the impact is registered. The result
  // of GetResultImpact is not needed: an impact that deals no damage is registered just the same.
  // A type id of 0 or less is an empty slot.
  static void Give(int32_t paramIndex, CCreature& me, CCreature& receiver, bool isCritical, int32_t skillId) {
    const int32_t typeId = me.GetSkillInfo(skillId).GetDescriptorByIndex(paramIndex);
    const auto impact = typeId > 0 ? CImpactMgr::InitImpactFromData(me.Stage(), typeId, skillId, &me) : nullptr;
    if (!impact) return;
    Combat::GetResultImpact(&me, receiver, *impact, skillId, isCritical);
    RegisterImpactEvent(receiver, me, *impact, isCritical);
  }
};

int64_t LengthParam(const SkillApplication& use, int32_t index) {
  return FixedMath::Create(CSkillLogic::getParamByIndex(use.skill, index));
}

// The facing stands in for an aim without a direction.
Vector2d AimOf(const SkillApplication& use) {
  const Vector2d aim = CAlgo::CalcDir(use.me.GetTarDepParams(use.skill.Id).m_direction);
  return aim.EqualsZero() ? CAlgo::CalcDir(use.me.GetDir()) : aim;
}

// In the time of that parameter, and at least one frame.
void MoveInTime(const SkillApplication& use, CCreature& moved, Vector2d destination, int32_t timeIndex) {
  const int64_t distance = moved.GetPos().Distance(destination);
  // The lower limit also keeps a missing time, which reads as 0, from dividing by zero.
  const int32_t ms = std::max(CSkillLogic::getParamByIndex(use.skill, timeIndex), kFrameMs);
  // The speed is in length per second: 6 units in 300 ms gives 20 units per second.
  if (distance > 0) moved.MoveBySkill(use.skill.Id, destination, distance * 1000 / ms);
}

// Each target gets a speed of its own, so near and far ones are timed to arrive together: in 500
// ms, targets 2 and 5 units away move at 4 and 10 units per second.
void PullTargets(const SkillApplication& use, Vector2d destination) {
  for (CCreature* target : use.targets) MoveInTime(use, *target, destination, 0);
}

// Here the row gives the speed itself, so the time follows from the distance and MoveInTime is not
// used.
void Dash(const SkillApplication& use) {
  use.me.MoveBySkill(use.skill.Id, use.me.GetPos() + AimOf(use) * LengthParam(use, 1), LengthParam(use, 0));
}

// A caster among its own targets has no distance to go and is not moved.
void PullToCaster(const SkillApplication& use) {
  PullTargets(use, use.me.GetPos());
}

// Goes against the aim, not against the facing, unless there is no aim.
void JumpBack(const SkillApplication& use) {
  MoveInTime(use, use.me, use.me.GetPos() - AimOf(use) * LengthParam(use, 0), 1);
}

void KnockAway(const SkillApplication& use) {
  for (CCreature* target : use.targets) {
    if (target == &use.me) continue;
    // A target on the very spot of the caster has no direction away from it, and is pushed along
    // the aim instead.
    const Vector2d away = use.me.DirTo(*target);
    MoveInTime(use, *target, target->GetPos() + (away.EqualsZero() ? AimOf(use) : away) * LengthParam(use, 0), 1);
  }
}

void PullToPosition(const SkillApplication& use) {
  // In this case targetPos holds a direction, which would be a wrong destination, so the position
  // is taken from the recorded aim. A skill with isFlySub keeps its targetPos.
  const bool isDirection = use.skill.ClickType == Select_Dir && !use.skill.isFlySub;
  PullTargets(use, isDirection ? use.me.GetTarDepParams(use.skill.Id).m_targetPosition : use.targetPos);
}

// The distance is a plain number of units here, not the fixed-point value of LengthParam. Without
// a free point the caster stays where it is.
void Blink(const SkillApplication& use) {
  // The search may come back as far as the place where it stands.
  const int32_t distance = CSkillLogic::getParamByIndex(use.skill, 0);
  Vector2d pos = use.me.GetPos() + AimOf(use) * distance;
  if (use.me.Stage().Map().FindEmptyPosFor(use.me.GetPos(), pos, distance + 1)) use.me.Teleport(pos, kMoveBySkill);
}

// Ties a LogicId to a plain function, so a new movement needs one function and one row in kMoves.
// An instant use and the first tick of a channel make the same move.
class MovingSkillLogic : public CSkillLogic {
 public:
  using Move = void (*)(const SkillApplication&);

  MovingSkillLogic(int32_t logicId, Move move) : m_logicId(logicId), m_move(move) {}
  int32_t getLogicId() const override { return m_logicId; }
  void onServerActivateOnce(SkillApplication& application) const override { m_move(application); }
  void onServerActivateEachTick(SkillApplication& application) const override { m_move(application); }

 private:
  int32_t m_logicId;
  Move m_move;
};

}  // namespace

// A parameter that the row lacks reads as 0, which the moves take as no distance or the shortest
// time.
int32_t CSkillLogic::getParamByIndex(const SkillCsvInfo& skill, int32_t index) {
  return index >= 0 && index < 2 && index < std::ssize(skill.Param) ? skill.Param[index] : 0;
}

void CLogicMgr::RegisterSkillLogics() {
  // Shares the id 0 with CSkill000 below, but one is a CSkillDataLogic and the other a
  // CSkillLogic.
  registerLogic(std::make_unique<ImpactsOfSkillData>());
  constexpr std::pair<int32_t, MovingSkillLogic::Move> kMoves[] = {
      {CSkillLogic::CSkill000, [](const SkillApplication&) {}},
      {CSkillLogic::CSkill001, Dash},
      {CSkillLogic::CSkill002, PullToCaster},
      {CSkillLogic::CSkill003, JumpBack},
      {CSkillLogic::CSkill004, KnockAway},
      {CSkillLogic::CSkill005, PullToPosition},
      {CSkillLogic::CSkill006, Blink}};
  for (const auto& [logicId, move] : kMoves) registerLogic(std::make_unique<MovingSkillLogic>(logicId, move));
}

}  // namespace MavoGame
