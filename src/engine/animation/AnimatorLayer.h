#pragma once

#include "engine/animation/AnimatorPlan.h"
#include "engine/animation/ClipCursor.h"
#include "engine/animation/ClipPose.h"

namespace Engine {

// The values of one animator's parameters, in the order of the controller.
struct AnimatorValues {
  std::vector<double> values;
  uint32_t version = 1;  // grows with each change

  void Set(int32_t parameter, double value) {
    if (values[parameter] == value) return;
    values[parameter] = value;
    ++version;
  }
};

// One layer of one animator: the state that plays, and how far a transition to the next one has come.
// A frame is split where a transition begins or ends, so that the result doesn't depend on frame lengths.
class AnimatorLayer {
 public:
  explicit AnimatorLayer(const AnimatorPlan::Layer& plan);

  void Play(int32_t state, double normalizedTime);
  void Advance(double seconds, const AnimatorPlan& plan, AnimatorValues& values, PassedEvents& events);
  void AddPose(Node& node, PoseBlend& blend);
  bool IsPoseFinal() const { return m_isPoseFinal; }  // until something changes the layer

  int32_t steeredFrame = -1;  // the last frame in which a LayerSteering has advanced it

  const AnimatorPlan::State* Current() const { return m_current.state; }
  double NormalizedTime() const { return m_current.cursor.time / m_current.state->Length(); }
  bool IsInTransition() const { return m_next.state != nullptr; }
  int64_t EndedTransitions() const { return m_endedTransitions; }
  float Weight() const { return m_weight; }
  void SetWeight(float weight) {
    m_weight = weight;
    m_isPoseFinal = false;
  }

 private:
  struct PlayedState {
    const AnimatorPlan::State* state = nullptr;
    ClipCursor cursor;

    double Rate(const AnimatorValues& values) const;
    void Advance(double seconds, const AnimatorValues& values, double moment, PassedEvents& events);
  };

  void BeginTransition(const AnimatorPlan& plan, AnimatorValues& values);
  bool MayExit(const AnimatorPlan::Transition& transition) const;
  double TimeToExit(const AnimatorValues& values) const;

  const AnimatorPlan::Layer& m_plan;
  float m_weight;
  PlayedState m_current, m_next;
  double m_faded = 0, m_fadeLength = 0;  // in seconds, of a transition
  uint32_t m_calmVersion = 0;            // the parameter version for which no transition can begin, whatever the time
  int64_t m_endedTransitions = 0;
  ClipPose m_pose;
  bool m_isPoseFinal = false;
};

}  // namespace Engine
