#pragma once

#include <string>
#include <string_view>

#include "ui/root/paths/Rows.h"

// The window, scene and camera that a node belongs to. The top node of a window is named after its plugin,
// "Bag_uiwindow", that of a scene likewise, "City_scene"; a scene inside another ends with "sub_scene".

namespace Engine {
class Camera;
}

namespace UiRoot {

inline constexpr std::string_view kWindowEnding = "_uiwindow";
inline constexpr std::string_view kSceneEnding = "_scene";

// The nearest active MVUIWindow from the node upward, else the nearest node named like a window that has a parent.
Engine::Node* WindowOf(Engine::Node& node);

// These three look only above the node.
std::string PluginOfWindowAbove(const Engine::Node& node);
Engine::Camera* CanvasCameraAbove(const Engine::Node& node);  // of its scene, or of the UI root
Engine::Camera* KitCameraAbove(const Engine::Node& node);     // of its window, scene or older scroll view

}  // namespace UiRoot

namespace MVUINew {

// The top node of the window that holds the node, or nil. A window's top node is its own window.
inline constexpr On<UiRoot::WindowOf> GetTransUIWindow;
// The plugin of the window that holds the node: "Bag" below "Bag_uiwindow", and "" outside of windows. Only nodes above
// this one are asked.
inline constexpr At<UiRoot::PluginOfWindowAbove> GetTransViewNames;
// The camera "UICamera" of the node's scene, or the UI's camera for what lies in a window. Nil outside of both, and in
// a scene without such a camera.
inline constexpr At<UiRoot::CanvasCameraAbove> GetTransCamera;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiRoot::PluginOfWindowAbove, "GetTransViewNames trans null"> GetTransViewNames;
inline constexpr At<UiRoot::KitCameraAbove, "GetTransCamera trans null"> GetTransCamera;

}  // namespace MVUI
