// The rules by which RenderUtil places the children of a container and fits its size.
#include <algorithm>
#include <limits>

#include "engine/kit/KitBounds.h"
#include "engine/kit/KitWidget.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/older/RenderUtil.h"

namespace MaVo::Xml2Prefab {
namespace {

using Engine::Vector2;
using Engine::Vector3;

// So wide that children practically never wrap. CalculateContainerSize later puts the measured
// size in its place.
constexpr float kUnlimitedRoom = 100000;  // an automatic size while its children flow

// Hands out the corners at which the children of a container begin, left to right and top to bottom. The free corners
// are a stack. A child that is taller than its neighbour takes that one's lower corner away without leaving one of its
// own; existing screens are laid out around that.
class CornerFlow {
 public:
  // The centre is the origin, so a room of 200 by 100 begins at (-100, 50) and ends on the right
  // at 100.
  explicit CornerFlow(Vector2 room) : m_right(room.x / 2), m_corners{{-room.x / 2, room.y / 2}} {}

  // The size includes the margins.
  Vector2 Place(Vector2 size) {
    constexpr float kTolerance = 0.001f;
    // There is a corner to take at each call, as each one pushes at least the corner to the right
    // of its child. In a room of 200 by 100, three children of 80 by 40 get (-100, 50), (-20, 50)
    // and, as only 40 are left beside the second, (-100, 10).
    Vector2 corner = Pop();
    // The last corner is taken whether the child fits there or not.
    while (!m_corners.empty() && Engine::RoundHalfEven(m_right - corner.x) < Engine::RoundHalfEven(size.x)) {
      corner = Pop();
      // A new row has no neighbour on its left, so this lets the child leave its lower corner.
      m_lastBottom = -10000;
    }
    const float bottom = corner.y - size.y;
    // Corners that lie higher than the child's bottom are covered by it and go; the lower corner
    // then begins at the last of these.
    float left = corner.x;
    while (!m_corners.empty() && m_corners.back().y - bottom > kTolerance) left = Pop().x;
    // After a child of 80 by 40 at (-100, 50), whose bottom is 10, one of 80 by 20 beside it ends
    // at 30 and leaves (-20, 30). One of equal height leaves none, as the first one's corner
    // serves the next row.
    if (bottom - m_lastBottom > kTolerance) m_corners.push_back({left, bottom});
    m_corners.push_back({corner.x + size.x, corner.y});
    m_lastBottom = bottom;
    return corner;
  }

 private:
  Vector2 Pop() {
    const Vector2 corner = m_corners.back();
    m_corners.pop_back();
    return corner;
  }

  float m_right;
  // Far below, so that the first child leaves its lower corner.
  float m_lastBottom = -100000;
  std::vector<Vector2> m_corners;
};

// The edges of some children together, without and with their margins.
struct ChildEdges {
  static constexpr float kFar = std::numeric_limits<float>::infinity();
  // They start inside out, so the first child included replaces each of them, and an untouched
  // `top` means that there was none.
  float top = -kFar, bottom = kFar, left = kFar, right = -kFar, marginTop = -kFar, marginLeft = kFar;

  void Include(const RenderContainer& child) {
    // The node sits at the child's pivot, so the way from there to the centre is added before the
    // edges are taken.
    const Vector2 centre = Vector2(child.GetNode().LocalPosition()) +
                           RenderUtil::GetCenterPos(child.m_pivot, child.m_size.x, child.m_size.y);
    const Vector2 low = centre - child.m_size / 2, high = centre + child.m_size / 2;
    top = std::max(top, high.y);
    bottom = std::min(bottom, low.y);
    left = std::min(left, low.x);
    right = std::max(right, high.x);
    // Margins count above and to the left only. A child of 100 by 40 around the origin with margin
    // (10, 5) has its left edge at -50, or -60 with the margin, and its top at 20, or 25.
    marginTop = std::max(marginTop, high.y + child.m_margin.y);
    marginLeft = std::min(marginLeft, low.x - child.m_margin.x);
  }

