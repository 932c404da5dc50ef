#pragma once

#include <concepts>

#include "engine/scene/Node.h"

namespace Engine {

class Asset;
class Template;

// Copies. Stored fields are copied deeply, references inside the copied tree lead to the copies, others stay; running
// state (listeners, tweens, caches) begins afresh. Local placement is kept, or the world's when the caller says so. The
// copy is called like the original with "(Clone)" behind its name.
Node* Instantiate(const Node& original, Node* parent = nullptr, bool keepWorldPlacement = false);
Node* Instantiate(const Template& original, Node* parent = nullptr, bool keepWorldPlacement = false);

// Whatever it is: a node or template gives a node, a component its own copy on a copy of its node, an asset an asset.
Object* Instantiate(const Object& original, Node* parent = nullptr, bool keepWorldPlacement = false);
template <std::derived_from<Component> T>
T* Instantiate(const T& original, Node* parent = nullptr, bool keepWorldPlacement = false) {
  return static_cast<T*>(Instantiate(static_cast<const Object&>(original), parent, keepWorldPlacement));
}
template <std::derived_from<Asset> T>
requires(!std::same_as<T, Template>) T* Instantiate(const T& original) {
  return static_cast<T*>(Instantiate(static_cast<const Object&>(original)));
}

// Makes a node that was just made like the original, with all below it. Hooks run as if all had been added by hand.
void CopyOnto(const Node& original, Node& node);

}  // namespace Engine
