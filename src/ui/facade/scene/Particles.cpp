/*
 * Walks the particle systems of a subtree to seek, stop or resize them, and passes sorting and
 * model hiding on to MVUILayerAdapter. Seeking and resizing reach hidden systems as well, while
 * stopping takes only the active ones.
 */
#include "ui/facade/scene/Particles.h"

#include "engine/kit/KitRoot.h"
#include "engine/media/ParticleSystem.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"

using Engine::Node;
using Engine::ParticleSystem;
using UiRoot::ForEach;
using UiRoot::Scope;

namespace UiFacade {

void SeekParticles(Node& node, float progress) {
  ForEach<ParticleSystem>(node, Scope::All, [&](ParticleSystem& particles) {
    particles.startDelay = 0;
    // With a duration of 4 and a progress of 0.25, the system is simulated to 1 and plays on from
    // there.
    particles.Simulate(particles.duration * progress, false);
    particles.Play(false);
  });
}

void StopParticles(Node& node) {
  ForEach<ParticleSystem>(node, Scope::Active, [](ParticleSystem& particles) {
    particles.Stop(false);
    particles.Clear(false);
  });
}

void FitParticlesToKitRoot(Node& node) {
  const Engine::KitRoot* root = Engine::KitRoot::Of(&node);
  if (!root) return;
  // A manual height of 720 against an active height of 960 gives 0.75. It scales the present start
  // size, so a second call scales again.
  const float ratio = static_cast<float>(root->ManualHeight()) / static_cast<float>(root->ActiveHeight());
  ForEach<ParticleSystem>(node, Scope::All, [&](ParticleSystem& particles) {
    particles.startSize.Scale(ratio);
    particles.Play(false);
  });
}

void SortEffectWithWindow(Node& node, int32_t overrideOrder) {
  MVUILayerAdapter::AdaptEffect(&node, overrideOrder);
}

void OffsetEffectOrders(Node& node, int32_t offset) {
  MVUILayerAdapter::AdaptEffectChildrenOffsetOrder(&node, offset);
}

void HideModelWithWindow(Node& node) {
  MVUILayerAdapter::AdaptModelTrans(&node);
}

}  // namespace UiFacade
