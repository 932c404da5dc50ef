#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/phone/Service.h"
#include "engine/values/DateTime.h"

namespace Engine {

// What is bought: something that is used up, something for ever, or something for a time.
enum class ProductType : int32_t { Consumable, NonConsumable, Subscription };
// Why the store cannot be used.
enum class StoreFailure : int32_t { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
// Why a purchase has failed.
enum class PurchaseFailure : int32_t {
  PurchasingUnavailable,
  ExistingPurchasePending,
  ProductUnavailable,
  SignatureInvalid,
  UserCancelled,
  PaymentDeclined,
  DuplicateTransaction,
  Unknown
};

// Something that can be bought in the app store.
struct StoreProduct {
  std::string id{};
  ProductType type = ProductType::Consumable;
  std::string title{}, description{};
  std::string priceText{};  // as the player reads it, with its currency
  double price = 0;         // in units of the currency
  std::string currency{};   // ISO code
  bool isAvailable = true;
  std::string transactionId{}, receipt{};  // of a purchase that is pending

  static void Describe(TypeInfo<StoreProduct>& type);
};

// What the store has written down of one purchase.
struct PurchaseRecord {
  std::string productId{}, orderId{};
  std::string token{};  // empty unless the phone's own store sold it
  DateTime time{};      // of the order, in UTC, by the store's own clock
  int32_t state = 0;    // 0 bought, 1 cancelled, 2 refunded, 4 not paid yet
  std::string mark{};   // that `purchase` was given; a store may write it in capitals. Empty for a redeemed code

  static void Describe(TypeInfo<PurchaseRecord>& type);
};

// A purchase that the store has delivered.
struct StorePurchase {
  StoreProduct product{};
  std::vector<PurchaseRecord> records{};

  static void Describe(TypeInfo<StorePurchase>& type);
};

// The phone's store. Products are added first; then the store is initialised once, which ends in one of `ready`,
// `failed` and `disconnected`. An order keeps the mark that the game gives it, a random UUID, and each delivery brings
// it back, also days later. A delivered purchase is pending, and is delivered again at later starts, until it is
// confirmed: a handler that treats it as complete confirms it at once.
struct Store : OutsideService<Store> {
  ServiceOperation<void(const std::string& id, ProductType type)> addProduct{"Store.addProduct"};
  ServiceOperation<void()> initialise{"Store.initialise"};
  ServiceOperation<std::vector<StoreProduct>()> products{"Store.products"};  // once it is ready
  ServiceOperation<void(const std::string& id, const std::string& mark)> purchase{"Store.purchase"};
  ServiceOperation<void(const std::string& id)> confirm{"Store.confirm"};
  ServiceOperation<void(const Callback<void(bool)>& done)> restore{"Store.restore"};

  ServiceEvent<> ready;
  ServiceEvent<StoreFailure, std::string> failed;  // with the store's message
  ServiceEvent<> disconnected;                     // while it was initialised
  ServiceEvent<StorePurchase> delivered;
  ServiceEvent<StoreProduct, PurchaseFailure> purchaseFailed;
  ServiceEvent<StoreProduct> purchaseDeferred;  // ordered, to be paid in cash or so. Once it is paid, it is delivered
};

}  // namespace Engine
