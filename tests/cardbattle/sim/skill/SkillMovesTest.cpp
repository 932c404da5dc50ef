/*
 * Checks where moves, bumps and teleports leave the units, and that a cast runs alike with and
 * without a view. Most cases set up the field anew, play a short show and compare x coordinates,
 * chosen so that the mean of the enemies, of the targets and of the caster's side all differ. The
 * last tests plug in a view before the battle is prepared and look at what it was told.
 */
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "cardbattle/sim/skill/Casts.h"

namespace {

std::string Move(const std::string& fields) {
  // A move of 1000 ten-thousandths takes 6 frames, so the 50 steps of the tables below leave time
  // for several.
  return R"({"action_type":6,"move":{"time":1000,)" + fields + "}}";
}
std::string Effect(const std::string& fields) {
  return R"({"action_type":1,"effect":{"id":"e",)" + fields + "}}";
}

// The caster stands at 0, the enemies at 1, 2, 4, 4.5 and 4.5.
struct SkillMovesTest : Casts {
  SkillMovesTest() { Prepare(false); }
  void Prepare(bool is_shown) {
    Casts::Prepare("two_waves", is_shown);
    const fp places[] = {fp(1), fp(2), fp(4), fp(4) + fp::half, fp(4) + fp::half};
    for (int i = 0; i < 5; ++i) Right(i)->SetPosition({places[i], fp::_0, fp::_0});
    for (int i = 1; i < 5; ++i) Left(i)->SetPosition(At(-i));
    hero->m_card->mFaceDir = Vector3Fix::right;
    // The targets stand at 1, 2 and 4. Their mean is 7/3, that of all enemies 16/5 = 3.2 and that
    // of the caster's own side -2.
    rules.calculator->targets = {Right(0), Right(1), Right(2)};
  }
  static double X(const LogicCharacter* unit) { return unit->GetPosition().x.AsDouble(); }
};

}  // namespace

TEST_F(SkillMovesTest, TheCasterMovesToManyPlaces) {
  // Distances are in ten-thousandths too: 5000 beyond the first target at 1 gives 1.5, and 10000
  // ahead of the caster at 0 gives 1. An effect name that was never loaded leaves him at 0. An
  // effect loaded on three targets leads to the last of them, at 4.
  const struct {
    std::string actions;
    double x;
  } cases[] = {
      {Move(R"("target_type":0)"), 1},
      {Move(R"("target_type":0,"end_pos_target_distance":5000)"), 1.5},
      {Move(R"("target_type":0,"end_pos_target_distance":5000,"is_face_target":true)"), 1.5},
      {Move(R"("target_type":0,"skill_segement_target_mount_point":"head")"), 1},
      {Move(R"("target_type":2,"end_pos_target_distance":10000)"), 1},
      {Move(R"("target_type":5,"end_pos_target_distance":10000)"), 1},
      {Move(R"("target_type":6)"), 3.2},
      {Move(R"("target_type":1,"effect_name":"none")"), 0},
      {Effect(R"("fileName":"a","loaded_location":0)") + "," + Move(R"("target_type":1,"effect_name":"a")"), 4},
      {Effect(R"("fileName":"a","loaded_location":1)") + "," + Move(R"("target_type":1,"effect_name":"a")"), 0},
      {Effect(R"("fileName":"a","loaded_location":2)") + "," + Move(R"("target_type":1,"effect_name":"a")"), -2},
      {Effect(R"("fileName":"a","loaded_location":3)") + "," + Move(R"("target_type":1,"effect_name":"a")"), 3.2},
      {Effect(R"("fileName":"a","loaded_location":6)") + "," +
           Effect(R"("fileName":"b","loaded_location":4,)"
                  R"("mount_effect_name":"a")") +
           "," + Move(R"("target_type":1,"effect_name":"b")"),
       7.0 / 3},
      // An effect is carried to the target, then the caster follows it.
      {Effect(R"("fileName":"a","loaded_location":1)") + "," +
           Move(R"("shifter_type":3,"effect_name":"a","target_type":0)") +
           R"(,{"action_type":0,"trigger_time":2000},)" + Move(R"("target_type":1,"effect_name":"a")"),
       1},
      // There and back.
      {Move(R"("target_type":0)") + R"(,{"action_type":0,"trigger_time":2000},)" + Move(R"("target_type":3)"), 0}};
  for (const auto& expected : cases) {
    // The case before has moved the caster, so each one needs a fresh field.
    Prepare(false);
    Cast(expected.actions);
    Step(50);
    EXPECT_NEAR(X(hero), expected.x, 0.01) << expected.actions;
  }
}

