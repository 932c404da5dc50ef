/*
 * Checks buffs that set something down in the battle: a totem, packages, a shelter, a cage. Their
 * work shows in the recorded heals and in the flags on the holder's impact, and their end comes by
 * time, by a hit, by a death or by removal. The last test attaches a view and counts its
 * operations instead.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"
#include "cardbattle/sim/data/BattleConfig.h"

using enum EnumBSMBuffType::Id;
using Numbers = std::vector<int32_t>;

namespace {

struct FieldObjects : TimedBattle {
  BSMBuffBase* GiveTotem() {
    calculator->targets = {holder};
    return GiveTicking(SummonTotem, 600, 600, 120);
  }
};

}  // namespace

TEST_F(FieldObjects, ATotemHealsUntilAnAreaHitBreaksIt) {
  GiveTotem();
  // 600 is spread over 600 / 120 = 5 heals of 120. The steps go past the end to show that no sixth
  // follows.
  Step(700);
  EXPECT_EQ(Heals(), (Numbers{120, 120, 120, 120, 120}));

  BSMBuffBase* buff = GiveTotem();
  Impact().enhance_totem_cure_value = 30;
  calculator->targets = {Left(1), holder};
  Step(120);
  // Heals 0 to 4 belong to the first totem. The extra 30 goes into one of the two new heals only.
  EXPECT_EQ(calculator->heals[5].amount, 150);
  EXPECT_EQ(calculator->heals[6].amount, 120);
  const auto hit = [&](int32_t damage, bool is_single) {
    BSMBuffUtil::HandleBuffOnAttack(
        {.attacker = giver, .target = holder, .damage = damage, .is_single_damage = is_single});
    // A hit only marks the buff; it is gone from the list after the next frame.
    return buff->to_be_deleted;
  };
  EXPECT_FALSE(hit(100, true));
  EXPECT_FALSE(hit(0, false));
  Impact(giver).cant_destroy_totem = true;
  EXPECT_FALSE(hit(100, false));
  Impact(giver).cant_destroy_totem = false;
  EXPECT_TRUE(hit(100, false));
  Step();
  EXPECT_TRUE(BuffIds(holder).empty());
}

TEST_F(FieldObjects, ThreePackagesHealTheNearestThreeOfFour) {
  SetFactors({0, 100000, 3000, 1000, 10000, 20000});
  for (int i = 0; i < 5; ++i) {
    MoveTo(Left(i), i, 0);
    SetHp(Left(i), i < 4 ? 3000 : 3001);
  }
  Give(MerchantECure, 100000, 10000);
  Step(3);
  EXPECT_EQ(Heals(), (Numbers{1000, 1000, 1000}));
  EXPECT_EQ(calculator->heals[0].target, Left(2));  // what arrives together does so in reverse
  Step(120);
  ASSERT_EQ(Heals().size(), 4u);
  EXPECT_NE(calculator->heals[3].target, Left(4));
  // The wave's end brings three more heals within three frames, though the fourth had to wait.
  BSMBuffUtil::TriggerBuffOnWaveEnd(holder);
  Step(3);
  EXPECT_EQ(Heals().size(), 7u);
}

TEST_F(FieldObjects, AShelterIsForTheDamageRules) {
  SetFactors({0, 4000});
  BSMBuffBase* buff = Give(Shelter, 3000);
  EXPECT_TRUE(Impact().shelter_hp_least_friend);
  EXPECT_EQ(Impact().shelter_decrease_damage_ratio, 3000);
  EXPECT_EQ(Impact().shelter_transfer_damage_ratio, 4000);
  Step(700);
  EXPECT_EQ(BuffIds(holder).size(), 1u);
  EXPECT_TRUE(calculator->rules.empty());  // whom it shelters is asked for the picture only
  Remove(buff);
  EXPECT_FALSE(Impact().shelter_hp_least_friend);
}

TEST_F(FieldObjects, ACageOpensWhenItsTimeIsUp) {
  Step();
  Give(Imprison, 10000);
  EXPECT_TRUE(Impact().m_imprison);
  EXPECT_TRUE(Impact().m_cant_attack);
  const int32_t delay =
      LogicBattleUtil::TimeToFrame(RPGBattleConfig::GetAttackConfig().ultimateSkillCharacterImprisonDelay);
  Step(59);
  EXPECT_EQ(BuffIds(holder).size(), 1u);
  Step(2);
  EXPECT_TRUE(BuffIds(holder).empty());
  // The buff leaves the list first; the holder may stay shut in for the configured delay, so the
  // flags are read only after it.
  Step(delay + 3);
  EXPECT_FALSE(Impact().m_imprison);
  EXPECT_FALSE(Impact().m_forbid_selected);
}

TEST_F(FieldObjects, ACageOpensWhenItsGiverDies) {
  Give(Imprison, 10000, 6000);
  giver->m_card->is_dead = true;
  BSMBuffUtil::HandleBuffOnDead(giver);
  Step(2);
  EXPECT_TRUE(BuffIds(holder).empty());
  Step(300);
  EXPECT_FALSE(Impact().m_cant_move);
}

TEST_F(FieldObjects, TheEndOfTheBattleFreesTheHolderAtOnce) {
  BSMBuffBase* buff = Give(Imprison, 10000);
  BSMBuffUtil::RemoveBuff(buff, holder, true);
  EXPECT_FALSE(Impact().m_cant_move);
  // The last argument lets the holder move again without that delay, but m_imprison is still set.
  EXPECT_TRUE(Impact().m_imprison);
}

TEST_F(FieldObjects, TheOnlyEnemyCannotBeCaged) {
  for (int i = 1; i < 5; ++i) Left(i)->m_card->is_dead = true;
  Give(Imprison, 10000, 100);
  EXPECT_FALSE(Impact().m_imprison);
  // The cage does not close on the last one standing, yet the buff stays listed until its time is
  // up.
  EXPECT_EQ(BuffIds(holder).size(), 1u);
  Step(100);
  EXPECT_TRUE(BuffIds(holder).empty());
}

// A battle that is skipped turns its picture on again for its last moments.
TEST_F(FieldObjects, WhatWasAddedHiddenTakesNoPictureAway) {
  RecordingView view;
  Prepare(true);
  calculator->targets = {holder, Left(1)};
  battle->m_skip_show = true;
  for (const int32_t effect_id : {Imprison, SummonTotem, Cloaking, Shelter, MerchantECure}) Give(effect_id, 10000);
  // The show is on again when the buffs are removed, so they have to remember that they were added
  // without a picture.
  battle->m_skip_show = false;
  view.operations.clear();
  for (BSMBuffBase* buff : std::vector(holder->m_card->buff_list)) BSMBuffUtil::RemoveBuff(buff, holder, true);
  EXPECT_EQ(view.Count("SetBodyShown"), 0);
  EXPECT_EQ(view.Count("EndPicture"), 0);
}
