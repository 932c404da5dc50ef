/*
 * Takes purchases through IapManager from the script's call to the server's credit and the store's
 * confirmation, and checks error codes, requests, record files and messages on the way. The
 * fixture is itself a Shop, so a test moves the parties separately: RunStoreEvents lets the store
 * speak, Serve lets the server answer, world->Step lets the game see the answer, and RunFor lets
 * time pass for all of them. Mishaps are given to the ledger before the request they are meant
 * for. Kill drops what the game holds in memory, which shows whether the record files alone are
 * enough to finish a purchase.
 */
#include "services/purchases/IapManager.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <filesystem>

#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "core/cipher/CryptCompress.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "services/purchases/PayHelper.h"
#include "services/purchases/Shop.h"
#include "telemetry/Log4NetFileManager.h"
#include "telemetry/Log4NetManager.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

namespace {

struct IapManagerTest : testing::Test, Shop {
  using Mishap = Ledger::Mishap;

  // Lets the store become ready before the test begins. Tests about a store that is not ready call
  // Kill first.
  IapManagerTest() { RunStoreEvents(); }

  void BuyAsInTheGuide() {
    world->Run(R"(IapManager.AsyncPurchase("300gems14", 42, false, 9, -1, 0, 3, 1, 6, "", ""))");
  }
  // Joins the last error code, the code of the failed purchase and the processing flag into one
  // text. A purchase under way reads "10105 0 true", a finished one "0 0 false".
  std::string Codes() {
    return world->Run(
        "return IapManager.GetLastErrorCode() .. ' ' .. IapManager.GetFailedErrorCode() .. ' ' .. "
        "tostring(IapManager.IsPurchaseProcessing())");
  }

