/*
 * Makes, moves, orders and destroys child nodes for the facades MVUINew and MVUI. Copies go
 * through AdoptCopy and moved nodes through Adopt, which both end by telling SetLayerCb the
 * parent's layer. State() means the state of the namespace it is called in, so a callback set on
 * one facade hears nothing of the other's children.
 */
#include "ui/root/paths/Children.h"

#include "core/scene/NodeWork.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/FacadeState.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::Node;
using Engine::Ref;

namespace {

// Placing a node has given its subtree the parent's layer, and the facade's callback hears of that.
void Adopt(Node* parent, Ref<Node> child, const UiRoot::FacadeState& state) {
  if (!parent || !child) return;
  PlaceUnder(*child, *parent);
  // Tested again because PlaceUnder has run in between: a child that is gone by then is not passed
  // to the callback.
  if (child) state.SetLayerCb(child, parent->Layer());
}

Node* AdoptCopy(Node* parent, Engine::Object* original, const UiRoot::FacadeState& state) {
  const Ref<Node> copy = InstantiateUnder(parent, original);
  // Without a parent there is no layer to pass on, so the callback isn't called, but the copy is
  // still returned.
  if (parent && copy) state.SetLayerCb(copy, parent->Layer());
  return copy;
}

}  // namespace

void UiRoot::DestroyChildrenNow(Node& parent) {
  // Destroying at once takes children away during the walk, hence ForEachChild.
  // DestroyChildrenLater can loop over Children() itself, as its nodes stay until the frame ends.
  ForEachChild(parent, [](Node& child) { Engine::DestroyNow(&child); });
}

void UiRoot::DestroyChildrenLater(Node& parent) {
  for (Node* child : parent.Children()) Engine::Destroy(child);
}

void UiRoot::MoveToFront(Node& node) {
  node.SetSiblingIndex(-1);
}

void UiRoot::MoveAmongSiblings(Node& node, int32_t index) {
  // -1 and 3 go through as they are, while -2 becomes 0.
  node.SetSiblingIndex(index < -1 ? 0 : index);
}

Node* MVUINew::AddChild(Node* parent, Engine::Object* original) {
  return AdoptCopy(parent, original, State());
}

Node* MVUINew::AddChild(Node* parent) {
  if (!Locate(parent, {}, "add child with null parent")) return nullptr;
  Node* child = MVUIManager::CreateElement<Node>(parent);
  if (!child) return nullptr;
  child->Rect()->SetAnchoredPosition({});
  child->SetLocalRotation({});
  child->SetLocalScale({1, 1, 0});
  // Set on the node directly, so SetLayerCb doesn't hear of this child.
  child->SetLayer(parent->Layer());
  return child;
}

Node* MVUINew::CreateEmptyRectTransform(std::string_view name, Node* parent) {
  constexpr std::string_view kNoParent = "CreateEmptyRectTransform Error: parent not found";
  if (!Locate<Engine::NodeRectangle>(parent, {}, kNoParent, kNoParent)) return nullptr;
  const Ref<Node> child = AddChild(parent);
  // AddChild has already set this layer; the call is there to tell SetLayerCb. That runs a
  // callback, so the child is held by a Ref and tested before it gets its name.
  SetLayer(parent->Layer(), child);
  if (child) child->SetName(name);
  return child;
}

void MVUINew::SetChild(Node* parent, Node* child) {
  Adopt(parent, child, State());
}

void MVUINew::DestroySelf(Node* node) {
  Engine::DestroyNow(node);
}

void MVUINew::DestroyObj(Engine::Object* object) {
  Engine::Destroy(object);
}

Node* MVUI::AddChild(Node* parent, Engine::Object* original) {
  // Only logs; the call still goes on to AdoptCopy, which tests the copy before it calls the
  // callback.
  if (!original) ReportError("AddChild template null");
  return AdoptCopy(parent, original, State());
}

void MVUI::SetChild(Node* parent, Node* child) {
  Adopt(parent, child, State());
}
