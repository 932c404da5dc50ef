#pragma once

#include <concepts>
#include <string_view>

#include "engine/scene/ObjectMemory.h"

namespace Engine {

class Component;

// Test access to the scene: counts of living objects and pending calls, and a reset.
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
  static int CallsOf(const Component& component, std::string_view method = {});  // an empty name counts all

  // As at the start of the program: destroys every object, with its hooks, and resets every FreshState.
  static void Reset();
};

}  // namespace Engine
