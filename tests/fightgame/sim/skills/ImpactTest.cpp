/*
 * Checks how impacts are given, act over time, hold states and end. They reach a creature in two
 * ways: GiveBySkill lets the hero use skill 1 on a monster, so that the impact has a caster, and
 * Give registers one directly without a caster. Tests then step the stage and compare health,
 * properties and states with values worked out by hand. The plain hit used here costs the monster
 * 59 of its 1000 health.
 */
#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/skills/CImpact.h"

namespace MavoGame {
namespace {

class Impacts : public StageTest {
 protected:
  // Skill 1 gives it to a monster in frame 1.
  CMonster& GiveBySkill(int32_t impactId) {
    Data(kHit).Param[0] = impactId;
    Start();
    CMonster& monster = Spawn(1, 22, 20);
    Use(kHit, monster);
    return monster;
  }
  // The impact id must be in the table: for an unknown one InitImpactFromData returns null, which
  // is dereferenced here.
  bool Give(int32_t impactId, CCreature& receiver) {
    return receiver.ImpactRegisterImpact(*CImpactMgr::InitImpactFromData(*stage, impactId, 0, nullptr));
  }
};

TEST_F(Impacts, ALastingOneActsAtEachIntervalWithTheDamageOfItsMaking) {
  CImpactBuffCsvInfo& poison = Impact(2, CImpactLogic::kDamage, {}, 1000);
  poison.IsInterval = true;
  poison.Interval = 300;
  const CMonster& monster = GiveBySkill(2);
  Step();
  // The impact was made in the step before, so taking the hero's attack away now must not lower
  // its damage of 59.
  hero->SetPropNum(CREATURE_PROPID_RUNE_ATTACK, 0);
  // In 1000 ms an interval of 300 ends three times, at 300, 600 and 900; a fourth would need 1200.
  EXPECT_THAT(FramesThatChange(30, [&] { return monster.GetHP(); }), ElementsAre(5, 10, 15));
  EXPECT_EQ(monster.GetHP(), 1000 - 3 * 59);
  EXPECT_EQ(monster.ImpactGetSize(), 0);
}

TEST_F(Impacts, TheLastTwoParametersGoToTheCaster) {
  Impact(2, CImpactLogic::kHeal);
  Data(kHit).Param[4] = 2;
  Data(kHit).SkillLvCureFactorList = {150};
  // kHit serves as an impact id here, so the monster takes the usual 59 while impact 2 heals the
  // hero from 100 to 250.
  const CMonster& monster = GiveBySkill(kHit);
  hero->SetHp(100);
  Step();
  EXPECT_EQ(hero->GetHP(), 250);
  EXPECT_EQ(monster.GetHP(), 941);
}

TEST_F(Impacts, ABonusIsRefreshedNotStackedAndTakenBackOnce) {
  Impact(2, CImpactLogic::kProperty, {CREATURE_PROPID_RUNE_DEFENCE, 30}, 1000).EffectId = 77;
  CMonster& monster = GiveBySkill(2);
  const auto defence = [&] { return monster.GetPropNum(CREATURE_PROPID_RUNE_DEFENCE); };
  EXPECT_THAT(FramesThatChange(20, defence), ElementsAre(1, 17));
  EXPECT_EQ(ViewOf(monster).Count(CmdFspEnum::eBuff), 2);

  Give(2, monster);
  Step(10);
  // The second one starts the 1000 ms again. Stacked, defence would be 110; not refreshed, the
  // bonus would end during the 16 steps below.
  Give(2, monster);
  EXPECT_EQ(defence(), 80);
  EXPECT_THAT(FramesThatChange(16, defence), IsEmpty());
  EXPECT_EQ(monster.ImpactDispelSpecificImpactByTypeId(2, 0), 1);
  // Neither this second dispel nor the death may subtract the 30 again, which would leave 20
  // instead of the original 50.
  monster.ImpactDispelSpecificImpactByTypeId(2, 0);
  monster.KillSelf();
  EXPECT_EQ(defence(), 50);
}

TEST_F(Impacts, AStateLastsAsLongAsAnyImpactHoldsIt) {
  Impact(2, CImpactLogic::kState, {State_Faint}, 100);
  Impact(3, CImpactLogic::kState, {State_Faint}, 500);
  Impact(4, CImpactLogic::kProperty, {CREATURE_SHIELD, 10}, -1).IsLoop = true;
  Impact(5, CImpactLogic::kState, {State_Faint}, 500).IsLoop = true;
  Start();
  for (int32_t impactId : {4, 2, 3}) Give(impactId, *hero);
  // The looping impact 4 ends as soon as the hero is stunned, and its shield of 10 goes with it.
  EXPECT_EQ(hero->GetPropNum(CREATURE_SHIELD), 0);
  // The state changes once, when the 500 ms impact ends. The end of the 100 ms one leaves it on.
  EXPECT_THAT(FramesThatChange(20, [&] { return hero->CheckState(State_Faint); }), ElementsAre(9));
  // One that a stun ends, ends itself, and must not leave the stun behind.
  Give(5, *hero);
  EXPECT_FALSE(hero->CheckState(State_Faint));
}

TEST_F(Impacts, TheInvulnerableAndAFullListRefuse) {
  // Only impact 10 lacks Stand, so it alone is refused while the hero is unbreakable. The other 40
  // fill the list, and then 10 is refused for want of room.
  for (int32_t id = 10; id <= 50; ++id) Impact(id, CImpactLogic::kProperty, {CREATURE_SHIELD, 1}, -1).Stand = id != 10;
  Start();
  hero->SetState(State_Unbreakable, true);
  EXPECT_FALSE(Give(10, *hero));
  for (int32_t id = 11; id <= 50; ++id) EXPECT_TRUE(Give(id, *hero));
  hero->SetState(State_Unbreakable, false);
  EXPECT_FALSE(Give(10, *hero));
  EXPECT_EQ(hero->GetPropNum(CREATURE_SHIELD), 40);
  EXPECT_EQ(CImpactMgr::InitImpactFromData(*stage, 99, 0, nullptr), nullptr);
}

// Halves one hit, ends, and leaves another of its kind behind.
class HalvingImpact : public CImpactLogic {
 public:
  int32_t getLogicId() const override { return 50; }
  void onDamage(CImpact& impact, CCreature& me, CCreature*, int32_t& damage, int32_t, CImpact*) const override {
    damage /= 2;
    // The list changes while the caller walks it, and m_typeId is read afterwards, so fading out
    // must not destroy the impact at once.
    me.ImpactOnImpactFadeOut(impact);
    me.ImpactRegisterImpact(*CImpactMgr::InitImpactFromData(me.Stage(), impact.m_typeId, 0, nullptr));
  }
};

TEST_F(Impacts, HooksMayChangeTheDamageAndTheListThatIsWalked) {
  Impact(2, 50, {}, -1);
  CMonster& monster = GiveBySkill(kHit);
  stage->Logics().registerLogic(std::make_unique<HalvingImpact>());
  Give(2, monster);
  Step();
  // 59 / 2 is 29 in whole numbers. If the replacement also acted on this hit, only 14 would be
  // taken.
  EXPECT_EQ(monster.GetHP(), 1000 - 29);
  EXPECT_EQ(monster.ImpactGetSize(), 1);
}

}  // namespace
}  // namespace MavoGame
