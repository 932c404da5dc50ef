/*
 * Follows bullets from the shot to their blows, first those that fly to a target and hop on, then
 * those that pass through a line of enemies. The tests compare the steps of the blows, the segment
 * that each one used and, for the second kind, the units hit. A flight to a target outlives a
 * broken cast, whereas a penetrating bullet ends with its cast unless it is shot in the very frame
 * of the break.
 */
#include "cardbattle/sim/skill/Casts.h"

namespace {

struct SkillBulletsTest : Casts {
  static std::string Bullet(const std::string& fields) {
    // 1010 ten-thousandths of a second are 6.06 frames at 60 a second.
    return R"({"action_type":2,"bullet":{"bullet_fly_time":1010,)" + fields + "}}";
  }
  std::vector<int> Segments() const {
    std::vector<int> segments;
    for (const auto& blow : rules.calculator->blows) segments.push_back(blow.segment);
    return segments;
  }
};

using Numbers = std::vector<int>;

}  // namespace

// Each flight takes 6 frames, and one more to get ready.
TEST_F(SkillBulletsTest, HopFromTargetToTarget) {
  Cast(Bullet(R"("target_type":3,"ejection_count":2)"));
  Step(100);
  // The shot falls in step 1 and lands 7 steps later, and each of the two hops adds 7 more.
  EXPECT_EQ(BlowSteps(), Numbers({8, 15, 22}));
  EXPECT_EQ(Segments(), Numbers({0, 1, 2}));
}

TEST_F(SkillBulletsTest, EveryArrivalStartsAHop) {
  const struct {
    std::string fields;
    int targets, segments;
    // In the first case two bullets strike with segment 0. The first arrival hops to both targets
    // with segment 1, the second with segment 2, which makes six blows. With a single segment
    // there is none left for a hop, so the second case stops at two.
    Numbers struck;
  } cases[] = {{R"("target_type":3,"ejection_count":1)", 2, 5, {0, 0, 1, 1, 2, 2}},
               {R"("target_type":3,"ejection_count":1)", 2, 1, {0, 0}},
               {R"("target_type":1,"ejection_count":0)", 2, 3, {0, 0}},
               {R"("target_type":4,"ejection_count":0)", 1, 3, {0}},
               {R"("target_type":0,"ejection_count":3)", 1, 3, {}},
               {R"("target_type":3,"ejection_count":2,"cant_damage":true)", 1, 3, {}}};
  for (const auto& expected : cases) {
    Prepare("two_waves");
    // The same enemy is listed as often as needed: each entry gets a bullet of its own.
    rules.calculator->targets.assign(expected.targets, Right());
    Cast(Bullet(expected.fields), expected.segments);
    Step(60);
    EXPECT_EQ(Segments(), expected.struck) << expected.fields << expected.segments;
  }
}

TEST_F(SkillBulletsTest, FlyOnWhenTheCastIsBroken) {
  Cast(Bullet(R"("target_type":3,"waiting_time_before_damage":1010)"));
  Step(3);
  hero->StopCastCurrentSkill(EnumStopSkillType::ByForce);
  Step(20);
  // Landing in step 8 plus 6 frames of waiting. The break in step 3 came in mid-flight.
  EXPECT_EQ(BlowSteps(), Numbers({14}));
}

TEST_F(SkillBulletsTest, HopsWithoutEndDoNotFillTheMemory) {
  // Two targets make two flights of every arrival, so without a bound the number would double
  // every 7 steps, some 57 times in 400.
  rules.calculator->targets = {Right(), Right()};
  LogCapture log;
  Cast(Bullet(R"("target_type":3,"ejection_count":-1)"));
  Step(400);
  EXPECT_GT(rules.calculator->blows.size(), 1000u);
  EXPECT_LT(rules.calculator->blows.size(), 4000u);
  // Reaching the bound is reported once, not for each hop that is refused.
  EXPECT_EQ(log.Texts(Engine::LogType::Error).size(), 1u);
}

// -- Through the enemy line

namespace {

struct PenetratingBulletTest : SkillBulletsTest {
  PenetratingBulletTest() { Prepare("two_waves"); }
  void Prepare(const std::string& name) {
    SkillBulletsTest::Prepare(name);
    // Enemies 0 to 3 stand at 2, 4, 6 and 8 and the last one at -3, behind the caster at 0. In
    // `hit` they appear by m_pos, as 1 to 5.
    for (int i = 0; i < 4; ++i) Right(i)->SetPosition(At(2 * i + 2));
    Right(4)->SetPosition(At(-3));
  }
  // Ten units in 60 frames, from the first step of the cast on.
  void Shoot(const std::string& fields, int segments = 9) {
    Cast(R"({"action_type":2,"bullet":{"bullet_fly_time":10000,"is_penetrate":1,)" + fields + "}}", segments);
    rules.calculator->on_blow = [this] {
      // The calculator names the same target whatever the bullet meets, so the unit really struck
      // is read from the battle data.
      hit.push_back(battle->m_battle_data.CurrentSkillSegmentTarget->m_card->m_pos);
    };
    Step(120);
  }
  Numbers hit;
};

}  // namespace

