#pragma once

#include <cstdint>

#include "ui/root/paths/Rows.h"

// The engine layers of nodes, by which cameras choose what they draw.

namespace UiRoot {

// The whole subtree, inactive nodes too; then that facade's SetLayerCb hears of it.
void SetLayerForScripts(Engine::Node& node, int32_t layer);
void SetLayerForSystem(Engine::Node& node, int32_t layer);
// The node and, when recursive, the active nodes below it. No callback hears of it.
void SetLayerOfActive(Engine::Node& node, int32_t layer, bool isRecursive);

}  // namespace UiRoot

namespace MVUINew {

// Puts the node and all below it, hidden ones too, on an engine layer, by which cameras choose what they draw. Then the
// function in MVUINew.SetLayerCb is called with the node and the layer.
inline constexpr At<UiRoot::SetLayerForScripts> SetLayer;
// Puts the node on an engine layer, with `isRecursive` also the active nodes below it. MVUINew.SetLayerCb doesn't hear
// of it.
inline constexpr On<UiRoot::SetLayerOfActive> ChangeLayer;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiRoot::SetLayerForSystem, "SetLayer trans null"> SetLayer;

}  // namespace MVUI
