/*
 * Looks up, shows, labels and places parts of a node tree, and swaps the shaders on its materials.
 * The part helpers accept null, so what FindPart returns can go straight into the others without a
 * check. Both shader passes go through RebindShaderOf; the one for renderers logs empty material
 * slots and materials without a shader, while the one for graphics skips them silently.
 */
#include "fightgame/client/story/StoryNodes.h"

#include "engine/device/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"

namespace MavoGame {
namespace {

bool RebindShaderOf(Engine::Material& material) {
  const Engine::Shader* own = material.GetShader();
  if (!own) return false;
  // Read before the swap and written back after it, so the material keeps its drawing order
  // whatever SetShader does to the queue. If no shader of that name is found, the old one stays
  // and the result is still true.
  const int32_t queue = material.RenderQueue();
  if (Engine::Shader* found = Engine::Shader::Find(own->Name())) material.SetShader(found);
  material.SetRenderQueue(queue);
  return true;
}

}  // namespace

Engine::Node* FindPart(Engine::Node* root, std::string_view path) {
  return root ? root->Find(path) : nullptr;
}

void ShowPart(Engine::Node* part, bool isShown) {
  if (part) part->SetActive(isShown);
}

void SetPartText(Engine::Node* part, std::string_view text) {
  if (Engine::Text* label = part ? part->Get<Engine::Text>() : nullptr) label->SetText(text);
}

void PlacePart(Engine::Node* part, Engine::Vector2 anchoredPosition) {
  if (part && part->Rect()) part->Rect()->SetAnchoredPosition(anchoredPosition);
}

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
