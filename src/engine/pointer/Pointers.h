#pragma once

#include <memory>
#include <vector>

#include "engine/pointer/PointerEvent.h"
#include "engine/values/Dictionary.h"

namespace Engine {

// Turns what mouse and fingers do into events on nodes, at the start of each frame.
//
// Each finger is a pointer of its own, and so is each button of the mouse; on the desktop the left one counts as a
// finger. A finger's pointer is there from its press to its release; the mouse also hovers, from its first movement
// until a finger touches the screen.
class Pointers {
 public:
  // Adds pointer events to the frame loop. The hit receivers call this.
  static void Join();

  // The current pointers, by id.
  static Dictionary<int32_t, std::shared_ptr<PointerEvent>>& All();
  static PointerEvent* Find(int32_t id);  // null when that pointer isn't there
  // All that takes taps at a point of the screen through the receivers, front first (ScreenHits.h). What lies behind a
  // widget of the older kit doesn't.
  static std::vector<PointerHit> HitsAt(Vector2 screenPoint);

  // The node that hears of submit and cancel, or nil. A press selects the nearest node upward that handles selection or
  // these two, and whatever was selected before hears that it no longer is.
  static Node* Selected();
  // Selects a node, so that it hears of the keys; nil selects none.
  static void Select(Node* node);

  // Without the application focus no event runs, and held pointers are released without clicks.
  static bool HasFocus();
  static void SetFocus(bool hasFocus);

  // Pixels that a press may move before it becomes a drag.
  static float dragDistance;

  static void Describe(TypeInfo<Pointers>& type);

 private:
  static void RunFrame();
};

}  // namespace Engine
