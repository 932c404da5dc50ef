#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/Node.h"

namespace Engine {

// Where a node is, from the top of the tree: smaller places come first, and a node comes before those below it.
inline std::vector<int> PlaceInTree(const Node& node) {
  std::vector<int> place;
  for (const Node* at = &node; at; at = at->Parent()) place.push_back(at->SiblingIndex());
  std::ranges::reverse(place);
  return place;
}

}  // namespace Engine
