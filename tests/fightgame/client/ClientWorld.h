#pragma once

#include <gmock/gmock.h>

#include <functional>

#include "fightgame/client/ClientNeighbours.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientSession.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "framework/config/csv/CsvMgr.h"
#include "support/GameWorld.h"

namespace MavoGame {

// The plain screens, which note what they would show.
class NotingScreens : public FightScreens {
 public:
  void OnLoadFristUI(Engine::Callback<void(int32_t, int32_t)> loaded) override {
    hasPanels ? void(panelLoaded = loaded) : FightScreens::OnLoadFristUI(loaded);
  }
  void OpenPanel(int32_t index) override { World::Note("open " + std::to_string(index)); }
  void ShowResult() override { World::Note("result"); }
  void UseSkillByHero(int32_t heroType) override { World::Note("skill " + std::to_string(heroType)); }

  bool hasPanels = false;
  Engine::Callback<void(int32_t, int32_t)> panelLoaded;
};

class NotingNeighbours : public ClientNeighbours {
 public:
  void TrackAdjustCustomEvent(const Engine::Table& parameters) override {
    statistics.push_back(parameters.Get("GuideLog").Text());
  }
  std::vector<std::string> statistics;
};

// The fight mode with the sample's content and scripts, loaded and ready to start a stage.
class ClientTest : public testing::Test {
 protected:
  explicit ClientTest(const std::vector<std::pair<std::string, std::string>>& files = {});
  void TearDown() override { EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty()); }

  static GameServerManager& Server() { return *GameServerManager::Instance(); }
  static void SetRows(eAllCSV table, std::string_view rows);
  // Frames that hold one fixed step each. The second tells their count, and throws when the condition never holds.
  void Steps(int count);
  int StepsUntil(const std::function<bool()>& condition);
  void StartSolo();  // the sample stage without a pilot, until control begins
  bool Logged(std::string_view part) const;
  std::string TakeStatistics();  // the events' names, with spaces

  // The ports outlast the world, whose end releases the stage.
  Plugged<NotingScreens> screens;
  Plugged<NotingNeighbours> neighbours;
  Plugged<ClientSession> session;
  Plugged<ClientCurrentStage> currentStage;
  GameWorld world;
  Client* client;
};

}  // namespace MavoGame
