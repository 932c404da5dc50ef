#pragma once

#include <cstdint>

#include "engine/physics/Rays.h"
#include "engine/pointer/ScreenHits.h"
#include "engine/scene/Component.h"

namespace Engine {

// What a pointer hit, and through which camera.
struct KitHit : RayHit {
  Ref<Camera> camera;
};

// Beside a camera: lets the player's pointers reach the colliders that the camera shows. Their nodes hear what happens
// to them by the kit's events.
//
// What is drawn in front is hit, also among all else that takes taps (ScreenHits.h). A collider's node without a widget
// of its own counts as the hindmost one below it, and lies behind all others when there is none, as the areas do that
// only take drags. What a panel clips cannot be hit. Below a panel the panel's layer counts, not the node's own.
class KitEventCamera final : public Component, public CameraReceiver {
 public:
  static void Describe(TypeInfo<KitEventCamera>& type);

  int32_t eventMask = -1;  // a bit for each layer of nodes that it reaches

  // Sorts the cameras by depth for ForLayer. That happens only here and when a camera is enabled.
  static void SortByDepth();
  // The first event camera's camera that shows a layer, else any other one that does, or null.
  static Camera* ForLayer(int32_t layer);

  static KitHit HitAt(Vector2 screenPoint);
  static KitHit HitOf(int32_t pointerId, Vector2 screenPoint);  // as the frame began (ScreenHits::Under)
  // What a pointer hit most recently, whoever asked.
  static const KitHit& LastHit();
  // Where in the world a pointer last hit a collider through an event camera.
  static Vector3 LastWorldPosition() { return LastHit().point; }

  void OnEnabled() override;
  void OnDisabled() override;

  void AddHits(const CameraView& view, Vector2 screenPoint, std::vector<ScreenHit>& hits) const override;

 private:
  static KitHit FirstOf(const std::vector<ScreenHit>& hits);
};

}  // namespace Engine
