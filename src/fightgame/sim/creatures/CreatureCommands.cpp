// CCreature: the commands, the step, movement and shoot combat.

#include "engine/values/Format.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/frames/Messages.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// A command held in m_nextSkillCmd is dropped once this many milliseconds have been counted down
// in steps of kFrameMs.
constexpr int32_t kPendingWindowMs = 200;
// Divides GetSpeed() while a steered creature is in shoot combat, so a speed of 600 becomes 200.
constexpr int64_t kShootingSlowdown = 3;

}  // namespace

// The running logic goes first, then the held command, then the impacts, and last the combat
// timer, so a command retried here already sees what this frame's step has ended.
bool CCreature::EnterFrame(int32_t frameIndex) {
  CObject::EnterFrame(frameIndex);
  if (!m_creatueLogicStopped && m_creatueLogic != CmdFspEnum::eFspIdle) {
    // While a skill runs, only its action is driven; the walk is not checked by TickMove in that
    // time.
    if (m_creatueLogic == CmdFspEnum::eFspSendSkill) {
      m_action.OnHeartBeat();
    } else if (!TickMove()) {
      DoStop();
    }
  }
  if (m_beginMove) StopWalkIfHeld();
  if (m_nextSkillCmd.index() != 0) RetryPendingCommand();
  if (!m_impacts.empty()) ImpactEnterFrame(frameIndex);
  if (CheckState(State_InCombat)) {
    m_enterCombatTime -= kFrameMs;
    // The test is below 0, so a timer that lands exactly on 0 keeps the combat state for one more
    // frame.
    if (m_enterCombatTime < 0) LeaveShootCombat(true);
  }
  return true;
}

// The window is not renewed by a command that is carried out: the next one gets what is left of it.
void CCreature::RetryPendingCommand() {
  // Zero means that no countdown is running. The first frame only starts it at 200, and later
  // frames subtract.
  if (m_nextActionTime == 0) {
    m_nextActionTime = kPendingWindowMs;
  } else if (m_nextActionTime -= kFrameMs; m_nextActionTime <= 0) {
    m_nextActionTime = 0;
    m_nextSkillCmd = {};
  }
  if (!IsCanDoAction()) return;
  // StartUseSkill and StartMove take the command by value, so they may write to m_nextSkillCmd
  // while its content is being used. The slot is emptied afterwards in either case.
  if (const auto* skill = std::get_if<CmdFspLogicSendSkill>(&m_nextSkillCmd)) {
    StartUseSkill(*skill);
  } else if (const auto* move = std::get_if<CmdFspLogicMove>(&m_nextSkillCmd)) {
    StartMove(*move);
  }
  m_nextSkillCmd = {};
}

// The result says whether the command was accepted, not whether it changed anything: a turn
// without a valid facing and a charge of an unknown skill also return true.
bool CCreature::PushCommand(const IFspCmdType& cmd) {
  switch (cmd.GetCmdType()) {
    case CmdFspEnum::eFspMove: {
      // The cast gives null when the type tag and the class disagree, and the command is then
      // refused.
      const auto* move = dynamic_cast<const CmdFspLogicMove*>(&cmd);
      return move && StartMove(*move);
    }
    case CmdFspEnum::eFspStopMove:
      StopByCommand();
      return true;
    case CmdFspEnum::eFspRotation:
      if (const auto* turn = dynamic_cast<const CmdFspLogicRotation*>(&cmd); turn && CAlgo::IsFacing(turn->m_dir))
        SetDir(turn->m_dir, turn->m_isMove, turn->m_direct);
      return true;
    case CmdFspEnum::eFspSendSkill: {
      const auto* skill = dynamic_cast<const CmdFspLogicSendSkill*>(&cmd);
      return skill && StartUseSkill(*skill);
    }
    case CmdFspEnum::FspSendChargeSkill:
      if (const auto* charge = dynamic_cast<const CmdFspSendChargeSkill*>(&cmd)) StartSendChargeSkill(*charge);
      return true;
    default:
      // Cancelling is accepted without any action here; other types that have no case are refused.
      return cmd.GetCmdType() == CmdFspEnum::eFspCancelSkill;
  }
}

bool CCreature::StartMove(CmdFspLogicMove cmd) {
  if (!m_enableMoveLogic) return false;
  // Both coordinates must be above 0 to count as a destination. With (0, 500) the direction in the
  // command is used instead.
  const bool hasDestination = cmd.m_pos.x > 0 && cmd.m_pos.y > 0;
  if (hasDestination) cmd.m_dir = CAlgo::CalcDir(cmd.m_pos, m_curPos);
  if (IsLimitMove()) {
    // Only a steered creature that is held up by its action keeps the command for
    // RetryPendingCommand. Otherwise it is dropped, though the result is still true.
    if (IsSteered() && !IsCanDoAction()) m_nextSkillCmd = cmd;
  } else if (cmd.m_dir.EqualsZero()) {
    StopByCommand();
  } else {
    // This must come before the new destination is set, because it may clear the target position.
    RenewStaleSpeed();
    DoMove(m_moveSpeed, 0, cmd.m_dir, false, kMoveByCommand, cmd.m_moveDir);
    if (hasDestination) SetTargetPos(cmd.m_pos);
  }
  return true;
}

