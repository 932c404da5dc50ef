#pragma once

#include "engine/values/PluggedIn.h"

namespace MavoGame {

class FightStage;

// The port by which a script's `GameShotMgr.Instance` and its like find the client's stage. The simulation itself never
// asks it.
class CurrentStage : public Engine::PluggedIn<CurrentStage> {
 public:
  virtual ~CurrentStage() = default;
  virtual FightStage* Get() { return nullptr; }
};

}  // namespace MavoGame
