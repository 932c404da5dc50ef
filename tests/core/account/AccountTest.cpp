/*
 * Checks what the core remembers of an account, a user, a language, the first server and the
 * loading time. Most of it is kept through ConfigUtil, which the fixture initialises before each
 * test. The fixture also plays the server's side: it is plugged in as ServerState, and a test sets
 * loginOver and table to choose what the core is told.
 */
#include <gmock/gmock.h>

#include "core/account/AccountUtil.h"
#include "core/account/LoginModel.h"
#include "core/account/ServerState.h"
#include "core/account/StatModel.h"
#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "engine/content/Resources.h"
#include "engine/device/ClockControl.h"
#include "support/GameWorld.h"

namespace {

// The constructor's body runs after the members are built, so ConfigUtil::Init finds the world
// ready. plug is declared last and therefore unplugged first, while the world still stands.
class AccountTest : public testing::Test, ServerState {
 protected:
  AccountTest() { ConfigUtil::Init(); }

  bool LoginOver() override { return loginOver; }
  // Hands the table out once: the exchange empties it, so a second request finds nothing.
  std::optional<std::vector<uint8_t>> TakeTable(std::string_view name) override {
    if (name != "account_login" || table.empty()) return {};
    const std::string data = std::exchange(table, "");
    return std::vector<uint8_t>(data.begin(), data.end());
  }

  GameWorld world;
  bool loginOver = false;
  std::string table;
  ScopedPort<ServerState> plug{this};
};

TEST_F(AccountTest, OnlyADigestOfThePasswordIsKept) {
  table = R"({"rid":"12345678901234567890"})";
  // Game time is in milliseconds and the registration time in seconds, so 1'700'000'000'000
  // becomes 1'700'000'000.
  TimerManager::SetGameTime(1'700'000'000'000);
  AccountUtil::ModifyAccountField("a@b.c", "secret", true);
  EXPECT_EQ(AccountUtil::AccountPassword(), "692A40DCF69F6A1314B5FC303391D66E");
  EXPECT_EQ(AccountUtil::AccountEmail(), "a@b.c");
  // Twenty digits are more than a signed 64-bit integer holds, so the id has to stay a text.
  EXPECT_EQ(AccountUtil::AccountRid(), "12345678901234567890");
  EXPECT_EQ(AccountUtil::AccointRegistTime(), 1'700'000'000);

  const std::string stored = ConfigUtil::GetField(ConfigType::Account).GetField("password").str();
  EXPECT_EQ(stored.find("secret"), std::string::npos);
  // With false the stored value is taken without a second digest, so the password reads as before.
  // The table was used up by the first call, which leaves the rid empty.
  AccountUtil::ModifyAccountField("a@b.c", stored, false);
  EXPECT_EQ(AccountUtil::AccountPassword(), "692A40DCF69F6A1314B5FC303391D66E");
  EXPECT_EQ(AccountUtil::AccountRid(), "");
}

TEST_F(AccountTest, ClearingAndReplacing) {
  AccountUtil::ModifyAccountField("a@b.c", "secret", true);
  EXPECT_TRUE(AccountUtil::HaveAccount());
  AccountUtil::ReplaceAccount();
  EXPECT_TRUE(AccountUtil::IsAccountReplace());
  EXPECT_FALSE(AccountUtil::HaveAccount());
  EXPECT_EQ(AccountUtil::AccointRegistTime(), 0);
  AccountUtil::ModifyAccountField("a@b.c", "secret", true);
  EXPECT_FALSE(AccountUtil::IsAccountReplace());

  // UpdateAccount changes what AccountEmail gives, while GetAccountEmail still has the address
  // from ModifyAccountField.
  AccountUtil::UpdateAccount("x", "y", "z", 5);
  EXPECT_EQ(AccountUtil::AccountEmail(), "x");
  EXPECT_EQ(AccountUtil::GetAccountEmail(), "a@b.c");
}

TEST_F(AccountTest, TextsOfDigitsStayTexts) {
  AccountUtil::ModifyGameLoginWay(3, "123456");
  AccountUtil::ModifyLoginFlag("42");
  // Initialising again makes the values come back from the configuration, where a text of digits
  // could turn into a number.
  ConfigUtil::Init();
  EXPECT_EQ(AccountUtil::AccountId(), "123456");
  EXPECT_EQ(AccountUtil::AccountType(), 3);
  EXPECT_EQ(AccountUtil::LoginFlag(), "42");
  AccountUtil::ClearGameLoginWay();
  EXPECT_EQ(AccountUtil::AccountId(), "");
  EXPECT_EQ(AccountUtil::AccountType(), 0);
}

// With no user set, the last one, 1, answers. Once 3 is set, the quick login key, 2, hides it
// until the login is over. A reset of the configuration keeps the last user.
TEST_F(AccountTest, BuildsInDevelopmentMayNameAnotherUser) {
  Const::IS_RELEASE = false;
  ConfigUtil::ModifyField(ConfigType::LastUid, 1);
  ConfigUtil::ModifyField(ConfigType::USE_QUICK_LOGIN, true);
  ConfigUtil::ModifyField(ConfigType::QUICK_LOGIN_KEY, 2);
  EXPECT_EQ(UtilUserData::GetUserId(), 1);
  UtilUserData::SetUserId(3);
  EXPECT_EQ(UtilUserData::GetUserId(), 2);
  loginOver = true;
  EXPECT_EQ(UtilUserData::GetUserId(), 3);
  ConfigUtil::ResetUserConfig();
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::LastUid), 3);
  UtilUserData::SetUserId(0);
}

