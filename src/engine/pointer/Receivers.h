#pragma once

#include <vector>

#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Component.h"

namespace Engine {

struct RayHit;

// Beside a camera: lets pointers hit the colliders that the camera sees and whose layers are in its event mask.
class ColliderReceiver final : public Component {
 public:
  static void Describe(TypeInfo<ColliderReceiver>& type);
  ColliderReceiver();

  // Nearest first.
  void AddHits(Vector2 screenPoint, std::vector<PointerHit>& hits) const;

  // The colliders that a camera shows at a point of the screen, of those layers, in any order.
  static std::vector<RayHit> FindColliders(const Camera& camera, Vector2 screenPoint, int32_t layers);
};

// Beside a canvas: lets pointers hit the graphics that it shows. Canvases below it with a sorting of their own need one
// of their own.
class CanvasReceiver final : public Component {
 public:
  static void Describe(TypeInfo<CanvasReceiver>& type);
  CanvasReceiver();

  bool ignoresReversed = true;  // graphics seen from behind

  // Those drawn last first.
  void AddHits(Vector2 screenPoint, std::vector<PointerHit>& hits) const;
};

}  // namespace Engine
