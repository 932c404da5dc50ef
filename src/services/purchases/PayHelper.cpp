/*
 * Stands between the store's Payment interface and the callbacks of the purchase flow. InitHelper
 * sets the event handlers and names the products, and the answer arrives in OnInitSuccess or
 * OnInitFailed, which also settle a waiting request for the product list. Purchase opens an order;
 * when it is paid, OnPurchaseSuccess keeps the result in m_purchased_consumables and asks for
 * confirmation. The success callback runs only once Confirm has told the store. Until then the
 * entry, found by product and checked by token, marks the purchase as pending.
 */
#include "services/purchases/PayHelper.h"

#include <algorithm>

#include "core/clocks/TimerManager.h"
#include "core/settings/Const.h"
#include "engine/values/EnumInfo.h"
#include "services/ProcessRecord.h"
#include "services/purchases/ProductCatalogue.h"
#include "services/purchases/Track.h"

using PayService::Payment;
using Services::kToBothLogs;
using Services::kToConsole;
using Services::kToOperationLog;
using Services::Track;

namespace {

// The first product whose id is `name` up to the first `end`, or all of it without one.
std::shared_ptr<ProductInfo> FindProductInfo(std::string_view name, std::string_view end = {}) {
  for (const PayService::StoreProduct& product : Payment::GetStoreProducts()) {
    const std::string_view id = product.productId;
    // With "d" as `end`, "1030days" is cut to "1030" and compared with the name. Without an `end`,
    // find_first_of finds nothing and the whole id is compared. The cut part must match entirely,
    // so "103" does not find "1030days".
    if (id.substr(0, id.find_first_of(end)) != name) continue;
    return std::make_shared<ProductInfo>(product.price, product.priceCurrencyCode, product.productId,
                                         product.priceAmountMicros);
  }
  return nullptr;
}

}  // namespace

// ---- The product list ----

void PayHelper::InitHelper() {
  Services::RecordStep(SDK_LOG_PROCESS::IAP_INIT, 0);
  Track(kToConsole, "[IAP_TRACK][InitHelper] Try to init sdk");
  if (m_is_initing) {
    Track(kToConsole, "[IAP_TRACK][InitHelper] Sdk is initing, skip.");
    return Services::RecordFailure(SDK_LOG_PROCESS::IAP_INIT, 6);
  }
  // True on the first start and on the first one after UnInitHelper, which clears the flag.
  // Another try after a failed start skips the call.
  if (!std::exchange(m_has_registered_event, true)) Payment::ReportUnconfirmedAgain();
  // Set before Initialize, as are the handlers below, so that an answer given inside that call
  // finds them in place and can clear the flag.
  m_is_initing = true;
  Track(kToBothLogs, "[IAP_TRACK] Register iap events");
  Payment::onInitSuccess = {this, &PayHelper::OnInitSuccess};
  Payment::onInitFailed = {this, &PayHelper::OnInitFailed};
  Payment::onPurchaseSuccess = {this, &PayHelper::OnPurchaseSuccess};
  Payment::onPurchaseFailed = {this, &PayHelper::OnPurchaseFailed};
  Payment::onPurchaseDeferred = m_IapPurchaseDeferredCallback;

  m_product_id_list = Const::IS_RELEASE ? m_release_product_id_list : m_debug_product_id_list;
  for (const std::string& id : m_product_id_list) {
    // The ending of the id alone decides the type: "1030days" is a subscription, and an id with
    // another ending is a consumable.
    Payment::AddProduct(id, id.ends_with("days") ? Engine::ProductType::Subscription : Engine::ProductType::Consumable);
  }
  Payment::Initialize();
}

// Handlers are taken away only if InitHelper has set them, but m_has_inited is cleared in either
// case. m_isInitCompleted stays as it is, so after a finished start a request for the list is
// answered as failed at once.
void PayHelper::UnInitHelper() {
  if (std::exchange(m_has_registered_event, false)) {
    Track(kToOperationLog, "[IAP_TRACK] Unregister iap events");
    Payment::onInitSuccess = Payment::onInitFailed = {};
    Payment::onPurchaseSuccess = {};
    Payment::onPurchaseFailed = {};
    Payment::onPurchaseDeferred = {};
  }
  m_has_inited = false;
}

