#pragma once

#include <memory>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

class ArmyMove;

// Hands out the moves of marching armies, steps them once a frame and recycles them. Callbacks may create and remove
// moves.
class ArmyMoveMgr {
 public:
  // The manager.
  static ArmyMoveMgr* Instance();

  // A march for an army. Give it back with RemoveArmyMove.
  std::shared_ptr<ArmyMove> CreateArmyMove();
  // Ends a march. Don't use it any more: another army gets it.
  void RemoveArmyMove(std::shared_ptr<ArmyMove> move);
  // Moves all armies by one frame. The program does so.
  void Update();
  void Reset();  // ends all marches, which lets go of the scripts' callbacks

  static void Describe(Engine::TypeInfo<ArmyMoveMgr>& type);

 private:
  std::vector<std::shared_ptr<ArmyMove>> _armyMoveCacheList, _armyMoveActiveList, _armyMoveDeleteList;
};
