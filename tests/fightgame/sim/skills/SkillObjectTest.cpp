/*
 * Drives skill objects through a whole stage: straight and homing projectiles, delayed points,
 * curves and a barrier, watched through monster health, the number of live objects and the
 * recorded view. A test edits the table rows first, then calls Start, spawns monsters, casts and
 * steps. The frame numbers it expects count from the start of the stage, not from the call that
 * watches them, and a frame is 63 ms.
 */
#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/skills/SkillObjects.h"

namespace MavoGame {
namespace {

class FlyingSkills : public StageTest {
 protected:
  std::vector<int32_t> FramesThatChangeTheCount(int frames) {
    return FramesThatChange(frames, [&] { return stage->SkillObjects().All().Count(); });
  }
  std::vector<int32_t> FramesThatHurt(const CMonster& monster, int frames) {
    return FramesThatChange(frames, [&] { return monster.GetHP(); });
  }
};

// The wait of 126 ms takes two frames. Then the projectile gains 16 * 0.063, about 1.008 units a
// frame, so frame 6 brings it to y 24.03, less than a unit from the first monster. The count drops
// one frame after the hit.
TEST_F(FlyingSkills, AProjectileWaitsFliesThroughWallsAndIsSpentOnTheFirstEnemy) {
  Flight(kHit, 16).startTime = 126;
  Block(20, 22);
  Start();
  const CMonster &first = Spawn(1, 20, 25), &second = Spawn(1, 20, 27);
  Shoot(kHit);
  Step(2);
  EXPECT_EQ(Y(*stage->SkillObjects().Get(1)), 20);
  EXPECT_EQ(view.casts[0]->Count(CmdFspEnum::eDynamicEffect), 0);
  EXPECT_THAT(FramesThatHurt(first, 4), ElementsAre(6));
  EXPECT_EQ(view.casts[0]->Count(CmdFspEnum::eDynamicEffect), 1);
  EXPECT_EQ(view.casts[0]->pos.y, 1);
  EXPECT_THAT(FramesThatChangeTheCount(10), ElementsAre(7));
  EXPECT_EQ(second.GetHP(), 1000);
}

TEST_F(FlyingSkills, AProjectileStaysAfterItsFlight) {
  SkillShowStepCsvData& step = Flight(kHit, 16);
  step.endTime = 500;
  step.stayTime = 200;
  Start();
  Shoot(kHit);
  Step();
  // Share keeps the object alive after the stage has dropped it, so its last position can still be
  // read. Seven frames of flight give 20 + 7 * 1.008 = 27.06, and 500 + 200 ms run out in frame
  // 12.
  const auto projectile = Share(*stage->SkillObjects().Get(1));
  EXPECT_THAT(FramesThatChangeTheCount(20), ElementsAre(12));
  EXPECT_NEAR(Y(*projectile), 27, 0.1);
}

TEST_F(FlyingSkills, EachStepMakesAProjectileAtItsAngle) {
  for (float angle : {0, 90}) Flight(kHit, 16).vAngle.y = angle;
  Show(kHit).showType = eSkillShowType::MultiBullet;
  Start();
  const CMonster &ahead = Spawn(1, 20, 25), &right = Spawn(1, 25, 20);
  Shoot(kHit);
  Step(10);
  EXPECT_EQ(ahead.GetHP(), 941);
  EXPECT_EQ(right.GetHP(), 941);
  EXPECT_EQ(view.casts[0]->Count(CmdFspEnum::eDynamicEffect), 2);
  EXPECT_EQ(view.casts[0]->Count(CmdFspEnum::eMtBaseDestory), 0);
}

TEST_F(FlyingSkills, AHomingProjectileTurnsToItsTarget) {
  Flight(kHit, 16);
  Skill(kHit).IsFlyReach = true;
  Start();
  const CMonster &target = Spawn(1, 30, 20), &between = Spawn(1, 24, 20);
  // Aimed left, away from both monsters, so only homing can bring it to x 30.
  hero->SendSkill(kHit, hero->GetPos(), Vector2d::left, &target);
  EXPECT_THAT(FramesThatHurt(target, 20), ElementsAre(9));
  EXPECT_EQ(between.GetHP(), 1000);
}

TEST_F(FlyingSkills, ADelayedPointGoesOffAgainWhileItsChannelLasts) {
  SkillCsvInfo& skill = Skill(kHit);
  skill.isFlySub = skill.isFlyDelaySub = true;
  skill.DelayTime = 300;
  skill.ChargesOrInterval = 200;
  Data(kHit).ChannelTime = 600;
  Start();
  const CMonster& monster = Spawn(1, 40, 40);
  Use(kHit, monster);
  // The 300 ms are up in frame 5, at 315 ms. The next 200 count from there, to 515, which makes
  // frame 9. A third hit would fall at 767 ms, past the channel's 600.
  EXPECT_THAT(FramesThatHurt(monster, 30), ElementsAre(5, 9));
  EXPECT_THAT(FramesThatChangeTheCount(10), ElementsAre(32));
}

TEST_F(FlyingSkills, EveryCurveHasAUidOfItsOwnAndTheThirdLandsOnTheAim) {
  for (int step = 0; step < 4; ++step) Flight(kHit, 0);
  Skill(kHit).isFlyDelaySub = true;
  Show(kHit).showType = eSkillShowType::Curve;
  Start();
  hero->SendSkill(kHit, {40, 40}, Vector2d::up, nullptr);
  Step();
  std::vector<Vector2d> places;
  for (const auto& [uid, point] : stage->SkillObjects().All()) places.push_back(point->GetPos());
  EXPECT_THAT(places, ElementsAre(Vector2d(37, 40), Vector2d(38, 41), Vector2d(40, 40), Vector2d(40, 39)));
  EXPECT_EQ(view.effects.size(), 4u);
  stage->Release();
  EXPECT_THAT(view.effects, IsEmpty());
}

TEST_F(FlyingSkills, ABarrierHitsEnemiesInItAndBlocksUntilItsEnd) {
  Flight(kHit, 0).endTime = 500;
  Skill(kHit).isBarrierSkill = true;
  Skill(kHit).MaxRange = 10;
  Start({PlayerOf(7), PlayerOf(8)});
  CPlayer& other = *stage->Players().Get(8);
  other.SetPos({20, 24});
  const CMonster &inside = Spawn(1, 20.5, 30), &outside = Spawn(1, 22, 25);
  Shoot(kHit);
  // The cell is closed in frame 1 and open again in frame 8, the first to pass 500 ms (8 * 63 =
  // 504).
  EXPECT_THAT(FramesThatChange(20, [&] { return stage->Map().IsCanGo({20, 26}); }), ElementsAre(1, 8));
  EXPECT_EQ(inside.GetHP(), 941);
  EXPECT_EQ(outside.GetHP(), 1000);
  EXPECT_EQ(other.GetHP(), 1000);
}

TEST_F(FlyingSkills, AProjectileWhoseOwnerHasLeftHurtsNobody) {
  Flight(kHit, 16);
  Start();
  CMonster& shooter = Spawn(1, 20, 30);
  shooter.PushCommand(CmdFspLogicSendSkill(kHit, nullptr, shooter.GetPos(), Vector2d::down));
  Step();
  EXPECT_EQ(stage->SkillObjects().GetEnemySkillObj(*hero).size(), 1u);
  // The projectile is still under way here. The 30 frames below would be ample for its 10 units to
  // the hero.
  stage->Map().Leave(&shooter);
  EXPECT_THAT(stage->SkillObjects().GetEnemySkillObj(*hero), IsEmpty());
  Step(30);
  EXPECT_EQ(hero->GetHP(), 1000);
}

}  // namespace
}  // namespace MavoGame
