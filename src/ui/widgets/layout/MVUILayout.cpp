/*
 * Computes sizes and positions for the children of layout nodes, from the leaves upward, because a
 * container may take its size from its content. A pass starts in one of the UpdateView overloads,
 * goes down through LayOutSubtree and calls LayoutView on the way back. The children come either
 * from the live nodes or from a tree that GetLayoutTree collected earlier, and LayoutChildren
 * hides the difference. LayoutView sorts the children by alignment, and the order of its steps
 * matters, as later ones use sizes set by earlier ones.
 */
#include "ui/widgets/layout/MVUILayout.h"

#include <algorithm>
#include <limits>

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/ReusableList.h"
#include "ui/widgets/layout/Flow.h"
#include "ui/widgets/layout/Sizing.h"

using Engine::Node;
using Engine::NodeRectangle;
using Engine::Vector2;

namespace {

constexpr float kEndless = std::numeric_limits<float>::infinity();

// A child as a pass sees it, whether it comes from the node or from a tree.
struct LayoutChild {
  Node* node = nullptr;
  MVUILayout* layout = nullptr;
  const MVUILayoutTree* entry = nullptr;

  bool TakesPart() const { return node && node->IsActive() && node->Rect() && !(layout && layout->ignoreSelf); }
};

// The children of a tree entry when there is one, else those of the node.
class LayoutChildren {
 public:
  LayoutChildren(const Node* node, const MVUILayoutTree* tree) : m_node(node), m_tree(tree) {}

  size_t Count() const { return m_tree ? m_tree->children.size() : m_node->Children().size(); }
  // Empty past the end: components that hear of a new size may destroy nodes in the middle of a pass.
  LayoutChild operator[](size_t index) const {
    if (index >= Count()) return {};
    if (m_tree) {
      const MVUILayoutTree& entry = m_tree->children[index];
      return {entry.obj, entry.layout, &entry};
    }
    Node* node = m_node->Children()[index];
    return {node, node->Get<MVUILayout>()};
  }

 private:
  const Node* m_node;
  const MVUILayoutTree* m_tree;
};

void LayOutSubtree(const LayoutChild& top);

// A child with ignoreChild isn't entered at all, so a pass from above doesn't run that child's own
// LayoutView either.
void EnterChild(const LayoutChild& child) {
  if (child.TakesPart() && !(child.layout && child.layout->ignoreChild)) LayOutSubtree(child);
}

void LayOutSubtree(const LayoutChild& top) {
  const LayoutChildren children(top.node, top.entry);
  // The count is read once, before any child is laid out. An index that has gone past the end by
  // then gives an empty child, which EnterChild skips.
  for (size_t i = children.Count(); i-- > 0;) EnterChild(children[i]);
  if (top.layout && !top.layout->IsDestroyed()) top.layout->LayoutView(top.entry);
}

// In the order of MVUILayout::Align, from CenterCenter on.
constexpr Vector2 kAnchorOfAlign[] = {{0.5f, 0.5f}, {0, 0.5f}, {1, 0.5f}, {0.5f, 1}, {0.5f, 0},
                                      {0, 1},       {1, 1},    {0, 0},    {1, 0}};

// The anchored position of an edge or of the centre along one axis. `forward` is where a margin moves a centred node.
float OffsetFromAnchor(float anchor, float margin, int32_t lowBorder, int32_t highBorder, float forward) {
  if (anchor == 0) return margin + lowBorder;
  if (anchor == 1) return -margin - highBorder;
  return forward * margin;
}

NodeRectangle& RectOfLayout(const MVUILayout& layout) {
  return *layout.GetNode().Rect();
}

}  // namespace

// Goes into the children first, since they can't be reached once their list is given back. The
// exchange leaves an empty vector, so a second call doesn't give the same list back again.
void MVUILayoutTree::Recycle() {
  for (MVUILayoutTree& child : children) child.Recycle();
  if (children.capacity() > 0) Engine::ListPool<MVUILayoutTree>::GiveBack(std::exchange(children, {}));
}

