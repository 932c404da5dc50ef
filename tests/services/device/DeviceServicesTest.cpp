/*
 * Drives deep links, device identifiers and the support desk through the engine's callbacks and
 * through script calls, and checks what reaches the scripts, the disk and the log. A test builds a
 * ServiceWorld before it calls a service. Where the next start of the game matters, a second world
 * is opened on the same TemporaryFolder after the first has gone out of scope, so that what the
 * first saved can be read back. Java answers are swapped by replacing or removing whole classes.
 */
#include <gmock/gmock.h>

#include "core/bus/MsgManager.h"
#include "core/settings/ConfigUtil.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/phone/DeepLinks.h"
#include "engine/phone/JavaControl.h"
#include "engine/phone/Support.h"
#include "engine/values/TypeInfo.h"
#include "services/ServiceWorld.h"
#include "services/device/AIHelpUtil.h"
#include "services/device/AndroidSetting.h"
#include "services/device/DeepLinkExternalLib.h"
#include "services/device/MavoUDID.h"
#include "services/device/ProxyDeepLinkManager.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

TEST(DeepLinks, WaitForTheLoadingAndComeAgainAtTheNextStart) {
  const TemporaryFolder data;
  std::vector<std::string> heard;
  const auto start = [&] {
    MsgManager::SetMsgToLuaCbk(
        [&](const std::string& key, const std::string& text) { heard.push_back(key + " " + text); });
    ProxyDeepLinkManager::Init();
    // A repeated Init must not subscribe again, or the link activated after loading would be heard
    // twice and the list at the end of the test would hold three entries.
    ProxyDeepLinkManager::Init();
  };
  {
    ServiceWorld world(data.Path());
    start();
    const auto& activate = Engine::DeepLinks::Current().activated;
    // Before loading ends one link is held back. The shop link replaces the first, and the link
    // with an empty action does not replace the shop link. In the message the id arrives as the
    // number 7 under msg_param.
    activate({{"action", "3"}});
    activate({{"id", "7"}, {"action", "shop"}});
    activate({{"action", ""}});
    EXPECT_THAT(heard, IsEmpty());
    ProxyDeepLinkManager::OnGameLoadFinished();
    EXPECT_THAT(heard, ElementsAre(R"(user:action_deep_link_received {"action":"shop","msg_param":{"id":7}})"));
    world.log.Clear();
    // At no depth may a value keep the settings from being written.
    for (const size_t depth : {30, 62, 63, 64, 98, 99, 126, 127, 198, 199, 254, 255, 510, 511, 998, 999, 100000}) {
      // The value is an array nested 30 to 100000 deep and 1e999 is beyond the range of a double.
      // Both look like JSON, so the settings must cope with them whether they are parsed or kept
      // as text.
      activate({{"action", "deep"}, {"value", std::string(depth, '[') + std::string(depth, ']')}, {"number", "1e999"}});
    }
    EXPECT_THAT(world.log.Texts(Engine::LogType::Error), IsEmpty());
    heard.clear();
    activate({{"action", "3"}});
  }
  ServiceWorld world(data.Path());
  start();
  ProxyDeepLinkManager::OnGameLoadFinished();
  // The list outlives both worlds. One entry comes from the link activated after loading in the
  // first world, the other from the same link read back at the second start.
  EXPECT_THAT(heard, ElementsAre(R"(user:action_deep_link_received {"action":3})",
                                 R"(user:action_deep_link_received {"action":3})"));
}

TEST(DeepLinks, TheOneThatOpensTheGameWaitsForItsManagers) {
  ServiceWorld world;
  std::vector<std::string> heard;
  MsgManager::SetMsgToLuaCbk([&](const std::string&, const std::string& text) { heard.push_back(text); });
  for (const std::string action : {"shop", "mail"}) {  // the second one comes during a reload
    // Nobody has called Init yet in the first round, and UnInit has already run in the second, so
    // the link must be kept until OnGameLoadFinished can pass it on.
    Engine::DeepLinks::Current().activated({{"action", action}});
    ProxyDeepLinkManager::Init();
    ProxyDeepLinkManager::OnGameLoadFinished();
    ProxyDeepLinkManager::UnInit();
  }
  EXPECT_THAT(heard, ElementsAre(R"({"action":"shop"})", R"({"action":"mail"})"));
}

