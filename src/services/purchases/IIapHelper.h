#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "services/purchases/IapPurchaseInfo.h"
#include "services/purchases/IapTransaction.h"

// What the store says of a product.
struct ProductInfo {
  std::string formattedPrice;  // as the player reads it
  std::string currencyCode;
  std::string productIdentifier;
  double price = 0;

  static void Describe(Engine::TypeInfo<ProductInfo>& type);
};

// What the purchase flow needs of a store. The flow's routines run on this component and end with it.
class IIapHelper : public Engine::Component {
 public:
  using Action = Engine::Callback<void()>;
  using TransactionCallback = Engine::Callback<void(IapTransaction)>;
  using FailCallback = Engine::Callback<void(std::string)>;  // takes the name of a PayService::PurchaseError

  IIapHelper();

  virtual void InitHelper() = 0;
  virtual void UnInitHelper() = 0;
  virtual void RequestProductList() = 0;
  virtual void SetFakeProductList() = 0;

  virtual void Purchase(const IapPurchaseInfo* record) = 0;
  // These two act only when the store's pending purchase of the product has the record's token. The first forgets it
  // without telling the store, which delivers it again.
  virtual void IgnorePendingPurchase(const IapPurchaseInfo* record) = 0;
  virtual void FinishPendingPurchase(const IapPurchaseInfo* record) = 0;
  virtual void FinishAllPendingPurchases() = 0;
  virtual void DebugFinishPendingPurchase(const IapTransaction& transaction) = 0;

  // Of the products that can be bought; null when there is no such one.
  virtual bool IsProductListValid() const = 0;
  virtual bool HasProduct(const std::string& productId) const = 0;
  virtual std::shared_ptr<ProductInfo> GetProductById(const std::string& productId) const = 0;
  virtual std::shared_ptr<ProductInfo> GetProductByGems(int32_t gems) const = 0;
  virtual std::shared_ptr<ProductInfo> GetProductByDays(int32_t days) const = 0;
  virtual std::string GetProductFormattedPrice(const std::string& productId) const = 0;  // or "0"
  virtual std::vector<std::string> GetProductList() const = 0;                           // all registered ids
  virtual bool HasUnFinishedTransaction() const = 0;

  bool IsIniting() const { return m_is_initing; }
  bool HasInited() const { return m_has_inited; }
  bool HasRegisteredEvent() const { return m_has_registered_event; }
  std::string GetProductPriceByIdForTest(const std::string& productId) const;

  void SetIapRequireProductListSuccCallback(Action callback) { m_IapRequireProductListSuccCallback = callback; }
  void SetIapRequireProductListFailCallback(Action callback) { m_IapRequireProductListFailCallback = callback; }
  void SetIapPurchaseAwaitingConfirmCallback(TransactionCallback callback) {
    m_IapPurchaseAwaitingConfirmCallback = callback;
  }
  void SetIapPurchaseSuccCallback(TransactionCallback callback) { m_IapPurchaseSuccCallback = callback; }
  void SetIapPurchaseFailCallback(FailCallback callback) { m_IapPurchaseFailCallback = callback; }
  void SetIapPurchaseCancelCallback(Action callback) { m_IapPurchaseCancelCallback = callback; }
  void SetIapPurchaseErrorCallback(Action callback) { m_IapPurchaseErrorCallback = callback; }
  void SetIapPurchaseTimeOutCallback(Action callback) { m_IapPurchaseTimeOutCallback = callback; }

  bool Debug_Purchase_Succ = true;     // how PayHelper::FakePurchase ends
  int64_t LastRequestProductTime = 0;  // game time
  // Only scripts read these.
  bool Debug_Ignore_Recorded_Purchase = false;
  bool Debug_Confirm_Succ = true;
  int32_t Debug_Confirm_Err_Code = 0;
  bool GloableIsRequestingProductList = false;

  static void Describe(Engine::TypeInfo<IIapHelper>& type);

 protected:
  std::vector<std::string> m_product_id_list, m_release_product_id_list, m_debug_product_id_list;
  Action m_IapRequireProductListSuccCallback, m_IapRequireProductListFailCallback;
  TransactionCallback m_IapPurchaseAwaitingConfirmCallback, m_IapPurchaseSuccCallback;
  FailCallback m_IapPurchaseFailCallback;
  Action m_IapPurchaseCancelCallback, m_IapPurchaseErrorCallback;
  Action m_IapPurchaseTimeOutCallback;  // no store of this build has a time-out
  bool m_is_initing = false;
  bool m_has_inited = false;
  bool m_requesting_product = false;  // a request for the product list waits for the end of the initialisation
  bool m_has_registered_event = false;
};
