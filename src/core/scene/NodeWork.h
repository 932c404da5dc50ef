#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {
class Node;
}

// Shows and hides. On reaches everything below the node, off only the node itself: what was hidden below it by its own
// flag is shown by the next On. A missing node is an error line.
void SetActive(Engine::Node* node, bool active);
void SetActiveChildren(Engine::Node* node, bool active);  // the same for each child
void SetActiveSelf(Engine::Node* node, bool active);      // the node's own flag; nothing for a missing one
bool GetActive(Engine::Node* node);                       // seen through all above it

void SetLayer(Engine::Node* node, int32_t layer);  // of all below it, too
void SetContainsNameObjLocalScale(Engine::Node* root, std::string_view part, float x, float y, float z);

// A new node, or a copy of another, in the parent's layer and at its place. A copy is shown with all below it. Without a
// parent it stays as it was made.
Engine::Node* AddChild(Engine::Node* parent);
Engine::Node* AddChild(Engine::Node* parent, Engine::Node* original);
