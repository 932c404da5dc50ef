#pragma once

#include "engine/phone/JavaObject.h"

namespace Engine {

// The Java classes behind JavaObject. Off the phone these are the ones that the game asks, with the
// answers of a desktop.
class JavaControl {
 public:
  // Replaces the class of that name. Its method "<init>" makes the objects of the class.
  static void SetClass(const JavaObject& javaClass);
  static void RemoveClass(std::string_view name);
  static JavaObject FindClass(std::string_view name);  // or null
};

}  // namespace Engine
