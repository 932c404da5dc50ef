#pragma once

#include <string_view>

#include "engine/canvas/Graphic.h"
#include "engine/controls/ScrollRectangle.h"
#include "ui/legacy/handles/PointerHandles.h"
#include "ui/root/paths/Rows.h"

// Where a canvas node takes touches, and who else hears of them.
namespace UiFacade {

void SetTakesClicks(Engine::Node& node, bool takesClicks);
void SetPassesEvents(OnUIEventHandle& handle, bool passes);
// Drags that begin on the node move the scroll view. Without one nothing changes.
void PassDragsTo(Engine::Node& node, Engine::ScrollRectangle* view);
void PassDragsUp(Engine::Node& node);  // to the nearest scroll view

void SetClickArea(Engine::Node& node, Engine::Vector2 size, Engine::Vector2 centre);
void SetClickPadding(Engine::Graphic& graphic, float left, float bottom, float right, float top);
Engine::Vector2 ClickSize(Engine::Node& node);
Engine::Vector3 ColliderOrClickSize(Engine::Node& node);

}  // namespace UiFacade

namespace MVUINew {

inline constexpr On<UiFacade::SetTakesClicks> SetClickable;
inline constexpr At<UiFacade::SetPassesEvents, "SetEventThrough: trans is null, path = {path}"> SetEventThrough;
inline constexpr At<UiFacade::PassDragsUp, "SetPassScrollEvent: trans is null, path = {path}"> SetPassScrollEvent;
inline constexpr At<UiFacade::PassDragsTo, "SetPassScrollEvent: trans is null, path = {path}">
    SetPassScrollEventForScrollView;

inline constexpr On<UiFacade::SetClickArea> SetClickArea;
inline constexpr At<UiFacade::SetClickPadding, "SetClickPadding: trans is null, path = {path}",
                    "SetClickPadding: graphic is null, path = {path}">
    SetClickPadding;
inline constexpr At<UiFacade::ClickSize> GetLeastClickSize;

// These three mean the node's box collider, and its click area when it has none.
void SetBoxColliderSize(float width, float height, Engine::Node* node);
void SetBoxColliderSizeCenter(Engine::Vector2 centre, Engine::Vector2 size, Engine::Node* node);
inline constexpr At<UiFacade::ColliderOrClickSize> GetBoxColliderSize;
// Always the click area, despite its name.
void GetBoxColliderSizeNonAlloc(Engine::Node* root, std::string_view path, float& x, float& y, float& z);

}  // namespace MVUINew
