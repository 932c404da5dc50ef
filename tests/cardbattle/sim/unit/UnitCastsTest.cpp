/*
 * Runs small battles frame by frame and checks which skill a unit casts, what may stop the cast
 * and what the unit does afterwards. Most tests step the battle until the left unit is where they
 * want it, then change a card, a skill or a flag directly and look at the next frames. Where a
 * test must see or decide which skills are tried, HoldingRules takes the place of the battle
 * rules. The exact frame numbers depend on the named set-ups, so a change in walking or timing
 * moves them.
 */
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/ChangedHost.h"
#include "support/ScopedPort.h"

using enum EnumStopSkillType;

namespace {

struct UnitCastsTest : Battle {
  // The left unit's cast, in the wind-up or after it.
  std::shared_ptr<LogicSkillPlayer> WaitForCast(EnumSkillStage stage) {
    while (!Left()->IsPlayingSkill() || Left()->m_cur_skill_stage != stage) Step();
    // The caller shares ownership, so it can still question the cast after the unit has gone on to
    // another one.
    return Left()->m_displayer;
  }
};

// What comes before a cast takes hold of the unit, or lets it go.
struct HoldingRules : BattleRules {
  bool TriggerSkillPassivePartEffect(LogicCharacter* unit, RPGBattleSkill* skill, BSMEffectTriggerCondition) override {
    tried.push_back(skill->skill_index);
    // Player units alone are held or freed, while `tried` takes down the skills of both sides.
    if (unit->m_card->is_player) unit->m_card->round_buff_impact.is_dizzy = holds;
    return true;
  }

  std::vector<int32_t> tried;
  bool holds = false;
  // The last member, so it is built after the fields the override uses and destroyed before them.
  ScopedPort<BattleRules> plug{this};
};

constexpr auto kWindUp = EnumSkillStage::ForepartAttack, kAfter = EnumSkillStage::AfterpartAttack;

}  // namespace

TEST_F(UnitCastsTest, ReasonsToStopACast) {
  // GoesOn means the stop is refused. ActionEnds means the unit is free again but the break
  // callbacks stay silent. AllEnds means they are called as well.
  enum Outcome { GoesOn, ActionEnds, AllEnds };
  struct Case {
    EnumStopSkillType reason;
    EnumSkillStage stage;
    bool is_continuous, has_target;
    Outcome outcome;
  };
  // A move spares a wind-up as long as there is a target. After the wind-up it ends the action of
  // a plain cast, but a continuous one goes on until its target is gone. An interrupt works on the
  // wind-up and comes too late after it, whereas dizziness, death and force still end everything
  // then.
  const Case cases[] = {
      {ByMove, kWindUp, false, true, GoesOn},         {ByMove, kWindUp, false, false, AllEnds},
      {ByMove, kAfter, false, true, ActionEnds},      {ByMove, kAfter, false, false, ActionEnds},
      {ByMove, kAfter, true, true, GoesOn},           {ByMove, kAfter, true, false, AllEnds},
      {ByActiveSkill, kWindUp, false, true, AllEnds}, {ByActiveSkill, kAfter, false, true, ActionEnds},
      {ByActiveSkill, kAfter, true, true, AllEnds},   {ByInterrupt, kWindUp, false, true, AllEnds},
      {ByInterrupt, kAfter, false, true, GoesOn},     {ByDizzy, kAfter, false, true, AllEnds},
      {ByDead, kAfter, false, true, AllEnds},         {ByForce, kAfter, false, true, AllEnds}};
  for (const Case& test : cases) {
    SCOPED_TRACE(testing::Message() << static_cast<int>(test.reason) << " " << static_cast<int>(test.stage) << " "
                                    << test.is_continuous << " " << test.has_target);
    // Each case needs a fresh battle, because the one before may have left its cast stopped or its
    // enemy dead.
    Start("duel");
    const auto cast = WaitForCast(test.stage);
    bool is_broken = false;
    cast->AddBreakCallBack([&] { is_broken = true; });
    cast->m_skill->is_continous_cast = test.is_continuous;
    if (!test.has_target) {
      Right()->m_card->is_dead = true;
      cast->m_cur_target_list.clear();
    }
    EXPECT_EQ(Left()->StopCastCurrentSkill(test.reason), test.outcome != GoesOn);
    EXPECT_EQ(Left()->IsPlayingSkill(), test.outcome == GoesOn);
    EXPECT_EQ(is_broken, test.outcome == AllEnds);
  }
}

