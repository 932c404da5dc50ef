#include "cardbattle/buffs/core/TableMistakes.h"

#include <gmock/gmock.h>

#include "cardbattle/sim/data/Tables.h"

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
    unit.a.resize(36, -1);
    unit.skill_id_list = {101, 102, 103, 104, 105, 106};
  }
  EXPECT_THAT(FindMistakes(input),
              testing::UnorderedElementsAre("game_card_skill_cobra 104.combo is 4, the skill's own position",
                                            "game_card_skill_cobra 105.combo is 9, but the unit has fewer skills",
                                            "game_card_skill_cobra 102 has the unknown target type 999",
                                            "game_card_skill_cobra 103 has the unknown target type 998",
                                            "game_card_skill_cobra 103 has the unknown effect 98765",
                                            "game_card_skill_cobra 106 is missing, so a unit has a locked skill"));
}
