#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/values/Vectors.h"

namespace Engine {

class Canvas;
class CanvasGroup;
class Graphic;
class Node;
class RectangleMask;

// Cached pointers to the components that a canvas needs often, which saves searching for them. Each component registers
// itself, active or not.
struct CanvasParts {
  Canvas* canvas = nullptr;
  CanvasGroup* group = nullptr;
  RectangleMask* mask = nullptr;
  Graphic* graphic = nullptr;
  int32_t layouts = 0;          // components that size this node or place its children
  bool waitsForLayout = false;  // the node's layout is dirty
};

// What a node on a canvas has beside its placement: how it is anchored in its parent's rectangle. The node's local
// position follows from it, and a node that is moved changes its anchored position; the two stay in sync by themselves.
//
// Each setter leaves the other values alone. A change of size reaches the rectangles below at once, then their
// components hear it in OnRectangleChanged, the outer ones first. Those that are hidden hear it when they are shown
// again.
class NodeRectangle {
 public:
  explicit NodeRectangle(Node& node) : m_node(node) {}
  NodeRectangle(const NodeRectangle&) = delete;
  NodeRectangle& operator=(const NodeRectangle&) = delete;
  void CopyFrom(const NodeRectangle& other);
  // The node's rectangle; throws InvalidCast when it has none.
  static NodeRectangle& Of(const Node& node);

  // Fractions of the parent's rectangle, from 0 to 1. A parent without one counts as a point.
  Vector2 AnchorMin() const { return m_anchorMin; }
  void SetAnchorMin(Vector2 anchor) { Change(m_anchorMin, anchor); }
  Vector2 AnchorMax() const { return m_anchorMax; }
  void SetAnchorMax(Vector2 anchor) { Change(m_anchorMax, anchor); }
  // The point of the rectangle, from 0 to 1, that lies at the node's position.
  Vector2 Pivot() const { return m_pivot; }
  void SetPivot(Vector2 pivot) { Change(m_pivot, pivot); }

  // From the anchors to the pivot.
  Vector2 AnchoredPosition() const { return m_anchoredPosition; }
  void SetAnchoredPosition(Vector2 position) { Change(m_anchoredPosition, position); }
  Vector3 AnchoredPosition3() const;  // z is the node's
  void SetAnchoredPosition3(Vector3 position);

  // The size minus the distance between the anchors.
  Vector2 SizeDelta() const { return m_sizeDelta; }
  void SetSizeDelta(Vector2 delta) { Change(m_sizeDelta, delta); }
  // From the lower anchor to the lower corner, and from the upper one to the upper. The other corner stays.
  Vector2 OffsetMin() const;
  void SetOffsetMin(Vector2 offset);
  Vector2 OffsetMax() const;
  void SetOffsetMax(Vector2 offset);

  Vector2 Size() const { return m_rect.Size(); }
  void SetSize(Vector2 size);  // keeps the anchors and the pivot's position
  void SetWidth(float width) { SetSize({width, m_rect.height}); }
  void SetHeight(float height) { SetSize({m_rect.width, height}); }
  // In the node's own space: the pivot lies at 0.
  const Rectangle& Rect() const { return m_rect; }
  // Bottom left, top left, top right, bottom right.
  std::array<Vector3, 4> WorldCorners() const;

  CanvasParts parts;

 private:
  friend class Node;
  friend class HookRunner;
  void Change(Vector2& value, Vector2 wanted);
  // Updates the anchored position after the node was moved directly.
  void FollowNode();
  // Recomputes the rectangle after something that it depends on has changed.
  void Refresh();
  void Spread(std::vector<Node*>& reshaped);
  Rectangle ParentRect() const;
  Vector2 AnchorPoint() const;  // where the anchored position is 0, in the parent's space

  Node& m_node;
  Vector2 m_anchorMin{0.5f, 0.5f}, m_anchorMax{0.5f, 0.5f}, m_pivot{0.5f, 0.5f};
  Vector2 m_anchoredPosition, m_sizeDelta{100, 100};
  Rectangle m_rect;
  bool m_hasUntoldChange = false;
};

}  // namespace Engine
