/*
 * Moves a thing over the map and keeps its zone and its view in step with its place. SetPaths
 * starts a move, EnterFrame advances it by one step, and StopMove ends it, on arrival for
 * instance. Steps go through SetPos, which also carries the thing from zone to zone while it is on
 * the map. The state changes in the same way with or without a view.
 */
#include "fightgame/sim/map/CObject.h"

#include "engine/values/Format.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

void CObject::EnterScene() {
  m_stage.AddThing(*this);
  m_isOnMap = true;
  // The zone is stored because LeaveScene and UpdateZone must take the thing out of the same zone
  // that it was entered in.
  m_zoneId = ZoneGrid::CalcZoneId(m_curPos);
  m_stage.Map().Zones()[m_zoneId].OnObjectEnter(*this);
  CheckArea();
}

void CObject::LeaveScene() {
  m_isOnMap = false;
  m_stage.Map().Zones()[m_zoneId].OnObjectLeave(*this);
  m_stage.Map().SetPropBarrier(*this, false);
  m_stage.RemoveThing(GetClassId(), GetUid());
}

void CObject::Destory() {
  SendToView(CmdFspMtBaseDestory());
  m_mtBase = nullptr;
}

void CObject::Detach() {
  m_mtBase = nullptr;
  m_moveCallBack = nullptr;
}

bool CObject::EnterFrame(int32_t frameIndex) {
  m_curFrameIndex = frameIndex;
  if (m_beginMove) EnterFrameMove();
  return true;
}

void CObject::EnterFrameMove() {
  const int64_t step = FixedMath::Mul(m_moveSpeed, EGameFSP::clientFrameScLongTime);
  if (step <= 0 && m_from != kMoveWithoutAnimation) return StopMove();

  Vector2d next = m_curPos + m_movedirPos * step;
  bool arrives = false;
  if (!m_moveTarget.EqualsZero()) {
    const int64_t rest = m_curPos.Distance(m_moveTarget);
    // A step that lands more than a unit beyond the target would never come near it again.
    const bool overshoots = rest <= step && m_from != kMoveAlongBarrier && next.Distance(m_moveTarget) > FixedMath::One;
    if (overshoots) next = m_moveTarget;
    // The distance is taken before the step. With a step of 5 units and 4.5 to go, the thing lands
    // 0.5 beyond and has not arrived; in the next frame another step would land 4.5 beyond, so it
    // is put on the target and arrives.
    arrives = overshoots || rest <= FixedMath::One;
  }

  Vector2d slide;
  const CMap& map = m_stage.Map();
  // A fast step would jump a wall that is thinner.
  const bool isStopped =
      !map.IsCanGo(m_movedirPos, m_curPos, next, slide, step) || (IsCreature() && map.LeavesArena(m_curPos, next));
  if (!IsFlySkill() && !IsHookSkill() && isStopped) {
    m_lastDirPos = m_movedirPos;
    // The blocked step is not taken; DoMove is asked for a move along the barrier instead. Such a
    // slide is not snapped to the target above, which could lie behind the barrier.
    DoMove(m_moveSpeed, m_moveSkillId, CAlgo::CalcDir(slide), true, kMoveAlongBarrier, MoveEnum::eFront);
    return;
  }
  SetPos(next);
  if (!arrives) return;
  // Comes before StopMove, which drops the callback and also ends a move that the callback has
  // begun.
  Engine::Guarded([this] { m_moveCallBack(); });
  StopMove();
}

bool CObject::DoMove(int64_t, int32_t, Vector2d, bool, int32_t, MoveEnum) {
  return true;
}

void CObject::SetPaths(Vector2d dir, int32_t skillId, int64_t speed, bool isBarrier, int32_t from, MoveEnum moveEnum) {
  m_from = from;
  m_reachPos = {};
  m_moveSkillId = skillId;
  m_isBarrier = isBarrier;
  SetSpeed(speed);
  m_movedirPos = dir;
  SetDir(dir, true, false, from);
  if (IsPlayer()) TellView(&ThingView::SetBarrier, isBarrier, m_index);
  // Must come before m_beginMove is set, by which ShowMove tells a new move from a changed one.
  if (IsCreature() && (!m_beginMove || moveEnum != m_moveEnum)) ShowMove(dir, moveEnum);
  m_beginMove = true;
}

void CObject::ShowMove(Vector2d dir, MoveEnum moveEnum) {
  m_moveEnum = moveEnum;
  if (!m_mtBase) return;
  CmdFspMove move(dir.ToVector3(0));
  move.m_moveEnum = moveEnum;
  move.m_isInCombat = m_stage.Tell(&StageView::IsInCombat);
  if (!m_beginMove) {
    move.m_moveAni = m_from != kMoveWithoutAnimation;
    move.m_isSprint = m_from == kMoveSprinting;
  }
  SendToView(move);
}