// Answers at once when a start has finished, well or badly. Otherwise it only notes that someone
// waits, and OnInitSuccess or OnInitFailed gives the answer. While one request waits, further ones
// are dropped and leave LastRequestProductTime alone.
void PayHelper::RequestProductList() {
  if (m_requesting_product) return;
  Track(kToBothLogs,
        "[IAP_TRACK][RequestProductList] Request product list, id count: " + std::to_string(m_product_id_list.size()));
  LastRequestProductTime = TimerManager::GameTime();
  if (m_isInitCompleted) {
    (m_has_inited ? m_IapRequireProductListSuccCallback : m_IapRequireProductListFailCallback)();
  } else {
    m_requesting_product = true;
  }
}

void PayHelper::OnInitSuccess() {
  // Also after an earlier failure the request must wait for the three lines below, or it would be answered as failed.
  m_isInitCompleted = false;
  RequestProductList();
  // All flags are final before the callback at the end runs, so a request made from inside it is
  // answered instead of dropped. A start that brought no products is reported through the failure
  // callback.
  m_isInitCompleted = m_has_inited = true;
  m_is_initing = m_requesting_product = false;
  Track(kToBothLogs, "[IAP_TRACK][SDK_EVENT] OnInitSuccessEvent, product list count: " +
                         std::to_string(Payment::GetProductInfosCount()));
  (IsProductListValid() ? m_IapRequireProductListSuccCallback : m_IapRequireProductListFailCallback)();
}

void PayHelper::OnInitFailed() {
  Track(kToBothLogs, "[IAP_TRACK][SDK_EVENT] OnInitFailedEvent: PayHelper.OnInitFailed ");
  // Completed but not inited: from now on requests fail at once until a later start succeeds.
  // Clearing m_is_initing lets InitHelper run again.
  m_isInitCompleted = true;
  m_is_initing = m_has_inited = false;
  // The failure callback runs only if a request was waiting. The flag is cleared first, so that
  // the callback can make a new request.
  if (std::exchange(m_requesting_product, false)) m_IapRequireProductListFailCallback();
}

bool PayHelper::IsProductListValid() const {
  return Payment::GetProductInfosCount() > 0;
}

std::shared_ptr<ProductInfo> PayHelper::GetProductById(const std::string& productId) const {
  return FindProductInfo(productId);
}

std::shared_ptr<ProductInfo> PayHelper::GetProductByGems(int32_t gems) const {
  return FindProductInfo(Services::ProductCatalogue::RealGemToProductGems(gems), "g");
}

std::shared_ptr<ProductInfo> PayHelper::GetProductByDays(int32_t days) const {
  // FindProductInfo gets a view of this temporary text, which lives until the call has returned;
  // it must not keep the view.
  return FindProductInfo(std::to_string(Services::ProductCatalogue::GetEnvProductIdDays(days)), "d");
}

std::string PayHelper::GetProductFormattedPrice(const std::string& productId) const {
  const std::shared_ptr<ProductInfo> product = GetProductById(productId);
  return product ? product->formattedPrice : "0";
}

// Starts from m_product_id_list, which InitHelper sets, so without an earlier InitHelper there may
// be nothing to list. A release leaves out the six ids below.
void PayHelper::SetFakeProductList() {
  constexpr std::string_view kOfTestBackEnds[] = {"1030days",  "2030days",  "3030days",
                                                  "10007days", "20007days", "30007days"};
  std::vector<PayService::StoreProduct> products;
  for (const std::string& id : m_product_id_list) {
    if (Const::IS_RELEASE && std::ranges::count(kOfTestBackEnds, id) > 0) continue;
    products.push_back({id, Engine::ProductType::Consumable, "localizedTitle", "localizedDescription",
                        GetProductPriceByIdForTest(id), 0, "isoCurrencyCode"});
  }
  Payment::SetFakeProductInfos(std::move(products));
}

// ---- Purchases ----

void PayHelper::Purchase(const IapPurchaseInfo* record) {
  Services::RecordStep(SDK_LOG_PROCESS::IAP_PURCHASE, 0);
  Track(kToOperationLog, "[IAP_TRACK]PayHelper.Purchase");
  if (!record) {
    Track(kToConsole, "[IAP] Purchase Error, param is null");
    Track(kToOperationLog, "[IAP_TRACK] [IAP] Purchase Error, param is null");
    return m_IapPurchaseErrorCallback();
  }
  Track(kToConsole, "[IAP_TRACK][Purchase] Start purchase product, product_id: " + record->m_product_id);
  Track(kToOperationLog, "[IAP_TRACK] [Purchase] Start purchase product, product_id: " + record->m_product_id);
  // The mark goes along with the order and comes back as the payload of the transaction, which
  // leads from the payment to its stored details. Nothing is saved here, so the caller must have
  // stored the record before.
  Payment::LaunchPurchase(record->m_product_id, record->m_mark);
}

