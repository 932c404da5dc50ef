/*
 * Plays a whole purchase through the store's slots, with a Shop component as the game's side and
 * the tests as the shop behind it. The shop offers a product and initialises; on ready it buys
 * what is on sale, and on delivered it confirms. Answers that start on a worker thread reach the
 * component on the main thread in a later frame.
 */
#include "engine/phone/Store.h"

#include <gtest/gtest.h>

#include "engine/device/WorkControl.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

using Lines = std::vector<std::string>;

// Sells what the store has, and confirms each purchase once.
class Shop : public Component {
 public:
  // The listeners are added before initialise() is called, as a store might answer straight away
  // and the event would be missed.
  void OnCreated() override {
    Store& store = Store::Current();
    store.ready.Add(this, [this] {
      heard.push_back("ready");
      for (const StoreProduct& product : Store::Current().products()) Store::Current().purchase(product.id, "mark");
    });
    store.disconnected.Add(this, [this] { heard.push_back("disconnected"); });
    store.delivered.Add(this, [this](const StorePurchase& purchase) {
      EXPECT_TRUE(IsMainThread());
      heard.push_back("delivered " + purchase.records.at(0).token);
      // Confirming closes the purchase. It is done in the delivery itself, once per delivery.
      Store::Current().confirm(purchase.product.id);
    });
    store.addProduct("gems_100", ProductType::Consumable);
    store.initialise();
  }

  Lines heard;
};

TEST(Store, APurchaseComesFromAnotherThread) {
  World world;
  ServiceRecord record;
  Store& store = Store::Current();
  const StoreProduct gems{.id = "gems_100", .price = 4.99, .currency = "EUR"};
  // The store gets ready after 0.2 seconds of game time, so the test decides with its frames when
  // that happens: not after the first 0.1, but after the second.
  store.initialise = [&] { Tweens::Wait(0.2f)->OnComplete([&] { store.ready(); }); };
  store.products = [&] { return std::vector{gems}; };
  store.purchase = [&](const std::string& id, const std::string&) {
    // The record is built here and copied into the job, because id is just borrowed for this call.
    const PurchaseRecord bought{.productId = id, .orderId = "order", .token = "token"};
    RunOnWorker([&store, &gems, bought] { store.delivered({gems, {bought}}); });
  };

  const auto* shop = world.Make("shop")->Add<Shop>();
  world.Step(1, 0.1);
  EXPECT_EQ(shop->heard, Lines());
  world.Step(1, 0.1);
  // The worker has now sent the delivery, yet the shop has heard only "ready": the delivery waits
  // for the next frame.
  WorkControl::WaitForWorkers();
  EXPECT_EQ(shop->heard, Lines({"ready"}));
  world.Step(2);
  EXPECT_EQ(shop->heard, Lines({"ready", "delivered token"}));
  // Calls are recorded even where a test has put its own function into the slot, and in the order
  // in which the shop made them.
  EXPECT_EQ(record.Take(), Lines({"Store.addProduct gems_100 Consumable", "Store.initialise",
                                  "Store.purchase gems_100 mark", "Store.confirm gems_100"}));
}

TEST(Store, ADisconnectedOneHasNoProducts) {
  World world;
  Store& store = Store::Current();
  // The failure comes from a worker, so it too has to wait for a frame before the shop hears of
  // it.
  store.initialise = [&] { RunOnWorker([&] { store.disconnected(); }); };
  const auto* shop = world.Make("shop")->Add<Shop>();
  WorkControl::WaitForWorkers();
  EXPECT_EQ(shop->heard, Lines());
  world.Step(2);
  EXPECT_EQ(shop->heard, Lines({"disconnected"}));
  // No products were supplied, and asking for them gives an empty list instead of an error.
  EXPECT_TRUE(store.products().empty());
}

}  // namespace
