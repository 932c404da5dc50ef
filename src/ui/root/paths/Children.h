#pragma once

#include <cstdint>
#include <string_view>

#include "ui/root/paths/Rows.h"

// Making, moving, ordering and destroying children.
//
// AddChild copies a node or a template, SetChild moves a node. Either way it ends at the parent's own place, unscaled,
// and goes through SetLayer with the parent's layer. Hidden nodes in it stay hidden. Without a parent a copy stays at
// the top of the scene as it was made.

namespace UiRoot {

void DestroyChildrenNow(Engine::Node& parent);
void DestroyChildrenLater(Engine::Node& parent);  // they stay in place until the frame ends
void MoveToFront(Engine::Node& node);
void MoveAmongSiblings(Engine::Node& node, int32_t index);  // -1 is last, all lower ones are first

}  // namespace UiRoot

namespace MVUINew {

Engine::Node* AddChild(Engine::Node* parent, Engine::Object* original);
// An empty rectangle of the size 0.
Engine::Node* AddChild(Engine::Node* parent);
Engine::Node* CreateEmptyRectTransform(std::string_view name, Engine::Node* parent);
void SetChild(Engine::Node* parent, Engine::Node* child);

inline constexpr On<UiRoot::DestroyChildrenNow> DestroyAllChilds;
inline constexpr On<UiRoot::DestroyChildrenLater> DestroyChildrenWhenFrameEnd;
void DestroySelf(Engine::Node* node);     // at once
void DestroyObj(Engine::Object* object);  // when the frame ends

inline constexpr At<UiRoot::MoveToFront, "SetAsFront: trans is null, path = {path}"> SetAsFront;
inline constexpr At<UiRoot::MoveAmongSiblings, "SetSiblingIndex: trans is null, path = {path}"> SetSiblingIndex;

}  // namespace MVUINew

namespace MVUI {

Engine::Node* AddChild(Engine::Node* parent, Engine::Object* original);
void SetChild(Engine::Node* parent, Engine::Node* child);

inline constexpr On<UiRoot::DestroyChildrenNow, "Destroy child, but parent is null"> DestroyAllChilds;
inline constexpr On<UiRoot::DestroyChildrenLater, "Destroy child, but parent is null"> DestroyChildrenWhenFrameEnd;
using MVUINew::DestroyObj;
using MVUINew::DestroySelf;

}  // namespace MVUI
