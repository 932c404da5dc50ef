/*
 * Checks where the lines of the log go: to the terminal, to the file, to a file behind a link, and
 * with which permissions. Each test makes the LogCapture before the folder, so the folder is
 * removed first and the log's former way comes back last.
 */
#include "app/RunLog.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "base/runtime/GameMistakes.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "support/LogCapture.h"
#include "support/TemporaryFolder.h"

namespace {

TEST(RunLog, ShowsEachMistakeOnceInTheTerminal) {
  const LogCapture restoring;  // the way that the log takes now
  const TemporaryFolder folder;
  RunLog::WriteTo(folder / "game.log");
  testing::internal::CaptureStderr();
  // The second round tells "once" from "each time": the terminal shows the three mistakes a single
  // time, while the file gets all four lines in both rounds. The plain error goes to the file
  // alone.
  for (int i = 0; i < 2; ++i) {
    Engine::WarnOfMistake("There is no sprite.");
    LogMistake("There is no window.");
    MavoGame::LogMistake("Spawner", "There is no monster {0}.", {5});
    Engine::Log::Error("Something else");
  }
  const std::string shown =
      "Warning: There is no sprite.\nError: There is no window.\nError: LogType： Error [E]Spawner::There is no "
      "monster 5.\n";
  EXPECT_EQ(testing::internal::GetCapturedStderr(), shown);
  const std::string whole = shown + "Error: Something else\n";
  EXPECT_EQ(Engine::Files::ReadText(folder / "game.log"), whole + whole);
}

TEST(RunLog, IsForItsUserAlone) {
  const LogCapture restoring;
  const TemporaryFolder folder;
  const std::string log = folder / "game.log";
  // One round leaves an old game.log, the other an old game.log.1. Either way both paths have to
  // exist afterwards, readable and writable for the owner only.
  for (const char* left : {"/game.log", "/game.log.1"}) {  // by an older program
    Engine::Files::Write(folder.Path().string() + left, "login");
    RunLog::WriteTo(log);
    for (const std::string& path : {log, log + ".1"}) {
      using std::filesystem::perms;
      EXPECT_EQ(std::filesystem::status(path).permissions(), perms::owner_read | perms::owner_write) << path;
    }
    // Both files go, so that the next round finds nothing but the one it leaves itself.
    Engine::Files::Delete(log);
    Engine::Files::Delete(log + ".1");
  }
}

// As for /dev/stderr, which leads to a file when that was redirected.
TEST(RunLog, WritesBehindALinkThatStays) {
  const LogCapture restoring;
  const TemporaryFolder folder;
  Engine::Files::Write(folder / "errors", "before\n");
  std::filesystem::create_symlink(folder / "errors", folder / "link");
  RunLog::WriteTo(folder / "link");
  Engine::Log::Info("a line");
  // Replacing the link with a new file would fail here, and emptying its target would lose
  // "before".
  EXPECT_TRUE(std::filesystem::is_symlink(folder / "link"));
  EXPECT_EQ(Engine::Files::ReadText(folder / "errors"), "before\na line\n");
}

}  // namespace