TEST_F(SkillMovesTest, OthersAreMovedToo) {
  // In the first case the meeting point is built step by step: halfway from 1 to 2 is 1.5, and
  // halfway from there to 4 is 2.75. The plain mean would be 2.33. In the second a range of 2.5
  // around the caster takes in the enemies at 1 and 2 but leaves the one at 4.
  const struct {
    std::string actions;
    std::vector<double> x;  // of the enemies
  } cases[] = {
      {Move(R"("shifter_type":5,"target_type":4)"), {2.75, 2.75, 2.75, 4.5, 4.5}},  // halfway to each further one
      {Move(R"("shifter_type":4,"shifter_in_target_range":25000,"target_type":2)"), {0, 0, 4, 4.5, 4.5}},
      {R"({"action_type":3},)" + Move(R"("shifter_type":2,"target_type":2)"), {0, 0, 0, 4.5, 4.5}},
      {Move(R"("shifter_type":2,"target_type":2)"), {1, 2, 4, 4.5, 4.5}}};  // nobody has been struck yet
  for (const auto& expected : cases) {
    Prepare(false);
    LogCapture log;
    Cast(expected.actions);
    Step(50);
    for (int i = 0; i < 5; ++i) EXPECT_NEAR(X(Right(i)), expected.x[i], 0.01) << expected.actions << i;
  }
}

// -- Bumps

namespace {

// The run is due after 36 frames, which leaves the tests time to change something before it.
const std::string kBump = R"({"action_type":5,"trigger_time":6000,"bump":{"firstTeleportToSameLine":true}})";

}  // namespace

TEST_F(SkillMovesTest, ABumpStrikesAndPushes) {
  Right()->SetPosition(At(1, 1));
  rules.calculator->targets = {Right()};
  const auto cast = Cast(kBump);
  Step(35);
  // Still before the run, yet the caster has already been put on the target's line, z = 1.
  EXPECT_EQ(hero->GetPosition(), At(0, 1));
  EXPECT_GT(StepsToEnd(), 60 - 1);
  EXPECT_EQ(rules.calculator->blows.size(), 1u);
  EXPECT_NEAR(X(hero), 2.5, 0.1);
  Step(20);
  // The push has carried the target half a unit, from 1 to 1.5.
  EXPECT_NEAR(X(Right()), 1.5, 0.01);
  EXPECT_EQ(cast->m_skill->normal_skill[0]->bump_target, Right());
  EXPECT_FALSE(Right()->m_card->is_force_moving);
}

TEST_F(SkillMovesTest, ACastEndsWhateverHappensToItsBump) {
  const struct {
    const char* name;
    std::function<void()> before, after;  // the run has begun
    size_t blows;
  } cases[] = {
      {"nothing", nullptr, nullptr, 1},
      {"a boss", [this] { hero->m_card->is_boss = true; }, nullptr, 1},
      {"held", [this] { hero->m_card->round_buff_impact.m_cant_move = true; }, nullptr, 1},
      {"no target", [this] { rules.calculator->targets.clear(); }, nullptr, 0},
      {"interrupted", nullptr, [this] { hero->Interrupt(); }, 0},
      {"sent away", nullptr, [this] { hero->Move(At(-1), fp::_1, EnumLogicMovePathType::Linear); }, 0},
  };
  for (const auto& expected : cases) {
    Prepare(false);
    // The enemy at 4 is far enough away that in step 38 the run has begun but has not struck yet.
    // That is why the cases that disturb it there expect no blow.
    rules.calculator->targets = {Right(2)};
    Cast(kBump);
    if (expected.before) expected.before();
    Step(38);
    if (expected.after) expected.after();
    // A bump that never reported its end would leave the caster in his skill for good, and the
    // result would be -1.
    EXPECT_NE(StepsToEnd(), -1) << expected.name;
    EXPECT_EQ(rules.calculator->blows.size(), expected.blows) << expected.name;
  }
}

// -- Teleports

TEST_F(SkillMovesTest, ATeleportLeadsBehindTheTargetAndBack) {
  const auto teleport = [](const std::string& fields) {
    return R"({"action_type":11,"teleport":{"disappear_time":1010,)" + fields + "}}";
  };
  // The target at 1 looks left, so half a unit behind it is 1.5, and the caster arrives looking
  // the same way.
  Right()->SetFaceDir(EnumTarget::TargetLeft);
  Cast(teleport(R"("teleport_place":1,"distance_from_target":5000)") + R"(,{"action_type":0,"trigger_time":5000},)" +
       teleport(R"("target_type":1)"));
  Step(5);
  EXPECT_TRUE(hero->m_card->is_teleporting);
  Step(5);
  EXPECT_FALSE(hero->m_card->is_teleporting);
  EXPECT_EQ(X(hero), 1.5);
  EXPECT_EQ(hero->m_cur_target_dir, EnumTarget::TargetLeft);
  Step(40);
  // The second teleport, due 30 frames after the first action, leads back to where the cast began.
  EXPECT_EQ(X(hero), 0);
}

