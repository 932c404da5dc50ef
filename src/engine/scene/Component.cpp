#include "engine/scene/Component.h"

#include "engine/scene/HookRunner.h"
#include "engine/scene/Node.h"

namespace Engine {

Component::~Component() = default;

std::string_view Component::DisplayName() const {
  return m_node ? m_node->DisplayName() : std::string_view();
}

bool Component::IsActiveAndEnabled() const {
  return m_enabled && m_node && m_node->IsActiveInHierarchy() && !IsDestroyed();
}

void Component::SetEnabled(bool enabled) {
  if (enabled == m_enabled) return;
  m_enabled = enabled;
  // No hook notes it on a hidden node, which may be measured all the same.
  if (m_node && !m_node->IsActiveInHierarchy() && m_node->ChangesBelow()) m_node->NoteChange();
  HookRunner::Refresh(*this);
}

}  // namespace Engine
