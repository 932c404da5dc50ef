/*
 * Plays battles, turns their result records into JSON and has CheckRecord play them again from a
 * separately read input. The check answers with a difference, which is empty if the record holds
 * and otherwise begins with the member concerned, and with the replay's own record. Honest records
 * must come back identical, text for text, while changed results, inputs or joined enemies must be
 * named. On-hook battles get tests of their own, because their length comes from the record and
 * enemies may join while they run.
 */
#include "cardbattle/sim/battle/RecordCheck.h"

#include <gmock/gmock.h>

#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "support/LogCapture.h"

namespace {

struct RecordCheckTest : Battle {
  using enum EnumRPGBattleType;
  using Record = RPGBattleEndDataModel;

  static std::shared_ptr<RPGBattleInput> MakeInput(EnumRPGBattleType type) {
    auto input = Read("two_waves");
    input->battle_type = static_cast<int32_t>(type);
    // This is 2^53 + 1. Reading it from JSON as a double would give 9007199254740992, and
    // battle_input would differ in honest records.
    input->random_seed = 9007199254740993;  // no double has it
    return input;
  }

  // The record of a battle that is shown and that somebody ends after these frames.
  std::string Play(EnumRPGBattleType type, int frames, const std::function<void(LogicBattleManager&)>& end) {
    battle = std::make_unique<LogicBattleManager>();
    EXPECT_TRUE(battle->action_init_battle(MakeInput(type), ""));
    battle->FirstStartCurWave();
    Step(frames);
    battle->m_player_inputs.action_hero_click(0);
    // The callback may leave the battle running, as an empty one does or a skip that is refused;
    // the loop then plays it to its own end.
    end(*battle);
    while (!battle->m_battle_end) Step();
    return Engine::ToJson(*battle->m_result_record);
  }

  RecordingView view;
};

}  // namespace

TEST_F(RecordCheckTest, HonestRecordsAreTheSameHoweverTheBattleEnds) {
  const auto quit = [](auto& battle) { battle.action_end_battle(); };
  // Campaign refuses to skip and plays on, while GreatArena and OnHook end at once. The longest
  // case, 60 * 60 * 61 = 219600 frames, is 61 minutes at 60 frames a second.
  const struct {
    EnumRPGBattleType type;
    int frames;
    std::function<void(LogicBattleManager&)> end;
  } cases[] = {
      {Campaign, 0, quit},
      {Campaign, 300, quit},
      {Campaign, 300, [](auto& battle) { battle.BattleEnd(false, EnumRPGBattleResult::ChallengeAgain, false); }},
      {Campaign, 300, [](auto& battle) { EXPECT_FALSE(battle.SkipToKnownEnd()); }},
      {GreatArena, 300, [](auto& battle) { EXPECT_TRUE(battle.SkipToKnownEnd()); }},
      {AllianceHunt, 300, quit},
      {OnHook, 60 * 60 * 61, quit},
      {OnHook, 300, [](auto& battle) { EXPECT_TRUE(battle.SkipToKnownEnd()); }},
      {OnHook, 300, [](auto& battle) {
         RPGBattleSpawnCharacter enemy{false, Read("two_waves")->enemies[1].monster_list[2]};
         enemy.monster.init_pos = {1, 0, 1};
         battle.m_player_inputs.action_spawn_character(enemy);
         for (int frame = 0; frame < 900; ++frame) battle.Step();
         battle.action_end_battle();
       }}};
  for (const auto& test : cases) {
    const std::string record = Play(test.type, test.frames, test.end);
    const RecordCheck check = CheckRecord(MakeInput(test.type), record);
    EXPECT_EQ(check.difference, "") << static_cast<int>(test.type) << " " << test.frames;
    ASSERT_TRUE(check.replay);
    EXPECT_EQ(Engine::ToJson(*check.replay), record) << "the answer has all that the player's has";
  }
}

