/*
 * Moves a position along a list of points, one step per frame, and reports progress through
 * callbacks. Move stores the path with its first and last frame; FrameUpdate waits for the first
 * one, fixes the start point and the frame of each point, and from then on sets the position by
 * EvalatePosition. m_way_point carries the state between steps: -1 asks for that setup, later
 * values are an index into the path. Delay, height and callbacks have to be set after Move, which
 * clears or overwrites them. A move ends in Complete or StopMove, or when another Move replaces
 * it.
 */
#include "cardbattle/sim/core/Mover.h"

#include <algorithm>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"

using LogicBattleUtil::TimeToFrame;

namespace {

// A callback may start another move, which replaces all callbacks, so each runs from a copy.
template <class... Args>
void Run(std::function<void(Args...)> callback, Args... args) {
  if (callback) callback(args...);
}

// The curve through `start` and `end`. Each product rounds down, the negative ones too: at 0 and at 1 the result is
// exactly the one point and the other.
Vector3Fix CatmullRom(const Vector3Fix& previous, const Vector3Fix& start, const Vector3Fix& end,
                      const Vector3Fix& next, fp t) {
  // The four weights add up to 1, so the curve does not drift with the distance from the origin.
  // Halfway, at t = 0.5, they are -0.0625, 0.5625, 0.5625 and -0.0625.
  const fp half = fp::_0_50, t2 = t * t, t3 = t2 * t;
  const fp ofPrevious = t2 + -t3 * half - half * t;
  const fp ofStart = fp::one + (half + fp::one) * t3 + -t2 * (fp::two + half);
  const fp ofEnd = -t3 * (half + fp::one) + half * t + fp::two * t2;
  const fp ofNext = half * t3 - half * t2;
  return previous * ofPrevious + start * ofStart + end * ofEnd + next * ofNext;
}

}  // namespace

LogicMoveObject::LogicMoveObject(const Vector3Fix& start_pos, LogicBattleManager* manager)
    : LogicFrameUpdateObject(manager), m_pos(start_pos) {}

std::shared_ptr<LogicMoveObject> LogicMoveObject::StartOneShot(const Vector3Fix& start_pos,
                                                               LogicBattleManager* manager) {
  auto mover = std::make_shared<LogicMoveObject>(start_pos, manager);
  mover->m_is_compeleted_destroy = true;
  mover->StartFrameUpdate();
  return mover;
}

// The lost callback is taken out before Reset clears it and runs only after the new path is
// stored, so it already finds the new move. After a completed move it is empty and nothing runs.
LogicMoveObject* LogicMoveObject::Move(std::vector<Vector3Fix> path_list, fp duration,
                                       EnumLogicMovePathType path_type) {
  const auto lost = std::move(m_onLost);
  Reset();
  ShowMove(std::move(path_list), duration, path_type);
  Run(lost);
  return this;
}

LogicMoveObject* LogicMoveObject::Move(const Vector3Fix& end_pos, fp duration, EnumLogicMovePathType path_type) {
  return Move(std::vector<Vector3Fix>{end_pos}, duration, path_type);
}

// Frames are counted from m_cur_frame, the mover's own count. An empty list leaves the start as
// the only point: a Linear mover then stands still for the duration and completes as usual.
LogicMoveObject* LogicMoveObject::ShowMove(std::vector<Vector3Fix> path_list, fp duration,
                                           EnumLogicMovePathType path_type) {
  m_path_list = std::move(path_list);
  m_path_list.insert(m_path_list.begin(), Vector3Fix::zero);  // the start, known with the first moving step
  m_frame_count = TimeToFrame(duration);
  m_path_type = path_type;
  m_start_frame = m_cur_frame;
  m_end_frame = m_start_frame + m_frame_count;
  return this;
}

LogicMoveObject* LogicMoveObject::ShowMove(const Vector3Fix& end_pos, fp duration, EnumLogicMovePathType path_type) {
  return ShowMove(std::vector<Vector3Fix>{end_pos}, duration, path_type);
}

// Shifts both ends, so the duration stays the same and repeated delays add up. A move over frames
// 10 to 40 with a delay of 5 frames runs from 15 to 45. Call it before the first moving step,
// because the frames of the points are worked out there.
LogicMoveObject* LogicMoveObject::SetDelay(fp delay) {
  m_start_frame += TimeToFrame(delay);
  m_end_frame += TimeToFrame(delay);
  return this;
}

LogicMoveObject* LogicMoveObject::SetParabolaHeight(fp height) {
  m_parabola_height = height;
  return this;
}

LogicMoveObject* LogicMoveObject::OnStart(std::function<void()> callback) {
  m_on_start = std::move(callback);
  return this;
}

LogicMoveObject* LogicMoveObject::OnStep(std::function<void()> callback) {
  m_onStep = std::move(callback);
  return this;
}

LogicMoveObject* LogicMoveObject::OnUpdate(std::function<void()> callback) {
  m_on_update = std::move(callback);
  return this;
}

LogicMoveObject* LogicMoveObject::OnWaypointChange(std::function<void(int32_t)> callback) {
  m_on_way_point_change = std::move(callback);
  return this;
}

LogicMoveObject* LogicMoveObject::OnComplete(std::function<void()> callback) {
  m_on_complete = std::move(callback);
  return this;
}

LogicMoveObject* LogicMoveObject::OnKill(std::function<void()> callback) {
  m_on_kill = std::move(callback);
  return this;
}

LogicMoveObject* LogicMoveObject::OnLost(std::function<void()> callback) {
  m_onLost = std::move(callback);
  return this;
}

// A finished move releases its callbacks.
void LogicMoveObject::ForgetCallbacks() {
  m_on_start = m_onStep = m_on_update = m_on_complete = m_on_kill = m_onLost = nullptr;
  m_on_way_point_change = nullptr;
}

