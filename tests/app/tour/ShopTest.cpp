// What the player is told in the sample's shop while a purchase goes another way than it should.

#include <gtest/gtest.h>

#include <string>

#include "app/tour/SampleGame.h"
#include "app/tour/Tour.h"
#include "engine/phone/Store.h"

namespace {

using Mishap = Ledger::Mishap;

// Each test has a new game whose player starts with no gems. The small pack brings 2200 and the
// large one 7000, so the totals tell which purchases were credited.
struct ShopTour : testing::Test {
  SampleGame game;
  Tour tour{game};

  // The words may be any part of the status. If they already stand there, it returns without
  // running a frame.
  void AwaitStatus(const std::string& words) {
    game.Until("the shop says " + words,
               [&] { return SampleGame::Label("Shop_uiwindow/status").find(words) != std::string::npos; });
  }
  void Tap(const std::string& pack) { tour.finger.Tap("Shop_uiwindow/" + pack + "_btn"); }
  void Leave() { tour.finger.Tap("SceneBar/back"); }
  static int Gems() { return std::stoi(SampleGame::Ask("return require('SampleShop').Gems()").Text()); }
};

TEST_F(ShopTour, APendingPaymentIsNoCredit) {
  game.Server().GetLedger().SpoilNext(Mishap::Refusal, 37600);
  tour.Visit("Shop", [&] {
    Tap("small");
    AwaitStatus("payment is pending");
    Tap("small");  // which the store refuses
    // AwaitStatus would take the words that are still there from the first tap, so the refused one
    // gets a second to change them.
    game.Wait(1);
    AwaitStatus("payment is pending");
    Tap("large");
    AwaitStatus("Thank you!");
    EXPECT_EQ(Gems(), 7000);
    Leave();
  });
  tour.Visit("Shop", [&] {
    AwaitStatus("payment is pending");
    Leave();
  });
  tour.Play("Reload");  // the store delivers it again
  // The small pack comes on top of the large one: 7000 + 2200. The next small one makes 11400.
  game.Until("it is credited", [] { return Gems() == 9200; });
  tour.Visit("Shop", [&] {
    AwaitStatus("no real money");
    Tap("small");
    AwaitStatus("Thank you!");
    EXPECT_EQ(Gems(), 11400);
    Leave();
  });
}

TEST_F(ShopTour, ThePendingPaymentOfAnotherAccountIsNamed) {
  game.Server().GetLedger().SpoilNext(Mishap::Refusal, 37600);
  tour.Visit("Shop", [&] {
    Tap("small");
    AwaitStatus("payment is pending");
    // The account changes while the shop is open, and the payment stays with the first one. The
    // shop looks ordinary until the small pack is tapped, yet the large one can still be bought.
    SampleGame::Ask("UtilUserData.SetUserId(2002)");
    AwaitStatus("no real money");
    Tap("small");
    AwaitStatus("Another player's payment");
    Tap("large");
    AwaitStatus("Thank you!");
    Leave();
  });
}

TEST_F(ShopTour, AVoidPurchaseFreesTheShop) {
  game.Server().GetLedger().SpoilNext(Mishap::Refusal, 37200);
  tour.Visit("Shop", [&] {
    Tap("small");
    AwaitStatus("is void");
    EXPECT_EQ(Gems(), 0);
    Tap("large");
    AwaitStatus("Thank you!");
    EXPECT_EQ(Gems(), 7000);
    Leave();
  });
}

TEST_F(ShopTour, APaidPurchaseIsOnItsWayAlsoWhenTheShopIsOpenedAgain) {
  game.Server().GetLedger().SpoilNext(Mishap::Refusal, 500);
  tour.Visit("Shop", [&] {
    Tap("small");
    AwaitStatus("on its way");
    Leave();
  });
  tour.Visit("Shop", [&] {
    AwaitStatus("on its way");
    // The tap on the large pack brings the open purchase to its end instead: 2200 gems are those
    // of the small pack.
    Tap("large");
    AwaitStatus("Thank you!");
    EXPECT_EQ(Gems(), 2200) << "the tap sells nothing new";
    Leave();
  });
}

TEST_F(ShopTour, AStoreThatWasAwayIsAskedAgain) {
  Engine::Store& store = Engine::Store::Current();
  const auto initialise = store.initialise;
  bool isAway = true;
  store.initialise = [&] { isAway ? store.failed(Engine::StoreFailure::PurchasingUnavailable, "") : initialise(); };
  tour.Visit("Shop", [&] {
    AwaitStatus("Waiting for the store");
    // Nothing is tapped before the status changes, so the shop has to ask the store again by
    // itself.
    isAway = false;
    AwaitStatus("no real money");
    Tap("small");
    AwaitStatus("Thank you!");
    Leave();
  });
}

TEST_F(ShopTour, AStoreThatHasNotFinishedSellsNothingElse) {
  Engine::Store& store = Engine::Store::Current();
  const auto purchase = store.purchase;
  std::function<void()> pay;  // at a counter
  // The id and the mark are copied, since pay is called in the second visit, long after the
  // arguments of this call have ended.
  store.purchase = [&](const std::string& id, const std::string& mark) { pay = [=] { purchase(id, mark); }; };
  tour.Visit("Shop", [&] {
    Tap("small");
    AwaitStatus("Waiting for the store to finish");
    Tap("large");
    AwaitStatus("hasn't finished");
    Leave();
  });
  tour.Visit("Shop", [&] {
    AwaitStatus("Waiting for the store to finish");
    pay();
    AwaitStatus("Thank you!");
    EXPECT_EQ(Gems(), 2200);
    Leave();
  });
}

TEST_F(ShopTour, WhileTheServerIsGoneItSaysWhatItWaitsFor) {
  game.Server().GetLedger().SpoilNext(Mishap::Refusal, 500);
  tour.Visit("Shop", [&] {
    Tap("small");
    AwaitStatus("on its way");
    Leave();
  });
  game.Server().GetLedger().SpoilNext(Mishap::Silence);
  tour.Play("Reload");
  tour.Visit("Shop", [&] {
    AwaitStatus("Waiting for the server");
    Tap("large");
    game.Wait(0.5);
    // One frame of 20 seconds lets that much time pass at once; Wait would run 400 frames for it.
    // Afterwards the total shows the small pack alone, though the large one was tapped.
    game.Stall(20);
    AwaitStatus("Thank you!");
    EXPECT_EQ(Gems(), 2200);
    Leave();
  });
}

}  // namespace
