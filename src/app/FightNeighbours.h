#pragma once

#include "cardbattle/view/stage/RPGBattleManager.h"
#include "city/cells/CityCellMgr.h"
#include "fightgame/client/ClientNeighbours.h"
#include "services/reports/StatAdjust.h"
#include "worldmap/march/ArmyMoveMgr.h"

// Forwards the fight client's calls to the world map, the card battle, the city and the services.
class FightNeighbours final : public MavoGame::ClientNeighbours {
 public:
  void UpdateArmyMoves() override { ArmyMoveMgr::Instance()->Update(); }
  void SetCardBattleTimeScale() override { RPGBattleManager::SetTimeScale(); }
  void InitCityCells(int32_t width, int32_t height) override { CityCellMgr::Instatnce()->Init(width, height); }
  void TrackAdjustCustomEvent(const Engine::Table& parameters) override { StatAdjust::TrackCustomEvent(parameters); }
};
