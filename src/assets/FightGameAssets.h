#pragma once

#include <cstdint>

#include "engine/values/Callback.h"
#include "engine/values/PluggedIn.h"

namespace Engine {
class Node;
}

// The fight game's resource factory, as far as ResMgr needs it. Resources are named by their id.
class FightGameAssets : public Engine::PluggedIn<FightGameAssets> {
 public:
  virtual ~FightGameAssets() = default;

  // Takes one use of the resource and calls back, at once or later, with whether there is one. Never for id 0.
  virtual void Load(int32_t /*id*/, Engine::Callback<void(bool isFound)>) {}
  // A new scene object of a loaded resource, without a parent; null when it has none.
  virtual Engine::Node* Instantiate(int32_t /*id*/) { return nullptr; }
  // Gives one use back.
  virtual void Release(int32_t /*id*/) {}
};
