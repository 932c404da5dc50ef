#pragma once

#include <optional>
#include <string>

#include "cardbattle/sim/data/BattleInput.h"

// A battle reads its input, the tables and the layout by position, frame after frame. Whether everything is there that
// it will ask for is looked up once, before the battle is set up. The answer names the first thing that is wrong:
// "players[0].a has 35 entries, not 36".
std::optional<std::string> FindFault(const RPGBattleInput& input);
std::optional<std::string> FindFault(const RPGBattleSpawnCharacter& request, EnumRPGBattleType battle_type);
std::optional<std::string> FindFault(const RPGBattleRecordedInputs& record);

// The skills that a unit without a fault asks the tables for, in either form.
std::vector<int32_t> SkillIdsOf(const RPGBattleDataStruct& unit, bool is_titan);