TEST_F(PenetratingBulletTest, HitsEverybodyOnItsWayOnce) {
  // He stands at 6 with m_pos 3, the number that is missing below.
  Right(2)->m_card->is_dead = true;
  Shoot(R"("penetratation_count":-1)");
  EXPECT_EQ(hit, Numbers({5, 1, 2, 4}));  // whoever stands behind its start comes first
  EXPECT_EQ(Segments(), Numbers({0, 0, 0, 0}));
  const Numbers steps = BlowSteps();
  EXPECT_EQ(steps[0], 2);
  EXPECT_EQ(steps[2] - steps[1], 12);  // two units further
}

TEST_F(PenetratingBulletTest, HitsThemAgainOnItsWayBack) {
  Shoot(R"("penetratation_count":-1,"is_reentry":true)");
  // The unit behind the start is struck once only; the way back adds just the four in front.
  EXPECT_EQ(hit, Numbers({5, 1, 2, 3, 4, 4, 3, 2, 1}));
}

TEST_F(PenetratingBulletTest, CountsItsHits) {
  const struct {
    std::string fields;
    Numbers hit, segments;
  } cases[] = {{R"("penetratation_count":2)", {5, 1}, {0, 1}},
               {R"("penetratation_count":0)", {5, 1, 2, 3, 4}, {0, 0, 0, 0, 0}},
               {R"("penetratation_count":0,"penetrate_end_destroy":true)", {5}, {0}},
               {R"("penetratation_count":9)", {5, 1, 2}, {0, 1, 2}}};  // the skill has three segments
  for (const auto& expected : cases) {
    Prepare("two_waves");
    hit.clear();
    Shoot(expected.fields, 3);
    EXPECT_EQ(hit, expected.hit) << expected.fields;
    EXPECT_EQ(Segments(), expected.segments) << expected.fields;
  }
}

TEST_F(PenetratingBulletTest, FliesPastItsTarget) {
  Shoot(R"("penetratation_count":-1,"target_type":1,"routine_list":[1],"target_over_move_distance":25000)");
  // The target stands at 2 and the bullet flies 2.5 further, to 4.5. That takes in the unit at 4
  // but not the one at 6.
  EXPECT_EQ(hit, Numbers({5, 1, 2}));
}

TEST_F(PenetratingBulletTest, EndsWithItsCast) {
  rules.calculator->on_blow = [this] { hero->StopCastCurrentSkill(EnumStopSkillType::ByForce); };
  Cast(R"({"action_type":2,"bullet":{"bullet_fly_time":10000,"is_penetrate":1,"penetratation_count":-1}})");
  Step(100);
  EXPECT_EQ(rules.calculator->blows.size(), 1u);
}

TEST_F(PenetratingBulletTest, TheCharmedShootTheirOwnSide) {
  hero->m_card->round_buff_impact.is_charmed_mute = 1;
  for (int i = 1; i < 5; ++i) Left(i)->SetPosition(At(i));
  Shoot(R"("penetratation_count":-1)");
  // The caster at 0 is struck first, then his comrades at 1 to 4. The enemies are still in the
  // way; had they been hit, 5 would lead the list.
  EXPECT_EQ(hit, Numbers({1, 2, 3, 4, 5}));
  EXPECT_TRUE(hero->m_card->is_player);
}

// The action that is due when a cast is broken still happens. Its bullet belongs to nobody then.
TEST_F(PenetratingBulletTest, FliesOnWhenItIsShotInTheFrameOfTheBreak) {
  const std::string fields = R"("is_penetrate":1,"penetratation_count":-1,"is_reentry":true)";
  std::weak_ptr<LogicSkillPlayer> cast = Cast(R"({"action_type":3,"trigger_time":1010},)" + Bullet(fields));
  Step(6);
  // Drops the blow of the damage action, so that only the bullet's hits are counted.
  rules.calculator->blows.clear();
  battle->mLogicFrameTimer->DelayFrame(0, [this] { hero->StopCastCurrentSkill(EnumStopSkillType::ByForce); });
  Step();
  EXPECT_FALSE(hero->IsPlayingSkill());
  Step(30);
  // Five on the way out and four on the way back, as for a bullet whose cast goes on.
  EXPECT_EQ(rules.calculator->blows.size(), 9u);
  EXPECT_TRUE(cast.expired());
}
