/*
 * Moves a node along a Bézier curve, with the given points as its control points. Begin stores the
 * path and the start time; OnFrame then turns elapsed time into a pace, a step and a position
 * until the last step ends the movement.
 */
#include "ui/legacy/motion/MVCurveMove.h"

#include <algorithm>

#include "assets/resources/ResMgr.h"
#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "engine/kit/KitTween.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Curve.h"
#include "engine/values/Numbers.h"

using Engine::Vector3;

namespace {

struct PacingCurve {
  std::shared_ptr<Engine::Curve> m_curve;
  bool wasRequested = false;
};

void TakePacingCurve(Engine::Value /*parameter*/, Engine::Node* effect) {
  const auto* tween = effect ? effect->Get<Engine::KitPositionTween>() : nullptr;
  // The effect only carries the curve, which outlives it through the shared pointer.
  if (tween) Engine::FreshState<PacingCurve>().m_curve = tween->GetCurve();
  Engine::Destroy(effect);
}

}  // namespace

void MVCurveMove::Begin(std::vector<Vector3> poss, float duration, Engine::Callback<void()> end_callback) {
  // A rejected call leaves a movement that is under way untouched.
  if (poss.size() < 2) return Debuger::LogError("point not enough, can't start!!!!!!!!");
  m_poss = std::move(poss);
  m_duration = duration;
  m_end_callback = std::move(end_callback);
  // 1.5 seconds give 2 * 150 = 300 steps.
  point_num = 2 * int64_t{Engine::ToInteger(duration * 100)};
  m_init = true;
  m_begin_time = Engine::Clock::AwakeTime();
}

float MVCurveMove::Pace(float time) {
  auto& pacing = Engine::FreshState<PacingCurve>();
  // Requested once; until the curve is there, the pace is linear.
  if (!std::exchange(pacing.wasRequested, true)) {
    ResMgr::SetWhiteList("Effect", "ui_effect/curve_move_cuver", true);
    ResMgr::LoadEffect("UI_Effect/curve_move_cuver", TakePacingCurve, {}, &GetNode(), "");
  }
  return pacing.m_curve ? pacing.m_curve->At(time) : time;
}

// De Casteljau's construction.
Vector3 MVCurveMove::PositionAt(float part) const {
  std::vector<Vector3> points = m_poss;
  // Each round leaves one point fewer: 0, 10, 10 at 0.5 become 5, 10 and then 7.5.
  for (size_t count = points.size() - 1; count > 0; --count) {
    for (size_t i = 0; i < count; ++i) points[i] = Vector3::Lerp(points[i], points[i + 1], part);
  }
  return points.front();
}

void MVCurveMove::OnFrame() {
  if (!m_init) return;
  const float pace = Pace(static_cast<float>(Engine::Clock::AwakeTime() - m_begin_time) / m_duration);
  // A pacing curve may dip below 0, which would lead off the start of the path.
  const int64_t index = std::max<int64_t>(0, Engine::ToInteger<int64_t>(pace * static_cast<float>(point_num)));
  if (index < point_num - 1)
    return GetNode().SetPosition(PositionAt(static_cast<float>(index) / static_cast<float>(point_num - 1)));
  // Cleared before the callback, so that a Begin made there stays in force.
  m_init = false;
  GetNode().SetPosition(m_poss.back());
  m_end_callback();
}