// The player has tapped two heroes. The second one's arrow is still in the air.
TEST_F(UnitCastsTest, ACastThatStoodStillForAFocusGoesOnWithoutItsCaster) {
  Start("two_waves");
  const auto cast = WaitForCast(kAfter);
  Left(1)->CastActiveSkill();
  ASSERT_TRUE(cast->is_paused);
  // The caster begins a new cast while its old one is still paused. The old one must run to its
  // end all the same.
  Left()->CastActiveSkill();
  Step(300);
  EXPECT_TRUE(cast->HasLeft());
}

TEST_F(UnitCastsTest, SomeCastsAreNotStoppedForAMove) {
  // The first text has to occur in the configuration letter for letter, since ChangedHost leaves a
  // text without it as it is.
  ChangedHost host(R"("cannot_stop_skill_list": [])", R"("cannot_stop_skill_list": [77])");
  Start("duel");
  WaitForCast(kAfter)->m_skill->skill_id = "77";
  // For a plain cast at this stage the table in ReasonsToStopACast says that both of these stop
  // it. The list overrules that for moves and active skills, but not for dizziness.
  EXPECT_FALSE(Left()->StopCastCurrentSkill(ByMove));
  EXPECT_FALSE(Left()->StopCastCurrentSkill(ByActiveSkill));
  EXPECT_TRUE(Left()->StopCastCurrentSkill(ByDizzy));
}

TEST_F(UnitCastsTest, ABlowIsWoundUpBeforeTheUnitLeaves) {
  Start("duel");
  Step(40);
  ASSERT_TRUE(Left()->IsPlayingSkill());
  Left()->m_need_break = true;
  int32_t left_in = 0;
  // Asked for in the middle of a wind-up, the switch has to wait: the unit stays in Attack, and
  // the callback runs one frame after the blow is wound up. The blow still lands and takes 100 of
  // the enemy's 250 hp.
  Left()->SwitchState(EnumCharacterState::AttackPoint, [&](LogicCharacter*) { left_in = battle->CurrentFrame(); });
  EXPECT_EQ(Left()->m_cur_state, EnumCharacterState::Attack);
  Step(30);
  EXPECT_EQ(left_in, 63);  // cast in frame 32, wound up in 62
  EXPECT_EQ(Right()->m_card->m_real_cur_hp, 150);
  EXPECT_FALSE(Left()->IsPlayingSkill());
}

TEST_F(UnitCastsTest, ATargetThatWalksAwayIsFollowedAfterTheCast) {
  Start("duel");
  WaitForCast(kWindUp);
  // Far out of reach, yet the blow is finished in Attack. One frame after the cast the unit is in
  // FindTarget and has already taken a step.
  Right()->SetPosition(Vector3Fix(fp(30), fp::_0, fp::_0));
  while (Left()->IsPlayingSkill()) {
    EXPECT_EQ(Left()->m_cur_state, EnumCharacterState::Attack);
    Step();
  }
  const Vector3Fix before = Left()->GetPosition();
  Step();
  EXPECT_EQ(Left()->m_cur_state, EnumCharacterState::FindTarget);
  EXPECT_GT(Left()->GetPosition().x, before.x);
}

