/*
 * Tests the search for mistakes in the tables and the input of a battle. Each test fills a few
 * rows, names their skills in the units or relics of an input, and compares the messages of
 * FindMistakes as a whole, so a message too many fails as much as a missing one. FindMistakes
 * receives the input alone; the rows come from TestTables and the timelines from OneBlow, which
 * must both be alive during the call.
 */
#include "cardbattle/buffs/core/TableMistakes.h"

#include <gmock/gmock.h>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/data/Tables.h"

namespace {

// Timelines of a single blow.
class OneBlow : public BattleHost {
 public:
  // The member plug is initialised before this body runs, so the reload already reads the
  // timelines below.
  OneBlow() { RPGBattleSkillShowModel::ReloadData(); }
  ~OneBlow() override {
    // The plug has to go first. Otherwise the reload would read these timelines once more and
    // leave them to later tests.
    plug.reset();
    RPGBattleSkillShowModel::ReloadData();
  }
  std::optional<std::string> ReadText(std::string_view name) override {
    // Every other file counts as missing.
    if (name != "skill_show") return std::nullopt;
    // The second number is the skill's place in the unit's list. Action 3 plays one segment, and
    // action 10 releases the skill whose place is in idx.
    return R"({"skill_show_list": [{"id": "100-1", "action_list": [{"action_type": 3}]},
                                   {"id": "100-2", "action_list": [{"action_type": 3}, {"action_type": 42}]},
                                   {"id": "100-3", "action_list": [{"action_type": 10, "release_skill": {"idx": 3}},
                                                                   {"action_type": 10, "release_skill": {"idx": 4}}]}]})";
  }

  std::optional<ScopedPort<BattleHost>> plug{std::in_place, this};
};

}  // namespace

TEST(TableMistakes, EachIsNamedOnce) {
  TestTables tables;
  const auto addRow = [&](int32_t id, int32_t target, int32_t effect_target, int32_t effect, int32_t combo = 0) {
    CardSkillCobra& skill = tables.AddSkill(id, combo);
    // In a row of e, the first four numbers are the condition, the target type, the chance out of
    // 10000 and the effect.
    skill.n = {{.t = 1, .d = {.a0 = target, .a1 = {}}, .e = {{1, effect_target, 10000, effect, 0, 0, 0, 0, 0, 0, 0}}}};
  };
  addRow(101, 1, 6, 11);
  addRow(102, 999, 6, 11);
  // This row has two mistakes, and both are reported. The target 0 passes, as the segment has an
  // empty a1.
  addRow(103, 0, 998, 98765);
  // 104 is fourth in the unit's list, so a combo of 4 leads back to itself, and 9 lies beyond the
  // six skills.
  addRow(104, 1, 6, 11, 4);
  addRow(105, 1, 6, 11, 9);
  RPGBattleInput input;
  input.players.resize(2);
  // Both units have the same skills, so each mistake is met twice but may be named only once.
  for (RPGBattleDataStruct& unit : input.players) {
    unit.a.resize(36, 100);
    unit.a[35] = -1;
    // Positions 1 and 2, since two units in one place would be a mistake of their own.
    unit.m_pos = static_cast<int32_t>(&unit - input.players.data()) + 1;
    // 106 has no row on purpose.
    unit.skill_id_list = {101, 102, 103, 104, 105, 106};
  }
  EXPECT_THAT(FindMistakes(input),
              testing::UnorderedElementsAre("game_card_skill_cobra 104.combo is 4, the skill's own position",
                                            "game_card_skill_cobra 105.combo is 9, but the unit has fewer skills",
                                            "game_card_skill_cobra 102.n[0] has the unknown target type 999",
                                            "game_card_skill_cobra 103.n[0].e[0] has the unknown target type 998",
                                            "game_card_skill_cobra 103.n[0].e[0] has the unknown effect 98765",
                                            "game_card_skill_cobra 106 is missing, so a unit has a locked skill"));
}

// These play without a word, and the battle only ends otherwise than its author has meant.
TEST(TableMistakes, WhatChangesABattleInSilenceIsNamed) {
  TestTables tables;
  GameMaxHero& hero = tables.heroes[100];
  hero.a.a1 = 7;
  CardSkillCobra& twice = tables.AddSkill(101);
  // Two segments, while the timeline 100-1 has a single blow. Condition 10 is reported here but
  // not in the passive part below, where it can be met.
  twice.n = {{.t = 2, .d = {.a0 = 1, .a1 = {}}, .e = {{10, 6, 10000, 11, 0, 0, 0, 0, 0, 0, 0}}}};
  CardSkillCobra& passive = tables.AddSkill(102);
  passive.a[0] = static_cast<int32_t>(EnumRPGBattleSkillType::PurePassive);
  // Its t stays 0, which gives two messages: the skill has nothing to do, and its effects reach
  // nobody.
  passive.p.e = {{10, 6, 10000, 11, 0, 0, 0, 0, 0, 0, 0}};
  const OneBlow timelines;
  RPGBattleInput input;
  input.players.resize(2);
  // No m_pos is set, so both units share one. The 100 that fills a also leads to the hero 100 and
  // the timelines that begin with 100.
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
                  "game_card_skill_cobra 101.n[0].e[0] has the condition 10, which is never met there",
                  "game_card_skill_cobra 102 has neither segments nor a passive part",
                  "game_card_skill_cobra 102.p has effects, but its t is 0, so nobody gets them",
                  "players[0].a[5], its HP, is 0", "players[1] has the same m_pos as players[0]"));
}