TEST(DeepLinks, TokensCarryTheirIntegrityNumber) {
  ServiceWorld world;
  const std::string token = "5Qs0MJIgnethmSq4qfducsSATOX/RYlX3n95mWgDUzY71P8lC1eOUheI5A==";
  EXPECT_EQ(world.Run("return DeepLinkExternalLib.EncryptUrl('action=shop&id=7')"), token);
  // 43 is the length of the whole text: 16 characters of link, 8 of "&md5str=" and 19 digits. The
  // token's 60 Base64 characters, two of them padding, hold just as many bytes.
  EXPECT_EQ(world.Run("return RC4Crypto('0123456789abcdef'):Decode(DeepLinkExternalLib.FromBase64String('" + token +
                      "'), 0, 43)"),
            "action=shop&id=7&md5str=2946244262219951259");
  // The two characters cut off are the "==" padding, which is not needed for reading a token. A
  // changed first character, in contrast, no longer fits the integrity number.
  EXPECT_EQ(DeepLinkExternalLib::DecryptUrl(token.substr(0, token.size() - 2)), "action=shop&id=7");
  EXPECT_EQ(DeepLinkExternalLib::DecryptUrl("6" + token.substr(1)), "Error: invalid token");
  EXPECT_EQ(DeepLinkExternalLib::DecryptUrl("AAAA"), "Error: invalid token");
  // The link brings its own "&md5str=", so the number has to be split off at the last one; a split
  // at the first would return only "a".
  EXPECT_EQ(DeepLinkExternalLib::DecryptUrl(DeepLinkExternalLib::EncryptUrl("a&md5str=1")), "a&md5str=1");
  EXPECT_EQ(world.Run("return DeepLinkExternalLib.EncryptUrl(nil)"), "Error: inStr is null or empty");
  // A single character cannot make up one byte of Base64, so this ends in an exception and not in
  // an error text.
  EXPECT_THROW(DeepLinkExternalLib::DecryptUrl("A"), Engine::FormatError);
}

// Replaces the whole Java class, so a later call changes the answer for the same world. The id is
// captured by value because the lambda is called after this function has returned.
void AnswerAdvertisingId(const std::string& id) {
  Engine::JavaControl::SetClass({"mavo.android.notification.GooglePlayServiceProxy",
                                 {{"IsGooglePlayServicescEnable", [](const auto&) { return Engine::Value(true); }},
                                  {"GetIdfa", [id](const auto&) { return Engine::Value(id); }}}});
}

TEST(DeviceIds, TheFirstAdvertisingIdStays) {
  const TemporaryFolder data;
  {
    ServiceWorld world(data.Path());
    // The stored field is not valid JSON at first. The id must be saved all the same, since the
    // second world reads it back.
    ConfigUtil::ModifyField(ConfigType::PU, JSONObject::StringJson("damaged!"));
    // The Java side can answer with the name of an exception. That must not be taken for the first
    // id, or "ad-1" could no longer be stored.
    AnswerAdvertisingId("java.io.IOException");
    EXPECT_EQ(AndroidSetting::GetIdfa(), "");
    AnswerAdvertisingId("ad-1");
    EXPECT_EQ(AndroidSetting::GetIdfa(), "ad-1");
    EXPECT_THAT(Engine::Files::ReadText(data / "config.json"), testing::Not(HasSubstr("ad-1")));
  }
  ServiceWorld world(data.Path());
  AnswerAdvertisingId("ad-2");
  EXPECT_EQ(AndroidSetting::GetIdfa(), "ad-1");
}

