#pragma once

#include <cstdint>

namespace Engine {

class Node;

// Numbers the active nodes in the order of the tree, a node before its descendants, for whoever sorts many of them.
class TreeOrder {
 public:
  // Walks the scene when a node has changed its place or its activity since the last time.
  static uint32_t Of(const Node& node);

  static void MarkChanged() { ++s_changes; }
  static uint32_t Changes() { return s_changes; }

 private:
  static inline uint32_t s_changes = 1;
};

}  // namespace Engine