void PayHelper::OnPurchaseSuccess(std::string productId, Result result) {
  if (!result) {
    Track(kToBothLogs, "[IAP_TRACK][SDK_EVENT] OnPurchaseSuccess: " + productId + " ,result is null");
    return m_IapPurchaseErrorCallback();
  }
  Services::RecordStep(SDK_LOG_PROCESS::IAP_PURCHASE, 200);
  Track(kToBothLogs, "[IAP_TRACK][SDK_EVENT] purchaseSucceededEvent, product_id: " + result->productId +
                         ", transcation_id: " + Services::kHiddenToken);
  // Must come before the callback: a Confirm made inside it finds nothing pending otherwise and
  // returns without telling the store. There is one entry for each product, so a newer purchase
  // replaces the older result.
  m_purchased_consumables.Set(result->productId, result);
  m_IapPurchaseAwaitingConfirmCallback(IapTransaction(*result));
}

void PayHelper::OnPurchaseFailed(std::string /*productId*/, PayService::PurchaseError error) {
  Services::RecordFailure(SDK_LOG_PROCESS::IAP_PURCHASE, static_cast<int32_t>(error));
  Track(kToBothLogs, "[IAP_TRACK][SDK_EVENT] purchaseFailedEvent, error: " + Engine::NameOf(error));
  // A cancellation has its own callback without a reason; other errors pass on their name.
  if (error == PayService::PurchaseError::UserCancel) {
    m_IapPurchaseCancelCallback();
  } else {
    m_IapPurchaseFailCallback(Engine::NameOf(error));
  }
}

// Takes its parameters by value because the routine goes on after the caller has returned. It ends
// in the same handlers as a real purchase, and Debug_Purchase_Succ is read after the wait, so it
// can still be switched during those two seconds.
Engine::Routine PayHelper::FakePurchase(std::string productId, Result result) {
  Services::RecordStep(SDK_LOG_PROCESS::IAP_PURCHASE, 100);
  co_await Engine::RealSeconds(2);
  if (Debug_Purchase_Succ) {
    OnPurchaseSuccess(productId, result);
  } else {
    OnPurchaseFailed(productId, PayService::PurchaseError::ProductUnavailable);
  }
}

// ---- Confirmation ----

bool PayHelper::IsPending(const IapTransaction& transaction) const {
  const Result* pending = m_purchased_consumables.Find(transaction.m_product_id);
  // The product alone is not enough: the entry may already belong to a later purchase of it, whose
  // token differs.
  return pending && (*pending)->purchaseToken == transaction.m_transaction_id;
}

void PayHelper::Confirm(const IapTransaction& transaction) {
  // If the store does not accept the confirmation, the entry stays and no success is reported, so
  // Confirm can be called again for it.
  if (!IsPending(transaction) || !Payment::ConfirmPurchase(transaction.m_product_id)) return;
  // The store may have delivered the next purchase of the product inside that call.
  if (IsPending(transaction)) m_purchased_consumables.Remove(transaction.m_product_id);
  m_IapPurchaseSuccCallback(transaction);
}

// The record must already have its token from SetTransactionInfo, or it doesn't match the pending
// entry and nothing happens.
void PayHelper::FinishPendingPurchase(const IapPurchaseInfo* record) {
  if (!record) return;
  Track(kToBothLogs, "[IAP_TRACK][FinishPendingPurchase] Consume product: " + record->m_product_id);
  Confirm(IapTransaction(*record));
}

void PayHelper::DebugFinishPendingPurchase(const IapTransaction& transaction) {
  Track(kToConsole, "[IAP_TRACK][DebugFinishPendingPurchase] transaction.m_product_id: " + transaction.m_product_id);
  Confirm(transaction);
}

void PayHelper::FinishAllPendingPurchases() {
  for (const Result& result : m_purchased_consumables.Values()) Confirm(IapTransaction(*result));
  // Drops those too whose confirmation has failed. Confirm passes them over from then on, until
  // OnPurchaseSuccess enters them again.
  m_purchased_consumables.Clear();
}

// Gives up a pending purchase without confirming it and without a callback. The check of the token
// keeps a newer purchase of the same product in the table, while ForgetDelivery is called for the
// record's token even when nothing is pending.
void PayHelper::IgnorePendingPurchase(const IapPurchaseInfo* record) {
  if (!record) return;
  Track(kToBothLogs, "[IAP_TRACK][IgnorePendingPurchase] Ignore Product: " + record->m_product_id);
  if (IsPending(IapTransaction(*record))) m_purchased_consumables.Remove(record->m_product_id);
  Payment::ForgetDelivery(record->m_transaction_id);
}
