/*
 * Each class here sets one thing on a renderer, on a material or for shaders in general, at the
 * moment its value is needed: once at the start, or again in each frame where it must hold or keep
 * up. RenderQueue asks for a renderer's own material, while LoadMaterial and ShaderUtil work on
 * the shared one.
 */
#include "worldmap/effects/RendererEffects.h"

#include <algorithm>

#include "assets/resources/ResMgr.h"
#include "engine/content/Resources.h"
#include "engine/device/Clock.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"

using Engine::Renderer;

namespace {

// The result tells whether there was a material to change, not whether the shader was found. The
// change shows on whatever else shares the material.
bool GiveBuiltInShader(const Renderer* renderer, std::string_view shader) {
  Engine::Material* material = renderer ? renderer->SharedMaterial() : nullptr;
  if (material) material->SetShader(Engine::Resources::Load<Engine::Shader>(shader));
  return material;
}

}  // namespace

void RenderQueue::OnStart() {
  for (Renderer* renderer : GetNode().GetAllBelow<Renderer>(true)) {
    if (Engine::Material* material = renderer->OwnMaterial()) material->SetRenderQueue(num);
  }
}

void LoadMaterial::OnCreated() {
  auto* renderer = GetNode().Get<Renderer>();
  // Without a renderer the manager isn't asked, and without a material the renderer keeps the one
  // it has.
  if (Engine::Material* material = renderer ? ResMgr::GetMaterial(materialName) : nullptr) {
    renderer->SetSharedMaterial(material);
  }
}

void SortLayerOrder::OnEnabled() {
  // Looked up at each enabling, so a renderer added while this was disabled is found.
  m_renderer = GetNode().Get<Renderer>();
}

void SortLayerOrder::OnLateFrame() {
  if (!m_renderer) return;
  m_renderer->SetSortingLayerName(layer);
  m_renderer->SetSortingOrder(order);
}

void ShaderSetGlobalVector::OnFrame() {
  const float time = use_real_time ? Engine::Clock::RealTime() : Engine::Clock::Time();
  // At a time of 60 the vector is (3, 60, 120, 180).
  Engine::ShaderGlobals::Values().SetVector("_RealTime", {time / 20, time, time * 2, time * 3});
}

bool ShaderUtil::FixDragonModel(Engine::Node* trans) {
  return trans && GiveBuiltInShader(trans->GetBelow<Engine::SkinnedMeshRenderer>(),
                                    "Shader/Dragon-shader/qim-Dragon-meterials05");
}

bool ShaderUtil::FixDragonFence(Engine::Node* trans) {
  if (!trans) return false;
  // Skinned renderers are mesh renderers, too, but they are the dragon's.
  const auto meshes = trans->GetAllBelow<Engine::MeshRenderer>();
  // The first mesh that isn't skinned counts as the fence; further ones are left alone.
  const auto fence =
      std::ranges::find_if(meshes, [](Renderer* mesh) { return !dynamic_cast<Engine::SkinnedMeshRenderer*>(mesh); });
  return fence != meshes.end() && GiveBuiltInShader(*fence, "Shader/Dragon-shader/qim-Dragon-scene01");
}
