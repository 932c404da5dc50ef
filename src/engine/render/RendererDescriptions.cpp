/*
 * Ties the members of the renderers and of the gradient types to the names by which type
 * descriptions know them. A Field is bound to the member itself, while a Property goes through a
 * getter and, where one is given, a setter, so the side effects of those functions come with it.
 * Each renderer names its base, which leads from the concrete kinds back to Renderer.
 */
#include "engine/render/EffectRenderers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

// Reading "material" or "materials" replaces shared materials by own copies, whereas
// "sharedMaterial" and "sharedMaterials" read without copying. Writing either single form fills
// the first slot. "isVisible" is uneven: it reads whether the renderer was seen in the current
// frame count, but writes the switch, so a written true may still read as false.
void Renderer::Describe(TypeInfo<Renderer>& type) {
  type.Base<Component>()
      .Field<&Renderer::m_materials>("sharedMaterials")
      .Field<&Renderer::m_sortingLayer>("sortingLayer")
      .Field<&Renderer::m_sortingOrder>("sortingOrder")
      .Field<&Renderer::m_lightmapIndex>("lightmapIndex")
      .Field<&Renderer::m_lightmapScaleOffset>("lightmapScaleOffset")
      .Property<&Renderer::SharedMaterial, &Renderer::SetSharedMaterial>("sharedMaterial")
      .Property<&Renderer::OwnMaterial, &Renderer::SetSharedMaterial>("material")
      .Property<&Renderer::OwnMaterials, &Renderer::SetSharedMaterials>("materials");
  type.Property<&Renderer::Block, &Renderer::SetBlock>("block")
      .Property<&Renderer::SortingLayerName, &Renderer::SetSortingLayerName>("sortingLayerName")
      .Property<&Renderer::WorldBounds>("bounds")
      .Property<&Renderer::IsVisible, &Renderer::SetVisible>("isVisible")
      .Method<&Renderer::Batch>("Batch");
}

void MeshRenderer::Describe(TypeInfo<MeshRenderer>& type) {
  type.Base<Renderer>()
      .Field<&MeshRenderer::m_mesh>("sharedMesh")
      .Property<&MeshRenderer::OwnMesh, &MeshRenderer::SetMesh>("mesh");
}

// The mesh and material names come from MeshRenderer and Renderer; just the bones are added here.
void SkinnedMeshRenderer::Describe(TypeInfo<SkinnedMeshRenderer>& type) {
  type.Base<MeshRenderer>()
      .Field<&SkinnedMeshRenderer::rootBone>("rootBone")
      .Field<&SkinnedMeshRenderer::bones>("bones");
}

// The size has two names: "drawnSize" is the bare member, while "size" runs Size and SetSize.
void SpriteRenderer::Describe(TypeInfo<SpriteRenderer>& type) {
  type.Base<Renderer>()
      .Field<&SpriteRenderer::m_sprite>("sprite")
      .Field<&SpriteRenderer::colour>("colour")
      .Field<&SpriteRenderer::flipX>("flipX")
      .Field<&SpriteRenderer::flipY>("flipY")
      .Field<&SpriteRenderer::m_drawMode>("drawMode")
      .Field<&SpriteRenderer::m_size>("drawnSize")
      .Property<&SpriteRenderer::Size, &SpriteRenderer::SetSize>("size");
}

void ColourKey::Describe(TypeInfo<ColourKey>& type) {
  type.Field<&ColourKey::colour>("colour").Field<&ColourKey::time>("time").Constructor<>();
}
void AlphaKey::Describe(TypeInfo<AlphaKey>& type) {
  type.Field<&AlphaKey::alpha>("alpha").Field<&AlphaKey::time>("time").Constructor<>();
}
// Colours and alphas are separate lists of keys, each key with a time of its own, so the two
// needn't change at the same moments.
void Gradient::Describe(TypeInfo<Gradient>& type) {
  type.Constructor<>()
      .Constructor<Colour, Colour>()
      .Field<&Gradient::mode>("mode")
      .Field<&Gradient::m_colours>("colourKeys")
      .Field<&Gradient::m_alphas>("alphaKeys")
      .Method<&Gradient::SetKeys>("SetKeys")
      .Method<&Gradient::At>("At");
}

// Common base of the line and trail descriptions below. The start and end colours are reached
// through accessors, next to the gradient itself.
void StripRenderer::Describe(TypeInfo<StripRenderer>& type) {
  type.Base<Renderer>()
      .Field<&StripRenderer::widthMultiplier>("widthMultiplier")
      .Field<&StripRenderer::m_gradient>("gradient")
      .Property<&StripRenderer::StartColour, &StripRenderer::SetStartColour>("startColour")
      .Property<&StripRenderer::EndColour, &StripRenderer::SetEndColour>("endColour");
}

// Accessors has no name of its own, unlike Property, and stands directly after the "points" field
// whose getter and setter it gives.
void LineRenderer::Describe(TypeInfo<LineRenderer>& type) {
  type.Base<StripRenderer>()
      .Field<&LineRenderer::m_points>("points")
      .Accessors<&LineRenderer::SharedPoints, &LineRenderer::SetPoints>()
      .Field<&LineRenderer::usesWorldSpace>("usesWorldSpace")
      .Field<&LineRenderer::isClosed>("isClosed")
      .Property<&LineRenderer::PointCount, &LineRenderer::SetPointCount>("pointCount")
      .Method<&LineRenderer::GetPoint>("GetPoint")
      .Method<&LineRenderer::SetPoint>("SetPoint");
}

void TrailRenderer::Describe(TypeInfo<TrailRenderer>& type) {
  type.Base<StripRenderer>().Field<&TrailRenderer::time>("time").Method<&TrailRenderer::Clear>("Clear");
}

void ParticleRenderer::Describe(TypeInfo<ParticleRenderer>& type) {
  type.Base<Renderer>();
  // The members are passed without text names, unlike in the Field calls above.
  DescribeFields<&ParticleRenderer::isStretched, &ParticleRenderer::lengthScale, &ParticleRenderer::velocityScale,
                 &ParticleRenderer::cameraVelocityScale>(type);
}

}  // namespace Engine
