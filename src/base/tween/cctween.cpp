/*
 * Computes what the timed motions show at a given progress. Start records the node's angle or
 * scale, and Show sets start plus a share of the change, so errors do not add up over the frames.
 * The jump and the curve only supply an offset to Move.
 */
#include "base/tween/cctween.h"

#include <cmath>

#include "engine/values/Error.h"

namespace cctween {
namespace {

Engine::Node& Needed(Engine::Node* node) {
  if (!node) throw Engine::NullReference("the node of a motion is gone");
  return *node;
}

}  // namespace

Engine::Vector3 Jump::Offset() const {
  const float hops = m_progress * static_cast<float>(m_jumps);
  // The fraction is the place within the current hop. With 2 jumps and a progress of 0.25 it is
  // 0.5, the top: 4 * 0.5 * 0.5 gives the full height. At progress 1 it is 0, so the node lands.
  const float hop = hops - std::floor(hops);
  return Move::Offset() + Engine::Vector3(0, m_height * 4 * hop * (1 - hop), 0);
}

float Bezier::bezierat(float a, float b, float c, float d, float t) {
  const float u = 1 - t;
  return u * u * u * a + 3 * t * u * u * b + 3 * t * t * u * c + t * t * t * d;
}

Engine::Vector3 Bezier::Offset() const {
  const auto at = [&](float Engine::Vector3::*axis) {
    return bezierat(0, m_cfg.controlPoint_1.*axis, m_cfg.controlPoint_2.*axis, m_cfg.endPosition.*axis, m_progress);
  };
  return {at(&Engine::Vector3::x), at(&Engine::Vector3::y), at(&Engine::Vector3::z)};
}

void Rotate::Start(Engine::Node* target) {
  TimedMotion::Start(target);
  m_startAngle = Needed(target).LocalEuler();
}

void Rotate::Show() {
  Needed(m_target).SetLocalEuler(m_startAngle + m_deltaAngle * m_progress);
}

void Scale::Start(Engine::Node* target) {
  TimedMotion::Start(target);
  m_startScale = Needed(target).LocalScale();
}

void Scale::Show() {
  Needed(m_target).SetLocalScale(m_startScale + (m_finalScale - m_startScale) * m_progress);
}

}  // namespace cctween
