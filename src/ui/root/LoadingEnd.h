#pragma once

#include "engine/values/PluggedIn.h"

// The loading sequence, as far as the facades need it.
class LoadingEnd : public Engine::PluggedIn<LoadingEnd> {
 public:
  virtual ~LoadingEnd() = default;
  // The scripts have built the main scene: the player is in the game.
  virtual void LoadMainScenFinish() {}
};
