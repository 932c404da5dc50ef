#pragma once

#include "engine/canvas/LayoutSource.h"
#include "engine/controls/ControlEvent.h"
#include "engine/pointer/FollowedPointer.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Whether a content can be pulled out of its viewport: without end, only for as long as it is held, or not at all.
enum class ScrollLimit : int32_t { None, Elastic, Clamped };

// Moves a content behind a viewport. The content follows the finger from where the drag began, glides on when it is
// released, and springs back when it was pulled out of the viewport. A content smaller than the viewport rests where
// its pivot is, so one with its pivot at the top stays there.
//
// It follows the finger that began the drag. Another one that drags it takes over when the first has gone, from where
// the content is then. Code may move the content during a drag: the finger goes on from there.
//
// Inside another scroll rectangle it hands drags outward that only the outer one can follow.
//
// Derived classes that override a hook call the one of this class, too.
class ScrollRectangle : public Component,
                        public BeginDragHandler,
                        public DragHandler,
                        public EndDragHandler,
                        public ScrollHandler {
 public:
  static void Describe(TypeInfo<ScrollRectangle>& type);

  // The node that moves behind the viewport.
  Ref<Node> content;
  Ref<Node> viewport;  // nil stands for its own node
  bool isHorizontal = true, isVertical = true;
  // What happens at the content's ends: nothing, it gives way and springs back, or it stops there.
  ScrollLimit limit = ScrollLimit::Elastic;
  // The content glides on after a drag.
  bool hasInertia = true;

  // Ends a glide.
  void StopMovement() { m_velocity = {}; }
  // Once a frame when the content has moved, whoever moved it, with the normalised position.
  ControlEvent<Vector2> moved;
  // The scroll position, from 0 at the left and the bottom to 1.
  Vector2 NormalizedPosition() const;

  void OnDisabled() override;
  void OnMayDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) final;
  void OnDrag(PointerEvent& event) final;
  void OnEndDrag(PointerEvent& event) final;
  void OnScroll(PointerEvent& event) override;
  void OnLateFrame() override;

 protected:
  Node& View() const;
  // The drag of the finger that it follows.
  virtual void DragBegan(PointerEvent& event);
  virtual void Dragged(PointerEvent& event);
  virtual void DragEnded(PointerEvent& event);
  // Whether the content is brought back when it is out of the viewport along the axis.
  virtual bool IsLimitedAlong(Axis axis) const { return axis == Axis::Horizontal ? isHorizontal : isVertical; }

 private:
  bool CanScroll() const;
  Rectangle ContentBounds() const;  // in the viewport's space
  Vector2 Excess() const;
  Vector2 UnlimitedPosition() const;
  void MoveContent(Vector2 by);
  ScrollRectangle* Outer() const;
  bool IsForOuter(const ScrollRectangle& outer, const PointerEvent& event) const;
  void FollowVelocity(float seconds);
  void TellMovement();

  FollowedPointer m_pointer;
  bool m_isDragging = false;
  Ref<Node> m_outer;      // the outer scroll rectangle that has taken the drag
  Vector2 m_fingerPoint;  // in the viewport's space
  Vector2 m_wanted;       // where the content would be under that finger if it had no limits
  Vector2 m_draggedTo;    // where the last drag event has left it
  Vector2 m_draggedBy;    // in this frame
  Vector2 m_velocity;     // units per second
  Ref<Node> m_lastContent;
  Vector2 m_lastPosition;
};

}  // namespace Engine
