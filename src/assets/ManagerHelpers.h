#pragma once

#include "core/bus/Manager.h"
#include "engine/scene/Node.h"

namespace Assets {

// The node on which the managers hang their components. It is made when a manager is started by itself.
inline Engine::Node& ManagerNode() {
  if (!Manager::GetManagerObj()) Manager::MakeManagerObj();
  return *Manager::GetManagerObj();
}

// A manager's component on that node. An Init that follows an UnInit finds the living one and adds no second.
template <class Helper>
Helper& EnsureHelper() {
  return *ManagerNode().GetOrAdd<Helper>();
}

}  // namespace Assets
