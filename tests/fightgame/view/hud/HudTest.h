#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/device/Input.h"
#include "fightgame/client/entry/ClientSession.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "fightgame/view/hud/tips/RotateTipModule.h"
#include "fightgame/view/hud/tips/UIPanelRotateTip.h"
#include "fightgame/view/ports/ViewsOfClient.h"
#include "fightgame/view/ports/ViewsOfStage.h"
#include "framework/config/csv/CsvMgr.h"
#include "support/GameWorld.h"

namespace MavoGame {

// The sample's first scene with the three panels of the HUD loaded and shown, and no stage. Scripts have the modules as
// `controls` and `tips`, and `Note(name)` makes a handler whose calls TakeNotes tells.
class HudTest : public testing::Test {
 protected:
  explicit HudTest(const std::vector<std::pair<std::string, std::string>>& files = {});
  void TearDown() override;

  static UIPanelBattleControl& Controls() { return *BattleControlModule::Registered()->m_ui; }
  static UIPanelRotateTip& Tips() { return *RotateTipModule::Registered()->m_ui; }
  static UIPanelHead& Heads();

  static Engine::Node& At(Engine::Node* root, std::string_view path);  // throws when it is missing
  static Engine::Node& Control(std::string_view path) { return At(Controls().m_dynamicRoot, path); }
  static std::string TextOf(const Engine::Node& node);
  static std::string ActiveAmong(Engine::Node& root, std::initializer_list<std::string_view> paths);  // with spaces
  static void SetRows(eAllCSV table, std::string_view rows);

  void Touch(Engine::TouchPhase phase, Engine::Vector2 pixel);
  void Tap(Engine::Node& node);  // through the input, at its middle
  void StepUntil(const std::function<bool()>& condition);
  void StartStage();  // the sample's, until control begins
  std::string TakeNotes() { return world.Run("local text = table.concat(notes, '; ') notes = {} return text"); }
  std::vector<std::string> Errors() const { return world.log.Texts(Engine::LogType::Error); }

  ViewsOfClient screens;
  ScopedPort<FightScreens> screensPlug{&screens};
  ViewsOfStage views;
  ScopedPort<StageView> viewsPlug{&views};
  Plugged<ClientSession> session;
  Plugged<ClientCurrentStage> currentStage;
  GameWorld world;
};

}  // namespace MavoGame
