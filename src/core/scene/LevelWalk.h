#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"

// A breadth-first walk, until `visit` asks to stop. Each walk has a queue of its own, so `visit` may start another.
template <class Visit>
void WalkByLevels(Engine::Node& root, const Visit& visit) {
  Engine::ReusableList<Engine::Node> queue;
  queue->push_back(&root);
  for (size_t next = 0; next < queue->size(); ++next) {
    Engine::Node* node = (*queue)[next];
    if (visit(*node)) return;
    queue->insert(queue->end(), node->Children().begin(), node->Children().end());
  }
}
