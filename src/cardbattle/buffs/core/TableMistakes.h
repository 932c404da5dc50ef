#pragma once

#include <string>
#include <vector>

#include "cardbattle/sim/data/BattleInput.h"

// What a battle passes over in silence although its author cannot have meant it: skills, effects, target types and
// kinds that don't exist, skills that join none, effects that are never set off, segments that no timeline plays, and
// units without HP or a place of their own. Each mistake comes once. The input has no fault (InputCheck.h).
std::vector<std::string> FindMistakes(const RPGBattleInput& input);