  // The exact request for the first sale of BuyAsInTheGuide. Both gem_recharge and
  // operate_gem_recharge must send it unchanged, so it also shows that no detail is lost over a
  // restart.
  const std::string parameters =
      R"({"recharge_info":{"gems":7000,"store_type":1,"store_id":6,"pid":42,"need_operate_gem_recharge_uid":1001,)"
      R"("money":"USD","amount":"1","vip_level":3},"purchase_info":{"package_name":"game","purchase_token":"secret-1",)"
      R"("order_id":"1001","item_id":"300gems14"},"recharge_type":0})";
};

TEST_F(IapManagerTest, AScriptSellsAPack) {
  // The script's own handler throws after noting the data; the purchase must reach its end
  // regardless.
  world->Run("IapManager.OnTrackPurchase = function(json) note(json) error('broken tracking') end");
  BuyAsInTheGuide();
  // The script passed 9 and -1. The record holds the sequence number 10 and the 7000 gems that
  // belong to the product.
  EXPECT_THAT(FileText("iap_record.txt"),
              HasSubstr(R"("user_id":1001,"seq_no":10,"gem_num":7000,"product_id":"300gems14")"));
  // The record will hold the purchase token, so other users of the device must not be able to read
  // the file.
  EXPECT_EQ(std::filesystem::status(data / "iap_record.txt").permissions() & std::filesystem::perms::others_read,
            std::filesystem::perms::none);
  EXPECT_EQ(Codes(), "10105 0 true");
  RunFor(1);
  EXPECT_THAT(requests, ElementsAre("gem_recharge " + parameters));
  EXPECT_EQ(Codes(), "0 0 false");
  EXPECT_THAT(world->StepsOf(2), ElementsAre("0", "100", "200", "300", "400"));
  EXPECT_TRUE(sales[0].isConfirmed);
  EXPECT_TRUE(AreFilesEmpty());
  EXPECT_THAT(messages, IsEmpty());
  EXPECT_THAT(world->TakeNotes(), ElementsAre(AllOf(StartsWith(R"({"m_gem_num":7000,"m_store_type":1,)"),
                                                    HasSubstr(R"("m_transaction_id":"secret-1")"))));
}

TEST_F(IapManagerTest, TheServerGivesWhatTheProductGivesWhateverAScriptAsksFor) {
  for (const char* product : {"100gems14", "200gems14", "300gems14"}) {
    world->SetGlobal("product", std::string(product));
    // Asks for two billion gems. The ledger must show the product's own amount, so the number from
    // the script must not reach the server as the amount to give.
    world->Run("IapManager.AsyncPurchase(product, 42, false, 0, 2000000000, 0, 3, 1, 6, '', '')");
    RunFor(2);
    EXPECT_EQ(ledger.Entries().back().gems, IapManager::GetGemByProductId(product));
  }
}

TEST_F(IapManagerTest, KilledAfterTheCreditItOnlyConfirms) {
  BuyAsInTheGuide();
  RunStoreEvents();
  Serve();
  // The server has credited the token, but no step has passed in which the game could see the
  // answer. After the restart the game knows only its record and has to ask again.
  Kill();
  RunFor(5);
  EXPECT_THAT(requests, ElementsAre("gem_recharge " + parameters, "operate_gem_recharge " + parameters));
  EXPECT_THAT(world->StepsOf(3), ElementsAre("0", "100", "failed 2"));
  EXPECT_TRUE(sales[0].isConfirmed);
  // The credit was given before the kill, so the scripts are not told of a delayed purchase. The
  // next test, where the credit comes after the restart, expects that message.
  EXPECT_THAT(messages, IsEmpty());
}

TEST_F(IapManagerTest, KilledBeforeTheRequestTheScriptsHearOfItAfterTheLogin) {
  BuyAsInTheGuide();
  RunStoreEvents();
  Kill();
  // Until the login is over nothing may be sent, even though the record has been on disk since
  // before the kill.
  BinDatabase::SetLoginOver(false);
  RunFor(10);
  EXPECT_THAT(requests, IsEmpty());
  BinDatabase::SetLoginOver(true);
  RunFor(10);
  EXPECT_THAT(requests, ElementsAre("operate_gem_recharge " + parameters));
  EXPECT_THAT(messages, ElementsAre("user:action_delay_purchase_success uid:1001,gem_num:7000"));
}

TEST_F(IapManagerTest, APurchaseGoesToTheAccountThatHasPaidWhoeverPlaysNow) {
  // The id does not fit into 32 signed bits: 3000000000 less 4294967296 is -1294967296. The file
  // and the script message keep the signed form, while the request must turn it back into
  // 3000000000.
  UtilUserData::SetUserId(static_cast<int32_t>(3'000'000'000));
  BuyAsInTheGuide();
  RunStoreEvents();
  EXPECT_THAT(FileText("awaiting_confirm_iap_record.txt"), HasSubstr(R"("user_id":-1294967296,)"));
  Kill();  // and 1001 plays
  RunFor(10);
  EXPECT_THAT(requests, ElementsAre(HasSubstr(R"("need_operate_gem_recharge_uid":3000000000,)")));
  EXPECT_THAT(messages, ElementsAre("user:action_delay_purchase_success uid:-1294967296,gem_num:7000"));
}

TEST_F(IapManagerTest, ATimedOutPurchaseBlocksOthersUntilItIsRetried) {
  // The server stays silent, so only the game's own time limit can end the wait.
  ledger.SpoilNext(Mishap::Silence);
  // With the time scale at 0 scaled time stands still, so the limit has to be counted in real
  // time.
  Engine::Clock::SetTimeScale(0);
  world->Run(R"(local host = Engine.Scene.MakeNode("host"):AddComponent("NotiHelper")
                sale = host:StartRoutine(IapManager.SyncPurchase("300gems14", 42, false, 9, -1, 0, 3, 1, 6, nil, nil)))");
  RunFor(15);
  // Still waiting after 15 seconds and finished after 17, so the limit lies between the two.
  EXPECT_EQ(Codes(), "10105 -1 true");
  RunFor(2);
  EXPECT_EQ(Codes(), "10105 -1 false");
  EXPECT_EQ(world->Run("return sale.isRunning"), "False");
  // A timed-out purchase may have been paid. Another product is therefore refused with 20719 until
  // the first is settled.
  EXPECT_EQ(Buy("100gems14", 1), 20719);
  // The last argument asks for a retry, which works only for the product that failed: 100gems14
  // gets 37100, 300gems14 goes through.
  Buy("100gems14", 1, true);
  EXPECT_EQ(Codes(), "10105 37100 false");
  Buy("300gems14", 1, true);
  RunFor(1);
  EXPECT_EQ(Codes(), "0 0 false");
  // The retry passed pid 1, yet both requests carry the recorded pid 42 and the same token, so the
  // server can recognise the second as a repeat.
  EXPECT_THAT(requests, ElementsAre("gem_recharge " + parameters, "gem_recharge " + parameters));
}

TEST_F(IapManagerTest, AnAnswerThatCameWhileTheGameStoodStillCounts) {
  BuyAsInTheGuide();
  RunStoreEvents();
  Serve();
  // One step jumps 20 seconds, beyond the limit seen in the test above. The waiting answer has to
  // be looked at before the time limit is.
  world->Step(1, 20);
  EXPECT_EQ(Codes(), "0 0 false");
}

TEST_F(IapManagerTest, TheStoresFailuresEndThePurchase) {
  using enum Engine::PurchaseFailure;
  for (const auto& [failure, code] :
       {std::pair(UserCancelled, 10110), {PaymentDeclined, 10110}, {SignatureInvalid, 10104}}) {
    nextFailure = failure;
    Buy("300gems14", 5);
    RunStoreEvents();
    EXPECT_EQ(Codes(), std::to_string(code) + " 0 false");
    // The purchase ended without payment, so its record moves from this file to the one for failed
    // purchases.
    EXPECT_EQ(FileText("iap_record.txt"), "{}");
    EXPECT_THAT(FileText("last_failed_iap_record.txt"), HasSubstr(R"("project_id":5)"));
  }
  EXPECT_EQ(Buy("50gems14", 6), 10104);
  EXPECT_THAT(world->operationLog, Contains("[IAP_TRACK] Purchase iap failed: ProductNotFound"));
  // Without room for the record the purchase must not reach the store, since after a kill nothing
  // would tell whose it was. The empty sales list at the end confirms it.
  WithFullDisk([&] { Buy("300gems14", 7); });
  EXPECT_EQ(Codes(), "10104 0 false");
  // A product that is not in the catalogue raises an error in the script and must not leave a
  // purchase marked as under way.
  EXPECT_THAT(world->ErrorOf("IapManager.AsyncPurchase('gold', 1, false, 0, 0, 0, 0, 0, 0, '', '')"),
              HasSubstr("gold"));
  EXPECT_EQ(Codes(), "10104 0 false");
  EXPECT_THAT(sales, IsEmpty());
}

TEST_F(IapManagerTest, AMovedRecordStaysInItsFileUntilTheOtherIsWritten) {
  // A folder with the file's name makes just this one file impossible to write, while the rest of
  // the disk works.
  Engine::Files::CreateFolder(data / "last_failed_iap_record.txt");
  nextFailure = Engine::PurchaseFailure::UserCancelled;
  Buy("300gems14", 5);
  RunFor(4);
  // The move writes the new place first and clears the old one afterwards, so a failure in between
  // leaves the record in its first file. Once the folder is gone, the move is completed within
  // four seconds.
  EXPECT_THAT(FileText("iap_record.txt"), HasSubstr(R"("project_id":5)"));
  Engine::Files::Delete(data / "last_failed_iap_record.txt");
  RunFor(4);
  EXPECT_EQ(FileText("iap_record.txt"), "{}");
  EXPECT_THAT(FileText("last_failed_iap_record.txt"), HasSubstr(R"("project_id":5)"));
}

TEST_F(IapManagerTest, TheAnswerForAnOldTokenDoesNotConfirmANewOne) {
  Deliver(Sell("300gems14", 0));
  Serve();
  // Both sales are of one product, and the second is delivered before the game has seen the answer
  // for the first. Its own request will be refused, so a confirmation after this step could only
  // come from the first one's answer.
  ledger.SpoilNext(Mishap::Refusal, 500);
  Deliver(Sell("300gems14", 0));
  world->Step();
  EXPECT_FALSE(sales[1].isConfirmed);
  RunFor(5);
  EXPECT_TRUE(sales[1].isConfirmed);
}

TEST_F(IapManagerTest, TwoPaidPurchasesOfAProductAreBothInTheFile) {
  Deliver(Sell("300gems14", 0));
  Deliver(Sell("300gems14", 0));
  // A file with a single place for each product would lose one of the two tokens.
  EXPECT_THAT(FileText("awaiting_confirm_iap_record.txt"), AllOf(HasSubstr("secret-1"), HasSubstr("secret-2")));
}

TEST_F(IapManagerTest, ThePlayersPurchaseGoesOnBesideDelayedOnes) {
  Buy("300gems14", 42);
  // These deliveries belong to no purchase the player has started. The first is requested at once;
  // the second has to wait, as the log line shows.
  Deliver(Sell("100gems14", 0));
  Deliver(Sell("200gems14", 0));  // set aside
  EXPECT_THAT(world->operationLog, Contains(HasSubstr("Requesting recharge, skip.")));
  RunStoreEvents();
  // One request is the player's and one is for the delayed 100gems14. The third sale follows when
  // a place is free.
  EXPECT_EQ(Serve(), 2);
  RunFor(4);
  EXPECT_EQ(Codes(), "0 0 false");
  EXPECT_THAT(ledger.Entries(), SizeIs(3));
  EXPECT_TRUE(AreFilesEmpty());
}

TEST_F(IapManagerTest, APurchaseThatIsPutOffKeepsItsDetailsForTheNextDelivery) {
  // After this refusal the purchase is over for the player but still paid, so its record has to
  // last until the store delivers the token again.
  ledger.SpoilNext(Mishap::Refusal, 37600);
  Buy("300gems14", 42);
  RunFor(10);
  EXPECT_EQ(Codes(), "10105 37600 false");
  EXPECT_EQ(Buy("300gems14", 43), 10105);  // which the store refuses
  RunFor(1);
  RepeatDeliveries();
  RunFor(1);
  ASSERT_THAT(ledger.Entries(), SizeIs(1));
  // The refused second attempt used pid 43. It must not overwrite the details under which the
  // money was taken.
  EXPECT_EQ(ledger.Entries()[0].pid, 42);
  EXPECT_EQ(FileText("last_failed_iap_record.txt").find("secret-"), std::string::npos);
}

struct PutOffAfterItsEndTest : IapManagerTest {
  // Credited and confirmed while the disk is full; after the kill the server puts the token off.
  PutOffAfterItsEndTest() {
    Buy("300gems14", 42);
    RunStoreEvents();
    // The credit and the confirmation go through, but the finished record cannot be taken off the
    // disk. After the kill it looks like an open purchase although nothing is owed.
    WithFullDisk([&] { RunFor(1); });
    Kill();
    ledger.SpoilNext(Mishap::Refusal, 37600);
    RunFor(10);
    EXPECT_TRUE(sales[0].isConfirmed);
    EXPECT_THAT(FileText("last_failed_iap_record.txt"), HasSubstr("secret-1"));
    // The tests that follow count only their own requests.
    requests.clear();
  }
};

TEST_F(PutOffAfterItsEndTest, EachStartAsksOnceUntilItIsSettled) {
  // A refusal with 500 leaves the matter open. Within this start it is not asked again, and the
  // product can be bought meanwhile; the second start asks once more and settles it.
  ledger.SpoilNext(Mishap::Refusal, 500);
  Kill();
  RunFor(20);
  EXPECT_THAT(requests, SizeIs(1));
  EXPECT_TRUE(IapManager::CheckPurchasePreCondition(false, "300gems14"));
  Kill();
  RunFor(20);
  EXPECT_THAT(requests, SizeIs(2));
  // Asking again for a credited token must not add a second entry.
  EXPECT_THAT(ledger.Entries(), SizeIs(1));
  EXPECT_TRUE(AreFilesEmpty());
}

TEST_F(PutOffAfterItsEndTest, ANewerPurchaseKeepsItsDetails) {
  // The store reports a failure but sells all the same, and the payment comes later. The product
  // now has two leftovers, the old token and the newer purchase with pid 43.
  nextFailure = Engine::PurchaseFailure::Unknown;
  nextChoice = Choice::PayLater;
  sellsAllTheSame = true;
  Buy("300gems14", 43);
  RunFor(1);
  // The old token is put off once more after the restart. Storing it again must not displace the
  // details of pid 43, which the late payment needs.
  ledger.SpoilNext(Mishap::Refusal, 37600);
  Kill();
  RunFor(10);
  Clear(sales[1]);
  RunFor(1);
  ASSERT_THAT(ledger.Entries(), SizeIs(2));
  EXPECT_EQ(ledger.Entries()[1].pid, 43);
}

TEST_F(IapManagerTest, APutOffPurchaseThatIsDeliveredDuringItsRequestIsSentAgain) {
  ledger.SpoilNext(Mishap::Refusal, 37600);
  Buy("300gems14", 42);
  RunFor(1);
  Kill();
  RunStoreEvent();  // the store is ready, but slow to deliver
  // During these four seconds the game sends the leftover record on its own. The store then
  // delivers the same token while that request is still open.
  world->StepFor(4);
  RunStoreEvents();
  ledger.SpoilNext(Mishap::Refusal, 500);
  // The delivery must not start a second request beside the open one. It must, however, lead to a
  // new attempt after the refusal, unlike a leftover that is asked for only once per start.
  EXPECT_EQ(Serve(), 1);
  RunFor(5);
  EXPECT_TRUE(sales[0].isConfirmed);
  EXPECT_TRUE(AreFilesEmpty());
}

TEST_F(IapManagerTest, ALateRepeatOfAPutOffPurchaseIsNotTheNextPurchase) {
  ledger.SpoilNext(Mishap::Refusal, 37600);
  Buy("300gems14", 42);
  RunFor(1);
  Reload();
  RunFor(1);
  Buy("100gems14", 43);
  RunFor(1);
  Buy("300gems14", 44);
  // The old token arrives while a new purchase of the same product waits for its own. Matching by
  // product alone would credit the old token with pid 44 and leave the new purchase without its
  // details.
  Deliver(sales[0]);
  Serve();
  world->Step();
  RunFor(5);
  EXPECT_EQ(Codes(), "0 0 false");
  ASSERT_THAT(ledger.Entries(), SizeIs(3));
  EXPECT_EQ(ledger.Entries()[2].pid, 44);
}

TEST_F(IapManagerTest, ARefusedDelayedPurchaseDoesNotStarveTheOthers) {
  for (int i = 0; i < 6; ++i) ledger.SpoilNext(Mishap::Refusal, 500);
  Deliver(Sell("100gems14", 0));
  Deliver(Sell("200gems14", 0));
  RunFor(13);
  std::string order;
  for (const std::string& request : requests) order += request.find("100gems14") != request.npos ? '1' : '2';
  // 1 stands for 100gems14 and 2 for 200gems14. Each gets three of the six requests; if the first
  // were repeated until it succeeded, the text would begin with 111.
  EXPECT_EQ(order, "122121");
}

TEST_F(IapManagerTest, ADelayedSubscriptionWaitsAndEndsOnlyWhenItIsCreditedOrVoid) {
  checksRules = false;
  PayService::Payment::AddProduct("30days", Engine::ProductType::Subscription);
  // The three answers are used up in this order. After 32010 and 500 the sale stays open, while
  // 37200 ends it: the store gets its confirmation although nothing was credited.
  for (const int32_t code : {32010, 500, 37200}) ledger.SpoilNext(Mishap::Refusal, code);
  Deliver(Sell("30days", 0));
  // A delayed subscription is held back at first: no request in 19 seconds, two by second 49 and
  // the third by second 109.
  RunFor(19);
  EXPECT_THAT(requests, IsEmpty());
  RunFor(30);
  EXPECT_THAT(requests, SizeIs(2));
  EXPECT_FALSE(sales[0].isConfirmed);
  RunFor(60);
  EXPECT_THAT(requests, SizeIs(3));
  EXPECT_TRUE(sales[0].isConfirmed);
}

TEST_F(IapManagerTest, APurchaseThatTheServerRefusesIsSentEverMoreRarely) {
  for (int i = 0; i < 100; ++i) ledger.SpoilNext(Mishap::Refusal, 500);
  Deliver(Sell("300gems14", 0));
  RunFor(60);
  // Together the bounds describe a pause that grows and then levels off. A fixed pause of 4
  // seconds would give about 150 requests in ten minutes; one that kept growing past a minute
  // would fall below 12.
  EXPECT_GE(requests.size(), 4u);
  RunFor(540);
  EXPECT_LE(requests.size(), 17u);
  EXPECT_GE(requests.size(), 12u) << "the pause grows beyond a minute";
}

TEST_F(IapManagerTest, ADeliveryBeforeTheStoreIsReadyIsCredited) {
  // After the restart the store has not yet reported that it is ready, so the delivery comes
  // earlier than the game expects. It must be kept and requested with the product's own recharge
  // type, 15.
  Kill();
  Deliver(Sell("registration1", 0));
  RunFor(1);
  EXPECT_THAT(requests, ElementsAre(testing::EndsWith(R"("recharge_type":15})")));
  EXPECT_TRUE(sales[0].isConfirmed);
  EXPECT_THAT(messages, IsEmpty());
}

TEST_F(IapManagerTest, StrayEventsOfTheStoreChangeNothing) {
  Engine::Store& store = Engine::Store::Current();
  // No purchase is open here. The events lack, in turn, a purchase, a product, a receipt, a known
  // product and a token, and none of them may leave an error code or cause a request.
  store.purchaseFailed({.id = "300gems14"}, Engine::PurchaseFailure::Unknown);
  store.delivered({});
  store.delivered({{.id = "300gems14", .transactionId = "t"}, {}});
  store.delivered({{.id = "unknown", .transactionId = "t"}, {{"unknown", "1", "t"}}});
  store.delivered({{.id = "300gems14", .transactionId = "t"}, {{"300gems14", "1", ""}}});
  RunFor(4);
  EXPECT_EQ(Codes(), "0 0 false");
  EXPECT_THAT(requests, IsEmpty());

  // Neither a failure nor an empty delivery ends a purchase that is paid.
  Buy("300gems14", 42);
  RunStoreEvents();
  // The token has already been delivered, so the purchase is paid and waits only for the server. A
  // late failure must not release it.
  store.purchaseFailed({.id = "300gems14"}, Engine::PurchaseFailure::Unknown);
  store.delivered({{.id = "300gems14"}, {}});
  EXPECT_EQ(Codes(), "10105 -1 true");
  RunFor(1);
  // The sale is settled by now. Its repeat is logged but must not be sent to the server again.
  Deliver(sales[0]);
  RunFor(1);
  EXPECT_THAT(requests, SizeIs(1));
  EXPECT_TRUE(world->log.Has(Engine::LogType::Error, "[IAP_TRACK] Receive repeat purchase result 2 times"));
}

TEST_F(IapManagerTest, ExtraAndCustomParameters) {
  const auto rechargeInfo = [&](const std::string& extra, const std::string& custom) {
    world->SetGlobal("extra", extra);
    world->SetGlobal("custom", custom);
    const std::string json = world->Run(
        "return IapManager.GetGemRechargeRequest(IapPurchaseInfo('x', 9007199254740993, 0, 5, 2, 0, 0, extra, 0, "
        "custom)).json_param");
    // Cuts off the fixed beginning so that the cases show only what varies. If one of those fields
    // changed, nothing would be cut and the comparison would fail.
    return Engine::Replace(
        JSONObject(json).GetField("recharge_info").print(),
        R"({"gems":5,"store_type":0,"store_id":0,"pid":9007199254740993,"need_operate_gem_recharge_uid":1001,)", "");
  };
  // Custom fields may add to the request but not replace its own: x gets through, while gems stays
  // 5 and vip_level stays 2.
  EXPECT_EQ(rechargeInfo(R"({"a":1})", R"({"gems":1,"x":2,"vip_level":9})"), R"("extra":{"a":1},"x":2,"vip_level":2})");
  // An extra that is not JSON is sent as a plain string, and a custom text that is not JSON is
  // left out.
  EXPECT_EQ(rechargeInfo("plain text", "no json"), R"("extra":"plain text","vip_level":2})");
  EXPECT_THAT(rechargeInfo(std::string(100000, '['), ""), StartsWith(R"("extra":"[[[)"));
}

TEST_F(IapManagerTest, DamagedFilesAreSetAsideWithTheirGoodRecordsKept) {
  Buy("300gems14", 42);
  RunStoreEvents();
  const std::string path = data / "iap_record.txt", whole = Engine::Files::ReadText(path);
  const std::string good = JSONObject(FileText("iap_record.txt")).GetField("300gems14").print();
  // Builds a file with two records: the good one under its product, and a copy under "bad" in
  // which one piece is replaced. The piece must match the printed record exactly, or the copy
  // stays undamaged.
  const auto beside = [&](const char* what, const char* by) {
    return CryptCompress::EncryptString(R"({"bad":)" + Engine::Replace(good, what, by) + R"(,"300gems14":)" + good +
                                        "}");
  };
  // The first four texts cannot be read as a table of records at all, so nothing is kept. In the
  // others only the copy is bad, through a number beyond 32 bits, a string, a fraction or a
  // missing field, and the good record must survive.
  const std::pair<std::string, int32_t> cases[] = {
      {"", 0},
      {"!?", 0},
      {whole.substr(0, whole.size() / 2), 0},
      {CryptCompress::EncryptString("[1]"), 0},
      {beside(R"("gem_num":7000)", R"("gem_num":3000000000)"), 1},
      {beside(R"("gem_num":7000)", R"("gem_num":"7000")"), 1},
      {beside(R"("seq_no":43)", R"("seq_no":1.5)"), 1},
      {beside(R"("order_id")", R"("other")"), 1},
  };
  for (const auto& [text, kept] : cases) {
    Engine::Files::Write(path, text);
    IapManager::LoadIapPurchaseRecords();
    EXPECT_EQ(IapManager::Purchases().Count(), kept) << text;
    // The whole old text is kept beside the file, while the file itself is written anew with the
    // good records only.
    EXPECT_EQ(Engine::Files::ReadText(path + ".damaged"), text);
    EXPECT_EQ(JSONObject(FileText("iap_record.txt")).keys_count(), kept);
  }
  EXPECT_THAT(EverythingLogged(), Not(HasSubstr("secret-")));
}

TEST_F(IapManagerTest, AFileThatCannotBeReadIsNotWrittenOver) {
  Buy("300gems14", 42);
  const std::string path = data / "iap_record.txt", text = Engine::Files::ReadText(path);
  rlimit before;
  getrlimit(RLIMIT_NOFILE, &before);
  // With no descriptors allowed, opening a file fails although it exists and is intact. The hard
  // limit stays as it was, so the soft one can be raised again afterwards.
  const rlimit none = {0, before.rlim_max};
  setrlimit(RLIMIT_NOFILE, &none);
  IapManager::LoadIapPurchaseRecords();
  setrlimit(RLIMIT_NOFILE, &before);
  // The load found no records, so this save would replace the file with an empty table. The old
  // text must by then have been put aside.
  IapManager::SaveIapPurchaseInfoDict();
  EXPECT_EQ(Engine::Files::ReadText(path + ".damaged"), text);
}

TEST_F(IapManagerTest, DatagramsAndCrashReportsTellOfTroubleWithoutTheToken) {
  Log4NetManager::Init();
  ledger.SpoilNext(Mishap::Refusal, 500);
  Buy("300gems14", 42);
  WithFullDisk([&] { RunFor(1); });
  Buy("300gems14", 42, true);
  const std::string records = FileText("iap_record.txt");
  ASSERT_THAT(records, HasSubstr("secret-1"));
  // Renames a field before the text is encrypted again. The file can be decrypted, but its record
  // is incomplete, and the report about it must not quote the token.
  Engine::Files::Write(data / "iap_record.txt", CryptCompress::EncryptString(Engine::Replace(records, "gem_num", "x")));
  IapManager::LoadIapPurchaseRecords();
  // This file gets the readable text without encryption, which makes loading fail at an earlier
  // point than above.
  Engine::Files::Write(data / "last_failed_iap_record.txt", records);
  IapManager::LoadLastFailedIapPurchaseRecords();
  RunFor(1);

  // Reports go to the log as well as to the cache for sending, so the search for the token has to
  // cover both.
  const std::string told = EverythingLogged() + Engine::Join(Log4NetFileManager::GetCachedLog().value(), "\n");
  EXPECT_THAT(told, HasSubstr("[UDPSender]sending:[IAP_TRACK] Recharge request success"));
  EXPECT_THAT(told, HasSubstr(R"("sdk_process":"LoadIapPurchaseRecords")"));
  EXPECT_THAT(told, HasSubstr(R"("sdk_process":"LoadLastFailedIapPurchaseRecords")"));
  EXPECT_THAT(world->crashReports, Contains(HasSubstr("catch_a_exception_in_new_thread")));
  EXPECT_THAT(told, Not(HasSubstr("secret-")));
}

TEST_F(IapManagerTest, AStoreThatFailsIsAskedAgain) {
  Kill();
  // The failure comes before the store was ready, so buying is refused with 10102 until SyncInit
  // has been run again.
  Engine::Store::Current().failed(Engine::StoreFailure::AppNotKnown, "who?");
  EXPECT_EQ(Buy("300gems14", 1), 10102);
  const Engine::RoutineHandle again = IapManager::m_iap_helper->StartRoutine(IapManager::SyncInit());
  RunFor(1);
  // The routine must end by itself once the store is ready, and it must clear the error code that
  // the refused purchase left behind.
  EXPECT_FALSE(again.IsRunning());
  EXPECT_EQ(IapManager::GetLastErrorCode(), 0);
  EXPECT_THAT(world->StepsOf(1), ElementsAre("0", "failed 3", "0", "100", "100"));
  EXPECT_EQ(PayService::Payment::GetProductInfosCount(), 27);
}

TEST_F(IapManagerTest, TheCatalogue) {
  // The names sent to the store depend on these settings: outside a release 30days becomes
  // 2030days. The table must run before the flag is switched at the end, where 30days keeps its
  // plain name and 7days gets another prefix.
  Const::IS_RELEASE = false;
  UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::test;
  const std::pair<const char*, const char*> cases[] = {
      {"GetGemByProductId('100gems14')", "2200"},
      {"GetGemByProductId('200gems14')", "2000"},
      {"GetGemByProductId('registration1')", "0"},
      {"RealGemToProductGems(2000)", "200"},
      {"GetEnvProductId('30days')", "2030days"},
      {"GetEnvProductId('7days')", "20007days"},
      {"GetProductByGems(2200).productIdentifier", "100gems14"},
      {"GetProductFormattedPrice('none')", "0"},
      {"GetProductList()[27]", "registration1"},
      {"m_iap_helper:GetProductPriceByIdForTest('10000gems14')", "$99.99"},
      {"m_iap_helper:GetProductPriceByIdForTest('50gems14')", "$0.99"},
  };
  for (const auto& [call, result] : cases)
    EXPECT_EQ(world->Run(std::string("return IapManager.") + call), result) << call;
  Const::IS_RELEASE = true;
  EXPECT_EQ(IapManager::GetEnvProductId("7days") + IapManager::GetEnvProductId("30days"), "40007days30days");
}

}  // namespace