TEST_F(AccountTest, TextsInTheLanguageThatIsSet) {
  world.UseResourcesOfGame();
  EXPECT_EQ(LoginModel::GetCurDocName(), "document_english.bytes.txt");
  ConfigUtil::ModifyField(ConfigType::LanguageId, 4);
  EXPECT_EQ(LoginModel::GetCurDocName(), "document_spain.bytes.txt");
  EXPECT_EQ(LoginModel::GetLoginAccountLabel(62031), "Aceptar");
  EXPECT_EQ(LoginModel::GetLoginAccountLabel(1), "");
  // The error text is in English although the language is set to Spanish.
  EXPECT_EQ(LoginModel::GetAccountErrLabel(1), "Network Error!\nPlease try later");
  EXPECT_EQ(GetCurLanguageString(21), "english");
  EXPECT_EQ(GetCurLanguageString(20), "czech");
  EXPECT_EQ(LoginModel::GetLangId(Engine::SystemLanguage::Russian), 0);
}

// Without a file the host and port stay as they are. Otherwise a release build reads the release
// entry, and other builds read the one under debug named by BACKSTAGE_SELECT. The text is split at
// the colon, and a port that is no number, as in a:x, gives 0.
TEST_F(AccountTest, TheFirstServerComesFromTheBuild) {
  Const::s_init_host = "";
  Const::s_init_port = 1;
  Const::IS_RELEASE = false;
  UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::test;
  UrlReplaceModel::StartReplaceUrl();
  EXPECT_EQ(Const::s_init_port, 1);
  world.Write("resources/Config/UrlReplaceJson.txt",
              R"({"release":{"socket_url":"a:x"},"debug":{"test":{"socket_url":"b:99"}}})");
  Engine::Resources::SetFolder(world.folder / "resources");
  UrlReplaceModel::StartReplaceUrl();
  EXPECT_EQ(Const::s_init_host + " " + std::to_string(Const::s_init_port), "b 99");
  Const::IS_RELEASE = true;
  UrlReplaceModel::StartReplaceUrl();
  EXPECT_EQ(Const::s_init_host + " " + std::to_string(Const::s_init_port), "a 0");
}

// Times go in as seconds and come out as milliseconds: 5 - 2 gives 3000, negative if the load is
// not valid. A new begin discards the old end, so the clock counts instead: 6.5 - 6 gives 500.
TEST_F(AccountTest, LoadingTimes) {
  StatModel::SetLoadBeginTime(2);
  StatModel::SetLoadEndTime(5);
  StatModel::SetValidLoad(true);
  EXPECT_EQ(StatModel::GetLoadTotalTime(), 3000);
  StatModel::SetValidLoad(false);
  EXPECT_EQ(StatModel::GetLoadTotalTime(), -3000);
  StatModel::SetValidLoad(true);
  StatModel::SetLoadBeginTime(6);
  Engine::ClockControl::SetRealTime(6.5);
  EXPECT_EQ(StatModel::GetLoadTotalTime(), 500);
}

}  // namespace
