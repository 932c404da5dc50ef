#pragma once

#include "engine/kit/KitDraggable.h"
#include "engine/kit/KitWidget.h"

namespace Engine {

// Along which axes a drag moves the content.
enum class KitMovement : int32_t { Horizontal, Vertical, Both, Custom };

// Beside a panel that clips: the player scrolls all that is below it by dragging. The panel moves with the pointer
// while its region stays where it is.
class KitScrollView final : public KitDraggable {
 public:
  static void Describe(TypeInfo<KitScrollView>& type);

  KitMovement movement = KitMovement::Both;
  Vector2 customMovement;  // against the pointer's, when the movement is custom; 0 locks an axis
  // Which point of the content ResetPosition puts on the same point of the view.
  KitPivot contentPivot = KitPivot::TopLeft;

  // The widgets below it and the panel's region, both in the panel's own space.
  Rectangle ContentRectangle() const;
  Rectangle ViewRectangle() const;
  // Puts the content where `contentPivot` says, without a spring.
  void ResetPosition();

  // Moves the content in the world, also past its limits.
  void MoveAbsolute(Vector3 byWorld);
  void MoveRelative(Vector3 by);  // in the space of the panel's parent

  // How far the content would have to move to lie well in the view. y is above 0 when it was pulled down past its top.
  Vector2 ConstraintOffset() const;
  bool ConstrainToBounds(bool immediate) override;

 protected:
  void Scroll(Vector2 pixels) override;
  void StopSpring() override;
  const Camera* ViewedBy() const override;

 private:
  Vector2 Axes() const;
};

}  // namespace Engine
