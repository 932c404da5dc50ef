/*
 * Turns anchors, pivot, anchored position and size delta into a node's local position and a
 * rectangle around its pivot. Setters store their values and end in Refresh, where Spread
 * recomputes this node and, if its rectangle changed, its children; the hooks run afterwards.
 * FollowNode goes the other way and derives the anchored position from a node that was moved
 * directly. Children read the parent's stored rectangle, so the parent's must be updated first.
 */
#include "engine/scene/NodeRectangle.h"

#include <algorithm>

#include "engine/scene/HookRunner.h"
#include "engine/scene/Node.h"
#include "engine/scene/ReusableList.h"
#include "engine/values/Error.h"
#include "engine/values/Rectangles.h"

namespace Engine {
namespace {

Vector2 Scaled(Vector2 a, Vector2 b) {
  return {a.x * b.x, a.y * b.y};
}

}  // namespace

void NodeRectangle::CopyFrom(const NodeRectangle& other) {
  m_anchorMin = other.m_anchorMin;
  m_anchorMax = other.m_anchorMax;
  m_pivot = other.m_pivot;
  m_anchoredPosition = other.m_anchoredPosition;
  m_sizeDelta = other.m_sizeDelta;
  Refresh();
}

NodeRectangle& NodeRectangle::Of(const Node& node) {
  if (NodeRectangle* rectangle = node.Rect()) return *rectangle;
  throw InvalidCast("\"" + node.Name() + "\" has no rectangle");
}

Vector3 NodeRectangle::AnchoredPosition3() const {
  return {m_anchoredPosition.x, m_anchoredPosition.y, m_node.LocalPosition().z};
}

void NodeRectangle::SetAnchoredPosition3(Vector3 position) {
  // Written straight to the node, because Spread replaces x and y but keeps the z it finds.
  m_node.m_position.z = position.z;
  m_anchoredPosition = Vector2(position);
  Refresh();
}

Vector2 NodeRectangle::OffsetMin() const {
  return m_anchoredPosition - Scaled(m_sizeDelta, m_pivot);
}

// Moves the lower corner while the upper stays. With pivot 0.5, size delta 100 and position 0 the
// offset is -50; setting -30 gives a change of 20, size delta 80 and position 10, and OffsetMax is
// still 50.
void NodeRectangle::SetOffsetMin(Vector2 offset) {
  const Vector2 change = offset - OffsetMin();
  m_sizeDelta = m_sizeDelta - change;
  m_anchoredPosition = m_anchoredPosition + Scaled(change, Vector2{1, 1} - m_pivot);
  Refresh();
}

Vector2 NodeRectangle::OffsetMax() const {
  return m_anchoredPosition + Scaled(m_sizeDelta, Vector2{1, 1} - m_pivot);
}

void NodeRectangle::SetOffsetMax(Vector2 offset) {
  const Vector2 change = offset - OffsetMax();
  m_sizeDelta = m_sizeDelta + change;
  m_anchoredPosition = m_anchoredPosition + Scaled(change, m_pivot);
  Refresh();
}

// Inverts the size formula in Spread: in a parent 400 wide with anchors at 0 and 1, a width of 300
// needs a size delta of -100.
void NodeRectangle::SetSize(Vector2 size) {
  SetSizeDelta(size - Scaled(ParentRect().Size(), m_anchorMax - m_anchorMin));
}

std::array<Vector3, 4> NodeRectangle::WorldCorners() const {
  std::array<Vector3, 4> corners;
  std::ranges::transform(CornersOf(m_rect), corners.begin(), [this](Vector2 corner) { return m_node.ToWorld(corner); });
  return corners;
}

void NodeRectangle::Change(Vector2& value, Vector2 wanted) {
  if (value.x == wanted.x && value.y == wanted.y) return;
  value = wanted;
  Refresh();
}

Rectangle NodeRectangle::ParentRect() const {
  const Node* parent = m_node.Parent();
  return parent && parent->Rect() ? parent->Rect()->m_rect : Rectangle();
}

Vector2 NodeRectangle::AnchorPoint() const {
  const Rectangle parent = ParentRect();
  return parent.Min() + Scaled(parent.Size(), m_anchorMin + Scaled(m_anchorMax - m_anchorMin, m_pivot));
}

// No Refresh is needed, since the rectangle's size and pivot don't depend on its position.
void NodeRectangle::FollowNode() {
  m_anchoredPosition = Vector2(m_node.m_position) - AnchorPoint();
}

void NodeRectangle::Refresh() {
  ReusableList<Node> reshaped;
  Spread(*reshaped);
  // Runs only after Spread has finished, so a hook finds the rectangles below already updated.
  for (Node* node : reshaped) HookRunner::RunRectangleChanged(*node);
}

void NodeRectangle::Spread(std::vector<Node*>& reshaped) {
  const Vector2 place = AnchorPoint() + m_anchoredPosition;
  m_node.m_position = {place.x, place.y, m_node.m_position.z};
  m_node.MarkMoved();
  m_node.NoteMove();

  const Vector2 size = m_sizeDelta + Scaled(ParentRect().Size(), m_anchorMax - m_anchorMin);
  const Rectangle rect = AroundPivot(size, m_pivot);
  // Children depend on this rectangle and not on where the node lies, so a mere move stops here;
  // MarkMoved has already dealt with their world matrices.
  if (rect == m_rect) return;
  m_rect = rect;
  reshaped.push_back(&m_node);
  for (Node* child : m_node.m_children) {
    if (child->m_rectangle) child->m_rectangle->Spread(reshaped);
  }
}

}  // namespace Engine
