#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Animator;
class ParticleSystem;
}  // namespace Engine

// Runs the particle systems and animators below its node at one speed, on game time or on unscaled time. Disabling it
// puts them and its own settings back to normal.
class ParticleSystemUnscaledTime final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ParticleSystemUnscaledTime>& type);

  float Speed() const { return m_speed; }
  void SetSpeed(float speed);
  bool UseUnscaledTime() const { return m_use_unscaled_time; }
  void SetUseUnscaledTime(bool unscaled);

  void Reset();
  void Refresh();
  void OnNcAttachPrefabCreateGameObject(Engine::Node& createObj);  // takes a node in that was attached later

  void OnCreated() override { Collect(GetNode()); }
  void OnEnabled() override { Refresh(); }
  void OnDisabled() override { Reset(); }

 private:
  void Collect(const Engine::Node& node);

  float m_speed = 1;
  bool m_use_unscaled_time = false;
  std::vector<Engine::Ref<Engine::ParticleSystem>> m_particles;
  std::vector<Engine::Ref<Engine::Animator>> m_animators;
};
