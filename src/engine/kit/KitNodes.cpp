/*
 * Works on a node and the branch below it: shows it, moves it to a layer, adds a child to it, or
 * sizes a box collider to its widgets. Showing and changing the layer recurse through the
 * children, and AddKitChild uses the latter to bring a new child into its parent's layer.
 */
#include "engine/kit/KitNodes.h"

#include "engine/content/Instantiate.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitWidget.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Node.h"

namespace Engine {

void SetBranchActive(Node& node, bool active) {
  node.SetActive(active);
  if (!active) return;
  // The hooks of what appears may change the tree.
  const std::vector<Ref<Node>> children(node.Children().begin(), node.Children().end());
  // Each Ref is tested again, since a hook of an earlier sibling may have destroyed this child.
  for (const Ref<Node>& child : children) {
    if (child) SetBranchActive(*child, true);
  }
}

void SetBranchLayer(Node& node, int layer) {
  node.SetLayer(layer);
  for (Node* child : node.Children()) SetBranchLayer(*child, layer);
}

Node* AddKitChild(Node& parent, const Node* original) {
  Node* child = original ? Instantiate(*original, &parent) : Node::Make("New", &parent);
  child->SetLocalPosition({});
  child->SetLocalRotation({});
  child->SetLocalScale({1, 1, 1});
  // Covers the whole copy, as nodes inside the template may have layers of their own.
  SetBranchLayer(*child, parent.Layer());
  return child;
}

void FitCollider(BoxCollider& collider) {
  Node& node = collider.GetNode();
  if (const auto* widget = node.Get<KitWidget>()) {
    collider.SetCentre(widget->LocalRectangle().Centre());
    collider.SetSize(widget->LocalSize());
  } else {
    const Bounds box = KitBounds::InOwnSpace(node);
    collider.SetCentre(box.centre);
    collider.SetSize(box.Size());
  }
}

}  // namespace Engine
