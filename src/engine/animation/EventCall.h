#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Node;

// A method that content calls by its name, with the one of these arguments that it takes: strings, integers and floats
// each have their own, and a method without parameters gets none.
struct EventCall {
  std::string method;
  std::string text;
  int32_t integer = 0;
  float number = 0;

  // On every component of the node that has the method. When none has it there is a warning; errors are logged.
  void Run(Node& node) const;
  static void Describe(TypeInfo<EventCall>& type);
};

}  // namespace Engine
