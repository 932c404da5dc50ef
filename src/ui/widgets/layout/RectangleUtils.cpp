// The operations of MVUIUtils on rectangles: sizes, anchors, bounds and click areas.

#include <algorithm>

#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/CanvasScaler.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/MeshEffect.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/canvas/SizeFitter.h"
#include "engine/controls/Control.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/pointer/Receivers.h"
#include "engine/values/Numbers.h"
#include "engine/values/Rectangles.h"
#include "ui/widgets/layout/Axes.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/pointer/EventAreas.h"

using Engine::Bounds;
using Engine::Graphic;
using Engine::Node;
using Engine::NodeRectangle;
using Engine::Vector2;
using Engine::Vector3;

namespace {

NodeRectangle* RectOrNull(const Node* node) {
  return node ? node->Rect() : nullptr;
}

Graphic* GraphicOrNull(const Node* node) {
  return node ? Engine::PartOf(*node, &Engine::CanvasParts::graphic) : nullptr;
}

// Anchors and pivot along one axis, as fractions of the parent's and the node's own extent. The
// two anchors differ only when the axis is stretched.
struct AxisAlignment {
  float anchorMin, anchorMax, pivot;
  bool IsStretched() const { return anchorMin != anchorMax; }
};

// The codes are those of both align modes. `first` is where code 0 lies: 0 for the left, 1 for the top.
AxisAlignment AlignmentOfCode(int32_t code, float first, float currentPivot) {
  // With `first` at 1, as the vertical axis passes it, code 0 gives 1 for the top and code 2 gives
  // 0 for the bottom; with 0, the same codes give left and right.
  const AxisAlignment known[] = {
      {first, first, first}, {0.5f, 0.5f, 0.5f}, {1 - first, 1 - first, 1 - first}, {0, 1, 0.5f}};
  // A code outside 0 to 3 puts both anchors at 0 and keeps the pivot that the node has.
  return code >= 0 && code < std::ssize(known) ? known[code] : AxisAlignment{0, 0, currentPivot};
}

template <class... Kinds>
bool HasComponentOf(const Node& node) {
  return (node.Get<Kinds>() || ...);
}

bool HasUiComponent(const Node& node) {
  using namespace Engine;
  return HasComponentOf<Graphic, LayoutComponent, LayoutElement, Control, RectangleMask, ScrollRectangle, MeshEffect,
                        CanvasScaler, CanvasReceiver>(node);
}

// Collects the box around the corners of rectangles.
struct CornerBox {
  const Node* relativeTo;  // the world when there is none
  bool considerInactive;
  bool onlyUiComponents = false;
  std::optional<Vector3> low = {}, high = {};

  // Up the tree while that leads to `relativeTo`: through the world, a height of 32 may come back as 31.999998.
  Vector3 Relative(const Node& node, Vector3 point) const {
    if (!relativeTo) return node.ToWorld(point);
    if (!node.IsBelow(*relativeTo)) return relativeTo->ToLocal(node.ToWorld(point));
    // Each round takes the point from the space of `at` into that of its parent: scale, then
    // rotation, then position. Without rotation, x = 10 under a scale of 2 and a position of 5
    // becomes 25. The loop stops before the transform of `relativeTo` itself, since the result is
    // in its space.
    for (const Node* at = &node; at != relativeTo; at = at->Parent()) {
      point = at->LocalPosition() + at->LocalRotation() * Vector3::Scale(point, at->LocalScale());
    }
    return point;
  }

  void AddCorners(const Node& node) {
    // All four corners count, because a rotated rectangle may reach furthest with any of them. The
    // first corner starts both ends of the box, so the origin never slips into it. The node must
    // have a rectangle, which Add has checked.
    for (const Vector2 corner : Engine::CornersOf(node.Rect()->Rect())) {
      const Vector3 point = Relative(node, corner), min = low.value_or(point), max = high.value_or(point);
      low = {std::min(min.x, point.x), std::min(min.y, point.y), std::min(min.z, point.z)};
      high = {std::max(max.x, point.x), std::max(max.y, point.y), std::max(max.z, point.z)};
    }
  }

