/*
 * Checks the player's settings in config.json and the build constants in Const. ConfigUtil::Init
 * creates or repairs the file, changes are written at once, and what cannot be written is kept and
 * merged later. The first group compares what readers return with what is on disk, including
 * damaged, unreadable and full-disk cases. The second sets an application version or configuration
 * and calls SetContent before looking at the constants. Const and UrlReplaceModel hold static
 * values that outlast a test, so tests set those they depend on.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <limits>

#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "core/device/DeviceManager.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/SettingsFiles.h"
#include "support/FullDisk.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

using Engine::Application;
using Engine::LogType;
using testing::AnyOf;
using testing::HasSubstr;

namespace {

class ConfigTest : public testing::Test {
 protected:
  std::string File() const { return Engine::Files::ReadText(world.folder / "config.json"); }
  // The file is written before Init, so Init meets this content and not a new installation.
  void Start(std::string_view file) {
    world.Write("config.json", file);
    ConfigUtil::Init();
  }

  GameWorld world;
};

TEST_F(ConfigTest, ANewInstallationGetsTheDefaults) {
  Application::current.systemLanguage = Engine::SystemLanguage::German;
  ConfigUtil::Init();
  const JSONObject file(File());
  EXPECT_EQ(file.keys_count(), 27);
  EXPECT_EQ(file.GetField("DeviceType").n1(), -1);
  EXPECT_EQ(file.GetField("LanguageId").n1(), 1);
  EXPECT_EQ(file.GetField("MetaVersionDict").GetField("art").str(), "1.0");
  EXPECT_EQ(file.GetField("Account").print(), R"({"email":"","password":"","rid":"","register_time":0})");
  // A type without a default is reported, but the other fields are still written.
  EXPECT_TRUE(world.log.Has(LogType::Error, "Your param type no default!!!LocalHostPortString"));
  EXPECT_EQ(static_cast<int32_t>(ConfigType::LocalHostPortString), 26) << "Scripts also ask by number.";
  // The file holds account fields such as a password, so only its owner may read or write it.
  EXPECT_EQ(std::filesystem::status(world.folder / "config.json").permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

  DeviceManager::SetDeviceLevel();
  Const::InitFrameRate();
  EXPECT_TRUE(DeviceManager::IsHighLevel());
  EXPECT_EQ(Const::FrameRate, 60);
}

TEST_F(ConfigTest, ReadersAskForTheirKind) {
  Start(R"({"LastUid":4294967297,"SoundOn":1,"AccountUsername":5,"PU":"x","AccUid":1.5})");
  // 4294967297 is 2^32 + 1, so the 32-bit reader keeps the low half, 1, and the long reader gets
  // the whole number.
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::LastUid), 1);
  EXPECT_EQ(ConfigUtil::GetLongField(ConfigType::LastUid), 4294967297);
  EXPECT_EQ(ConfigUtil::GetFloatField(ConfigType::AccUid), 1.5f);
  // A value of another kind is not converted: the number 1 is no bool, and 5 is no string. The
  // reader then gives false, empty or 0, while HasField only asks whether the name is there.
  EXPECT_FALSE(ConfigUtil::GetBoolField(ConfigType::SoundOn));
  EXPECT_EQ(ConfigUtil::GetStringField(ConfigType::AccountUsername), "");
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::PU), 0);
  EXPECT_TRUE(ConfigUtil::HasField(ConfigType::PU));
  EXPECT_FALSE(ConfigUtil::HasField(ConfigType::LocalHostPortString));
}

TEST_F(ConfigTest, DamagedFilesAreReplaced) {
  for (const char* damaged : {"[]", "hello", ""}) {
    Start(damaged);
    EXPECT_EQ(JSONObject(File()).keys_count(), 27) << damaged;
    // The damage is put back after Init has repaired it, so the readers now meet it themselves and
    // must treat it as having no fields.
    world.Write("config.json", damaged);
    EXPECT_FALSE(ConfigUtil::HasField(ConfigType::PU));
    EXPECT_FALSE(ConfigUtil::HasConfigFile());
  }
}

TEST_F(ConfigTest, ChangesAreInTheFileAtOnce) {
  ConfigUtil::Init();
  ConfigUtil::ModifyField(ConfigType::SoundOn, false);
  ConfigUtil::ModifyField("DeviceType", 1);
  // Changed fields keep their place, so DeviceType stays first in the file.
  EXPECT_THAT(File(), HasSubstr(R"({"DeviceType":1,"DeviceConfigVersion":0,"SoundOn":false,)"));
  EXPECT_TRUE(File().ends_with("}\n"));

  // What cannot be read back never replaces the file.
  const std::string before = File();
  // JSON has no infinity, so the write is refused as a whole. The same name takes an empty array
  // afterwards, so the refusal does not stick.
  ConfigUtil::ModifyField("broken", std::numeric_limits<double>::infinity());
  EXPECT_EQ(File(), before);
  const JSONObject shared = JSONObject::Type::ARRAY;
  ConfigUtil::ModifyField("broken", shared);
  ConfigUtil::ModifyField("again", shared);
  EXPECT_THAT(File(), HasSubstr("\"broken\":[]"));
  EXPECT_EQ(world.log.Texts(LogType::Error).back(), "The settings cannot be written as JSON; the file stays as it is.");

  ConfigUtil::DeleteFile();
  // With the file gone the default true is back, and reading does not create a new file.
  EXPECT_TRUE(ConfigUtil::GetBoolField(ConfigType::SoundOn));
  EXPECT_FALSE(ConfigUtil::HasConfigFile());
}

TEST_F(ConfigTest, AFileThatCannotBeReadKeepsItsSettings) {
  const std::filesystem::path file = world.folder / "config.json", aside = world.folder / "aside";
  Start(R"({"LastUid":5,"PU":"kept"})");
  std::filesystem::rename(file, aside);
  // Opening this path works but reading from its start fails, which is different from a missing
  // file: the settings may still exist, so defaults must not replace them.
  std::filesystem::create_symlink("/proc/self/mem", file);  // there, but every reading fails
  ConfigUtil::Init();
  // The change cannot be merged into a file nobody can read, so it is held in memory, where
  // readers find it. PU is unknown for now and reads as empty.
  ConfigUtil::ModifyField(ConfigType::LastUid, 6);
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::LastUid), 6);
  EXPECT_EQ(ConfigUtil::GetStringField(ConfigType::PU), "");

  std::filesystem::remove(file);
  std::filesystem::rename(aside, file);
  // The next change finds the file readable and brings the held one along: LastUid 6 wins over the
  // stored 5, and PU comes from the file untouched.
  ConfigUtil::ModifyField(ConfigType::SoundOn, false);
  EXPECT_EQ(ConfigUtil::GetStringField(ConfigType::PU), "kept");
  const JSONObject stored(File());
  EXPECT_EQ(stored.GetField("LastUid").n1(), 6);
  EXPECT_EQ(stored.GetField("PU").str(), "kept");
  EXPECT_FALSE(stored.GetField("SoundOn").b());
}

TEST_F(ConfigTest, ChangesOutliveAFullDiskAndAPowerFailure) {
  ConfigUtil::Init();
  {
    // Writing fails as long as this object lives. The change has to survive in memory, even
    // through another Init.
    const FullDisk full;
    ConfigUtil::ModifyField(ConfigType::SoundOn, false);
    ConfigUtil::Init();  // a reload of the game
    EXPECT_FALSE(ConfigUtil::GetBoolField(ConfigType::SoundOn));
  }
  // With the disk free again, a single frame of two seconds is enough for the held change to reach
  // the file.
  world.Step(1, 2);
  EXPECT_THAT(File(), HasSubstr("\"SoundOn\":false"));
  Engine::SettingsFiles::Finish();
  // An empty file is what a power failure may leave. The default of SoundOn is true, so the false
  // read here must come from elsewhere than config.json.
  Start("");
  EXPECT_FALSE(ConfigUtil::GetBoolField(ConfigType::SoundOn));
}

TEST_F(ConfigTest, EachBackEndHasItsMetaVersion) {
  UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::online;
  Start(R"({"MetaVersionDict":{"dev":1.5}})");
  // The dictionary has only "dev", so "online" falls back to the version of the build.
  EXPECT_EQ(ConfigUtil::GetMetaVersion(), Const::META_VERSION);
  ConfigUtil::SetMetaVersion("1.10");
  EXPECT_EQ(ConfigUtil::GetMetaVersion(), "1.10");
  // The version is stored as a string, since the number 1.10 would come back as 1.1. The old
  // number 1.5 stays as it is and is still read as text.
  EXPECT_THAT(File(), HasSubstr(R"("MetaVersionDict":{"dev":1.5,"online":"1.10"})"));
  UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::dev;
  EXPECT_EQ(ConfigUtil::GetMetaVersion(), "1.5");
}

// IS_RELEASE is static and tests here clear it, so the constructor sets it anew for each test.
class ConstTest : public testing::Test {
 protected:
  ConstTest() {
    Application::current.streamingAssetsPath = InRepository("content/streaming");
    Const::IS_RELEASE = true;
  }

  GameWorld world;
};

TEST_F(ConstTest, ABuildIsConfiguredByItsEnvironment) {
  Const::LOG_CLOSE = false;
  Const::META_VERSION = "1.0";
  // IS_RELEASE comes from the block "online" and the other two from "common", so both blocks are
  // applied.
  world.Write("resources/Config/game_config.txt",
              R"({"online":{"IS_RELEASE":false},"common":{"LOG_CLOSE":true,"META_VERSION":"2.10"}})");
  Application::current.version = "2.10.7";
  Const::SetContent();
  EXPECT_FALSE(Const::IS_RELEASE);
  EXPECT_TRUE(Const::LOG_CLOSE);
  EXPECT_EQ(Const::META_VERSION, "2.10");
  // Only the first two parts of "2.10.7" make the number, and as a number 2.10 is 2.1.
  // META_VERSION is text and keeps its zero.
  EXPECT_EQ(Const::CLIENT_VERSION, 2.1f);
  EXPECT_TRUE(Const::GAME_START);
}

TEST_F(ConstTest, WhatTheConfigurationLacksStays) {
  // The order matters: "x.1" is no number, so the 3 of the round before stays.
  for (const auto& [text, number] : {std::pair("3", 3.0f), std::pair("x.1", 3.0f), std::pair("1.2.3", 1.2f)}) {
    Application::current.version = text;
    Const::SetContent();
    EXPECT_EQ(Const::CLIENT_VERSION, number);
  }
  EXPECT_TRUE(Const::IS_RELEASE);
}

TEST_F(ConstTest, TheGameComesAsAReleaseBuild) {
  world.UseResourcesOfGame();
  Const::SetContent();
  EXPECT_TRUE(Const::IS_RELEASE);
  // The build time is a whole hour. A stored time of 0 would give exactly 28800, the eight hours
  // that are added, so a larger result shows that a real time was read.
  EXPECT_EQ(Const::BUILD_VERSION_TIME() % 3600, 0);
  EXPECT_GT(Const::BUILD_VERSION_TIME(), 28800);
  UrlReplaceModel::StartReplaceUrl();
  EXPECT_EQ(Const::s_init_host, "127.0.0.1");
  EXPECT_EQ(Const::s_init_port, 27500);
}

TEST_F(ConstTest, TheBuildTimeIsTheFirstLine) {
  // Zero means not read yet, so this makes the next call look for the file instead of using a
  // value left by an earlier test.
  Const::S_BUILD_VERSION_TIME = 0;
  Application::current.streamingAssetsPath = world.folder.Path();
  // A missing file gives plain 0 without the eight hours, and the following call tries again.
  EXPECT_EQ(Const::BUILD_VERSION_TIME(), 0);
  world.Write("config/build_time_config.txt", "1700000000\n5");
  // The first line plus 28800 seconds; the 5 on the second line is ignored.
  EXPECT_EQ(Const::BUILD_VERSION_TIME(), 1700028800);
  EXPECT_TRUE(world.log.Has(LogType::Error, "RecordBuildTime:1"));
}

TEST_F(ConstTest, IdentifiersAndNamesOfBuilds) {
  Const::PackType = "Alpha";
  Const::SetContent();
  // With IS_RELEASE still true, "Alpha" is turned into "Beta". SetAppID comes after it in both
  // halves, so it sees the finished pack type.
  Const::SetPackType();
  EXPECT_EQ(Const::PackType, "Beta");
  EXPECT_TRUE(Const::isBVersion);
  Const::SetAppID();
  EXPECT_EQ(Const::APP_ID, Const::APP_STORE_ID);
  Const::IS_RELEASE = false;
  Const::PackType = "Alpha";
  // The same "Alpha" without IS_RELEASE is no B version, and the identifier then differs from the
  // one of the store.
  Const::SetPackType();
  EXPECT_FALSE(Const::isBVersion);
  Const::SetAppID();
  EXPECT_EQ(Const::APP_ID.size(), 10u);
  EXPECT_NE(Const::APP_ID, Const::APP_STORE_ID);
}

}  // namespace
