#pragma once

#include "engine/scene/Node.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Nodes that shake are displaced only while a frame is laid out and drawn: the offsets are added after all motion and
// taken back before the next frame's input. So whoever reads or moves such a node meets its real place, and a shake
// that ends early leaves nothing behind.
class Shakes {
 public:
  // For this frame; a second offset of the same shake replaces the first.
  static void Set(const void* shake, Node& node, Vector3 localOffset);
  // Ends what this shake has added, wherever the frame is.
  static void End(const void* shake);
};

}  // namespace Engine
