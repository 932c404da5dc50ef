#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Dictionary.h"

namespace Engine {
class Component;
class Node;
}  // namespace Engine

// The nearest node of that name at or below the root, hidden ones too; nil when there is none. A missing root logs an
// error.
Engine::Node* GetTrans(Engine::Node* root, std::string_view name);
// All nodes at and below the root whose names contain the part.
std::vector<Engine::Node*> GetAllTransContains(Engine::Node* root, std::string_view part);
// The first node of each name; names that no node has are left out.
void GetAllTrans(Engine::Node* root, const std::vector<std::string>& names,
                 Engine::Dictionary<std::string, Engine::Node*>& found);
// Every node of that name below the root, in tree order. The search doesn't descend into a match.
std::vector<Engine::Node*> GetAllTrans(Engine::Node* root, std::string_view name);
// Whether a node with one of the names is there.
bool IsInExcludeList(const std::vector<std::string>& names, Engine::Node* root);

bool IsChild(Engine::Node* parent, Engine::Node* child);  // true for the same node, too
std::string GetHierarchy(Engine::Node* node);             // "Root/Window/Title", with the quotes
int32_t GetChildCount(Engine::Node* root);                // counts the node and all its descendants

// The root of the older windows; nil until WindowManager.Init has made it.
Engine::Node* UI_root();

// True for nil, for a node that is gone, and for one that a pool has given up and that goes at the end of the frame.
bool IsTransNull(Engine::Node* node);
// True for nil and for a node that is gone: after DestroyNow at once, after Destroy when the frame has ended.
bool IsSceneObjectNull(Engine::Node* node);
// True for nil and for a component that was destroyed.
bool IsComponentNull(Engine::Component* component);
