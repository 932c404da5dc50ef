#include "cardbattle/buffs/core/TableMistakes.h"

#include <gmock/gmock.h>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/data/Tables.h"

namespace {

// One timeline, of a single blow.
class OneBlow : public BattleHost {
 public:
  OneBlow() { RPGBattleSkillShowModel::ReloadData(); }
  ~OneBlow() override {
    plug.reset();
    RPGBattleSkillShowModel::ReloadData();
  }
  std::optional<std::string> ReadText(std::string_view name) override {
    if (name != "skill_show") return std::nullopt;
    return R"({"skill_show_list": [{"id": "100-1", "action_list": [{"action_type": 3}]}]})";
  }

  std::optional<ScopedPort<BattleHost>> plug{std::in_place, this};
};

}  // namespace

TEST(TableMistakes, EachIsNamedOnce) {
  TestTables tables;
  const auto addRow = [&](int32_t id, int32_t target, int32_t effect_target, int32_t effect, int32_t combo = 0) {
    CardSkillCobra& skill = tables.AddSkill(id, combo);
    skill.n = {{.t = 1, .d = {.a0 = target}, .e = {{1, effect_target, 10000, effect, 0, 0, 0, 0, 0, 0, 0}}}};
  };
  addRow(101, 1, 6, 11);
  addRow(102, 999, 6, 11);
  addRow(103, 0, 998, 98765);
  addRow(104, 1, 6, 11, 4);
  addRow(105, 1, 6, 11, 9);
  RPGBattleInput input;
  input.players.resize(2);
  for (RPGBattleDataStruct& unit : input.players) {
    unit.a.resize(36, 100);
    unit.a[35] = -1;
    unit.m_pos = static_cast<int32_t>(&unit - input.players.data()) + 1;
    unit.skill_id_list = {101, 102, 103, 104, 105, 106};
  }
  EXPECT_THAT(FindMistakes(input),
              testing::UnorderedElementsAre("game_card_skill_cobra 104.combo is 4, the skill's own position",
                                            "game_card_skill_cobra 105.combo is 9, but the unit has fewer skills",
                                            "game_card_skill_cobra 102.n has the unknown target type 999",
                                            "game_card_skill_cobra 103.n has the unknown target type 998",
                                            "game_card_skill_cobra 103.n has the unknown effect 98765",
                                            "game_card_skill_cobra 106 is missing, so a unit has a locked skill"));
}

// These play without a word, and the battle only ends otherwise than its author has meant.
TEST(TableMistakes, WhatChangesABattleInSilenceIsNamed) {
  TestTables tables;
  GameMaxHero& hero = tables.heroes[100];
  hero.a.a1 = 7;
  CardSkillCobra& twice = tables.AddSkill(101);
  twice.n = {{.t = 2, .d = {.a0 = 1}, .e = {{10, 6, 10000, 11, 0, 0, 0, 0, 0, 0, 0}}}};
  CardSkillCobra& passive = tables.AddSkill(102);
  passive.a[0] = static_cast<int32_t>(EnumRPGBattleSkillType::PurePassive);
  passive.p.e = {{10, 6, 10000, 11, 0, 0, 0, 0, 0, 0, 0}};
  const OneBlow timelines;
  RPGBattleInput input;
  input.players.resize(2);
  for (RPGBattleDataStruct& unit : input.players) {
    unit.a.resize(36, 100);
    unit.a[35] = -1;
    unit.skill_id_list = {101, 102};
  }
  input.players[0].a[5] = 0;
  EXPECT_THAT(FindMistakes(input),
              testing::UnorderedElementsAre(
                  "game_max_hero 100.a.a1, the camp, is 7, not 1 to 4",
                  "the timeline 100-1 plays 1 of the 2 segments of game_card_skill_cobra 101",
                  "game_card_skill_cobra 101.n has an effect with the condition 10, which is never met there",
                  "game_card_skill_cobra 102 has neither segments nor a passive part",
                  "game_card_skill_cobra 102.p has effects, but its t is 0, so nobody gets them",
                  "players[0].a[5], its HP, is 0", "players[1] has the same m_pos as players[0]"));
}
