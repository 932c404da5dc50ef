/*
 * Checks two loggers whose switches are static: the global Debuger, which can write to a file
 * instead of the console, and MavoGame::Debuger, which puts level, tag or time before a message. A
 * LogCapture collects what reaches the console, and the tests compare its texts.
 */
#include "base/runtime/Debuger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/runtime/FightDebuger.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "support/LogCapture.h"
#include "support/TemporaryFolder.h"

using Engine::LogType;
using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

// The switches outlive a test, so the destructor sets them back, even after a failed check.
struct DebugerTest : testing::Test {
  LogCapture log;
  ~DebugerTest() override {
    Debuger::s_log_close = Debuger::s_logwarning_close = Debuger::s_logerror_close = false;
    Debuger::s_log_console = true;
    MavoGame::Debuger::EnableLog = true;
    MavoGame::Debuger::EnableTime = false;
  }
};

TEST_F(DebugerTest, EachLevelHasItsSwitch) {
  Debuger::s_log_close = true;
  Debuger::Log("info");
  Debuger::LogWarning("warning");
  Debuger::LogError("error");
  EXPECT_THAT(log.Texts(), ElementsAre("warning", "error"));
  EXPECT_THAT(log.Texts(LogType::Error, Engine::LogSource::Debuger), ElementsAre("error"));
}

TEST_F(DebugerTest, WritesToTheFileInsteadOfTheConsole) {
  const TemporaryFolder folder;
  Engine::Application::current.persistentDataPath = folder.Path();
  Debuger::s_log_console = false;
  Debuger::Log("one");
  // An empty message still gets its line with the time in brackets.
  Debuger::LogError("");
  EXPECT_THAT(log.Texts(), ElementsAre());
  EXPECT_THAT(Engine::Files::ReadText(folder / "console.log"),
              MatchesRegex("\\[[0-9.E-]+\\]  one\n\\[[0-9.E-]+\\]  \n"));
  // The folder does not exist, so the file cannot be written and the message must fall back to the
  // console.
  Engine::Application::current.persistentDataPath = folder / "missing";
  Debuger::Log("not lost");
  EXPECT_THAT(log.Texts(), ElementsAre("not lost"));
}

TEST_F(DebugerTest, LinesOfTheFight) {
  MavoGame::Debuger::LogInfo("Map", "{0} of {1}", {1, "x"});
  MavoGame::Debuger::LogError("Map", "broken");
  // A single argument is passed on bare, without level or tag.
  MavoGame::Debuger::LogWarning("bare");
  EXPECT_THAT(log.Texts(), ElementsAre("LogType： Log [I]Map::1 of x", "LogType： Error [E]Map::broken", "bare"));
  EXPECT_THAT(log.Texts(LogType::Error), ElementsAre("LogType： Error [E]Map::broken"));
  log.Clear();
  MavoGame::Debuger::EnableTime = true;
  MavoGame::Debuger::LogInfo("Map", "now");
  // The time, down to milliseconds, takes the place of the level letter.
  EXPECT_THAT(log.Texts()[0], MatchesRegex("LogType： Log \\[..:..:..\\....\\] Map::now"));
  MavoGame::Debuger::EnableLog = false;
  MavoGame::Debuger::LogError("Map", "silent");
  // The one line is from before the switch: turning the log off silences errors too.
  EXPECT_EQ(log.Lines().size(), 1u);
}

}  // namespace