void CObject::StopMove() {
  // Runs while the fields below still describe the move. The speed is not reset.
  DoStop();
  m_moveCallBack = nullptr;
  m_from = m_moveSkillId = 0;
  m_isBarrier = m_beginMove = false;
  m_moveTarget = {};
  if (IsCreature()) SendToView(CmdFspStopMove());
}

void CObject::SetSpeed(int64_t speed, bool resetAni) {
  m_moveSpeed = speed;
  TellView(&ThingView::SetSpeed, FixedMath::ToFloat(speed) * CMap::kWorldScale, m_index, resetAni);
}

void CObject::SetDir(Vector2d dir, bool isMove, bool direct, int32_t from, bool directRot) {
  // A player aims apart from where he walks.
  const bool isWalk = isMove && from != kMoveSprinting;
  const bool turns = CAlgo::IsFacing(dir) && from != kMoveBySkill && !(isWalk && IsSteered());
  if (turns) m_dirPos = dir;
  if (!m_mtBase) return;
  if (turns && !(isWalk && IsPlayerDriven())) {
    CmdFspRotation rotation;
    rotation.m_ratation = dir.ToVector3(0);
    rotation.m_directRat = directRot && !IsPlayer();
    SendToView(rotation);
  }
  // Sent even when the facing stays, as for a steered hero who walks one way and aims another.
  if (!direct) TellView(&ThingView::SetDir, dir.ToVector3(0), m_index);
}

void CObject::Place(Vector2d pos, Vector2d dir) {
  m_curPos = pos;
  m_dirPos = dir;
}

void CObject::SetPos(Vector2d pos) {
  m_curPos = pos;
  if (m_mtBase) TellView(&ThingView::SetPos, GetWorldPos(), m_index);
  if (!m_isOnMap) return;
  UpdateZone();
  CheckArea();
}

Engine::Vector3 CObject::GetWorldPos() const {
  Engine::Vector3 pos = CMap::ToWorldPos(m_curPos);
  if (IsFlySkill() || IsFlyReach() || IsHookSkill()) pos.y = CMap::kFlightHeight;
  return pos;
}

void CObject::UpdateZone() {
  const int32_t zoneId = ZoneGrid::CalcZoneId(m_curPos);
  if (zoneId == m_zoneId) return;
  ZoneGrid& zones = m_stage.Map().Zones();
  // Indexes the old zone, though m_zoneId already holds the new one when the thing is taken out.
  zones[std::exchange(m_zoneId, zoneId)].OnObjectLeave(*this);
  zones[zoneId].OnObjectEnter(*this);
}

void CObject::SetBarrierSize(int64_t len, int64_t width) {
  m_len = len;
  m_width = width;
}

void CObject::CalcBarrier() {
  const Vector2d facing = m_dirBarrierPos.EqualsZero() ? m_dirPos : m_dirBarrierPos;
  // The width lies along the facing, the length across it. At (10, 10), facing (0, 1), with length
  // 3 and width 1, the corners have x 7 or 13 and y 9 or 11. They stay there when the thing moves,
  // until the next call.
  const Vector2d ahead = facing * m_width, right = facing.rotatedRight() * m_len;
  m_corners = {m_curPos + ahead - right, m_curPos - ahead - right, m_curPos + ahead + right, m_curPos - ahead + right};
}

bool CObject::IsCollision(Vector2d pos, Vector2d dir, Vector2d& outPos) const {
  // The last two corners are swapped so that the four run round the rectangle.
  return CAlgo::isCollision(m_corners.pos1, m_corners.pos2, m_corners.pos4, m_corners.pos3, pos, dir, outPos);
}

int32_t CObject::GetHId() const {
  const int32_t handle = m_mtBase ? Engine::Guarded(0, [this] { return m_mtBase->GetHId(m_index); }) : 0;
  if (handle == 0) Engine::Log::Info(Engine::Format("找不到受击enity索引：{0}", m_index));
  return handle;
}

void CObject::AddTo(Hash& hash) const {
  hash.Add(GetUid(), m_curPos, m_dirPos, m_moveSpeed);
  // StopMove leaves m_movedirPos as it was, so the direction counts only during a move.
  if (m_beginMove) hash.Add(m_movedirPos, m_moveSkillId, m_from);
  if (!m_moveTarget.EqualsZero()) hash.Add(m_moveTarget);
  if (m_isBarrier) hash.Add(m_lastDirPos);
}

}  // namespace MavoGame
