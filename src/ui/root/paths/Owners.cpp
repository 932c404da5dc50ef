/*
 * Climbs from a node to the window, scene or camera it belongs to, mostly by the endings of node
 * names. The nearest match decides, and the camera is then looked up below it by a fixed path.
 */
#include "ui/root/paths/Owners.h"

#include "engine/render/Camera.h"
#include "engine/values/Text.h"
#include "ui/root/RootWidgets.h"

using Engine::Camera;
using Engine::Node;

namespace {

bool IsOuterScene(const Node& node) {
  // "sub_scene" ends with "_scene" too, hence the second test: "City_scene" passes,
  // "Shop_sub_scene" doesn't.
  return node.Name().ends_with(UiRoot::kSceneEnding) && !node.Name().ends_with("sub_scene");
}

bool IsKitScrollView(const Node& node) {
  return (node.Name().ends_with("_scroll_view") || node.Name().ends_with("_list_view")) && node.Get("MVScrollView");
}

}  // namespace

Node* UiRoot::WindowOf(Node& node) {
  if (Node* window = RootWidgets::Current().FindWindowAbove(node)) return window;
  // Names are only the fallback. The loop ends before a node without a parent, so such a node is
  // never returned from here.
  for (Node* above = &node; above->Parent(); above = above->Parent()) {
    if (above->Name().ends_with(kWindowEnding)) return above;
  }
  return nullptr;
}

std::string UiRoot::PluginOfWindowAbove(const Node& node) {
  for (const Node* above = node.Parent(); above; above = above->Parent()) {
    if (above->Name().ends_with(kWindowEnding)) return Engine::Replace(above->Name(), kWindowEnding, "");
  }
  return {};
}

Camera* UiRoot::CanvasCameraAbove(const Node& node) {
  for (Node* above = node.Parent(); above; above = above->Parent()) {
    if (IsOuterScene(*above) || above->Name().ends_with("MVUIManager")) {
      // The search ends here even without a camera; scenes further up aren't tried.
      return MVUINew::Locate<Camera>(above, "UICamera");
    }
  }
  return nullptr;
}

Camera* UiRoot::KitCameraAbove(const Node& node) {
  for (Node* above = node.Parent(); above; above = above->Parent()) {
    if (above->Name().ends_with(kWindowEnding) || IsOuterScene(*above)) return MVUI::Locate<Camera>(above, "UICamera");
    if (IsKitScrollView(*above)) return MVUI::Locate<Camera>(above, "view_camera", "GetTransCamera view_camera null");
  }
  return nullptr;
}
