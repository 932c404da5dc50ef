/*
 * Keeps moves in a pool of three lists. RemoveArmyMove only marks and queues a move; the next
 * Update resets it and makes it available to CreateArmyMove again.
 */
#include "worldmap/march/ArmyMoveMgr.h"

#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "worldmap/march/ArmyMove.h"

ArmyMoveMgr* ArmyMoveMgr::Instance() {
  struct Marches {
    ArmyMoveMgr manager;
  };
  return &Engine::FreshState<Marches>().manager;
}

std::shared_ptr<ArmyMove> ArmyMoveMgr::CreateArmyMove() {
  if (_armyMoveCacheList.empty()) return _armyMoveActiveList.emplace_back(std::make_shared<ArmyMove>());
  _armyMoveActiveList.push_back(std::move(_armyMoveCacheList.back()));
  _armyMoveCacheList.pop_back();
  return _armyMoveActiveList.back();
}

void ArmyMoveMgr::RemoveArmyMove(std::shared_ptr<ArmyMove> move) {
  move->SetDeleted(true);
  move->LeaveSoldiers();
  _armyMoveDeleteList.push_back(std::move(move));
}

void ArmyMoveMgr::Update() {
  const float deltaTime = Engine::Clock::Delta();
  // By index and with a pointer of its own, because a callback may add a move and so reallocate
  // the list.
  for (size_t i = 0; i < _armyMoveActiveList.size(); ++i) {
    const std::shared_ptr<ArmyMove> move = _armyMoveActiveList[i];
    if (!move->IsDeleted()) Engine::Guarded([&] { move->Update(deltaTime); });
  }
  for (const std::shared_ptr<ArmyMove>& move : std::exchange(_armyMoveDeleteList, {})) {
    move->UnInit();
    // A move that was removed twice is erased only once, so it can't enter the cache twice and
    // serve two armies.
    if (std::erase(_armyMoveActiveList, move) > 0) _armyMoveCacheList.push_back(move);
  }
}

void ArmyMoveMgr::Reset() {
  const ArmyMoveMgr old = std::exchange(*this, {});
  for (const std::shared_ptr<ArmyMove>& move : old._armyMoveActiveList) move->UnInit();
}
