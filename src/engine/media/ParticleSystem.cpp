/*
 * Controls when a particle system plays and feeds elapsed time to its cloud. Play, Pause, Stop and
 * Simulate only switch the state and, where needed, restart the clock; Move and Simulate both go
 * through Advance, which runs the cloud and ends a system that doesn't loop. The clock m_time
 * includes the start delay, while the cloud gets times with the delay taken off.
 */
#include "engine/media/ParticleSystem.h"

#include <algorithm>

#include "engine/render/EffectRenderers.h"
#include "engine/scene/Moment.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/Numbers.h"

namespace Engine {

constexpr float kGravity = 9.81f;  // metres per square second

template <class Action>
void ParticleSystem::ForAll(bool withChildren, const Action& act) {
  ReusableList<ParticleSystem> below;
  if (withChildren) {
    for (const Node* child : GetNode().Children()) child->GetAllBelow(*below);
  }
  act(*this);
  for (ParticleSystem* system : below) act(*system);
}

void ParticleSystem::Play(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) {
    // Only a stopped system goes back to time 0; a paused one resumes. Particles that outlived a
    // Stop remain, as Restart doesn't clear the cloud.
    if (system.m_state == State::Stopped) system.Restart();
    system.m_state = State::Playing;
  });
}

void ParticleSystem::Pause(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) {
    if (system.IsPlaying()) system.m_state = State::Paused;
  });
}

void ParticleSystem::Stop(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) { system.m_state = State::Stopped; });
}

void ParticleSystem::Clear(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) { system.m_cloud.Clear(); });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart) {
  ForAll(withChildren, [&](ParticleSystem& system) {
    if (restart) {
      system.m_cloud.Clear();
      system.Restart();
    }
    // A stopped system cannot resume, so it restarts.
    if (restart || system.m_state != State::Stopped) system.m_state = State::Paused;
    // Without a restart, a stopped system is still stopped here, so its old particles move on but
    // none are born.
    system.Advance(seconds);
  });
}

float ParticleSystem::Time() const {
  return static_cast<float>(std::max(m_time - m_delay, 0.0));
}

void ParticleSystem::Scale(float ratio) {
  ParticleSettings::Scale(ratio);
  if (auto* renderer = GetNode().Get<ParticleRenderer>(); renderer && renderer->isStretched) {
    renderer->lengthScale *= ratio;
    renderer->cameraVelocityScale *= ratio;
    renderer->velocityScale *= ratio;
  }
  m_cloud.Clear();
}

void ParticleSystem::Restart() {
  m_time = 0;
  // The delay is drawn once for each start and then stays fixed, because every time given to the
  // cloud is measured from its end.
  m_delay = startDelay.At(0, Random::Shared().Between(0.0f, 1.0f));
}

void ParticleSystem::OnEnabled() {
  AnimatedComponent::OnEnabled();
  // Systems further down are left out, since each decides by its own playOnAwake.
  if (playOnAwake && m_state == State::Stopped) Play(false);
}

void ParticleSystem::OnDisabled() {
  AnimatedComponent::OnDisabled();
  m_state = State::Stopped;
  m_cloud.Clear();
}

void ParticleSystem::Move(const FrameTimes& times) {
  // A stopped system keeps moving until its last particle is gone.
  if (m_state == State::Paused || (m_state == State::Stopped && Particles().empty())) return;
  Advance((usesUnscaledTime ? times.unscaled : times.game) * playbackSpeed);
}

void ParticleSystem::Advance(double seconds) {
  // Written as a negation so that NaN is turned away along with zero and negative times.
  if (!(seconds > 0)) return;
  // Negative during the delay: with a delay of 2, a step from 1.98 to 2.03 reaches the cloud as
  // -0.02 to 0.03, and emission begins at 0.
  const double before = m_time - m_delay;
  m_time += seconds;
  // Particles live in the node's space, so gravity is converted at each step and keeps pointing
  // down in the world when the node turns.
  const Vector3 down = GetNode().DirectionToLocal({0, -kGravity, 0});
  m_cloud.Run(*this, down, before, m_time - m_delay, emits && m_state != State::Stopped);
  // With a delay of 1, a duration of 5 and lifetimes up to 5, the system ends at 11 seconds.
  if (!loop && HasCome(double{m_delay} + duration + std::max(startLifetime.Largest(), 0.0f), m_time)) {
    m_state = State::Stopped;
    m_cloud.Clear();
  }
}

}  // namespace Engine
