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

// Nodes by their names. A search begins with the root itself and is breadth-first, so the nearest one is found first;
// hidden nodes count. A missing root logs an error and finds nothing.
Engine::Node* GetTrans(Engine::Node* root, std::string_view name);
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

// The root of the older windows, wherever it is in the scene.
Engine::Node* UI_root();

// Null checks for references. A node that is marked for destruction carries a tag, and counts as null.
bool IsTransNull(Engine::Node* node);
bool IsSceneObjectNull(Engine::Node* node);
bool IsComponentNull(Engine::Component* component);
