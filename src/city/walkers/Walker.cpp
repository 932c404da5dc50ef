/*
 * Moves a figure along a route with one linear tween per point. An order such as WalkToTarget
 * stores route, speed and state; OnFrame then lets Move start the next step once the clock has
 * passed the end of the current one, and past the last point Arrive turns the figure, reports the
 * cell and settles what follows. m_nextPoint, m_step and m_walk_move_end_time belong together:
 * EndStep takes them back as one, so that a route can be resumed. m_last_grid, the point last
 * headed for, serves the distance count, the arrival and the restart request.
 */
#include "city/walkers/Walker.h"

#include <cmath>
#include <utility>

#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/scene/ComponentSearch.h"
#include "engine/animation/Animator.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/motion/Moves.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "ui/facade/scene/MaterialValues.h"
#include "ui/widgets/effects/MVSpriteAnimation.h"
#include "worldmap/march/RTSBattlePath.h"

using Engine::Clock;
using Engine::Tweens;
using Engine::Vector3;

namespace City {

namespace {

constexpr float kCellsPerUnit = 2;
constexpr float kLongestJumpSeconds = 0.1f;
constexpr float kWalkerFadeSeconds = 0.5f;
constexpr size_t kLongestCrampedRoute = 5;

void AskWalkerManager(std::string_view action, const Engine::Table& parameters) {
  MsgManager::Broadcast(MsgHelper::Action("MainCityNpc", action), parameters);
}

}  // namespace

// The current generation starts with a default point in m_last_grid, so the checks in OnFrame and
// Arrive pass before a first step. The older one can't ask for a restart until it has a point.
Walker::Walker(Generation generation) : m_generation(generation) {
  if (generation == Generation::Current) m_last_grid.emplace();
}

void Walker::OnCreated() {
  // A figure whose walker was removed has kept its look.
  Engine::Node& figure = GetNode();
  // The sprite is looked for first, so a figure with both gets the sprite model. With neither,
  // m_npc_model stays null, which is why its uses test it.
  if (GetOneWidget<MVSpriteAnimation>(&figure)) {
    m_npc_model = figure.GetOrAdd<NpcSpriteAnimation>();
  } else if (GetOneWidget<Engine::Animator>(&figure)) {
    m_npc_model = figure.GetOrAdd<Npc3D>();
  }
  // A figure that was set up while it was hidden has had its orders already.
  if (m_npc_model) m_npc_model->OnStateChanged(m_state);
}

void Walker::SetSpeed(float speed) {
  m_speed = speed;
  if (m_npc_model) m_npc_model->SetAnimationSpeed(speed);
}

void Walker::SetState(WalkState state) {
  m_state = state;
  if (m_npc_model) m_npc_model->OnStateChanged(state);
}

void Walker::WalkToTarget(Route route, float speed, bool restart, bool ignoresDiagonals, float idleTime) {
  if (m_keep_idle_state) return;
  ForgetRun();
  TakeRoute(std::move(route));
  SetState(WalkState::Walk);
  SetSpeed(speed);
  m_need_restart = restart;
  m_ignore_diagonal = ignoresDiagonals;
  m_idle_time = idleTime;
}

// Unlike WalkToTarget this doesn't call ForgetRun, so an m_run_end_state or m_move_end_face_pos
// set beforehand still counts at this arrival.
void Walker::WorkerToTarget(Vector3 facePoint, Route route, float speed, ArrivalCallback onArrival, bool restart,
                            bool ignoresDiagonals, std::optional<WalkState> runState) {
  mFaceToPos = facePoint;
  // Without the old point the first step adds no stale distance, and on an empty route Arrive
  // reports m_current_grid.
  m_last_grid.reset();
  TakeRoute(std::move(route));
  SetState(runState.value_or(WalkState::Run));
  SetSpeed(speed);
  move_end_callback = std::move(onArrival);
  m_need_restart = restart;
  m_ignore_diagonal = ignoresDiagonals;
  m_walk_move_end_time = 0;
}

void Walker::WorkerInit(float speed, bool restart, bool ignoresDiagonals, float idleTime, WalkState state,
                        Engine::Callback<void()> onIdle) {
  EndStep();
  EndFade();
  ForgetRun();
  SetState(state);
  SetSpeed(speed);
  idle_start_callback = std::move(onIdle);
  m_loaf_about_speed = speed;
  m_need_restart = restart;
  m_ignore_diagonal = ignoresDiagonals;
  m_idle_time = idleTime;
  m_is_worker = true;
}

void Walker::Restart(Route route) {
  // Five points or fewer set the flag, six leave it as it was. The size has to be read before the
  // route is moved away.
  if (route.size() <= kLongestCrampedRoute) needChangeStartPoint = true;
  TakeRoute(std::move(route));
  SetState(WalkState::Walk);
}

void Walker::WaitForRoute() {
  UpdateCurrentCell();
  // AskForRestart sends this point, so the next search begins where the figure really stands and
  // not at a point it was heading for.
  m_last_grid = {m_current_grid, GetNode().LocalPosition()};
  m_isWaitingForRoute = true;
  m_idle_end_time = Clock::Time() + m_idle_time;
  SetState(WalkState::Idle);
}

void Walker::TeleportToPos(Vector3 position) {
  EndStep();
  EndFade();
  // Tweens end before the position is set, since a live one would write its own position over it.
  Engine::EndMoves(GetNode());
  GetNode().SetLocalPosition(position);
  UpdateCurrentCell();
}

void Walker::KeepIdle(bool isHeld) {
  // Repeating the present value does nothing, so a second call with false can't break off a walk
  // that began since.
  if (std::exchange(m_keep_idle_state, isHeld) == isHeld) return;
  if (isHeld) EndStep();
  ForgetRun();  // it isn't resumed
  SetState(WalkState::Idle);
}

void Walker::FaceTo(Vector3 point) {
  mFaceToPos = point;
  m_move_end_face_pos.reset();
  if (m_npc_model) m_npc_model->CheckDirection(point);
}

void Walker::Rest(float speed, float idleTime, bool ignoresDiagonals) {
  SetSpeed(speed);
  m_ignore_diagonal = ignoresDiagonals;
  m_idle_time = idleTime;
  ForgetRun();
  // Idle has to be set before LoafAbout, which takes a state that is still Idle as the sign that
  // no walk began.
  SetState(WalkState::Idle);
  needStop = false;
  LoafAbout();
}

void Walker::Stop() {
  Engine::EndMoves(GetNode());
  SetPathActive(false);
  SetState(WalkState::Idle);
  needStop = true;
}

// The state isn't touched here: needStop makes OnFrame set it to Idle.
void Walker::CitizenStop() {
  EndStep();
  needStop = true;
  move_end_callback = nullptr;
}

void Walker::CitizenStart() {
  m_is_citizen = true;
  needStop = false;
}

void Walker::LoafAbout() {
  if (!m_keep_idle_state) {
    // The state is read after the broadcast. If it is still Idle, the next try waits: asked at
    // second 12 with an idle time of 1, OnFrame asks again after second 13.
    AskWalkerManager("action_worker_loaf_about", {{"trans", &GetNode()}});
    if (m_state == WalkState::Idle) m_idle_end_time = Clock::Time() + m_idle_time;  // no way, so it stands on
  }
  m_walk_move_end_time = 0;
  SetPathActive(false);
}

void Walker::SetPathComponent(RTSBattlePath* line) {
  m_line = line;
  if (line) line->SetPathSegment(1);
}

void Walker::SetPathActive(bool active) {
  if (!m_line) return;
  if (active) {
    m_last_point = GetNode().LocalPosition();
    m_has_move_distance = 0;
    m_path_total_distance = LengthOfRoute(m_last_point, ShownRoute());
  }
  m_line->GetNode().SetActive(active);
  if (active) ShowProgress();  // it would still show the way before
}

void Walker::SetPath(const std::optional<Route>& route) {
  if (!m_line) return;
  // The line begins at the figure itself. Route points are local to its parent and have to be
  // turned into world points, and a given route hasn't had its heights adjusted by TakeRoute.
  std::vector<Vector3> wayPoints{GetNode().Position()};
  for (const RoutePoint& point : route ? std::span<const RoutePoint>(*route) : ShownRoute()) {
    wayPoints.push_back(WorldPointBeside(GetNode(), AtWalkingHeight(point.position)));
  }
  m_line->SetWayPoint(std::move(wayPoints));
}

void Walker::OnFrame() {
  if (needStop) return SetState(WalkState::Idle);
  if (m_keep_idle_state) return;
  if (IsMoving()) return Move();
  // A stroll or restart is due only for an idle figure whose rest is over. m_last_grid is tested
  // below because AskForRestart reads it unchecked.
  if (m_state != WalkState::Idle || !(Clock::Time() > m_idle_end_time)) return;

  if (m_is_worker) {
    if (!m_not_loaf) LoafAbout();
  } else if ((m_need_restart || m_isWaitingForRoute) && m_last_grid) {
    AskForRestart();
  }
}

bool Walker::IsMoving() const {
  return m_state == WalkState::Walk || m_state == WalkState::Run || m_state == WalkState::ProduceReturn;
}

Vector3 Walker::AtWalkingHeight(Vector3 position) const {
  return m_generation == Generation::Older ? position : OnGround(position);
}

// The older walker uses its route up as it goes.
std::span<const RoutePoint> Walker::ShownRoute() const {
  // With five points and m_nextPoint at 2, the older walker shows the last three and the current
  // one all five. The span views m_path and is stale once TakeRoute replaces that.
  return std::span(m_path).subspan(m_generation == Generation::Older ? m_nextPoint : 0);
}

void Walker::TakeRoute(Route route) {
  EndStep();
  EndFade();
  m_path = std::move(route);
  for (RoutePoint& point : m_path) point.position = AtWalkingHeight(point.position);
  m_nextPoint = 0;
  m_isWaitingForRoute = false;
  // Arrive compares this count to notice that its callback has sent the figure off again.
  ++m_routesTaken;
}

void Walker::UpdateCurrentCell() {
  // Floor keeps cells even below zero: x = 0.75 gives 1.5 and cell 1, x = -0.25 gives -0.5 and
  // cell -1.
  const Vector3 position = GetNode().LocalPosition() * kCellsPerUnit;
  m_current_grid = {Engine::ToInteger(std::floor(position.x)), Engine::ToInteger(std::floor(position.z))};
}

void Walker::Move() {
  if (Clock::Time() > m_walk_move_end_time) {
    TakeNextStep();
    // The step may have ended in Arrive, whose callback can destroy the figure.
    if (IsDestroyed()) return;
  }
  if (m_line && m_line->GetNode().IsActive()) ShowProgress();
  UpdateCurrentCell();
}

void Walker::TakeNextStep() {
  if (m_last_grid) {
    m_current_grid = m_last_grid->cell;
    // The finished step counts up to its planned end. If this runs again for the same point it
    // adds 0, because m_last_point is already there.
    m_has_move_distance += Vector3::Distance(m_last_point, m_last_grid->position);
    m_last_point = m_last_grid->position;
  }
  if (m_nextPoint == m_path.size()) return Arrive();

  const RoutePoint next = m_path[m_nextPoint];
  Engine::Node& figure = GetNode();
  if (m_npc_model) m_npc_model->CheckDirection(next.position);
  Engine::EndMoves(figure);
  float seconds = Vector3::Distance(figure.LocalPosition(), next.position) / m_speed;
  // Speed 0 gives infinity, or NaN at distance 0. Leaving before m_nextPoint advances means the
  // same point is tried again in the next frame.
  if (m_speed <= 0 || !std::isfinite(seconds)) return;  // it stands until it is given a speed
  // For points 0.5 apart, speed 2 takes 0.25 seconds and is tweened; speed 10 takes 0.05 and
  // becomes a jump, with the following step in a later frame.
  if (m_generation == Generation::Current && seconds <= kLongestJumpSeconds) seconds = 0;

  // From here m_nextPoint is one past the point being approached; EndStep relies on that.
  ++m_nextPoint;
  m_step = Tweens::MoveLocalTo(&figure, next.position, seconds)->SetEase(Engine::Ease::Linear);
  m_last_grid = next;
  m_walk_move_end_time = Clock::Time() + seconds;
}

void Walker::Arrive() {
  FaceTo(m_move_end_face_pos.value_or(mFaceToPos));
  SetPathActive(false);
  const WalkState previous = m_state;
  // Set before the callback runs, so that a state chosen there isn't overwritten.
  SetState(m_run_end_state);

  // The callback may start the next run, with a callback of its own.
  const uint32_t routesBefore = m_routesTaken;
  const Cell cell = m_last_grid ? m_last_grid->cell : m_current_grid;
  // The member is emptied before the call, so a callback stored by a new run survives.
  Engine::Guarded([&] { std::exchange(move_end_callback, nullptr)(cell.x, cell.y); });
  if (IsDestroyed() || m_routesTaken != routesBefore) return;

  if (m_is_worker || (m_need_restart && m_last_grid)) {
    m_idle_end_time = Clock::Time() + m_idle_time;
    // Only the end of a stroll is reported, not that of a run, and only if the arrival callback
    // left the worker idle.
    if (m_is_worker && previous == WalkState::Walk && m_state == WalkState::Idle) idle_start_callback();
  } else if (!m_is_citizen) {
    FadeOut();
  }
}

void Walker::EndStep() {
  const Engine::TweenHandle step = std::exchange(m_step, nullptr);
  // A finished tween has reached its point, so the index stays. A live one is taken back: with
  // m_nextPoint at 3 it was heading for point 2, and the route resumes there.
  if (!step || !step->IsAlive()) return;
  step->Kill();
  if (m_nextPoint > 0) --m_nextPoint;
  m_walk_move_end_time = 0;
}

void Walker::ForgetRun() {
  m_run_end_state = WalkState::Idle;
  m_move_end_face_pos.reset();
  move_end_callback = nullptr;
}

void Walker::FadeOut() {
  Engine::Node* figure = &GetNode();
  m_fade = MVUI::TweenMaterialFloat(figure, "_Opacity", 0.0f, kWalkerFadeSeconds);
  if (m_fade) m_fade->OnComplete({figure, [figure] { Engine::Destroy(figure); }});
}

// A figure that gets a new order while it fades is wanted again.
void Walker::EndFade() {
  const Engine::TweenHandle fade = std::exchange(m_fade, nullptr);
  if (!fade || !fade->IsAlive()) return;
  // The tween has to die first, or it would go on lowering the opacity that is restored here.
  fade->Kill();
  MVUI::SetMaterialFloat(&GetNode(), "_Opacity", 1.0f);
}

void Walker::ShowProgress() {
  // Finished steps plus the part of the current one. On legs of 3 and 4 units, one unit into the
  // second gives 3 + 1 = 4 of 7, about 0.57. A total of 0 counts as fully walked, which avoids a
  // division by zero.
  const float walked = Vector3::Distance(m_last_point, GetNode().LocalPosition()) + m_has_move_distance;
  m_line->SetGradientAlpha(m_path_total_distance > 0 ? walked / m_path_total_distance : 1, 0, 0, 1);
  m_line->SetStartPointPosition(GetNode().Position());
}

void Walker::AskForRestart() {
  AskWalkerManager("action_npc_restart", {{"x", m_last_grid->cell.x},
                                          {"y", m_last_grid->cell.y},
                                          {"trans", &GetNode()},
                                          {"Pos", m_last_grid->position},
                                          {"ignore_diagonal", m_ignore_diagonal}});
}

}  // namespace City
