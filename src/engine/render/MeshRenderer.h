#pragma once

#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace Engine {

// Shows a mesh. Reading its own mesh copies the shared one for this renderer alone.
class MeshRenderer : public Renderer {
 public:
  static void Describe(TypeInfo<MeshRenderer>& type);

  // The mesh that it shows, which others may share.
  Mesh* SharedMesh() const { return m_mesh; }
  void SetMesh(Mesh* mesh) { m_mesh = mesh; }
  Mesh* OwnMesh();
  Bounds LocalBounds() const override;
  void OnCreated() override;

 protected:
  void AtDestruction() override;
  const Material* DefaultMaterial() const override { return Material::DefaultOfMeshes(); }

 private:
  Ref<Mesh> m_mesh, m_ownMesh;
};

// A mesh that follows bones. The bones are only stored: no skinning is computed.
class SkinnedMeshRenderer final : public MeshRenderer {
 public:
  static void Describe(TypeInfo<SkinnedMeshRenderer>& type);

  Ref<Node> rootBone;
  std::vector<Ref<Node>> bones;
};

}  // namespace Engine
