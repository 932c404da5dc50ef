#pragma once

#include "engine/scene/Node.h"

namespace Engine {
class Material;
}

// What the widgets of this folder share.
namespace MavoGame {

enum class eShaderRes;

// A widget's own material, made at its first use from one of ShaderMgr's shaders.
class LookMaterial {
 public:
  explicit LookMaterial(eShaderRes shader) : m_shader(shader) {}

  Engine::Material* Make();  // null while the shader is not loaded
  Engine::Material* Made() const;
  void Destroy();

 private:
  eShaderRes m_shader;
  Engine::Ref<Engine::Material> m_material;
};

// Through a canvas group on the node, which is added when missing.
void SetTakesPointerHits(Engine::Node& node, bool takesHits);

}  // namespace MavoGame
