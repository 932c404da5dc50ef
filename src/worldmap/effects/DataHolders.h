#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/controls/Button.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"

// Classes without behaviour. Content stores values in them, for the scripts or for the artists' tools.

// Names shaders that scripts may prepare before they are needed.
class WarmShader final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<WarmShader>& type);

  Engine::Ref<Engine::ShaderCollection> shader_variants;
};

// Names a sorting layer and order for the scripts.
class SortLayerOrderSetting final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<SortLayerOrderSetting>& type);

  bool IsAbsolute = false;
  int32_t Layer = 0, Order = 0;
};

// Names what the artists' grass tool uses.
class GrassPainterConfig final : public Engine::Asset {
 public:
  static void Describe(Engine::TypeInfo<GrassPainterConfig>& type);

  std::vector<Engine::Ref<Engine::Material>> grassPresets;
  Engine::Ref<Engine::Mesh> grassQuad;
};

// Names the parts of the artists' scene for animations.
class Animatior2DSceneScript final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<Animatior2DSceneScript>& type);

  Engine::Ref<Engine::Node> show, characterpath, Prefab_Content, Animationclip_Content;
  Engine::Ref<Engine::Button> P_button, A_button;
  std::string path;
};
