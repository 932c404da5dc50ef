// The platform services in the real program, with the desktop's stand-ins and the small server.

#include <gmock/gmock.h>

#include <thread>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "core/bus/MsgManager.h"
#include "core/device/DeviceIdentity.h"
#include "core/files/CrashSink.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/phone/DeepLinks.h"
#include "engine/phone/Store.h"
#include "engine/phone/Support.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "net/protocol/ServiceTexts.h"
#include "server/GameServer.h"
#include "services/purchases/IapManager.h"
#include "services/purchases/PayHelper.h"
#include "support/Repository.h"
#include "support/World.h"

using testing::Contains;
using testing::HasSubstr;
using testing::SizeIs;

namespace {

// The server and the data folder last for the whole test, while the world can be ended and started
// again on the same data, which is how the tests play a killed program. The destructor ends the
// world explicitly: the server is the last field and would otherwise be destroyed before the world
// that talks to it.
struct ShopSampleTest : testing::Test {
  ShopSampleTest() {
    server.RecordRequests();
    Start();
  }
  ~ShopSampleTest() override { End(); }

  void Start() {
    world.emplace();
    Options options;
    options.content = InRepository("content");
    options.data = data.Path();
    options.server = "127.0.0.1:" + std::to_string(server.Port());
    options.script = InRepository("content/examples/purchase.lua");  // for the start without a login; it is not run
    GameProgram::Start(options);
    ASSERT_TRUE(Until([] { return LuaManager::GameLua() != nullptr; }));
  }
  void End() { world.reset(); }

