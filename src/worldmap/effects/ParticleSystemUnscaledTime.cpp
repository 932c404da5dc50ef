/*
 * Two lists hold the particle systems and animators found below the node, and each setter stores
 * its value before writing it to both. The lists are filled when the component is created, so that
 * enabling it can write the stored settings to them. Null entries are skipped.
 */
#include "worldmap/effects/ParticleSystemUnscaledTime.h"

#include "engine/animation/Animator.h"
#include "engine/media/ParticleSystem.h"
#include "engine/scene/Node.h"

void ParticleSystemUnscaledTime::SetSpeed(float speed) {
  m_speed = speed;
  for (Engine::ParticleSystem* system : m_particles) {
    if (system) system->playbackSpeed = speed;
  }
  for (Engine::Animator* animator : m_animators) {
    if (animator) animator->speed = speed;
  }
}

void ParticleSystemUnscaledTime::SetUseUnscaledTime(bool unscaled) {
  using Mode = Engine::AnimatorUpdateMode;
  m_use_unscaled_time = unscaled;
  for (Engine::ParticleSystem* system : m_particles) {
    if (system) system->usesUnscaledTime = unscaled;
  }
  for (Engine::Animator* animator : m_animators) {
    if (animator) animator->updateMode = unscaled ? Mode::Unscaled : Mode::Normal;
  }
}

// This goes through the setters and so overwrites the stored values: after disabling and enabling,
// everything runs at speed 1 on game time.
void ParticleSystemUnscaledTime::Reset() {
  SetSpeed(1);
  SetUseUnscaledTime(false);
}

void ParticleSystemUnscaledTime::Refresh() {
  SetSpeed(m_speed);
  SetUseUnscaledTime(m_use_unscaled_time);
}

void ParticleSystemUnscaledTime::OnNcAttachPrefabCreateGameObject(Engine::Node& createObj) {
  // Collect appends, so a node handed in twice is listed twice, which only repeats the same
  // writes.
  Collect(createObj);
  Refresh();
}

void ParticleSystemUnscaledTime::Collect(const Engine::Node& node) {
  for (auto* system : node.GetAllBelow<Engine::ParticleSystem>()) m_particles.emplace_back(system);
  for (auto* animator : node.GetAllBelow<Engine::Animator>()) m_animators.emplace_back(animator);
}
