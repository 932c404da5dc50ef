#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/Node.h"

namespace Engine {

// A node's sibling indices from the root down. Comparing them gives tree order, a node before its descendants.
inline std::vector<int> PlaceInTree(const Node& node) {
  std::vector<int> place;
  for (const Node* at = &node; at; at = at->Parent()) place.push_back(at->SiblingIndex());
  std::ranges::reverse(place);
  return place;
}

}  // namespace Engine
