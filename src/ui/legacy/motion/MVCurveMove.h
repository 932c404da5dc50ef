#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Moves its node along a Bézier curve in the world, in real time and in 200 steps a second. All moves share one pacing
// curve, that of the effect "UI_Effect/curve_move_cuver"; without it the pace is even.
class MVCurveMove final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVCurveMove>& type);

  // Starts over. Fewer than two control points are an error in the log.
  void Begin(std::vector<Engine::Vector3> poss, float duration, Engine::Callback<void()> end_callback);
  void Stop() { m_init = false; }  // where it is, without the callback

  void OnFrame() override;

 private:
  float Pace(float time);
  Engine::Vector3 PositionAt(float part) const;

  std::vector<Engine::Vector3> m_poss;
  bool m_init = false;  // it is moving
  float m_duration = 0;
  double m_begin_time = 0;
  int64_t point_num = 0;
  Engine::Callback<void()> m_end_callback;
};
