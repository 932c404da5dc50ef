#pragma once

#include <cstdint>

namespace Engine {

struct PointerEvent;
enum class PointerKind : int32_t;

// What a component derives from to hear of pointers on its node. All enabled ones of the node get the event.
// Down, clicks, drags and scrolls go to the nearest node upward that handles them; enter and exit to the hit node and
// all above it. After a release come up, click and the drag's end, in this order.
struct PointerDownHandler {
  virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler {
  virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct PointerClickHandler {
  virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct PointerEnterHandler {
  virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct PointerExitHandler {
  virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct BeginDragHandler {
  virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct DragHandler {
  // Called on a press on the node or below it, when a movement would become a drag. A handler that wants no drag
  // threshold sets event.dragsAtOnce.
  virtual void OnMayDrag(PointerEvent& /*event*/) {}
  virtual void OnDrag(PointerEvent& event) = 0;
};
struct EndDragHandler {
  virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct ScrollHandler {
  virtual void OnScroll(PointerEvent& event) = 0;
};
// Events for the one selected node. A control is selected by a press, or by code.
struct SelectHandler {
  virtual void OnSelect() = 0;
};
struct DeselectHandler {
  virtual void OnDeselect() = 0;
};
struct SubmitHandler {
  virtual void OnSubmit() = 0;
};
struct CancelHandler {
  virtual void OnCancel() = 0;
};

// For components that learn only at run time which kinds they handle.
struct AnyKindHandler {
  virtual bool Handles(PointerKind kind) const = 0;
  virtual void OnPointerEvent(PointerKind kind, PointerEvent& event) = 0;
};

}  // namespace Engine
