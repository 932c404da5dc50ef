/*
 * Tests how raw skill rows become the skills, segments and effects of a battle. Combos are merged
 * on the list of ids first; each skill is then built from its row into an arena, with groups
 * spread into single segments and effects handed out among them. The last test works on the
 * finished records alone, for cooldown factors and trigger counts.
 */
#include <gtest/gtest.h>

#include "Tables.h"
#include "cardbattle/sim/data/CardModels.h"
#include "support/LogCapture.h"

namespace {

// An effect row; entry 5 says whether all segments of the group get it (0) or the last one.
std::vector<int32_t> EffectRow(int32_t id, int32_t duration, int32_t place) {
  return {1, 6, 10000, id, duration, place, 1, 15000, 20000, 4, 0};
}

std::vector<std::pair<int32_t, int32_t>> Combos(const std::vector<int32_t>& ids) {
  std::vector<std::pair<int32_t, int32_t>> result;
  for (const MergedSkill& skill : MergeCombos(ids)) result.emplace_back(skill.skill_id, skill.combo_skill_index);
  return result;
}

}  // namespace

TEST(SkillModel, CombosJoinTheSkillThatTheyName) {
  TestTables tables;
  tables.AddSkill(1001);
  tables.AddSkill(1002);
  tables.AddSkill(2051, 1);
  // With no such place to join, the skill stays in the list under its own id.
  tables.AddSkill(2052, 9);  // names a place that nobody has
  using List = std::vector<std::pair<int32_t, int32_t>>;
  // 2051 is in place 3 and joins place 1: the id becomes 1001 followed by 051, and the index 3
  // tells where the combo came from.
  EXPECT_EQ(Combos({1001, 1002, 2051}), (List{{1001051, 3}, {1002, 0}}));
  EXPECT_EQ(Combos({1001, 2052}), (List{{1001, 0}, {2052, 0}}));
  // A skill without a row has no combo to name and is passed on unchanged.
  EXPECT_EQ(Combos({1001, 7}), (List{{1001, 0}, {7, 0}}));
}

TEST(SkillModel, MostEffectsComeWithTheLastSegmentOfTheirGroup) {
  TestTables tables;
  tables.effects[62] = {{0, 0, 1, 0, 0, 0, 1, 0, 1, 1}, {5}};
  CardSkillCobra& row = tables.AddSkill(1001);
  row.u = {{10000, 0, 0, 7}};
  // A count of 2 gives two passive segments; the duration of -1 makes the effect last without end.
  row.p = {2, {}, {EffectRow(61, -1, 0)}};
  const CardSkillCobra::SkillEffect group{
      2, {12, {{1}, {2}}, 1, 30000, 5000}, {EffectRow(61, 0, 1), EffectRow(62, 5000, 0)}};
  // The middle group has a negative count. It is reported and left out, and the groups on either
  // side still yield two segments each.
  row.n = {group, {-1, {}, {}}, group};

  BattleArena arena;
  LogCapture log;
  const RPGBattleSkill& skill = *RPGBattleCardSkillModel::GetSkillByIdAndLevel(arena, 1001, 2);
  EXPECT_TRUE(log.Has(Engine::LogType::Error, "game_skill_segment.t < 0 !!!!!!!!!!!!! skill_id: 1001"));
  EXPECT_EQ(skill.skill_id, "1001");
  EXPECT_EQ(skill.passive_skill.size(), 2u);
  ASSERT_EQ(skill.normal_skill.size(), 4u);
  // Effect 62 has place 0 and goes to both segments of a group; effect 61 has place 1 and comes
  // with the last one only.
  const size_t effects[] = {1, 2, 1, 2};
  for (int32_t i = 0; i < 4; ++i) {
    // The index runs on through the groups and does not start again at each.
    EXPECT_EQ(skill.normal_skill[i]->index, i);
    EXPECT_EQ(skill.normal_skill[i]->effect_list.size(), effects[i]);
    EXPECT_EQ(skill.normal_skill[i]->skill_damage->damage_info_list.size(), 2u);
  }

  const BSMEffect &endless = *skill.passive_skill[0]->effect_list[0],
                  &immediate = *skill.normal_skill[1]->effect_list[0], &timed = *skill.normal_skill[1]->effect_list[1];
  EXPECT_EQ(endless.duration_type, BSMEffectDurationType::Persistent);
  EXPECT_EQ(immediate.duration_type, BSMEffectDurationType::Immediate);
  EXPECT_EQ(timed.duration_type, BSMEffectDurationType::Delay);
  // 5000 ten-thousandths are half a second, or 30 frames at 60 a second.
  EXPECT_EQ(timed.duration, 30);
  EXPECT_EQ(timed.effect_value_type, 7);
  EXPECT_NE(&timed, skill.normal_skill[0]->effect_list[0]);  // each counts its own triggers
  EXPECT_TRUE(timed.is_buff && timed.is_accumulation && timed.ignore_resist && timed.can_be_dispel);
  EXPECT_TRUE(timed.is_controll_buff);
  EXPECT_FALSE(timed.can_add_to_dead);
  EXPECT_EQ(timed.buff_icon_list, std::vector<int32_t>{5});
}

