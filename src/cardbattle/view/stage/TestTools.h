#pragma once

#include <cstdint>
#include <functional>

class LogicBattleManager;

// What the developers' test panel does to the battle on the screen. Without a battle, or for an index that its side
// lacks, nothing happens.
namespace CardView::TestTools {

// Runs the work between two frames of the battle: at once, unless one is running.
void RunOnBattle(std::function<void(LogicBattleManager&)> work);

// Every unit gets the highest skill of each of its groups, without cooldowns, unless the input wants them as
// configured.
void SetTestMode();
void SetAllCharacterInfiniteHP(bool is_player);
void ForceCastSkill(int32_t card_index, int32_t skill_index, bool is_player);  // -1 is the normal attack
void action_trigger_test_code(int32_t skill_index);                            // the whole left side casts

}  // namespace CardView::TestTools
