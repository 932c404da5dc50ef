#pragma once

#include "engine/canvas/MeshBuilder.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Base of the components that change the mesh of the graphic on their node. Several do it in their order on the node,
// while they are enabled. Derived classes that override a hook call the one of this class, too.
class MeshEffect : public Component {
 public:
  static void Describe(TypeInfo<MeshEffect>& type);

  virtual void ChangeMesh(MeshBuilder& builder) = 0;

  void OnEnabled() override { MarkGraphic(); }
  void OnDisabled() override { MarkGraphic(); }

 protected:
  // Marks the graphic's mesh dirty.
  void MarkGraphic() const;
};

}  // namespace Engine
