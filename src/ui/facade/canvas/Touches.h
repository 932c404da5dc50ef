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

// Whether the node takes taps, which then reach its window's plugin as messages. It needs a picture or text of its own
// to be hit.
inline constexpr On<UiFacade::SetTakesClicks> SetClickable;
// Whether taps on a node with an OnUIEventHandle also reach what lies behind it.
inline constexpr At<UiFacade::SetPassesEvents, "SetEventThrough: trans is null, path = {path}"> SetEventThrough;
// Lets drags that begin on the node move the nearest scroll view above it, as buttons in a list need.
inline constexpr At<UiFacade::PassDragsUp, "SetPassScrollEvent: trans is null, path = {path}"> SetPassScrollEvent;
// Lets drags that begin on the node move that scroll view. Nil changes nothing.
inline constexpr At<UiFacade::PassDragsTo, "SetPassScrollEvent: trans is null, path = {path}">
    SetPassScrollEventForScrollView;

// The width and height of the area in which the node's picture or text takes taps, and where its centre lies from the
// node's. When the width or the height is 0, both are the node's own.
inline constexpr On<UiFacade::SetClickArea> SetClickArea;
// By how much the area that takes taps is smaller than the node at each side; a negative number makes it larger.
inline constexpr At<UiFacade::SetClickPadding, "SetClickPadding: trans is null, path = {path}",
                    "SetClickPadding: graphic is null, path = {path}">
    SetClickPadding;
// The width and height of the area in which the node takes taps; 0 without a picture or text.
inline constexpr At<UiFacade::ClickSize> GetLeastClickSize;

// The size of the node's box collider, or of the area that takes taps when it has none.
void SetBoxColliderSize(float width, float height, Engine::Node* node);
// Centre and size of the node's box collider, or of the area that takes taps when it has none.
void SetBoxColliderSizeCenter(Engine::Vector2 centre, Engine::Vector2 size, Engine::Node* node);
// The size of the node's box collider, or of the area that takes taps when it has none.
inline constexpr At<UiFacade::ColliderOrClickSize> GetBoxColliderSize;
// The size of the area that takes taps, as three numbers; the third is 0. A box collider isn't asked.
void GetBoxColliderSizeNonAlloc(Engine::Node* root, std::string_view path, float& x, float& y, float& z);

}  // namespace MVUINew
