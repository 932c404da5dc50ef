#pragma once

#include <vector>

#include "engine/scene/Node.h"

namespace Assets {

// Appends to a list of instances that nobody reports the ends of. Destroyed ones go when the list would have to grow;
// it then gets room for as many again as live, so that the walk is rare.
inline void AddInstance(std::vector<Engine::Ref<Engine::Node>>& instances, Engine::Node* instance) {
  if (instances.size() == instances.capacity()) {
    std::erase_if(instances, [](const Engine::Node* other) { return !other; });
    instances.reserve(2 * instances.size());
  }
  instances.push_back(instance);
}

}  // namespace Assets
