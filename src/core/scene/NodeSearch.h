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

// Nodes by their names. A search begins with the root itself and goes level by level, so the nearest one is found first;
// hidden nodes count. A missing root is an error line and finds nothing.
Engine::Node* GetTrans(Engine::Node* root, std::string_view name);
std::vector<Engine::Node*> GetAllTransContains(Engine::Node* root, std::string_view part);
// The first node of each name; names that no node has are left out.
void GetAllTrans(Engine::Node* root, const std::vector<std::string>& names,
                 Engine::Dictionary<std::string, Engine::Node*>& found);
// Every node of that name below the root, in tree order. Below one that was found nobody looks further.
std::vector<Engine::Node*> GetAllTrans(Engine::Node* root, std::string_view name);
// Whether a node with one of the names is there.
bool IsInExcludeList(const std::vector<std::string>& names, Engine::Node* root);

bool IsChild(Engine::Node* parent, Engine::Node* child);  // or the same
std::string GetHierarchy(Engine::Node* node);             // "Root/Window/Title", with the quotes
int32_t GetChildCount(Engine::Node* root);                // with all below it and itself

// The root of the older windows, wherever it is in the scene.
Engine::Node* UI_root();

// For references that may lead nowhere. A node that waits for its end bears a tag, and counts as gone.
bool IsTransNull(Engine::Node* node);
bool IsSceneObjectNull(Engine::Node* node);
bool IsComponentNull(Engine::Component* component);