// Setting m_way_point to -1 makes the next moving step read the start position and share out the
// frames again.
void LogicMoveObject::Reset() {
  ForgetCallbacks();
  m_way_point = -1;
  m_is_compeleted = is_resting = false;
  m_points_frame.clear();
  m_parabola_height = fp::_0;
}

// The flag is set and the callbacks are taken out before either runs. So a callback finds the
// mover stopped, and a move that it starts is not wiped afterwards. The completion callback is
// dropped without a call.
void LogicMoveObject::StopMove() {
  m_is_compeleted = true;
  const auto kill = std::move(m_on_kill), lost = std::move(m_onLost);
  ForgetCallbacks();
  Run(kill);
  Run(lost);
}

void LogicMoveObject::SetPosition(const Vector3Fix& pos) {
  m_pos = pos;
  NeedUpdateTarget = true;
  if (mEntity) mLogicBattleManager->View().SetPosition(mEntity, pos);
}

void LogicMoveObject::FrameUpdate() {
  LogicFrameUpdateObject::FrameUpdate();
  if (m_is_compeleted) return Rest();
  // During a delay the start point is not yet taken, so a SetPosition in that time still changes
  // where the path begins.
  if (m_start_frame == -1 || m_cur_frame < m_start_frame) return;

  if (m_way_point == -1) {
    // The start has to be in the list before InitMovePointInfo measures the segments.
    m_path_list.front() = m_pos;
    InitMovePointInfo();
    Run(m_on_start);
    if (m_is_compeleted) return;
  }
  // On the first moving step this is still -1, so the waypoint callback reports 0 then. A path
  // with one target reports 0 at the start and 1 at the end.
  const int32_t lastWayPoint = m_way_point;
  SetPosition(EvalatePosition(m_cur_frame));
  if (m_way_point != lastWayPoint) Run(m_on_way_point_change, m_way_point);
  Run(m_onStep);
  if (mEntity) Run(m_on_update);
  // Both values are read after the callbacks: one of them may have stopped the move, or started
  // another of at least one frame, whose end lies ahead.
  if (!m_is_compeleted && m_cur_frame >= m_end_frame) Complete();
}

// The kill and lost callbacks are dropped without a call, since the move reached its end.
void LogicMoveObject::Complete() {
  m_is_compeleted = true;
  const auto complete = std::move(m_on_complete);
  ForgetCallbacks();
  Run(complete);
  if (m_is_compeleted_destroy) EndFrameUpdate();
}

// Each segment gets frames by its share of the way; what the rounding leaves goes to the last one.
void LogicMoveObject::InitMovePointInfo() {
  const size_t count = m_path_list.size();
  std::vector<fp> lengths(count);
  fp total;
  for (size_t i = 1; i < count; ++i) {
    lengths[i] = Vector3Fix::Distance(m_path_list[i - 1], m_path_list[i]);
    total += lengths[i];
  }
  m_points_frame.assign(count, m_start_frame);
  for (size_t i = 1; i < count; ++i) {
    // With segments of length 1 and 2, 10 frames and a start at frame 0, the middle point gets
    // frame 3, from 3.33, and the last one frame 10.
    m_points_frame[i] = m_points_frame[i - 1] + (lengths[i] / total * fp(m_frame_count)).AsInt();
  }
  m_points_frame.back() = m_end_frame;
}

// Both ends of a segment count and the first match wins, so a shared frame belongs to the earlier
// segment. With points at frames 10, 20 and 40, frame 20 is segment 0 at t = 1, and frame 25 is
// segment 1 at t = 0.25.
int32_t LogicMoveObject::FindSegment(int32_t frame, fp& t) const {
  for (size_t i = 0; i + 1 < m_points_frame.size(); ++i) {
    const int32_t from = m_points_frame[i], to = m_points_frame[i + 1];
    if (from > frame || frame > to) continue;
    t = fp(frame - from) / (fp(to) - fp(from));
    return static_cast<int32_t>(i);
  }
  return -1;
}

// Besides computing the position it moves m_way_point on, which FrameUpdate compares with the
// value from before the call.
Vector3Fix LogicMoveObject::EvalatePosition(int32_t frame) {
  fp t;
  const int32_t segment = FindSegment(frame, t);
  if (segment >= 0) m_way_point = segment;
  // A step that finds no segment must still leave -1, or the setup would run again and the curve
  // would index the path with it.
  if (m_way_point < 0) m_way_point = 0;

  Vector3Fix position = m_pos;
  if (m_path_type != EnumLogicMovePathType::Linear) {
    position = GetCatmullRomPoint(t);
  } else if (segment >= 0) {
    position = Vector3Fix::Lerp(m_path_list[segment], m_path_list[segment + 1], t);
  }
  // This comes after the position, because GetCatmullRomPoint still needs the start of the last
  // segment in m_way_point.
  if (frame >= m_end_frame) m_way_point = static_cast<int32_t>(m_path_list.size()) - 1;
  return position;
}

// At the ends of the path the missing neighbour is replaced by the end point itself. With points
// 0, 1 and 2, segment 0 uses 0, 0, 1, 2 and segment 1 uses 0, 1, 2, 2.
Vector3Fix LogicMoveObject::GetCatmullRomPoint(fp t) const {
  const int32_t last = static_cast<int32_t>(m_path_list.size()) - 1;
  const int32_t previous = std::max(m_way_point - 1, 0);
  const int32_t end = std::min(m_way_point + 1, last);
  const int32_t next = std::min(end + 1, last);
  return CatmullRom(m_path_list[previous], m_path_list[m_way_point], m_path_list[end], m_path_list[next], t);
}
