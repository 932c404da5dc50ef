#pragma once

#include <optional>

#include "engine/values/Vectors.h"

namespace Engine {

class Camera;
class Node;

// The ray through a point of the screen, in pixels. Without a camera the pixels are the world's units.
Ray ScreenRay(Vector2 screenPoint, const Camera* camera);

// Where a ray hits the plane in which a node's x and y lie, in the node's own space. Nothing when the ray is parallel
// to the plane or points away from it, or when the node's scale is 0.
std::optional<Vector2> MeetPlane(const Node& node, const Ray& ray);
std::optional<Vector2> ScreenToLocal(const Node& node, Vector2 screenPoint, const Camera* camera);

// Whether the ray hits the node's rectangle, shrunk by the padding: left, bottom, right, top.
bool MeetsRectangle(const Node& node, const Ray& ray, Vector4 padding = {});
bool IsOnRectangle(const Node& node, Vector2 screenPoint, const Camera* camera, Vector4 padding = {});

}  // namespace Engine
