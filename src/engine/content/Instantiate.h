#pragma once

#include <concepts>

#include "engine/scene/Node.h"

namespace Engine {

class Asset;
class Template;

// Copies objects. Stored fields are copied deeply, references inside the copied tree lead to the copies, others stay;
// running state (listeners, tweens, caches) begins afresh. Local placement is kept, or the world's when the caller says
// so. The copy has the original's name followed by "(Clone)".
Node* Instantiate(const Node& original, Node* parent = nullptr, bool keepWorldPlacement = false);
Node* Instantiate(const Template& original, Node* parent = nullptr, bool keepWorldPlacement = false);

// Copies any object: a node or template gives a node, a component its copy on a copy of its node, an asset an asset.
Object* Instantiate(const Object& original, Node* parent = nullptr, bool keepWorldPlacement = false);
template <std::derived_from<Component> T>
T* Instantiate(const T& original, Node* parent = nullptr, bool keepWorldPlacement = false) {
  return static_cast<T*>(Instantiate(static_cast<const Object&>(original), parent, keepWorldPlacement));
}
template <std::derived_from<Asset> T>
requires(!std::same_as<T, Template>) T* Instantiate(const T& original) {
  return static_cast<T*>(Instantiate(static_cast<const Object&>(original)));
}

// Turns a new node into a copy of the original and its subtree. Hooks run as if all had been added by hand.
void CopyOnto(const Node& original, Node& node);

}  // namespace Engine
