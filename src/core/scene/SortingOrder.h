#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace Engine {
class Renderer;
}

// Base of components that add an offset to the sorting order of their node and all below it.
class SortingOffset : public Engine::Component {
 public:
  int32_t m_sortorder = 0;
};

// Gives all renderers and the older windows' panels at and below the node, hidden or not, one sorting order. Canvases
// keep theirs.
void RealAdjustSortingOrder(Engine::Node* root, int32_t order);
// Gives all renderers and the older windows' panels at and below the node, hidden or not, one sorting order, plus the
// offsets of the nodes that have one (ResetSortingOrder); of nested ones the inner one alone counts.
void AdjustSortingOrder(Engine::Node* root, int32_t order);

// For the first renderer of each node; -1 leaves the one or the other as it is. The queue is that of the renderer's own
// materials.
void AdjustRenderQueue(Engine::Node* root, int32_t renderQueue, int32_t sortingOrder);
void SetRenderQueue(Engine::Renderer& renderer, int32_t renderQueue);
