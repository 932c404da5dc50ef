#pragma once

#include <memory>

#include "engine/scene/Routine.h"

class LogicBattleManager;

namespace CardView {

// Closes the battle screen, plays the result's sound and hands the record to the scripts, each after its configured
// wait. Any of its messages may make the scripts release the battle, which ends it.
Engine::Routine ShowBattleEnd(std::weak_ptr<LogicBattleManager> battle);

}  // namespace CardView
