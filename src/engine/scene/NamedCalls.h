#pragma once

#include <string_view>

#include "engine/scene/Component.h"

namespace Engine {

// Calls of described methods by name, at once or later.
class NamedCalls {
 public:
  static bool HasMethod(const Component& component, std::string_view method);
  // Gives the value to a method that takes one; others do without. A routine is started and not awaited.
  // Throws ArgumentError when the component has no such method.
  static void CallNow(Component& component, std::string_view method, const Value& argument);

  static void CallLater(Component& component, std::string_view method, double delay, double period, bool realTime);
  static void Cancel(Component& component, std::string_view method);
  static void CancelAll(Component& component);
  // The frame stage: runs the calls that are due, earliest first. Calls scheduled meanwhile wait for the next frame.
  static void RunDue();

  static int CountOf(const Component& component, std::string_view method = {});  // an empty name counts all
  static void Reset();

 private:
  template <class Test>
  static void CancelWhere(Component& component, const Test& test);
};

}  // namespace Engine
