#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "cardbattle/sim/battle/BattleResult.h"

// What a server finds when it plays a player's battle again.
struct RecordCheck {
  std::string difference;  // between the record and the replay; empty: they are the same
  std::shared_ptr<const RPGBattleEndDataModel>
      replay;  // its record; null when the battle had not to be played for that
};

// Takes from the player's record, a JSON text, only what he did and when he gave up, and everything else from the input
// that the server has kept. The record must have that input, and the result, the statistics and the status of the
// replay. Whatever else it says isn't looked at; a server reads it from the replay's record. The kept input is valid
// (FindFault).
RecordCheck CheckRecord(std::shared_ptr<RPGBattleInput> kept, std::string_view record);
