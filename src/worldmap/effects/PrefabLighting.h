#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/SceneSettings.h"

// A template cannot hold the lighting of a scene. These components carry it, and apply it whenever they are enabled.

namespace Engine {
class Renderer;
}

// Adds its lightmaps to those of the scene, and points its renderers at them there.
class PrefabLightmapData final : public Engine::Component {
 public:
  // Which baked light a part of the template has.
  struct RendererInfo {
    Engine::Ref<Engine::Renderer> renderer;
    int32_t lightmapIndex = 0;  // in m_Lightmaps
    Engine::Vector4 lightmapOffsetScale;

    static void Describe(Engine::TypeInfo<RendererInfo>& type);
  };

  static void Describe(Engine::TypeInfo<PrefabLightmapData>& type);

  std::vector<RendererInfo> m_RendererInfo;
  std::vector<Engine::Ref<Engine::Texture>> m_Lightmaps;

  void OnEnabled() override;

 private:
  std::vector<int32_t> JoinSceneLightmaps() const;  // the scene's index of each of m_Lightmaps
};

// The scene's fog. On the low resource level it stays off.
class PrefabSceneSettingsData final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<PrefabSceneSettingsData>& type);

  bool fog = false;
  Engine::Colour fogColor;
  float fogDensity = 0;
  Engine::FogMode fogMode = Engine::FogMode::Linear;
  float fogStartDistance = 0, fogEndDistance = 0;

  void OnCreated() override;
  void OnEnabled() override;
};
