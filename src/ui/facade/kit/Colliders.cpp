/*
 * Makes nodes of the older kit take taps or presses by giving them a box collider and a handle,
 * and undoes this by destroying both. The functions for one node are the building blocks:
 * SetClickableNew applies them to the children of a node, and SetListClickableNew repeats that
 * over parallel lists. The remaining functions find an existing collider and read or change its
 * box.
 */
#include "ui/facade/kit/Colliders.h"

#include "engine/device/Log.h"
#include "engine/kit/KitNodes.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "ui/legacy/handles/ActionHandles.h"
#include "ui/root/paths/Subtree.h"

using Engine::BoxCollider;
using Engine::Node;
using Engine::Vector2;

namespace {

void FitColliderInFront(Node& node) {
  auto* collider = node.Get<BoxCollider>();
  if (!collider) {
    collider = node.Add<BoxCollider>();
    // Only a collider made here becomes a trigger; one that was there before keeps its setting.
    collider->SetTrigger(true);
  }
  Engine::FitCollider(*collider);
  // The shift starts from the centre as fitting left it, so fitting must come first: (5, 0, 0)
  // becomes (5, 0, -10).
  collider->SetCentre(collider->Centre() - Engine::Vector3(0, 0, 10));
}

}  // namespace

void UiFacade::MakeClickable(Node& node) {
  FitColliderInFront(node);
  node.GetOrAdd<OnClickHandle>();
}

void UiFacade::MakeUnclickable(Node& node) {
  Engine::DestroyNow(node.Get<Engine::Collider>());
  Engine::DestroyNow(node.Get<OnClickHandle>());
}

void UiFacade::SetKitClickable(Node& node, bool isClickable) {
  isClickable ? MakeClickable(node) : MakeUnclickable(node);
}

void UiFacade::SetKitPressable(Node& node, bool isPressable) {
  if (isPressable) {
    if (!node.Get<BoxCollider>()) FitColliderInFront(node);
    node.GetOrAdd<OnPressHandle>();
  } else {
    Engine::DestroyNow(node.Get<BoxCollider>());
    Engine::DestroyNow(node.Get<OnPressHandle>());
  }
}

void MVUI::SetClickableNew(Node* root, std::string_view path, bool isClickable) {
  Node* node = GetTrans(root, path);
  if (!node) return Engine::Log::Info("[SetUnClickable go null]");
  // The node's own collider is only switched, so it keeps its size, while those of the children
  // are destroyed and later made anew.
  if (auto* collider = node->Get<BoxCollider>()) collider->SetEnabled(isClickable);
  UiRoot::ForEachChild(*node, [isClickable](Node& child) { UiFacade::SetKitClickable(child, isClickable); });
}

void MVUI::SetListClickableNew(const std::vector<Node*>& roots, const std::vector<std::string>& paths,
                               const std::vector<bool>& states) {
  // Longer lists pass, and their surplus is ignored: 2 roots with 3 paths and 2 states treat two
  // nodes.
  if (paths.size() < roots.size() || states.size() < roots.size()) {
    throw Engine::ArgumentError("SetListClickableNew needs a path and a state for each node.");
  }
  for (size_t index = 0; index < roots.size(); ++index) SetClickableNew(roots[index], paths[index], states[index]);
}

void MVUI::SetBoxColliderSize(float width, float height, Node* node) {
  auto* collider = Require<BoxCollider>(node, "SetBoxColliderSize trans null", "SetBoxColliderSize collider null");
  if (collider) collider->SetSize({width, height, 0});
}

void MVUI::SetBoxColliderSizeCenter(Vector2 centre, Vector2 size, Node* node) {
  auto* collider =
      Require<BoxCollider>(node, "SetBoxColliderSizeCenter trans null", "SetBoxColliderSizeCenter collider null");
  if (!collider) return;
  collider->SetCentre(centre);
  collider->SetSize(size);
}

void MVUI::GetBoxColliderSizeNonAlloc(Node* root, std::string_view path, float& x, float& y, float& z) {
  const Engine::Vector3 size = GetBoxColliderSize(root, path);
  // All three numbers are overwritten, whatever the caller had in them.
  x = size.x;
  y = size.y;
  z = size.z;
}
