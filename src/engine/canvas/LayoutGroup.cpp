/*
 * Places the children of a node as a grid or a line, and tells how much room they need. Both
 * groups select the children with PlacedChildren and position them with Place, but only in the
 * vertical pass, when the widths are settled. WishFor counts the same padding, spacing and sizes
 * as Arrange. The setters only mark the layout, so their effect shows after the next update.
 */
#include "engine/canvas/LayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/SizeFitter.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

void LayoutGroup::SetPadding(Vector4 padding) {
  m_padding = padding;
  Mark();
}
void LayoutGroup::SetSpacing(Vector2 spacing) {
  m_spacing = spacing;
  Mark();
}

bool LayoutGroup::GivesSizeTo(const Node& node) {
  const Node* parent = node.Parent();
  if (!parent || !parent->Rect() || parent->Rect()->parts.layouts == 0 || !Places(node)) return false;
  const std::vector<LayoutGroup*> groups = parent->GetAll<LayoutGroup>();
  return std::ranges::any_of(groups, [](const auto* group) { return group->IsEnabled() && group->SizesChildren(); });
}

bool LayoutGroup::Places(const Node& child) {
  if (!child.Rect() || !child.IsActive()) return false;
  const auto* element = child.Get<LayoutElement>();
  return !element || !element->IsEnabled() || !element->IgnoresLayout();
}

std::vector<NodeRectangle*> LayoutGroup::PlacedChildren() const {
  std::vector<NodeRectangle*> placed;
  for (const Node* child : GetNode().Children()) {
    if (Places(*child)) placed.push_back(child->Rect());
  }
  return placed;
}

void LayoutGroup::Place(NodeRectangle& child, Vector2 corner) const {
  const Vector2 size = child.Size(), pivot = child.Pivot();  // a stretched child has its size from its anchors
  child.SetAnchorMin({0, 1});
  child.SetAnchorMax({0, 1});
  // Moving both anchors to one point can change the size of a stretched child, so the size read
  // above is set again.
  child.SetSize(size);
  // The position is that of the pivot, with y upwards. Padding of 10 at the left and 20 at the
  // top, a size of 100 by 50 and a centred pivot put corner 0, 0 at 60, -45.
  child.SetAnchoredPosition(
      {m_padding.x + corner.x + size.x * pivot.x, -m_padding.w - corner.y - size.y * (1 - pivot.y)});
}

void GridLayout::SetCellSize(Vector2 size) {
  m_cellSize = size;
  Mark();
}
void GridLayout::SetColumns(int32_t columns) {
  m_columns = columns;
  Mark();
}

int32_t GridLayout::FittingColumns() const {
  if (m_columns > 0) return m_columns;
  // A row needs one spacing less than it has columns, so one is added to the room. A width of 320
  // without padding, cells of 100 and a spacing of 10 give 330 / 110 = 3 columns.
  const float room = GetNode().Rect()->Size().x - m_padding.x - m_padding.z + m_spacing.x;
  const float step = m_cellSize.x + m_spacing.x;
  constexpr float kForgiven = 0.001f;
  // The small extra keeps a rounding error from costing a column. The clamp precedes the cast,
  // which is undefined for floats beyond the integer range, and the result is at least 1, as
  // callers divide by it.
  return step > 0 ? std::max(1, static_cast<int32_t>(std::clamp((room + kForgiven) / step, 0.0f, 1e6f))) : 1;
}

void GridLayout::Arrange(Axis axis) {
  if (axis == Axis::Horizontal) return;  // a cell's position needs the width of the whole
  const int32_t columns = FittingColumns();
  int32_t next = 0;
  for (NodeRectangle* child : PlacedChildren()) {
    const Vector2 cell(static_cast<float>(next % columns), static_cast<float>(next / columns));
    // Set before Place, which reads the size.
    child->SetSize(m_cellSize);
    Place(*child, {cell.x * (m_cellSize.x + m_spacing.x), cell.y * (m_cellSize.y + m_spacing.y)});
    ++next;
  }
}

LayoutWish GridLayout::WishFor(Axis axis) {
  const auto count = static_cast<int32_t>(PlacedChildren().size());
  const auto room = [](int32_t cells, float size, float spacing) {
    return cells > 0 ? static_cast<float>(cells) * (size + spacing) - spacing : 0;
  };
  if (axis == Axis::Horizontal) {
    const float padding = m_padding.x + m_padding.z;
    // The width isn't known yet, so the grid aims at a square: 7 children prefer 3 columns and
    // need at least 1.
    const int32_t columns = m_columns > 0 ? m_columns : static_cast<int32_t>(std::ceil(std::sqrt(count)));
    return {padding + room(std::min(m_columns > 0 ? m_columns : 1, count), m_cellSize.x, m_spacing.x),
            padding + room(std::min(columns, count), m_cellSize.x, m_spacing.x), -1};
  }
  const int32_t columns = FittingColumns();
  // Rows are rounded up: 7 children in 3 columns take (7 + 2) / 3 = 3 rows.
  const float height = m_padding.y + m_padding.w + room((count + columns - 1) / columns, m_cellSize.y, m_spacing.y);
  return {height, height, -1};
}

void LineLayout::SetVertical(bool vertical) {
  m_isVertical = vertical;
  Mark();
}

void LineLayout::Arrange(Axis axis) {
  if (axis == Axis::Horizontal) return;
  Vector2 corner;
  for (NodeRectangle* child : PlacedChildren()) {
    Place(*child, corner);
    if (m_isVertical) {
      corner.y += child->Size().y + m_spacing.y;
    } else {
      corner.x += child->Size().x + m_spacing.x;
    }
  }
}

LayoutWish LineLayout::WishFor(Axis axis) {
  const bool isAlong = (axis == Axis::Vertical) == m_isVertical;
  const auto part = [&](Vector2 size) { return axis == Axis::Vertical ? size.y : size.x; };
  const std::vector<NodeRectangle*> children = PlacedChildren();
  float room = 0;
  for (const NodeRectangle* child : children) {
    room = isAlong ? room + part(child->Size()) : std::max(room, part(child->Size()));
  }
  // Without the test for no children, the unsigned size() - 1 would wrap to a huge number.
  if (isAlong && !children.empty()) room += part(m_spacing) * static_cast<float>(children.size() - 1);
  room += axis == Axis::Vertical ? m_padding.y + m_padding.w : m_padding.x + m_padding.z;
  return {room, room, -1};
}

}  // namespace Engine
