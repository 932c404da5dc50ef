/*
 * Plays battles to their end and checks both the outcome and the way there. A battle runs either
 * hidden, in one call that reports to a callback frame by frame, or live, stepped by the test
 * while random taps come in. Both ways reduce a frame to a hash, so two runs can be compared as
 * lists. The live run leaves its battle in the fixture, where the last test finds the record that
 * it feeds back into a hidden run.
 */
#include <future>

#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "core/json/JSONObject.h"
#include "engine/values/Error.h"
#include "support/Repository.h"

// Battles from their first to their last frame.

namespace {

using Hashes = std::vector<uint64_t>;

struct WholeBattlesTest : Battle {
  static Hashes Play(std::shared_ptr<RPGBattleInput> input) {
    Hashes hashes;
    LogicBattleManager::PlayHidden(input,
                                   [&](const LogicBattleManager& battle) { hashes.push_back(HashState(battle)); });
    return hashes;
  }
  // On the screen, with a player who taps and switches as the given numbers say.
  Hashes PlayLive(std::shared_ptr<RPGBattleInput> input, RandomGeneraotr fingers) {
    Hashes hashes;
    battle = std::make_unique<LogicBattleManager>();
    EXPECT_TRUE(battle->action_init_battle(input, ""));
    battle->FirstStartCurWave();
    while (!battle->m_battle_end) {
      const int32_t finger = fingers.RandRangeInt(0, 400);
      // Two numbers stand for each hero from 0 to 4: 6 and 7 both tap hero 3.
      if (finger < 10) battle->m_player_inputs.action_hero_click(finger / 2);
      if (finger == 10) battle->m_player_inputs.action_set_auto_battle(!battle->m_is_auto_battle);
      if (finger == 11) battle->m_player_inputs.action_change_priority({EnumCharacterType::UndergroundBoss});
      Step();
      // Hashed once the frame is done, as in Play; hashing before the step would shift the two
      // lists against each other.
      hashes.push_back(HashState(*battle));
    }
    return hashes;
  }
};

using enum EnumRPGBattleResult;

}  // namespace

TEST_F(WholeBattlesTest, ADuelIsFoughtToTheDeath) {
  std::vector<std::pair<int32_t, int32_t>> health;  // after each frame: left, right
  const auto battle = LogicBattleManager::PlayHidden(Read("duel"), [&](const LogicBattleManager& battle) {
    health.emplace_back(battle.m_left_card[0]->m_real_cur_hp, battle.m_right_card[0][0]->m_real_cur_hp);
  });
  // Frame 1 is at index 0, hence the - 1.
  EXPECT_EQ(health.at(60 - 1), std::pair(1000, 250));
  EXPECT_EQ(health.at(61 - 1), std::pair(950, 250));  // the right unit has cast in frame 31
  EXPECT_EQ(health.at(62 - 1), std::pair(950, 150));
  const RPGBattleEndDataModel& record = *battle->m_result_record;
  EXPECT_TRUE(record.result);
  EXPECT_EQ(record.cost_frame, 184);
  // In parts of ten thousand: the left unit had 1000 and lost the 150 that the right side's harm
  // shows, and 850 of 1000 is 8500.
  EXPECT_EQ(record.status.card_status_list[0].health, 8500);
  EXPECT_EQ(record.damage_statis.left[0].harm, 250);
  EXPECT_EQ(record.damage_statis.right[0].harm, 150);
}

TEST_F(WholeBattlesTest, AStalemateRunsOutOfTime) {
  const auto battle = LogicBattleManager::PlayHidden(Read("stalemate"));
  EXPECT_EQ(battle->m_result_type, TimeOut);
  // 89.5 seconds at 60 frames a second.
  EXPECT_EQ(battle->m_result_record->cost_frame, 5370);
}

TEST_F(WholeBattlesTest, FiveFightTwoWavesOfFive) {
  const auto battle = LogicBattleManager::PlayHidden(Read("two_waves"));
  EXPECT_EQ(battle->m_result_type, Win);
  EXPECT_EQ(battle->m_result_record->brief_battle_result.wave, 2);
  EXPECT_LT(battle->CurrentFrame(), 60 * 120);
}

TEST_F(WholeBattlesTest, ATextGivesAResult) {
  JSONObject result;
  LogicBattleManager::CalculateResult(Engine::Files::ReadText(InRepository("content/battle/duel.json")), "duel",
                                      result);
  EXPECT_TRUE(result.GetField("result").AsBool());
  // The 184 frames of the duel are 3.07 seconds, of which the whole 3 are kept.
  EXPECT_EQ(result.GetField("brief_battle_result").GetField("time").AsInt(), 3);
  for (const char* text : {"no battle", "{}", R"({"players": 5})"}) {
    EXPECT_THROW(LogicBattleManager::CalculateResult(text, "", result), Engine::FormatError);
  }
}

TEST_F(WholeBattlesTest, BattlesRunSideBySide) {
  const Hashes alone = Play(Read("two_waves"));
  std::vector<std::future<Hashes>> others;
  // Without launch::async the library may put the work off until get() and run the battles one
  // after another, which would prove nothing about threads.
  for (int i = 0; i < 4; ++i) others.push_back(std::async(std::launch::async, [] { return Play(Read("two_waves")); }));
  for (std::future<Hashes>& other : others) EXPECT_EQ(other.get(), alone);
}

// The record of a battle plays it again, frame by frame: hidden, though it was shown, and whenever the player tapped.
TEST_F(WholeBattlesTest, ARecordRepeatsItsBattle) {
  RecordingView view;
  int casts = 0;
  for (int32_t seed = 0; seed < 50; ++seed) {
    auto input = Read("two_waves");
    input->random_seed = seed;
    input->battle_type = static_cast<int32_t>(EnumRPGBattleType::UndergroundCardBattle);
    for (auto& wave : input->enemies) {
      // Index 43 is the last of 44, so the list must have that length before the write below.
      wave.monster_list[4].a.resize(44);
      wave.monster_list[4].a[43] = static_cast<int32_t>(EnumCharacterType::UndergroundBoss);
    }
    // The taps draw from a generator of their own, so they don't use up numbers of the battle's.
    const Hashes live = PlayLive(input, RandomGeneraotr(seed + 1000));
    const RPGBattleEndDataModel& record = *battle->m_result_record;
    casts += static_cast<int>(record.record_cast_ultimate_skill_list.size());

    // A copy, so that the changes below leave the input inside the record as it was.
    auto replay = std::make_shared<RPGBattleInput>(*record.battle_input);
    replay->is_record = true;
    // Assigns just the base part that holds the recorded inputs; the rest of the replay stays the
    // copied input.
    static_cast<RPGBattleRecordedInputs&>(*replay) = record;
    // Lists of different length are unequal too, so this also demands the same number of frames.
    EXPECT_EQ(Play(replay), live) << seed;
  }
  // Without casts in the records the comparison above would say little about replayed taps; this
  // asks for more than one a battle on average.
  EXPECT_GT(casts, 50);
}
