/*
 * Checks how a cast is accepted, timed and turned into damage or movement. Casts go two ways: Use
 * and SendSkill hand in a command that takes effect in a stepped frame, while UseNow calls the
 * hero's DoUseSkill at once and returns its answer. Tests with several cases change the rows and
 * call Start again for each, so that health, cooldowns and random draws begin afresh.
 */
#include "fightgame/sim/StageTest.h"

namespace MavoGame {
namespace {

class Skills : public StageTest {
 protected:
  // Skips the command and the frame, so a test can read the refusal, or the damage, without a
  // Step. With no target the hero's own position is the aim.
  SystemMessageKey UseNow(int32_t skillId, const CCreature* target, int32_t level = 1) {
    return hero->DoUseSkill(skillId, level, target, hero->GetPos(), target ? target->GetPos() : hero->GetPos(),
                            Vector2d::up);
  }
  void MakeChannel(int32_t time, int32_t interval) {
    Skill(kHit).Type = Type_Channel;
    Skill(kHit).ChargesOrInterval = interval;
    Data(kHit).ChannelTime = time;
  }
  std::vector<int32_t> FramesOfDamage(const CMonster& monster, int frames) {
    return FramesThatChange(frames, [&] { return monster.GetHP(); });
  }
};

TEST_F(Skills, ASkillSentBeforeEveryFrameHitsOnceInEachCooldown) {
  Skill(kHit).ShowId = 9;
  Show(9);
  Start();
  const CMonster& monster = Spawn(1, 22, 20);
  EXPECT_THAT(FramesThatChange(
                  40, [&] { return monster.GetHP(); }, [&] { Use(kHit, monster); }),
              ElementsAre(1, 17, 33));
  EXPECT_EQ(monster.GetHP(), 1000 - 3 * 59);
  EXPECT_EQ(view.casts[0]->cast.skillId, 9);
  EXPECT_EQ(view.casts[0]->cast.m_realSkillId, kHit);
  EXPECT_THAT(view.casts[0]->kinds,
              ElementsAre(CmdFspEnum::eFspSendSkill, CmdFspEnum::eHit, CmdFspEnum::eMtBaseDestory));
}

TEST_F(Skills, CooldownsFollowTheActionSpeedAndTheSwitch) {
  Start();
  const CMonster& monster = Spawn(1, 22, 20);
  const auto hits = [&](int frames) {
    return FramesThatChange(
        frames, [&] { return monster.GetHP(); }, [&] { Use(kHit, monster); });
  };
  hero->SetPropNum(CREATURE_PROPID_ACCELERATE, 2000);
  EXPECT_THAT(hits(16), ElementsAre(1, 9));
  stage->SetSwitches({.cooldowns = false});
  // Frame 17 would come by cooldown alone, 8 frames after 9. The hits in 18 and 19 are what shows
  // that cooldowns are off.
  EXPECT_THAT(hits(3), ElementsAre(17, 18, 19));
}

TEST_F(Skills, DamageFollowsTheFormula) {
  struct Case {
    int32_t attack, factor, reduction, increase;
    bool isCritical, isNormalAttack;
    int32_t damage;
  };
  // The second row has a critical rate too but is no normal attack, and takes just the 59 of a
  // plain hit. A reduction over 100 or an increase under -100 gives 0 and does not heal.
  const Case cases[] = {{100, 150, 20, 10, true, true, 118},
                        {100, 100, 0, 0, true, false, 59},
                        {40, 100, 0, 0, false, true, 7},
                        {100, 100, 150, 0, false, true, 0},
                        {100, 100, 0, -150, false, true, 0}};
  for (const Case& with : cases) {
    Data(kHit).DamageFactor = with.factor;
    Data(kHit).IsNormalAttack = with.isNormalAttack;
    Hero(1).CriticalRate = with.isCritical ? 1 : 0;  // the first draw is 1
    Hero(1).CriticalAddPer = 50;
    Start();
    CMonster& monster = Spawn(1, 22, 20);
    hero->SetPropNum(CREATURE_PROPID_RUNE_ATTACK, with.attack);
    hero->SetPropNum(CREATURE_PROPID_DAMAGE_INCREASE, with.increase);
    monster.SetPropNum(CREATURE_PROPID_DAMAGE_REDUCTION, with.reduction);
    UseNow(kHit, &monster);
    EXPECT_EQ(1000 - monster.GetHP(), with.damage);
  }
}

TEST_F(Skills, ARefusalNamesItsReason) {
  Skill(kHit).Faint = Skill(kHit).Silent = true;
  Skill(2).Type = Type_Channel;  // without a channel time
  Data(Skill(3).Id).LogicId = 99;
  Skill(4);
  Start({PlayerOf(7), PlayerOf(8)});
  const CMonster& monster = Spawn(1, 22, 20);
  for (const auto& [state, reason] : {std::pair(State_Faint, SYSMSG_CannotUseByFaint),
                                      {State_UnSealFlag, SYSMSG_CannotUseBySilent},
                                      {State_Blind, SYSMSG_CannotUseByBlind}}) {
    // Each state is taken off again before the next is set, so that one refusal cannot hide
    // another.
    hero->SetState(state, true);
    EXPECT_EQ(UseNow(kHit, &monster), reason);
    hero->SetState(state, false);
  }
  EXPECT_EQ(UseNow(99, &monster), SYSMSG_ERROR);
  EXPECT_EQ(UseNow(2, &monster), SYSMSG_ERROR);
  EXPECT_EQ(UseNow(3, &monster), SYSMSG_INVALIDSKILL);
  EXPECT_EQ(UseNow(kHit, stage->Players().Get(8)), SYSMSG_InvalidTargetIsFriend);
  EXPECT_THAT(host.released, IsEmpty());

  EXPECT_EQ(UseNow(4, nullptr), SYSMSG_OK);
  EXPECT_EQ(hero->GetTarDepParams(4).m_errCode, SYSMSG_OK);
  // Level 4 is logged as invalid, yet the cast goes through and starts the cooldown that refuses
  // the next one.
  EXPECT_EQ(UseNow(kHit, &monster, 4), SYSMSG_OK);
  EXPECT_EQ(Logged("技能1等级4非法！"), 1);
  EXPECT_EQ(UseNow(kHit, &monster), SYSMSG_COOLDOWNING);
  // The cooldown still runs, as no frame has passed, so SYSMSG_DIE shows that death is checked
  // before it.
  hero->KillSelf();
  EXPECT_EQ(UseNow(kHit, &monster), SYSMSG_DIE);
}

TEST_F(Skills, AChargeSkillWithAChargeTimeNeverLaunches) {
  Skill(kHit).Type = Type_Charge;
  for (int32_t chargeTime : {0, 100}) {
    Data(kHit).ChargeTime = chargeTime;
    Start();
    const CMonster& monster = Spawn(1, 22, 20);
    Use(kHit, monster);
    // Ten frames are 630 ms, well past the charge time of 100, and still nothing launches.
    EXPECT_EQ(FramesOfDamage(monster, 10).size(), chargeTime == 0 ? 1u : 0u);
  }
}

TEST_F(Skills, AChannelTicksAtItsInterval) {
  struct Case {
    int32_t time, interval;
    std::vector<int32_t> ticks;
  };
  // A tick due at t ms lands in the first frame whose end reaches it: 0, 200 and 400 give frames
  // 1, 4 and 7, as 3 * 63 is 189 and 4 * 63 is 252. An interval of 63 ticks as if it were 100, at
  // 0, 100, 200, 300 and 400. In the last case both numbers are logged as invalid, and it still
  // ticks at 0, 100 and 200.
  for (const Case& with :
       {Case{500, 200, {1, 4, 7}}, {1000, 300, {1, 5, 10, 15}}, {450, 63, {1, 2, 4, 5, 7}}, {100, 30, {1, 2, 4}}}) {
    MakeChannel(with.time, with.interval);
    Start();
    const CMonster& monster = Spawn(1, 22, 20);
    Use(kHit, monster);
    EXPECT_EQ(FramesOfDamage(monster, 20), with.ticks);
    EXPECT_TRUE(hero->IsCreatureLogicStopped());
  }
  EXPECT_EQ(Logged("的持续时间100无效"), 1);
  EXPECT_EQ(Logged("的引导间隔时间30无效"), 1);
}

TEST_F(Skills, AChannelBlocksOtherSkillsAndAMoveInterruptsIt) {
  MakeChannel(5000, 200);
  Skill(kHit).isShowCastProgress = true;
  SelfSkill(2);
  SelfSkill(3).CanBeStopBySkill = true;
  Start();
  const CMonster& monster = Spawn(1, 22, 20);
  Use(kHit, monster);
  Step(20);
  EXPECT_EQ(UseNow(2, hero), SYSMSG_BUSY);
  Walk(Vector2d::right);
  EXPECT_THAT(FramesOfDamage(monster, 10), IsEmpty());
  EXPECT_EQ(host.Raised(FG_GameEvent::BossCastInterrupt).size(), 1u);

  EXPECT_EQ(UseNow(kHit, &monster), SYSMSG_OK);
  // The flag belongs to the incoming skill: 3 carries it and breaks the channel, where 2 was told
  // SYSMSG_BUSY.
  EXPECT_EQ(UseNow(3, hero), SYSMSG_OK);
  EXPECT_THAT(FramesOfDamage(monster, 10), IsEmpty());
}

TEST_F(Skills, AreasHaveAUnitOfTolerance) {
  struct Case {
    int32_t angle;
    float radius;
    double x, y;  // from the hero, who faces along y
    bool isHit;
  };
  // Angles 0 and 360 give a full circle, here reaching 3 + 1 units. With 60 the angle counts to
  // each side: (4, 3) lies 53 degrees off and is hit, (4, 2) lies 63 off and is not. With 180 the
  // area is a strip ahead, 1 + 1 units to each side and 10 + 1 long, with no tolerance behind the
  // hero.
  const Case cases[] = {{0, 3, 0, -4, true},      {360, 3, 0, -4.01, false}, {60, 9, 4, 3, true},
                        {60, 9, 4, 2, false},     {180, 1, 1.9, 10.9, true}, {180, 1, 2.1, 5, false},
                        {180, 1, 0, 11.1, false}, {180, 1, 0, -0.1, false}};
  Skill(kHit).TargetingLogic = Target_AeAroundSelf;
  Skill(kHit).MaxRange = 10;
  for (const Case& with : cases) {
    Skill(kHit).Angle = with.angle;
    Skill(kHit).Radius = with.radius;
    Start();
    const CMonster& monster = Spawn(1, 20 + with.x, 20 + with.y);
    UseNow(kHit, nullptr);
    EXPECT_EQ(monster.GetHP() < 1000, with.isHit) << with.angle << " " << with.x << " " << with.y;
  }
}

TEST_F(Skills, TheEnemyScanTakesTheNearestStrictlyWithinItsRadius) {
  Monster(2).lCamp = 0;
  Start();
  Spawn(2, 21, 20);
  Spawn(1, 21, 20).SetState(State_InStealthMode, true);
  CMonster& far = Spawn(1, 25, 20);
  // The two nearer monsters are passed over, one for its camp and one for its stealth. The third
  // is exactly 5 away, which a radius of 5 does not reach.
  EXPECT_EQ(stage->Map().ScanEnemy(*hero, FixedMath::Create(5)), nullptr);
  EXPECT_EQ(stage->Map().ScanEnemy(*hero, FixedMath::Create(6)), &far);
  CMonster& near = Spawn(1, 20, 17);
  EXPECT_EQ(stage->Map().ScanEnemy(*hero, FixedMath::Create(6)), &near);
}

TEST_F(Skills, SkillLogicsMoveCasterOrTargets) {
  struct Case {
    int32_t logicId, first, second;
    double heroY, monsterY;
  };
  // The monster stands 10 units ahead; the aimed position is 6 ahead.
  const Case cases[] = {{0, 0, 0, 20, 30},   {1, 40, 8, 28, 30},  {2, 300, 0, 20, 20}, {3, 7, 300, 13, 30},
                        {4, 9, 200, 20, 39}, {5, 200, 0, 20, 26}, {6, 5, 0, 25, 30}};
  // Logics 1, 3 and 6 move the hero: 8 ahead, 7 back and 5 ahead. Logics 2, 4 and 5 move the
  // monster: to the hero, 9 further off, and to the aimed position.
  for (const Case& with : cases) {
    Skill(kHit).LogicId = with.logicId;
    Skill(kHit).Param = {with.first, with.second};
    Start();
    const CMonster& monster = Spawn(1, 20, 30);
    hero->SendSkill(kHit, {20, 26}, Vector2d::up, &monster);
    Step(20);
    EXPECT_NEAR(Y(*hero), with.heroY, 1) << with.logicId;
    EXPECT_NEAR(Y(monster), with.monsterY, 1) << with.logicId;
    EXPECT_FALSE(hero->IsMoving() || monster.IsMoving());
    EXPECT_EQ(hero->GetDir(), Vector2d::up);
    // The next walk has the hero's own speed.
    Walk(Vector2d::right);
    Step(10);
    // Raw fixed point with 65536 to a unit: 20 units are 1310720, and ten frames add 24768 each,
    // which is 6 * 0.063.
    EXPECT_EQ(hero->GetPos().x, 1558400);
  }
}

TEST_F(Skills, ADashEndsAtAWallAndABlinkBesideIt) {
  for (int32_t x = 10; x < 30; ++x) {
    for (int32_t y : {25, 26, 27}) Block(x, y);
  }
  for (const auto& [logicId, y] : {std::pair(1, 24.5), {6, 24.0}}) {
    SelfSkill(2).LogicId = logicId;
    // Unhindered, the dash would go 10 units, to y 30 behind the wall, and the blink 5, to y 25
    // inside it.
    Skill(2).Param = logicId == 1 ? std::vector{12, 10} : std::vector{5, 0};
    Start();
    Shoot(2);
    Step(20);
    EXPECT_NEAR(Y(*hero), y, 0.5);
    EXPECT_FALSE(hero->IsMoving());
  }
}

TEST_F(Skills, NoSkillLeavesAnArenaWithAWall) {
  // The wall is one cell thick, three cells above the hero; behind it is free ground, and then the grid ends.
  for (int32_t cell = 0; cell < 64; ++cell) {
    for (const auto& [x, y] : {std::pair(cell, 23), {cell, 0}, {0, cell}, {63, cell}}) Block(x, y);
  }
  // Unhindered, these would end at y 50, at 29 on the free ground behind the wall, and at 80, off
  // the grid. A check of the landing cell alone would let the second through.
  for (const auto& [logicId, first, second] : {std::tuple(1, 80, 30), {6, 9, 0}, {6, 60, 0}}) {
    SelfSkill(2).LogicId = logicId;
    Skill(2).Param = {first, second};
    Start();
    Shoot(2);
    Step(20);
    EXPECT_LT(Y(*hero), 23) << logicId << " " << first;
    EXPECT_GT(Y(*hero), 19);
  }
}

}  // namespace
}  // namespace MavoGame
