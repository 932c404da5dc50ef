// The sample's content in the real program, as a process of its own.
#include <gmock/gmock.h>

#include <filesystem>

#include "app/KilledGame.h"
#include "assets/publish/Publisher.h"
#include "core/cipher/Secrets.h"
#include "engine/device/Files.h"
#include "server/GameServer.h"
#include "support/Repository.h"
#include "support/World.h"

using Engine::Files;
using testing::HasSubstr;

namespace {

// Runs the program as a child process against a GameServer in this one. The world's folder holds
// the server's files and the data folder, which stays between the runs of a test, so a later start
// sees what an earlier one left.
class ContentUpdateTest : public testing::Test {
 protected:
  ContentUpdateTest() {
    Secrets::Load(InRepository("content"));
    world.Write("server/answers.json", Files::ReadText(InRepository("server/answers.json")));
    server.emplace(world.folder / "server");
    address = "127.0.0.1:" + std::to_string(server->Port());
    // The address holds the port, which is asked of the running server, so publishing has to
    // follow server.emplace.
    const std::string url = "http://" + address + "/content";
    Assets::Publisher{{InRepository("content/packages"), InRepository("content/updates")}, url, url}.Serve(
        world.folder / "server/http/content");
  }

  // What the script printed; "killed" when the game was, before that rename.
  std::string RunGame(const std::string& script, bool isOnline, int killedAtRename = 0) {
    std::vector<std::string> options = {"--content", content,    "--data", data,     "--script",
                                        script,      "--frames", "60000",  "--step", "0.001"};
    // void() discards the iterator that insert returns. push_back returns nothing, and ?: doesn't
    // accept one void branch beside one with a value.
    isOnline ? void(options.insert(options.end(), {"--server", address})) : options.push_back("--offline");
    const GameRun run = RunGameUntil(killedAtRename, options);
    // Comes before the check of the exit code, since a killed process doesn't exit with 0.
    if (run.isKilled) return "killed";
    EXPECT_EQ(run.exitCode, 0) << run.log;
    return run.output;
  }
  std::string RunUpdate(int killedAtRename = 0) {
    return RunGame(InRepository("content/examples/update.lua"), true, killedAtRename);
  }
  std::string RunOffline(std::string_view script) {
    world.Write("try.lua", script);
    return RunGame(world.folder / "try.lua", false);
  }

  World world;
  std::optional<GameServer> server;
  std::string address;
  std::string content = InRepository("content");
  // Built from world.folder, so it has to be declared after world.
  const std::string data = world.folder / "data";
};

// The four starts share one data folder. They see the shipped module, then the fetched one, then
// nothing left to fetch, and at last the fetched module without a server.
TEST_F(ContentUpdateTest, TheExampleFetchesTheUpdateOnce) {
  const char* const greet = "print(require('sample.Greeting').words) Engine.Application.Quit()";
  EXPECT_EQ(RunOffline(greet), "Hello from the shipped module\n");
  EXPECT_THAT(RunUpdate(), HasSubstr("Hello from the updated module\n"));
  EXPECT_EQ(RunUpdate(), "packages: 0 bytes to fetch\nforced files: 0 bytes to fetch\nHello from the updated module\n");
  EXPECT_EQ(RunOffline(greet), "Hello from the updated module\n");
}

// A downloaded script can leave files that take no place on the disk, and hours to read.
TEST_F(ContentUpdateTest, AfterAVisitToAHostileServerNoFileOfTheDataFolderHoldsUpAStart) {
  const auto start = [&] {
    const GameRun run = RunGameUntil(
        0, {"--content", content, "--data", data, "--server", address, "--step", "0.02", "--frames", "300"});
    EXPECT_EQ(run.exitCode, 0) << run.log;
    EXPECT_THAT(run.log, testing::Not(HasSubstr("Exception"))) << run.log;
  };
  start();
  std::vector<std::string> files = Files::ListFilesBelow(data);
  files.insert(files.end(), {"desktop_store.json", "iap_record.txt", "last_failed_iap_record.txt",
                             "awaiting_confirm_iap_record.txt", "log4net.txt", "monitor_log/log_1.txt",
                             "log_new_memory/log_1.txt", "preferences.json", "preferences.json.copy"});
  for (const std::string& file : files) {
    // Write comes first because resize_file fails for a missing file, and some of the names added
    // above may not exist yet. The file is then stretched to 2^40 bytes, 1 TiB, which read as
    // zeros behind the opening brace.
    world.Write("data/" + file, "{");
    std::filesystem::resize_file(data + "/" + file, std::uintmax_t{1} << 40);
  }
  start();
  // Once more, on whatever the start before has left of these files.
  start();
}

TEST_F(ContentUpdateTest, KilledAtAnyStepTheNextStartFinishesTheUpdate) {
  int kills = 0;
  // Each round kills a fresh update one rename later than the last, then lets a second run finish
  // on what is left. With nine renames, RunUpdate(10) is not killed and the loop ends with kills
  // at 9. Deleting the data folder makes each round begin from nothing again.
  for (; RunUpdate(kills + 1) == "killed"; Files::Delete(data)) {
    ++kills;
    ASSERT_THAT(RunUpdate(), HasSubstr("Hello from the updated module\n")) << "killed before rename " << kills;
    EXPECT_TRUE(Files::Exists(data + "/AssetBundles/Android/online/notices/news.txt")) << kills;
  }
  if (kills == 0) GTEST_SKIP() << "This system doesn't let a process trace its child.";
  EXPECT_GE(kills, 9);  // four records at the start, two files, three records at the end
}

TEST_F(ContentUpdateTest, AStartWithoutAServerTakesTheContentOfANewerBuild) {
  const char* const greet = "print(require('sample.Greeting').words) Engine.Application.Quit()";
  // Fills the data folder from the older content; its output isn't checked here.
  RunOffline(greet);
  content = world.folder / "content";
  std::filesystem::copy(InRepository("content"), content, std::filesystem::copy_options::recursive);
  // content is a copy by now, so shipping into it leaves the repository as it is.
  Assets::Publisher{{content + "/packages", content + "/updates"}, "", ""}.Ship(content +
                                                                                "/streaming/AssetSvr/Android");
  EXPECT_EQ(RunOffline(greet), "Hello from the updated module\n");
}

}  // namespace