void CCreature::StopByCommand() {
  if (!IsLimitMove()) StopMove();
}

void CCreature::StartSendChargeSkill(const CmdFspSendChargeSkill& cmd) {
  const SkillCsvInfo* skill = m_stage.Tables().Skill(cmd.skillId);
  if (!skill) return;
  // DelayTime is in milliseconds and the effect wants seconds: 1500 after acceleration gives 1.5.
  const float seconds = static_cast<float>(GetAcceleratedTime(skill->DelayTime)) * 0.001f;
  const EffectRequest effect{skill->ChargeShowId, cmd.m_startPos * CMap::kWorldScale, cmd.m_dirPos, seconds,
                             skill->Radius};
  m_stage.Map().AddEffectLst(m_stage.Tell(&StageView::CreateEffect, effect));
}

// False means that there is no walk left, and EnterFrame then calls DoStop.
bool CCreature::TickMove() {
  if (!IsWalking()) return false;
  // Fainting does not end a move that belongs to a skill, but death and State_LimitMove end either
  // kind.
  if ((CheckState(State_Faint) && m_moveSkillId == 0) || IsDie() || CheckState(State_LimitMove)) {
    StopMove();
    return false;
  }
  if (!m_isBarrier) return true;

  // It slides along a barrier until its own way is free again.
  const int64_t step = FixedMath::Mul(m_moveSpeed, EGameFSP::clientFrameScLongTime);
  // The direction is worked out anew from the current position, since sliding has led the creature
  // off its line. An x of 0 stands for no target, and the last direction serves then.
  const Vector2d dir = m_moveTarget.x != 0 ? CAlgo::CalcDir(m_moveTarget, m_curPos) : m_lastDirPos;
  if (Vector2d slide; m_stage.Map().IsCanGo(dir, m_curPos, m_curPos + dir * step, slide, step)) {
    DoMove(m_moveSpeed, m_moveSkillId, dir, false, kMoveByCommand, MoveEnum::eFront);
  }
  return true;
}

// A skill that is used on the walk ends the move logic but not the move, so TickMove no longer watches over it.
void CCreature::StopWalkIfHeld() {
  const bool isHeld = CheckState(State_Faint) || CheckState(State_LimitMove);
  // A dash goes on, and so does a walk whose action cannot give way yet; the check comes back in
  // the next frame.
  if (isHeld && m_moveSkillId == 0 && m_action.CanDoNextAction(0)) StopMove();
}

bool CCreature::DoMove(int64_t speed, int32_t skillId, Vector2d dir, bool isBarrier, int32_t from, MoveEnum moveEnum) {
  // A dash that meets a barrier ends there instead of sliding along it.
  if (from == kMoveAlongBarrier && m_from == kMoveBySkill) {
    StopMove();
    return false;
  }
  // Death refuses every move, while IsLimitMove refuses only those without a skill.
  if (IsDie() || (skillId == 0 && IsLimitMove())) return false;
  // A walk that is under way is not stopped but passes into the new one. This has to precede
  // SetPaths, because it may call StopMove.
  if (!m_creatueLogicStopped) StopCreatureLogic(!IsWalking());
  SetPaths(dir, skillId, speed, isBarrier, from, moveEnum);
  // These two kinds leave the current action and the logic as they are; the others interrupt the
  // action and switch to the move logic.
  if (from == kMoveWithoutAnimation || from == kMoveBySkill) return true;
  if (!m_action.CanDoNextAction(0)) m_action.InterruptCurrentAction();
  SetCreatureLogic(CmdFspEnum::eFspMove);
  return true;
}

void CCreature::MoveTo(Vector2d targetPos, int64_t speed, int32_t from) {
  if (IsLimitMove()) return;
  // Clearing the mark keeps the next move command from replacing the speed chosen here.
  m_isSpeedStale = false;
  DoMove(speed < 1 ? GetSpeed() : speed, 0, CAlgo::CalcDir(targetPos, m_curPos), false, from, MoveEnum::eFront);
  SetTargetPos(targetPos);
}

void CCreature::MoveBySkill(int32_t skillId, Vector2d targetPos, int64_t speed) {
  if (!DoMove(speed, skillId, CAlgo::CalcDir(targetPos, m_curPos), false, kMoveBySkill, MoveEnum::eFront)) return;
  SetTargetPos(targetPos);
  // Makes the next move command drop the dash's speed through RenewStaleSpeed.
  m_isSpeedStale = true;
}

