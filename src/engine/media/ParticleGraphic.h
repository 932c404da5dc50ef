#pragma once

#include <vector>

#include "engine/canvas/Graphic.h"

namespace Engine {

class ParticleSystem;

// Shows the particle systems below its node as a part of the canvas, where they lie between the other graphics. Each
// system has a material of its own, so it gets a graphic of its own, on a node made for it; its renderer is not used.
class ParticleGraphic final : public Graphic {
 public:
  static constexpr const char* kPictureName = "UIParticleRenderer";  // of those nodes
  static void Describe(TypeInfo<ParticleGraphic>& type);

  float scale = 1;  // effects made for the scene are tiny in a canvas

  // Looks for the systems anew; hidden ones are found, too.
  void Refresh();
  std::vector<ParticleSystem*> Systems() const;

  void OnEnabled() override;

 protected:
  void BuildMesh(MeshBuilder&) override {}
};

// The graphic for one particle system.
class ParticlePicture final : public Graphic {
 public:
  static void Describe(TypeInfo<ParticlePicture>& type);
  Ref<ParticleSystem> system;
  Ref<ParticleGraphic> owner;
  Texture* MainTexture() const override;
  void OnLateFrame() override;

 protected:
  void BuildMesh(MeshBuilder& builder) override;

 private:
  bool m_wasEmpty = true;
};

}  // namespace Engine
