#pragma once

#include <optional>

#include "city/walkers/NpcModels.h"
#include "city/walkers/RoutePoint.h"
#include "engine/motion/Tween.h"
#include "engine/values/Callback.h"

class RTSBattlePath;

namespace City {

// Walks a figure along a route, from point to point with a linear tween. At the end a worker idles and then loafs, a
// townsperson that restarts idles and then asks for a new route, a citizen stays, and any other figure fades out and is
// destroyed. It asks for routes on the plugin "MainCityNpc", whichever manager set it up.
class Walker : public Engine::Component {
 public:
  using ArrivalCallback = Engine::Callback<void(int32_t x, int32_t y)>;  // with the cell

  // The cell on which the figure stands.
  Cell m_current_grid;
  float m_loaf_about_speed = 0.5f;
  float m_idle_time = 1;
  bool m_ignore_diagonal = false;
  bool m_not_loaf = false;
  bool m_keep_idle_state = false;     // it stands, takes no wander route and asks for none
  bool needStop = false;              // it is idle in every frame
  bool needChangeStartPoint = false;  // the last route was so short that the next one should begin elsewhere
  WalkState m_run_end_state = WalkState::Idle;
  std::optional<Engine::Vector3> m_move_end_face_pos;  // for the next arrival alone

  // How far it walks in a second.
  float Speed() const { return m_speed; }
  void SetSpeed(float speed);
  // What it is doing.
  WalkState State() const { return m_state; }
  void SetState(WalkState state);

  // Sends a townsperson along a route. With `restart` it then asks for the next one, after `idleTime` seconds.
  void WalkToTarget(Route route, float speed, bool restart, bool ignoresDiagonals, float idleTime);
  // Sends a worker along a route. At its end he looks at `facePoint` and `onArrival` gets the cell. Whoever is neither
  // worker nor citizen then fades out and is destroyed; with `restart` he asks for the next route instead.
  void WorkerToTarget(Engine::Vector3 facePoint, Route route, float speed, ArrivalCallback onArrival, bool restart,
                      bool ignoresDiagonals, std::optional<WalkState> runState);
  // Gets a worker ready: his speed, what he does, and how long he rests.
  void WorkerInit(float speed, bool restart, bool ignoresDiagonals, float idleTime, WalkState state,
                  Engine::Callback<void()> onIdle);
  // Sends the figure along another route.
  void Restart(Route route);
  // No route was found: it stands where it is, and asks again after its idle time.
  void WaitForRoute();

  void TeleportToPos(Engine::Vector3 position);  // a route goes on from there
  void KeepIdle(bool isHeld);
  // Turns the figure toward a point.
  void FaceTo(Engine::Vector3 point);
  // Lets a worker stroll, at once and at the speed of its WorkerInit. Between two strolls it stands for `idleTime`
  // seconds.
  void Rest(float speed, float idleTime, bool ignoresDiagonals);
  // Stops the figure where it is. Rest and CitizenStart end that, WalkToTarget and WorkerToTarget don't.
  void Stop();
  // Lets the figure stand until CitizenStart or Rest. The callback of its run isn't called.
  void CitizenStop();
  // Lets the figure walk again after CitizenStop, as soon as it is sent somewhere, and stay where its ways end.
  void CitizenStart();
  // Lets a worker stroll to a random place.
  void LoafAbout();

  // The line on the ground that shows the way ahead. Without one these do nothing.
  void SetPathComponent(RTSBattlePath* line);
  // Shows or hides the line that shows the way ahead.
  void SetPathActive(bool active);
  void SetPath(const std::optional<Route>& route = std::nullopt);  // its own route unless one is given

  void OnCreated() override;
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<Walker>& type);

 protected:
  explicit Walker(Generation generation);

 private:
  bool IsMoving() const;
  Engine::Vector3 AtWalkingHeight(Engine::Vector3 position) const;
  std::span<const RoutePoint> ShownRoute() const;
  void TakeRoute(Route route);
  void UpdateCurrentCell();

  void Move();
  void TakeNextStep();
  void Arrive();
  // The figure stays where it stands, and a route goes on with the point that it headed for.
  void EndStep();
  // What an interrupted run was to do at its target is not for the end of the next stroll.
  void ForgetRun();
  void FadeOut();
  void EndFade();
  void ShowProgress();
  void AskForRestart();

  const Generation m_generation;
  float m_speed = 0.5f;
  WalkState m_state = WalkState::Idle;

  Route m_path;
  size_t m_nextPoint = 0;
  uint32_t m_routesTaken = 0;
  std::optional<RoutePoint> m_last_grid;  // the point that it headed for last
  Engine::Vector3 mFaceToPos{1, 0, 1};
  float m_walk_move_end_time = 0, m_idle_end_time = 0;
  Engine::TweenHandle m_step, m_fade;

  bool m_need_restart = false, m_isWaitingForRoute = false;
  bool m_is_worker = false, m_is_citizen = false;
  ArrivalCallback move_end_callback;
  Engine::Callback<void()> idle_start_callback;
  Engine::Ref<INpcModel> m_npc_model;

  Engine::Ref<RTSBattlePath> m_line;
  float m_path_total_distance = 0, m_has_move_distance = 0;
  Engine::Vector3 m_last_point;  // up to where the distance is counted
};

}  // namespace City

// The walker of NpcMgr and CityPathFindMgr: it stays at height 0 and jumps a very short step.
class NpcCtl final : public City::Walker {
 public:
  NpcCtl() : Walker(City::Generation::Current) {}
  static void Describe(Engine::TypeInfo<NpcCtl>& type);
};

// The walker of the older managers: it follows the heights of its route and tweens every step.
class NpcCtl_old final : public City::Walker {
 public:
  NpcCtl_old() : Walker(City::Generation::Older) {}
  static void Describe(Engine::TypeInfo<NpcCtl_old>& type);
};