  bool IsEmpty() const { return top == -kFar; }
};

bool IsShown(const RenderContainer& container) {
  return container.GetNode().IsActive();
}

// The anchor's number picks array elements later on, so a value outside the enum has to be caught.
bool IsKnown(Anchor anchor) {
  return anchor >= Anchor::TopLeft && anchor <= Anchor::BottomRight;
}

void Align(RenderContainer& child, Vector2 room) {
  child.GetNode().SetLocalPosition(RenderUtil::GetAlignPosition(child.m_align, room.x, room.y, child.m_size.x,
                                                                child.m_size.y, child.m_margin.x, child.m_margin.y));
}

// Makes a frame and its widget as large as the content with the frame's border.
void FrameContent(RenderContainer& frame, Vector2 content) {
  const Engine::Vector4 border = frame.m_border;
  // Content of 200 by 100 with a border of 10, 10, 20 and 5 makes 220 by 125. The widget gets
  // whole numbers, while m_size keeps its fractions.
  frame.m_size = {content.x + border.x + border.y, content.y + border.z + border.w};
  if (auto* widget = frame.GetNode().Get<Engine::KitWidget>()) {
    widget->SetSize(Engine::ToInteger(Engine::RoundHalfEven(frame.m_size.x)),
                    Engine::ToInteger(Engine::RoundHalfEven(frame.m_size.y)));
  }
}

}  // namespace

// Places the flowing children one after another. Automatic sides stay at the unlimited size
// afterwards, so CalculateContainerSize has to follow.
void RenderUtil::ReplaceContainerWithAuto(RenderTree& tree) {
  RenderContainer& container = *tree.m_node;
  if (container.m_auto_width) container.m_size.x = kUnlimitedRoom;
  if (container.m_auto_height) container.m_size.y = kUnlimitedRoom;
  CornerFlow flow(container.m_size);
  for (const auto& childTree : tree.m_child_list) {
    RenderContainer& child = *childTree->m_node;
    // Hidden children take up no room in the flow.
    if (!IsShown(child)) continue;
    if (child.m_layout_type == LayoutType::Auto) {
      const Vector2 corner = flow.Place(child.m_size + child.m_margin);
      child.GetNode().SetLocalPosition(
          GetContainerPosition(corner.x, corner.y, child.m_size.x, child.m_size.y, child.m_margin.x, child.m_margin.y));
      // The new position holds no shift any more, so the old one is forgotten before
      // FixRenderContainerPosition applies it afresh.
      child.m_pivot_shift = {};
    }
    FixRenderContainerPosition(child);
  }
}

void RenderUtil::ReplaceContainerWithAim(RenderTree& tree) {
  for (const auto& childTree : tree.m_child_list) {
    RenderContainer& child = *childTree->m_node;
    if (IsShown(child) && child.m_layout_type == LayoutType::Aim) Align(child, tree.m_node->m_size);
  }
}

// The first child is the frame and the last one the content; the container takes on the frame's
// size.
void RenderUtil::ReplaceContainerWithExtend(RenderTree& tree) {
  const auto& children = tree.m_child_list;
  if (children.empty()) return;
  RenderContainer &frame = *children.front()->m_node, &content = *children.back()->m_node;
  FrameContent(frame, content.m_size);
  frame.GetNode().SetLocalPosition({});
  tree.m_node->m_size = frame.m_size;

  // The content moves off the centre where opposite borders differ. With the 220 by 125 frame from
  // above, spare is (10, 12.5) and the position (0, -7.5): the content's top is at 42.5, 20 below
  // the frame's top at 62.5.
  const Vector2 spare = (frame.m_size - content.m_size) / 2;
  const Vector3 position(frame.m_border.x - spare.x, spare.y - frame.m_border.z);
  content.GetNode().SetLocalPosition(position);

  for (size_t index = 1; index + 1 < children.size(); ++index) {
    RenderContainer& inner = *children[index]->m_node;
    if (!IsShown(inner) || inner.m_layout_type != LayoutType::Extend) continue;
    FrameContent(inner, content.m_size);
    const Vector2 beyond = (inner.m_size - content.m_size) / 2;
    inner.GetNode().SetLocalPosition(position + Vector3(beyond.x - inner.m_border.x, inner.m_border.w - beyond.y));
  }
}

// A container without children is measured by its widgets, others by the edges of their shown
// children. `only_auto` leaves out those that don't flow.
void RenderUtil::CalculateContainerSize(RenderTree& tree, bool only_auto) {
  RenderContainer& container = *tree.m_node;
  if (tree.m_child_list.empty()) {
    if (container.m_layout_type == LayoutType::Extend || container.m_is_child_ignore) return;
    // An empty container has nothing to measure, so the sides that aren't automatic stay for what comes next.
    const bool isEmpty = !Engine::KitBounds::HasWidgets(container.GetNode());
    const Vector2 content(Engine::KitBounds::InOwnSpace(container.GetNode()).Size());
    if (!isEmpty || container.m_auto_width) container.m_size.x = content.x;
    if (!isEmpty || container.m_auto_height) container.m_size.y = content.y;
    return;
  }
  ChildEdges edges;
  for (const auto& childTree : tree.m_child_list) {
    const RenderContainer& child = *childTree->m_node;
    if (IsShown(child) && (!only_auto || child.m_layout_type == LayoutType::Auto)) edges.Include(child);
  }
  // With no child to measure, the automatic sides become 0 instead of infinite.
  if (edges.IsEmpty()) edges = {0, 0, 0, 0, 0, 0};
  const bool ignoresMargin = container.m_is_size_ingore_margin;
  const float width = edges.right - (ignoresMargin ? edges.left : edges.marginLeft);
  const float height = (ignoresMargin ? edges.top : edges.marginTop) - edges.bottom;
  // Only automatic sides take the measured length. The last argument is the height of the margin
  // above the topmost child.
  CalculateContainerSize(tree, container.m_auto_width ? width : container.m_size.x,
                         container.m_auto_height ? height : container.m_size.y, edges.marginTop - edges.top);
}

// Sets the size and moves the children to suit, as their positions count from the centre. A child
// of 80 by 40 in the unlimited room flows to (-49960, 49980); when the container shrinks to 80 by
// 40, the shift of (49960, -49980) brings it to (0, 0).
void RenderUtil::CalculateContainerSize(RenderTree& tree, float width, float height, float y_offset) {
  RenderContainer& container = *tree.m_node;
  const Vector2 size{width, height};
  const bool isSame = size == container.m_size;
  // Even at the same size, a container that ignores margins still has its flow to lift.
  if (isSame && !container.m_is_size_ingore_margin) return;
  // The flow keeps to the top left corner.
  Vector3 shift = isSame ? Vector3() : Vector3((container.m_size.x - width) / 2, (height - container.m_size.y) / 2);
  // The height leaves out the top margin, so the flow moves up by as much.
  if (container.m_is_size_ingore_margin) shift.y += y_offset;
  for (const auto& childTree : tree.m_child_list) {
    RenderContainer& child = *childTree->m_node;
    if (child.m_layout_type == LayoutType::Aim) {
      // Aligned anew within the new size, as m_size still holds the old one.
      Align(child, size);
    } else if (child.m_layout_type == LayoutType::Auto) {
      child.GetNode().SetLocalPosition(child.GetNode().LocalPosition() + shift);
    }
  }
  container.m_size = size;
}

// From a top left corner to a centre: at (-100, 50), a child of 80 by 40 with margins of 5 gets
// (-55, 25).
Vector3 RenderUtil::GetContainerPosition(float x, float y, float width, float height, float margin_x, float margin_y) {
  return {x + width / 2 + margin_x, y - height / 2 - margin_y};
}

Vector3 RenderUtil::GetAlignPosition(Anchor anchor, float parent_width, float parent_height, float width, float height,
                                     float margin_x, float margin_y) {
  if (!IsKnown(anchor)) return {};
  const Vector2 spare{(parent_width - width) / 2, (parent_height - height) / 2};
  // Anchors run row by row, so the remainder by 3 is the column and the quotient the row.
  // BottomLeft is 6, column 0 and row 2: 80 by 40 in 200 by 100 with margins 10 and 5 gets (-50,
  // -25), which is 10 from the left edge and 5 from the bottom. In the middle, margins push right
  // and down.
  const float columns[] = {margin_x - spare.x, margin_x, spare.x - margin_x};
  const float rows[] = {spare.y - margin_y, -margin_y, margin_y - spare.y};
  return {columns[static_cast<int32_t>(anchor) % 3], rows[static_cast<int32_t>(anchor) / 3]};
}

// The way from the pivot to the centre: for TopLeft and 80 by 40 it is (40, -20).
Vector2 RenderUtil::GetCenterPos(Anchor pivot, float width, float height) {
  if (!IsKnown(pivot)) return {};
  const int32_t column = static_cast<int32_t>(pivot) % 3, row = static_cast<int32_t>(pivot) / 3;
  return {static_cast<float>(1 - column) * width / 2, static_cast<float>(row - 1) * height / 2};
}

// Placing puts the node at the box's centre. The negated way moves it to the pivot, for TopLeft
// and 80 by 40 by (-40, 20).
void RenderUtil::FixRenderContainerPosition(RenderContainer& container) {
  container.SetShift(&RenderContainer::m_pivot_shift,
                     -GetCenterPos(container.m_pivot, container.m_size.x, container.m_size.y));
}

}  // namespace MaVo::Xml2Prefab
