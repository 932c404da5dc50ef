#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Vectors.h"
#include "ui/widgets/layout/RectOffset.h"

class MVUILayout;

namespace Widgets {

class Flow;

// A flag for each axis.
struct AxisFlags {
  // Each says whether the margin on its axis is a percentage of the parent's size.
  bool x = false, y = false;
  static void Describe(Engine::TypeInfo<AxisFlags>& type);
};

}  // namespace Widgets

// The nodes of a window with their layouts, so that a pass over the whole window searches for no component.
// The root is an empty entry whose only child is the window's node.
struct MVUILayoutTree {
  Engine::Ref<MVUILayout> layout;
  Engine::Ref<Engine::Node> obj;
  std::vector<MVUILayoutTree> children;

  // Gives the lists of children back to the list pool.
  void Recycle();
};

// Arranges the active children of its node, each by what the child's own layout asks for: in rows that wrap (Auto),
// pinned to one of nine points, or covering another node (Extend). The node can take its size from its content, and one
// flowed child can take the room that is left.
//
// Nothing happens by itself: whoever changes a window starts a pass, which lays out children before their parents.
class MVUILayout final : public Engine::Component {
 public:
  // Where a node lies in its parent. None: nobody places it; Auto: the parent's flow does; Extend: it covers another
  // node.
  enum class Align : int32_t {
    None,
    Auto,
    Extend,
    CenterCenter,
    CenterLeft,
    CenterRight,
    TopCenter,
    BottomCenter,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight
  };

  static void Describe(Engine::TypeInfo<MVUILayout>& type);

  // The free space between the node's edges and its children, in whole units.
  RectOffset& Padding();
  // The free space between two children in a row, and between two rows.
  Engine::Vector2 m_childSpacing;
  // The node becomes as wide as its children with their left margins. The padding doesn't count.
  bool m_autoWidth = false;
  // The node becomes as high as its children with their upper margins. The padding doesn't count.
  bool m_autoHeight = false;
  // Children without a layout of their own are measured, too.
  bool simplifyLayout = false;
  // UpdateView doesn't lay out what is inside the node.
  bool ignoreChild = false;

  // How the parent places this node: Auto puts it into the parent's rows, Extend where `m_extendSrc` is, as large as
  // that with the padding, and the others pin it to that point of the parent. None leaves it where it is.
  Align m_align = Align::None;
  // The distance from where the node is aligned, inward from an edge, and rightward and downward from a centre.
  Engine::Vector2 m_margin;
  // On these axes the margin is a percentage of the parent's size, but not in the parent's rows.
  Widgets::AxisFlags marginByPercent;
  // With the alignment Extend the node covers this one, with its own padding around.
  Engine::Ref<Engine::Node> m_extendSrc;
  // With the alignment Extend this node's layout takes over the padding.
  Engine::Ref<Engine::Node> m_extendDst;
  // The node takes the width or height that its siblings in the parent's rows leave. Only one of them can.
  bool fillWidth = false, fillHeight = false;
  // What a filling node leaves free of the room that it could take.
  Engine::Vector2 fillPadding;
  // The parent's layout passes over the node, as if it weren't there.
  bool ignoreSelf = false;

  Engine::Vector2 GetRealMargin(Engine::Vector2 containerSize) const;

  // This container alone. With a tree entry its children stand for the node's.
  void LayoutView(const MVUILayoutTree* tree = nullptr);
  // The own subtree, then the ancestors whose size depends on it.
  void UpdateView();
  static void UpdateView(Engine::Node* trans);
  static void UpdateView(const MVUILayoutTree& tree);
  // Appends the subtree of `trans` to the children of `root`.
  static void GetLayoutTree(Engine::Node* trans, MVUILayoutTree& root);

  // Nothing happens to a node that is missing or has no rectangle.
  static void SetRectSize(Engine::Node* trans, Engine::Vector2 size);
  static void SetAlign(Engine::Node* trans, Align align, Engine::Vector2 margin,
                       const RectOffset& border = defaultBorder);
  static constexpr RectOffset defaultBorder{};

 private:
  struct SortedChildren;

  void AtJoining() override;
  void SortChildren(const MVUILayoutTree* tree, SortedChildren& sorted);
  Widgets::Flow BeginFlow();
  Engine::Vector2 PlaceFlowed(const std::vector<MVUILayout*>& autoLayouts);
  Engine::Vector2 GetFillLayoutSize(const std::vector<MVUILayout*>& autoLayouts, const MVUILayout& fillLayout);
  // The box around the children, for a container of the assumed size.
  Engine::Vector2 UpdateSizeWithAlignLayout(const MVUILayoutTree* tree, Engine::Vector2 autoLayoutSize) const;
  Engine::Node* ExtendSource() const;
  void CoverSource();

  std::shared_ptr<RectOffset> m_padding = std::make_shared<RectOffset>();
};

// Shows the ignoreSelf flag of the layout beside it to whoever inspects the node.
class MVUILayoutHelper final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUILayoutHelper>& type);

  // The layout whose flag is shown.
  Engine::Ref<MVUILayout> layout;
  // The flag of that layout.
  bool ignoreSelf = false;

  void OnCreated() override;
  void OnFrame() override;
};
