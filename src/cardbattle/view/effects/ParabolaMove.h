#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// A throw that rises for half of `time` to `height` above the higher end, and falls as long as it takes from there.
// Without time or without gravity it ends at once.
class ParabolaPath {
 public:
  ParabolaPath(Engine::Vector3 start, Engine::Vector3 end, float time, float height);

  bool isClampStartEnd = false;

  Engine::Vector3 GetPosition(float t) const;
  Engine::Vector3 Position() const { return GetPosition(m_time); }
  float Time() const { return m_time; }
  void SetTime(float time);
  float TotalTime() const { return m_totalTime; }

 private:
  Engine::Vector3 m_start, m_end, m_velocityStart;
  float m_gravity = 0, m_totalTime = 0, m_time = 0;
};

// Flies its node along a parabola, and removes itself shortly after the landing.
class ParabolaMove final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ParabolaMove>& type);

  Engine::Vector3 TargetPosition;
  float height = 16, time = 2;
  bool isChangeAngle = true;
  Engine::Callback<void()> EndCallback, DestroyCallback;

  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override { DestroyCallback(); }

 private:
  void FaceAhead();

  std::optional<ParabolaPath> m_path;
};
