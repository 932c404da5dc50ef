/*
 * Puts controlling buffs on a unit and checks what they do to it and what is left once they end.
 * Each test gives buffs through the shared battle fixture, reads the unit's impact, its card or
 * the recorded blows, then removes a buff and reads again. Some effects are plain marks that the
 * first removal clears, others are counts that go down one at a time. Several tests therefore give
 * the same kind twice and remove only one.
 */
#include "cardbattle/buffs/BuffBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

struct Control : BuffBattle {
  std::vector<int32_t> MutedNumbers() const {
    std::vector<int32_t> numbers;
    for (const RPGBattleSkill* own : holder->m_card->m_skill_list) numbers.push_back(own->m_muted_num);
    return numbers;
  }
};

}  // namespace

// The healing ban and the taunt are single values, not counts. CantCure is still on when
// ForbidCure ends, yet healing is allowed again. The later taunt overwrites the id, and the end of
// the earlier one resets it to -1 although the later buff remains.
TEST_F(Control, TheFirstBuffToEndFreesTheUnit) {
  Give(CantCure, 0);
  Remove(Give(ForbidCure, 0));
  EXPECT_FALSE(Impact().is_forbidon_heal);

  BSMBuffBase* first = GiveAgain(Taunt);
  giver = Right(1);
  GiveAgain(Taunt);
  EXPECT_EQ(Impact().m_taunt_id, Right(1)->m_card->id);
  Remove(first);
  EXPECT_EQ(Impact().m_taunt_id, -1);
}

TEST_F(Control, MarksAndSilenceAreCounted) {
  BSMBuffBase* fire = GiveAgain(Foxfire);
  GiveAgain(Foxfire);
  Remove(fire);
  EXPECT_EQ(Impact().m_fox_fire_flag, 1);

  holder->m_card->m_skill_list = {MakeSkill(1), MakeSkill(2), MakeSkill(3)};
  BSMBuffBase* mute = GiveAgain(Mute);
  GiveAgain(Mute);
  // Mute passes over the first skill and adds one to each of the others, so two mutes give 0, 2,
  // 2.
  EXPECT_EQ(MutedNumbers(), (std::vector<int32_t>{0, 2, 2}));
  Remove(mute);
  EXPECT_EQ(MutedNumbers(), (std::vector<int32_t>{0, 1, 1}));

  BSMBuffBase* charm = Give(HighLevelCharm, 0);
  EXPECT_EQ(Impact().is_charmed_mute, 1);
  // The charm mutes just the first skill, the one that Mute leaves alone, so the counts of the
  // others stay at 1.
  EXPECT_EQ(MutedNumbers(), (std::vector<int32_t>{1, 1, 1}));
  // The mark is cleared by hand before the buff ends. The removal must not take it below zero, but
  // must still give the first skill back.
  Impact().is_charmed_mute = 0;
  Remove(charm);
  EXPECT_EQ(Impact().is_charmed_mute, 0);
  EXPECT_EQ(MutedNumbers(), (std::vector<int32_t>{0, 1, 1}));
}

TEST_F(Control, APuppetsAttackFindsItsTargetsAgainThoughItHasChanged) {
  const RPGBattleSkill* attack = holder->m_card->m_normal_attack;
  BSMBuffBase* hop = Give(MakeNormalAttackCanEject, 5000);
  // Kept by pointer, because the removal of its buff takes this segment out of the attack while
  // the puppet still lasts.
  BSMSkillSegment* hopping = attack->normal_skill[1];
  BSMBuffBase* puppet = Give(Puppet, 0);
  EXPECT_EQ(attack->normal_skill[0]->skill_damage->target_type, EnumBSMTargetType::NormalAttackSelf);
  Remove(hop);
  Give(MakeNormalAttackCanEject, 5000);
  Remove(puppet);
  EXPECT_EQ(attack->normal_skill[0]->skill_damage->target_type, EnumBSMTargetType::NormalAttackEnemy);
  // Both the segment that has left and the one added during the puppet's time must end with the
  // usual hop rule.
  EXPECT_EQ(hopping->skill_damage->target_type, EnumBSMTargetType::NearestExcludeAllFrontSkillSegmentTargets);
  EXPECT_EQ(attack->normal_skill[1]->skill_damage->target_type,
            EnumBSMTargetType::NearestExcludeAllFrontSkillSegmentTargets);
  EXPECT_EQ(MutedNumbers(), (std::vector<int32_t>{0, 0}));
}

