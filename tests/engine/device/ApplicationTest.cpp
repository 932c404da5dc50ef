/*
 * Checks how the program deals with its system: opening addresses, quitting, reading facts about
 * the device, following battery and network, and telling a language from a locale. Device::current
 * and Application::current are shared records that ReadSystem fills at once, while FollowSystem
 * refreshes them by way of a worker and the next frame. ApplicationControl is the tests' side of
 * it, which replaces the opener and remembers requests until SceneControl::Reset.
 */
#include "engine/device/Application.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/device/ApplicationControl.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/WorkControl.h"
#include "engine/script/ScriptState.h"
#include "support/EngineClasses.h"
#include "support/LogCapture.h"
#include "support/TemporaryFolder.h"
#include "support/World.h"

using namespace Engine;

namespace {

TEST(Application, RecordsWhatItAsksOfTheSystem) {
  World world;
  std::string opened;
  // Takes the place of the real opener, so nothing is launched, and shows that the space and the
  // semicolon arrive unchanged.
  ApplicationControl::SetOpener([&](const std::string& address) { opened = address; });
  Application::OpenUrl("market://details?id=game;touch x");
  EXPECT_EQ(opened, "market://details?id=game;touch x");
  EXPECT_EQ(ApplicationControl::OpenedAddresses(), std::vector{opened});

  EXPECT_FALSE(ApplicationControl::HasQuit());
  Application::Quit();
  EXPECT_TRUE(ApplicationControl::HasQuit());
  SceneControl::Reset();
  EXPECT_FALSE(ApplicationControl::HasQuit());
  EXPECT_TRUE(ApplicationControl::OpenedAddresses().empty());
}

TEST(Application, LearnsFromTheSystem) {
  World world;
  ReadSystem();
  const Device& device = Device::current;
  EXPECT_GT(device.memorySize, 100);
  EXPECT_GT(device.graphicsMemorySize, 50);
  EXPECT_GE(device.processorCount, 1);
  EXPECT_EQ(device.uniqueId.size(), 32u);
  EXPECT_EQ(device.operatingSystem.substr(0, 6), "Linux ");
  EXPECT_GE(MemoryUse::Read().reserved, MemoryUse::Read().allocated);
  const std::string id = device.uniqueId;
  // The unique id depends on the package id as well, so another program on the same device gets
  // another id.
  Application::current.packageId = "another";
  ReadSystem();
  EXPECT_NE(device.uniqueId, id);
}

TEST(Application, FollowsTheBatteryAndTheNetwork) {
  World world;
  ReadSystem();
  const auto read = [] { return std::pair(Device::current.batteryLevel, Application::current.reachability); };
  const auto now = read();
  // Picks a value that surely differs from the present one. With wrong values planted, finding the
  // right ones again proves that the system was read.
  const Reachability other = now.second == Reachability::None ? Reachability::MobileData : Reachability::None;
  Device::current.batteryLevel = 2;
  Application::current.reachability = other;
  FollowSystem();
  // The reading is done by a worker and its result taken over in a frame, so both the wait and the
  // step are needed, in this order.
  WorkControl::WaitForWorkers();
  world.Step();
  EXPECT_EQ(read(), now);

  Device::current.batteryLevel = 2;
  FollowSystem();  // it has just looked
  WorkControl::WaitForWorkers();
  world.Step();
  // The planted value survives because a second call so soon after the first does not read again.
  EXPECT_EQ(Device::current.batteryLevel, 2);
}

TEST(Application, HandsAddressesToTheSystemAsTheyAre) {
  World world;
  const TemporaryFolder folder;
  const std::string opened = folder / "opened";
  // A script of this name, first in PATH, catches the address in place of the desktop's own. It
  // writes to a side file and renames it, so the loop that waits for the file never meets half an
  // address.
  Files::Write(folder / "xdg-open",
               "#!/bin/sh\nprintf %s \"$1\" > " + opened + ".part; mv " + opened + ".part " + opened);
  std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
  const std::string path = std::getenv("PATH");
  setenv("PATH", (folder.Path().string() + ":" + path).c_str(), 1);

  ReadSystem();
  // Holds what a shell would expand or split: a command in $() and in backticks, a semicolon, an
  // ampersand, quotes and a space. It arrives unchanged only if no shell reads it.
  const std::string address = "https://game/?a=$(id);b=`id`&c=\"d\" 'e'";
  Application::OpenUrl(address);
  while (!Files::Exists(opened)) std::this_thread::yield();
  EXPECT_EQ(Files::ReadText(opened), address);

  LogCapture log;
  // Whoever opens a file may run it.
  for (const char* refused : {"--version", "https", "file:///usr/bin/true", "FILE:/usr/bin/true", "smb://host/true",
                              "https://game/\nfile:///usr/bin/true"}) {
    Application::OpenUrl(refused);
  }
  // One warning for each refusal: an option, a word without a colon, a file address in small and
  // in capital letters, a network share, and an address with a line break in it.
  EXPECT_EQ(log.Texts(LogType::Warning).size(), 6u);
  EXPECT_EQ(Files::ReadText(opened), address);
  setenv("PATH", path.c_str(), 1);
}

// The program runs a file from one of them.
TEST(Application, ScriptsCannotMoveItsFolders) {
  World world;
  EngineClasses();
  const auto scripts = ScriptState::Make();
  for (const std::string folder : {"dataPath", "streamingAssetsPath", "persistentDataPath"}) {
    // Run hands back the error as text, which has to name the very folder that was refused.
    const std::string error = scripts->Run("Engine.Application." + folder + " = '/tmp'", "move");
    EXPECT_NE(error.find(folder + " is read-only"), std::string::npos) << error;
  }
}

TEST(Application, KnowsLanguagesByTheirLocale) {
  // The numbers are values of SystemLanguage. Region or script matters for Chinese, where zh,
  // zh_CN and zh-Hant differ; both separators are understood, and endings such as .UTF-8 or @euro
  // change nothing.
  const std::pair<const char*, int> cases[] = {
      {"zh", 6},  {"zh_CN.UTF-8", 40}, {"zh-Hant-HK", 41}, {"fr_CA", 14}, {"de_AT@euro", 15},
      {"it", 21}, {"ja", 22},          {"ko_KR", 23},      {"pt_BR", 28}, {"es", 34}};
  for (const auto& [locale, number] : cases) {
    EXPECT_EQ(static_cast<int>(LanguageOfLocale(locale)), number) << locale;
  }
  for (const char* locale : {"", "C", "C.UTF-8", "en_GB"}) {
    EXPECT_EQ(LanguageOfLocale(locale), SystemLanguage::English) << locale;
  }
  // A code of three letters: judged by its first two it would pass for fi, which is Finnish.
  EXPECT_EQ(LanguageOfLocale("fil_PH"), SystemLanguage::Other);
}

}  // namespace