struct MVUILayout::SortedChildren {
  Engine::ReusableList<MVUILayout> flowed, anchored, extending;
  MVUILayout* fillLayout = nullptr;
};

void MVUILayout::AtJoining() {
  GetNode().MakeRect();
}

// The object can be shared: SortChildren hands it to the layout at m_extendDst, and a change
// through either layout then shows in both.
RectOffset& MVUILayout::Padding() {
  if (!m_padding) m_padding = std::make_shared<RectOffset>();
  return *m_padding;
}

Vector2 MVUILayout::GetRealMargin(Vector2 containerSize) const {
  return {marginByPercent.x ? containerSize.x * m_margin.x / 100 : m_margin.x,
          marginByPercent.y ? containerSize.y * m_margin.y / 100 : m_margin.y};
}

void MVUILayout::SetRectSize(Node* trans, Vector2 size) {
  if (!trans || !trans->Rect()) return;
  trans->Rect()->SetSize(size);
  Widgets::SizeHiddenLabels(*trans);
}

void MVUILayout::SetAlign(Node* trans, Align align, Vector2 margin, const RectOffset& border) {
  if (!trans || !trans->Rect()) return;
  NodeRectangle& rect = *trans->Rect();
  // Auto counts from the node's real pivot, so that the flow's corner holds for any pivot; the
  // other alignments count from the middle.
  const Vector2 reference = align == Align::Auto ? rect.Pivot() : Vector2{0.5f, 0.5f};
  if (align == Align::Auto) align = Align::TopLeft;
  // None and Extend end here, which also keeps the index within the nine anchors. TopLeft, for
  // one, is 5 past CenterCenter and gives {0, 1}.
  if (align < Align::CenterCenter || align > Align::BottomRight) return;

  const Vector2 anchor = kAnchorOfAlign[static_cast<int32_t>(align) - static_cast<int32_t>(Align::CenterCenter)];
  rect.SetAnchorMin(anchor);
  rect.SetAnchorMax(anchor);
  const Vector2 offset{OffsetFromAnchor(anchor.x, margin.x, border.left, border.right, 1),
                       OffsetFromAnchor(anchor.y, margin.y, border.bottom, border.top, -1)};
  const Vector2 size = rect.Size();
  // Auto with the margin {30, 20}, the size {100, 40}, a central pivot and no border: the offset
  // is {30, -20}, the pivot adds {50, -20}, and the anchored position is {80, -40}.
  rect.SetAnchoredPosition(offset + Vector2{(reference.x - anchor.x) * size.x, (reference.y - anchor.y) * size.y});
}

void MVUILayout::LayoutView(const MVUILayoutTree* tree) {
  if (!IsEnabled()) return;
  NodeRectangle& rect = RectOfLayout(*this);
  SortedChildren children;
  SortChildren(tree, children);

  for (MVUILayout* child : children.extending) {
    const Node* source = child->ExtendSource();
    if (!source) continue;
    const Vector2 size = source->Rect()->Size() + Vector2{child->Padding().Horizontal(), child->Padding().Vertical()};
    SetRectSize(&child->GetNode(), size);
    SetRectSize(&GetNode(), size);
  }
  // The filler is sized before PlaceFlowed, which reads its rectangle to place what follows it.
  if (MVUILayout* fill = children.fillLayout) {
    SetRectSize(&fill->GetNode(), GetFillLayoutSize(*children.flowed, *fill));
  }
  const Vector2 laidOut = PlaceFlowed(*children.flowed);
  for (MVUILayout* child : children.anchored) {
    // Percentages refer to laidOut, not to the rectangle, which still has its old size on an
    // automatic axis.
    SetAlign(&child->GetNode(), child->m_align, child->GetRealMargin(laidOut), Padding());
  }
  // Comes after the flowed and the pinned children, as a source among them has its place only now.
  for (MVUILayout* child : children.extending) child->CoverSource();

  const bool takesWidth = m_autoWidth && !fillWidth, takesHeight = m_autoHeight && !fillHeight;
  // An Extend node gets its size from its source, so its content isn't measured.
  if ((takesWidth || takesHeight) && m_align != Align::Extend && children.extending->empty()) {
    const Vector2 content = UpdateSizeWithAlignLayout(tree, laidOut);
    SetRectSize(&GetNode(), {takesWidth ? content.x : rect.Size().x, takesHeight ? content.y : rect.Size().y});
  }
}

