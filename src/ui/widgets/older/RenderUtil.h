#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "ui/widgets/older/RenderContainer.h"

namespace MaVo::Xml2Prefab {

// The containers below a node, for one layout pass. A node without a container is left out with all below it.
struct RenderTree {
  Engine::Ref<RenderContainer> m_node;
  RenderTree* m_parent = nullptr;
  std::vector<std::unique_ptr<RenderTree>> m_child_list;

  std::string Print(std::string_view prefix) const;
};

// Lays out the generated screens of the older kit: children flow, are aligned or are framed, automatic sizes follow the
// content, and the body of a page takes the height between its head and its foot. Callers whose content has changed do
//
//   if (const auto tree = RenderUtil::GenerateRenderTree(node)) {
//     RenderUtil::SetRenderTreeDirty(*tree);
//     RenderUtil::UpdateUI(*tree, true);
//   }
//
// or Widgets::LayOutContainers (UpdateView.h), which is the same. Containers that are neither dirty nor of automatic
// size are left alone. `dyn_dis` takes the gaps between blocks from the spacing table.
class RenderUtil {
 public:
  // Of the root's own container, or else of the first page below it. Null, with an error, when there is neither.
  static std::unique_ptr<RenderTree> GenerateRenderTree(Engine::Node& root);
  static std::unique_ptr<RenderTree> InnerGenerateRenderTree(RenderTree* parent, Engine::Node& node);
  static void SetRenderTreeDirty(RenderTree& tree);
  // Also tells the scroll views in it their new viewports. Containers that were destroyed meanwhile leave the tree.
  static void UpdateUI(RenderTree& tree, bool dyn_dis);

  // The steps of a pass. The first two say whether the container has changed.
  static bool UpdateContainerUI(RenderTree& tree, bool dyn_dis);
  static bool ReplaceContainer(RenderTree& tree, bool is_dirty, bool need_resize);
  static void ReplaceContainerWithAuto(RenderTree& tree);
  static void ReplaceContainerWithAim(RenderTree& tree);
  static void ReplaceContainerWithExtend(RenderTree& tree);
  // Fits a container to its children, or to its widgets when it has none.
  static void CalculateContainerSize(RenderTree& tree, bool only_auto = false);
  // Resizes a container and moves its children along.
  static void CalculateContainerSize(RenderTree& tree, float width, float height, float y_offset);

  // The centre of a child whose margin begins at that corner.
  static Engine::Vector3 GetContainerPosition(float x, float y, float width, float height, float margin_x,
                                              float margin_y);
  static Engine::Vector3 GetAlignPosition(Anchor anchor, float parent_width, float parent_height, float width,
                                          float height, float margin_x, float margin_y);
  static Engine::Vector2 GetCenterPos(Anchor pivot, float width, float height);  // from the pivot to the centre
  static void FixRenderContainerPosition(RenderContainer& container);            // from the centre to the pivot
  // The frames below a body that follow its size, level by level.
  static std::vector<Engine::Node*> GetTransformListWithBodyExt(Engine::Node& node);

  // For finished templates: destroys the containers that no pass needs, and says how many.
  static int32_t RemoveUnnecessaryRenderContainer(RenderTree& tree);
};

}  // namespace MaVo::Xml2Prefab
