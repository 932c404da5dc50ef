/*
 * Turns a battle stored as JSON into a running LogicBattleManager for tests. SetUp reads the
 * input, lets the test change it and initialises the battle; Start also begins the first wave,
 * after which Step moves it on frame by frame. Calling either again in one test replaces the
 * battle, so units must then be fetched anew with Left and Right.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleFiles.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "engine/device/Files.h"
#include "support/Repository.h"

// Battles of content/battle/ that a test changes, starts and steps.
struct Battle : testing::Test {
  static std::shared_ptr<RPGBattleInput> Read(const std::string& name) {
    const std::string text = Engine::Files::ReadText(InRepository("content/battle/") + name + ".json");
    return std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(text));
  }

  // Hidden, unless `change` says otherwise.
  LogicBattleManager& SetUp(const std::string& name, const std::function<void(RPGBattleInput&)>& change = nullptr) {
    auto input = Read(name);
    input->skip_show = true;
    if (change) change(*input);
    battle = std::make_unique<LogicBattleManager>();
    EXPECT_TRUE(battle->action_init_battle(input, ""));
    return *battle;
  }
  LogicBattleManager& Start(const std::string& name, const std::function<void(RPGBattleInput&)>& change = nullptr) {
    SetUp(name, change).FirstStartCurWave();
    return *battle;
  }

  void Step(int frames = 1) {
    for (int i = 0; i < frames; ++i) battle->Step();
  }
  LogicCharacter* Left(int index = 0) const { return battle->m_cur_left_wave_character.at(index); }
  LogicCharacter* Right(int index = 0) const { return battle->m_cur_right_wave_character->at(index); }
  // The unit is its own attacker, so the blow is not credited to the other side.
  void Kill(LogicCharacter* unit) { unit->DecreaseHP(1000000, unit, EnumRPGBattleHudType::PhysicalDamage); }
  // Takes the list by value, because a death may change the battle's own list while the loop runs.
  void KillAll(CharacterList units) {
    std::ranges::for_each(units, [this](LogicCharacter* unit) { Kill(unit); });
  }

  // Declared before the battle so that it is destroyed after it.
  BattleFiles files{InRepository("content")};
  std::unique_ptr<LogicBattleManager> battle;
};
