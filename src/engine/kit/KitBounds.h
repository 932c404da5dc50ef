#pragma once

#include "engine/values/Vectors.h"

namespace Engine {

class Node;

enum class KitReach : bool { Shown, WithInactive };

// The bounding boxes of all kit widgets on and below a node, cached while nothing moves. Without any widget the box is
// a point at the node's position.
//
// With `Shown`, hidden nodes below the measured one are left out. The measured one itself always counts, so that a
// window that is filled while it is hidden has the measures that it will have on the screen.
class KitBounds {
 public:
  static Bounds InWorld(Node& node, KitReach reach = KitReach::Shown);
  static Bounds InOwnSpace(Node& node, KitReach reach = KitReach::Shown);
  // Of the widgets below one node, in the space of another one.
  static Bounds InSpaceOf(Node& space, Node& content, KitReach reach = KitReach::Shown);
  static bool HasWidgets(Node& node, KitReach reach = KitReach::Shown);
};

}  // namespace Engine
