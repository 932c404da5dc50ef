#include "worldmap/effects/ParticleIgnoreTimeScale.h"

#include <utility>

#include "engine/device/Clock.h"
#include "engine/media/ParticleSystem.h"
#include "engine/scene/Node.h"

void ParticleIgnoreTimeScale::OnCreated() {
  const std::vector<Engine::ParticleSystem*> systems = GetNode().GetAllBelow<Engine::ParticleSystem>();
  m_particles.assign(systems.begin(), systems.end());
}

// The time while it was hidden doesn't count.
void ParticleIgnoreTimeScale::OnEnabled() {
  m_lastTime.reset();
}

void ParticleIgnoreTimeScale::OnFrame() {
  const double now = Engine::Clock::AwakeTime();
  const auto seconds = static_cast<float>(now - std::exchange(m_lastTime, now).value_or(now));
  for (Engine::ParticleSystem* system : m_particles) {
    // Without its children: they are in the list themselves, and would run twice.
    if (system) system->Simulate(seconds, false, false);
  }
}
