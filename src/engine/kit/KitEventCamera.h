#pragma once

#include <cstdint>

#include "engine/physics/Rays.h"
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"

namespace Engine {

// What a pointer hit, and through which camera.
struct KitHit : RayHit {
  Ref<Camera> camera;
};

// Beside a camera: lets the player's pointers reach the colliders that the camera shows. Their nodes hear what happens to
// them by the kit's events.
//
// The camera drawn last is asked first, and the first one that shows a collider under the pointer decides. Of several
// colliders the one whose widget is drawn in front is hit. A node without a widget of its own counts as the hindmost one
// below it, and lies behind all others when there is none, as the areas do that only take drags. What a panel clips
// cannot be hit.
class KitEventCamera final : public Component {
 public:
  static void Describe(TypeInfo<KitEventCamera>& type);

  int32_t eventMask = -1;  // a bit for each layer of nodes that it reaches

  // Sorts the cameras by depth for hit testing. That happens only here and when a camera is enabled.
  static void SortByDepth();
  // The first event camera's camera that shows a layer, else any other one that does, or null.
  static Camera* ForLayer(int32_t layer);

  static KitHit HitAt(Vector2 screenPoint);
  // What a pointer hit most recently, whoever asked.
  static const KitHit& LastHit();
  static Vector3 LastWorldPosition() { return LastHit().point; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  KitHit Hit(Vector2 screenPoint) const;
};

}  // namespace Engine