TEST_F(RecordCheckTest, ManipulatedRecordsDiffer) {
  const std::string honest = Play(Campaign, 300, [](auto&) {});
  const struct {
    const char* difference;
    std::function<void(Record&)> cheat;
  } cases[] = {
      {"", [](Record&) {}},
      {"battle_input", [](Record& record) { record.battle_input->players_soldier_factor = 10000000; }},
      {"battle_input", [](Record& record) { ++record.battle_input->random_seed; }},
      {"battle_input", [](Record& record) { record.battle_input = nullptr; }},
      {"result", [](Record& record) { record.result = !record.result; }},
      {"damage_statis", [](Record& record) { ++record.damage_statis.left[0].harm; }},
      {"status", [](Record& record) { --record.status.card_status_list[4].health; }},
      {"result", [](Record& record) { record.is_quit_game = true, record.cost_frame = 400; }},
      {"", [](Record& record) { record.is_skip_game = true, record.cost_frame = 400; }},  // as if it hadn't been
      {"record_joined_monster_list", [](Record& record) { record.record_joined_monster_list.resize(1); }},
      {"record_input_order",
       [](Record& record) {
         record.record_input_order = {1, 5};
       }},
  };
  for (const auto& test : cases) {
    auto record = Engine::FromJson<Record>(honest);
    test.cheat(record);
    const std::string difference = CheckRecord(MakeInput(Campaign), Engine::ToJson(record)).difference;
    // Compares the first word only. For an empty difference, find gives npos and substr the whole
    // empty string.
    EXPECT_EQ(difference.substr(0, difference.find(' ')), test.difference);
  }
  EXPECT_NE(CheckRecord(MakeInput(Campaign), "{").difference, "");
  // Other JSON libraries would take the first one, or find it whatever its case is.
  const auto begin = [&](const std::string& member) {
    // substr(1) drops the opening brace of the honest record, so the new member comes first and
    // the record's own members follow it.
    return CheckRecord(MakeInput(Campaign), "{" + member + "," + honest.substr(1)).difference;
  };
  EXPECT_EQ(begin(R"("cost_frame":60)"), "the record has the member \"cost_frame\" twice");
  // The second name reaches the parser as an escape that stands for C. The third has the long s,
  // which becomes S in capitals, so a comparison that folds Unicode case would match it.
  for (const std::string name : {"Cost_Frame", "\\u0043ost_frame", "co\u017Ft_frame", "Is_Boss"}) {
    EXPECT_THAT(begin('"' + name + "\":60"), testing::EndsWith("in other capitals than a game writes"));
  }
  EXPECT_EQ(begin(R"("member_of_a_later_game":60)"), "");
  // Puts the name further back in the text, so looking at the beginning of the record isn't
  // enough.
  const std::string end = Engine::Replace(honest, R"("dead_num")", R"("Cost_Frame":3600,"dead_num")");
  EXPECT_NE(CheckRecord(MakeInput(Campaign), end).difference, "");
}

TEST_F(RecordCheckTest, OnlyTheEnemiesOfTheInputJoin) {
  const std::string honest = Play(OnHook, 300, [](auto& battle) { battle.action_end_battle(); });
  const auto join = [&](const std::string& joined) {
    auto record = Engine::FromJson<Record>(honest);
    // Frame 900 lies after the 300 frames played, so an accepted enemy changes no result and the
    // difference depends on the entry alone. A number counts the input's enemies over both waves
    // of five: 9 is the last one, 10 is none.
    record.record_joined_monster_list = {Engine::FromJson<RPGBattleJoinedMonster>(joined)};
    return CheckRecord(MakeInput(OnHook), Engine::ToJson(record)).difference;
  };
  RPGBattleDataStruct unit = MakeInput(OnHook)->enemies[0].monster_list[0];
  unit.init_pos = {1, 0, 1};
  // After the end; older records have the whole unit.
  EXPECT_EQ(join(R"({"frame":900,"monster":[9]})"), "");
  EXPECT_EQ(join(R"({"frame":900,"monster":)" + Engine::ToJson(unit) + "}"), "");
  // One changed value makes the unit foreign, whereas the changed init_pos above did not.
  unit.a[5] = 1;
  for (const std::string& foreign :
       {Engine::ToJson(unit), std::string("[10]"), std::string(R"(["a"])"), std::string("null")}) {
    EXPECT_TRUE(
        join(R"({"frame":900,"monster":)" + foreign + "}").starts_with("record_joined_monster_list has an enemy"))
        << foreign;
  }
}