TEST(SkillModel, LongerRowsSayMore) {
  TestTables tables;
  CardSkillCobra& row = tables.AddSkill(1001);
  // Twelve entries are a short row; what the three later ones would say stays at its default, such
  // as an interrupt chance of 0.
  row.a = {2, 1, 0, 1, 1, 1, 0, 0, 33, 1, 1, 1};
  BattleArena arena;
  const RPGBattleSkill& brief = *RPGBattleCardSkillModel::GetSkillByIdAndLevel(arena, 1001, 1);
  EXPECT_EQ(brief.recover_enemy_energy, 33);
  EXPECT_EQ(brief.range_type, ShapeType::Ellipse);
  EXPECT_EQ(brief.interrupt_chance, 0);
  // row refers into the tables, so the next skill is built from the longer row, while brief keeps
  // what it had.
  row.a.insert(row.a.end(), {20, 30, 40});
  const RPGBattleSkill& longer = *RPGBattleCardSkillModel::GetSkillByIdAndLevel(arena, 1001, 1);
  EXPECT_EQ(longer.interrupt_damage_hp_percent, 20);
  EXPECT_EQ(longer.interrupt_chance, 30);
  EXPECT_EQ(longer.failure_probability, 40);
  // An id without a row still gives a skill and not null, but one that is not unlocked.
  EXPECT_FALSE(RPGBattleCardSkillModel::GetSkillByIdAndLevel(arena, 5, 1)->UnLock());
}

TEST(SkillRecords, CooldownsAndTriggersCount) {
  RPGBattleSkill skill;
  // The factor is in ten-thousandths and the product is cut: 61 * 0.5 = 30.5 gives 30, and 3 *
  // 0.3333 falls just short of 1 and gives 0.
  const struct { int32_t factor, frames, expected; } cases[] = {{10000, 61, 61}, {5000, 61, 30}, {3333, 3, 0}};
  for (const auto& [factor, frames, expected] : cases) {
    skill.cd_factor = factor;
    skill.m_init_cd = frames;
    EXPECT_EQ(skill.FinalInitCD(), expected);
  }
  BSMEffect effect;
  // Without a limit nothing is counted. With trigger_count at 2, the first count leaves one
  // trigger and the second uses up the last.
  effect.AddTriggerCount();
  EXPECT_EQ(effect.has_trigger_count, 0);
  effect.trigger_count = 2;
  effect.AddTriggerCount();
  EXPECT_TRUE(effect.CanTrigger());
  effect.AddTriggerCount();
  EXPECT_FALSE(effect.CanTrigger());
}
