#pragma once

#include <string_view>

#include "engine/kit/KitNodes.h"
#include "ui/root/paths/Rows.h"

// Showing and hiding. SetActive(true) shows the whole subtree, also what was hidden by its own flag; SetActive(false)
// and SetActiveSelf change only the node's own flag.

namespace UiRoot {

bool IsActiveInHierarchy(const Engine::Node& node);
// Active, not parked off the screen, and not on a canvas that was moved to the hide layer.
bool IsShownAsUi(const Engine::Node& node);
void SetChildrenActive(Engine::Node& parent, bool active);

}  // namespace UiRoot

namespace MVUINew {

// True shows the node with all below it, also what was hidden by its own flag. False hides only the node itself, which
// takes the rest out of sight.
inline constexpr At<Engine::SetBranchActive> SetActive;
// Switches the node's own flag and leaves those below it as they are.
inline constexpr At<&Engine::Node::SetActive> SetActiveSelf;
// Switches the own flag of each direct child; the node itself stays as it is.
inline constexpr At<UiRoot::SetChildrenActive> SetActiveAllDirectChild;
// Whether the node is active together with all nodes above it. That it stands on the screen is not asked.
inline constexpr At<UiRoot::IsActiveInHierarchy> GetActive;
// The node's own flag, whatever those above it say.
inline constexpr At<&Engine::Node::IsActive> GetActiveSelf;
// Whether players can see a node of the UI: it is active, no pool has parked it off the screen, and its canvas is not
// on the engine layer "UI_HIDE". Whatever lies below -50 in the world, along x or y, counts as parked.
inline constexpr At<UiRoot::IsShownAsUi> GetUIActive;

}  // namespace MVUINew

namespace MVUI {

void SetActive(bool active, Engine::Node* root, std::string_view path = {});
void SetActiveSelf(bool active, Engine::Node* root, std::string_view path = {});
inline constexpr At<UiRoot::IsActiveInHierarchy, "GetActive trans null"> GetActive;
inline constexpr At<&Engine::Node::IsActive> GetActiveSelf;

}  // namespace MVUI
