#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Node;

enum class Axis : uint8_t { Horizontal, Vertical };

// How much room something wants along an axis. Below 0 it has no opinion.
struct LayoutWish {
  float minimum = -1, preferred = -1, flexible = -1;
  static void Describe(TypeInfo<LayoutWish>& type);
};

// A component that says how large its node should be: texts, images, layout elements.
class LayoutSource {
 public:
  // The width is settled before anybody asks for the height.
  virtual LayoutWish WishFor(Axis axis) = 0;
  // The highest one with an opinion wins; of equal ones the largest wish.
  virtual int32_t LayoutPriority() const { return 0; }

  // What all of a node's components come to; 0 where none has an opinion, and never preferred below the minimum.
  static LayoutWish WishOf(const Node& node, Axis axis);

 protected:
  ~LayoutSource() = default;
};

}  // namespace Engine