void MVUILayout::SortChildren(const MVUILayoutTree* tree, SortedChildren& sorted) {
  const LayoutChildren children(&GetNode(), tree);
  for (size_t i = 0; i < children.Count(); ++i) {
    const LayoutChild child = children[i];
    MVUILayout* layout = child.layout;
    // None is passed over only for placing; UpdateSizeWithAlignLayout still measures such a child.
    if (!layout || !child.TakesPart() || layout->m_align == Align::None) continue;
    if (layout->m_align == Align::Extend) {
      sorted.extending->push_back(layout);
      MVUILayout* sharer = layout->m_extendDst ? layout->m_extendDst->Get<MVUILayout>() : nullptr;
      if (sharer) sharer->m_padding = layout->m_padding;
    } else if (layout->m_align == Align::Auto) {
      sorted.flowed->push_back(layout);
      // When several children want to fill, the last one is chosen and the others keep their
      // sizes.
      if (layout->fillWidth || layout->fillHeight) sorted.fillLayout = layout;
    } else {
      sorted.anchored->push_back(layout);
    }
  }
}

Widgets::Flow MVUILayout::BeginFlow() {
  return {Padding(), m_childSpacing, m_autoWidth ? kEndless : RectOfLayout(*this).Size().x};
}

// Returns the size that percentages and the measuring refer to.
Vector2 MVUILayout::PlaceFlowed(const std::vector<MVUILayout*>& autoLayouts) {
  Widgets::Flow flow = BeginFlow();
  for (MVUILayout* child : autoLayouts) {
    SetAlign(&child->GetNode(), Align::Auto, flow.Place(RectOfLayout(*child).Size(), child->m_margin));
  }
  const Vector2 size = RectOfLayout(*this).Size(), used = flow.UsedSize();
  return {m_autoWidth ? std::max(used.x, 0.0f) : size.x, m_autoHeight ? std::max(used.y, 0.0f) : size.y};
}

Vector2 MVUILayout::GetFillLayoutSize(const std::vector<MVUILayout*>& autoLayouts, const MVUILayout& fillLayout) {
  const Vector2 own = RectOfLayout(fillLayout).Size();
  const Vector2 collapsed{fillLayout.fillWidth ? 0 : own.x, fillLayout.fillHeight ? 0 : own.y};
  Widgets::Flow flow = BeginFlow();
  for (const MVUILayout* child : autoLayouts) {
    // The filler takes part with no size on its filling axes, so that its margin and spacing still
    // count. In a container 500 wide without padding or margins, a sibling of 120 and a spacing of
    // 10 use 130, which leaves 370.
    flow.Place(child == &fillLayout ? collapsed : RectOfLayout(*child).Size(), child->m_margin);
  }
  const Vector2 left = RectOfLayout(*this).Size() - flow.UsedSize() - fillLayout.fillPadding;
  return {fillLayout.fillWidth ? left.x : own.x, fillLayout.fillHeight ? left.y : own.y};
}

Vector2 MVUILayout::UpdateSizeWithAlignLayout(const MVUILayoutTree* tree, Vector2 autoLayoutSize) const {
  // The box starts inside out, so the first child sets all its sides. Without a child the
  // difference is negative infinity, and the result is 0.
  Vector2 low{kEndless, kEndless}, high{-kEndless, -kEndless};
  const LayoutChildren children(&GetNode(), tree);
  for (size_t i = 0; i < children.Count(); ++i) {
    const LayoutChild child = children[i];
    if (!child.TakesPart() || !(child.layout || tree || simplifyLayout)) continue;
    const NodeRectangle& rect = *child.node->Rect();
    const Vector2 size = rect.Size();
    // Uses the assumed size, as the rectangle isn't resized yet. Anchor 0, position 80, pivot 0.5
    // and size 100 give a left edge at 30.
    const float left = autoLayoutSize.x * rect.AnchorMin().x + rect.AnchoredPosition().x - rect.Pivot().x * size.x;
    const float bottom = autoLayoutSize.y * rect.AnchorMin().y + rect.AnchoredPosition().y - rect.Pivot().y * size.y;
    const Vector2 margin = child.layout ? child.layout->GetRealMargin(autoLayoutSize) : Vector2();
    low = {std::min(low.x, left - margin.x), std::min(low.y, bottom)};
    high = {std::max(high.x, left + size.x), std::max(high.y, bottom + size.y + margin.y)};
  }
  return {std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)};
}

