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

inline constexpr At<UiRoot::MoveLocally> SetTransPos;
inline constexpr At<UiRoot::MoveInWorld> SetTransWorldPos;
inline constexpr At<UiRoot::TurnInWorld> SetTransAngles;
inline constexpr On<UiRoot::Place> AdjustModelProperty;
// These three report a missing root as the other facade does.
inline constexpr MVUI::At<UiRoot::MoveLocally> SetLocalPosition;
inline constexpr MVUI::At<UiRoot::MoveInWorld> SetPosition;
using MVUI::SetLocalScale;

}  // namespace MVUINew
