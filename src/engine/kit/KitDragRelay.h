#pragma once

#include "engine/kit/KitDraggableCamera.h"
#include "engine/kit/KitScrollView.h"

namespace Engine {

// On a node with a collider: what the player drags there, and the wheel, move its target. Base of KitCameraDragRelay
// and KitScrollDragRelay.
class KitDragRelay : public Component {
 public:
  static void Describe(TypeInfo<KitDragRelay>& type);

  void OnPress(bool isPressed);
  void OnDrag(Vector2 pixels);
  void OnWheel(float notches);

 protected:
  virtual KitDraggable* Draggable() const = 0;
  void AtDestruction() override;

 private:
  Ref<KitDraggable> m_pressed;  // the target that got the presses, until the last release
  int32_t m_presses = 0;        // of several fingers
};

// Lets the player drag a draggable camera by this node.
class KitCameraDragRelay final : public KitDragRelay {
 public:
  static void Describe(TypeInfo<KitCameraDragRelay>& type);
  // Without one, drags have no effect.
  Ref<KitDraggableCamera> target;

 protected:
  KitDraggable* Draggable() const override { return target; }
};

// Lets the player drag a scroll view by this node.
class KitScrollDragRelay final : public KitDragRelay {
 public:
  static void Describe(TypeInfo<KitScrollDragRelay>& type);
  // Without one, drags have no effect.
  Ref<KitScrollView> target;

 protected:
  KitDraggable* Draggable() const override { return target; }
};

}  // namespace Engine
