#pragma once

#include <vector>

#include "engine/media/ParticleSettings.h"

namespace Engine {

struct Particle {
  Vector3 position, velocity;  // in the space of the system's node
  Colour colour;
  float size = 0;
  float age = 0, lifetime = 0;
  float chance = 0;  // its random factor between two constants or curves
};

// The living particles of a system.
class ParticleCloud {
 public:
  const std::vector<Particle>& Particles() const { return m_particles; }
  void Clear();

  // Simulates from one time to another, in seconds since the start delay ended; before that nothing is emitted. `down`
  // is the direction of gravity. Long intervals are split into steps.
  void Run(const ParticleSettings& settings, Vector3 down, double from, double to, bool emits);

 private:
  void Move(const ParticleSettings& settings, Vector3 down, float seconds);
  void Emit(const ParticleSettings& settings, double from, double to);
  Particle Born(const ParticleSettings& settings, float time) const;

  std::vector<Particle> m_particles;
  double m_due = 0;  // the fraction of a particle carried over to the next emission
};

}  // namespace Engine
