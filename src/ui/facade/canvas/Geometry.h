#pragma once

#include <string_view>

#include "engine/kit/KitPanel.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/pictures/SetImg.h"
#include "ui/widgets/scroll/MVUIScrollView.h"

// Sizes, bounds and layouts of canvas nodes. Resizing keeps the pivot in its place, whatever the anchors are.
namespace UiFacade {

void MoveBy(Engine::Node& node, float x, float y, float z);
void SetSizeDelta(Engine::NodeRectangle& rectangle, float width, float height);
// A width or height of 0 stands for that of the node with all below it, hidden nodes too.
void ResizeOrFit(Engine::Node& node, float width, float height);
void SetLayoutMargin(MVUILayout& layout, float x, float y);
Engine::Vector2 LayoutMargin(MVUILayout& layout);  // with percentages of the parent's size resolved
void LayOutSubtree(Engine::Node& node);
void LayOutOwnChildren(MVUILayout& layout);
void DestroyLayout(MVUILayout& layout);
void MarkContainerDirty(RenderContainer& container);
// Each mode is given by its name or its number. Anything else is an error line.
void AlignByNames(Engine::Node& node, std::string_view horizontal, std::string_view vertical, bool setPivot);

void SetViewportSize(MVUIScrollView& view, float width, float height);
void SetScrollFeel(MVUIScrollView& view, bool springs, bool glides);
void SetClipsEffects(MVUIScrollView& view, bool clips);

Engine::Bounds BoundsInParent(Engine::Node& node);  // around its local position, whatever the pivot is
Engine::Bounds SubtreeBounds(Engine::Node& node);   // in its own space, with hidden nodes
Engine::Bounds WorldBounds(Engine::Node& node);     // of its own rectangle

}  // namespace UiFacade

namespace MVUINew {

// Moves the node by these distances, in its parent's units.
inline constexpr At<UiFacade::MoveBy> SetTransLocalPosOffset;
// Sets the width and height in UI units. The pivot stays in its place, whatever the anchors are.
inline constexpr At<Widgets::SetImgSize> SetImgSize;
// The same as SetImgSize.
inline constexpr auto SetWidgetSize = SetImgSize;
// Sets how much larger the node is than the area between its anchors; its plain size when they are one point.
inline constexpr At<UiFacade::SetSizeDelta> SetRectTransformSize;
// The node's width and height in UI units.
inline constexpr At<&Engine::NodeRectangle::Size> GetWidgetSize;
// The same as GetWidgetSize.
inline constexpr auto GetRectTransformSize = GetWidgetSize;
// The same as GetWidgetSize.
inline constexpr auto GetRenderContainerSize = GetWidgetSize;
// Sets the node's width and height. A 0 stands for that of the node with all below it, hidden nodes too.
inline constexpr From<UiFacade::ResizeOrFit> ForceSetRenderContainer;
// The same as ForceSetRenderContainer.
inline constexpr auto ForceSetRectSize = ForceSetRenderContainer;
// The distance that the node's layout keeps from where it is aligned. The next UpdateView of a node above moves it.
inline constexpr From<UiFacade::SetLayoutMargin> ForceSetRenderContainerMargin;
// The margin of the node's layout in UI units; one in percent is computed from the parent's size.
inline constexpr At<UiFacade::LayoutMargin> GetRenderContainerMargin;
// Lets the older kit's container on the node be laid out anew at its next pass.
inline constexpr At<UiFacade::MarkContainerDirty> SetDirty;
// Lays out the node and all below it. Call it once after a window has been filled; nothing moves by itself. It also
// works while the window is hidden.
inline constexpr On<UiFacade::LayOutSubtree> UpdateView;
// Lays out only the node's own children.
inline constexpr At<UiFacade::LayOutOwnChildren, "UpdateViewSelf: trans is null, path = {path}"> UpdateViewSelf;
// Removes the node's layout, so that the next UpdateView leaves its children where they are.
inline constexpr At<UiFacade::DestroyLayout, "DisableLayout: trans is null, path = {path}"> DisableLayout;
// Anchors the node in its parent: "Left", "Center", "Right" or "Stretch", and "Top", "Center", "Bottom" or "Stretch",
// or their numbers from 0. It stays where it is. With `setPivot` the pivot goes to the same side.
inline constexpr At<UiFacade::AlignByNames, "SetAlign: trans is null, path = {path}"> SetAlign;

// The size of the part of a scroll view that shows its content, in the way of SetRectTransformSize: a part that
// stretches with the view becomes larger than the area between its anchors by so much.
inline constexpr From<UiFacade::SetViewportSize> SetScrollView2Size;
// Whether a scroll view gives way at its ends and springs back, and whether it glides on after a drag.
inline constexpr From<UiFacade::SetScrollFeel> SetScrollView2DragEffect;
// Whether the edge at which UpdateClip cuts effects from now on follows the scroll view. Inside another one it always
// does.
inline constexpr At<UiFacade::SetClipsEffects> SetScrollViewDynamicClipEffect;
// Moves the clipped area of an older kit's panel away from the panel's centre, in UI units.
inline constexpr At<&Engine::KitPanel::SetClipOffset> SetPanelClipOffset;

// The node's box in its parent's space, around its position.
inline constexpr On<UiFacade::BoundsInParent> CalculateBounds;
// The box around the node and all below it, hidden ones too, in the node's own space. A node without a rectangle logs
// an error.
inline constexpr On<UiFacade::SubtreeBounds> CalculateRelativeWidgetBounds;
// The box of the node's own rectangle in the world; an empty one at (0, 0, 0) when the node is hidden by its own flag.
// A node without a rectangle logs an error.
inline constexpr On<UiFacade::WorldBounds> CalculateAbsoluteWidgetBounds;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::SetSizeDelta> SetRectTransformSize;
inline constexpr At<UiFacade::MarkContainerDirty, "SetDirty trans null"> SetDirty;

}  // namespace MVUI
