#pragma once

#include "engine/controls/ControlEvent.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Vectors.h"

namespace Engine {

enum class ScrollLimit : int32_t { None, Elastic, Clamped };

// Moves a content behind a viewport. The content follows the finger from where the drag began, glides on when it is
// released, and springs back when it was pulled out of the viewport. A content smaller than the viewport rests where
// its pivot is, so one with its pivot at the top stays there.
//
// Inside another scroll rectangle it hands drags outward that only the outer one can follow.
//
// Derived classes that override a hook or a handler call the one of this class, too.
class ScrollRectangle : public Component,
                        public BeginDragHandler,
                        public DragHandler,
                        public EndDragHandler,
                        public ScrollHandler {
 public:
  static void Describe(TypeInfo<ScrollRectangle>& type);

  Ref<Node> content;
  Ref<Node> viewport;  // its own node when there is none
  bool isHorizontal = true, isVertical = true;
  ScrollLimit limit = ScrollLimit::Elastic;
  bool hasInertia = true;

  void StopMovement() { m_velocity = {}; }
  // Once a frame when the content has moved, whoever moved it, with the normalised position.
  ControlEvent<Vector2> moved;
  // The scroll position, from 0 at the left and the bottom to 1.
  Vector2 NormalizedPosition() const;

  void OnDisabled() override;
  void OnMayDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnScroll(PointerEvent& event) override;
  void OnLateFrame() override;

 protected:
  Node& View() const;

 private:
  bool CanScroll() const;
  Rectangle ContentBounds() const;  // in the viewport's space
  Vector2 Excess() const;
  void MoveContent(Vector2 by);
  ScrollRectangle* Outer() const;
  bool IsForOuter(const ScrollRectangle& outer, const PointerEvent& event) const;
  void FollowVelocity(float seconds);
  void TellMovement();

  bool m_isDragging = false;
  Ref<Node> m_outer;  // the outer scroll rectangle that has taken the drag
  Vector2 m_dragPoint, m_dragPosition;
  Vector2 m_velocity;  // units per second
  Ref<Node> m_lastContent;
  Vector2 m_lastPosition;
};

}  // namespace Engine
