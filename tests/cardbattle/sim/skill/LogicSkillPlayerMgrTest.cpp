/*
 * Checks how long the manager keeps a cast, whom it tells of the end and what stopping or
 * disabling damage does. Display goes straight to the manager and collects its notices in a
 * string, while Cast goes through the caster. Players are mostly held by weak_ptr, because a
 * shared one would keep alive the very object whose departure is tested.
 */
#include "cardbattle/sim/skill/Casts.h"

namespace {

struct LogicSkillPlayerMgrTest : Casts {
  const std::string damage = R"({"action_type":3})", release = R"({"action_type":9})";

  std::shared_ptr<LogicSkillPlayer> Display(RPGBattleSkill* skill) {
    const auto note = [this](const char* what) { return [this, what](bool) { notices += what; }; };
    return battle->mSkillPlayerMgr->DisplaySkill(hero, skill, note("end "), note("next "), nullptr);
  }
  std::string notices;
  LogCapture log;  // the caster is told of wind-ups that it has not begun itself
};

}  // namespace

TEST_F(LogicSkillPlayerMgrTest, TheCasterGetsOneNoticeAndThePlayerGoesTwoSecondsAfterTheEnd) {
  // Damage alone brings the end notice. With a release action in front the caster hears only that
  // he may go on.
  for (const auto& [actions, notice] : {std::pair(damage, "end "), {release + "," + damage, "next "}}) {
    notices.clear();
    WriteShow(actions);
    std::weak_ptr<LogicSkillPlayer> player = Display(MakeSkill());
    // One frame to begin, 60 for the animation and 119 of the 120 that make two seconds; three
    // more steps pass the limit.
    Step(1 + 60 + 119);
    EXPECT_EQ(notices, notice);
    EXPECT_FALSE(player.expired());
    Step(3);
    EXPECT_TRUE(player.expired());
  }
}

// The caster went on; the cast has nobody left to tell.
TEST_F(LogicSkillPlayerMgrTest, ASilencedCastLeavesToo) {
  std::weak_ptr<LogicSkillPlayer> player = Cast(damage);
  RPGBattleSkill* skill = player.lock()->m_skill;
  Step(40);
  hero->StopCastCurrentSkill(EnumStopSkillType::ByActiveSkill);
  Step(20);
  // Set when the 60 steps of the animation are over. The player that leaves two seconds later must
  // not clear it.
  skill->attacked_targets = {Right()};  // of the skill's next cast
  Step(119);
  EXPECT_FALSE(player.expired());
  Step(3);
  EXPECT_TRUE(player.expired());
  EXPECT_EQ(skill->attacked_targets.size(), 1u);
}

TEST_F(LogicSkillPlayerMgrTest, StopsTheCastsOfOneSkill) {
  WriteShow(damage);
  RPGBattleSkill *stopped = MakeSkill(), *other = MakeSkill();
  other->skill_id = "78";
  std::vector<int> broken;
  for (RPGBattleSkill* skill : {stopped, other, stopped}) {
    const auto player = Display(skill);
    player->AddBreakCallBack([&broken, id = player->Id] { broken.push_back(id); });
  }
  battle->mSkillPlayerMgr->StopSkill(hero, stopped);
  // Ids count from 0 in the order of the casts, so 0 and 2 are the two casts of the stopped skill
  // and 1 goes on to strike.
  EXPECT_EQ(broken, (std::vector<int>{0, 2}));
  Step(5);
  EXPECT_EQ(rules.calculator->blows.size(), 1u);
}

TEST_F(LogicSkillPlayerMgrTest, TheFirstCastStartsTheCountDown) {
  const auto count = [this] {
    battle->mLogicCountDown.FrameUpdate();
    return battle->mLogicCountDown.CurrentFrame();
  };
  WriteShow(damage);
  EXPECT_EQ(count(), 0);
  Display(MakeSkill());
  EXPECT_EQ(count(), 1);
  Display(MakeSkill());
  // A second cast does not start the count again, or this would be 1.
  EXPECT_EQ(count(), 2);
}

TEST_F(LogicSkillPlayerMgrTest, WithoutDamageNothingIsStruck) {
  const auto cast = Cast(damage + "," + damage);
  battle->mSkillPlayerMgr->SetDamageEnable(false);
  Step(5);
  EXPECT_TRUE(rules.calculator->blows.empty());
  // The segments are used up all the same, only the blows are left out.
  EXPECT_EQ(cast->m_attack_segment, 2);
  Display(MakeSkill());  // a unit that dies after the battle still has its last skill
  Step(5);
  EXPECT_TRUE(rules.calculator->blows.empty());
}

// Buffs look there for the cast that they belong to.
TEST_F(LogicSkillPlayerMgrTest, ASkillKnowsItsLatestCast) {
  WriteShow(release + "," + damage);
  RPGBattleSkill* skill = MakeSkill();
  Display(skill);
  Step(30);
  const auto latest = Display(skill);
  Step(40);  // the first one has ended
  EXPECT_EQ(skill->m_temp_skill_player.lock(), latest);
  Step(40);
  // `latest` still holds the player, so the pointer is empty because the skill was made to forget
  // it and not because the player is gone.
  EXPECT_TRUE(skill->m_temp_skill_player.expired());
}
