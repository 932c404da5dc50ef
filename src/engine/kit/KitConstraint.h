#pragma once

#include "engine/values/Vectors.h"

namespace Engine {

// The offset that brings a rectangle within an area. One that is larger than the area only has to cover it; one that
// already fits gets 0.
class KitConstraint {
 public:
  // The content of a list: smaller ones lie at the area's left and top edges.
  static Vector2 OfContent(const Rectangle& content, const Rectangle& area);
  // A part that is to be seen: smaller ones may lie anywhere from left to right, and at the top edge.
  static Vector2 OfPart(const Rectangle& part, const Rectangle& area);
};

}  // namespace Engine
