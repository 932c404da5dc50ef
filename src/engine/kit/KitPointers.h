#pragma once

#include <cstdint>
#include <optional>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;

// Follows the mouse and every finger at the start of each frame, and turns what they do into the kit's events.
//
// A press goes to the node under the pointer, which hears all that follows until the release, wherever the pointer
// goes. A click follows when the release is above the same node, unless the pointer has dragged and the node listens to
// drags.
class KitPointers {
 public:
  static void Describe(TypeInfo<KitPointers>& type);
  // Adds the kit's events to the frame loop. The event cameras call this.
  static void Join();

  // What lies under the mouse, or under the finger that came last while one is there.
  static Node* Hovered();
  // The node that gets key events. A press selects the node that it hits.
  static Node* Selected();
  static void Select(Node* node);

  // These do for the kit's nodes what Presses does for a canvas.
  static bool IsPressOn(const Node& node);
  static bool IsPressOnAny();
  static void KeepPress(const Node& node, Node& area);
  static void EndPress(const Node& node);

  // The id of the pointer whose event is being sent, as ScreenPointer has it. None while code calls the handlers.
  static std::optional<int32_t> CurrentPointer();
  // Through the pointer whose event is being sent, from the camera that it was pressed in.
  static Ray CurrentRay();

  // Whether each click leaves a line in the log with the path of its node.
  static inline bool logsClicks = true;
};

}  // namespace Engine