TEST_F(SkillMovesTest, ATeleportAfterTheLastHitDoesNotHideTheCaster) {
  struct View : NullBattleView {
    void Play(LogicCharacter*, UnitCue cue) override {
      if (cue == UnitCue::TeleportBefore) is_hidden = true;
      if (cue == UnitCue::TeleportAfter || cue == UnitCue::TeleportBreak) is_hidden = false;
    }
    bool is_hidden = false;
    ScopedPort<BattleView> plug{this};
  };
  // 1010 lasts 6 frames, so the caster arrives. 90000 lasts 540, more than the 300 steps below, so
  // there the end of the cast has to bring him back into view.
  for (const char* disappear_time : {"1010", "90000"}) {  // it arrives, or the cast is over before that
    View view;
    Prepare(true);
    Cast(R"({"action_type":3},{"action_type":11,"teleport":{"disappear_time":)" + std::string(disappear_time) + "}}",
         1);
    Step(4);
    EXPECT_TRUE(view.is_hidden) << disappear_time;
    Step(300);
    EXPECT_FALSE(view.is_hidden) << disappear_time;
    // The battle state keeps its mark in both cases; only the picture is put right.
    EXPECT_TRUE(hero->m_card->is_teleporting) << disappear_time;
    // The battle has to go before the view of this round, which is destroyed at the end of the
    // loop body.
    battle.reset();
  }
}

// -- With and without a picture

TEST_F(SkillMovesTest, ACastIsTheSameShownAndHidden) {
  const std::string effect = R"("id":"e","fileName":"a")";
  // Effects, moves, bullets, a teleport and a bump follow one another, and later moves refer to
  // effects loaded earlier. A position that depended on the picture would show up in the hashes.
  const std::string actions =
      Effect(R"("fileName":"a","loaded_location":8)") + "," + Effect(R"("fileName":"b","loaded_location":6)") + "," +
      Effect(R"("fileName":"c","loaded_location":5)") + "," +
      Move(R"("shifter_type":3,"effect_name":"a","target_type":0,"track_type":2,"is_face_target":true)") + "," +
      R"({"action_type":4,"effect":{"loaded_location":7,)" + effect + "}}," +
      Move(R"("target_type":1,"effect_name":"a","is_face_target":true)") + "," +
      R"({"action_type":3,"effect":{"loaded_location":0,)" + effect + "}}," +
      R"({"action_type":2,"bullet":{"target_type":3,"ejection_count":2,"bullet_fly_time":1000,"is_turn":true,)" +
      R"("turn_time":500,"waiting_time_after_fly":100,"bullet_effect":{"loaded_location":0,)" + effect +
      R"(},"bullet_delete_effect":{)" + effect + "}}}," +
      R"({"action_type":2,"bullet":{"is_penetrate":1,"penetratation_count":2,"is_reentry":true,)" +
      R"("bullet_fly_time":5000,"bullet_effect":{"loaded_location":1,)" + effect + "}}}," +
      R"({"action_type":11,"teleport":{"teleport_before_effect":{"loaded_location":0,)" + effect + "}}}," +
      R"({"action_type":12},{"action_type":5,"bump":{"followBumpedTarget":true}},)" +
      Move(R"("target_type":0,"skill_segement_target_mount_point":"head")");
  const auto play = [&](bool is_shown) {
    Prepare(is_shown);
    // With random targets a question that is asked only when shown would shift the generator, and
    // the two runs would part.
    rules.calculator->is_random = true;
    Cast(actions, 20);
    std::vector<uint64_t> hashes;
    for (int i = 0; i < 200; ++i) {
      Step();
      // Taken after each step, so a difference that evens out later is caught as well.
      hashes.push_back(HashState(*battle));
    }
    return std::pair(rules.calculator->questions, hashes);
  };
  RecordingView view;
  const auto shown = play(true);
  // These counts prove that the shown run really drew something; otherwise two equal runs would
  // say little.
  EXPECT_EQ(view.Count("DisplayEffect"), 7);
  EXPECT_GT(view.Count("FlyBullet"), 2);
  EXPECT_GT(view.Count("SetPosition"), 2);
  const size_t operations = view.operations.size();
  EXPECT_EQ(shown, play(false));
  // The view stays plugged in during the hidden run and may hear next to nothing of it.
  EXPECT_LT(view.operations.size(), operations + 10);
}