TEST(TableMistakes, WhatNeverActsIsNamedWithItsPlace) {
  TestTables tables;
  tables.heroes[100];
  const auto addSegment = [&](int32_t id, const CardSkillCobra::SkillEffect::SkillEffectD& damage) {
    CardSkillCobra& skill = tables.AddSkill(id);
    skill.a[3] = 1;
    // Only 101 gets a chance of 0, which keeps its effect from ever acting.
    skill.n = {{.t = 1, .d = damage, .e = {{1, 6, id == 101 ? 0 : 10000, 11, 0, 0, 0, 0, 0, 0, 0}}}};
  };
  addSegment(101, {.a0 = 1, .a1 = {{1}}, .a2 = 9});
  // Each row of a1 is checked, not just the first: 2 is allowed, 7 isn't.
  addSegment(102, {.a0 = 1, .a1 = {{2}, {7}}, .a2 = 1});
  // With an a2 of 3 the segment revives. Its target 17 suits that, but the empty a1 leaves no HP
  // to give.
  addSegment(103, {.a0 = 17, .a1 = {}, .a2 = 3});
  const OneBlow timelines;
  RPGBattleInput input;
  input.players.resize(1);
  input.players[0].a.resize(36, 100);
  input.players[0].a[35] = -1;
  // 103 is third here, so idx 3 in its timeline releases the skill itself, and idx 4 lies past the
  // end.
  input.players[0].skill_id_list = {101, 102, 103};
  input.relic_list = {{.skill_id = 103, .camp_value = 4, .property_value = 3}};
  EXPECT_THAT(FindMistakes(input),
              testing::UnorderedElementsAre(
                  "the timeline 100-2 has an action that does nothing: action_list[1] of action_type 42",
                  "the timeline 100-3 plays its own skill again and again",
                  "the timeline 100-3 plays the skill 4, which the unit doesn't have",
                  "game_card_skill_cobra 101.n[0].d.a2 is 9, not 0 to 3",
                  "game_card_skill_cobra 101.n[0].e[0] has no chance to act: its number 2 is 0",
                  "game_card_skill_cobra 102.n[0].d.a1 is 7, not 1 to 6",
                  "game_card_skill_cobra 103.n[0].d.a1 is empty, so the segment gives no HP",
                  "relic_list[0].camp_value is 4, not 0 to 3"));
}

// Numbers of another column, or counted from elsewhere.
TEST(TableMistakes, ANumberThatChoosesNothingIsNamed) {
  TestTables tables;
  CardSkillCobra& skill = tables.AddSkill(101);
  skill.a = {5, 2, 0, 0, 0, 0, 0, 0, 0, 0, 3, 0};
  // The tens of the last column are taken off before the check, so 18 is read as 8 and fails,
  // while 17 is read as 7 and passes. The 0 of the third row is no mistake, since its share in
  // column 0 is 0 too.
  skill.u = {{10000, 0, 0, 0, 0, 0, 18}, {10000, 0, 0, 0, 0, 0, 17}, {0, 0, 500, 0, 0, 0, 0}};
  skill.n = {{.t = 1, .d = {.a0 = 0, .a1 = {{1}}, .a2 = 1}, .e = {}},
             {.t = 1, .d = {.a0 = 2, .a1 = {{1}}, .a2 = 3}, .e = {}}};
  RPGBattleInput input;
  // No units are needed, as a relic's skill is checked as well.
  input.relic_list = {{.skill_id = 101}};
  const std::string name = "game_card_skill_cobra 101.";
  EXPECT_THAT(FindMistakes(input),
              testing::UnorderedElementsAre(name + "a[0], its type, is 5, not 0 to 4",
                                            name + "a[3], the kind of damage, is 0, not 1 to 2",
                                            name + "a[10], the shape of its areas, is 3, not 0 to 2",
                                            name + "u[0][6], the attribute without its tens, is 8, not 1 to 7",
                                            name + "n[0].d.a0 is 0, so the segment has no targets",
                                            name + "n[1].d.a0 is 2, but a revival needs 17 or 6"));
}

TEST(TableMistakes, ABuffMayGiveTheEffectsOfItsSegment) {
  TestTables tables;
  tables.AddSkill(101).p = {.t = 1,
                            .d = {},
                            .e = {{2, 6, 10000, 66, -1, 0, 0, 0, 0, 0, 0},
                                  {1, 6, 10000, 11, 0, 0, 0, 0, 0, 0, 0},
                                  {8, 6, 10000, 11, 0, 0, 0, 0, 0, 0, 0}}};
  RPGBattleInput input;
  input.players.resize(1);
  input.players[0].a.resize(36, 100);
  input.players[0].a[35] = -1;
  input.players[0].skill_id_list = {101};
  EXPECT_THAT(FindMistakes(input), testing::ElementsAre(testing::HasSubstr("101.p.e[2] has the condition 8")));
}

TEST(TableMistakes, WhatASummonedHeroLacksIsNamed) {
  TestTables tables;
  // The summoned hero 3001 needs the skills 300111 and 300121. With the first one present, the
  // messages must name just the hero's row and the second skill.
  tables.AddSkill(300111);
  tables.AddSkill(101).n = {{.t = 1, .d = {.a0 = 1, .a1 = {}}, .e = {{1, 6, 10000, 428, 0, 0, 0, 0, 0, 0, 0}}}};
  RPGBattleInput input;
  input.relic_list = {{.skill_id = 101}};
  const std::string place = "game_card_skill_cobra 101.n[0].e[0] summons a hero, but ";
  EXPECT_THAT(FindMistakes(input), testing::ElementsAre(place + "game_max_hero 3001 is missing",
                                                        place + "game_card_skill_cobra 300121 is missing"));
}