Node* MVUILayout::ExtendSource() const {
  Node* source = m_extendSrc;
  return source && source != &GetNode() && source->Rect() ? source : nullptr;
}

void MVUILayout::CoverSource() {
  const Node* source = ExtendSource();
  if (!source) return;
  NodeRectangle& rect = RectOfLayout(*this);
  const auto pivot = [](float lowPadding, float highPadding, float size) {
    // Puts the pivot where the source's centre lies in the padded size. Paddings of 20 and 0
    // around a source of 100 give 0.5 + 20 / 240, which is 70 of 120, or 20 + 50. Without a size
    // there is nothing to divide by.
    return size > 0 ? 0.5f + (lowPadding - highPadding) / (2 * size) : 0.5f;
  };
  const RectOffset padding = Padding();
  rect.SetPivot({pivot(padding.left, padding.right, rect.Size().x), pivot(padding.bottom, padding.top, rect.Size().y)});
  const NodeRectangle& covered = *source->Rect();
  // Anchors and position are taken over as they are, which fits a source under the same parent.
  rect.SetAnchorMin(covered.AnchorMin());
  rect.SetAnchorMax(covered.AnchorMax());
  rect.SetAnchoredPosition(covered.AnchoredPosition() + covered.Rect().Centre());
}

void MVUILayout::UpdateView() {
  UpdateView(&GetNode());
  for (Node* parent = GetNode().Parent(); parent; parent = parent->Parent()) {
    MVUILayout* layout = parent->Get<MVUILayout>();
    if (!layout) return;
    Widgets::SizeHiddenLabels(*parent);
    layout->LayoutView();
    // A fixed size doesn't depend on the content, so the ancestors further up needn't be laid out
    // again.
    if (!layout->m_autoWidth && !layout->m_autoHeight) return;
  }
}

void MVUILayout::UpdateView(Node* trans) {
  if (!trans) return;
  Widgets::SizeHiddenLabels(*trans);
  EnterChild({trans, trans->Get<MVUILayout>()});
}

void MVUILayout::UpdateView(const MVUILayoutTree& tree) {
  if (tree.obj) Widgets::SizeHiddenLabels(*tree.obj);
  // Skips the checks of EnterChild, because the root entry of a collected tree has neither a node
  // nor a layout.
  LayOutSubtree({tree.obj, tree.layout, &tree});
}

void MVUILayout::GetLayoutTree(Node* trans, MVUILayoutTree& root) {
  if (!trans || !trans->Rect()) return;
  MVUILayout* layout = trans->Get<MVUILayout>();
  // Each list comes from the pool, the root's too: Recycle gives all of them back.
  if (root.children.capacity() == 0) root.children = Engine::ListPool<MVUILayoutTree>::Take();
  root.children.push_back({layout, trans, {}});
  if ((layout && layout->ignoreChild) || trans->Children().empty()) return;
  // The reference stays valid, since the recursion appends to entry.children and not to the list
  // that holds the entry.
  MVUILayoutTree& entry = root.children.back();
  for (Node* child : trans->Children()) GetLayoutTree(child, entry);
}

void MVUILayoutHelper::OnCreated() {
  layout = GetNode().Get<MVUILayout>();
}

void MVUILayoutHelper::OnFrame() {
  // The copy goes one way: a value set on the helper is overwritten in its next frame.
  if (layout) ignoreSelf = layout->ignoreSelf;
}
