#include "cardbattle/sim/battle/RecordCheck.h"

#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "engine/values/RecordJson.h"

namespace {

struct RecordCheckTest : Battle {
  using enum EnumRPGBattleType;
  using Record = RPGBattleEndDataModel;

  static std::shared_ptr<RPGBattleInput> MakeInput(EnumRPGBattleType type) {
    auto input = Read("two_waves");
    input->battle_type = static_cast<int32_t>(type);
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
    end(*battle);
    while (!battle->m_battle_end) Step();
    return Engine::ToJson(*battle->m_result_record);
  }

  RecordingView view;
};

}  // namespace

TEST_F(RecordCheckTest, HonestRecordsAreTheSameHoweverTheBattleEnds) {
  const auto quit = [](auto& battle) { battle.action_end_battle(); };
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
      {OnHook, 60 * 60 * 61, [](auto& battle) { battle.m_skip_show = true; }},  // which a skip does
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
    EXPECT_EQ(check.replay->cost_frame, battle->m_result_record->cost_frame);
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
      {"record_joined_monster_list",
       [](Record& record) {
         record.record_joined_monster_list = {{10, record.battle_input->enemies[0].monster_list[0]}};
       }},
  };
  for (const auto& test : cases) {
    auto record = Engine::FromJson<Record>(honest);
    test.cheat(record);
    const std::string difference = CheckRecord(MakeInput(Campaign), Engine::ToJson(record)).difference;
    EXPECT_EQ(difference.substr(0, difference.find(' ')), test.difference);
  }
  EXPECT_NE(CheckRecord(MakeInput(Campaign), "{").difference, "");
}

TEST_F(RecordCheckTest, OnlyTheEnemiesOfTheInputJoin) {
  const std::string honest = Play(OnHook, 300, [](auto& battle) { battle.action_end_battle(); });
  auto record = Engine::FromJson<Record>(honest);
  RPGBattleDataStruct weak = record.battle_input->enemies[0].monster_list[0];
  weak.a[5] = 1;
  record.record_joined_monster_list = {{10, weak}};
  EXPECT_TRUE(CheckRecord(MakeInput(OnHook), Engine::ToJson(record)).difference.starts_with("record_joined"));
}
