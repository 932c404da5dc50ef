#pragma once

#include "engine/values/PluggedIn.h"
#include "engine/values/Value.h"

namespace MavoGame {

// The calls of the fight client into later folders other than its screens. app/FightNeighbours.h forwards them.
class ClientNeighbours : public Engine::PluggedIn<ClientNeighbours> {
 public:
  virtual ~ClientNeighbours() = default;

  virtual void UpdateArmyMoves() {}                                     // ArmyMoveMgr::Update, every frame
  virtual void SetCardBattleTimeScale() {}                              // RPGBattleManager::SetTimeScale
  virtual void InitCityCells(int32_t /*width*/, int32_t /*height*/) {}  // CityCellMgr::Init
  virtual void TrackAdjustCustomEvent(const Engine::Table& /*parameters*/) {}
};

}  // namespace MavoGame
