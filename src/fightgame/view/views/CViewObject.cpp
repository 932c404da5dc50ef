/*
 * Keeps the move data that the logic reports and turns it into positions on screen. The setters
 * write to one entry of m_listMoveInfo, and the two _UpdateMove overloads read it later: one
 * interpolates between reported positions, the other predicts onwards from where the entity
 * stands. Both end in Place, which moves the entity and returns where it is.
 */
#include "fightgame/view/views/CViewObject.h"

#include <string>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/values/Error.h"
#include "fightgame/client/entry/Client.h"
#include "framework/runtime/bridge/FGLua.h"

namespace MavoGame {

void CViewObject::AddMoveInfo(std::shared_ptr<MtBaseMoveInfo> info) {
  if (!IsDestroyed()) m_listMoveInfo.push_back(std::move(info));
}

std::shared_ptr<MtBaseMoveInfo> CViewObject::GetMoveInfo(int32_t index) const {
  return FindMove(index) ? m_listMoveInfo[index] : nullptr;
}

void CViewObject::SetPos(Engine::Vector3 pos, int32_t index) {
  MtBaseMoveInfo* move = MoveToChange(index);
  if (!move || !IsFinite(pos)) return;
  // Of several reports in one logic frame, only the first moves the start of the interpolation.
  if (FGLua::CurrentFrameIndex != move->m_LastFrame + 1) {
    // In frame 50 the first report stores 49 and saves the old position. A second one in that
    // frame finds 50 equal to 49 + 1 and replaces only the target.
    move->m_LastFrame = FGLua::CurrentFrameIndex - 1;
    move->m_posLastFrame = move->m_pos;
  }
  move->m_pos = pos;
}

void CViewObject::SetDir(Engine::Vector3 dir, int32_t index) {
  if (MtBaseMoveInfo* move = MoveToChange(index); move && IsFinite(dir)) move->m_dir = dir;
}

void CViewObject::SetSpeed(float speed, int32_t index, bool /*resetAni*/) {
  // A view that has been told to end keeps its last speed.
  if (MtBaseMoveInfo* move = MoveToChange(index); move && !m_Destory) move->m_speed = speed;
}

void CViewObject::SetTeleport(bool isTeleport, int32_t index) {
  if (MtBaseMoveInfo* move = MoveToChange(index)) move->m_teleport = isTeleport;
}

void CViewObject::SetBarrier(bool isBarrier, int32_t index) {
  if (MtBaseMoveInfo* move = MoveToChange(index)) move->m_isBarrier = isBarrier;
}

Engine::Vector3 CViewObject::GetPos(int32_t index) const {
  if (const MtBaseMoveInfo* move = FindMove(index)) return move->m_pos;
  // Unlike GetDir and GetSpeed, this has no fallback value, so callers must be sure that the entry
  // exists.
  throw Engine::RangeError("the view has no move data with the index " + std::to_string(index));
}

Engine::Vector3 CViewObject::GetDir(int32_t index) const {
  const MtBaseMoveInfo* move = FindMove(index);
  return move ? move->m_dir : Engine::Vector3();
}

float CViewObject::GetSpeed(int32_t index) const {
  const MtBaseMoveInfo* move = FindMove(index);
  return move ? move->m_speed : 0;
}

Engine::Vector3 CViewObject::_UpdateMove(NewEntity& entity, const MtBaseMoveInfo& info) const {
  const double stepTime = Client::m_client ? Client::m_client->FrameTime() : 0;
  // Subtracted as doubles and narrowed afterwards, so the small difference stays exact enough when
  // the clock has run for long.
  const auto sinceStep = static_cast<float>(Engine::Clock::AwakeTime() - stepTime);
  return Place(entity, InterpolatedPosition(info, FGLua::CurrentFrameIndex, sinceStep));
}

Engine::Vector3 CViewObject::_UpdateMove(float /*fTime*/, float fDTime, NewEntity& entity, MtBaseMoveInfo& info) const {
  return Place(entity, PredictedPosition(info, FGLua::CurrentFrameIndex, entity.GetPos(), fDTime));
}

// Scripts can write anything into the move data.
Engine::Vector3 CViewObject::Place(NewEntity& entity, Engine::Vector3 position) const {
  if (IsDestroyed() || !IsFinite(position)) return entity.GetPos();
  entity.SetPos(position);
  return position;
}

}  // namespace MavoGame