TEST(DeviceIds, FallBackAndFailQuietly) {
  {
    ServiceWorld world;
    Engine::Device::current.uniqueId = "abcd";
    AnswerAdvertisingId(AndroidSetting::INVALID_IDFA);
    EXPECT_EQ(AndroidSetting::GetIdfa(), "abcd");
    EXPECT_EQ(AndroidSetting::GetGoogleAppId(), "desktop");
    // The unique id is filled up with zeros to 32 digits and split into groups of 8, 4, 4, 4 and
    // 12.
    EXPECT_EQ(MavoUDID::GetUDID(), "abcd0000-0000-0000-0000-000000000000");
    EXPECT_EQ(Engine::Files::ReadText(world.folder / "mavoudid.txt"), MavoUDID::GetUDID());
    EXPECT_EQ(world.Run("return MVCountryCode.GetCountryCode()"), "US");
  }
  ServiceWorld world;
  Engine::JavaControl::RemoveClass("game.Player");
  Engine::JavaControl::RemoveClass("com.mavo.sundrake.mvcountrycode.AcquireCountryCode");
  world.Run(
      "note(AndroidSetting.GetIdfa(), AndroidSetting.IsGooglePlayServiceEnabled(), MVCountryCode.GetCountryCode(), "
      "MavoUDID.GetUDID())");
  // The four results are joined by spaces, so the empty advertising id and the empty UDID show as
  // the leading and the trailing space.
  EXPECT_THAT(world.TakeNotes(), ElementsAre(" false nil "));
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "Android Context Null!"));
  world.Write("mavoudid.txt", "kept");
  // A text that is already in the file is returned as it stands, even though it does not have the
  // shape of a UDID.
  EXPECT_EQ(MavoUDID::GetUDID(), "kept");
}

TEST(Support, OpensWithThePlayersProfile) {
  ServiceWorld world;
  AIHelpUtil::InitAIHelp();
  Engine::ServiceRecord record;
  const char* open = "AIHelpUtil.OpenAIHelp('Ann', '1001', '7', 'vip', 'E1', '') AIHelpUtil.OpenAIHelpFAQ('', 'hi')";
  world.Run(open);
  // Calls made before the support desk reports that it is initialised are dropped and not queued:
  // the list further down holds a single round of login, update and show.
  EXPECT_THAT(record.Take(), IsEmpty());
  Engine::Support::Current().initialised();
  world.Run(open);
  EXPECT_THAT(record.Take(),
              ElementsAre(testing::AllOf(HasSubstr("Support.logIn 1001"), HasSubstr(R"("tags":"vip,k7")"),
                                         HasSubstr("iapuserlist/uid/1001/sid/-1")),
                          HasSubstr("Support.updateUser"), "Support.show E1"));
}

TEST(Support, EachCountArrivesOnce) {
  ServiceWorld world;
  Engine::Support& support = Engine::Support::Current();
  // Answers a fetch at once, from inside the call, so a count can arrive while the polling code is
  // still running.
  support.fetchUnreadCount = [&] { support.messageArrived(R"({"msgCount" : 3})"); };
  world.Run(R"(AIHelpUtil.InitAIHelp() AIHelpUtil.InitAIHelp()
               AIHelpUtil.SetMsgCountCallback(note)
               AIHelpUtil.StartUnreadMessageCountPolling('1'))");
  world.StepFor(2);
  support.initialised();
  world.StepFor(2);
  EXPECT_THAT(world.TakeNotes(), ElementsAre("3"));
  world.Run("AIHelpUtil.SetMsgCountInvokeWaitTime(-5) AIHelpUtil.StartUnreadMessageCountPolling('2')");
  world.StepFor(2.75);
  // A wait time of -5 must not lead to a request in each frame. Three counts in 2.75 seconds fit a
  // pause of about one second.
  EXPECT_THAT(world.TakeNotes(), SizeIs(3));
  // A further InitAIHelp ends the polling that is under way, so the next two seconds bring no
  // count.
  AIHelpUtil::InitAIHelp();
  world.StepFor(2);
  EXPECT_THAT(world.TakeNotes(), IsEmpty());

  // Quotes around the name are optional, and a match without digits is passed over in favour of a
  // later one, as "msgCount:x msgCount':4" gives 4. A lone minus and a number beyond 32 bits both
  // give 0.
  const std::pair<std::string, int32_t> texts[] = {{"msgCount: 3", 3},
                                                   {"msgCount\":-1", -1},
                                                   {"msgCount:x msgCount':4", 4},
                                                   {"msgCount:-", 0},
                                                   {"msgCount:99999999999", 0}};
  for (const auto& [text, count] : texts) EXPECT_EQ(AIHelpUtil::ExtractMsgCountRegex(text), count) << text;
}

}  // namespace
