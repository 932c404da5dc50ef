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

inline constexpr At<UiFacade::MoveBy> SetTransLocalPosOffset;
inline constexpr At<Widgets::SetImgSize> SetImgSize, SetWidgetSize;
inline constexpr At<UiFacade::SetSizeDelta> SetRectTransformSize;
inline constexpr At<&Engine::NodeRectangle::Size> GetWidgetSize, GetRectTransformSize, GetRenderContainerSize;
inline constexpr From<UiFacade::ResizeOrFit> ForceSetRenderContainer, ForceSetRectSize;
inline constexpr From<UiFacade::SetLayoutMargin> ForceSetRenderContainerMargin;
inline constexpr At<UiFacade::LayoutMargin> GetRenderContainerMargin;
inline constexpr At<UiFacade::MarkContainerDirty> SetDirty;
inline constexpr On<UiFacade::LayOutSubtree> UpdateView;
inline constexpr At<UiFacade::LayOutOwnChildren, "UpdateViewSelf: trans is null, path = {path}"> UpdateViewSelf;
inline constexpr At<UiFacade::DestroyLayout, "DisableLayout: trans is null, path = {path}"> DisableLayout;
inline constexpr At<UiFacade::AlignByNames, "SetAlign: trans is null, path = {path}"> SetAlign;

inline constexpr From<UiFacade::SetViewportSize> SetScrollView2Size;
inline constexpr From<UiFacade::SetScrollFeel> SetScrollView2DragEffect;
inline constexpr At<UiFacade::SetClipsEffects> SetScrollViewDynamicClipEffect;
inline constexpr At<&Engine::KitPanel::SetClipOffset> SetPanelClipOffset;

inline constexpr On<UiFacade::BoundsInParent> CalculateBounds;
inline constexpr On<UiFacade::SubtreeBounds> CalculateRelativeWidgetBounds;
inline constexpr On<UiFacade::WorldBounds> CalculateAbsoluteWidgetBounds;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::SetSizeDelta> SetRectTransformSize;
inline constexpr At<UiFacade::MarkContainerDirty, "SetDirty trans null"> SetDirty;

}  // namespace MVUI