  // Sleeps between frames because the server answers in real time, not in game time. 10000 frames
  // of at least 2 ms allow 20 seconds or more. A condition that holds at once costs no frame, and
  // the last call counts what the final frame brought about.
  bool Until(const std::function<bool()>& condition) {
    for (int frame = 0; frame < 10000 && !condition(); ++frame) {
      world->Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return condition();
  }
  // A global that isn't set comes back as empty text. The tests wait on that: for "result" to be
  // filled, or for "old" to vanish with its state.
  static std::string Run(const std::string& lua) { return LuaManager::GameLua()->Load(lua, "test")().Text(); }
  void OpenShop() {
    Run("Shop = require('SampleShop') Shop.Open(function() isOpen = true end)");
    ASSERT_TRUE(Until([] { return Run("return isOpen") == "True"; }));
  }
  // Notes the code together with the gems at the moment of the callback: "0 7000" is a purchase
  // with its gems credited, "10104 0" a failure without them.
  static void Buy() { Run("Shop.Buy('300gems14', 42, function(code) result = code .. ' ' .. Shop.Gems() end)"); }
  // What the desktop's store has not finished yet; "[]" means that nothing is left to deliver.
  std::string Pending() const { return Engine::Files::ReadText(data / "desktop_store.json"); }

  TemporaryFolder data;
  std::optional<World> world;
  GameServer server{InRepository("server")};
};

TEST_F(ShopSampleTest, AScriptBuysAPackAndNoLogHasItsToken) {
  OpenShop();
  Buy();
  ASSERT_TRUE(Until([] { return Run("return result") != ""; }));
  EXPECT_EQ(Run("return result"), "0 7000");
  EXPECT_EQ(Pending(), "[]");
  const std::vector<Ledger::Entry> entries = server.GetLedger().Entries();
  ASSERT_THAT(entries, SizeIs(1));
  EXPECT_EQ(entries[0].user, 1001);
  EXPECT_THAT(world->log.Texts(), testing::Not(Contains(HasSubstr(entries[0].token))));
  for (const GameServer::Request& request : server.Received()) {
    const auto& command = request.message.request_list(0);
    // Works in both directions: a gem_recharge request has to carry the token, and a request of
    // another kind must not.
    EXPECT_EQ(command.request().find(entries[0].token) != std::string::npos, command.cmd() == "gem_recharge");
  }
}

TEST_F(ShopSampleTest, EachOfTwoCallersGetsHisOwnResult) {
  OpenShop();
  Run("for i = 1, 2 do Shop.Buy('300gems14', 42, function(code) results = (results or '') .. i .. ': ' .. code .. ' ' "
      "end) end");
  ASSERT_TRUE(Until([] { return Run("return results").find("1: ") != std::string::npos; }));
  // The results are strung together in the order of the answers. The second caller is refused with
  // 20719 while the first is still waiting, and the first then gets his 0. Waiting for "1: " is
  // therefore enough to have both.
  EXPECT_EQ(Run("return results"), "2: 20719 1: 0 ");
}

// The gems come after the answer, so a script that tells both has the last word right.
TEST_F(ShopSampleTest, APurchaseThatFailsAndIsDeliveredAllTheSameIsCreditedAfterItsResult) {
  OpenShop();
  Buy();
  // No frame has run since Buy, so this failure comes before the store's own delivery. The script
  // hears 10104 with no gems, and the total rises to 7000 only later.
  Engine::Store::Current().purchaseFailed({.id = "300gems14"}, Engine::PurchaseFailure::Unknown);
  ASSERT_TRUE(Until([] { return Run("return result") != ""; }));
  EXPECT_EQ(Run("return result"), "10104 0");
  EXPECT_TRUE(Until([] { return Run("return Shop.Gems()") == "7000"; }));
}

TEST_F(ShopSampleTest, AKillAndBrokenConnectionsCostNothing) {
  OpenShop();
  Buy();
  // Ends the program before a single frame could settle the purchase. The store's file is in the
  // data folder, which outlasts the world, so the next start finds the purchase there.
  End();
  EXPECT_THAT(Pending(), HasSubstr("300gems14"));
  server.GetLedger().SpoilNext(Ledger::Mishap::CloseBeforeCredit);
  // One try is cut off before the credit and another after it, when the server has booked the gems
  // but the game doesn't know. The try that follows must not book them again, hence the single
  // entry below.
  server.GetLedger().SpoilNext(Ledger::Mishap::CloseAfterCredit);
  Start();
  OpenShop();
  ASSERT_TRUE(Until([&] { return Pending() == "[]"; }));
  ASSERT_THAT(server.GetLedger().Entries(), SizeIs(1));
  // 42 was handed to Buy before the kill, so it has to be kept with the purchase.
  EXPECT_EQ(server.GetLedger().Entries()[0].pid, 42);
}

TEST_F(ShopSampleTest, ALostAnswerCostsNeitherTheGemsNorTheirTotal) {
  OpenShop();
  server.GetLedger().SpoilNext(Ledger::Mishap::CloseAfterCredit);
  Buy();
  // The server has credited the purchase, but its answer is lost, so the script sees a failure and
  // no gems.
  ASSERT_TRUE(Until([] { return Run("return result") == "10105 0"; }));
  Buy();
  // The second Buy settles the first purchase instead of adding one: the total is 7000 and not
  // 14000, and the ledger keeps one entry.
  EXPECT_TRUE(Until([] { return Run("return result") == "0 7000"; })) << Run("return result");
  EXPECT_THAT(server.GetLedger().Entries(), SizeIs(1));
}

TEST_F(ShopSampleTest, ThePurchaseOfAnotherAccountIsNobodyElses) {
  OpenShop();
  // So many refusals in a row keep the purchase open when it is tried again, so that it is still
  // waiting after the restart.
  for (int refusal = 0; refusal < 30; ++refusal) server.GetLedger().SpoilNext(Ledger::Mishap::Refusal, 500);
  Buy();
  ASSERT_TRUE(Until([] { return Run("return Shop.Awaited()") == "retry"; }));
  End();
  Start();
  OpenShop();
  // 1001 is the account that bought. It stands between two others, so the answer has to change
  // from "other" to "credit" and back as the user changes.
  for (const auto& [user, awaited] : {std::pair("2002", "other"), {"1001", "credit"}, {"-5", "other"}}) {
    Run(std::string("UtilUserData.SetUserId(") + user + ")");
    EXPECT_TRUE(Until([&] { return Run("return Shop.Awaited()") == awaited; })) << user;
  }
}

TEST_F(ShopSampleTest, TenReloadsLeaveOneOfEverything) {
  for (int reload = 0; reload < 10; ++reload) {
    Run("IapManager.Init() AIHelpUtil.StartUnreadMessageCountPolling('" + std::to_string(reload) + "') old = true");
    world->Step(2);
    MsgManager::Broadcast("system:reload");
    // There may be no script state in the middle of a reload, so the pointer is tested first.
    // "old" was set in the former state, and its absence shows that a new one has taken over.
    ASSERT_TRUE(Until([] { return LuaManager::GameLua() && Run("return old") == ""; }));
  }
  Run("IapManager.Init()");
  EXPECT_EQ(World::CountOf<PayHelper>(), 1);
  EXPECT_EQ(PayService::Payment::GetProductInfosCount(), 27);
  const Engine::Support& support = Engine::Support::Current();
  // Ten reloads and the last Init make eleven set-ups. A handler that isn't taken off on a reload
  // would raise one of these counts above 1.
  EXPECT_THAT((std::vector{Engine::Store::Current().delivered.Count(), Engine::DeepLinks::Current().activated.Count(),
                           support.initialised.Count(), support.loggedIn.Count(), support.messageArrived.Count()}),
              testing::Each(1));
}

TEST_F(ShopSampleTest, ThePortsLeadToTheServices) {
  Run(R"(local info = ReportAgentInitInfo()
         info.AgentType = ReportAgentType.FirebaseCrashlytics
         CrashReportAgentManager.InitWithInfo({info})
         MVUtil.InitSdk({'firebase'})
         StatAdjust.Init())");
  world->Step(3);
  const std::string& device = Engine::Device::current.uniqueId;
  EXPECT_EQ(DeviceIdentity::Current().GetIdfa(), device);
  EXPECT_EQ(ServiceTexts::Current().GetCountryCode(), "US");
  EXPECT_EQ(ServiceTexts::Current().GetAdjustDid(), device);
  EXPECT_EQ(ServiceTexts::Current().GetFirebaseId(), device);
  Engine::ServiceRecord record;
  CrashSink::Current().ReportException(std::runtime_error("lost"), "[NetSelection.CheckNetWorkThread] Error");
  // The tag in the name is made from the message: the brackets and the dot fall away, and the
  // blank becomes an underscore.
  EXPECT_THAT(record.Take(),
              testing::ElementsAre("CrashReports.report lost Ex.Ex_NetSelectionCheckNetWorkThread_Error\n"));
}

}  // namespace
