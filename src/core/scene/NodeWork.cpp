/*
 * Shows, layers, places and copies nodes. A copy passes through InstantiateUnder, which finds the
 * source node, copies it and lets PlaceUnder reset its placement and layer; AddChild then also
 * shows it. Showing and layering descend through the whole tree.
 */
#include "core/scene/NodeWork.h"

#include "base/runtime/Debuger.h"
#include "core/scene/NodeSearch.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/values/Error.h"

using Engine::Node;

void SetActive(Node* node, bool active) {
  if (!node) return Debuger::LogError("[SetActive go null].");
  node->SetActive(active);
  if (active) SetActiveChildren(node, true);
}

// SetActive and this function call each other when showing, so a parent is switched on before its
// children. When hiding, only the direct children's own flags change.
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

void ResetPlacement(Node& node) {
  node.SetLocalPosition({});
  node.SetLocalRotation({});
  node.SetLocalScale({1, 1, 1});
}

void PlaceUnder(Node& node, Node& parent) {
  // A node that is already there skips the move, but its placement and layer are still reset.
  if (node.Parent() != &parent) node.SetParent(&parent, false);
  ResetPlacement(node);
  SetLayer(&node, parent.Layer());
}

const Node& OriginalNode(const Engine::Object& original) {
  // The pointer form of the cast gives null for another type, so that the template can be tried
  // next.
  if (const auto* node = dynamic_cast<const Node*>(&original)) return *node;
  if (const auto* content = dynamic_cast<const Engine::Template*>(&original)) return content->Root();
  throw Engine::InvalidCast("\"" + std::string(original.DisplayName()) + "\" is neither a node nor a template.");
}

Node* InstantiateUnder(Node* parent, const Engine::Object* original) {
  if (!original) return nullptr;
  Node* copy = Engine::Instantiate(OriginalNode(*original), parent);
  // A copy that isn't below the parent after Instantiate is left alone; PlaceUnder would move it
  // back.
  if (parent && copy->Parent() == parent) PlaceUnder(*copy, *parent);
  return copy;
}

Node* AddChild(Node* parent, Node* original) {
  Node* copy = InstantiateUnder(parent, original);
  if (copy && parent) SetActive(copy, true);
  return copy;
}
