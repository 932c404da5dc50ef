/*
 * Builds the render tree for a node, marks it dirty and lays it out, so that clean containers are
 * computed again too; a node without a tree is left alone.
 */
#include "ui/widgets/older/UpdateView.h"

#include "engine/scene/Node.h"
#include "ui/widgets/older/RenderUtil.h"

namespace Widgets {
namespace {

using MaVo::Xml2Prefab::RenderUtil;

// Returns the topmost container, or null.
RenderContainer* LayOutTreeAt(Engine::Node& node, bool usesBlockSpacing) {
  const auto tree = RenderUtil::GenerateRenderTree(node);
  if (!tree) return nullptr;
  RenderUtil::SetRenderTreeDirty(*tree);
  RenderUtil::UpdateUI(*tree, usesBlockSpacing);
  return tree->m_node;
}

}  // namespace

void LayOutContainers(Engine::Node& node, bool usesBlockSpacing) {
  LayOutTreeAt(node, usesBlockSpacing);
}

void UpdateView(Engine::Node& node) {
  if (RenderContainer* top = LayOutTreeAt(node, true)) top->m_is_dirty = true;
}

}  // namespace Widgets

void RenderContainer::ForceRefresh() {
  Widgets::UpdateView(GetNode());
}

void RenderContainer::SetShift(Engine::Vector2 RenderContainer::*kind, Engine::Vector2 shift) {
  // Only the difference from the stored shift is applied: going from 10 to 25 moves the node by
  // 15, and setting 25 again doesn't move it.
  GetNode().SetLocalPosition(GetNode().LocalPosition() + Engine::Vector3(shift - this->*kind));
  this->*kind = shift;
}
