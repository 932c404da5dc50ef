/*
 * Checks how settings reach the disk and survive when it refuses them. SettingsFiles::Save writes
 * the file at once and leaves a flushed copy to a worker; a refused text is kept in memory, served
 * by Read and tried again in later frames. Finish completes whatever is pending without waiting
 * for a frame. FullDisk makes writes fail for as long as it lives, so the scopes in these tests
 * mark when room returns.
 */
#include "engine/device/SettingsFiles.h"

#include <gtest/gtest.h>

#include "engine/device/Files.h"
#include "engine/device/Preferences.h"
#include "engine/device/WorkControl.h"
#include "engine/values/Error.h"
#include "support/FullDisk.h"
#include "support/World.h"

using namespace Engine;

namespace {

class SettingsFilesTest : public testing::Test {
 protected:
  World world;
  const std::string file = world.folder / "settings.json", copy = file + ".copy";
};

TEST_F(SettingsFilesTest, AFlushedCopyFollowsTheFile) {
  for (const char* text : {"1", "2", "3"}) {
    SettingsFiles::Save(file, text);
    EXPECT_EQ(Files::ReadText(file), text);
  }
  WorkControl::WaitForWorkers();
  EXPECT_EQ(SettingsFiles::ReadCopy(file), "3");

  SettingsFiles::Save(file, "4");
  // Unlike the copies above, this one is not awaited through the workers: Finish itself must leave
  // it complete.
  SettingsFiles::Finish();
  EXPECT_EQ(SettingsFiles::ReadCopy(file), "4");

  SettingsFiles::Save(file, "5");
  // A copy of "5" may still be under way; it must not bring either file back after the deletion.
  SettingsFiles::Delete(file);
  WorkControl::WaitForWorkers();
  EXPECT_FALSE(Files::Exists(file));
  EXPECT_FALSE(Files::Exists(copy));
}

TEST_F(SettingsFilesTest, WhatAFullDiskRefusesIsTriedEverMoreRarely) {
  SettingsFiles::Save(file, "old");
  {
    const FullDisk full;
    EXPECT_THROW(SettingsFiles::Save(file, "new"), InputOutputError);
    // Readers get the refused text, not the "old" that is still on the disk.
    EXPECT_EQ(SettingsFiles::Read(file), "new");
    SettingsFiles::Save(file, "newer");  // the player knows
    world.Step(1, 1);                    // refused again
  }
  EXPECT_EQ(Files::ReadText(file), "old");
  // The wait has grown to 2 after the second refusal: 1.5 is too early, and 1.5 + 0.5 = 2 is due.
  world.Step(1, 1.5);
  EXPECT_EQ(Files::ReadText(file), "old");
  world.Step(1, 0.5);
  EXPECT_EQ(Files::ReadText(file), "newer");
}

TEST_F(SettingsFilesTest, WhatNoStartWouldReadReplacesNothing) {
  Preferences::SetInt("number", 1);
  world.Step();
  // The text alone fills the limit, so with the JSON around it the file would be refused at the
  // next start. The smaller file stays in place and one error is logged.
  Preferences::SetText("diary", std::string(KeptFiles::kMostBytes, 'x'));
  world.Step();
  EXPECT_EQ(world.log.Texts(LogType::Error).size(), 1u);
  Preferences::ReadAgain();
  EXPECT_EQ(Preferences::GetInt("number"), 1);
}

TEST_F(SettingsFilesTest, TheEndOfTheProgramIsALastTry) {
  {
    const FullDisk full;
    EXPECT_THROW(SettingsFiles::Save(file, "new"), InputOutputError);
  }
  // Tries at once, whatever wait the earlier refusal has set.
  SettingsFiles::Finish();
  EXPECT_EQ(Files::ReadText(file), "new");
}

TEST_F(SettingsFilesTest, PreferencesOutliveAFullDiskAndAPowerFailure) {
  const std::string preferences = world.folder / "preferences.json";
  Preferences::SetInt("number", 1);
  world.Step();
  {
    const FullDisk full;
    Preferences::SetInt("number", 2);
    Preferences::ReadAgain();
    EXPECT_EQ(Preferences::GetInt("number"), 2);
  }
  SettingsFiles::Finish();
  // An emptied file, as a power failure may leave it, counts as damaged and not as having no
  // preferences; the copy supplies the 2.
  Files::Write(preferences, "");
  Preferences::ReadAgain();
  EXPECT_EQ(Preferences::GetInt("number"), 2);
  // No value was set since, but a file that was replaced by its copy is written again with the
  // next frame.
  world.Step();
  EXPECT_EQ(Files::ReadText(preferences), R"({"number":2})");
}

}  // namespace
