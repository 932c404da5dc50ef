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

inline constexpr At<Engine::SetBranchActive> SetActive;
inline constexpr At<&Engine::Node::SetActive> SetActiveSelf;
inline constexpr At<UiRoot::SetChildrenActive> SetActiveAllDirectChild;
inline constexpr At<UiRoot::IsActiveInHierarchy> GetActive;
inline constexpr At<&Engine::Node::IsActive> GetActiveSelf;
inline constexpr At<UiRoot::IsShownAsUi> GetUIActive;

}  // namespace MVUINew

namespace MVUI {

void SetActive(bool active, Engine::Node* root, std::string_view path = {});
void SetActiveSelf(bool active, Engine::Node* root, std::string_view path = {});
inline constexpr At<UiRoot::IsActiveInHierarchy, "GetActive trans null"> GetActive;
inline constexpr At<&Engine::Node::IsActive> GetActiveSelf;

}  // namespace MVUI
