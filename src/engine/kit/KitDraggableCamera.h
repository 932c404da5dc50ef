#pragma once

#include "engine/kit/KitDraggable.h"

namespace Engine {

// Beside a camera of its own: the player scrolls a content by dragging that camera over it, within the bounds of all
// widgets below the content's root.
class KitDraggableCamera final : public KitDraggable {
 public:
  static void Describe(TypeInfo<KitDraggableCamera>& type);

  // The camera stays over the widgets below this node.
  void SetBoundsRoot(Node* root);
  Vector2 scale{1, 1};  // of its movement against the pointer's; 0 locks an axis

  Bounds ContentBounds() const;  // in the world
  // How far the content would have to move to fit the view: the camera has to move the other way.
  Vector3 ConstraintOffset() const;
  // How far the content would have to move to fit the view, in the camera's own space. y is above 0 when the content
  // was pulled down past its top, below 0 when it was pulled up past its bottom.
  Vector3 CameraOffset() const;
  bool ConstrainToBounds(bool immediate) override;

 protected:
  void Scroll(Vector2 pixels) override;
  void StopSpring() override;
  const Camera* ViewedBy() const override;

 private:
  Ref<Node> m_boundsRoot;
};

}  // namespace Engine
