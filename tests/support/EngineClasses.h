#pragma once

#include "engine/module.h"
#include "engine/values/ClassInfo.h"

// The registry with all classes of the platform, whatever other tests of the program have added to it.
inline Engine::ClassRegistry& EngineClasses() {
  static Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
  static const bool isDescribed = (Engine::DescribeEngine(registry), true);
  static_cast<void>(isDescribed);
  return registry;
}
