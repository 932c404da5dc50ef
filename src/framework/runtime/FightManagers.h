#pragma once

#include <span>

#include "base/runtime/Singleton.h"

namespace MavoGame {

// Step by step, the start of the framework: the tables, then the managers, then the resource list.

// Makes a new table registry and fills it from the bundle "allcsvinfo". Without the bundle the tables stay empty,
// and the result is false.
bool LoadConfigByAB();

// A manager of the fight game as a registry takes it.
struct FrameworkManager {
  std::string_view name;
  bool isUpdated;
  BaseSingleton* (*create)(bool isUpdated) = nullptr;  // null for those that only the fight client has
};
// All of them, in the order of their updates.
std::span<const FrameworkManager> FrameworkManagers();

// Asks for the resource list and, once that is there, for the shaders. The managers must exist.
void LoadResourceList();

// For a reload, once the stage has ended: gives up every entity, pooled or not, and every resource, and closes their
// bundles. The next start loads what the content has by then.
void ReleaseFightContent();

}  // namespace MavoGame
