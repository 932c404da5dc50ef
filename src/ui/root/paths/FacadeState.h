#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/physics/Rays.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"

namespace UiRoot {

using LayerCallback = Engine::Callback<void(Engine::Node* node, int32_t layer)>;
using ShadersByName = Engine::Dictionary<std::string, Engine::Ref<Engine::Shader>>;

// The materials that draw UI without the depth test. They are forgotten at a reload.
struct DepthTestMaterials {
  struct Pair {
    Engine::Ref<Engine::Material> source, copy;
  };
  std::vector<Pair> ZTestMatPairs;
  Engine::Dictionary<std::string, Engine::Ref<Engine::Material>> FontZTestMatDic;  // by font name
  Engine::Ref<Engine::Material> Font_CloseZTest, Texture_CloseZTest, UGUI_CloseZTest;
};

// What a facade remembers. MVUINew and MVUI have one each, and both outlive a reload.
struct FacadeState {
  int32_t sErrorLevel = 0;
  LayerCallback SetLayerCb;  // hears of every SetLayer, after the whole subtree has changed
  std::vector<Engine::RayHit> raycastHits;
  ShadersByName AlphaClipShaderDict;
  DepthTestMaterials depthTest;

  void ResetUIZTest() { depthTest = {}; }
};

}  // namespace UiRoot

namespace MVUINew {
UiRoot::FacadeState& State();
}

namespace MVUI {
UiRoot::FacadeState& State();
}
