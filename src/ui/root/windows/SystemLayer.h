#pragma once

#include <cstdint>

namespace Engine {
class Camera;
class Node;
}  // namespace Engine

// The view layer of the program's own dialogs and its loading window. It lies in front of everything, whatever layers
// the scripts have listed: also of stories and of the older kit, since its canvas has no camera and so covers all of
// them. For the same reason its windows show no renderers. It isn't in the list of layers, and stands beside the UI
// root.
namespace SystemLayer {

constexpr int32_t kIndex = 1000;

Engine::Node& GetOrMake();
Engine::Node* Find();  // null before its first window
void Destroy(bool atOnce);

bool Contains(const Engine::Node& node);
// Through which the node of a window is seen: the UI camera, or null in this layer.
Engine::Camera* CameraOf(const Engine::Node& node);

}  // namespace SystemLayer
