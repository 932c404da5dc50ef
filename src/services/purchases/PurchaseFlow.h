#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/settings/ERR_CODE.h"
#include "engine/scene/Routine.h"
#include "services/purchases/IIapHelper.h"

namespace Services {

// Begins the player's purchases and handles what the store adapter tells. A part of IapManager.
//
// One purchase of the player's is in progress at a time, the normal one. Every other paid purchase (left from an earlier
// run, or delivered by the store on its own) is a delayed one. Both go to ServerRecharge.
class PurchaseFlow {
 public:
  static inline Engine::Ref<IIapHelper> m_iap_helper;

  // ---- For scripts ----

  static void Init();
  static void UnInit();
  // These ask the store for its products again. The routine waits 15 s at most.
  static void AsyncInit();
  static Engine::Routine SyncInit();

  // A retry sends the product's paid purchase to the server again, without the store. A negative number of gems stands for
  // that of the product. The purchase has ended when IsPurchaseProcessing is false; GetLastErrorCode is then 0 only when
  // it was credited. The routine waits for that end.
  static void AsyncPurchase(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                            int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                            int32_t storeId, std::string extra, std::string customParam);
  static Engine::Routine SyncPurchase(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                                      int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                                      int32_t storeId, std::string extra, std::string customParam);
  // Confirms all pending purchases and deletes all records, credited or not.
  static void ClearAllPendingPurchases();

  static int32_t GetLastErrorCode();    // an ERR_CODE
  static int32_t GetFailedErrorCode();  // what the server said of the last normal purchase; -1 without an answer
  static bool IsPurchaseProcessing();   // a normal purchase is in progress, or any is being sent
  static bool IsNormalProcessing();

  // The adapter's answers. Without an adapter there are no products.
  static bool IsIniting();
  static bool IsProductListValid();
  static bool HasProduct(const std::string& productId);
  static std::shared_ptr<ProductInfo> GetProductById(const std::string& productId);
  static std::shared_ptr<ProductInfo> GetProductByGems(int32_t gems);
  static std::shared_ptr<ProductInfo> GetProductByDays(int32_t days);
  static std::string GetProductFormattedPrice(const std::string& productId);
  static std::vector<std::string> GetProductList();

  // ---- Steps ----

  static bool CheckPurchasePreCondition(bool isRetry, const std::string& productId);
  static void PurchaseProcess(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                              int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                              int32_t storeId, std::string extra, std::string customParam);
  static void SetNormalPurchasing(const std::string& productId);
  static void ResetNormalPurchasing();
  static Engine::Routine DelayRequestProductList(float seconds);

  // ---- What the adapter tells ----

  static void OnIapRequireProductListSucc();
  static void OnIapRequireProductListFail();
  static void CheckOnIapPurchaseAwaitingConfirm(const IapTransaction& transaction);  // drops a direct repeat
  static void OnIapPurchaseAwaitingConfirm(const IapTransaction& transaction);
  static void OnIapPurchaseSucc(const IapTransaction& /*transaction*/) {}
  static void OnIapPurchaseFail(const std::string& error);
  static void OnIapPurchaseCancel();
  static void OnIapPurchaseError();

  // ---- What ServerRecharge tells ----

  static void SetServerCode(int32_t code);  // of the normal purchase; 0 is a credit
  static void ForgetDelivery(const std::string& token);
};

}  // namespace Services
