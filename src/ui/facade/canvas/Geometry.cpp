/*
 * Moves, resizes, aligns, measures and lays out canvas nodes for the script operations. Most
 * functions check for a rectangle and leave the work to MVUIUtils or MVUILayout. ResizeOrFit gets
 * its missing sizes from SubtreeBounds, and LayOutSubtree ends in LayOutOwnChildren when the node
 * is hidden.
 */
#include "ui/facade/canvas/Geometry.h"

#include <array>
#include <optional>
#include <string>

#include "base/runtime/Debuger.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/layout/Sizing.h"

using Engine::Bounds;
using Engine::Node;
using Engine::Vector2;

namespace {

// The position in `names` becomes the enum value, so the names must stand in the order of Mode.
// With the horizontal names, "Right" and "2" both give mode 2, while "right" and "4" match
// nothing. Text that is no number leaves `number` empty, which equals no mode.
template <class Mode>
std::optional<Mode> ReadAlignMode(std::string_view text, const std::array<std::string_view, 4>& names) {
  const std::optional<int32_t> number = Engine::ReadInt32(text);
  for (int32_t mode = 0; mode < std::ssize(names); ++mode) {
    if (text == names[mode] || number == mode) return static_cast<Mode>(mode);
  }
  return std::nullopt;
}

bool HasRectangleFor(const Node& node, const std::string& operation) {
  if (!node.Rect()) Debuger::LogError(operation + ": RectTransform is null, trans = " + node.Name());
  return node.Rect();
}

}  // namespace

void UiFacade::MoveBy(Node& node, float x, float y, float z) {
  node.SetLocalPosition(node.LocalPosition() + Engine::Vector3(x, y, z));
}

void UiFacade::SetSizeDelta(Engine::NodeRectangle& rectangle, float width, float height) {
  rectangle.SetSizeDelta({width, height});
}

void UiFacade::ResizeOrFit(Node& node, float width, float height) {
  if (!node.Rect()) return;
  // The content is measured before the resize, and only if a size is missing. With content 120
  // wide, (0, 50) gives 120 by 50.
  const Engine::Vector3 content = width == 0 || height == 0 ? SubtreeBounds(node).Size() : Engine::Vector3();
  MVUIUtils::SetSize(&node, {width == 0 ? content.x : width, height == 0 ? content.y : height});
}

void UiFacade::SetLayoutMargin(MVUILayout& layout, float x, float y) {
  layout.m_margin = {x, y};
}

Vector2 UiFacade::LayoutMargin(MVUILayout& layout) {
  const Node* parent = layout.GetNode().Parent();
  // Without a parent rectangle there is no size to resolve percentages against, so the margin
  // comes back as it was set.
  return parent && parent->Rect() ? layout.GetRealMargin(parent->Rect()->Size()) : layout.m_margin;
}

void UiFacade::LayOutSubtree(Node& node) {
  if (!node.Rect()) return;
  if (node.IsActive()) return MVUILayout::UpdateView(&node);
  // A hidden window: it is filled before it is shown.
  for (int index = node.ChildCount(); --index >= 0;) {
    // The count is read again because laying out a child may remove others.
    if (index < node.ChildCount()) MVUILayout::UpdateView(node.Child(index));
  }
  // The node's own layout comes last, after its children have been laid out.
  if (auto* layout = node.Get<MVUILayout>()) LayOutOwnChildren(*layout);
}

void UiFacade::LayOutOwnChildren(MVUILayout& layout) {
  Widgets::SizeHiddenLabels(layout.GetNode());
  layout.LayoutView();
}

void UiFacade::DestroyLayout(MVUILayout& layout) {
  Engine::DestroyNow(&layout);
}

void UiFacade::MarkContainerDirty(RenderContainer& container) {
  container.m_is_dirty = true;
}

void UiFacade::AlignByNames(Node& node, std::string_view horizontal, std::string_view vertical, bool setPivot) {
  const auto x = ReadAlignMode<HorizontalAlignMode>(horizontal, {"Left", "Center", "Right", "Stretch"});
  const auto y = ReadAlignMode<VerticalAlignMode>(vertical, {"Top", "Center", "Bottom", "Stretch"});
  // Both modes are read before anything is set, so one bad value leaves both axes alone.
  if (!x || !y) return Debuger::LogError("SetAlign: align invalid, trans = " + node.Name());
  MVUIUtils::SetAlign(&node, *x, *y, setPivot);
}

void UiFacade::SetViewportSize(MVUIScrollView& view, float width, float height) {
  if (view.viewport && view.viewport->Rect()) view.viewport->Rect()->SetSizeDelta({width, height});
}

void UiFacade::SetScrollFeel(MVUIScrollView& view, bool springs, bool glides) {
  view.limit = springs ? Engine::ScrollLimit::Elastic : Engine::ScrollLimit::Clamped;
  view.hasInertia = glides;
}

void UiFacade::SetClipsEffects(MVUIScrollView& view, bool clips) {
  view.DynamicClipEffect = clips;
}

Bounds UiFacade::BoundsInParent(Node& node) {
  if (!node.Rect()) return {};
  const Vector2 size = node.Rect()->Size();
  // The second value is half the size: a node of 100 by 40 at (10, 20) spans -40 to 60 across and
  // 0 to 40 upwards.
  return {node.LocalPosition(), {size.x / 2, size.y / 2, 0}};
}

Bounds UiFacade::SubtreeBounds(Node& node) {
  if (!HasRectangleFor(node, "CalculateRelativeWidgetBounds")) return {};
  return MVUIUtils::CalculateRelativeBounds(&node, &node, true, true, false);
}

Bounds UiFacade::WorldBounds(Node& node) {
  return HasRectangleFor(node, "CalculateAbsoluteWidgetBounds") ? MVUIUtils::CalculateAbsoluteBounds(&node) : Bounds();
}
