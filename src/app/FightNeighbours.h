#pragma once

#include "fightgame/client/ClientNeighbours.h"
#include "services/reports/StatAdjust.h"

// Forwards the fight client's calls to the world map, the card battle, the city and the services.
class FightNeighbours final : public MavoGame::ClientNeighbours {
 public:
  void TrackAdjustCustomEvent(const Engine::Table& parameters) override { StatAdjust::TrackCustomEvent(parameters); }
};
