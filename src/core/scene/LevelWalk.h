#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"

// Visits a node, then its children in order, then all of theirs, until `visit` says that it has seen enough. Each walk
// has a queue of its own, so whoever is visited may walk, too.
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