TEST_F(UnitCastsTest, OfTwoSkillsThatWaitEquallyLongTheHigherComesFirst) {
  HoldingRules rules;
  Start("two_waves");
  while (!Left()->IsPlayingSkill()) Step();
  const auto& skills = Left()->m_all_passive_skill_list;
  ASSERT_EQ(skills.size(), 2u);
  EXPECT_EQ(Left()->m_displayer->m_skill, skills[1]);  // the normal attack opens the fight
  // Both skills are ready, with 1000 waited of 500, and equally so, which leaves their order in
  // the list to decide.
  for (RPGBattleSkill* skill : skills) {
    skill->m_cur_cd = 500;
    skill->m_cur_cd_elpase_time = 1000;
  }
  const auto first = Left()->m_displayer;
  while (Left()->m_displayer == first || !Left()->IsPlayingSkill()) Step();
  EXPECT_EQ(Left()->m_displayer->m_skill, skills[0]);
  EXPECT_EQ(skills[0]->m_cur_cd_elpase_time, 0);
  // The skill that was not chosen keeps the time it has waited, while the chosen one starts again
  // at 0.
  EXPECT_GT(skills[1]->m_cur_cd_elpase_time, 1000);
}

TEST_F(UnitCastsTest, WhatComesBeforeACastDecidesAboutIt) {
  HoldingRules rules;
  Start("two_waves", [](RPGBattleInput& input) {
    for (auto& wave : input.enemies) wave.monster_list.resize(1);
    input.players.resize(1);
  });
  while (Left()->m_cur_state != EnumCharacterState::Attack) Step();
  for (RPGBattleSkill* skill : Left()->m_all_passive_skill_list) {
    skill->m_start_cd = true;
    skill->m_cur_cd = 0;
  }
  // The unit is held before anything is tried, and each try sets the flag anew. With `holds` true,
  // skill 2 and then skill 0 are tried and neither is cast. With it false, the first try frees the
  // unit and the search ends there.
  Left()->m_card->round_buff_impact.is_dizzy = true;
  rules.tried.clear();
  rules.holds = true;
  // An enemy that tried its own skills would add them to `tried` and spoil the exact lists below.
  Right()->m_need_stop = true;
  Step();
  EXPECT_EQ(rules.tried, std::vector({2, 0}));
  EXPECT_FALSE(Left()->IsPlayingSkill());
  rules.tried.clear();
  rules.holds = false;
  Step();
  EXPECT_EQ(rules.tried, std::vector({2}));  // the first that frees the unit is cast
  EXPECT_TRUE(Left()->IsPlayingSkill());
}

TEST_F(UnitCastsTest, AUnitCastsTheSkillsOfItsForm) {
  Start("two_waves");
  RPGBattleCard& card = *Left()->m_card;
  RPGBattleSkill attack, ultimate;
  card.m_twin_normal_attack = &attack;
  card.m_twin_skill_list = {&ultimate};
  card.m_twin_id = 2002;
  EXPECT_EQ(Left()->GetSkillByTypeAndIndex(true, -1), card.m_normal_attack);
  EXPECT_EQ(Left()->GetSkillByTypeAndIndex(false, 1), card.m_skill_list[1]);
  // The twin's skills are on the card already, but this flag decides which set is used. Index 1
  // then gives null, as the twin has one skill and there is no falling back to the usual list.
  card.round_buff_impact.change_to_twin = true;
  EXPECT_EQ(Left()->GetSkillByTypeAndIndex(true, -1), &attack);
  EXPECT_EQ(Left()->GetSkillByTypeAndIndex(false, 0), &ultimate);
  EXPECT_EQ(Left()->GetSkillByTypeAndIndex(false, 1), nullptr);
  RPGBattleSkill* listed = card.m_skill_list[1];
  listed->m_cur_cd_elpase_time = 9;
  Left()->CastPassiveSkill(nullptr, listed);  // nothing is cast, but it waits again
  EXPECT_FALSE(Left()->IsPlayingSkill());
  EXPECT_EQ(listed->m_cur_cd_elpase_time, 0);
}

TEST_F(UnitCastsTest, ACharmedUnitTakesItsOwnSideForTheEnemy) {
  Start("two_waves");
  Step(70);
  EXPECT_FALSE(Left()->m_cur_target->m_card->is_player);
  // The charm does not touch the running cast. The new target shows one frame after it ends, and
  // the card's own side stays what it was.
  Left()->m_card->round_buff_impact.is_charmed_mute = 1;
  while (Left()->IsPlayingSkill()) Step();
  Step();
  EXPECT_TRUE(Left()->m_cur_target->m_card->is_player);
  EXPECT_TRUE(Left()->m_card->is_player);
}
