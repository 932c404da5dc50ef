#include "ui/root/paths/Children.h"

#include "base/runtime/Debuger.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Placement.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::Node;
using Engine::Ref;

namespace {

using LayerSetter = void (*)(Node&, int32_t);

void Adopt(Ref<Node> parent, Ref<Node> child, LayerSetter setLayer) {
  if (!parent || !child) return;
  const int32_t layer = parent->Layer();
  child->SetParent(parent);
  if (!child) return;  // a hook that the move has run may destroy it
  UiRoot::ResetPlacement(*child);
  setLayer(*child, layer);
}

Node* AdoptCopy(Ref<Node> parent, Engine::Object& original, LayerSetter setLayer) {
  if (!dynamic_cast<Node*>(&original) && !dynamic_cast<Engine::Template*>(&original)) {
    throw Engine::ArgumentError("AddChild takes a node or a template.");
  }
  const Ref<Node> copy = static_cast<Node*>(Engine::Instantiate(original, parent));
  Adopt(parent, copy, setLayer);
  return copy;
}

}  // namespace

void UiRoot::DestroyChildrenNow(Node& parent) {
  ForEachChild(parent, [](Node& child) { Engine::DestroyNow(&child); });
}

void UiRoot::DestroyChildrenLater(Node& parent) {
  for (Node* child : parent.Children()) Engine::Destroy(child);
}

void UiRoot::MoveToFront(Node& node) {
  node.SetSiblingIndex(-1);
}

void UiRoot::MoveAmongSiblings(Node& node, int32_t index) {
  node.SetSiblingIndex(index < -1 ? 0 : index);
}

Node* MVUINew::AddChild(Node* parent, Engine::Object* original) {
  return original ? AdoptCopy(parent, *original, UiRoot::SetLayerForScripts) : nullptr;
}

Node* MVUINew::AddChild(Node* parent) {
  if (!Locate(parent, {}, "add child with null parent")) return nullptr;
  Node* child = MVUIManager::CreateElement<Node>(parent);
  if (!child) return nullptr;
  child->Rect()->SetAnchoredPosition({});
  child->SetLocalRotation({});
  child->SetLocalScale({1, 1, 0});
  child->SetLayer(parent->Layer());
  return child;
}

Node* MVUINew::CreateEmptyRectTransform(std::string_view name, Node* parent) {
  constexpr std::string_view kNoParent = "CreateEmptyRectTransform Error: parent not found";
  if (!Locate<Engine::NodeRectangle>(parent, {}, kNoParent, kNoParent)) return nullptr;
  const Ref<Node> child = AddChild(parent);
  SetLayer(parent->Layer(), child);
  if (child) child->SetName(name);
  return child;
}

void MVUINew::SetChild(Node* parent, Node* child) {
  Adopt(parent, child, UiRoot::SetLayerForScripts);
}

void MVUINew::DestroySelf(Node* node) {
  Engine::DestroyNow(node);
}

void MVUINew::DestroyObj(Engine::Object* object) {
  Engine::Destroy(object);
}

Node* MVUI::AddChild(Node* parent, Engine::Object* original) {
  if (!original) ReportError("AddChild template null");
  return original ? AdoptCopy(parent, *original, UiRoot::SetLayerForSystem) : nullptr;
}

void MVUI::SetChild(Node* parent, Node* child) {
  Adopt(parent, child, UiRoot::SetLayerForSystem);
}
