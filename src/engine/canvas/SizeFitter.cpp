/*
 * Sizes a node by what its layout sources wish for, one axis at a time, and lets such a wish be
 * set by hand. The setters only store a value and mark the layout; the size itself changes in
 * Arrange.
 */
#include "engine/canvas/SizeFitter.h"

#include "engine/canvas/LayoutGroup.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

void SizeFitter::SetHorizontalFit(SizeFit fit) {
  m_horizontal = fit;
  Mark();
}
void SizeFitter::SetVerticalFit(SizeFit fit) {
  m_vertical = fit;
  Mark();
}

void SizeFitter::Arrange(Axis axis) {
  const SizeFit fit = axis == Axis::Horizontal ? m_horizontal : m_vertical;
  // A group that already gives the node its size wins, or the two would overwrite each other's
  // result.
  if (fit == SizeFit::None || LayoutGroup::GivesSizeTo(GetNode())) return;
  const LayoutWish wish = LayoutSource::WishOf(GetNode(), axis);
  const float size = fit == SizeFit::Minimum ? wish.minimum : wish.preferred;
  NodeRectangle& rectangle = *GetNode().Rect();
  if (axis == Axis::Horizontal) {
    rectangle.SetWidth(size);
  } else {
    rectangle.SetHeight(size);
  }
}

void LayoutElement::SetWidth(LayoutWish wish) {
  m_width = wish;
  Mark();
}
void LayoutElement::SetHeight(LayoutWish wish) {
  m_height = wish;
  Mark();
}
void LayoutElement::SetLayoutPriority(int32_t priority) {
  m_priority = priority;
  Mark();
}
void LayoutElement::SetIgnoresLayout(bool ignores) {
  m_ignoresLayout = ignores;
  Mark();
}
// A setter may run before the element has a node, and then there is no layout to mark.
void LayoutElement::Mark() const {
  if (HasNode()) Layout::Mark(GetNode());
}

}  // namespace Engine
