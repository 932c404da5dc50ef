/*
 * Evaluates a cubic curve and carries a point along it. Play creates the curve once and copies the
 * four points into it, and OnUpdate then turns elapsed time into a factor that stops at 1. The
 * polynomial's coefficients are cached and are computed anew when a point differs from those last
 * used.
 */
#include "base/tween/TweenCurve.h"

#include <algorithm>

namespace MavoGame {

Engine::Vector3 Bezier::GetPointAtTime(float t) {
  CheckConstant();
  const float square = t * t;
  return m_a * (square * t) + m_b * square + m_c * t + p0;
}

void Bezier::CheckConstant() {
  const Engine::Vector3 points[] = {p0, p1, p2, p3};
  if (std::ranges::equal(points, m_known)) return;
  SetConstant();
  std::ranges::copy(points, m_known);
}

void Bezier::SetConstant() {
  const Engine::Vector3 first = p0 + p1;
  const Engine::Vector3 second = p3 + p2;
  m_c = (first - p0) * 3;
  m_b = (second - first) * 3 - m_c;
  m_a = p3 - p0 - m_c - m_b;
}

float TweenCurve::amountPerDelta() {
  // The remembered duration starts as NaN, which equals nothing, so the first call computes the
  // rate. A duration of 5 gives 0.2 per second; zero or less gives 1000, which ends the curve
  // within a millisecond.
  if (duration != m_rateDuration) {
    m_rateDuration = duration;
    m_rate = duration > 0 ? 1 / duration : 1000;
  }
  return m_rate;
}

void TweenCurve::Start() {
  if (!m_curveTween) m_curveTween = std::make_shared<Bezier>(from, front, back, to);
}

void TweenCurve::Play(bool /*forward*/) {
  Start();
  m_curveTween->p0 = from;
  m_curveTween->p1 = front;
  m_curveTween->p2 = back;
  m_curveTween->p3 = to;
}

Engine::Vector3 TweenCurve::OnUpdate(float delta) {
  m_factor = std::min(m_factor + amountPerDelta() * delta, 1.0f);
  return m_curveTween ? m_curveTween->GetPointAtTime(m_factor) : Engine::Vector3();
}

}  // namespace MavoGame
