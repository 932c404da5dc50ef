#pragma once

#include "engine/pointer/PointerEvent.h"

namespace Engine {

// What one pointer does in a frame, as events.
class PointerSteps {
 public:
  // Hit-tests the pointer's position and sends enter and exit events. A missing hit is empty.
  static void Move(PointerEvent& event, Vector2 position);
  static void Press(PointerEvent& event);
  static void Drag(PointerEvent& event);
  // Up, click and the drag's end. A cancelled press has no click.
  static void Release(PointerEvent& event, bool isCancelled);
  static void Leave(PointerEvent& event);

 private:
  static void Hover(PointerEvent& event, Node* node);
  static void BeginDrag(PointerEvent& event);
};

}  // namespace Engine
