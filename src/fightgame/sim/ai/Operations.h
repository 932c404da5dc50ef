#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/values/Vectors.h"

// The operations of automatic play. Operations.cpp has one row for each kind: how it is read and what it does.
namespace MavoGame {

class CAiMasterPlayer;
struct PlayerAIOperationCSV;

// What a hero in automatic play can be told to do; see PlayerAIOperationCSV.
enum class AIOperation {
  None,
  Time,
  RandTime,
  MasterMove,
  SetDir,
  SetPatrolOrigin,
  MasterPatrol,
  MasterPatrolReset,
  CameraPerspective,
  ReplaceSkillAnim,
  Energy,
  PausePlayerAI,
  Pause,         // the table cannot have this
  Rescan,        // the table cannot have this
  AttractEnemy,  // the table cannot have this
  PlayAnim,
  OpenDoor,
  ShowBossWaring,
  TriggerWaitShot,
  StartParallel = 100  // only an anchor for the groups behind it
};

// Each parameter stands at its own index, in the array of its type.
struct Operation {
  AIOperation kind = AIOperation::None;
  std::array<int32_t, 4> integers{};
  std::array<float, 4> numbers{};
  std::array<std::string, 4> texts{};
  Engine::Vector2 point{};  // in map units
  int32_t rowNumber = 0;
};

// When the next operation of the queue may start.
struct Completion {
  int32_t frame = 0;
  bool onArrival = false;  // and the hero has no forced move
};

// Nothing for a kind that the table cannot have, and for a parameter that does not parse.
std::optional<Operation> ParseOperation(AIOperation kind, const PlayerAIOperationCSV& row);
Completion RunOperation(const Operation& operation, CAiMasterPlayer& ai, int32_t frameId);

}  // namespace MavoGame
