/*
 * Makes a widget's material on demand and switches pointer hits for a node.
 */
#include "fightgame/view/widgets/WidgetParts.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "framework/runtime/entities/ShaderMgr.h"

namespace MavoGame {

Engine::Material* LookMaterial::Make() {
  // A material once made is reused. While ShaderMgr or the shader is missing nothing is stored, so
  // a later call tries again.
  if (m_material || !ShaderMgr::Instance()) return m_material;
  if (Engine::Shader* shader = ShaderMgr::Instance()->GetShader(m_shader)) {
    m_material = Engine::New<Engine::Material>(shader);
  }
  return m_material;
}

Engine::Material* LookMaterial::Made() const {
  return m_material;
}

void LookMaterial::Destroy() {
  Engine::Destroy(m_material);
}

void SetTakesPointerHits(Engine::Node& node, bool takesHits) {
  node.GetOrAdd<Engine::CanvasGroup>()->takesHits = takesHits;
}

}  // namespace MavoGame
