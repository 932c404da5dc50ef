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

  // Asks the store to get ready.
  virtual void InitHelper() = 0;
  // Ends the work with the store.
  virtual void UnInitHelper() = 0;
  // Has one of the callbacks tell whether the store is ready, once it has answered InitHelper. Doesn't ask it again.
  virtual void RequestProductList() = 0;
  // Takes products for tests in place of the store's.
  virtual void SetFakeProductList() = 0;

  // Asks the store to sell what the record says.
  virtual void Purchase(const IapPurchaseInfo* record) = 0;
  // Forgets the store's pending purchase of the product without telling the store, which delivers it again. Only when
  // that has the record's token.
  virtual void IgnorePendingPurchase(const IapPurchaseInfo* record) = 0;
  // Tells the store that its pending purchase of the product was credited. Only when that has the record's token.
  virtual void FinishPendingPurchase(const IapPurchaseInfo* record) = 0;
  // Confirms all purchases that the store still waits for.
  virtual void FinishAllPendingPurchases() = 0;
  // Confirms a purchase to the store, for tests.
  virtual void DebugFinishPendingPurchase(const IapTransaction& transaction) = 0;

  // The store has told its products.
  virtual bool IsProductListValid() const = 0;
  // Whether the store sells a product now.
  virtual bool HasProduct(const std::string& productId) const = 0;
  // What the store says of a product, or nil.
  virtual std::shared_ptr<ProductInfo> GetProductById(const std::string& productId) const = 0;
  // What the store says of the pack that gives the player so many gems, or nil.
  virtual std::shared_ptr<ProductInfo> GetProductByGems(int32_t gems) const = 0;
  // What the store says of the subscription for so many days, or nil.
  virtual std::shared_ptr<ProductInfo> GetProductByDays(int32_t days) const = 0;
  virtual std::string GetProductFormattedPrice(const std::string& productId) const = 0;  // or "0"
  virtual std::vector<std::string> GetProductList() const = 0;                           // all registered ids
  // The store still waits for the confirmation of a purchase.
  virtual bool HasUnFinishedTransaction() const = 0;

  // The store is getting ready.
  bool IsIniting() const { return m_is_initing; }
  // The store is ready.
  bool HasInited() const { return m_has_inited; }
  // It listens to the store.
  bool HasRegisteredEvent() const { return m_has_registered_event; }
  // The price of a product when the store says nothing.
  std::string GetProductPriceByIdForTest(const std::string& productId) const;

  // Called when the store has named its products, and in answer to RequestProductList when it is ready.
  void SetIapRequireProductListSuccCallback(Action callback) { m_IapRequireProductListSuccCallback = callback; }
  // Called when the store is ready but has no products, and in answer to RequestProductList when it isn't ready.
  void SetIapRequireProductListFailCallback(Action callback) { m_IapRequireProductListFailCallback = callback; }
  // Called with a purchase that the store waits to have confirmed.
  void SetIapPurchaseAwaitingConfirmCallback(TransactionCallback callback) {
    m_IapPurchaseAwaitingConfirmCallback = callback;
  }
  // Called with a purchase that the store was just told to confirm.
  void SetIapPurchaseSuccCallback(TransactionCallback callback) { m_IapPurchaseSuccCallback = callback; }
  // Called with the reason when a purchase has failed or could not begin.
  void SetIapPurchaseFailCallback(FailCallback callback) { m_IapPurchaseFailCallback = callback; }
  // Called when the player has cancelled a purchase, or his payment was declined.
  void SetIapPurchaseCancelCallback(Action callback) { m_IapPurchaseCancelCallback = callback; }
  // Called with the product's id when the player has ordered it and will pay later.
  void SetIapPurchaseDeferredCallback(FailCallback callback) { m_IapPurchaseDeferredCallback = callback; }
  // Called when Purchase gets no record, or the store's answer has no result.
  void SetIapPurchaseErrorCallback(Action callback) { m_IapPurchaseErrorCallback = callback; }
  // Never called: no store of this build has a time-out.
  void SetIapPurchaseTimeOutCallback(Action callback) { m_IapPurchaseTimeOutCallback = callback; }

  bool Debug_Purchase_Succ = true;              // how PayHelper::FakePurchase ends
  int64_t LastRequestProductTime = 0;           // game time
  bool Debug_Ignore_Recorded_Purchase = false;  // only scripts read it
  bool Debug_Confirm_Succ = true;               // only scripts read it
  int32_t Debug_Confirm_Err_Code = 0;           // only scripts read it
  bool GloableIsRequestingProductList = false;  // only scripts read it

  static void Describe(Engine::TypeInfo<IIapHelper>& type);

 protected:
  std::vector<std::string> m_product_id_list, m_release_product_id_list, m_debug_product_id_list;
  Action m_IapRequireProductListSuccCallback, m_IapRequireProductListFailCallback;
  TransactionCallback m_IapPurchaseAwaitingConfirmCallback, m_IapPurchaseSuccCallback;
  FailCallback m_IapPurchaseFailCallback, m_IapPurchaseDeferredCallback;
  Action m_IapPurchaseCancelCallback, m_IapPurchaseErrorCallback;
  Action m_IapPurchaseTimeOutCallback;  // no store of this build has a time-out
  bool m_is_initing = false;
  bool m_has_inited = false;
  bool m_requesting_product = false;  // a request for the product list waits for the end of the initialisation
  bool m_has_registered_event = false;
};
