/*
 * Looks up the name of each material's shader and puts the shader found in its place, for the
 * renderers or the graphics below a node. A name that isn't found leaves the material's shader as
 * it was.
 */
#include "fightgame/client/story/LocalShaders.h"

#include "engine/device/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"

namespace MavoGame {
namespace {

// False means that the material has no shader at all; a name that isn't found still gives true.
bool RebindShaderOf(Engine::Material& material) {
  const Engine::Shader* own = material.GetShader();
  if (!own) return false;
  // Read before the exchange and written back after it, so the drawing order stays whatever the
  // new shader brings.
  const int32_t queue = material.RenderQueue();
  if (Engine::Shader* found = Engine::Shader::Find(own->Name())) material.SetShader(found);
  material.SetRenderQueue(queue);
  return true;
}

}  // namespace

void RebindRendererShaders(Engine::Node& root) {
  for (const Engine::Renderer* renderer : root.GetAllBelow<Engine::Renderer>(true)) {
    for (const Engine::Ref<Engine::Material>& material : renderer->SharedMaterials()) {
      if (!material) {
        Engine::Log::Info("sharedMaterial is null name: " + renderer->GetNode().Name());
      } else if (!RebindShaderOf(*material)) {
        Engine::Log::Info("sharedMaterial shader is null name: " + material->Name());
      }
    }
  }
}

void RebindGraphicShaders(Engine::Node& root) {
  for (const Engine::Graphic* graphic : root.GetAllBelow<Engine::Graphic>(true)) {
    if (Engine::Material* material = graphic->GetMaterial()) RebindShaderOf(*material);
  }
}

}  // namespace MavoGame
