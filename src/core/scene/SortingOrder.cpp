/*
 * Sets the drawing order of whole trees. The base order is written to everything first and the
 * offsets afterwards, since each pass overwrites what the earlier one set.
 */
#include "core/scene/SortingOrder.h"

#include "core/scene/ComponentSearch.h"
#include "engine/kit/KitPanel.h"
#include "engine/render/Renderer.h"
#include "engine/scene/ReusableList.h"

using Engine::Renderer;
using Engine::ReusableList;

namespace {

template <class Drawn>
void SetSortingOrder(const Engine::Node& root, int32_t order) {
  ReusableList<Drawn> all;
  root.GetAllBelow(*all, true);
  for (Drawn* drawn : all) drawn->SetSortingOrder(order);
}

}  // namespace

void RealAdjustSortingOrder(Engine::Node* root, int32_t order) {
  if (!root) return;
  SetSortingOrder<Renderer>(*root, order);
  SetSortingOrder<Engine::KitPanel>(*root, order);
}

void AdjustSortingOrder(Engine::Node* root, int32_t order) {
  if (!root) return;
  RealAdjustSortingOrder(root, order);
  ReusableList<SortingOffset> offsets;
  root->GetAllBelow(*offsets, true);
  // Offsets add to the base order, not to each other: with order 10, an offset of 3 gives 13, and
  // one of 5 nested in it gives 15, not 18.
  for (SortingOffset* offset : offsets) RealAdjustSortingOrder(&offset->GetNode(), order + offset->m_sortorder);
}

void AdjustRenderQueue(Engine::Node* root, int32_t renderQueue, int32_t sortingOrder) {
  ReusableList<Renderer> renderers;
  GetAllWidget(root, *renderers);
  for (Renderer* renderer : renderers) {
    // As -1 means leave it, neither value can be set to -1 here.
    if (sortingOrder != -1) renderer->SetSortingOrder(sortingOrder);
    if (renderQueue != -1) SetRenderQueue(*renderer, renderQueue);
  }
}

void SetRenderQueue(Renderer& renderer, int32_t renderQueue) {
  for (const Engine::Ref<Engine::Material>& material : renderer.OwnMaterials()) {
    // A renderer may have empty material slots.
    if (material) material->SetRenderQueue(renderQueue);
  }
}
