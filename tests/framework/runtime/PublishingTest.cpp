#include <gmock/gmock.h>

#include "assets/publish/FightBundles.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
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
    const auto isPublished = [](std::string_view, std::string_view name) { return name.find("lost") == name.npos; };
    EXPECT_THAT([&] { Assets::MakeFightBundles(folder, isPublished); },
                testing::ThrowsMessage<Engine::FormatError>(
                    testing::AllOf(testing::HasSubstr(file), testing::HasSubstr(reason))));
  }
}

}  // namespace
