/*
 * Checks that preferences keep their values and kinds across a restart and that no fault of the
 * file costs more than it must. Setters change values in memory, the end of a frame writes them as
 * JSON, and Preferences::ReadAgain plays the restart by dropping the memory and reading anew. The
 * fixture points the program at a "data" folder that does not exist yet, so the first write has to
 * create it.
 */
#include "engine/device/Preferences.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <limits>

#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "support/LogCapture.h"
#include "support/TemporaryFolder.h"
#include "support/World.h"

using namespace Engine;

namespace {

class PreferencesTest : public testing::Test {
 protected:
  PreferencesTest() { Application::current.persistentDataPath = folder / "data"; }

  World world;
  const TemporaryFolder& folder = world.folder;
  const std::string file = folder / "data/preferences.json";
};

TEST_F(PreferencesTest, OutliveTheProgramWithTheirKinds) {
  Preferences::SetInt("number", -5);
  // A whole float looks like an integer in JSON, and infinity has no JSON number at all; both
  // still have to come back as floats.
  Preferences::SetFloat("whole float", 2);
  Preferences::SetFloat("float", 0.1f);
  Preferences::SetFloat("endless", std::numeric_limits<float>::infinity());
  Preferences::SetText("text", "多行\n\"text\"");
  Preferences::SetInt("gone", 1);
  Preferences::Delete("gone");
  Preferences::ReadAgain();
  EXPECT_EQ(Preferences::GetInt("number"), -5);
  EXPECT_EQ(Preferences::GetFloat("whole float"), 2);
  EXPECT_EQ(Preferences::GetFloat("float"), 0.1f);
  EXPECT_EQ(Preferences::GetFloat("endless"), std::numeric_limits<float>::infinity());
  EXPECT_EQ(Preferences::GetText("text"), "多行\n\"text\"");
  EXPECT_FALSE(Preferences::Has("gone"));
  EXPECT_EQ(Preferences::GetInt("gone", 7), 7);
  // A value of another kind counts as missing, so the default is given instead of "-5".
  EXPECT_EQ(Preferences::GetText("number", "other kind"), "other kind");
}

TEST_F(PreferencesTest, AreWrittenOnceAtTheEndOfEachFrameThatChangesSome) {
  for (const char* key : {"a", "b"}) Preferences::SetInt(key, 1);
  EXPECT_FALSE(Files::Exists(file));
  world.Step();
  EXPECT_EQ(Files::ReadText(file), R"({"a":1,"b":1})");

  // Deleting the file shows whether the next frame writes: setting "a" to the 1 it already has is
  // no change, while deleting "b" is one.
  Files::Delete(file);
  Preferences::SetInt("a", 1);
  world.Step();
  EXPECT_FALSE(Files::Exists(file));
  Preferences::Delete("b");
  world.Step();
  EXPECT_EQ(Files::ReadText(file), R"({"a":1})");
}

TEST_F(PreferencesTest, ADamagedFileIsSetAside) {
  Files::CreateFolder(folder / "data");
  // The closing brace is missing, as after a write that was cut short.
  Files::Write(file, "{\"number\": 1");
  LogCapture log;
  EXPECT_FALSE(Preferences::Has("number"));
  EXPECT_EQ(log.Texts(LogType::Error).size(), 1u);
  EXPECT_TRUE(Files::Exists(file + ".damaged"));
  Preferences::SetInt("number", 2);
  Preferences::ReadAgain();
  EXPECT_EQ(Preferences::GetInt("number"), 2);
}

TEST_F(PreferencesTest, AFileNestedWithoutEndIsDamagedToo) {
  Files::CreateFolder(folder / "data");
  // A parser that calls itself for each bracket would run out of stack here, so depth has to be
  // limited.
  Files::Write(file, "{\"deep\":" + std::string(1000000, '['));
  LogCapture log;
  EXPECT_FALSE(Preferences::Has("deep"));
  EXPECT_TRUE(Files::Exists(file + ".damaged"));
}

TEST_F(PreferencesTest, AFileThatCannotBeReadNowIsNotWrittenOver) {
  Preferences::SetInt("old", 5);
  // Stores "old" and forgets it in memory, so the next access must open the file.
  Preferences::ReadAgain();
  rlimit files;
  getrlimit(RLIMIT_NOFILE, &files);
  // With a soft limit of 0 no further file can be opened. The hard limit stays as it was, since
  // the soft one could not be raised again otherwise.
  const rlimit none = {0, files.rlim_max};
  setrlimit(RLIMIT_NOFILE, &none);
  // Failing to open is not the same as having no file: going on with an empty set would let the
  // next write wipe out "old".
  EXPECT_THROW(Preferences::SetInt("new", 1), InputOutputError);
  setrlimit(RLIMIT_NOFILE, &files);
  Preferences::SetInt("new", 1);
  Preferences::ReadAgain();
  EXPECT_EQ(Preferences::GetInt("old"), 5);
}

TEST_F(PreferencesTest, LastAsLongAsTheProgramWithoutADataFolder) {
  // Without a folder there is nowhere to write, so the values live in memory alone.
  Application::current.persistentDataPath = "";
  Preferences::SetInt("number", 3);
  EXPECT_EQ(Preferences::GetInt("number"), 3);
}

}  // namespace
