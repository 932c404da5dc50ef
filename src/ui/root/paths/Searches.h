#pragma once

#include <string_view>
#include <vector>

#include "ui/root/paths/Rows.h"

// Nodes by their names. The searches go level by level, so the shallowest match is found, and allocate nothing.
//
// FindTrans asks each node once for its child of that name, which may be a path: when inactive nodes don't count, an
// inactive child hides its later namesakes. GetAllTrans doesn't look below a match.

namespace MVUINew {

// Whether there is a node at the path below the root. False for an empty path.
bool HasTrans(Engine::Node* root, std::string_view path = {});
// Like GetTrans, for a node that must have a rectangle: one without is an error.
Engine::Node* GetRectTrans(Engine::Node* root, std::string_view path = {});
// The child of that name or path, or nil when there is none or it has no rectangle.
Engine::Node* FindRectTrans(Engine::Node* parent, std::string_view childName);

// The first node of that name on or below the root, the shallowest one first, or nil. The name may be a path, which
// then only has to begin somewhere below the root. With `withInactive` false only active nodes count, and an inactive
// one hides later siblings of its name.
Engine::Node* FindTrans(Engine::Node* root, std::string_view name, bool withInactive = true);
// Like FindTrans; with `withInactive` false only nodes count that players can see, as GetUIActive tells.
Engine::Node* FindUITrans(Engine::Node* root, std::string_view name, bool withInactive = true);
// The first node on or below the root whose name ends so, the shallowest one first, or nil. With `withInactive` false
// only active nodes count.
Engine::Node* FindTransByEndName(Engine::Node* root, std::string_view ending, bool withInactive = true);
// The node itself, when its name ends so, else the nearest node above it whose name does, or nil. With `withInactive`
// false an inactive start doesn't count for itself.
Engine::Node* FindParentTransByEndName(Engine::Node* node, std::string_view ending, bool withInactive = true);
// All nodes of that name below the root, in the order of the tree: what lies below a child comes before the next child.
// It doesn't look below a match.
std::vector<Engine::Node*> GetAllTrans(Engine::Node* root, std::string_view name);

}  // namespace MVUINew

namespace MVUI {

Engine::Node* FindTrans(Engine::Node* root, std::string_view name, bool withInactive = true);
Engine::Node* FindTransByEndName(Engine::Node* root, std::string_view ending, bool withInactive = true);
// Unlike in MVUINew, the node itself counts only when that is its whole name.
Engine::Node* FindParentTransByEndName(Engine::Node* node, std::string_view ending, bool withInactive = true);
std::vector<Engine::Node*> GetAllTrans(Engine::Node* root, std::string_view name);

}  // namespace MVUI
