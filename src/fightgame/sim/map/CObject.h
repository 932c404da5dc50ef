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

  // Makes its view. False keeps it off the map.
  virtual bool CreateRenderInterface() { return true; }
  // The map calls it when the object enters.
  virtual void EnterScene();
  // The map calls it in each logic frame. An object that answers false leaves.
  virtual bool EnterFrame(int32_t frameIndex);
  // The map calls it when the object leaves.
  virtual void LeaveScene();
  void Destory() override;  // ends the view
  virtual void Detach();    // drops all that may hold the stage from outside

  // The creature whose skill it is; itself for a creature.
  virtual CCreature* GetOwner() { return nullptr; }
  // Always false but for creatures.
  virtual bool IsDie() const { return false; }
  // Looks which area of the map it stands in.
  virtual void CheckArea() {}
  // For a creature the same as DoIdle; others go on.
  virtual void DoStop() {}
  // Starts a move in a direction at a speed, in 65536ths of a map unit per second. False when it cannot move now.
  virtual bool DoMove(int64_t speed, int32_t skillId, Vector2d dir, bool isBarrier, int32_t from, MoveEnum moveEnum);

  // Before it enters the map.
  void Place(Vector2d pos, Vector2d dir);
  void SetBarrierSize(int64_t len, int64_t width);  // half sizes, across and along the facing

  // Puts it somewhere at once. The model of a creature that stands follows only when it walks; CCreature::Teleport
  // takes it along. Positions are in 65536ths of a map unit.
  void SetPos(Vector2d pos);
  // Turns it. `direct` leaves the direction in which the view moves.
  void SetDir(Vector2d dir, bool isMove = false, bool direct = false, int32_t from = 0, bool directRot = false);
  // In 65536ths of a map unit per second, for the move that is under way too.
  void SetSpeed(int64_t speed, bool resetAni = false);
  // Starts or continues a move in a direction, whatever would keep it from moving. `isBarrier` marks a slide along a
  // barrier.
  void SetPaths(Vector2d dir, int32_t skillId, int64_t speed, bool isBarrier = false, int32_t from = 0,
                MoveEnum moveEnum = MoveEnum::eFront);
  void SetTargetPos(Vector2d pos) { m_moveTarget = pos; }  // where the move ends; zero for nowhere
  void SetMoveCallBack(Engine::Callback<void()> onArrival) { m_moveCallBack = std::move(onArrival); }
  // Ends its move where it is now, and what DoStop ends.
  void StopMove();

  // In 65536ths of a map unit.
  Vector2d GetPos() const { return m_curPos; }
  // Where it faces: a vector of the length 65536.
  Vector2d GetDir() const { return m_dirPos; }
  // Its place in the scene.
  Engine::Vector3 GetWorldPos() const;
  int64_t DistanceTo(const CObject& other) const { return m_curPos.Distance(other.m_curPos); }
  Vector2d DirTo(const CObject& other) const { return CAlgo::CalcDir(other.m_curPos, m_curPos); }
  // In 65536ths of a map unit per second.
  int64_t GetMoveSpeed() const { return m_moveSpeed; }
  bool IsMoving() const { return m_beginMove; }
  bool IsOnMap() const { return m_isOnMap; }
  // The cell of the map's search grid that it stands in.
  int32_t GetZoneId() const { return m_zoneId; }
  // The area of the map that a hero stands in whom a player steers, or -1. Always 0 for all others.
  int32_t GetAreaId() const { return m_AreaId; }
  // The logic frame in which it was last stepped.
  int32_t GetCurFrameIndex() const { return m_curFrameIndex; }
  // What SetReachPos has set since its last move began, or zero.
  Vector2d GetReachPos() const { return m_reachPos; }
  // Keeps a position here until its next move begins; it doesn't go there.
  void SetReachPos(Vector2d pos) { m_reachPos = pos; }

  // Computes its barrier's corners from its place, size and facing.
  void CalcBarrier();
  // Whether the position lies in its barrier.
  bool IsContain(Vector2d pos) const { return m_corners.Contains(pos); }
  // Whether a way from that position runs into its barrier. `outPos` gets the edge that it hits.
  bool IsCollision(Vector2d pos, Vector2d dir, Vector2d& outPos) const;

  // Its view, or nil.
  const std::shared_ptr<ThingView>& GetMtBase() const { return m_mtBase; }
  // The handle of its view's entity; 0 without one.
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

  // Its position and its facing.
  Vector2d m_curPos, m_dirPos;
  Vector2d m_movedirPos, m_moveTarget;
  Vector2d m_lastDirPos;  // the direction before the last slide
  // In 65536ths of a map unit per second.
  int64_t m_moveSpeed = 0;
  int32_t m_moveSkillId = 0;
  int32_t m_from = 0;  // a MoveSource
  // It is moving; and whether that is a slide along a barrier.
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
