/*
 * Tells whether nodes are visible and switches them. The UiRoot functions work on a node that is
 * already found, while those of MVUI look it up with Locate, from a root and a path, and change
 * nothing when there is none.
 */
#include "ui/root/paths/Activity.h"

#include "engine/canvas/Canvas.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Subtree.h"

using Engine::Node;

bool UiRoot::IsActiveInHierarchy(const Node& node) {
  return node.IsActiveInHierarchy();
}

bool UiRoot::IsShownAsUi(const Node& node) {
  // Pools that hide by moving park their items at (-100, -100).
  constexpr float kParkedBelow = -50;
  const Engine::Vector3 position = node.Position();
  // One axis is enough: a node at (-60, 300) counts as parked, one at exactly -50 doesn't.
  if (!node.IsActiveInHierarchy() || position.x < kParkedBelow || position.y < kParkedBelow) return false;
  const auto* canvas = node.GetAbove<Engine::Canvas>();
  // A node without a canvas above it counts as shown.
  return !canvas || canvas->GetNode().Layer() != Engine::Scene::LayerByName("UI_HIDE");
}

void UiRoot::SetChildrenActive(Node& parent, bool active) {
  ForEachChild(parent, [&](Node& child) { child.SetActive(active); });
}

void MVUI::SetActive(bool active, Node* root, std::string_view path) {
  Node* node = Locate(root, path, path.empty() ? "SetActive trans null" : "SetActive trans null,path:{path}");
  if (node) Engine::SetBranchActive(*node, active);
}

void MVUI::SetActiveSelf(bool active, Node* root, std::string_view path) {
  Node* node = Locate(root, path, path.empty() ? "SetActiveself trans null" : "SetActiveself trans null,path:{path}");
  if (node) node->SetActive(active);
}
