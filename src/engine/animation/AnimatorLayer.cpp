/*
 * Plays one layer of a state machine for one animator. Advance cuts the given time into steps that
 * end where a transition begins or ends, moves the current state and, during a transition, the
 * next one too, and collects the events they pass. AddPose then blends in the state shown, which
 * during a transition is the new one. Both rely on m_next: while its state is null, no transition
 * is running. Parameter values are shared with the caller, and their version tells when conditions
 * need another look.
 */
#include "engine/animation/AnimatorLayer.h"

#include <cmath>
#include <limits>

namespace Engine {
namespace {

constexpr double kClose = ClipCursor::kClose;
// A cycle of zero-length transitions would loop for ever.
constexpr int kMostTransitions = 1000;

bool Hold(const std::vector<AnimatorPlan::Condition>& conditions, const AnimatorValues& values) {
  // An empty list holds, so a transition without conditions depends on its exit time alone.
  return std::ranges::all_of(conditions, [&](const auto& condition) { return condition.Holds(values.values); });
}

}  // namespace

AnimatorLayer::AnimatorLayer(const AnimatorPlan::Layer& plan)
    : m_plan(plan), m_weight(static_cast<float>(plan.weight)) {
  if (plan.start != AnimatorPlan::kNone) m_current.state = &plan.states[plan.start];
}

void AnimatorLayer::Play(int32_t index, double normalizedTime) {
  const AnimatorPlan::State* state = &m_plan.states[index];
  // Without a time, a state that is already being faded in is left alone. If it is the current
  // one, a running transition is dropped but the state keeps its position.
  if (normalizedTime < 0 && m_next.state == state) return;
  const bool goesOn = normalizedTime < 0 && m_current.state == state;
  m_next = {};
  // Versions start at 1, so 0 makes the next Advance look at the transitions again.
  m_calmVersion = 0;
  m_isPoseFinal = false;
  if (goesOn) return;
  m_pose.End();
  m_current.state = state;
  m_current.cursor.Jump(std::max(normalizedTime, 0.0) * state->Length());
}

double AnimatorLayer::PlayedState::Rate(const AnimatorValues& values) const {
  const double parameter = state->speedParameter == AnimatorPlan::kNone ? 1 : values.values[state->speedParameter];
  return state->source->speed * parameter;
}

void AnimatorLayer::PlayedState::Advance(double seconds, const AnimatorValues& values, double moment,
                                         PassedEvents& events) {
  const double rate = Rate(values), way = seconds * rate;
  if (way == 0) return;
  // Playing backwards moves the cursor without passing events.
  if (way < 0) return cursor.Move(way, state->Length(), state->IsLooping());
  cursor.time += way;
  const AnimationClip* clip = state->source->clip;
  if (clip && !clip->events.empty()) {
    cursor.PassEvents(*clip, clip->isLooping, std::abs(rate), moment, events);
  } else {
    cursor.passed = cursor.time + kClose;
  }
}

// With 0.5 s to go, an exit 0.3 s away and a fade of 0.1 s, the steps are 0.3, 0.1 and 0.1: up to
// the exit, through the fade, and the rest in the new state.
void AnimatorLayer::Advance(double seconds, const AnimatorPlan& plan, AnimatorValues& values, PassedEvents& events) {
  if (!m_current.state) return;
  double left = seconds;
  for (int turn = 0; turn < kMostTransitions; ++turn) {
    if (!m_next.state && m_calmVersion != values.version) BeginTransition(plan, values);
    // A running fade limits the step to its end. If no condition holds for these values, the rest
    // can go in one step; otherwise it stops at the next exit time.
    const double step = m_next.state                      ? std::min(left, m_fadeLength - m_faded)
                        : m_calmVersion == values.version ? left
                                                          : std::min(left, TimeToExit(values));
    left -= step;
    m_current.Advance(step, values, seconds - left, events);
    if (m_next.state) {
      m_next.Advance(step, values, seconds - left, events);
      // Negative seconds would otherwise take the fade below its beginning.
      m_faded = std::max(m_faded + step, 0.0);
      if (m_faded >= m_fadeLength - kClose) {
        m_current = m_next;
        m_next = {};
        ++m_endedTransitions;
      }
    }
    if (left <= kClose) return;
  }
  // Reached when the turns are used up: what is left is played without looking for further
  // transitions.
  m_current.Advance(left, values, seconds, events);
}

void AnimatorLayer::BeginTransition(const AnimatorPlan& plan, AnimatorValues& values) {
  bool isCalm = true;
  for (const AnimatorPlan::Transition& transition : m_current.state->transitions) {
    if (!Hold(transition.conditions, values)) continue;
    // Its conditions hold and just the time is missing, so the layer isn't calm and must ask again
    // after the next step.
    isCalm = false;
    if (!MayExit(transition)) continue;
    for (const AnimatorPlan::Condition& condition : transition.conditions) {
      const bool isTrigger = plan.parameters[condition.parameter].kind == AnimatorParameterKind::Trigger;
      // A transition that still waits for its exit time leaves its triggers set, since they are
      // reset here, after MayExit.
      if (isTrigger) values.Set(condition.parameter, 0);
    }
    m_next.state = &m_plan.states[transition.to];
    m_next.cursor.Jump(0);
    m_faded = 0;
    m_fadeLength = transition.duration;
    m_isPoseFinal = false;
    m_pose.End();
    return;
  }
  if (isCalm) m_calmVersion = values.version;
}

bool AnimatorLayer::MayExit(const AnimatorPlan::Transition& transition) const {
  if (transition.exitTime < 0) return true;
  const double past = NormalizedTime() - transition.exitTime;
  const double close = 2 * kClose / m_current.state->Length();
  // A looping state may leave near the exit point of a pass. With exit time 0.75, position 2.75 is
  // 2 passes beyond it and fits, while 2.9 is 2.15 beyond and waits. Without looping, any later
  // position will do.
  return past >= -close && (!m_current.state->IsLooping() || std::abs(past - std::round(past)) <= close);
}

// The time until a transition can next begin.
double AnimatorLayer::TimeToExit(const AnimatorValues& values) const {
  double soonest = std::numeric_limits<double>::infinity();
  const double rate = m_current.Rate(values);
  // A state that stands still or runs backwards reaches no exit time, so infinity leaves the step
  // unlimited.
  if (!m_current.state->hasExitTimes || rate <= 0) return soonest;
  const double length = m_current.state->Length(), now = NormalizedTime();
  for (const AnimatorPlan::Transition& transition : m_current.state->transitions) {
    if (transition.exitTime < 0 || !Hold(transition.conditions, values)) continue;
    const double past = now - transition.exitTime + 2 * kClose / length;
    if (past >= 0 && !m_current.state->IsLooping()) continue;
    // An exit point already reached counts again one pass later. For a loop of 2 s at rate 1,
    // position 2.9 and exit time 0.75, the next one is 3.75, which is 0.85 * 2 = 1.7 s away.
    const double next = transition.exitTime + (past < 0 ? 0 : std::floor(past) + 1);
    soonest = std::min(soonest, (next - now) * length / rate);
  }
  return soonest;
}

void AnimatorLayer::AddPose(Node& node, PoseBlend& blend) {
  const PlayedState& shown = m_next.state ? m_next : m_current;
  m_isPoseFinal = true;
  if (!shown.state) return;
  const AnimationClip* clip = shown.state->source->clip;
  m_pose.Begin(node, clip, blend);
  if (m_pose.IsEmpty()) return;
  // The share of the new state: 0.05 s into a fade of 0.2 s gives 0.25. Without a transition, or
  // with one of no length, it is 1.
  const double fade = m_next.state && m_fadeLength > 0 ? m_faded / m_fadeLength : 1;
  m_pose.Add(shown.cursor.time, clip->isLooping, static_cast<float>(fade), m_weight, blend);
  // Loops and fades keep changing the pose; a clip that doesn't loop is done once its end is
  // reached.
  m_isPoseFinal = !m_next.state && !clip->isLooping && shown.cursor.time >= clip->length;
}

}  // namespace Engine
