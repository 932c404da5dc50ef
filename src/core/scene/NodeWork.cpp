#include "core/scene/NodeWork.h"

#include "base/runtime/Debuger.h"
#include "core/scene/NodeSearch.h"
#include "engine/content/Instantiate.h"

using Engine::Node;

void SetActive(Node* node, bool active) {
  if (!node) return Debuger::LogError("[SetActive go null].");
  node->SetActive(active);
  if (active) SetActiveChildren(node, true);
}

void SetActiveChildren(Node* node, bool active) {
  // Hooks that run meanwhile may add and remove children.
  for (int index = 0; node && index < node->ChildCount(); ++index) SetActive(node->Child(index), active);
}

void SetActiveSelf(Node* node, bool active) {
  if (node) node->SetActive(active);
}

bool GetActive(Node* node) {
  return node && node->IsActiveInHierarchy();
}

void SetLayer(Node* node, int32_t layer) {
  if (!node) return;
  node->SetLayer(layer);
  for (Node* child : node->Children()) SetLayer(child, layer);
}

void SetContainsNameObjLocalScale(Node* root, std::string_view part, float x, float y, float z) {
  if (!root) return;
  for (Node* node : GetAllTransContains(root, part)) node->SetLocalScale({x, y, z});
}

Node* AddChild(Node* parent) {
  Node* child = Node::Make("Node", parent);
  if (parent) child->SetLayer(parent->Layer());
  return child;
}

Node* AddChild(Node* parent, Node* original) {
  if (!original) return nullptr;
  Node* copy = Engine::Instantiate(*original, parent);
  if (!parent) return copy;
  copy->SetLocalPosition({});
  copy->SetLocalRotation({});
  copy->SetLocalScale({1, 1, 1});
  SetLayer(copy, parent->Layer());
  SetActive(copy, true);
  return copy;
}
