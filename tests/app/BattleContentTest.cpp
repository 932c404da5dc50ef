/*
 * Checks what the game supplies to the battle simulation: its tables, titans from the static data,
 * texts and a place for result files. The fixture registers the classes and builds a world before
 * a test body runs. Tables and host are plugged in globally, so the first test puts back what it
 * found before it plays its second fight.
 */
#include "app/BattleContent.h"

#include <gtest/gtest.h>

#include "app/SetUp.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/data/BattleFiles.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "core/files/PackageFiles.h"
#include "data/servertables/BinDatabase.h"
#include "data/servertables/Database.h"
#include "data/tables/GameData.h"
#include "data/tables/JsonGameData.h"
#include "data/tables/game_main.pb.h"
#include "engine/device/Files.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

namespace {

// All classes must be known before the world is there.
struct SetUpFirst {
  SetUpFirst() { SetUpGame(); }
};

// The order matters: C++ builds the bases before the members, so SetUpGame has run when world is
// built. The constructor's body comes last and finds world in place.
struct BattleContentTest : testing::Test, SetUpFirst {
  BattleContentTest() { GameWorld::UseResourcesOfGame(); }

  // Plays the same fight with whatever tables and host are plugged in, and keeps a hash of the
  // state for each callback. Equal lists mean that two fights went the same way throughout, not
  // just that they ended alike.
  static std::vector<uint64_t> Play() {
    const std::string input = Engine::Files::ReadText(InRepository("content/battle/two_waves.json"));
    std::vector<uint64_t> hashes;
    LogicBattleManager::PlayHidden(std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(input)),
                                   [&](const LogicBattleManager& battle) { hashes.push_back(HashState(battle)); });
    return hashes;
  }

  GameWorld world;
};

TEST_F(BattleContentTest, TheGameFightsWithTheTablesOfTheScripts) {
  // Taken before BattleFiles exists, so that the game's own tables and host can be plugged in
  // again once it is gone.
  BattleTables& tables = BattleTables::Current();
  BattleHost& host = BattleHost::Current();
  std::vector<uint64_t> expected;
  {
    const BattleFiles files(InRepository("content"));
    expected = Play();
  }
  BattleTables::PlugIn(&tables);
  BattleHost::PlugIn(&host);
  RPGBattleConfig::ReloadConfig();
  RPGBattleSkillShowModel::ReloadData();

  JsonGameData::LoadGameJson(InRepository("content/battle/tables.json"));
  // Guards the comparison: two empty lists would be equal as well.
  ASSERT_GT(expected.size(), 1000u);
  EXPECT_EQ(Play(), expected);
}

TEST_F(BattleContentTest, TitansComeFromTheStaticData) {
  game_main::game_titan_cobra table;
  for (const int32_t id : {4001, 4002}) {
    auto& row = *table.add_list();
    row.set_id(id);
    row.set_melee(id + 10);
  }
  // Index 1 is the second row, 4002. The row of 4001 keeps just its id and melee, which shows what
  // an unset field turns into: its twin_id has to be -1, not 0.
  auto& row = *table.mutable_list(1);
  row.mutable_a()->set_a3(2);
  row.mutable_a()->set_a29(3);
  row.mutable_a()->set_a30(4001);
  row.add_cooldown_init(5);
  row.add_cooldown(6);
  row.add_s()->add_list(7);
  row.add_s()->add_list(8);
  row.mutable_initial_sequence()->add_a(9);
  row.mutable_initial_sequence()->add_d(10);
  const std::string bytes = table.SerializeAsString();
  BinDatabase::Init();
  Database::Init();
  GameData::Init();
  const GameBattleTables tables;
  // This miss must not be remembered: the same object has to find 4002 once the table is added.
  EXPECT_EQ(tables.GetTitanByID(4002), nullptr);
  BinDatabase::AddTable("game_titan_cobra", 0, {bytes.begin(), bytes.end()}, 0, 0);

  const BattleTitan* titan = tables.GetTitanByID(4002);
  ASSERT_TRUE(titan);
  const BattleTitan* single = tables.GetTitanByID(4001);
  EXPECT_EQ(single->twin_id, -1);
  EXPECT_EQ(single->melee, 4011);
  EXPECT_EQ(tables.GetTitanByID(4003), nullptr);
  EXPECT_EQ(titan->element, 2);
  EXPECT_EQ(titan->attack_mode, 3);
  EXPECT_EQ(titan->twin_id, 4001);
  EXPECT_EQ(titan->melee, 4012);
  using List = std::vector<int32_t>;
  EXPECT_EQ(titan->cooldown_init, List{5});
  EXPECT_EQ(titan->cooldown, List{6});
  EXPECT_EQ(titan->skills, std::vector<List>({{7}, {8}}));
  EXPECT_EQ(titan->player_initial_sequence, List{9});
  EXPECT_EQ(titan->enemy_initial_sequence, List{10});
  GameData::Init();
}

TEST_F(BattleContentTest, DownloadedTextsComeBeforeThoseOfTheProgram) {
  struct Package : PackageFiles {
    std::optional<std::string> LoadText(std::string_view package, std::string_view asset) override {
      // Declines everything but one asset, so the host has to fall back: rpg_battle_config then
      // comes from the resources, and a name found in neither place gives nullopt.
      if (package != "static_files" || asset != "skill_show.txt") return std::nullopt;
      return "newer";
    }
    ScopedPort<PackageFiles> plug{this};
  } package;
  GameBattleHost host;
  EXPECT_EQ(host.ReadText("skill_show"), "newer");
  EXPECT_EQ(host.ReadText("rpg_battle_config"),
            Engine::Files::ReadText(InRepository("content/resources/UI/Scene/RpgBattle/rpg_battle_config.txt")));
  EXPECT_EQ(host.ReadText("nothing"), std::nullopt);
}

TEST_F(BattleContentTest, DevelopersFindTheResultsInTheDataFolder) {
  GameBattleHost host;
  // The last argument chooses between appending and replacing. Each text gets a line break added,
  // and the write with false leaves nothing of the two before it.
  host.WriteResultFile("1_log.txt", "one", true);
  host.WriteResultFile("1_log.txt", "two", true);
  EXPECT_EQ(Engine::Files::ReadText(world.folder / "battle_result/1_log.txt"), "one\ntwo\n");
  host.WriteResultFile("1_log.txt", "three", false);
  EXPECT_EQ(Engine::Files::ReadText(world.folder / "battle_result/1_log.txt"), "three\n");
}

}  // namespace
