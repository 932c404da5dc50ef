/*
 * Lighting that came with a template is written into the current scene settings when its component
 * is enabled. For lightmaps, the textures are first joined to the scene's list, and the indices
 * found there then replace the template's own on each renderer. Fog is simply copied, after
 * OnCreated may have turned it off.
 */
#include "worldmap/effects/PrefabLighting.h"

#include <algorithm>
#include <string>

#include "assets/resources/ResMgr.h"
#include "engine/device/ContentMistakes.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"

using Engine::Lightmap;

std::vector<int32_t> PrefabLightmapData::JoinSceneLightmaps() const {
  std::vector<Lightmap>& scene = Engine::SceneSettings::current.lightmaps;
  std::erase_if(scene, [](const Lightmap& lightmap) { return !lightmap.colour; });
  // Only the entries from before the loop are searched. If the scene has A and B and this has B
  // and C, B is found at 1 and C is added at 2, so a renderer with index 1 gets 2.
  const auto known = std::ssize(scene);
  std::vector<int32_t> indices;
  for (Engine::Texture* texture : m_Lightmaps) {
    const auto hasTexture = [&](const Lightmap& lightmap) { return lightmap.colour.Get() == texture; };
    auto index = std::find_if(scene.begin(), scene.begin() + known, hasTexture) - scene.begin();
    if (index == known) {
      index = std::ssize(scene);
      scene.emplace_back().colour = texture;
    }
    indices.push_back(static_cast<int32_t>(index));
  }
  return indices;
}

void PrefabLightmapData::OnEnabled() {
  if (m_RendererInfo.empty()) return;
  const std::vector<int32_t> indices = JoinSceneLightmaps();
  for (const RendererInfo& info : m_RendererInfo) {
    if (!info.renderer) continue;
    if (info.lightmapIndex < 0 || info.lightmapIndex >= std::ssize(indices)) {
      Engine::ReportMistake("PrefabLightmapData: " + GetNode().Name() + " has no lightmap " +
                            std::to_string(info.lightmapIndex));
      continue;
    }
    info.renderer->SetLightmapIndex(indices[static_cast<size_t>(info.lightmapIndex)]);
    info.renderer->SetLightmapScaleOffset(info.lightmapOffsetScale);
  }
}

void PrefabSceneSettingsData::OnCreated() {
  // The level is asked for only once ResMgr is initialised; before that, fog keeps its setting.
  if (ResMgr::m_has_init && ResMgr::IsLowProfileDevice()) fog = false;
}

void PrefabSceneSettingsData::OnEnabled() {
  Engine::SceneSettings& scene = Engine::SceneSettings::current;
  scene.fog = fog;
  scene.fogColour = fogColor;
  scene.fogDensity = fogDensity;
  scene.fogMode = fogMode;
  scene.fogStart = fogStartDistance;
  scene.fogEnd = fogEndDistance;
}
