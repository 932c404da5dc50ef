/*
 * Checks how a copy of the fight tables is turned into bundles: malformed content must stop
 * MakeFightBundles with a FormatError, while content the game merely passes over must only log a
 * warning. Each run works on a fresh copy of content/fight in its own World, so an edit reaches
 * neither the repository nor the next case. The isPublished callback decides which bundle names
 * count as already published.
 */
#include <gmock/gmock.h>

#include "assets/publish/FightBundles.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"
#include "support/LogCapture.h"
#include "support/Repository.h"
#include "support/World.h"

namespace {

TEST(FightPublishing, NamesFileAndRowOfWhatIsWrong) {
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"tables/CsvBossSkillSequence.csv", "1,1,5\n2,1,x", ":5, column 3"},
      {"tables/CsvGameEventCfg.csv", "1,1,201|202", ":4, column 3"},
      {"tables/CsvMonsterCfg.csv", "1,a\n2,b\n2,c", ":6, column 1 (key): the key 2 is repeated"},
      {"tables/CsvGuideCfgs.csv", "1,1", "no table of this name"},
      {"tables/CsvGuideCfg.csv", "1,1\n2,1,1", ":5: the row has 3 cells, the first one 2"},
      {"resources.csv", "1,a,a\n2,lost,model/lost",
       ":5: the resource 2 needs the bundle fightgame/fightgame%model%lost"},
  };
  for (const auto& [file, rows, reason] : cases) {
    const World world;
    const std::string folder = world.folder / "fight";
    std::filesystem::copy(InRepository("content/fight"), folder, std::filesystem::copy_options::recursive);
    Engine::Files::Write(folder + "/" + file, "key\ncaption\nint\n" + rows);
    // Only names containing "lost" count as unpublished, so the resource row is the one case meant
    // to fail for its bundle.
    const auto isPublished = [](std::string_view, std::string_view name) { return name.find("lost") == name.npos; };
    EXPECT_THAT([&] { Assets::MakeFightBundles(folder, isPublished); },
                testing::ThrowsMessage<Engine::FormatError>(
                    testing::AllOf(testing::HasSubstr(file), testing::HasSubstr(reason))));
  }
}

// A script may still add what is missing, so these are published.
TEST(FightPublishing, WarnsOfWhatTheGamePassesOver) {
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"CsvGameShotCfg", "1,3,2,,301;302,", "1,3,2,,301;399,"},
      {"CsvGameShotCfg", "1,3,2,", "1,3,22,"},
      {"CsvGameEventCfg", "1,301,1,3", "1,301,1,33"},
      {"CsvTimelineEventCfg", "1:0|2:1", "1:0|2:11"},
      {"CsvMonsterCfg", "301|302", "301|333"},
      {"CsvMonsterCfg", "100003", "100093"},
      {"CsvMonsterAICfg", "\n1,", "\n\n1,"},
      {"CsvStdImpactCfg", "1,Hit,1,", "1,Hit,11,"},
      {"CsvMapAreaCfg", "28,4,4", "28,0,4"},
      {"CsvMonsterSpawnerCfg", "180,2,200,500,0,3,0", "180,0,200,500,0,3,0"},
      {"CsvMonsterSpawnerCfg", "180,2,200,500,0,3,0", "180"},
  };
  const auto isPublished = [](std::string_view, std::string_view) { return true; };
  for (const auto& [table, text, mistake] : cases) {
    const World world;
    const std::string folder = world.folder / "fight";
    std::filesystem::copy(InRepository("content/fight"), folder, std::filesystem::copy_options::recursive);
    const LogCapture log;
    Assets::MakeFightBundles(folder, isPublished);
    // The unchanged copy must publish without a warning. Otherwise the check after the edit could
    // pass on a warning that the edit did not cause.
    EXPECT_THAT(log.Texts(Engine::LogType::Warning), testing::IsEmpty());
    const std::string file = folder + "/tables/" + table + ".csv";
    Engine::Files::Write(file, Engine::Replace(Engine::Files::ReadText(file), text, mistake));
    Assets::MakeFightBundles(folder, isPublished);
    EXPECT_THAT(log.Texts(Engine::LogType::Warning), testing::Contains(testing::HasSubstr(table + ".csv:"))) << mistake;
  }
}

TEST(FightPublishing, FindsRowsWhoseNumberIsWrittenOtherwise) {
  const World world;
  const std::string folder = world.folder / "fight", file = folder + "/tables/CsvMonsterAICfg.csv";
  std::filesystem::copy(InRepository("content/fight"), folder, std::filesystem::copy_options::recursive);
  // The key 1 gets a leading space and a zero. No warning may follow, so references to row 1 have
  // to be matched by number and not by the text of the cell.
  Engine::Files::Write(file, Engine::Replace(Engine::Files::ReadText(file), "\n1,", "\n 01,"));
  const LogCapture log;
  Assets::MakeFightBundles(folder, [](std::string_view, std::string_view) { return true; });
  EXPECT_THAT(log.Texts(Engine::LogType::Warning), testing::IsEmpty());
}

}  // namespace
