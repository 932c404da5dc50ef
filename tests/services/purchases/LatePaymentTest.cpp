// A payment in cash or by a bank's app clears hours or days after the order. The store then names only the product.

#include <gmock/gmock.h>

#include "core/cipher/CryptCompress.h"
#include "core/clocks/TimerManager.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Files.h"
#include "engine/values/Text.h"
#include "services/purchases/IapManager.h"
#include "services/purchases/Shop.h"

namespace {

constexpr const char* kLastFailed = "last_failed_iap_record.txt";
constexpr int64_t kDay = 24 * 60 * 60;

// 1001 has ordered offer 42 and will pay at a counter. Now 2002 plays.
struct LatePayment : Shop {
  LatePayment() {
    RunStoreEvents();
    Order(Choice::PayLater, 42);
    Restart();
    Become(2002);
  }

  void Order(Choice choice, int64_t offer) {
    nextChoice = choice;
    Buy("300gems14", offer);
    RunFor(2);
  }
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
  const std::pair<std::function<void(LatePayment&)>, const char*> cases[] = {
      {[](LatePayment& shop) { shop.Refuse(UserCancelled, 43); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Refuse(Unknown, 43), shop.Restart(); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Order(Leave, 43), shop.Restart(); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Order(Leave, 43); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Become(1001), shop.Refuse(UserCancelled, 43); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Become(1001), shop.Order(Pay, 43); }, "1001:42 "},  // the store sells it once
      {[](LatePayment& shop) { shop.Order(Pay, 43); }, "2002:43 1001:42 "},
      // He has ordered 50 s after he began, and the next one begins 10 s later.
      {[](LatePayment& shop) { shop.TakeTime(shop.sales[0], 50), shop.Order(PayLater, 43); }, "1001:42 "},
      {[](LatePayment& shop) { shop.Become(1001), shop.TakeTime(shop.sales[0], 50), shop.Order(Leave, 43); },
       "1001:42 "},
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
  shop.Buy("100gems14", 44);
  shop.RunFor(2);
  EXPECT_EQ(IapManager::GetLastErrorCode(), 0);
  shop.Clear(shop.sales[1]);
  shop.RunFor(5);
  EXPECT_EQ(shop.CreditsAfterPayment(), "2002:44 2002:43 1001:42 ");
  EXPECT_TRUE(shop.AreFilesEmpty());
}

// What is bought with a clock that is a minute fast seems to be ordered before it was begun. `TimerManager` has the
// server's clock, ClockControl the device's.
TEST(LatePayment, AFastServerClockCostsNobodyHisOffer) {
  constexpr int64_t kMinute = 60'000;
  LatePayment shop;
  shop.Refuse(Engine::PurchaseFailure::UserCancelled, 43);
  shop.serverLead = kMinute;
  TimerManager::SetGameTime(TimerManager::GameTimeMs() + 2 * kMinute);
  Engine::ClockControl::SetUtcMilliseconds(TimerManager::GameTimeMs() - kMinute);
  shop.Order(Shop::Choice::Pay, 44);
  EXPECT_FALSE(IapManager::IsNormalProcessing());
  EXPECT_EQ(shop.CreditsAfterPayment(), "2002:44 1001:42 ");

  // The device's is fast, too, and a dialog was left open long ago.
  shop.Order(Shop::Choice::Leave, 45);
  shop.Restart(kDay);
  Engine::ClockControl::SetUtcMilliseconds(TimerManager::GameTimeMs());
  shop.Order(Shop::Choice::Pay, 46);
  EXPECT_EQ(IapManager::GetLastErrorCode(), 0);
  EXPECT_EQ(shop.ledger.Entries().at(2).pid, 46);
}

TEST(LatePayment, NeedsNoServerThatTellsItsTime) {
  int64_t now = 1'800'000'000'000;
  LatePayment shop;
  const auto start = [&](int64_t gameTime) {
    shop.Restart();
    Engine::ClockControl::SetUtcMilliseconds(now += kDay * 1000);
    TimerManager::SetGameTime(gameTime);
    shop.serverLead = gameTime - now;
  };
  start(300'000);
  shop.Order(Shop::Choice::Leave, 43);
  start(10'000);
  shop.Order(Shop::Choice::Pay, 44);
  EXPECT_EQ(IapManager::GetLastErrorCode(), 0);
  EXPECT_EQ(shop.ledger.Entries().at(0).pid, 44);
}

// As when the game is killed before it can confirm, or when the same player of the store has another device.
TEST(LatePayment, KeepsItsDetailsWhenTheStoreDeliversWhatWasCreditedBefore) {
  LatePayment shop;
  shop.Order(Shop::Choice::Pay, 43);
  shop.Restart(kDay);
  shop.sales[1].isConfirmed = false;
  shop.Restart(kDay);
  shop.RunFor(5);
  EXPECT_TRUE(shop.sales[1].isConfirmed);
  EXPECT_EQ(shop.CreditsAfterPayment(), "2002:43 1001:42 ");
  EXPECT_TRUE(shop.AreFilesEmpty());
}

TEST(LatePayment, OfACancelledPurchaseIsKnownUnlessAnotherFits) {
  LatePayment shop;
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
  shop.Refuse(Engine::PurchaseFailure::UserCancelled, 43);
  shop.Refuse(Engine::PurchaseFailure::UserCancelled, 44);
  shop.Deliver(shop.Sell("300gems14", 44));  // he has paid all the same
  shop.RunFor(5);
  EXPECT_EQ(shop.ledger.Entries().at(1).pid, 44);
}

TEST(LatePayment, AVoidPurchaseTakesOnlyItsOwnDetailsAlong) {
  LatePayment shop;
  shop.Order(Shop::Choice::PayLater, 43);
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
  for (const char* name : {"begin_time", "was_refused"}) text = Engine::Replace(text, name, std::string("x_") + name);
  Engine::Files::Write(shop.data / kLastFailed, CryptCompress::EncryptString(text));
  shop.Restart(29 * kDay);
  shop.Refuse(Engine::PurchaseFailure::UserCancelled, 43);
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
}

TEST(LatePayment, StandsWhereAnOlderProgramLooksForIt) {
  LatePayment shop;
  for (int64_t offer = 43; offer < 46; ++offer) shop.Refuse(Engine::PurchaseFailure::Unknown, offer);
  const JSONObject records(shop.FileText(kLastFailed));
  EXPECT_THAT(records.keys(), testing::ElementsAre("300gems14", "300gems14#2", "300gems14#3", "300gems14#4"));
  EXPECT_EQ(records.GetField("300gems14").GetField("project_id").l(), 42);
}

TEST(LatePayment, IsNotBuriedUnderAttemptsThatTheStoreRefuses) {
  LatePayment shop;
  for (int i = 0; i < 50; ++i) shop.Refuse(Engine::PurchaseFailure::Unknown, 43);
  EXPECT_EQ(IapManager::LastFailed().Count(), 2);
  EXPECT_EQ(shop.CreditsAfterPayment(), "1001:42 ");
}

}  // namespace
