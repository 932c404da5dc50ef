#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/phone/Store.h"

namespace PayService {

// How the store lists a purchase.
enum class PurchaseState : int32_t { Purchased, Cancelled, Refunded };
// Why a purchase has failed.
enum class PurchaseError : int32_t {
  Unknown,
  ServiceNotInit,
  ProductNotFound,
  ProductUnavailable,
  PurchasingUnavailable,
  UserCancel,
  DuplicateTransaction
};
// The store from which the game comes.
enum class AppStore : int32_t { GooglePlay = 1 };
// Whether the game has delivered a purchase, or the store has to keep it.
enum class PurchaseProcessingResult : int32_t { Complete, Pending };

// A product that can be bought, as the store presents it.
struct StoreProduct {
  std::string productId;
  Engine::ProductType type = Engine::ProductType::Consumable;
  std::string title, description;
  std::string price;             // as the player reads it
  double priceAmountMicros = 0;  // in whole units of the currency, despite the name
  std::string priceCurrencyCode;

  static void Describe(Engine::TypeInfo<StoreProduct>& type);
};

// A purchase as the store tells of it.
struct PurchaseResult {
  std::string productId, purchaseToken, orderId;
  Engine::DateTime purchaseDate;
  PurchaseState purchaseState = PurchaseState::Purchased;
  std::string mark{};  // of the order; see Engine::Store

  std::string ToString() const;  // for logs: without the token

  static void Describe(Engine::TypeInfo<PurchaseResult>& type);
};

// The one object over the phone's store. It initialises the store once in a run and outlives every reload, while its
// callbacks belong to a PayHelper, which doesn't.
//
// A delivered purchase stays pending in the store until it is confirmed. It is reported once to each adapter: a
// repeated delivery is dropped, and one that comes before the store is ready or while nobody listens is kept until
// then.
class Payment {
 public:
  static constexpr AppStore appStore = AppStore::GooglePlay;

  static inline Engine::Callback<void()> onInitSuccess, onInitFailed;
  static inline Engine::Callback<void(std::string, std::shared_ptr<PurchaseResult>)> onPurchaseSuccess;
  static inline Engine::Callback<void(std::string, PurchaseError)> onPurchaseFailed;
  static inline Engine::Callback<void(std::string)> onPurchaseDeferred;  // ordered, and to be paid later
  static inline Engine::Callback<void(std::string)> onLogger;            // hears Log and LogError

  static Payment& self();

  // A product to ask the store for. Before Initialize.
  static void AddProduct(const std::string& productId, Engine::ProductType type);
  static void Initialize();  // once that has succeeded, it only calls onInitSuccess again
  // Opens the store's dialog for a product. The order comes back with its mark.
  static void LaunchPurchase(const std::string& productId, const std::string& mark = {});
  // The store confirms by product: the caller must know that the pending purchase is the one that he means.
  static bool ConfirmPurchase(const std::string& productId);
  // Has the store deliver again what the player owns. The function hears whether that worked; it is not called when the
  // store isn't ready.
  static void RestorePurchases(const Engine::Callback<void(bool)>& callback);

  // For a new adapter: the unconfirmed purchases are reported after the next onInitSuccess.
  static void ReportUnconfirmedAgain();
  // The next delivery of the token is no repeat.
  static void ForgetDelivery(const std::string& token);

  // The products that can be bought; empty until the store has answered.
  static const std::vector<StoreProduct>& GetStoreProducts() { return self().m_availableProducts; }
  // How many products can be bought.
  static int32_t GetProductInfosCount() { return static_cast<int32_t>(GetStoreProducts().size()); }
  // Products for tests, in place of the store's.
  static void SetFakeProductInfos(std::vector<StoreProduct> products);

  // Without arguments the format is written as it stands.
  static void Log(const std::string& format, std::vector<Engine::Value> arguments = {});
  // Writes an error. `{0}` stands for the first argument.
  static void LogError(const std::string& format, std::vector<Engine::Value> arguments = {});

  // What the store tells.
  void OnInitialized();
  // The store calls it, as the other methods here that begin with "On".
  void OnInitializeFailed(Engine::StoreFailure reason, const std::string& message);
  // The store delivers a purchase.
  PurchaseProcessingResult ProcessPurchase(const Engine::StorePurchase& purchase);
  void OnPurchaseFailed(const Engine::StoreProduct& product, Engine::PurchaseFailure reason);
  void OnPurchaseDeferred(const Engine::StoreProduct& product);

  static void Describe(Engine::TypeInfo<Payment>& type);

 private:
  struct Unconfirmed {
    PurchaseResult result;
    bool isReported = false;
  };

  void Listen();
  void OnDisconnected();
  void OnDelivered(const Engine::StorePurchase& purchase);
  void TellInitSuccess();
  void TakeResult(const PurchaseResult& result);
  void ReportUnconfirmed();

  bool m_initing = false, m_inited = false;
  std::vector<StoreProduct> m_availableProducts;
  Engine::Dictionary<std::string, Engine::ProductType> m_tempProducts;  // those that the store was told of
  Engine::Dictionary<std::string, int32_t> m_handleRecord;              // how often each purchase was delivered
  std::vector<Unconfirmed> m_unconfirmed;                               // oldest first
  std::vector<Engine::StorePurchase> m_earlyDeliveries;
};

}  // namespace PayService
