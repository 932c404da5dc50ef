/*
 * Works out a throw under constant gravity and flies a node along it. The constructor derives
 * gravity, starting speed and flight time, OnStart lays the path from the node's present place,
 * and OnFrame advances it until the landing.
 */
#include "cardbattle/view/effects/ParabolaMove.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Clock.h"
#include "engine/scene/Scene.h"

using Engine::Vector3;

ParabolaPath::ParabolaPath(Vector3 start, Vector3 end, float time, float height) : m_start(start), m_end(end) {
  const float top = std::max(start.y, end.y) + height;
  // Returning here leaves m_totalTime at 0, and GetPosition then gives the end.
  if (!(time > 0 && top > start.y && top >= end.y)) return;
  m_gravity = -8 * (top - start.y) / (time * time);
  // From y 0 to y 0 with a height of 16 and a time of 2, gravity is -32, the rise takes 1, the
  // whole flight 2, and the upward speed is 32.
  const float upTime = std::sqrt(-2 / m_gravity * (top - start.y));
  m_totalTime = upTime + std::sqrt(-2 / m_gravity * (top - end.y));
  m_velocityStart = {(end.x - start.x) / m_totalTime, -m_gravity * upTime, (end.z - start.z) / m_totalTime};
}

Vector3 ParabolaPath::GetPosition(float t) const {
  if (t == m_totalTime || m_totalTime == 0) return m_end;
  return m_start + m_velocityStart * t + Vector3(0, m_gravity * t * t / 2, 0);
}

void ParabolaPath::SetTime(float time) {
  m_time = isClampStartEnd ? std::clamp(time, 0.0f, m_totalTime) : time;
}

void ParabolaMove::OnStart() {
  m_path.emplace(GetNode().Position(), TargetPosition, time, height);
  m_path->isClampStartEnd = true;
  FaceAhead();
}

void ParabolaMove::OnFrame() {
  if (!m_path) return;
  m_path->SetTime(m_path->Time() + Engine::Clock::Delta());
  GetNode().SetPosition(m_path->Position());
  FaceAhead();
  if (m_path->Time() < m_path->TotalTime()) return;
  // Disabled first, so that no further frame lands again and repeats EndCallback before the
  // removal.
  SetEnabled(false);
  Engine::Destroy(this, 0.1);
  EndCallback();
}

void ParabolaMove::FaceAhead() {
  const Vector3 ahead = m_path->GetPosition(m_path->Time() + Engine::Clock::Delta());
  if (isChangeAngle && ahead != GetNode().Position()) GetNode().LookAt(ahead);
}
