#pragma once

#include "base/math/Hash.h"
#include "engine/device/Guarded.h"
#include "engine/values/Callback.h"
#include "fightgame/sim/map/CAlgo.h"
#include "fightgame/sim/map/CThing.h"
#include "fightgame/sim/stage/Commands.h"
#include "fightgame/sim/stage/ThingView.h"

namespace MavoGame {

// A thing with a place on the map: position, facing, one move along a direction, a barrier rectangle and a view.
// Lengths are fixed-point map units, speeds map units per second. It does the same with a view and without one.
class CObject : public CThing {
 public:
  using CThing::CThing;

  // The map calls these. An object that has no presentation is not admitted; one whose step answers false leaves.
  virtual bool CreateRenderInterface() { return true; }
  virtual void EnterScene();
  virtual bool EnterFrame(int32_t frameIndex);
  virtual void LeaveScene();
  void Destory() override;  // ends the view
  virtual void Detach();    // drops all that may hold the stage from outside

  virtual CCreature* GetOwner() { return nullptr; }
  virtual bool IsDie() const { return false; }
  virtual void CheckArea() {}
  virtual void DoStop() {}
  virtual bool DoMove(int64_t speed, int32_t skillId, Vector2d dir, bool isBarrier, int32_t from, MoveEnum moveEnum);

  // Before it enters the map.
  void Place(Vector2d pos, Vector2d dir);
  void SetBarrierSize(int64_t len, int64_t width);  // half sizes, across and along the facing

  void SetPos(Vector2d pos);
  // `direct` leaves the direction in which the view moves.
  void SetDir(Vector2d dir, bool isMove = false, bool direct = false, int32_t from = 0, bool directRot = false);
  void SetSpeed(int64_t speed, bool resetAni = false);
  // Starts or continues a move. `isBarrier` marks a slide along a barrier.
  void SetPaths(Vector2d dir, int32_t skillId, int64_t speed, bool isBarrier = false, int32_t from = 0,
                MoveEnum moveEnum = MoveEnum::eFront);
  void SetTargetPos(Vector2d pos) { m_moveTarget = pos; }  // where the move ends; zero for nowhere
  void SetMoveCallBack(Engine::Callback<void()> onArrival) { m_moveCallBack = std::move(onArrival); }
  void StopMove();

  Vector2d GetPos() const { return m_curPos; }
  Vector2d GetDir() const { return m_dirPos; }
  Engine::Vector3 GetWorldPos() const;
  int64_t DistanceTo(const CObject& other) const { return m_curPos.Distance(other.m_curPos); }
  Vector2d DirTo(const CObject& other) const { return CAlgo::CalcDir(other.m_curPos, m_curPos); }
  int64_t GetMoveSpeed() const { return m_moveSpeed; }
  bool IsMoving() const { return m_beginMove; }
  bool IsOnMap() const { return m_isOnMap; }
  int32_t GetZoneId() const { return m_zoneId; }
  int32_t GetAreaId() const { return m_AreaId; }
  int32_t GetCurFrameIndex() const { return m_curFrameIndex; }
  Vector2d GetReachPos() const { return m_reachPos; }
  void SetReachPos(Vector2d pos) { m_reachPos = pos; }

  void CalcBarrier();
  bool IsContain(Vector2d pos) const { return m_corners.Contains(pos); }
  bool IsCollision(Vector2d pos, Vector2d dir, Vector2d& outPos) const;

  const std::shared_ptr<ThingView>& GetMtBase() const { return m_mtBase; }
  int32_t GetHId() const;
  // Nothing without a view; an error behind it is logged.
  template <class... Parameters, class... Arguments>
  void TellView(void (ThingView::*method)(Parameters...), const Arguments&... arguments) const {
    if (const std::shared_ptr<ThingView> view = m_mtBase) Engine::Guarded([&] { (*view.*method)(arguments...); });
  }
  void SendToView(const IFspCmdType& command) const { TellView(&ThingView::DoCmd, command); }

  virtual void AddTo(Hash& hash) const;

  Vector2d m_dirBarrierPos;  // when not zero, the rectangle is turned this way and not by the facing

  static void Describe(Engine::TypeInfo<CObject>& type);

 protected:
  virtual bool IsPlayerDriven() const { return false; }  // a hero that is no robot

  std::shared_ptr<ThingView> m_mtBase;
  int32_t m_index = 0;  // its part of the view
  int32_t m_AreaId = 0;
  Quad m_corners;

  Vector2d m_curPos, m_dirPos;
  Vector2d m_movedirPos, m_moveTarget;
  Vector2d m_lastDirPos;  // the direction before the last slide
  int64_t m_moveSpeed = 0;
  int32_t m_moveSkillId = 0;
  int32_t m_from = 0;  // a MoveSource
  bool m_beginMove = false, m_isBarrier = false;

 private:
  void EnterFrameMove();
  void ShowMove(Vector2d dir, MoveEnum moveEnum);
  void UpdateZone();

  MoveEnum m_moveEnum = MoveEnum::eFront;
  Engine::Callback<void()> m_moveCallBack;
  Vector2d m_reachPos;
  int64_t m_len = 0, m_width = 0;
  int32_t m_curFrameIndex = 0;
  int32_t m_zoneId = 0;
  bool m_isOnMap = false;  // and so listed in that zone
};

}  // namespace MavoGame
