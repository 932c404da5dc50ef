#pragma once

#include "ui/root/paths/Rows.h"

// Position, rotation and scale of a node from three numbers.

namespace UiRoot {

inline void MoveLocally(Engine::Node& node, float x, float y, float z) {
  node.SetLocalPosition({x, y, z});
}
inline void MoveInWorld(Engine::Node& node, float x, float y, float z) {
  node.SetPosition({x, y, z});
}
inline void TurnInWorld(Engine::Node& node, float x, float y, float z) {
  node.SetEuler({x, y, z});
}
// Sets the scale relative to the parent; 1 is the original size.
inline void ScaleLocally(Engine::Node& node, float x, float y, float z) {
  node.SetLocalScale({x, y, z});
}
// Local values all; the rotation is in degrees.
inline void Place(Engine::Node& node, Engine::Vector3 position, Engine::Vector3 rotation, Engine::Vector3 scale) {
  node.SetLocalPosition(position);
  node.SetLocalEuler(rotation);
  node.SetLocalScale(scale);
}

}  // namespace UiRoot

namespace MVUI {

inline constexpr At<UiRoot::MoveLocally, "SetTransPos trans null"> SetTransPos;
inline constexpr At<UiRoot::MoveInWorld, "SetTransWorldPos trans null"> SetTransWorldPos;
inline constexpr At<UiRoot::TurnInWorld, "SetTransAngles trans null"> SetTransAngles;
inline constexpr At<UiRoot::ScaleLocally> SetLocalScale;
inline constexpr On<UiRoot::Place, "AdjustModelProperty trans null"> AdjustModelProperty;

}  // namespace MVUI

namespace MVUINew {

// The position from the parent's pivot, in the parent's units.
inline constexpr At<UiRoot::MoveLocally> SetTransPos;
// The position in the world.
inline constexpr At<UiRoot::MoveInWorld> SetTransWorldPos;
// The rotation in the world, in degrees around x, y and z.
inline constexpr At<UiRoot::TurnInWorld> SetTransAngles;
// Sets position, rotation in degrees and scale at once, all relative to the parent.
inline constexpr On<UiRoot::Place> AdjustModelProperty;
// The position from the parent's pivot, in the parent's units. A missing root logs an error.
inline constexpr MVUI::At<UiRoot::MoveLocally> SetLocalPosition;
// The position in the world. A missing root logs an error.
inline constexpr MVUI::At<UiRoot::MoveInWorld> SetPosition;
using MVUI::SetLocalScale;

}  // namespace MVUINew
