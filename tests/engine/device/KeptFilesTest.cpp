/*
 * Checks how files that the program keeps for itself are read when something unusable stands in
 * their place. KeptFiles::Read gives nothing for a missing file and an empty text for one it
 * refuses, which it renames to the ".damaged" name; ReadLog deletes instead. Discard clears a path
 * at once by moving what is there into a "discarded" folder, which a worker then empties. The last
 * test follows the same path through Preferences, which fall back on the copy.
 */
#include "engine/device/KeptFiles.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>

#include "engine/device/Discard.h"
#include "engine/device/Files.h"
#include "engine/device/Preferences.h"
#include "engine/device/SettingsFiles.h"
#include "engine/device/WorkControl.h"
#include "support/World.h"

using namespace Engine;

namespace {

struct KeptFilesTest : testing::Test {
  // A file that takes no place on the disk, and hours to read.
  static void MakeEndless(const std::string& path) {
    Files::Write(path, "{");
    // Growing the file to 2^40 bytes leaves a hole that most file systems do not store, so the
    // size has to be checked before reading.
    std::filesystem::resize_file(path, std::uintmax_t{1} << 40);
  }

  World world;
  const std::string file = world.folder / "file", aside = file + ".damaged";
};

TEST_F(KeptFilesTest, WhatNoHonestProgramWritesIsSetAsideUnread) {
  EXPECT_EQ(KeptFiles::Read(file), std::nullopt);
  Files::Write(file, "12345");
  EXPECT_EQ(KeptFiles::Read(file, 5), "12345");
  // The limit is inclusive: five bytes pass with a limit of 5 and are refused with 4.
  EXPECT_EQ(KeptFiles::Read(file, 4), "");
  EXPECT_EQ(Files::ReadText(aside), "12345");
  EXPECT_EQ(KeptFiles::Read(file), std::nullopt);

  MakeEndless(file);
  EXPECT_EQ(KeptFiles::Read(file), "");
  // The refused file has been renamed, so its path is free for the next obstacle, and whatever was
  // set aside before has to give way to it.
  Files::CreateFolder(file + "/full");
  EXPECT_EQ(KeptFiles::Read(file), "");
  EXPECT_TRUE(Files::FolderExists(aside + "/full"));
  // Opening a pipe without a writer would block, so its kind must be known before it is opened.
  mkfifo(file.c_str(), 0600);
  EXPECT_EQ(KeptFiles::Read(file), "");
  EXPECT_FALSE(Files::FolderExists(aside));
  std::filesystem::create_symlink("/dev/zero", file);
  EXPECT_EQ(KeptFiles::Read(file), "");
  // The link itself is moved; its target stays where it is.
  EXPECT_TRUE(std::filesystem::is_symlink(aside));
}

TEST_F(KeptFilesTest, ALogIsDeletedAndALinkToAnotherDiskIsFollowed) {
  MakeEndless(file);
  EXPECT_EQ(KeptFiles::ReadLog(file, 1000), "");
  EXPECT_FALSE(Files::Exists(file) || Files::Exists(aside));
  Files::Write(world.folder / "elsewhere", "mine");
  std::filesystem::create_symlink("elsewhere", file);
  EXPECT_EQ(KeptFiles::ReadLog(file, 1000), "mine");
}

TEST_F(KeptFilesTest, AFolderInTheWayIsGoneAtOnceAndDeletedByAWorker) {
  const std::string discarded = world.folder / "discarded";
  Files::CreateFolder(file + "/full");
  // A folder left from an earlier run must neither block the move nor survive the clean-up.
  Files::CreateFolder(discarded + "/1/of a killed run");
  Discard(file);
  EXPECT_FALSE(Files::FolderExists(file));
  WorkControl::WaitForWorkers();
  EXPECT_FALSE(Files::FolderExists(discarded));

  // With a plain file in the place of the folder, Discard still has to clear the path, and
  // DeleteDiscarded removes that file too.
  Files::Write(discarded, "of a script");
  Files::CreateFolder(file + "/full");
  Discard(file);
  EXPECT_FALSE(Files::FolderExists(file));
  DeleteDiscarded();
  WorkControl::WaitForWorkers();
  EXPECT_FALSE(Files::Exists(discarded));
}

TEST_F(KeptFilesTest, PreferencesComeBackFromTheirCopy) {
  Preferences::SetInt("number", 5);
  Preferences::Save();
  SettingsFiles::Finish();
  const std::string path = world.folder / "preferences.json";
  MakeEndless(path);
  Preferences::ReadAgain();
  EXPECT_EQ(Preferences::GetInt("number"), 5);
  // Nothing was changed since ReadAgain, yet Save has to write, because the values came from the
  // copy and the file itself is lost.
  Preferences::Save();
  EXPECT_EQ(Files::ReadText(path), R"({"number":5})");
}

}  // namespace