// A move command goes on at the object's speed, which must not be that of the last dash or of a slowing that is over.
void CCreature::RenewStaleSpeed() {
  if (!std::exchange(m_isSpeedStale, false)) return;
  SetTargetPos({});
  SetSpeed(IsSteered() && CheckState(State_InCombat) ? GetSpeed() / kShootingSlowdown : GetSpeed());
}

void CCreature::Teleport(Vector2d pos, int32_t from) {
  Engine::Log::Warning(Engine::Format("[{0}]CObjects::Teleport::from:{1}|ObjId:{2}|pos{3}|{4}", m_stage.Frame(), from,
                                      GetUid(), m_curPos.x, m_curPos.y));
  StopMove();
  // The direction needs the old position, so it is taken before SetPos; the log line above also
  // shows the place that is left.
  SetDir(CAlgo::CalcDir(pos, m_curPos));
  SetPos(pos);
  TellView(&ThingView::SetTeleport, true, m_index);
}

bool CCreature::DoIdle() {
  // The action is interrupted first, because StopCreatureLogic returns without effect while an
  // action cannot give way.
  if (!m_action.CanDoNextAction(0)) m_action.InterruptCurrentAction();
  if (!m_creatueLogicStopped) StopCreatureLogic(true);
  m_creatueLogic = CmdFspEnum::eFspIdle;
  m_creatueLogicStopped = true;
  return true;
}

void CCreature::SetCreatureLogic(CmdFspEnum logic) {
  m_creatueLogic = logic;
  m_creatueLogicStopped = false;
}

void CCreature::StopCreatureLogic(bool abortive, bool isBarrier) {
  // As long as the action holds the creature, its logic keeps running and EnterFrame keeps driving
  // it.
  if (!m_action.CanDoNextAction(0)) return;
  m_creatueLogicStopped = true;
  if (abortive && (isBarrier || IsWalking() || m_creatueLogic == CmdFspEnum::eFspSendSkill)) StopMove();
}

void CCreature::EnterShootCombat(int32_t ms) {
  // A new call replaces the remaining time and does not add to it.
  m_enterCombatTime = ms;
  SetState(State_InCombat, true);
  if (IsMaster()) {
    m_stage.Tell(&StageView::SetPressShooting, true);
    m_stage.Tell(&StageView::PlayEnterShoot, false);
  }
  // It divides GetSpeed() and not the current speed, so repeated shots do not slow the creature
  // further: 600 gives 200 each time.
  if (IsSteered() && !IsMovedBySkill()) SetSpeed(GetSpeed() / kShootingSlowdown);
}

void CCreature::LeaveShootCombat(bool resetSpeed) {
  m_enterCombatTime = 0;
  SetState(State_InCombat, false);
  // Timer and state have ended by now in either case; CanExitShoot decides only about the view and
  // the speed.
  if (!CanExitShoot()) return;
  if (IsMaster()) {
    m_stage.Tell(&StageView::SetPressShooting, false);
    m_stage.Tell(&StageView::PlayExitShoot, false);
  }
  if (IsSteered() && resetSpeed && !CheckState(State_Jump) && !IsMovedBySkill()) SetSpeed(GetSpeed());
}

// It only sends the command and moves nothing itself. The message gets the direction but not the
// destination m_pos.
void CCreature::SendMoveMessage(const CmdFspLogicMove& cmd) {
  if (!m_enableMoveLogic) return;
  const auto message = std::make_shared<FspPlayerMove>();
  message->m_thingType = GetClassId();
  message->m_thingId = GetUid();
  message->m_dir = cmd.m_dir;
  message->m_moveEnum = cmd.m_moveDir;
  m_stage.SendMessage(message);
}

void CCreature::SendRotationMessage(const CmdFspLogicRotation& cmd) {
  if (!m_enableMoveLogic) return;
  const auto message = std::make_shared<FspPlayerRotation>();
  message->m_thingType = GetClassId();
  message->m_thingId = GetUid();
  message->m_dir = cmd.m_dir;
  message->m_isDirect = cmd.m_direct;
  message->m_needRota = cmd.m_needRato;
  m_stage.SendMessage(message);
}

// Unlike the move and rotation messages, this one does not depend on m_enableMoveLogic.
void CCreature::SendUseSkillMessage(const CmdFspLogicSendSkill& cmd) {
  const auto message = std::make_shared<FspPlayerSkill>();
  message->m_senderType = GetClassId();
  message->m_senderId = GetUid();
  message->m_skillId = cmd.skillId;
  message->m_targetType = cmd.targetType;
  message->m_targetId = cmd.targetId;
  message->m_targetPos = cmd.m_targetPos;
  message->m_dirPos = cmd.m_dirPos;
  m_stage.SendMessage(message);
}

void CCreature::SendSkill(int32_t skillId, Vector2d pos, Vector2d dir, const CCreature* target) {
  SendUseSkillMessage({skillId, target, pos, dir});
}

}  // namespace MavoGame
