/*
 * Stands between the purchase flow and the phone's store: requests go in through the overridden
 * methods, and the store's answers come back through the methods that begin with "On".
 * PurchaseFlow::Init adds the adapter to the managers' node, sets its callbacks and then calls
 * InitHelper; UnInitHelper is called just before the adapter is destroyed. While a purchase waits
 * in its dictionary, PurchaseFlow refuses to begin a new one, though it still lets a retry
 * through.
 */
#pragma once

#include "engine/scene/Routine.h"
#include "services/purchases/IIapHelper.h"
#include "services/purchases/Payment.h"

// The store adapter over PayService::Payment. It keeps, for each product, the newest purchase that waits to be
// confirmed.
class PayHelper : public IIapHelper {
 public:
  using Result = std::shared_ptr<PayService::PurchaseResult>;

  // Must bear repeated calls on one adapter: after Init, AsyncInit and SyncInit call it again.
  void InitHelper() override;
  void UnInitHelper() override;
  void RequestProductList() override;
  void SetFakeProductList() override;

  void Purchase(const IapPurchaseInfo* record) override;
  void IgnorePendingPurchase(const IapPurchaseInfo* record) override;
  void FinishPendingPurchase(const IapPurchaseInfo* record) override;
  void FinishAllPendingPurchases() override;
  void DebugFinishPendingPurchase(const IapTransaction& transaction) override;

  bool IsProductListValid() const override;
  bool HasProduct(const std::string& productId) const override { return GetProductById(productId) != nullptr; }
  std::shared_ptr<ProductInfo> GetProductById(const std::string& productId) const override;
  std::shared_ptr<ProductInfo> GetProductByGems(int32_t gems) const override;
  std::shared_ptr<ProductInfo> GetProductByDays(int32_t days) const override;
  std::string GetProductFormattedPrice(const std::string& productId) const override;
  std::vector<std::string> GetProductList() const override { return m_product_id_list; }
  // One waiting purchase of whatever product is enough for a true answer.
  bool HasUnFinishedTransaction() const override { return !m_purchased_consumables.IsEmpty(); }

  // What Payment tells.
  void OnInitSuccess();
  void OnInitFailed();
  void OnPurchaseSuccess(std::string productId, Result result);
  void OnPurchaseFailed(std::string productId, PayService::PurchaseError error);

  // Answers after two seconds, without the store.
  Engine::Routine FakePurchase(std::string productId, Result result);

  static void Describe(Engine::TypeInfo<PayHelper>& type);

 private:
  bool IsPending(const IapTransaction& transaction) const;
  void Confirm(const IapTransaction& transaction);

  // The key is the product id, so two waiting purchases of one product share a single entry.
  Engine::Dictionary<std::string, Result> m_purchased_consumables;
  bool m_isInitCompleted = false;  // with success or not
};
