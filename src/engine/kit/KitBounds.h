#pragma once

#include "engine/values/Vectors.h"

namespace Engine {

class Node;

enum class KitReach : bool { Shown, WithInactive };

// The boxes around all kit widgets of a node and of those below it. Asking again costs little while nothing has moved.
// Without any widget the box is a point: the node's own place.
class KitBounds {
 public:
  static Bounds InWorld(Node& node, KitReach reach = KitReach::Shown);
  static Bounds InOwnSpace(Node& node, KitReach reach = KitReach::Shown);
  // Of the widgets below one node, in the space of another one.
  static Bounds InSpaceOf(Node& space, Node& content, KitReach reach = KitReach::Shown);
  static bool HasWidgets(Node& node, KitReach reach = KitReach::Shown);
};

}  // namespace Engine
