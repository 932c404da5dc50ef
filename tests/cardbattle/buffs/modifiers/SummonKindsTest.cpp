/*
 * Checks buffs that bring something new into the battle: clones, summoned heroes and a bomb with a
 * timer. New units are found through the battle's wave lists and the holder's own list of heroes,
 * and their cards are compared with the holder's values and the buff's factors. The timed bomb is
 * driven by stepping frames or by ending the battle.
 */
#include "cardbattle/buffs/BuffBattle.h"
#include "cardbattle/sim/data/Tables.h"

using enum EnumBSMBuffType::Id;

namespace {

struct Summons : BuffBattle {
  size_t LeftCount() const { return battle->m_cur_left_wave_character.size(); }
};

}  // namespace

TEST_F(Summons, ClonesAreAsManyAsOtherBuffsSay) {
  const TestKind<Buff> four{Gen4Clone};
  Give(Clone, 0);
  EXPECT_EQ(LeftCount(), 6u);
  const LogicCharacter* idle = battle->m_wave_end_to_clear_character.back();
  EXPECT_FALSE(idle->m_card->m_normal_attack->m_start_cd);
  EXPECT_TRUE(idle->m_card->round_buff_impact.ignore_defence);
  EXPECT_EQ(idle->m_card->m_real_cur_hp, 6000);

  Give(Gen4Clone, 10000);
  Give(Gen2Clone, 10000);
  Give(EnhanceClone, 2500);
  Give(Clone, 0);
  // Both clone buffs are certain at 10000, and the larger number wins: 6 + 4 = 10. EnhanceClone
  // makes the new ones fight at a factor of 2500, while the first clone stood idle.
  EXPECT_EQ(LeftCount(), 10u);
  const LogicCharacter* fighting = battle->m_wave_end_to_clear_character.back();
  EXPECT_TRUE(fighting->m_card->m_normal_attack->m_start_cd);
  EXPECT_EQ(fighting->m_card->m_normal_attack->skill_factor_list[0][0], 2500);
}

TEST_F(Summons, TheSixthSummonedHeroCostsTheOldest) {
  SetFactors({5000, 0, 2500});
  Give(SummonNewHero, 0);  // without a row there is nobody to come
  EXPECT_EQ(LeftCount(), 5u);

  TestTables tables;
  GameMaxHero& row = tables.heroes[3001];
  row.rpg.cooldown = {10000, 10000, 20000};
  row.rpg.cooldown_init = {10000, -1, -2};
  tables.AddSkill(300111);
  tables.AddSkill(300121);
  holder->m_card->m_real_max_hp = 500000;
  for (int i = 0; i < 5; ++i) Give(SummonNewHero, 0);
  const CharacterList heroes = holder->summon_hero;
  ASSERT_EQ(heroes.size(), 5u);
  const RPGBattleCard& card = *heroes[0]->m_card;
  EXPECT_EQ(card.type_id, 3001);
  // The third factor's share of the holder's health: 500000 * 2500 / 10000.
  EXPECT_EQ(card.m_real_max_hp, 125000);
  EXPECT_EQ(card.m_real_physical_attack, 200);
  ASSERT_EQ(card.m_skill_list.size(), 2u);
  // Skill i uses entry i + 1 of the cooldown rows. A start of -1 means no cooldown, -2 means cast
  // at once, and 20000 becomes 120 frames.
  EXPECT_FALSE(card.m_skill_list[0]->m_have_cd);
  EXPECT_TRUE(card.m_skill_list[1]->m_cast_at_first);
  EXPECT_EQ(card.m_skill_list[1]->m_general_cd, 120);

  // One dead hero leaves four alive, so the next is the fifth. The one after it is the sixth, and
  // the oldest has to go.
  heroes[2]->m_card->is_dead = true;  // does not count
  Give(SummonNewHero, 0);
  EXPECT_FALSE(heroes[0]->m_card->is_dead);
  Give(SummonNewHero, 0);
  EXPECT_TRUE(heroes[0]->m_card->is_dead);
  EXPECT_EQ(holder->summon_hero.size(), 5u);

  // Only the newest hero gets the speed.
  Give(NewHeroImproveSpeed, 300);
  EXPECT_EQ(holder->summon_hero.back()->m_card->round_buff_impact.m_skill_speed_increase_value, 300);
  EXPECT_EQ(holder->summon_hero.front()->m_card->round_buff_impact.m_skill_speed_increase_value, 0);
}

// Nobody has to see it.
TEST_F(Summons, ABombGoesOffAfterItsTimeOrWithTheBattle) {
  SetFactors({3000, 70, 10000});  // 18 frames, a damage of 70, one unit around
  // All but Left(2) are barred from selection, so the bomb has one unit to hit.
  for (int i = 0; i < 5; ++i) Left(i)->m_card->round_buff_impact.m_forbid_selected = i != 2;
  giver = Right();
  Left(2)->SetPosition(At(3, 4));
  Give(Effect(BombWillBoomInSometimeLater), 0, Left(2));
  ASSERT_EQ(battle->m_cur_right_wave_character_object.size(), 1u);
  EXPECT_EQ(battle->m_cur_right_wave_character_object[0]->GetPosition(), At(3, 4));
  Step(17);
  EXPECT_TRUE(calculator->blows.empty());
  Step(2);
  EXPECT_EQ(calculator->blows.size(), 1u);
  EXPECT_EQ(calculator->blows.front().damage, 70);
  EXPECT_TRUE(battle->m_cur_right_wave_character_object.empty());

  Give(Effect(BombWillBoomInSometimeLater), 0, Left(2));
  // The end of the battle sets the bomb off early. The steps after it must not set it off again.
  battle->mLogicExcuteBattleEnd.ExcuteAllWhenBattleEnd();
  EXPECT_EQ(calculator->blows.size(), 2u);
  Step(20);
  EXPECT_EQ(calculator->blows.size(), 2u);
}
