/*
 * Copies trees of nodes and single assets. A tree is copied in two passes that share a map from
 * originals to copies: the first creates nodes and components, the second copies fields, so a
 * reference can lead to a copy made later than its holder. The public functions choose by the kind
 * of object and end in CopyNode for whatever belongs to a tree, and in CopyAsset for the rest.
 */
#include "engine/content/Instantiate.h"

#include "engine/content/FieldCopy.h"
#include "engine/content/Template.h"
#include "engine/scene/Component.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/TreeBuilder.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

constexpr std::string_view kCopyMark = "(Clone)";

// Creates all nodes and components, with the data that has no references. Their fields are copied once all exist.
void CopyTree(const Node& from, Node& to, CopiedObjects& copied) {
  copied.Add(from, to);
  to.SetTag(from.Tag());
  to.SetLayer(from.Layer());
  to.PlaceLike(from);
  if (const NodeRectangle* rectangle = from.Rect()) to.MakeRect().CopyFrom(*rectangle);
  if (!from.IsActive()) to.SetActive(false);
  TreeBuilder::Reserve(to, from.Components().size(), from.Children().size());
  for (const Component* component : from.Components()) {
    Component* copy = to.Add(component->Class());
    // A component that could not be added is left out of the map too, so the second pass doesn't
    // touch it.
    if (!copy) continue;
    if (!component->IsEnabled()) copy->SetEnabled(false);
    copied.Add(*component, *copy);
  }
  for (const Node* child : from.Children()) CopyTree(*child, *Node::Make(child->Name(), &to), copied);
}

void CopyAll(const Node& from, Node& to, CopiedObjects& copied) {
  CopyTree(from, to, copied);
  for (const CopiedObjects::Pair& pair : copied.Pairs()) CopyFields(*pair.original, *pair.copy, copied);
}

// The copy of `wanted`, which is the root of the tree itself or a component on it.
Object* CopyNode(const Node& original, std::string_view name, const Object& wanted, Node* parent, bool keepWorld) {
  // A copy whose parent is inside the original is attached afterwards, or it would be copied too.
  const bool goesLater = keepWorld || (parent && parent->IsBelow(original));
  TreeBuilder builder(std::string(name).append(kCopyMark), goesLater ? nullptr : parent);
  Node& root = builder.Root();
  Object* copy;
  {
    CopiedObjects copied;
    CopyAll(original, root, copied);
    // Gives the counterpart of `wanted` while the map still exists: the new root for a node, or
    // the matching component on it.
    copy = copied.Follow(const_cast<Object*>(&wanted));
  }
  if (goesLater) {
    if (parent && parent->Rect()) root.MakeRect();
    // The root has no parent yet, so its local placement is its world placement, and SetParent
    // then converts it. With the original at x = 5 and a plain parent at x = 2, the copy ends with
    // a local x of 3.
    if (keepWorld) {
      root.SetLocalPosition(original.Position());
      root.SetLocalRotation(original.Rotation());
      root.SetLocalScale(original.Scale());
    }
    root.SetParent(parent, keepWorld);
  }
  // Comes last, when the fields are filled and the root has its final parent.
  builder.Finish();
  return copy;
}

Object* CopyAsset(const Asset& original) {
  const ClassInfo& info = original.Class();
  if (!info.create) throw ArgumentError("An asset of class \"" + std::string(info.Name()) + "\" cannot be copied");
  Object* copy = info.asObject(info.create());
  // The map is empty, so the copy refers to the same objects as the original.
  CopyFields(original, *copy, CopiedObjects());
  auto* asset = static_cast<Asset*>(copy);
  asset->SetName(original.Name() + std::string(kCopyMark));
  asset->TakeContent(original);
  return copy;
}

}  // namespace

Node* Instantiate(const Node& original, Node* parent, bool keepWorldPlacement) {
  return static_cast<Node*>(CopyNode(original, original.Name(), original, parent, keepWorldPlacement));
}

// The copy is named after the template, not after its root node.
Node* Instantiate(const Template& original, Node* parent, bool keepWorldPlacement) {
  const Node& root = original.Root();
  return static_cast<Node*>(CopyNode(root, original.Name(), root, parent, keepWorldPlacement));
}

Object* Instantiate(const Object& original, Node* parent, bool keepWorldPlacement) {
  if (const auto* node = dynamic_cast<const Node*>(&original)) return Instantiate(*node, parent, keepWorldPlacement);
  if (const auto* component = dynamic_cast<const Component*>(&original)) {
    // A component can't be copied alone: its whole node is copied with everything below, and the
    // copy of the component is returned.
    const Node& node = component->GetNode();
    return CopyNode(node, node.Name(), original, parent, keepWorldPlacement);
  }
  if (const auto* content = dynamic_cast<const Template*>(&original)) {
    return Instantiate(*content, parent, keepWorldPlacement);
  }
  // Parent and placement mean nothing to an asset and are ignored. An object that is no asset
  // either makes this cast throw std::bad_cast.
  return CopyAsset(dynamic_cast<const Asset&>(original));
}

// The node keeps its own name, without the mark, and its place in the tree.
void CopyOnto(const Node& original, Node& node) {
  CopiedObjects copied;
  CopyAll(original, node, copied);
}

}  // namespace Engine
