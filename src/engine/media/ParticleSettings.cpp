/*
 * Evaluates the pushes and resizes an effect's settings in place. Lifetimes, delay and emission
 * stay as they are, so a resized effect keeps its timing.
 */
#include "engine/media/ParticleSettings.h"

namespace Engine {

Vector3 ParticlePush::At(float time, float chance) const {
  // The axes share one chance, so they vary together and not independently.
  return isOn ? Vector3(x.At(time, chance), y.At(time, chance), z.At(time, chance)) : Vector3();
}

void ParticlePush::Scale(float ratio) {
  for (ParticleValue* axis : {&x, &y, &z}) axis->Scale(ratio);
}

void ParticleShape::Scale(float ratio) {
  angle *= ratio;
  radius *= ratio;
  length *= ratio;
  scale = scale * ratio;
}

void ParticleSettings::Scale(float ratio) {
  for (ParticleValue* value : {&startSize, &startSpeed, &gravity}) value->Scale(ratio);
  velocity.Scale(ratio);
  force.Scale(ratio);
  shape.Scale(ratio);
}

}  // namespace Engine
