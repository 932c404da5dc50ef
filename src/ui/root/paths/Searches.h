#pragma once

#include <string_view>
#include <vector>

#include "ui/root/paths/Rows.h"

// Nodes by their names. The searches go level by level, so the shallowest match is found, and allocate nothing.
//
// FindTrans asks each node once for its child of that name, which may be a path: when inactive nodes don't count, an
// inactive child hides its later namesakes. GetAllTrans doesn't look below a match.

namespace MVUINew {

bool HasTrans(Engine::Node* root, std::string_view path = {});  // false for an empty path
// Throws InvalidCast for a node without a rectangle.
Engine::Node* GetRectTrans(Engine::Node* root, std::string_view path = {});
Engine::Node* FindRectTrans(Engine::Node* parent, std::string_view childName);  // null for one without

Engine::Node* FindTrans(Engine::Node* root, std::string_view name, bool withInactive = true);
// Counts only nodes as active for which GetUIActive holds.
Engine::Node* FindUITrans(Engine::Node* root, std::string_view name, bool withInactive = true);
Engine::Node* FindTransByEndName(Engine::Node* root, std::string_view ending, bool withInactive = true);
// The node itself or its nearest ancestor. Only the node itself has to be active.
Engine::Node* FindParentTransByEndName(Engine::Node* node, std::string_view ending, bool withInactive = true);
std::vector<Engine::Node*> GetAllTrans(Engine::Node* root, std::string_view name);

}  // namespace MVUINew

namespace MVUI {

Engine::Node* FindTrans(Engine::Node* root, std::string_view name, bool withInactive = true);
Engine::Node* FindTransByEndName(Engine::Node* root, std::string_view ending, bool withInactive = true);
// Unlike in MVUINew, the node itself counts only when that is its whole name.
Engine::Node* FindParentTransByEndName(Engine::Node* node, std::string_view ending, bool withInactive = true);
std::vector<Engine::Node*> GetAllTrans(Engine::Node* root, std::string_view name);

}  // namespace MVUI
