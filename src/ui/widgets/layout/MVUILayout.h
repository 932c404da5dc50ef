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

  // As a container.
  RectOffset& Padding();  // an extending node shares it with the layout of its m_extendDst
  Engine::Vector2 m_childSpacing;
  bool m_autoWidth = false, m_autoHeight = false;  // the size of the children's box, without the padding
  bool simplifyLayout = false;                     // children without a layout are measured too
  bool ignoreChild = false;                        // passes don't enter the node

  // As a child.
  Align m_align = Align::None;
  Engine::Vector2 m_margin;  // inward from the alignment point; rightward and downward from a centre
  Widgets::AxisFlags marginByPercent;
  Engine::Ref<Engine::Node> m_extendSrc, m_extendDst;
  bool fillWidth = false, fillHeight = false;
  Engine::Vector2 fillPadding;
  bool ignoreSelf = false;  // neither placed, measured nor entered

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

  Engine::Ref<MVUILayout> layout;
  bool ignoreSelf = false;

  void OnCreated() override;
  void OnFrame() override;
};