  // What hides the measured node from above plays no part.
  void Add(const Node* node, bool includeChild) {
    // Leaving here also leaves out everything below the node, even children that have rectangles
    // of their own.
    if (!RectOrNull(node)) return;
    if (!considerInactive) {
      // A layout with `ignoreSelf` drops its whole branch, just as an inactive node does.
      const MVUILayout* layout = node->Get<MVUILayout>();
      if (!node->IsActive() || (layout && layout->ignoreSelf)) return;
    }
    // A node without a UI component adds no corners of its own, but its children are still
    // visited.
    if (!onlyUiComponents || HasUiComponent(*node)) AddCorners(*node);
    if (includeChild) AddChildren(*node);
  }

  void AddChildren(const Node& node) {
    for (const Node* child : node.Children()) Add(child, true);
  }

  Bounds Measure(const Node* content, bool includeChild, bool excludeParent) {
    // This comes before any corner is read, since it may change the very rectangles that are
    // measured.
    if (content) Widgets::SizeHiddenLabels(*content);
    // Leaving out both the node and its children measures nothing and gives the zero box.
    if (!excludeParent) {
      Add(content, includeChild);
    } else if (content && includeChild) {
      AddChildren(*content);
    }
    // `low` and `high` are set together, so one check covers both.
    return low ? Bounds::FromMinMax(*low, *high) : Bounds();
  }
};

}  // namespace

