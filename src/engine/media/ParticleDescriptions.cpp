#include "engine/media/ParticleSystem.h"
#include "engine/values/Curve.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void ParticleValue::Describe(TypeInfo<ParticleValue>& type) {
  type.Constructor<>()
      .Constructor<float>()
      .Field<&ParticleValue::mode>("mode")
      .Field<&ParticleValue::constant>("constant")
      .Field<&ParticleValue::constantMin>("constantMin")
      .Field<&ParticleValue::multiplier>("multiplier")
      .Field<&ParticleValue::curve>("curve")
      .Field<&ParticleValue::curveMin>("curveMin")
      .Method<&ParticleValue::At>("At")
      .Method<&ParticleValue::Scale>("Scale");
}

void ParticlePush::Describe(TypeInfo<ParticlePush>& type) {
  type.Field<&ParticlePush::isOn>("isOn")
      .Field<&ParticlePush::x>("x")
      .Field<&ParticlePush::y>("y")
      .Field<&ParticlePush::z>("z");
}

void ParticleShape::Describe(TypeInfo<ParticleShape>& type) {
  type.Field<&ParticleShape::angle>("angle")
      .Field<&ParticleShape::radius>("radius")
      .Field<&ParticleShape::length>("length")
      .Field<&ParticleShape::scale>("scale");
}

void ParticleSystem::Describe(TypeInfo<ParticleSystem>& type) {
  type.Base<Component>()
      .Field<&ParticleSystem::duration>("duration")
      .Field<&ParticleSystem::loop>("loop")
      .Field<&ParticleSystem::startDelay>("startDelay")
      .Field<&ParticleSystem::startLifetime>("startLifetime")
      .Field<&ParticleSystem::startSize>("startSize")
      .Field<&ParticleSystem::startSpeed>("startSpeed")
      .Field<&ParticleSystem::gravity>("gravity")
      .Field<&ParticleSystem::startColour>("startColour")
      .Field<&ParticleSystem::maxParticles>("maxParticles")
      .Field<&ParticleSystem::emits>("emits")
      .Field<&ParticleSystem::emissionRate>("emissionRate")
      .Field<&ParticleSystem::burst>("burst");
  type.Field<&ParticleSystem::velocity>("velocity")
      .Field<&ParticleSystem::force>("force")
      .Field<&ParticleSystem::shape>("shape")
      .Field<&ParticleSystem::hasTrails>("hasTrails")
      .Field<&ParticleSystem::playOnAwake>("playOnAwake")
      .Field<&ParticleSystem::playbackSpeed>("playbackSpeed")
      .Field<&ParticleSystem::usesUnscaledTime>("usesUnscaledTime")
      .Property<&ParticleSystem::IsPlaying>("isPlaying")
      .Property<&ParticleSystem::Time>("time")
      .Property<&ParticleSystem::ParticleCount>("particleCount");
  type.Method<&ParticleSystem::Play>("Play")
      .Defaults(true)
      .Method<&ParticleSystem::Pause>("Pause")
      .Defaults(true)
      .Method<&ParticleSystem::Stop>("Stop")
      .Defaults(true)
      .Method<&ParticleSystem::Clear>("Clear")
      .Defaults(true)
      .Method<&ParticleSystem::Simulate>("Simulate")
      .Defaults(true, true)
      .Method<&ParticleSystem::Scale>("Scale");
}

}  // namespace Engine
