/*
 * Adds static batching for resource ids 211001 to 211013, after the base class has placed, turned
 * and scaled the object.
 */
#include "framework/runtime/entities/SceneEntity.h"

#include "engine/render/Renderer.h"

namespace MavoGame {

void SceneEntity::UpdateBaseInfo(Resource& res) {
  constexpr int32_t kFirstStaticScene = 211001, kLastStaticScene = 211013;
  NewEntity::UpdateBaseInfo(res);
  const int32_t resId = m_entityInfo->m_resID;
  if (m_object && resId >= kFirstStaticScene && resId <= kLastStaticScene) Engine::Renderer::Batch(*m_object);
}

}  // namespace MavoGame