namespace MVUIUtils {

void SetSize(Node* node, Vector2 size) {
  MVUILayout::SetRectSize(node, size);
}
Vector2 GetSize(const Node* node) {
  return RectOrNull(node) ? node->Rect()->Size() : Vector2();
}
void SetPivot(Node* node, Vector2 pivot) {
  if (RectOrNull(node)) node->Rect()->SetPivot(pivot);
}
Vector2 GetPivot(const Node* node) {
  return RectOrNull(node) ? node->Rect()->Pivot() : Vector2();
}
void SetLocalPos(Node* node, Vector2 position) {
  if (RectOrNull(node)) node->Rect()->SetAnchoredPosition(position);
}
Vector2 GetLocalPos(const Node* node) {
  return RectOrNull(node) ? node->Rect()->AnchoredPosition() : Vector2();
}

void SetSameTransform(const Node* src, Node* dst) {
  if (!RectOrNull(src) || !RectOrNull(dst)) return;
  dst->Rect()->CopyFrom(*src->Rect());
  dst->SetLocalScale(src->LocalScale());
  dst->SetRotation(src->Rotation());
}

void SetAlign(Node* node, HorizontalAlignMode horizontal, VerticalAlignMode vertical, bool setPivot) {
  NodeRectangle* rect = RectOrNull(node);
  if (!rect) return;
  // Position and size are read before the anchors change, because both depend on the anchors. They
  // are put back from these copies further down.
  const Vector3 world = node->Position();
  Vector2 size = rect->Size();
  const AxisAlignment x = AlignmentOfCode(static_cast<int32_t>(horizontal), 0, rect->Pivot().x);
  const AxisAlignment y = AlignmentOfCode(static_cast<int32_t>(vertical), 1, rect->Pivot().y);
  rect->SetAnchorMin({x.anchorMin, y.anchorMin});
  rect->SetAnchorMax({x.anchorMax, y.anchorMax});
  node->SetPosition({world.x, world.y, 0});

  if (const Vector2 pivot{x.pivot, y.pivot}; setPivot && pivot != rect->Pivot()) {
    // The local position is that of the pivot, so it has to move along with it. For a width of 100
    // and a pivot going from 0.5 to 0, x = 30 becomes -20, which is where the left edge was. The
    // old pivot is needed here, hence the sum before SetPivot.
    const Vector3 moved = node->LocalPosition() + Widgets::Times(size, pivot - rect->Pivot());
    rect->SetPivot(pivot);
    node->SetLocalPosition(moved);
  }
  if (const NodeRectangle* parent = RectOrNull(node->Parent())) {
    // Offsets run from the parent's edges, taken at half its size on either side of the local
    // origin. A node 100 wide at x = 30 with a centred pivot, in a parent of 200, has its corner
    // at -20, so min is 80 and max is -20: it still spans -20 to 80.
    const Vector2 corner = Vector2(node->LocalPosition()) - Widgets::Times(size, rect->Pivot());
    const Vector2 min = corner + parent->Size() / 2, max = corner + size - parent->Size() / 2;
    for (const Engine::Axis axis : Widgets::kBothAxes) {
      if (!(axis == Engine::Axis::Horizontal ? x : y).IsStretched()) continue;
      rect->SetOffsetMin(Widgets::With(axis, Widgets::Along(axis, min), rect->OffsetMin()));
      rect->SetOffsetMax(Widgets::With(axis, Widgets::Along(axis, max), rect->OffsetMax()));
      // On a stretched axis the size delta is the difference from the parent, here 100 - 200 =
      // -100; on any other axis it is the size itself.
      size = Widgets::With(axis, Widgets::Along(axis, size - parent->Size()), size);
    }
  }
  rect->SetSizeDelta(size);
}

Bounds CalculateRelativeBounds(const Node* content) {
  return CalculateRelativeBounds(content, content, true, true, false);
}

Bounds CalculateRelativeBounds(const Node* relativeTo, const Node* content, bool considerInactive, bool includeChild,
                               bool excludeParent) {
  return CornerBox{relativeTo, considerInactive}.Measure(content, includeChild, excludeParent);
}

Bounds GetUIBounding(const Node* content) {
  return GetUIBounding(content, content, true, false);
}

Bounds GetUIBounding(const Node* relativeTo, const Node* content, bool considerInactive, bool excludeParent) {
  const Bounds bounds = GetUIBoundingInner(relativeTo, content, considerInactive, excludeParent);
  // Only the size is rounded, the centre stays exact. A width of 99.6 becomes 100 and is stored as
  // its half, 50.
  return {bounds.centre, Round(bounds.Size()) / 2};
}

Bounds GetUIBoundingInner(const Node* relativeTo, const Node* content, bool considerInactive, bool excludeParent) {
  return CornerBox{relativeTo, considerInactive, true}.Measure(content, true, excludeParent);
}

Bounds CalculateAbsoluteBounds(const Node* node) {
  // Only the node's own active state is asked. With that settled, `considerInactive` is true, so
  // `ignoreSelf` has no effect here.
  return node && node->IsActive() ? CalculateRelativeBounds(nullptr, node, true, false, false) : Bounds();
}

Vector2 Round(Vector2 vector) {
  return Vector2(Round(Vector3(vector)));
}

Vector3 Round(Vector3 vector) {
  const auto round = [](float value) { return static_cast<float>(Engine::RoundHalfEven(value)); };
  return {round(vector.x), round(vector.y), round(vector.z)};
}

void SetClickable(Node* node) {
  if (!RectOrNull(node)) return;
  Graphic* graphic = GraphicOrNull(node);
  (graphic ? graphic : node->Add<MVUIEmptyButton>())->SetTakesHits(true);
}

void SetClickArea(Node* node, Vector2 size, Vector2 centre) {
  Graphic* graphic = GraphicOrNull(node);
  // Unlike SetClickable, this adds no graphic to a node that lacks one.
  if (!graphic) return;
  // How far each side moves outwards. A size without area leaves it at zero, though `centre` still
  // shifts the area.
  const Vector2 growth = size.x * size.y == 0 ? Vector2() : (size - GetSize(node)) / 2;
  graphic->SetTakesHits(true);
  // The order is left, bottom, right, top, and negative values reach beyond the rectangle. A node
  // of 60 by 40 with a size of 100 by 40 and a centre of (10, 0) has a growth of 20 in x, so left
  // is -10 and right is -30. GetClickSize then finds 60 + 10 + 30 = 100.
  graphic->SetHitPadding({centre.x - growth.x, centre.y - growth.y, -centre.x - growth.x, -centre.y - growth.y});
}

Vector2 GetClickSize(const Node* node) {
  const Graphic* graphic = GraphicOrNull(node);
  if (!graphic) return {};
  const Engine::Vector4 padding = graphic->HitPadding();
  const Vector2 size = GetSize(node);
  // Padding larger than the rectangle gives 0, not a negative size.
  return {std::max(size.x - padding.x - padding.z, 0.0f), std::max(size.y - padding.y - padding.w, 0.0f)};
}

}  // namespace MVUIUtils
