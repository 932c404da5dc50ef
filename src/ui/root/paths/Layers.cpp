/*
 * Puts nodes on engine layers; the SetLayerFor functions change the subtree before they call their
 * facade's callback.
 */
#include "ui/root/paths/Layers.h"

#include "core/scene/NodeWork.h"
#include "ui/root/paths/FacadeState.h"

using Engine::Node;

void UiRoot::SetLayerForScripts(Node& node, int32_t layer) {
  ::SetLayer(&node, layer);
  MVUINew::State().SetLayerCb(&node, layer);
}

void UiRoot::SetLayerForSystem(Node& node, int32_t layer) {
  ::SetLayer(&node, layer);
  MVUI::State().SetLayerCb(&node, layer);
}

void UiRoot::SetLayerOfActive(Node& node, int32_t layer, bool isRecursive) {
  node.SetLayer(layer);
  if (!isRecursive) return;
  for (Node* child : node.Children()) {
    // An inactive child is skipped with everything below it, while the first node is set even when
    // inactive.
    if (child->IsActiveInHierarchy()) SetLayerOfActive(*child, layer, true);
  }
}
