#include "core/scene/SortingOrder.h"

#include "core/scene/ComponentSearch.h"
#include "engine/render/Renderer.h"
#include "engine/scene/ReusableList.h"

using Engine::Renderer;
using Engine::ReusableList;

void RealAdjustSortingOrder(Engine::Node* root, int32_t order) {
  if (!root) return;
  ReusableList<Renderer> renderers;
  root->GetAllBelow(*renderers, true);
  for (Renderer* renderer : renderers) renderer->SetSortingOrder(order);
}

void AdjustSortingOrder(Engine::Node* root, int32_t order) {
  if (!root) return;
  RealAdjustSortingOrder(root, order);
  ReusableList<SortingOffset> offsets;
  root->GetAllBelow(*offsets, true);
  for (SortingOffset* offset : offsets) RealAdjustSortingOrder(&offset->GetNode(), order + offset->m_sortorder);
}

void AdjustRenderQueue(Engine::Node* root, int32_t renderQueue, int32_t sortingOrder) {
  ReusableList<Renderer> renderers;
  GetAllWidget(root, *renderers);
  for (Renderer* renderer : renderers) {
    if (sortingOrder != -1) renderer->SetSortingOrder(sortingOrder);
    if (renderQueue == -1) continue;
    for (const Engine::Ref<Engine::Material>& material : renderer->OwnMaterials()) {
      if (material) material->SetRenderQueue(renderQueue);
    }
  }
}
