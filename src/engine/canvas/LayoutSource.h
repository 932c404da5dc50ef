#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Node;

enum class Axis : uint8_t { Horizontal, Vertical };

// The size that something asks for along an axis. Below 0 means unspecified.
struct LayoutWish {
  float minimum = -1, preferred = -1, flexible = -1;
  static void Describe(TypeInfo<LayoutWish>& type);
};

// A component that says how large its node should be: texts, images, layout elements.
class LayoutSource {
 public:
  // The width is settled before anybody asks for the height.
  virtual LayoutWish WishFor(Axis axis) = 0;
  // The highest priority that specifies a size wins; among equals the largest size.
  virtual int32_t LayoutPriority() const { return 0; }

  // The combined sizes of a node's components: 0 where none specifies one, and never preferred below the minimum.
  static LayoutWish WishOf(const Node& node, Axis axis);

 protected:
  ~LayoutSource() = default;
};

}  // namespace Engine
