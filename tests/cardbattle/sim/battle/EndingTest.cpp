/*
 * Checks when a battle ends, with which result, and when the view is told. The end has two stages:
 * m_battle_end and the result are set at once, while a shown battle may announce its end some
 * frames later, once its units have come to rest. Tests of the announcement create the view before
 * Start and count its "BattleEnd" calls.
 */
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"

namespace {

using enum EnumRPGBattleResult;
using T = EnumRPGBattleType;

struct EndingTest : Battle {
  // Returns a change for Start. It copies its arguments, since it runs after OfType has returned.
  static auto OfType(EnumRPGBattleType type, bool is_shown = false) {
    return [=](RPGBattleInput& input) {
      input.battle_type = static_cast<int32_t>(type);
      input.skip_show = !is_shown;
    };
  }
};

}  // namespace

TEST_F(EndingTest, TheLastDeathOfASideEndsTheBattleOnce) {
  Start("two_waves");
  KillAll(battle->m_cur_left_wave_character);
  EXPECT_TRUE(battle->m_battle_end);
  KillAll(*battle->m_cur_right_wave_character);  // what clears the field may still do that
  // The wave is still the first, so the late deaths of the enemies did not call the next one.
  // Quitting afterwards does not replace the defeat either.
  EXPECT_EQ(battle->m_cur_right_wave, 1);
  battle->action_end_battle();
  EXPECT_EQ(battle->m_result_type, Defeated);
  EXPECT_FALSE(battle->m_result_record->result);
}

TEST_F(EndingTest, WhoIsRevivingIsNotLost) {
  Start("duel", [](RPGBattleInput& input) { input.players.push_back(input.players[0]); });
  Kill(Left(0));
  // Has to be set before the second hero dies, because the check for a lost side runs with that
  // death.
  Left(0)->SetIsReviving(true);
  Kill(Left(1));
  EXPECT_FALSE(battle->m_battle_end);
}

TEST_F(EndingTest, SomeTypesOfBattleEndInTheirOwnWay) {
  const struct {
    EnumRPGBattleType type;
    EnumRPGBattleResult given, result;
    // An alliance hunt turns a time-out and a defeat into a win. Quitting keeps its own result but
    // still counts as won, even though BattleEnd is told that the battle was not.
    bool is_win;
  } cases[] = {{T::Campaign, TimeOut, TimeOut, false},
               {T::AllianceHunt, TimeOut, Win, true},
               {T::AllianceHunt, Defeated, Win, true},
               {T::AllianceHunt, Quit, Quit, true}};
  for (const auto& expected : cases) {
    Start("duel", OfType(expected.type));
    battle->BattleEnd(false, expected.given, false);
    EXPECT_EQ(battle->m_result_type, expected.result);
    EXPECT_EQ(battle->m_is_win, expected.is_win);
  }

  Start("duel", OfType(T::Maze));
  // Running out of time in a maze costs the player the living too: the hero is recorded with no
  // health and as dead.
  battle->action_time_out();
  EXPECT_EQ(battle->m_result_record->status.card_status_list[0].health, 0);
  EXPECT_EQ(battle->m_result_record->dead_num, 1);

  Start("two_waves", OfType(T::UndergroundCardBattle));
  // The death of the boss alone finishes the wave while the four others still live.
  Right(2)->m_card->character_type = EnumCharacterType::UndergroundBoss;
  Kill(Right(2));
  EXPECT_EQ(battle->m_cur_right_wave, 2);

  Start("duel", OfType(T::OnHook));
  // The only enemy is dead, yet this type of battle goes on.
  Kill(Right());
  EXPECT_FALSE(battle->m_battle_end);
}

TEST_F(EndingTest, AShownBattleWaitsUntilEverybodyHasComeToRest) {
  RecordingView view;
  Start("duel", OfType(T::Campaign, true));
  Step(3);
  LogicCharacter* winner = Left();
  // A skill that is still being played keeps the winner from coming to rest.
  winner->m_displayer = std::make_shared<LogicSkillPlayer>(battle.get());
  int bombs = 0;
  battle->mLogicExcuteBattleEnd.WaitUnitlBattleEnd([&] { ++bombs; });
  Kill(Right());
  ASSERT_TRUE(battle->m_battle_end);
  Step(5);
  EXPECT_EQ(view.Count("BattleEnd"), 0);
  // With the skill gone the end is announced within two frames. The waiting action runs then too,
  // and not already at the death.
  winner->m_displayer = nullptr;
  Step(2);
  EXPECT_EQ(view.Count("BattleEnd"), 1);
  EXPECT_EQ(bombs, 1);
  EXPECT_EQ(winner->m_cur_state, EnumCharacterState::WaveOrBattleEnd);
  // Neither the announcement nor the action at the end may be repeated, however long the battle is
  // stepped.
  Step(2000);
  EXPECT_EQ(view.Count("BattleEnd"), 1);
}

// The player sees the end of the battle that he has skipped.
TEST_F(EndingTest, ASkippedBattleIsShownAgainAtItsEnd) {
  RecordingView view;
  Start("duel", OfType(T::Arena));
  battle->m_skip_battle = true;
  // The callback runs when the battle has ended and makes it visible again, so the announcement
  // can still reach the view in the frames that follow.
  battle->m_battle_end_call_back = [&] { battle->m_skip_show = false; };
  Kill(Right());
  EXPECT_EQ(view.Count("BattleEnd"), 0);
  Step(3);
  EXPECT_EQ(view.Count("BattleEnd"), 1);
}

TEST_F(EndingTest, AnotherTryIsAnnouncedAtOnce) {
  RecordingView view;
  Start("duel", OfType(T::Campaign, true));
  // No Step follows: this result does not wait for the units.
  battle->BattleEnd(false, ChallengeAgain, false);
  EXPECT_EQ(view.Count("BattleEnd"), 1);
}

// Only the first wave has a time limit, and an on-hook battle none at all.
TEST_F(EndingTest, AnHourIsTheLongestBattle) {
  Start("duel");
  // Two frames before 216000, which is 60 frames * 60 seconds * 60 minutes. The first step reaches
  // 215999 and the second the limit.
  battle->mLogicFrameUpdateMgr.m_cur_frame = 215998;
  Step();
  EXPECT_FALSE(battle->m_battle_end);
  Step();
  EXPECT_EQ(battle->m_result_type, TimeOut);

  RecordingView view;
  Start("duel", OfType(T::OnHook, true));
  battle->mLogicFrameUpdateMgr.m_cur_frame = 300000;
  Step();
  EXPECT_FALSE(battle->m_battle_end);
  // Once hidden, even an on-hook battle ends at the limit, so it cannot run forever without being
  // watched.
  battle->m_skip_show = true;
  Step();
  EXPECT_TRUE(battle->m_battle_end);
}
