/*
 * Checks when the actions of a show take place, when the cast ends and which show is chosen. Shows
 * are mostly built from damage actions, because the calculator writes down the frame of each blow
 * and so makes the timing visible. Times are waits after the action before, not moments counted
 * from the start. The later tests break a cast, kill its units or let it release itself while it
 * is under way.
 */
#include "cardbattle/sim/skill/Casts.h"

namespace {

struct SkillTimelineTest : Casts {
  static std::string Damage(int time) { return R"({"action_type":3,"trigger_time":)" + std::to_string(time) + "}"; }
};

using Steps = std::vector<int>;

}  // namespace

TEST_F(SkillTimelineTest, EachActionWaitsForTheOneBefore) {
  const struct {
    int first, second, third;  // ten-thousandths of a second
    int accelerate;
    bool is_affected;
    // 5000 is 30 frames at 60 a second. An acceleration of 5000 makes the skill half as fast
    // again, so the wait shrinks to 20. In the last case 510 becomes 340, or 2.04 frames; three
    // waits make 6.12, and the third blow still falls in step 6. Even a wait of 0 takes a step of
    // its own.
    Steps steps;
  } cases[] = {{0, 0, 0, 0, true, {1, 2, 3}},
               {0, 166, 167, 0, true, {1, 2, 3}},
               {5000, 5000, 0, 0, true, {30, 60, 61}},
               {5000, 5000, 0, 5000, true, {20, 40, 41}},
               {5000, 5000, 0, 5000, false, {30, 60, 61}},
               {510, 510, 510, 5000, true, {2, 4, 6}}};  // what is left over counts toward the next
  for (const auto& expected : cases) {
    Prepare("duel");
    hero->m_card->m_accelerate_skill = expected.accelerate;
    WriteShow(Damage(expected.first) + "," + Damage(expected.second) + "," + Damage(expected.third));
    RPGBattleSkill* skill = MakeSkill();
    skill->affectedByAccelerate = expected.is_affected;
    Cast(skill);
    Step(100);
    EXPECT_EQ(BlowSteps(), expected.steps) << expected.first << " " << expected.second << " " << expected.accelerate;
  }
}

TEST_F(SkillTimelineTest, DamageBehindTheLastSegmentDoesNothing) {
  const auto cast = Cast(Damage(0) + "," + Damage(0) + "," + Damage(0), 2);
  Step(10);
  EXPECT_EQ(BlowSteps(), Steps({1, 2}));
  // The third action does not count on past the two segments.
  EXPECT_EQ(cast->m_attack_segment, 2);
}

TEST_F(SkillTimelineTest, ACastEndsWithItsAnimationAndItsEffects) {
  // 12100 is 72.6 frames, and the cast ends in step 72. For the bullet the wait, the flight and
  // the delay before damage add up to 25000, or 150 frames, and one more goes to getting ready.
  const struct {
    std::string actions;
    int end;  // the animation alone takes 60 steps
  } cases[] = {
      {Damage(0), 60},
      {Damage(12100), 72},
      {R"({"action_type":2,"trigger_time":10000,"bullet":{"bullet_fly_time":10000,"waiting_time_before_damage":5000}})",
       151},
      {R"({"action_type":2,"trigger_time":12100})", 72},  // actions without their payload keep their place
      {R"({"action_type":5,"trigger_time":12100})", 72},
      {R"({"action_type":99,"trigger_time":12100})", 72}};
  for (const auto& expected : cases) {
    Prepare("duel");
    Cast(expected.actions);
    EXPECT_EQ(StepsToEnd(), expected.end) << expected.actions;
  }
}

TEST_F(SkillTimelineTest, APausedCastStandsStill) {
  const auto cast = Cast(Damage(5000));
  Step(10);
  hero->Pause();
  Step(50);
  hero->Resume();
  Step(50);
  // 30 steps of waiting and the 50 of the pause.
  EXPECT_EQ(BlowSteps(), Steps({80}));
}

TEST_F(SkillTimelineTest, ACastWithoutAShowEndsWithItsAnimation) {
  const std::string empty = R"({"id":"2001-2","action_list":[]})", none;
  for (const std::string& shows : {empty, none}) {
    Prepare("duel");
    WriteShows(shows);
    // Begins after the shows are loaded, so the one error counted comes from the cast.
    LogCapture log;
    Cast(MakeSkill());
    EXPECT_EQ(log.Texts(Engine::LogType::Error).size(), 1u);
    EXPECT_EQ(StepsToEnd(), 60);
  }
}

