#pragma once

#include <concepts>
#include <string_view>

#include "engine/scene/ObjectMemory.h"

namespace Engine {

class Component;

// The other side of the scene, for tests: what lives in it and what is still to come.
class SceneControl {
 public:
  // Objects of that class that were not destroyed: nodes, components, assets.
  template <std::derived_from<Object> T>
  static int CountOf() {
    int count = 0;
    for (Object* object : ObjectMemory::All()) count += dynamic_cast<T*>(object) != nullptr;
    return count;
  }
  static int RoutinesOf(const Component& component);
  static int CallsOf(const Component& component, std::string_view method = {});  // all without a name

  // Destroys every object, with its hooks, and forgets what was asked for.
  static void Reset();
  // For folders with a state of their own: called at the end of Reset. Adding a function twice changes nothing.
  static void AtReset(void (*function)());
};

}  // namespace Engine
