#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {
class Node;
class Object;
}  // namespace Engine

// Shows or hides the node. Showing reaches all nodes below it, also those that were hidden on their own; hiding
// concerns only the node itself. A missing node logs an error.
void SetActive(Engine::Node* node, bool active);
// Shows or hides the node's children, as SetActive does.
void SetActiveChildren(Engine::Node* node, bool active);
void SetActiveSelf(Engine::Node* node, bool active);  // the node's own flag; nothing for a missing one
bool GetActive(Engine::Node* node);                   // active in the hierarchy

void SetLayer(Engine::Node* node, int32_t layer);  // of all below it, too
// Sets the local scale of all nodes at and below the root whose names contain the part.
void SetContainsNameObjLocalScale(Engine::Node* root, std::string_view part, float x, float y, float z);

void ResetPlacement(Engine::Node& node);  // local position and rotation 0, scale 1
// Moves the node to its new parent's origin, and all below it into the parent's layer. What is hidden stays hidden.
void PlaceUnder(Engine::Node& node, Engine::Node& parent);
// The node itself, or the root of a template. Throws InvalidCast for anything else.
const Engine::Node& OriginalNode(const Engine::Object& original);
// A copy of a node or template, placed like that. Without a parent it stays as it was made; null gives null.
Engine::Node* InstantiateUnder(Engine::Node* parent, const Engine::Object* original);

// A new node below the parent, in its layer and at its position.
Engine::Node* AddChild(Engine::Node* parent);
// A copy of a node below the parent, in its layer and at its position, shown with all below it.
Engine::Node* AddChild(Engine::Node* parent, Engine::Node* original);
