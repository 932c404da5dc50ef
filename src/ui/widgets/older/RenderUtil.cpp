// The render tree and the pass over it. The rules for placing and sizing are in RenderPlacement.cpp.
#include "ui/widgets/older/RenderUtil.h"

#include <algorithm>
#include <array>

#include "base/runtime/Debuger.h"
#include "core/scene/LevelWalk.h"
#include "engine/kit/KitPicture.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Measures.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/older/ViewPortOwner.h"

namespace MaVo::Xml2Prefab {
namespace {

using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

// The order matters: UpdatePage takes the head, body and foot by the indices 0, 1 and 2.
constexpr std::array<std::string_view, 3> kPageParts = {"head", "body", "foot"};

bool IsAutoSized(const RenderContainer& container) {
  return container.m_auto_width || container.m_auto_height;
}

// Gives a tree with exactly these three children, or with none when a part is missing or has no
// container. The broken page still gets a tree, but IsPage then fails, so UpdateUI treats it as a
// plain container.
std::unique_ptr<RenderTree> GeneratePageTree(RenderContainer& page) {
  auto tree = std::make_unique<RenderTree>();
  tree->m_node = &page;
  for (const std::string_view name : kPageParts) {
    Node* part = page.GetNode().Find(name);
    if (!part || !part->Get<RenderContainer>()) {
      Debuger::LogError("[Error]: Check Your UI Window!");
      tree->m_child_list.clear();
      break;
    }
    tree->m_child_list.push_back(RenderUtil::InnerGenerateRenderTree(tree.get(), *part));
  }
  return tree;
}

// Compares the number of children as well as their ids, so UpdatePage may index all three without
// a check. It reads the children's containers, so DropDestroyed has to run first.
bool IsPage(const RenderTree& tree) {
  return std::ranges::equal(tree.m_child_list, kPageParts,
                            [](const auto& child, std::string_view id) { return child->m_node->m_id == id; });
}

// False when the tree's own container is gone.
bool DropDestroyed(RenderTree& tree) {
  // Works from the bottom up and drops a lost container with its whole subtree. After a true
  // result no m_node in the tree is null, which the steps of the pass rely on.
  std::erase_if(tree.m_child_list, [](const auto& child) { return !DropDestroyed(*child); });
  return tree.m_node;
}

void UpdateViewPorts(const Node& root) {
  std::vector<Widgets::ViewPortOwner*> views;
  UiRoot::CollectMeasured(root, views);
  std::vector<Engine::Ref<Node>> nodes;
  for (auto* view : views) nodes.emplace_back(&dynamic_cast<Engine::Component&>(*view).GetNode());
  // A view that hears of its viewport may refill, which destroys nodes.
  for (Node* node : nodes) {
    const auto* container = node ? node->Get<RenderContainer>() : nullptr;
    auto* view = container ? node->Get<Widgets::ViewPortOwner>() : nullptr;
    if (!view) continue;
    // The viewport goes out as its upper left and lower right corner: a size of 200 by 100 gives
    // the local points (-100, 50) and (100, -50).
    const Vector2 half = container->m_size / 2;
    view->UpdateViewPort(node->ToWorld({-half.x, half.y}), node->ToWorld({half.x, -half.y}));
  }
}

// The node must have a container, as those from GetTransformListWithBodyExt do. A body of 300 by
// 200 with the border (5, 5, 20, 10) gives a frame of 310 by 230, shifted up by (20 - 10) / 2 = 5
// because its upper border is thicker.
void FitFrameToBody(Node& node, const RenderContainer& body) {
  RenderContainer& frame = *node.Get<RenderContainer>();
  const Engine::Vector4 border = frame.m_border;
  frame.m_size = body.m_size + Vector2{border.x + border.y, border.z + border.w};
  if (frame.m_layout_type == LayoutType::BodyExtend) {
    node.SetPosition(body.GetNode().Position());
    frame.m_border_shift = frame.m_pivot_shift = {};
  }
  frame.SetShift(&RenderContainer::m_border_shift, {0, (border.z - border.w) / 2});
  if (auto* sprite = node.Get<Engine::KitSprite>()) {
    sprite->SetSize(Engine::ToInteger(frame.m_size.x), Engine::ToInteger(frame.m_size.y));
  }
}

// Needs a tree that passed IsPage, with the sizes of head and foot already settled by
// UpdateContainerUI.
void UpdatePage(RenderTree& page, bool dyn_dis) {
  RenderTree& body = *page.m_child_list[1];
  const Vector2 size = page.m_node->m_size;
  const float head = page.m_child_list[0]->m_node->m_size.y, foot = page.m_child_list[2]->m_node->m_size.y;
  RenderUtil::CalculateContainerSize(body, size.x, size.y - head - foot, 0);

  Node& node = body.m_node->GetNode();
  Vector3 position = node.LocalPosition();
  // In a page 1000 high with a head of 100 and a foot of 60, a body of 840 is centred at (1000 -
  // 840) / 2 - 100 = -20. Its upper edge is then at 400, just below the head.
  position.y = (size.y - body.m_node->m_size.y) / 2 - head;
  node.SetLocalPosition(position);
  for (Node* frame : RenderUtil::GetTransformListWithBodyExt(node)) FitFrameToBody(*frame, *body.m_node);

  UpdateViewPorts(node);
  if (!DropDestroyed(body)) return;
  // The first pass cleared the flags, and the views may have refilled since. Without new flags the
  // second pass would leave containers of fixed size as they are.
  RenderUtil::SetRenderTreeDirty(body);
  RenderUtil::UpdateContainerUI(body, dyn_dis);
}

}  // namespace

// A child's line gets the indent here and again as its own prefix, so with an empty prefix the
// levels begin after 0, 4 and 8 spaces.
std::string RenderTree::Print(std::string_view prefix) const {
  const std::string indent = std::string(prefix) + "  ";
  std::string text = std::string(prefix) + std::string(m_node ? m_node->DisplayName() : "") + "\n";
  for (const auto& child : m_child_list) text += indent + child->Print(indent);
  return text;
}

std::unique_ptr<RenderTree> RenderUtil::GenerateRenderTree(Node& root) {
  if (auto* first = root.GetBelow<RenderContainer>(true)) {
    Node& node = first->GetNode();
    // This test must come before the next one, since a name such as "shop_pop_page" also ends with
    // "_page" but has no head, body and foot to look for.
    if (&node == &root || node.Name().ends_with("pop_page")) return InnerGenerateRenderTree(nullptr, node);
    if (node.Name().ends_with("_page")) return GeneratePageTree(*first);
  }
  Debuger::LogError("[Error]: Check Your Trans RenderContainer!");
  return nullptr;
}

std::unique_ptr<RenderTree> RenderUtil::InnerGenerateRenderTree(RenderTree* parent, Node& node) {
  auto* container = node.Get<RenderContainer>();
  if (!container) return nullptr;
  auto tree = std::make_unique<RenderTree>();
  tree->m_node = container;
  tree->m_parent = parent;
  // Stays in the tree as a leaf, so ReplaceContainer fits it to its widgets and leaves the
  // containers below it alone.
  if (container->m_is_child_ignore) return tree;
  for (Node* child : node.Children()) {
    if (auto childTree = InnerGenerateRenderTree(tree.get(), *child))
      tree->m_child_list.push_back(std::move(childTree));
  }
  return tree;
}

// The flag sits on the container and not in the tree, so it outlasts this tree until a pass clears
// it.
void RenderUtil::SetRenderTreeDirty(RenderTree& tree) {
  for (const auto& child : tree.m_child_list) SetRenderTreeDirty(*child);
  if (tree.m_node) tree.m_node->m_is_dirty = true;
}

void RenderUtil::UpdateUI(RenderTree& tree, bool dyn_dis) {
  if (!DropDestroyed(tree)) return;
  UpdateContainerUI(tree, dyn_dis);
  // On a page only the body's scroll views hear of their viewports, after the body has its final
  // height.
  IsPage(tree) ? UpdatePage(tree, dyn_dis) : UpdateViewPorts(tree.m_node->GetNode());
}

// Children come before their parent, so their sizes are settled when the parent places them.
// Hidden children take no part in the spacing: upId stays at the last active child.
bool RenderUtil::UpdateContainerUI(RenderTree& tree, bool dyn_dis) {
  std::string_view upId;
  bool isDirty = tree.m_node->m_is_dirty, needsResize = false;
  for (const auto& childTree : tree.m_child_list) {
    RenderContainer& child = *childTree->m_node;
    if (child.GetNode().IsActive()) {
      // The operator |= evaluates its right side each time. With || a dirty child would keep its
      // later siblings from being updated.
      isDirty |= UpdateContainerUI(*childTree, dyn_dis);
      needsResize |= dyn_dis && MVUI::GetBlockSpacingInfo(upId, child.m_id, child.m_margin.y);
      upId = child.m_id;
    } else if (child.m_is_dirty) {
      // A hidden child is not laid out, but the parent has to close its gap once. Clearing the
      // flags keeps later passes from repeating that, so whoever shows the child again has to mark
      // it dirty.
      for (auto* hidden : child.GetNode().GetAllBelow<RenderContainer>(true)) hidden->m_is_dirty = false;
      isDirty = true;
    }
  }
  return (isDirty || needsResize || IsAutoSized(*tree.m_node)) && ReplaceContainer(tree, isDirty, needsResize);
}

// The first child's layout type decides how all the children are placed. Returning is_dirty, and
// not just a change of size, makes the parent dirty too, so a change travels up to the root.
bool RenderUtil::ReplaceContainer(RenderTree& tree, bool is_dirty, bool need_resize) {
  RenderContainer& container = *tree.m_node;
  const Vector2 sizeBefore = container.m_size;
  const bool fits = IsAutoSized(container) || (is_dirty && (need_resize || container.m_is_size_ingore_margin));
  if (tree.m_child_list.empty()) {
    if (fits) CalculateContainerSize(tree);
  } else if (is_dirty && tree.m_child_list.front()->m_node->m_layout_type == LayoutType::Extend) {
    ReplaceContainerWithExtend(tree);
  } else if (is_dirty) {
    ReplaceContainerWithAuto(tree);
    // Aligned children are placed by the size of their parent, so a first fit runs before
    // ReplaceContainerWithAim, and a second one follows it.
    if (fits) CalculateContainerSize(tree, true);
    ReplaceContainerWithAim(tree);
    if (fits) CalculateContainerSize(tree, false);
  }
  container.m_is_dirty = false;
  return is_dirty || container.m_size != sizeBefore;
}

// Outer frames come before the frames inside them, so moving an outer frame cannot displace an
// inner one that was already placed. The node itself is left out.
std::vector<Node*> RenderUtil::GetTransformListWithBodyExt(Node& node) {
  std::vector<Node*> frames;
  WalkByLevels(node, [&](Node& below) {
    const auto* container = &below == &node ? nullptr : below.Get<RenderContainer>();
    if (container && (container->m_layout_type == LayoutType::BodyExtend ||
                      container->m_layout_type == LayoutType::ScrollViewExtend)) {
      frames.push_back(&below);
    }
    return false;
  });
  return frames;
}

// Goes from the bottom up. A container stays if it has an id, sizes itself or has a direct child
// that does. Only the container is destroyed, not its node, and its tree entry stays with an empty
// m_node, hence the null checks.
int32_t RenderUtil::RemoveUnnecessaryRenderContainer(RenderTree& tree) {
  int32_t removed = 0;
  bool hasAutoSizedChild = false;
  for (const auto& child : tree.m_child_list) {
    removed += RemoveUnnecessaryRenderContainer(*child);
    hasAutoSizedChild |= child->m_node && IsAutoSized(*child->m_node);
  }
  if (!tree.m_node || !tree.m_node->m_id.empty() || IsAutoSized(*tree.m_node) || hasAutoSizedChild) return removed;
  Engine::DestroyNow(tree.m_node);
  return removed + 1;
}

}  // namespace MaVo::Xml2Prefab
