#pragma once

#include <gmock/gmock.h>

#include <functional>

#include "cardbattle/sim/data/BattleInput.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "support/World.h"

// The real program with the sample's content, stepped by hand. Battles are set up by the sample's script and steered by
// messages, and what they send to the scripts is written down.
struct BattleGame : testing::Test {
  using Input = std::shared_ptr<RPGBattleInput>;

  BattleGame();
  void WaitForScripts();  // after a start or a reload; hands the tables over

  static void Lua(const std::string& chunk);
  static Input Read(const std::string& name);
  void Prepare(const Input& input);  // set up, with the screen open
  void Play(const Input& input);
  void Release() { Lua("CardBattle.Close()"); }
  static void Send(const std::string& action, const std::string& text = "");
  void StepUntil(const std::function<bool()>& condition, double seconds = 0.05);
  void StepToResult(double seconds = 0.05) {
    StepUntil([this] { return !record.empty(); }, seconds);
  }

  static LogicBattleManager& Battle() { return *CardView::Battle(); }
  static RPGBattleManager& Manager() { return *RPGBattleManager::Instance(); }
  static LogicCharacter& Hero(int index = 0) { return *Battle().m_cur_left_wave_character.at(index); }
  static RPGBattleCharacter& View(int index = 0) { return *CardView::ViewOf(&Hero(index)); }
  std::vector<std::string> Errors() const { return world.log.Texts(Engine::LogType::Error); }
  std::vector<std::string> Exceptions() const { return world.log.Texts(Engine::LogType::Exception); }

  std::vector<std::string> heard;  // "key text"
  std::string record;
  std::function<void(const std::string& key)> answer;  // at once, as scripts do
  World world;
};
