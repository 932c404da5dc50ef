/*
 * Covers the way of a battle's input from JSON text to records and back, and the choice of units
 * by relics. Reading is lenient about members that are absent or unknown but strict about broken
 * text and wrong types. Writing puts out all members in a fixed order, so a text that was written
 * once can be read and written again without a change.
 */
#include "cardbattle/sim/data/BattleInput.h"

#include <gtest/gtest.h>

#include "engine/values/Error.h"
#include "engine/values/RecordJson.h"

using LogicBattleUtil::FromJsonToBattleInput;

TEST(BattleInput, WhatTheTextLacksKeepsItsDefault) {
  // The seed is 2^53 + 1, which a double cannot hold, so it survives only if it is read as an
  // integer. The unknown last member is skipped, and y, which init_pos lacks, becomes 0.
  const RPGBattleInput input = FromJsonToBattleInput(R"({"players":[{"a":[1001],"init_pos":{"x":1.5,"z":-2}}],
      "enemies":[{"monster_list":[{},{"m_pos":3}]}],"random_seed":9007199254740993,"of_later_versions":[{}]})");
  EXPECT_TRUE(input.attribute_factor_active);
  EXPECT_EQ(input.players_soldier_factor, 10000);
  EXPECT_EQ(input.enemies_soldier_factor, 10000);
  EXPECT_EQ(input.random_seed, 9007199254740993);
  EXPECT_EQ(input.players.at(0).m_pos, 1);
  EXPECT_EQ(input.players[0].init_pos, Engine::Vector3(1.5f, 0, -2));
  EXPECT_EQ(input.enemies.at(0).monster_list.at(1).m_pos, 3);
}

TEST(BattleInput, GoesBackAsItCame) {
  const std::string text = Engine::ToJson(FromJsonToBattleInput(R"({"battle_type":101,"is_record":true,
      "record_change_priority_list":[{"frame":7,"priority_list":[2001,2002]}]})"));
  // Lists that the input never named are written too, as empty ones, in the order of the record's
  // members.
  EXPECT_TRUE(text.starts_with(R"({"players":[],"enemies":[],"relic_list":[],)")) << text;
  EXPECT_TRUE(text.ends_with(R"("record_change_priority_list":[{"frame":7,"priority_list":[2001,2002]}],)"
                             R"("record_joined_monster_list":[],"record_input_order":[]})"))
      << text;
  // The first text lacked most members, so only the written one can be expected to come back
  // letter by letter.
  EXPECT_EQ(Engine::ToJson(FromJsonToBattleInput(text)), text);
}

TEST(BattleInput, OtherTextsAreRefused) {
  // Among these are a text that breaks off, a number in place of a list and a name in place of an
  // enum's number; each has to end in the same exception type.
  for (const char* text : {"", "{\"players\":", "{\"players\":3}", "{\"battle_type\":\"Campaign\"}"}) {
    EXPECT_THROW(FromJsonToBattleInput(text), Engine::FormatError) << text;
  }
}

TEST(BattleInput, RelicsChooseTheirUnits) {
  using Camp = EnumCampType;
  using Property = EnumMainProperty;
  // Zero in the relic means any camp or any property, and both conditions must hold. A unit whose
  // own camp or property is None fits nothing, not even a relic with two zeros; the number 4
  // matches no unit here.
  const struct {
    int32_t camp, property;
    EnumCampType unit_camp;
    EnumMainProperty unit_property;
    bool fits;
  } cases[] = {
      {2, 0, Camp::Wind, Property::Agile, true},   {2, 0, Camp::Fire, Property::Agile, false},
      {0, 0, Camp::Fire, Property::Power, true},   {0, 1, Camp::Water, Property::Power, true},
      {0, 1, Camp::Water, Property::Agile, false}, {1, 3, Camp::Water, Property::Intelligence, true},
      {3, 2, Camp::Ghost, Property::Agile, true},  {4, 0, Camp::Fire, Property::Power, false},
      {0, 4, Camp::Fire, Property::Power, false},  {0, 0, Camp::None, Property::Power, false},
      {0, 0, Camp::Fire, Property::None, false},
  };
  for (const auto& [camp, property, unit_camp, unit_property, fits] : cases) {
    const RPGBattleRelic relic{1, camp, property};
    EXPECT_EQ(relic.IsFit(unit_property, unit_camp), fits) << camp << " " << property;
  }
}
