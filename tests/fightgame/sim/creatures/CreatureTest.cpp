/*
 * Checks the numbers and states of heroes and monsters, from properties, damage and energy to
 * stuns, levels, death and revival. Most tests change table rows, call Start, act on the hero or a
 * spawned monster and read the value back, at once or after some steps. Damage goes in through
 * Hurt where the exact amount matters, and through a cast skill where cooldowns, bullets or
 * targets do. Expected frame numbers are the stage's own and begin anew with each Start.
 */
#include "fightgame/sim/StageTest.h"

namespace MavoGame {
namespace {

class Creatures : public StageTest {
 protected:
  // Passes the damage straight to OnDamage, so the amount counts as given and the target's defence
  // plays no part.
  static void Hurt(CCreature& target, int32_t damage, CCreature* attacker = nullptr, int32_t skillId = 0) {
    target.OnDamage(damage, attacker, false, skillId, nullptr, false);
  }
};

TEST_F(Creatures, PropertiesAreComputedInFixedPointAndClampedAfterTheHook) {
  Start();
  hero->AddPropPercenet(CREATURE_PROPID_RUNE_ATTACK, 200);
  // Shares are in thousandths and add up before they meet the base of 100. 0.2 has no exact binary
  // form and falls just short, so the result is cut to 119; 200 + 300 make 0.5, which is exact,
  // and give 150.
  EXPECT_EQ(hero->GetPropNum(CREATURE_PROPID_RUNE_ATTACK), 119);
  hero->AddPropPercenet(CREATURE_PROPID_RUNE_ATTACK, 300);
  EXPECT_EQ(hero->GetPropNum(CREATURE_PROPID_RUNE_ATTACK), 150);

  struct : RecordingStageView {
    void RefreshPlayerHP(const CPlayer& player) override { seen = player.GetHP(); }
    int32_t seen = 0;
  } hud;
  const auto other = FightStage::Create(tables, host, hud);
  other->Start(StartRecord({PlayerOf(7)}), {});
  other->MapLoaded();
  CPlayer& player = *other->Players().Get(7);
  player.AddPropNum(CREATURE_PROPID_HPCUR, 500);
  // The hook sees the raw sum, 1000 + 500 = 1500. The cut to the maximum comes after it, so GetHP
  // gives 1000.
  EXPECT_EQ(hud.seen, 1500);
  EXPECT_EQ(player.GetHP(), 1000);
  player.AddPropNum(CREATURE_PROPID_HPCUR, -5000);
  EXPECT_EQ(player.GetHP(), 0);

  hero->SetPropNum(40, 1);
  EXPECT_EQ(hero->GetPropNum(-1), 0);
  EXPECT_THAT(log.Texts(), ElementsAre("SetPropNum  proptype = 40越界", testing::EndsWith("proptype = -1")));
}

TEST_F(Creatures, OnlyOneHeroIsShownAsTheLocalPlayers) {
  Start({PlayerOf(7), PlayerOf(8)});
  EXPECT_EQ(view.creatures.size(), 2);
  EXPECT_EQ(view.localHeroes, 1);
}

TEST_F(Creatures, AStunStopsTheWalkAndKeepsTheSpeed) {
  Start();
  Walk(Vector2d::right);
  Step();
  hero->SetState(State_Faint, true);
  // Set during the stun, the level of 100 leaves the speed at 6; the walk after the stun has it as
  // speed 1.
  hero->SetPropNum(CREATURE_PROPID_MOVESPEEDLEVEL, 100);
  EXPECT_EQ(hero->GetMoveSpeed(), FixedMath::Create(6));
  Step();
  EXPECT_FALSE(hero->IsMoving());

  hero->SetState(State_Faint, false);
  Walk(Vector2d::right);
  Step();
  EXPECT_EQ(hero->GetMoveSpeed(), FixedMath::Create(1));
}

TEST_F(Creatures, AStunOrARootAlsoStopsAWalkThatWentOnThroughASkill) {
  SelfSkill(2).NotForceAction = true;
  for (const DState state : {State_Faint, State_LimitMove}) {
    Start();
    Walk(Vector2d::right);
    Shoot(2);
    Step(2);
    ASSERT_TRUE(hero->IsMoving() && hero->IsCreatureLogicStopped());
    hero->SetState(state, true);
    Step();
    EXPECT_FALSE(hero->IsMoving());
  }
}

TEST_F(Creatures, TheShieldTakesDamageFirstAndTheInvulnerableTakeNone) {
  Start();
  CMonster& monster = Spawn(1, 22, 20);
  monster.SetPropNum(CREATURE_SHIELD, 80);
  Hurt(monster, 50, hero);
  EXPECT_EQ(monster.GetPropNum(CREATURE_SHIELD), 30);
  Hurt(monster, 50, hero);
  EXPECT_EQ(monster.GetHP(), 980);
  monster.SetState(State_Unbreakable, true);
  Hurt(monster, 50, hero);
  monster.HealthIncrement(5, hero);
  // The shield of 80 absorbs all of the first 50, shown as 0, and 30 of the second, so 20 HP are
  // lost. The third hit shows no text, yet healing still works on the invulnerable.
  EXPECT_THAT(ViewOf(monster).texts, ElementsAre("0", "-20", "+5"));
  EXPECT_THAT(ViewOf(monster).damageParts, ElementsAre(0, 0.02f, 0)) << "of its maximum HP";
}

TEST_F(Creatures, ALockedMapKeepsASteeredHeroAtItsFloor) {
  Map().isMasterLockHP = true;
  Start({PlayerOf(7), PlayerOf(8, 1, true)});
  Hurt(*hero, 5000);
  EXPECT_EQ(hero->GetHP(), 49);
  hero->SetHp(10);
  Hurt(*hero, 5);
  // Already below the floor of 49, the hero neither loses HP nor is lifted up to it.
  EXPECT_EQ(hero->GetHP(), 10);
  Hurt(*stage->Players().Get(8), 5000);
  EXPECT_TRUE(stage->Players().Get(8)->IsDie());
}

TEST_F(Creatures, HeroesEarnEnergyAndStealLifeButNotWhenDead) {
  Hero(1).EnergyUnderAttack = 5;
  Skill(kHit).GainEnergyNum = 7;
  Skill(kHit).BloodNum = 50;
  Start();
  CMonster& monster = Spawn(1, 22, 20);
  Hurt(*hero, 100);
  EXPECT_EQ(hero->GetEnergy(), 50);
  Hurt(monster, 31, hero, kHit);
  EXPECT_EQ(hero->GetEnergy(), 57);
  // Half of 31 is 15.5, cut to 15: 900 + 15 = 915.
  EXPECT_EQ(hero->GetHP(), 915);
  hero->KillSelf();
  // A hit that lands after its owner died must not heal him, or he would have HP again.
  Hurt(monster, 31, hero, kHit);
  EXPECT_TRUE(hero->IsDie());

  hero->SetPos({50, 50});
  hero->OnRelive();
  EXPECT_EQ(hero->GetHP(), 1000);
  EXPECT_EQ(hero->GetPos(), Vector2d(20, 20));
}

// The head of a dead hero has gone dark and forgotten it.
TEST_F(Creatures, ARevivedHeroAnnouncesHisEnergyAfterHisHp) {
  struct : RecordingStageView {
    void RefreshPlayerHP(const CPlayer& player) override { notes.push_back(player.IsDie() ? "dead" : "alive"); }
    void RefreshPlayerEnergy(const CPlayer& player) override { notes.push_back(std::to_string(player.GetEnergy())); }
  } hud;
  const auto other = FightStage::Create(tables, host, hud);
  other->Start(StartRecord({PlayerOf(7)}), {});
  other->MapLoaded();
  CPlayer& player = *other->Players().Get(7);
  player.SetPropNum(CREATURE_PROPID_ENERGY, 70);
  player.KillSelf();
  // Drops the notes of the start and the death, so the last two belong to the revival.
  hud.notes.clear();
  player.OnRelive();
  ASSERT_GE(hud.notes.size(), 2u);
  EXPECT_EQ(hud.notes.back(), "70");
  EXPECT_EQ(hud.notes[hud.notes.size() - 2], "alive");
}

TEST(Taunt, ANewAttackerHasToLeadByAFifthAndOldHitsExpire) {
  TauntTable taunts;
  taunts.AddHit(1, 100, 0);
  taunts.AddHit(2, 110, 0);
  EXPECT_EQ(taunts.Current(), 1);
  taunts.AddHit(2, 11, 0);
  // 110 was short of 120, a fifth above 100; 110 + 11 = 121 passes it.
  EXPECT_EQ(taunts.Current(), 2);
  taunts.AddHit(3, 1, 476);
  EXPECT_EQ(taunts.Current(), 2);
  taunts.AddHit(3, 1, 477);
  // Hits from 0 still count at 476 but have expired at 477, which leaves attacker 3 in front with
  // 1 + 1.
  EXPECT_EQ(taunts.Current(), 3);
}

TEST_F(Creatures, APendingCommandIsRetriedWithinItsWindow) {
  Start();
  hero->SetActionTime(150);
  Walk(Vector2d::right);
  // After 150 ms the hero is free while the command still waits, so the walk begins in frame 3.
  // The 300 ms below outlast that wait, and the command lapses.
  EXPECT_THAT(FramesThatChange(10, [&] { return hero->IsMoving(); }), ElementsAre(3));
  Walk(Vector2d::zero);
  Step();

  Start();
  hero->SetActionTime(300);
  Walk(Vector2d::right);
  EXPECT_THAT(FramesThatChange(10, [&] { return hero->IsMoving(); }), IsEmpty());
}

TEST_F(Creatures, ShootingSlowsTheHeroAndAnEmptyMagazineDoesNotFire) {
  Skill(kHit).isEneterShoot = true;
  Skill(kHit).CostBulletNum = 1;
  Data(kHit).CdTime = 0;
  Hero(1).TriggerPassiveCount = {3};
  Impact(5, CImpactLogic::kReload);
  Learn(1, SelfSkill(2).Id, 2);
  Learn(1, SelfSkill(3, 5).Id, 3);
  Start();
  const CMonster& monster = Spawn(1, 22, 20);
  EXPECT_FALSE(hero->PlayPassiveSkill());
  // The command is sent anew before each of five frames, but the magazine holds
  // TriggerPassiveCount bullets, here 3, so frames 4 and 5 bring no hit.
  EXPECT_THAT(FramesThatChange(
                  5, [&] { return monster.GetHP(); }, [&] { Use(kHit, monster); }),
              ElementsAre(1, 2, 3));
  EXPECT_EQ(hero->GetMoveSpeed(), FixedMath::Create(2));
  EXPECT_THAT(FramesThatChange(10, [&] { return hero->GetMoveSpeed(); }), ElementsAre(10));

  EXPECT_TRUE(hero->PlayPassiveSkill());
  hero->PlayReloadBullet();
  Step();
  EXPECT_THAT(host.released, ElementsAre(1, 1, 1, 2, 3));
  EXPECT_EQ(hero->GetBulletNum(), 3);
}

TEST_F(Creatures, ARefusedEnergySkillGivesTheEnergyBack) {
  Learn(1, SelfSkill(2).Id, 1);
  Skill(2).isCostEnergy = true;
  Start();
  // The first round spends all 800. The second comes one frame later, inside the cooldown of a
  // second, so the cast is refused and the 800 come back.
  for (int32_t left : {0, 800}) {
    hero->SetPropNum(CREATURE_PROPID_ENERGY, 800);
    hero->PlayerUseSkillByIndex(1, nullptr);
    Step();
    EXPECT_EQ(hero->GetEnergy(), left);
  }
}

TEST_F(Creatures, LevelsStarsAndAttributeSkillsCountOnce) {
  tables->stars.m_dicData[1].Add(2, std::make_shared<PlayerExtraCsvData>(PlayerExtraCsvData{1, 2, 200, 20, 0}));
  const auto attribute = [&](int32_t id, int32_t slot, CreatureProp property, AttrEffectType type,
                             std::vector<int32_t> values) {
    tables->attributeSkills.m_fileInfoCSV.Add(
        id, std::make_shared<AttrSkillCsvInfo>(AttrSkillCsvInfo{id, property, type, values}));
    Learn(1, id, slot).IsAttrSkill = true;
  };
  attribute(11, 4, CREATURE_PROPID_HPMAXCUR, AttrEffectType::Percent, {0, 0, 500});
  attribute(12, 5, CREATURE_PROPID_DAMAGE_INCREASE, AttrEffectType::Value, {0, 9});
  attribute(13, 6, CREATURE_PROPID_RUNE_ATTACK, AttrEffectType::Value, {1000});
  Learn(1, Skill(2).Id, 1).listOpenNeedActorLv = {2, 9};
  Skill(2).MaxLevel = 3;
  Data(3);
  PlayerData player = PlayerOf(7);
  player.starNum = 2;
  player.skillLv = {3, 2};
  Start({player});
  // (1000 from the level + 200 from the star) × 1.5 = 1800; at level 2 below, (2000 + 200) × 1.5 =
  // 3300.
  EXPECT_EQ(hero->GetHP(), 1800);
  hero->AddPropNum(CREATURE_PROPID_HPCUR, 1);
  EXPECT_EQ(hero->GetHP(), 1800) << "the maximum counts with its bonus";
  EXPECT_EQ(hero->GetSkillLvBySkillId(2), 3);

  hero->HandleLevelChange(2, 1);
  EXPECT_EQ(hero->GetHP(), 3300);
  EXPECT_EQ(hero->GetPropNum(CREATURE_PROPID_DAMAGE_INCREASE), 9);
  EXPECT_EQ(hero->GetPropNum(CREATURE_PROPID_RUNE_ATTACK), 220);
  for (int32_t index : {0, 1, 1}) hero->OnSkillActiveOrUpdate(index);
  EXPECT_EQ(hero->skillGetSkill(2)->mSkillLevel, 2);
  EXPECT_EQ(hero->GetPropNum(CREATURE_PROPID_HEROCOMBAT_SKILLVALUE), 0);
}

TEST_F(Creatures, ABodyLeavesAfterItsTime) {
  Monster(1).ShowInMipMap = true;
  Start();
  CMonster& monster = Spawn(1, 22, 20);
  Hurt(monster, 5000);
  // This blow hits a body, which must not count as another death.
  Hurt(monster, 5000);
  EXPECT_EQ(host.deaths, 1);
  EXPECT_THAT(FramesThatChange(20, [&] { return monster.IsOnMap(); }), ElementsAre(16));
  EXPECT_EQ(host.Raised(FG_GameEvent::MiniMapInfo).size(), 2u);
}

TEST_F(Creatures, AMonsterWithALimitedTimeDiesWhenThatIsUp) {
  Start();
  CMonster& monster = Spawn(1, 40, 40);
  monster.mCheckNearDis = 1;
  monster.mDelayDieFrameMs = 10 * kFrameMs;
  const auto state = [&] { return std::pair(monster.IsDie(), monster.IsOnMap()); };
  // Death comes in the tenth frame, and the body stays 16 more for its DieLeaveTime of 1000 ms.
  EXPECT_THAT(FramesThatChange(40, state), ElementsAre(10, 26));
  EXPECT_EQ(host.deaths, 1);
}

TEST_F(Creatures, MonstersThatBlowEachOtherUpDieOnce) {
  SelfSkill(2, kHit).TargetingLogic = Target_AeAroundSelf;
  Skill(2).TargetingSelfCamp = Skill(2).CanBeStopBySkill = true;
  Skill(2).Radius = 2;
  Data(2).CdTime = 0;
  Monster(1).DieSkill = 2;
  Monster(1).Attack = 5000;
  Start();
  for (double x : {40, 42, 44, 50}) Spawn(1, x, 40);
  // The whole chain runs inside this call: the blast at 40 reaches 42, just within the radius of
  // 2, and that one reaches 44. The dead do not cast again, and the monster at 50 is 6 from the
  // nearest blast and survives.
  stage->Monsters().Get(1)->KillSelf();
  EXPECT_EQ(host.deaths, 3);
  EXPECT_THAT(host.released, ElementsAre(2, 2, 2));
  for (int64_t uid : {1, 2, 3}) EXPECT_TRUE(stage->Monsters().Get(uid)->IsDie());
}

TEST_F(Creatures, MonstersScaleWithTheDifficultyAndGrowWithTime) {
  mapId = 101;
  Map();
  Shot(1, ConditionalTypeId::WaitTrigger);
  auto levels = std::make_shared<PassLevelData>();
  levels->dicPassLevel.Add(1, std::make_shared<PassLevel>(PassLevel{1.5f, 10, 1}));
  tables->passLevels.m_dicData.Add(1, levels);
  Monster(1).lMaxHp = 101;
  Monster(1).BossFightSec = 200;
  Monster(1).BossFightAtk = 500;
  Start();
  const CMonster& monster = Spawn(1, 40, 40);
  // 101 × 1.5 = 151.5, cut to 151.
  EXPECT_EQ(monster.GetHP(), 151);
  EXPECT_THAT(FramesThatChange(10, [&] { return monster.GetPropNum(CREATURE_PROPID_RUNE_ATTACK); }), ElementsAre(4));
  EXPECT_EQ(monster.GetPropNum(CREATURE_PROPID_RUNE_ATTACK), 150);

  // Difficulty 2 has no row, so the next monster keeps the table's 101 HP unscaled and a line is
  // logged.
  stage->Map().m_NormalId = 2;
  EXPECT_EQ(Spawn(1, 40, 40).GetHP(), 101);
  EXPECT_EQ(Logged("野外战斗不存在难度2"), 1);
}

TEST_F(Creatures, ALevelChangeKeepsWhatABuffAdds) {
  Impact(9, CImpactLogic::kProperty, {CREATURE_PROPID_RUNE_ATTACK, 40}, 1000);
  SelfSkill(2, 9);
  Start();
  Shoot(2);
  Step(3);
  ASSERT_EQ(hero->GetPropNum(CREATURE_PROPID_RUNE_ATTACK), 140);
  hero->HandleLevelChange(2, 1);
  // The buff's 40 stays apart from the level's attack: 200 + 40 = 240, and when the buff ends 200
  // are left, not 100 or 160.
  EXPECT_EQ(hero->GetPropNum(CREATURE_PROPID_RUNE_ATTACK), 240);
  Step(20);
  EXPECT_EQ(hero->GetPropNum(CREATURE_PROPID_RUNE_ATTACK), 200);
}

}  // namespace
}  // namespace MavoGame
