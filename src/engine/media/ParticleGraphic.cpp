/*
 * Draws particle systems as flat quads in a canvas. Refresh gives each system that has a renderer
 * a picture on a child node, and does so anew whenever the graphic is enabled. From then on each
 * picture marks its geometry while there are particles, and BuildMesh turns them into quads using
 * the owner's scale and colour.
 */
#include "engine/media/ParticleGraphic.h"

#include <array>

#include "engine/canvas/MeshBuilder.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Rectangles.h"

namespace Engine {

void ParticleGraphic::OnEnabled() {
  Graphic::OnEnabled();
  Refresh();
}

void ParticleGraphic::Refresh() {
  // A copy of the node has graphics for the original's systems.
  for (Node* child : std::vector<Node*>(GetNode().Children())) {
    // The loop runs over a copy of the list, since destroying a child can change the original.
    if (child->Name() == kPictureName) DestroyNow(child);
  }
  for (ParticleSystem* system : GetNode().GetAllBelow<ParticleSystem>(true)) {
    auto* renderer = system->GetNode().Get<ParticleRenderer>();
    if (!renderer) continue;
    // Otherwise the effect would also appear in the scene. The disabled renderer still supplies
    // the material below.
    renderer->SetEnabled(false);
    auto* picture = Node::Make(kPictureName, &GetNode())->Add<ParticlePicture>();
    picture->system = system;
    picture->owner = this;
    picture->SetTakesHits(false);
    picture->SetMaterial(renderer->SharedMaterial());
  }
}

std::vector<ParticleSystem*> ParticleGraphic::Systems() const {
  std::vector<ParticleSystem*> systems;
  for (const ParticlePicture* picture : GetNode().GetAllBelow<ParticlePicture>(true)) {
    // Another ParticleGraphic further down has pictures too, which name it as their owner and are
    // passed over.
    if (picture->owner == this && picture->system) systems.push_back(picture->system);
  }
  return systems;
}

Texture* ParticlePicture::MainTexture() const {
  return GetMaterial()->MainTexture();
}

void ParticlePicture::OnLateFrame() {
  const bool isEmpty = !system || system->Particles().empty();
  // The first empty frame still marks the geometry, so that the last quads vanish; further empty
  // frames cost no rebuilding.
  if (!isEmpty || !m_wasEmpty) MarkGeometry();
  m_wasEmpty = isEmpty;
}

void ParticlePicture::BuildMesh(MeshBuilder& builder) {
  if (!system || !owner || !owner->IsEnabled()) return;
  const Node& source = system->GetNode();
  const float own = GetNode().Scale().x;
  // Dividing by the picture's own scale cancels it out: with an owner scale of 100, a source scale
  // of 1 and an own scale of 0.5 the factor is 200, so a particle of size 0.1 gets a quad 20 local
  // units wide.
  const float size = own == 0 ? 0 : owner->scale * source.Scale().x / own;
  const std::array<Vector2, 4> places = CornersOf({0, 0, 1, 1});
  for (const Particle& particle : system->Particles()) {
    const Vector3 middle = GetNode().ToLocal(source.ToWorld(particle.position * owner->scale));
    std::array<CanvasVertex, 4> corners;
    for (size_t i = 0; i < corners.size(); ++i) {
      corners[i].position = middle + Vector3((places[i] - Vector2(0.5, 0.5)) * (particle.size * size));
      corners[i].texture = places[i];
      corners[i].colour = particle.colour * owner->GetColour();
    }
    builder.AddQuad(corners);
  }
}

}  // namespace Engine
