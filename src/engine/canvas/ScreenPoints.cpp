/*
 * Carries screen points into the plane of a node by meeting that plane with a ray, and tests them
 * against the node's rectangle. There is no result where the ray misses the plane, and such a
 * point is on no rectangle.
 */
#include "engine/canvas/ScreenPoints.h"

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

Ray ScreenRay(Vector2 screenPoint, const Camera* camera) {
  // The ray starts far in front, so that planes with a negative z still lie ahead of it.
  constexpr float kFarBefore = -1e6f;
  return camera ? camera->ScreenRay(screenPoint) : Ray{{screenPoint.x, screenPoint.y, kFarBefore}, {0, 0, 1}};
}

// Thousands of graphics are asked for each pointer and frame, so there is no inverse matrix in here.
std::optional<Vector2> MeetPlane(const Node& node, const Ray& ray) {
  const auto& rows = node.WorldMatrix().m;
  const auto column = [&](int index) { return Vector3(rows[0][index], rows[1][index], rows[2][index]); };
  const Vector3 right = column(0), up = column(1), origin = column(3);
  const Vector3 normal = Vector3::Cross(right, up);
  const float slope = Vector3::Dot(normal, ray.direction);
  // Zero for a ray parallel to the plane, and also for a node scaled to nothing along an axis, so
  // neither reaches the divisions below.
  if (slope == 0) return {};
  const float along = Vector3::Dot(normal, origin - ray.origin) / slope;
  if (along < 0) return {};
  const Vector3 way = ray.At(along) - origin;
  // Its components along both axes, which a rotated and unevenly scaled parent may have skewed.
  const float oblique = Vector3::Dot(right, up), area = normal.SquaredLength();
  // With right (2, 0, 0) and up (1, 1, 0), a way of (4, 1, 0) gives 8 and 5 here, then (8 * 2 - 5
  // * 2) / 4 = 1.5 and (5 * 4 - 8 * 2) / 4 = 1.
  const float alongRight = Vector3::Dot(way, right), alongUp = Vector3::Dot(way, up);
  return Vector2((alongRight * up.SquaredLength() - alongUp * oblique) / area,
                 (alongUp * right.SquaredLength() - alongRight * oblique) / area);
}

std::optional<Vector2> ScreenToLocal(const Node& node, Vector2 screenPoint, const Camera* camera) {
  return MeetPlane(node, ScreenRay(screenPoint, camera));
}

bool MeetsRectangle(const Node& node, const Ray& ray, Vector4 padding) {
  if (!node.Rect()) return false;
  const std::optional<Vector2> point = MeetPlane(node, ray);
  const Rectangle rect = node.Rect()->Rect();
  // The padding is left, bottom, right, top; negative values enlarge the area.
  return point &&
         Rectangle::FromMinMax(rect.Min() + Vector2(padding.x, padding.y), rect.Max() - Vector2(padding.z, padding.w))
             .Contains(*point);
}

bool IsOnRectangle(const Node& node, Vector2 screenPoint, const Camera* camera, Vector4 padding) {
  return MeetsRectangle(node, ScreenRay(screenPoint, camera), padding);
}

}  // namespace Engine
