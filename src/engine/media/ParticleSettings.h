#pragma once

#include <cstdint>

#include "engine/media/ParticleValue.h"
#include "engine/values/Vectors.h"

namespace Engine {

// What pushes the particles along the axes of their node while they live.
struct ParticlePush {
  bool isOn = false;
  ParticleValue x, y, z;
  Vector3 At(float time, float chance) const;
  void Scale(float ratio);
  static void Describe(TypeInfo<ParticlePush>& type);
};

// The cone, or a part of it, in which particles are born. It opens along the node's forward axis.
struct ParticleShape {
  float angle = 25;  // degrees between its axis and its side
  float radius = 1;  // of its base
  float length = 0;  // how far from the base particles may be born
  Vector3 scale{1, 1, 1};
  void Scale(float ratio);
  static void Describe(TypeInfo<ParticleShape>& type);
};

// How the particles of one system are born, look and move. Curves run over the system's duration, those of the gravity
// and the two pushes over the life of each particle.
struct ParticleSettings {
  float duration = 5;  // of one pass
  // Begins again after each pass.
  bool loop = true;
  // Seconds before the first particle.
  ParticleValue startDelay = 0;
  // For how many seconds a particle lives.
  ParticleValue startLifetime = 5;
  // How large a particle is born, in units.
  ParticleValue startSize = 1;
  // How fast it is born, in units a second.
  ParticleValue startSpeed = 5;
  // How strongly the particles fall: 1 as everything on earth, 0 not at all. A curve runs over each particle's life.
  ParticleValue gravity = 0;
  // The colour of the particles that are born from now on.
  Colour startColour{1, 1, 1, 1};
  // The most particles at once.
  int32_t maxParticles = 1000;

  // Particles are born; off, the others live on.
  bool emits = true;
  float emissionRate = 10;  // particles a second
  int32_t burst = 0;        // particles at the beginning of each pass

  // What moves the particles, and what makes them faster or slower, along the node's axes.
  ParticlePush velocity, force;
  // Where particles are born and in which direction they fly.
  ParticleShape shape;
  // Marks a system whose particles leave a line behind. No line is drawn, but reused battle effects begin without their
  // old particles.
  bool hasTrails = false;

  // Makes all of it larger and, unlike the node's scale, widens the angle of the shape: effects are made for that.
  void Scale(float ratio);
};

}  // namespace Engine
