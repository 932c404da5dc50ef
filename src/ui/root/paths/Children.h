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

// Copies a node or a template below the parent, at the parent's place, unscaled and on its engine layer, and returns
// the copy. What was hidden in it stays hidden. Without a parent the copy stays at the top of the scene.
Engine::Node* AddChild(Engine::Node* parent, Engine::Object* original);
// Makes an empty rectangle of the size 0 below the parent. Without a parent this logs an error and gives nil.
Engine::Node* AddChild(Engine::Node* parent);
// Makes an empty rectangle of the size 0 with that name below the parent, which must have a rectangle, too.
Engine::Node* CreateEmptyRectTransform(std::string_view name, Engine::Node* parent);
// Moves a node below the parent, to the parent's own place, unscaled and on its engine layer.
void SetChild(Engine::Node* parent, Engine::Node* child);

// Destroys all children at once. Later lines of the script find none.
inline constexpr On<UiRoot::DestroyChildrenNow> DestroyAllChilds;
// Destroys all children at the end of the frame; until then they are found and shown.
inline constexpr On<UiRoot::DestroyChildrenLater> DestroyChildrenWhenFrameEnd;
// Destroys the node with all below it at once. Nil is ignored.
void DestroySelf(Engine::Node* node);
// Destroys a node, a component or an asset at the end of the frame. Nil is ignored.
void DestroyObj(Engine::Object* object);

// Makes the node its parent's last child, which is drawn over its siblings.
inline constexpr At<UiRoot::MoveToFront, "SetAsFront: trans is null, path = {path}"> SetAsFront;
// Moves the node among its siblings. The first one, drawn behind the others, has the index 0; -1 means the last place.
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
