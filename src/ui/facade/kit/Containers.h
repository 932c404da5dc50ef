#pragma once

#include "engine/kit/KitPanel.h"
#include "engine/kit/KitSpring.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/UpdateView.h"

// The containers of generated screens, and the panels of the older kit.
namespace UiFacade {

// All four mark the container dirty. A width or height of 0 stands for that of the widgets below it.
void SetContainerSize(RenderContainer& container, float width, float height);
void SetContainerMargin(RenderContainer& container, float x, float y);
Engine::Vector2 ContainerSize(RenderContainer& container);
Engine::Vector2 ContainerMargin(RenderContainer& container);

// A generated scroll view has the children "objects_panel" and "click_zone".
void ResizeGeneratedScrollView(Engine::Node& view, float width, float height);
void SetGeneratedScrollFeel(Engine::Node& view, bool springs, bool glides);

// Nothing unless the box has a container, a sprite and a collider, and an active label on or below it.
void FitKitChatBox(Engine::Node& box, int32_t minHeight, int32_t height);
// Both move the list's grandparent below or above its button, and let the node above that spring open. The first
// measures the list with its frame "bg_sp", the second the grandparent.
void OpenDropList(RenderContainer& list, bool downward);
void OpenAlignedDropList(Engine::Node& list, bool downward);

void SetSpringTarget(Engine::KitSpringPanel& spring, Engine::Vector3 target);
Engine::Vector3 SpringTarget(Engine::KitSpringPanel& spring);
Engine::Bounds OwnWidgetBounds(Engine::Node& node);
Engine::Bounds WorldWidgetBounds(Engine::Node& node);

}  // namespace UiFacade

namespace MVUI {

inline constexpr From<UiFacade::SetContainerSize, "ForceSetRenderContainer trans null"> ForceSetRenderContainer;
inline constexpr From<UiFacade::SetContainerMargin, "ForceSetRenderContainerMargin trans null">
    ForceSetRenderContainerMargin;
inline constexpr At<UiFacade::ContainerSize, "GetRenderContainerSize trans null"> GetRenderContainerSize;
inline constexpr At<UiFacade::ContainerMargin, "GetRenderContainerMargin trans null"> GetRenderContainerMargin;
inline constexpr On<Widgets::UpdateView, "UpdateView trans null"> UpdateView;

inline constexpr From<UiFacade::ResizeGeneratedScrollView, "SetScrollView2Size trans null"> SetScrollView2Size;
inline constexpr From<UiFacade::SetGeneratedScrollFeel, "SetScrollView2DragEffect trans null"> SetScrollView2DragEffect;
inline constexpr On<UiFacade::FitKitChatBox> UpdateChatInputSize;
inline constexpr On<UiFacade::OpenDropList, "SetPopListAnimate trans null", "SetPopListAnimate container null">
    SetPopListAnimate;
inline constexpr On<UiFacade::OpenAlignedDropList, "SetAimLayoutPopListAnimate trans null"> SetAimLayoutPopListAnimate;

inline constexpr At<&Engine::KitPanel::SetClipOffset, "SetPanelClipOffset trans null"> SetPanelClipOffset;
inline constexpr At<&Engine::KitPanel::SetAlpha, "SetPanelAlhpa trans null", "SetPanelAlhpa panel null"> SetPanelAlhpa;
inline constexpr At<&Engine::KitPanel::SetDepth, "SetPanelDepth trans null"> SetPanelDepth;
inline constexpr On<&Engine::KitPanel::Refresh, "RefreshUIPanel trans null", "RefreshUIPanel panel null">
    RefreshUIPanel;
void RebuildPanelDrawcalls(Engine::KitPanel* panel);
inline constexpr At<UiFacade::SetSpringTarget, "SetSpringPanelTarget trans null"> SetSpringPanelTarget;
inline constexpr At<UiFacade::SpringTarget, "GetSpringPanelTarget trans null"> GetSpringPanelTarget;

inline constexpr On<UiFacade::OwnWidgetBounds> CalculateRelativeWidgetBounds;
inline constexpr On<UiFacade::WorldWidgetBounds> CalculateAbsoluteWidgetBounds;

}  // namespace MVUI
