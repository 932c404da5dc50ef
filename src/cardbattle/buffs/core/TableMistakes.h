#pragma once

#include <string>
#include <vector>

#include "cardbattle/sim/data/BattleInput.h"

// What a battle passes over in silence although its author cannot have meant it: skills, effects and target types that
// don't exist, and skills that join none. Each mistake comes once. The input has no fault (InputCheck.h).
std::vector<std::string> FindMistakes(const RPGBattleInput& input);
