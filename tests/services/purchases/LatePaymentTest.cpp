// A payment in cash or by a bank's app clears hours or days after the order.

#include <gmock/gmock.h>

#include "core/cipher/CryptCompress.h"
#include "core/clocks/TimerManager.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "services/purchases/IapManager.h"
#include "services/purchases/Shop.h"

namespace {

constexpr const char* kLastFailed = "last_failed_iap_record.txt";
constexpr int64_t kDay = 24 * 60 * 60;

// 1001 has ordered offer 42 and will pay at a counter. Now 2002 plays.
struct LatePayment : Shop {
  // Leaves sales[0] unpaid, with user 1001 and pid 42, for CreditsAfterPayment to clear. The store
  // events run first so that ready() has reached the game before the order.
  LatePayment() {
    RunStoreEvents();
    Order(Choice::PayLater, 42);
    Restart();
    Become(2002);
  }

  // The choice is set before Buy because the store takes it during the purchase and falls back to
  // Pay afterwards.
  void Order(Choice choice, int64_t offer) {
    nextChoice = choice;
    Buy("300gems14", offer);
    RunFor(2);
  }
  // The failure wins over Choice::Pay: nothing is sold unless sellsAllTheSame is set.
  void Refuse(Engine::PurchaseFailure failure, int64_t offer) {
    nextFailure = failure;
    Order(Choice::Pay, offer);
  }
  void Restart(int64_t secondsAway = 60) {
    Kill(secondsAway);
    RunStoreEvents();
  }
  // The player and the offer of each credit.
  std::string CreditsAfterPayment() {
    // Lists the whole ledger in its order, so in "2002:43 1001:42 " offer 43 was credited before
    // this payment.
    Clear(sales[0]);
    RunFor(5);
    std::string text;
    for (const Ledger::Entry& entry : ledger.Entries()) {
      text += std::to_string(entry.user) + ":" + std::to_string(entry.pid) + " ";
    }
    return text;
  }
};

TEST(LatePayment, GoesToTheOneWhoHasOrderedWhateverOthersDoMeanwhile) {
  using enum Shop::Choice;
  using enum Engine::PurchaseFailure;
  // Every case starts as user 2002 with the order of 1001 open. An unpaid sale blocks its product
  // for its own user alone, so 2002 can buy 300gems14 while 1001 gets DuplicateTransaction for a
  // second one. After 29 days away the details are still known; after 31 the credit falls to the
  // current player with pid 0.
  const std::pair<std::function<void(LatePayment&)>, const char*> cases[] = {
      {[](LatePayment& shop) { shop.Refuse(UserCancelled, 43); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Refuse(Unknown, 43), shop.Restart(); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Order(Leave, 43), shop.Restart(); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Order(Leave, 43); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Become(1001), shop.Refuse(UserCancelled, 43); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Become(1001), shop.Order(Pay, 43); }, "1001:42 "},  // the store sells it once
      {[](LatePayment& shop) { shop.Order(Pay, 43); }, "2002:43 1001:42 "},
      {[](LatePayment& shop) { shop.Order(PayLater, 43); }, "1001:42 "},
      // The server tells another time, or none.
      {[](LatePayment& shop) { TimerManager::SetGameTime(1'600'000'000'000), shop.Order(Pay, 43); },
       "2002:43 1001:42 "},
      {[](LatePayment& shop) { TimerManager::SetGameTime(5'000), shop.Order(Pay, 43); }, "2002:43 1001:42 "},
      // A code was redeemed outside the game, or the player has bought on another device.
      {[](LatePayment& shop) { shop.Deliver(shop.Sell("300gems14", 0)), shop.RunFor(2); }, "2002:0 1001:42 "},
      {[](LatePayment& shop) { shop.Deliver(shop.Sell("300gems14", 0, "another")), shop.RunFor(2); },
       "2002:0 1001:42 "},
      {[](LatePayment& shop) { shop.Restart(29 * kDay); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Restart(31 * kDay); }, "2002:0 "},  // nobody knows any more
  };
  for (const auto& [meanwhile, credits] : cases) {
    LatePayment shop;
    meanwhile(shop);
    EXPECT_EQ(shop.CreditsAfterPayment(), credits) << "case " << &credits - &cases[0].second;
  }
}

TEST(LatePayment, LeavesTheOpenDialogOfAnotherToItsOwnEnd) {
  LatePayment shop;
  // tellsOfLatePayments is off, so the store stays silent and the purchase of 2002 remains open.
  // The credit to 1001 must not end it.
  shop.Order(Shop::Choice::PayLater, 43);
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
  EXPECT_TRUE(IapManager::IsNormalProcessing());
  shop.Clear(shop.sales[1]);
  shop.RunFor(2);
  EXPECT_EQ(IapManager::GetLastErrorCode(), 0);
  EXPECT_EQ(shop.ledger.Entries().at(1).pid, 43);
  EXPECT_TRUE(shop.AreFilesEmpty());
}

TEST(LatePayment, KeepsTheShopBusyOnlyUntilTheStoreTellsOfIt) {
  LatePayment shop;
  shop.tellsOfLatePayments = true;
  shop.Order(Shop::Choice::PayLater, 43);
  EXPECT_FALSE(IapManager::IsPurchaseProcessing());
  EXPECT_EQ(IapManager::GetLastErrorCode(), 10105);
  EXPECT_EQ(IapManager::GetFailedErrorCode(), 37600);
  // A different product, because 2002 still has an unpaid 300gems14 and the store would refuse
  // another as a duplicate.
  shop.Buy("100gems14", 44);
  shop.RunFor(2);
  EXPECT_EQ(IapManager::GetLastErrorCode(), 0);
  shop.Clear(shop.sales[1]);
  shop.RunFor(5);
  EXPECT_EQ(shop.CreditsAfterPayment(), "2002:44 2002:43 1001:42 ");
  EXPECT_TRUE(shop.AreFilesEmpty());
}

// As when the game is killed before it can confirm, or when the same player of the store has another device.
TEST(LatePayment, KeepsItsDetailsWhenTheStoreDeliversWhatWasCreditedBefore) {
  LatePayment shop;
  shop.Order(Shop::Choice::Pay, 43);
  shop.Restart(kDay);
  // Makes the store forget the confirmation, so the next start delivers a sale that the ledger
  // already has. It must be confirmed again without a second 2002:43.
  shop.sales[1].isConfirmed = false;
  shop.Restart(kDay);
  shop.RunFor(5);
  EXPECT_TRUE(shop.sales[1].isConfirmed);
  EXPECT_EQ(shop.CreditsAfterPayment(), "2002:43 1001:42 ");
  EXPECT_TRUE(shop.AreFilesEmpty());
}

TEST(LatePayment, BelongsToItsOwnOrderAmongThoseThatTheStoreHasRefused) {
  LatePayment shop;
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
  shop.sellsAllTheSame = true;
  // The store reports a failure and then delivers all the same, so the credit must find details of
  // an order that has already failed. Offers 44 and 45, cancelled below, make up the final count
  // of 2.
  shop.Refuse(Engine::PurchaseFailure::Unknown, 43);
  EXPECT_EQ(shop.ledger.Entries().at(1).pid, 43);
  for (int64_t offer = 44; offer < 46; ++offer) shop.Refuse(Engine::PurchaseFailure::UserCancelled, offer);
  EXPECT_EQ(IapManager::LastFailed().Count(), 2);
}

// The store renews it under a new token with the mark of the first order.
TEST(LatePayment, OfARenewalIsThePlayersWhoHasSubscribed) {
  LatePayment shop;
  for (int i = 0; i < 2; ++i) shop.ledger.SpoilNext(Ledger::Mishap::Refusal, 500);
  shop.Order(Shop::Choice::Pay, 43);
  shop.Become(1001);
  // The renewal has its own token but the mark of sales[1], and it arrives while 1001 plays. The
  // mark decides, so both credits go to 2002 with pid 43.
  shop.Deliver(shop.Sell("300gems14", 43, shop.sales[1].record.mark));
  shop.Restart();
  shop.RunFor(10);
  EXPECT_EQ(shop.CreditsAfterPayment(), "2002:43 2002:43 1001:42 ");
  EXPECT_TRUE(shop.AreFilesEmpty());
}

TEST(LatePayment, AVoidPurchaseTakesOnlyItsOwnDetailsAlong) {
  LatePayment shop;
  shop.Order(Shop::Choice::PayLater, 43);
  // Serve answers for a refunded token without asking the ledger, so the sale is confirmed but not
  // credited. The one record left is that of 42, which its payment still needs.
  shop.sales[1].isRefunded = true;  // before the server has heard of it
  shop.Clear(shop.sales[1]);
  shop.RunFor(2);
  EXPECT_TRUE(shop.sales[1].isConfirmed);
  EXPECT_EQ(IapManager::LastFailed().Count(), 1);
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
  EXPECT_TRUE(shop.AreFilesEmpty());
}

TEST(LatePayment, FindsTheDetailsThatAnOlderProgramHasWritten) {
  LatePayment shop;
  std::string text = shop.FileText(kLastFailed);
  // With no mark on the sale and three fields renamed in the file, the payment has to be matched
  // by the remaining details. The newer refused attempt, 43, must not take its place.
  shop.sales[0].record.mark = "";
  for (const char* name : {"begin_time", "was_refused", "mark"})
    text = Engine::Replace(text, name, std::string("x_") + name);
  Engine::Files::Write(shop.data / kLastFailed, CryptCompress::EncryptString(text));
  shop.Restart(29 * kDay);
  shop.Refuse(Engine::PurchaseFailure::UserCancelled, 43);
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
}

TEST(LatePayment, StandsWhereAnOlderProgramLooksForIt) {
  LatePayment shop;
  // The first order keeps the plain product id as its key and later attempts get a suffix: 42
  // stays under 300gems14, while 43 to 45 fill #2 to #4.
  for (int64_t offer = 43; offer < 46; ++offer) shop.Refuse(Engine::PurchaseFailure::Unknown, offer);
  const JSONObject records(shop.FileText(kLastFailed));
  EXPECT_THAT(records.keys(), testing::ElementsAre("300gems14", "300gems14#2", "300gems14#3", "300gems14#4"));
  EXPECT_EQ(records.GetField("300gems14").GetField("project_id").l(), 42);
}

TEST(LatePayment, IsNotBuriedUnderAttemptsThatTheStoreRefuses) {
  LatePayment shop;
  // Refused attempts are limited, but they must not push out the order that still waits. Of 50
  // refusals 20 stay, which with 42 makes 21; the 80 at the end fits the newest twenty, 80 to 99.
  for (int64_t offer = 50; offer < 100; ++offer) shop.Refuse(Engine::PurchaseFailure::Unknown, offer);
  EXPECT_EQ(IapManager::LastFailed().Count(), 21);
  EXPECT_EQ(IapManager::LastFailed().Values().back().m_project_id, 80);
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
}

}  // namespace
