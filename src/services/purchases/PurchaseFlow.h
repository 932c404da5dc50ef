#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Routine.h"
#include "services/purchases/IIapHelper.h"

namespace Services {

// Begins the player's purchases and handles what the store adapter tells. A part of IapManager.
//
// One purchase of the player's is in progress at a time, the normal one. Every other paid purchase (left from an
// earlier run, or delivered by the store on its own) is a delayed one. Both go to ServerRecharge.
class PurchaseFlow {
 public:
  // The store's adapter.
  static inline Engine::Ref<IIapHelper> m_iap_helper;

  // ---- For scripts ----

  // Gets purchases ready. The program calls it.
  static void Init();
  // Ends the work on purchases; they go on at the next start. The program calls it.
  static void UnInit();
  // Starts the store again. One that was away at the start stays away until a script calls this; one that is ready
  // isn't asked for its products anew.
  static void AsyncInit();
  // AsyncInit in a routine that waits for the answer, 15 s at most. It only runs when a component starts it with
  // StartRoutine.
  static Engine::Routine SyncInit();

  // Sells a product to the player. It has no callback: the purchase has ended when IsNormalProcessing is false, and
  // GetLastErrorCode is then 0 only when the server has credited it. With `isRetry` the product's purchase that is paid
  // but not credited is sent to the server again, without paying; where there is none, nothing is sold either. A
  // negative `gemCount` stands for the product's own.
  static void AsyncPurchase(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                            int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                            int32_t storeId, std::string extra, std::string customParam);
  // AsyncPurchase in a routine that ends with the purchase. Called alone it does nothing: a component has to start it
  // with StartRoutine.
  static Engine::Routine SyncPurchase(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                                      int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                                      int32_t storeId, std::string extra, std::string customParam);
  // Confirms all pending purchases and deletes all records, credited or not.
  static void ClearAllPendingPurchases();

  // How the last purchase ended: 0 when it was credited, 10105 when GetFailedErrorCode has the rest. AsyncInit,
  // SyncInit and a store that is away change it, too.
  static int32_t GetLastErrorCode();
  // What the server said of the player's purchase that it was asked about last, or -1 without an answer: 37100 to 37199
  // when it was credited before, 37200 to 37299 when it is void, 37600 while its payment is pending. After any other
  // code a retry asks for the credit again. 37100 also stands for a retry that has found no purchase.
  static int32_t GetFailedErrorCode();
  // A purchase is in progress, or one of an earlier run is being sent to the server. Begin no other one meanwhile.
  static bool IsPurchaseProcessing();
  // The purchase that the player has begun is in progress. GetLastErrorCode tells how it ended.
  static bool IsNormalProcessing();

  // The store is still being asked for its products.
  static bool IsIniting();
  // The store has told its products, so they can be bought.
  static bool IsProductListValid();
  // Whether the store sells a product now.
  static bool HasProduct(const std::string& productId);
  // What the store says of a product, or nil when it can't be bought.
  static std::shared_ptr<ProductInfo> GetProductById(const std::string& productId);
  // What the store says of the pack that gives the player so many gems, or nil.
  static std::shared_ptr<ProductInfo> GetProductByGems(int32_t gems);
  // What the store says of the subscription for so many days, or nil.
  static std::shared_ptr<ProductInfo> GetProductByDays(int32_t days);
  // The price as the player reads it, with its currency; "0" when the store hasn't told it.
  static std::string GetProductFormattedPrice(const std::string& productId);
  // The ids of all products.
  static std::vector<std::string> GetProductList();

  // ---- Steps ----

  // A step of a purchase: whether it may begin.
  static bool CheckPurchasePreCondition(bool isRetry, const std::string& productId);
  // A step of a purchase: asks the store. Scripts call AsyncPurchase.
  static void PurchaseProcess(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                              int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                              int32_t storeId, std::string extra, std::string customParam);
  // A step of a purchase: notes which product the player buys.
  static void SetNormalPurchasing(const std::string& productId);
  // A step of a purchase: the player buys nothing any more.
  static void ResetNormalPurchasing();
  // A routine that calls the adapter's RequestProductList after so many seconds.
  static Engine::Routine DelayRequestProductList(float seconds);

  // ---- What the adapter tells ----

  // The store's adapter says that the products are there.
  static void OnIapRequireProductListSucc();
  // The store's adapter says that the products can't be had.
  static void OnIapRequireProductListFail();
  static void CheckOnIapPurchaseAwaitingConfirm(const IapTransaction& transaction);  // drops a direct repeat
  // The store's adapter says that a purchase is paid.
  static void OnIapPurchaseAwaitingConfirm(const IapTransaction& transaction);
  // Has no effect: a purchase counts when the server has credited it.
  static void OnIapPurchaseSucc(const IapTransaction& /*transaction*/) {}
  // The store's adapter says that a purchase has failed.
  static void OnIapPurchaseFail(const std::string& error);
  // The store's adapter says that the player has cancelled.
  static void OnIapPurchaseCancel();
  // The store's adapter says that the player has ordered, and will pay at a counter or in his bank's app.
  static void OnIapPurchaseDeferred(const std::string& productId);
  // The store's adapter says that something went wrong.
  static void OnIapPurchaseError();

  // ---- What ServerRecharge tells ----

  static void SetServerCode(int32_t code);  // of the normal purchase; 0 is a credit
  static void ForgetDelivery(const std::string& token);
};

}  // namespace Services