TEST_F(SkillTimelineTest, BuffsAndTheSkillChooseTheShow) {
  const auto show = [](const std::string& id, int time) {
    return R"({"id":")" + id + R"(","action_list":[)" + Damage(time) + "]}";
  };
  // Every show strikes at a time of its own, so the step of the blow tells which one was played:
  // 170 is 1 frame, 340 is 2, 510 is 3, and so on up to 1190, which is 7.
  WriteShows(show("0-1", 170) + "," + show("2001-2", 340) + "," + show("2001-2-fire", 510) + "," +
             show("2001-2-equip", 680) + "," + show("2001-2-cure-fire", 850) + "," + show("2001-2-fire-double", 1010) +
             "," + show("2001-2-1", 1190));
  struct Writes : BattleRules {
    void HandleBuffOnCastSkillAfter(LogicCharacter*, RPGBattleSkill* skill) override {
      skill->m_temp_skill_player.lock()->skill_show_id_suffix = suffix;
    }
    std::string suffix;
  };
  const auto stepOfBlow = [&](const std::string& ofBuffs, const std::function<void(RPGBattleSkill&)>& change,
                              LogicSkillPlayer::ExtraData data = nullptr) {
    Prepare("duel");
    RPGBattleSkill* skill = MakeSkill();
    if (change) change(*skill);
    // The player is made by hand, because this way the test can pass it the extra data.
    const auto cast = std::make_shared<LogicSkillPlayer>(battle.get());
    cast->Calculator = rules.calculator;
    skill->skill_show_id_suffix = ofBuffs;
    cast->PlaySkill(hero, skill, nullptr, nullptr, std::move(data));
    Step(20);
    return rules.calculator->blows.at(0).frame - 1;
  };
  const auto data = std::make_shared<DisPlaySkillExtraData>();
  data->extra_skill_show_suffix = "double";

  EXPECT_EQ(stepOfBlow("", nullptr), 2);
  EXPECT_EQ(stepOfBlow("fire", nullptr), 3);
  // The suffix of the buffs comes first and that of the extra data after it: "2001-2-fire-double",
  // at 1010.
  EXPECT_EQ(stepOfBlow("fire", nullptr, data), 6);
  EXPECT_EQ(stepOfBlow("ice", nullptr), 1);  // unknown: the show that everybody has
  EXPECT_EQ(stepOfBlow("", [](RPGBattleSkill& skill) { skill.combo_skill_index = 1; }), 7);
  const auto heals = [](RPGBattleSkill& skill) {
    skill.skill_type = EnumRPGBattleSkillType::NormalAttack;
    skill.normal_skill[0]->skill_damage->damage_type = EnumBSMDamageType::Cure;
  };
  // A normal attack that cures puts "cure" in front of the suffix of the buffs.
  EXPECT_EQ(stepOfBlow("fire", heals), 5);
}

// The caster has begun another cast by then.
TEST_F(SkillTimelineTest, NothingOfACastThatBreaksInItsOwnBlowHappensAnyMore) {
  const auto cast = Cast(Damage(5000));  // the wind-up ends in the same step
  int ends = 0;
  cast->AddEndCallBack([&] { ++ends; });
  hero->m_card->m_skill2_add_energy = 100;
  rules.calculator->on_blow = [&] {
    rules.calculator->on_blow = nullptr;
    hero->StopCastCurrentSkill(EnumStopSkillType::ByActiveSkill);
    hero->CastPassiveSkill(MakeSkill(), nullptr);
  };
  Step(31);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(hero->m_card->m_cur_energy, 0);
  // The caster is already winding up for the second cast. Had the first one gone on after its
  // blow, it would have changed his stage or given him energy.
  EXPECT_EQ(hero->m_cur_skill_stage, EnumSkillStage::ForepartAttack);
  Step(30);
  // This energy comes from the second cast, which has now had its own 30 frames.
  EXPECT_EQ(hero->m_card->m_cur_energy, 100);
}

TEST_F(SkillTimelineTest, TwoDeadlyBlowsOfOneFrameBothLand) {
  WriteShows(R"({"id":"2001-2","action_list":[)" + Damage(5000) + R"(]},{"id":"2002-2","action_list":[)" +
             Damage(5000) + "]}");
  LogicCharacter* enemy = Right();
  // The first blow kills the enemy and the second the hero. Each of them is the other's caster, so
  // the second blow comes from a unit that died in the same frame.
  rules.calculator->on_blow = [&] { Kill(rules.calculator->blows.size() == 1 ? enemy : hero); };
  enemy->m_need_stop = true;
  hero->CastPassiveSkill(MakeSkill(), nullptr);
  enemy->CastPassiveSkill(MakeSkill(), nullptr);
  int ends = 0;
  enemy->m_displayer->AddEndCallBack([&] { ++ends; });
  Step(31);
  EXPECT_TRUE(hero->m_card->is_dead && enemy->m_card->is_dead);
  EXPECT_EQ(ends, 1);
}

TEST_F(SkillTimelineTest, ALastingCastLooksForNewTargetsInVain) {
  const auto cast = Cast(Damage(0) + "," + Damage(10000));
  Step(2);
  EXPECT_TRUE(cast->HasTargetNow());
  LogCapture log;
  Kill(Right());
  // Drops what the death itself has logged, so that only the search is counted.
  log.Clear();
  const int questions = rules.calculator->questions;
  // The calculator still names the dead enemy, and the cast has to turn that answer down.
  EXPECT_FALSE(cast->HasTargetNow());
  EXPECT_EQ(rules.calculator->questions, questions + 2);  // one for each segment that is left
  EXPECT_EQ(log.Texts(), std::vector<std::string>(2, "EqualsList"));
}

TEST_F(SkillTimelineTest, ASkillThatCastsItselfTwiceLosesTheBattle) {
  const std::string again = R"({"action_type":10,"trigger_time":0,"release_skill":{"idx":1}})";
  // Each cast releases the same skill twice, the first and only entry of the caster's list, so the
  // number of casts doubles. The battle has to give up instead of growing until the memory is
  // full.
  WriteShow(again + "," + again);
  RPGBattleSkill* skill = MakeSkill();
  hero->m_card->m_skill_list = {skill};
  Cast(skill);
  while (!battle->IsGivenUp() && battle->CurrentFrame() < 1000) Step();
  EXPECT_TRUE(battle->IsGivenUp());
  Step(300);  // a shown battle goes on until everybody rests
}
