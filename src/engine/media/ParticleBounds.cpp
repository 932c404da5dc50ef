// How far an effect reaches. The renderer knows no particles, so this stands beside them.

#include <algorithm>
#include <cmath>

#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/Node.h"

namespace Engine {

Bounds ParticleRenderer::WorldBounds() const {
  const Node& node = GetNode();
  const auto* system = node.Get<ParticleSystem>();
  if (!system || system->Particles().empty()) return {node.Position(), {}};
  const float scale = std::abs(node.Scale().x);
  std::optional<Bounds> bounds;
  for (const Particle& particle : system->Particles()) {
    const float size = std::abs(particle.size) * scale;
    const float length = isStretched ? size * std::abs(lengthScale) +
                                           node.DirectionToWorld(particle.velocity).Length() * std::abs(velocityScale)
                                     : size;
    const float reach = (std::max(length, size) + size) / 2;  // whichever way it turns
    const Bounds box{node.ToWorld(particle.position), {reach, reach, reach}};
    bounds ? bounds->Include(box) : void(bounds = box);
  }
  return *bounds;
}

}  // namespace Engine
