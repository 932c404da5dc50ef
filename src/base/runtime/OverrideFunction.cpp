/*
 * Shows and hides nodes by setting their scale to one or zero.
 */
#include "base/runtime/OverrideFunction.h"

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"

namespace MavoGame {

void OverrideFunction::SetActiveNew(Engine::Node* go, bool bShow) {
  if (!go) throw Engine::NullReference();
  // Showing also activates an inactive node, while hiding leaves the active flag alone.
  if (bShow && !go->IsActive()) go->SetActive(true);
  const Engine::Vector3 scale = bShow ? Engine::Vector3(1, 1, 1) : Engine::Vector3();
  if (!(go->LocalScale() == scale)) go->SetLocalScale(scale);
}

void OverrideFunction::SetActiveNew(Engine::Component* component, bool bShow) {
  if (component) SetActiveNew(&component->GetNode(), bShow);
}

bool OverrideFunction::ActiveSelfNew(const Engine::Node* go) {
  if (!go) throw Engine::NullReference();
  // Only y is tested, so a node scaled to 0.5 counts as hidden.
  return go->LocalScale().y > 0.9f;
}

}  // namespace MavoGame
