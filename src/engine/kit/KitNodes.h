#pragma once

namespace Engine {

class BoxCollider;
class Node;

// What screens made of kit widgets do with nodes.

// Shows a node with all below it, those that were hidden for themselves, too. Hiding only takes the node itself.
void SetBranchActive(Node& node, bool active);
void SetBranchLayer(Node& node, int layer);
// A copy of a template at the parent's own position, in its layer and with no scale of its own. Without a template it
// is an empty node.
Node* AddKitChild(Node& parent, const Node* original = nullptr);
// Fits the collider to the node's own widget, else to all widgets below it.
void FitCollider(BoxCollider& collider);

}  // namespace Engine