// Whatever the record claims, the server plays no longer than that, and its answer says how long.
TEST_F(RecordCheckTest, AnOnHookBattleEndsWhereItsRecordSays) {
  const std::string honest = Play(OnHook, 600, [](auto& battle) { EXPECT_TRUE(battle.SkipToKnownEnd()); });
  auto record = Engine::FromJson<Record>(honest);
  EXPECT_EQ(record.cost_frame, 600);
  record.is_skip_game = false;  // as those that older versions have skipped
  EXPECT_EQ(CheckRecord(MakeInput(OnHook), Engine::ToJson(record)).difference, "");
  record.is_skip_game = true;
  // The replay now stops after 60 of the 600 frames, so its damage falls short of what the record
  // still claims.
  record.cost_frame = 60;
  const RecordCheck check = CheckRecord(MakeInput(OnHook), Engine::ToJson(record));
  EXPECT_TRUE(check.difference.starts_with("damage_statis")) << check.difference;
  EXPECT_EQ(check.replay->cost_frame, 60);
}

TEST_F(RecordCheckTest, AnOnHookBattleEndsAfterADay) {
  constexpr int32_t kDay = 24 * 60 * 60 * 60;
  battle = std::make_unique<LogicBattleManager>();
  ASSERT_TRUE(battle->action_init_battle(MakeInput(OnHook), ""));
  battle->FirstStartCurWave();
  // Jumps close to the limit of 5184000 frames, a day at 60 a second. The first step reaches
  // 5183999 and the battle goes on; the second reaches the limit.
  battle->mLogicFrameUpdateMgr.m_cur_frame = kDay - 2;
  Step();
  EXPECT_FALSE(battle->m_battle_end);
  Step();
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::TimeOut);
}

TEST_F(RecordCheckTest, AnEnemyThatJoinsCostsAFewBytes) {
  Play(OnHook, 300, [](LogicBattleManager& battle) {
    RPGBattleSpawnCharacter enemy{false, MakeInput(OnHook)->enemies[0].monster_list[2]};
    enemy.monster.init_pos = {1, 0, 1};
    battle.m_player_inputs.action_spawn_character(enemy);
    enemy.monster.a[5] = 1;  // like none of the input
    battle.m_player_inputs.action_spawn_character(enemy);
    battle.action_end_battle();
  });
  const std::vector<RPGBattleJoinedMonster>& joined = battle->m_result_record->record_joined_monster_list;
  ASSERT_EQ(joined.size(), 2u);
  // The leading 2 is the enemy's place in the input and the last three numbers are its init_pos. A
  // unit that matches no enemy of the input is written out whole, as the next line shows.
  EXPECT_EQ(Engine::ToJson(joined[0]), R"({"frame":301,"monster":[2,3,-90,0,1.0,0.0,1.0]})");
  EXPECT_TRUE(Engine::ToJson(joined[1]).starts_with(R"({"frame":301,"monster":{"a":[)"));
}

TEST_F(RecordCheckTest, ManyWhoCannotJoinLeaveNoTrace) {
  auto record =
      Engine::FromJson<Record>(Play(OnHook, 300, [](LogicBattleManager& battle) { battle.action_end_battle(); }));
  RPGBattleJoinedMonster joined;
  joined.frame = 10;
  joined.enemy = 0;
  // There are only five slots, so the enemy can't be placed. Frame 10 lies within the battle, so
  // the replay does come to these entries.
  joined.m_pos = 99;
  record.record_joined_monster_list.assign(1000, joined);
  // Created after Play, so that it holds just what the check logs.
  const LogCapture log;
  const RecordCheck check = CheckRecord(MakeInput(OnHook), Engine::ToJson(record));
  EXPECT_EQ(check.difference, "");
  EXPECT_TRUE(check.replay->record_joined_monster_list.empty());
  EXPECT_TRUE(log.Texts(Engine::LogType::Error).empty());
}
