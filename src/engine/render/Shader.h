#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/render/PropertyValues.h"

namespace Engine {

// What a material is drawn by, as far as the game asks: which properties it reads, their defaults, its passes. It comes
// from a small text:
//
//   queue 3000
//   colour _Color 1 1 1 1
//   texture _MainTex
//   pass Shadow LightMode=ShadowPlanr
//
// Its name is its path below "Shaders/", unless a line "name" says another.
//
// A pass may bring a GLSL fragment function, between the lines "fragment" and "end" (docs/content.md). Without one the
// texture times the colour is drawn.
class Shader final : public Asset {
 public:
  struct Pass {
    std::string name;
    std::vector<std::pair<std::string, std::string>> tags;
    std::string fragment;
  };

  static void Describe(TypeInfo<Shader>& type);
  // By its whole name, among those that were loaded, then in the built-in resources. Null when there is none.
  static Shader* Find(std::string_view name);
  static Asset* Load(AssetFile file);

  const PropertyValues& Defaults() const { return m_defaults; }
  bool HasProperty(PropertyKey key) const;  // of a texture also its scale and offset
  int32_t RenderQueue() const { return m_renderQueue; }
  const std::vector<Pass>& Passes() const { return m_passes; }
  int32_t PassCount() const { return static_cast<int32_t>(m_passes.size()); }
  // The index of the pass with this light mode; -1 when there is none.
  int32_t FindPass(std::string_view lightMode) const;

 private:
  PropertyValues m_defaults;
  std::vector<Pass> m_passes;
  int32_t m_renderQueue = 2000;
};

// Shaders to warm up before they are needed. Each line of its file names one.
class ShaderCollection final : public Asset {
 public:
  static void Describe(TypeInfo<ShaderCollection>& type);
  static Asset* Load(AssetFile file);

  const std::vector<std::string>& ShaderNames() const { return m_shaderNames; }
  void WarmUp();
  bool IsWarmedUp() const { return m_isWarmedUp; }

 private:
  std::vector<std::string> m_shaderNames;
  bool m_isWarmedUp = false;
};

}  // namespace Engine
