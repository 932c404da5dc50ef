#pragma once

#include <optional>

#include "engine/values/Vectors.h"

namespace Engine {

class Camera;
class Node;

// What lies under a point of the screen, in pixels. Without a camera the pixels are the world's units.
Ray ScreenRay(Vector2 screenPoint, const Camera* camera);

// Where a ray meets the plane in which a node's x and y lie, in the node's own space. Nowhere when it runs along the plane
// or away from it, or when the node has shrunk to nothing.
std::optional<Vector2> MeetPlane(const Node& node, const Ray& ray);
std::optional<Vector2> ScreenToLocal(const Node& node, Vector2 screenPoint, const Camera* camera);

// Whether it meets the node's rectangle. The padding is cut off: left, bottom, right, top.
bool MeetsRectangle(const Node& node, const Ray& ray, Vector4 padding = {});
bool IsOnRectangle(const Node& node, Vector2 screenPoint, const Camera* camera, Vector4 padding = {});

}  // namespace Engine
