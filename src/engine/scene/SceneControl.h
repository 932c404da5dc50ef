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

  // As at the start of the program: destroys every object, with its hooks, and puts every FreshState back.
  static void Reset();
};

}  // namespace Engine
