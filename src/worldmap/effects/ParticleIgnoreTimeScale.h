#pragma once

#include <optional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class ParticleSystem;
}

// Advances the particle systems below its node by real time, whatever the time scale is.
class ParticleIgnoreTimeScale final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ParticleIgnoreTimeScale>& type);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  std::optional<double> m_lastTime;  // none before the first frame after it was shown
  std::vector<Engine::Ref<Engine::ParticleSystem>> m_particles;
};
