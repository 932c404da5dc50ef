#pragma once

#include <memory>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

class ArmyMove;

// Hands out the moves of marching armies, steps them once a frame and recycles them. Callbacks may create and remove moves.
class ArmyMoveMgr {
 public:
  static ArmyMoveMgr* Instance();

  std::shared_ptr<ArmyMove> CreateArmyMove();
  // It stops at once, and is reset and kept for the next caller at the end of the next Update.
  void RemoveArmyMove(std::shared_ptr<ArmyMove> move);
  void Update();
  void Reset();  // ends all marches, which lets go of the scripts' callbacks

  static void Describe(Engine::TypeInfo<ArmyMoveMgr>& type);

 private:
  std::vector<std::shared_ptr<ArmyMove>> _armyMoveCacheList, _armyMoveActiveList, _armyMoveDeleteList;
};
