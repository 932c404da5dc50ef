/*
 * Registers the particle types with the type information: their constructors, fields, methods and
 * properties, under the names by which they are found there. Each Describe function handles one
 * type and names its base where it has one. The lists are kept by hand, so a new member stays
 * unknown there until it is added.
 */
#include "engine/media/ParticleGraphic.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/Node.h"
#include "engine/values/Curve.h"
#include "engine/values/Fields.h"

namespace Engine {

void ParticleValue::Describe(TypeInfo<ParticleValue>& type) {
  // The float constructor has a default argument, which a list of argument types can't express, so
  // the form without arguments is registered separately.
  type.Constructor<>().Constructor<float>();
  DescribeFields<&ParticleValue::mode, &ParticleValue::constant, &ParticleValue::constantMin,
                 &ParticleValue::multiplier, &ParticleValue::curve, &ParticleValue::curveMin>(type);
  type.Method<&ParticleValue::At>("At").Method<&ParticleValue::Scale>("Scale");
}

void ParticlePush::Describe(TypeInfo<ParticlePush>& type) {
  DescribeFields<&ParticlePush::isOn, &ParticlePush::x, &ParticlePush::y, &ParticlePush::z>(type);
}

void ParticleShape::Describe(TypeInfo<ParticleShape>& type) {
  DescribeFields<&ParticleShape::angle, &ParticleShape::radius, &ParticleShape::length, &ParticleShape::scale>(type);
}

void ParticleSystem::Describe(TypeInfo<ParticleSystem>& type) {
  type.Base<Component>();
  // ParticleSettings has no Describe of its own, so its fields are listed here as if they were the
  // system's, followed by the three that the system declares itself.
  DescribeFields<&ParticleSystem::duration, &ParticleSystem::loop, &ParticleSystem::startDelay,
                 &ParticleSystem::startLifetime, &ParticleSystem::startSize, &ParticleSystem::startSpeed,
                 &ParticleSystem::gravity, &ParticleSystem::startColour, &ParticleSystem::maxParticles,
                 &ParticleSystem::emits, &ParticleSystem::emissionRate, &ParticleSystem::burst,
                 &ParticleSystem::velocity, &ParticleSystem::force, &ParticleSystem::shape, &ParticleSystem::hasTrails,
                 &ParticleSystem::playOnAwake, &ParticleSystem::playbackSpeed, &ParticleSystem::usesUnscaledTime>(type);
  type.Property<&ParticleSystem::IsPlaying>("isPlaying")
      .Property<&ParticleSystem::Time>("time")
      .Property<&ParticleSystem::ParticleCount>("particleCount");
  // A pointer to a method carries no default arguments, so each Defaults repeats those of the
  // header for the method before it; change both together. Simulate has three parameters and two
  // defaults, for the last two: the seconds have no default.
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

void ParticleGraphic::Describe(TypeInfo<ParticleGraphic>& type) {
  type.Base<Graphic>()
      .Field<&ParticleGraphic::scale>("scale")
      .Method<&ParticleGraphic::Refresh>("Refresh")
      .Property<&ParticleGraphic::Systems>("systems");
}

void ParticlePicture::Describe(TypeInfo<ParticlePicture>& type) {
  // The flag m_wasEmpty is left out, as it only serves the picture's own redrawing.
  type.Base<Graphic>().Field<&ParticlePicture::system>("system").Field<&ParticlePicture::owner>("owner");
}

}  // namespace Engine
