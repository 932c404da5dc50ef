/*
 * Simulates living particles over a time interval. Run cuts the interval into short steps; in each
 * one Move ages, removes and pushes the existing particles, and then Emit adds new ones, so a
 * newborn first moves in the step after its birth. The fraction of a particle left over in m_due
 * links one emission to the next, and Clear drops it with the particles.
 */
#include "engine/media/ParticleCloud.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/values/Numbers.h"

namespace Engine {
namespace {

constexpr double kLongestStep = 0.05;
constexpr double kMostSteps = 200;
constexpr int32_t kMostParticles = 100000;  // whatever a file says

// How many loop passes begin in a time interval, its end excluded.
double Passes(const ParticleSettings& settings, double from, double to) {
  // Emit raises the start to 0 at least, so the single pass of a system that doesn't loop counts
  // just once, in the step that leaves time 0.
  if (!settings.loop || settings.duration <= 0) return from <= 0 && to > 0;
  // With a duration of 5, the step from 4.98 to 5.03 gives 2 - 1 = 1 pass. A step that ends at
  // exactly 5 gives none, and the next one counts it.
  return std::ceil(to / settings.duration) - std::ceil(from / settings.duration);
}

}  // namespace

void ParticleCloud::Clear() {
  m_particles.clear();
  m_due = 0;
}

void ParticleCloud::Run(const ParticleSettings& settings, Vector3 down, double from, double to, bool emits) {
  // Particles born before this time are dead by now.
  const double oldest = to - std::max(settings.startLifetime.Largest(), 0.0f);
  // After a long jump only the last lifetime matters: with lifetimes up to 5, a jump of 1000
  // seconds simulates the last 5.
  if (from < oldest) {
    Clear();
    from = oldest;
  }
  // An interval of 0.12 seconds becomes 3 steps of 0.04. Beyond 10 seconds the number stays at 200
  // and the steps grow instead.
  const double steps = std::max(1.0, std::min(kMostSteps, std::ceil((to - from) / kLongestStep)));
  const double step = (to - from) / steps;
  for (int i = 0; i < steps; ++i) {
    Move(settings, down, static_cast<float>(step));
    if (emits) Emit(settings, from + step * i, from + step * (i + 1));
  }
}

void ParticleCloud::Move(const ParticleSettings& settings, Vector3 down, float seconds) {
  for (Particle& particle : m_particles) particle.age += seconds;
  // Removal must come before the division by lifetime below: whatever survives has a lifetime
  // above its age, so it is not zero and the quotient stays within the curve.
  std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  for (Particle& particle : m_particles) {
    const float time = particle.age / particle.lifetime;
    const Vector3 fall = down * settings.gravity.At(time, particle.chance);
    particle.velocity = particle.velocity + (fall + settings.force.At(time, particle.chance)) * seconds;
    // The velocity setting shifts the position without being added to the particle's own velocity,
    // whereas fall and force accumulate there.
    particle.position = particle.position + (particle.velocity + settings.velocity.At(time, particle.chance)) * seconds;
  }
}

void ParticleCloud::Emit(const ParticleSettings& settings, double from, double to) {
  const double end = settings.loop ? to : std::min<double>(to, settings.duration);
  const double begin = std::max(from, 0.0);
  if (end <= begin) return;
  // At 10 particles a second, steps of 0.04 add 0.4 each: the third reaches 1.2, one particle is
  // born and 0.2 remains.
  m_due += std::max(settings.emissionRate, 0.0f) * (end - begin) + settings.burst * Passes(settings, begin, end);
  const float time =
      settings.duration > 0 ? static_cast<float>(std::fmod(end, settings.duration) / settings.duration) : 0;
  for (; m_due >= 1; m_due -= 1) {
    if (m_particles.size() >= static_cast<size_t>(std::clamp(settings.maxParticles, 0, kMostParticles))) {
      // What finds no room is forgotten, or it would all burst out once older particles die.
      m_due = 0;
      return;
    }
    m_particles.push_back(Born(settings, time));
  }
}

Particle ParticleCloud::Born(const ParticleSettings& settings, float time) const {
  Random& random = Random::Shared();
  Particle particle;
  // One draw serves lifetime, size, speed and later the pushes, so a particle sits at the same
  // point of all these ranges.
  particle.chance = random.Between(0.0f, 1.0f);
  particle.lifetime = settings.startLifetime.At(time, particle.chance);
  particle.size = settings.startSize.At(time, particle.chance);
  particle.colour = settings.startColour;

  // The further from the middle of the base, the more it leans outwards.
  const Vector2 place = random.InUnitCircle();
  // With an angle of 25 degrees, a particle born halfway out leans by 12.5.
  const float lean = settings.shape.angle * place.Length() * std::numbers::pi_v<float> / 180;
  const Vector2 outwards = place.Normalized() * std::sin(lean);
  const Vector3 direction(outwards.x, outwards.y, std::cos(lean));
  const Vector3 start =
      Vector3(place * settings.shape.radius) + direction * random.Between(0.0f, settings.shape.length);
  particle.position = Vector3::Scale(start, settings.shape.scale);
  particle.velocity = direction * settings.startSpeed.At(time, particle.chance);
  return particle;
}

}  // namespace Engine