// The row counts whole seconds, unlike others.
TEST_F(Control, ALongerSkillMakesTheUnitAttackFarEnemiesForLonger) {
  EXPECT_EQ(Give(ChangeNormalAttackTarget, 0, 100)->duration, 100);
  SetFactors({0, 0, 2});
  // The third factor adds 2 seconds of 60 frames: 100 + 120 = 220.
  EXPECT_EQ(Give(ChangeNormalAttackTarget, 0, 100)->duration, 220);
  EXPECT_EQ(Impact().m_normal_attack_target, EnumBSMTargetType::FarestEnemy);
}

TEST_F(Control, AUnitComesDownWhereItHasStood) {
  const Vector3Fix place = holder->GetPosition();
  BSMBuffBase* buff = Give(BlowUp, 0, 60);
  EXPECT_TRUE(holder->m_card->Controlled());
  Step(30);
  EXPECT_NE(holder->GetPosition(), place);
  Remove(buff);
  EXPECT_EQ(holder->GetPosition(), place);
  EXPECT_FALSE(holder->m_card->Controlled());
}

TEST_F(Control, HoldingSomebodyHurts) {
  // The first factor is the damage of the blow that comes with the hold.
  SetFactors({70});
  Give(CantMove, 0);
  ASSERT_EQ(calculator->blows.size(), 1u);
  EXPECT_EQ(calculator->blows[0].attacker, giver);
  EXPECT_EQ(calculator->blows[0].damage, 70);
  EXPECT_TRUE(calculator->blows[0].is_attack_damage);
}

TEST_F(Control, GoodAndBadBuffsAreTakenOff) {
  BSMEffect* bad = Effect(Blind);
  bad->is_buff = false;
  bad->can_be_dispel = true;
  Give(bad);
  Give(SpeedUpSkill, 100);
  Give(RemoveEnbuff, 0);
  EXPECT_EQ(Impact().m_skill_speed_increase_value, 0);
  EXPECT_TRUE(Impact().is_blind);
  Give(RemoveDebuff, 0);
  EXPECT_FALSE(Impact().is_blind);
  // RemoveDebuff is still on the unit, so another bad buff is refused and null comes back.
  EXPECT_EQ(Give(bad), nullptr);
}

// The picture's speed is asked once, when the unit turns to stone. What was hidden then comes back standing still.
TEST_F(Control, PicturesOfControlledUnits) {
  struct View : RecordingView {
    void SetAnimatorSpeed(LogicCharacter*, float speed) override { speeds.push_back(speed); }
    std::vector<float> speeds;
  } view;
  Prepare(true);
  Remove(Give(Exile, 0));
  EXPECT_EQ(view.speeds, (std::vector<float>{0, -17}));
  battle->m_skip_show = true;
  BSMBuffBase* exile = Give(Exile, 0);
  BSMBuffBase* immune = Give(ImmuneDamage, 0);
  battle->m_skip_show = false;
  ASSERT_NE(exile, nullptr);
  Remove(exile);
  EXPECT_EQ(view.speeds.back(), 0);
  if (immune) Remove(immune);
  // This immunity was given while the show was skipped and had no picture to end. The next one is
  // shown, so its end counts.
  EXPECT_EQ(view.Count("EndPicture"), 0);
  Remove(Give(ImmuneDamage, 0));
  EXPECT_EQ(view.Count("EndPicture"), 1);
}
