/*
 * Takes a pointer through one frame of pressing, dragging and releasing, and tells the listeners
 * what happened. Run picks the phases: Press remembers the node and resets the counters, Move
 * decides when a drag starts, and Release ends it and leaves the choice between click and drop to
 * ClickOrDrop. They share the pointer's state, and its position, current node and press time must
 * be set before Run, as nothing here sets them.
 */
#include "city/input/PointerStep.h"

#include "engine/device/Guarded.h"
#include "engine/scene/Node.h"

using Engine::TellAll;

namespace City {

namespace {

constexpr float kLongestClickSeconds = 0.2f;
constexpr float kDoubleClickSeconds = 0.35f;

}  // namespace

// A node held from before is released ahead of a new press, so both can come in one frame. With
// nothing held, the release comes last, so a tap within a single frame is still pressed and then
// released.
void PointerStep::Run(bool isPressed, bool isReleased) {
  const bool wasPressed = pointer.pressed;
  ++pointer.framesHeld;
  if (wasPressed && isReleased) Release();
  if (isPressed) {
    Press();
  } else if (pointer.pressed) {
    Move();
  }
  if (!wasPressed && isReleased) Release();
}

void PointerStep::Press() {
  pointer.pressStarted = true;
  // A press can arrive while a node is still held; that node is told of its end before another
  // takes its place.
  if (pointer.pressed) TellAll(onPress, pointer.pressed, false);
  pointer.pressed = pointer.dragged = pointer.current;
  pointer.clickNotification = ClickNotification::BasedOnDelta;
  pointer.totalDelta = {};
  pointer.framesHeld = 0;
  pointer.lastPos = pointer.pos;
  pointer.dragStarted = events.isDragging = false;
  if (pointer.pressed) TellAll(onPress, pointer.pressed, true);
}

void PointerStep::Move() {
  const bool isOverAnother = pointer.last.Get() != pointer.current.Get();
  // A still pointer counts as moved when another node has come under it.
  if (pointer.delta.SquaredLength() == 0 && !isOverAnother) return;
  pointer.totalDelta = pointer.totalDelta + pointer.delta;

  const bool starts = !pointer.dragStarted && mayStartDrag && (isOverAnother || HasMovedMoreThan(dragThreshold));
  if (starts) {
    pointer.dragStarted = true;
    // The first drag step carries the whole way since the press, so the node doesn't lag behind:
    // if the third move of 4 starts the drag, it is told 12.
    pointer.delta = pointer.totalDelta;
  }
  if (!pointer.dragStarted) return;

  events.isDragging = true;
  // So a drag that starts by moving onto another node tells its start twice, which scripts are used to.
  if (starts) RaiseDragStart();
  if (isOverAnother) RaiseDragStart();
  TellAll(events.onDrag, pointer.dragged, pointer.delta);
  pointer.last = pointer.current;
  if (pointer.clickNotification == ClickNotification::BasedOnDelta && HasMovedMoreThan(clickThreshold)) {
    // Moving back doesn't restore the click; only the next Press does.
    pointer.clickNotification = ClickNotification::None;
  }
}

void PointerStep::RaiseDragStart() {
  TellAll(events.onDragStart, pointer.dragged);
  TellAll(PointerEvents::onAllDragStart, pointer.dragged);
  TellAll(events.onDragOver, pointer.last, pointer.dragged);
}

// The listeners are told while the pressed and dragged nodes are still set, and ClickOrDrop needs
// them too, so they are cleared last.
void PointerStep::Release() {
  pointer.pressStarted = false;
  if (pointer.pressed) {
    if (pointer.dragStarted) {
      TellAll(events.onDragOut, pointer.last, pointer.dragged);
      TellAll(events.onDragEnd, pointer.dragged);
      TellAll(PointerEvents::onAllDragEnd, pointer.dragged);
    }
    TellAll(onPress, pointer.pressed, false);
    if (scheme == ControlScheme::Mouse) TellAll(events.onHover, pointer.current, true);
    events.mHover = pointer.current;
    ClickOrDrop();
  }
  pointer.pressed = pointer.dragged = nullptr;
  pointer.dragStarted = events.isDragging = false;
}

void PointerStep::ClickOrDrop() {
  const bool mayClick = pointer.clickNotification != ClickNotification::None;
  // The end of a tap is seen in the next frame, however long this one takes.
  const bool isBrief = now - pointer.pressTime < kLongestClickSeconds || pointer.framesHeld == 1;
  const bool isCandidate =
      isBrief && pointer.totalDelta.SquaredLength() < dragThreshold * dragThreshold &&
      (pointer.dragged.Get() == pointer.current.Get() || (scheme != ControlScheme::Controller && mayClick));
  if (!isCandidate) {
    if (pointer.dragStarted) TellAll(events.onDrop, pointer.current, pointer.dragged);
    return;
  }
  if (!mayClick || !pointer.pressed || pointer.pressed.Get() != pointer.current.Get()) return;

  TellAll(onClick, pointer.pressed);
  TellAll(PointerEvents::onAllClick, pointer.pressed);
  // Every click restarts the span, so clicks at 1.0, 1.3 and 1.6 seconds give two double clicks,
  // each after its own onClick.
  if (now < pointer.clickTime + kDoubleClickSeconds) TellAll(events.onDoubleClick, pointer.pressed);
  pointer.clickTime = now;
}

}  // namespace City
