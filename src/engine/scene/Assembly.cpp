/*
 * Builds a node while it sleeps, so that it becomes active only when Finish wakes it. Without
 * Finish or KeepAside, the destructor destroys it.
 */
#include "engine/scene/Assembly.h"

#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

namespace Engine {

Assembly::Assembly(std::string_view name, Node* parent) : m_root(Node::Make(name, parent)) {
  m_root->m_isAsleep = true;
  m_root->m_activeInHierarchy = false;
}

Assembly::~Assembly() {
  if (!m_isFinished) DestroyNow(m_root);
}

Node* Assembly::Finish() {
  m_isFinished = true;
  // A root whose destruction began in the meantime must stay asleep.
  m_root->m_isAsleep = m_root->m_isEnding;
  m_root->RefreshActivity();
  return m_root;
}

void Assembly::Reserve(Node& node, size_t components, size_t children) {
  node.m_components.reserve(components);
  node.m_children.reserve(children);
}

Node* Assembly::KeepAside() {
  m_isFinished = true;
  m_root->Detach();
  m_root->m_isAside = true;
  m_root->Attach(nullptr);
  return m_root;
}

}  // namespace Engine
