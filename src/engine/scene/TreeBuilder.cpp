/*
 * Builds a tree under a root that is asleep and inactive, which holds back its hooks until Finish
 * wakes it; after KeepAside it stays asleep.
 */
#include "engine/scene/TreeBuilder.h"

#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

namespace Engine {

TreeBuilder::TreeBuilder(std::string_view name, Node* parent) : m_root(Node::Make(name, parent)) {
  m_root->m_isAsleep = true;
  m_root->m_activeInHierarchy = false;
}

TreeBuilder::~TreeBuilder() {
  if (!m_isFinished) DestroyNow(m_root);
}

Node* TreeBuilder::Finish() {
  m_isFinished = true;
  // A root that is already ending stays asleep.
  m_root->m_isAsleep = m_root->m_isEnding;
  m_root->RefreshActivity();
  return m_root;
}

void TreeBuilder::Reserve(Node& node, size_t components, size_t children) {
  node.m_components.reserve(components);
  node.m_children.reserve(children);
}

Node* TreeBuilder::KeepAside() {
  m_isFinished = true;
  m_root->Detach();
  m_root->m_isAside = true;
  m_root->Attach(nullptr);
  return m_root;
}

}  // namespace Engine
