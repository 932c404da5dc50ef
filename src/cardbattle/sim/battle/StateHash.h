#pragma once

#include <cstdint>

class LogicBattleManager;

// A hash of all that decides how a battle goes on: the random state, the wave, the units with their positions, values,
// casts and buffs. Two battles that go the same way have the same one after each frame, whether they are shown or not.
uint64_t HashState(const LogicBattleManager& battle);
