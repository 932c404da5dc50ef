#include "app/RunLog.h"

#include <gtest/gtest.h>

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

}  // namespace
