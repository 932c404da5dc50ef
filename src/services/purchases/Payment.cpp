/*
 * Drives the phone's store and turns its events into the static callbacks that an adapter sets.
 * Initialize starts listening and asks the store to get ready; deliveries that come earlier are
 * held in m_earlyDeliveries and replayed once it is. A delivery then runs through OnDelivered,
 * ProcessPurchase and TakeResult, which drops repeats and puts the rest into m_unconfirmed, from
 * where ReportUnconfirmed hands them to the listener. ConfirmPurchase ends that path by removing
 * the entry and telling the store. The two flags m_initing and m_inited decide which calls are let
 * through.
 */
#include "services/purchases/Payment.h"

#include <algorithm>

#include "engine/device/Guarded.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "services/CaughtException.h"
#include "services/Once.h"
#include "services/ProcessRecord.h"
#include "services/purchases/ProductCatalogue.h"
#include "services/purchases/Track.h"
#include "telemetry/Log4NetManager.h"

namespace PayService {
namespace {

using Engine::Store;
using Services::kToOperationLog;
using Services::Track;

// Null arguments are written as the word "null". A line without arguments skips the formatter, so
// one that was joined beforehand, such as an exception's text, may contain braces.
std::string FormatLine(const std::string& format, std::vector<Engine::Value> arguments) {
  for (Engine::Value& argument : arguments) {
    if (argument.IsNull()) argument = "null";
  }
  return arguments.empty() ? format : Engine::FormatValues(format, arguments);
}

void RecordInitFailure(int32_t reason) {
  Services::RecordFailure(SDK_LOG_PROCESS::IAP_INIT, reason);
}

void ReportPaymentError(const char* operation, const std::string& line, const std::exception& error) {
  Payment::LogError(line);
  Log4NetManager::LogSDKException("IAP", operation, Services::ExceptionText(error));
}

// Also one that is not available.
std::optional<Engine::StoreProduct> FindInStore(const std::string& productId) {
  for (Engine::StoreProduct& product : Store::Current().products()) {
    if (product.id == productId) return std::move(product);
  }
  return {};
}

// Of the records that came with a delivery, the newest one of its product; or null.
const Engine::PurchaseRecord* ChooseRecord(const Engine::StorePurchase& purchase) {
  // Gives null when the store does not list the product or when no record fits. A record without
  // an order id counts for the preregistration product alone. With fitting records of times 10, 30
  // and 30 the second one wins, because a later one must be strictly newer to replace it.
  const std::string& productId = purchase.product.id;
  if (!FindInStore(productId)) return nullptr;
  const Engine::PurchaseRecord* newest = nullptr;
  for (const Engine::PurchaseRecord& record : purchase.records) {
    if (record.productId != productId) continue;
    if (record.orderId.empty() && !Services::ProductCatalogue::IsPreregisterProduct(productId)) continue;
    if (!newest || record.time > newest->time) newest = &record;
  }
  return newest;
}

PurchaseState StateOfRecord(int32_t state) {
  // Every number other than 1 and 2 counts as purchased, also one that is not known here.
  return state == 1 ? PurchaseState::Cancelled : state == 2 ? PurchaseState::Refunded : PurchaseState::Purchased;
}

// Identifies a purchase by product, order and time, without its token. TakeResult,
// ReportUnconfirmed and ForgetDelivery must build the key in this same way, or a repeat would not
// be recognised. For a purchase without an order id, the product and the time alone tell it from
// others.
std::string DeliveryKey(const PurchaseResult& result) {
  return result.productId + result.orderId + result.purchaseDate.RoundTripText();
}

// Several reasons of the store fall together: a declined payment reaches the listener as
// UserCancel, and a purchase that is still pending as DuplicateTransaction.
PurchaseError ErrorOfReason(Engine::PurchaseFailure reason) {
  switch (reason) {
    case Engine::PurchaseFailure::PurchasingUnavailable:
      return PurchaseError::PurchasingUnavailable;
    case Engine::PurchaseFailure::ExistingPurchasePending:
    case Engine::PurchaseFailure::DuplicateTransaction:
      return PurchaseError::DuplicateTransaction;
    case Engine::PurchaseFailure::ProductUnavailable:
      return PurchaseError::ProductUnavailable;
    case Engine::PurchaseFailure::UserCancelled:
    case Engine::PurchaseFailure::PaymentDeclined:
      return PurchaseError::UserCancel;
    default:
      return PurchaseError::Unknown;
  }
}

// Answers a launch that never reached the store. The caller of LaunchPurchase gets no return
// value, so this callback is how it learns of the refusal.
void RefuseLaunch(const std::string& productId, PurchaseError error, const std::string& line) {
  Payment::LogError(line);
  Track(kToOperationLog, "[IAP_TRACK]" + line);
  Payment::onPurchaseFailed(productId, error);
}

}  // namespace

std::string PurchaseResult::ToString() const {
  return Engine::Format(
      "PurchaseResult:[productId={0}, purchaseToken={1}, orderId={2}, purchaseDate={3}, purchaseState={4}]", productId,
      Services::kHiddenToken, orderId, purchaseDate.Text("MM/dd/yyyy HH:mm:ss"), Engine::NameOf(purchaseState));
}

Payment& Payment::self() {
  struct Single {
    Payment payment;
  };
  return Engine::FreshState<Single>().payment;
}

void Payment::Log(const std::string& format, std::vector<Engine::Value> arguments) {
  const std::string line = FormatLine(format, std::move(arguments));
  Engine::Log::Info(line);
  // The engine's log already has the line when the listener hears it.
  Engine::Guarded([&] { onLogger(line); });
}

void Payment::LogError(const std::string& format, std::vector<Engine::Value> arguments) {
  const std::string line = FormatLine(format, std::move(arguments));
  Engine::Log::Error(line);
  Track(kToOperationLog, "[IAP_TRACK] ##PayService##  LogError: " + line);
  Engine::Guarded([&] { onLogger(line); });
}

// ---- Initialisation ----

void Payment::AddProduct(const std::string& productId, Engine::ProductType type) {
  // An empty or repeated id is logged and dropped, so the type that was given first stays.
  if (productId.empty()) return Engine::Log::Error("[IAP] can not add null product");
  if (self().m_tempProducts.Contains(productId)) {
    return Engine::Log::Error("[IAP] The product has been added, productId=" + productId);
  }
  self().m_tempProducts.Add(productId, type);
  Store::Current().addProduct(productId, type);
}

void Payment::SetFakeProductInfos(std::vector<StoreProduct> products) {
  // Replaces the whole list until OnInitialized fills it anew. LaunchPurchase and ConfirmPurchase
  // look in the store itself, so a product that exists only here can be shown but not bought.
  self().m_availableProducts = std::move(products);
}

// A call during a running attempt starts nothing; the answer to that attempt serves both callers.
// After a success the answer is simply given again, which is how a new adapter receives the
// purchases that are still unconfirmed.
void Payment::Initialize() {
  Payment& payment = self();
  if (payment.m_initing) {
    Engine::Log::Error("[IAP] iap is initing ...");
    RecordInitFailure(6);
  } else if (payment.m_inited) {
    Engine::Log::Error("[IAP] iap has been inited");
    payment.TellInitSuccess();
    RecordInitFailure(7);
  } else {
    // The flag and the listeners come before the store is started, so that an answer from within
    // the call finds them in place.
    payment.m_initing = true;
    payment.Listen();
    Store::Current().initialise();
  }
}

// Runs again for each attempt that follows a failed one, so the store is offered the same
// listeners more than once.
void Payment::Listen() {
  Store& store = Store::Current();
  store.ready.AddOnce(this, &Payment::OnInitialized);
  store.failed.AddOnce(this, &Payment::OnInitializeFailed);
  store.disconnected.AddOnce(this, &Payment::OnDisconnected);
  store.delivered.AddOnce(this, &Payment::OnDelivered);
  store.purchaseFailed.AddOnce(this, &Payment::OnPurchaseFailed);
  store.purchaseDeferred.AddOnce(this, &Payment::OnPurchaseDeferred);
}

void Payment::OnInitialized() {
  Log("[IAP] OnInitialized Begin......");
  // Both flags must be set before TellInitSuccess, because OnDelivered would put the early
  // deliveries back on their list while m_inited is false.
  m_initing = false;
  m_inited = true;
  m_availableProducts.clear();
  for (const Engine::StoreProduct& product : Store::Current().products()) {
    // Products that are not available stay out of the list but can still be found in the store.
    // That lets LaunchPurchase tell ProductUnavailable from ProductNotFound.
    if (product.isAvailable) {
      m_availableProducts.push_back({product.id, product.type, product.title, product.description, product.priceText,
                                     product.price, product.currency});
    } else {
      LogError("[IAP] Product Unavailable, productId={0}, productType={1}", {product.id, Engine::NameOf(product.type)});
    }
  }
  Log("[IAP] Available Product Count = " + std::to_string(m_availableProducts.size()));
  Log("[IAP] OnInitialized End......");
  Services::RecordStep(SDK_LOG_PROCESS::IAP_INIT, 100);
  TellInitSuccess();
}

// The order matters to the listener: first it hears that the store is ready, then of purchases
// left unconfirmed, and last of those that came early. An exception from the listener is caught
// here, so that the purchases are still reported.
void Payment::TellInitSuccess() {
  try {
    onInitSuccess();
  } catch (const std::exception& error) {
    ReportPaymentError("Initialize", "[IAP] Call onInitSuccess Exception : " + Services::ExceptionText(error), error);
  }
  Engine::Guarded([this] { ReportUnconfirmed(); });
  // The list is emptied before the loop runs over its old content, so OnDelivered may add to
  // m_earlyDeliveries without disturbing the iteration.
  for (const Engine::StorePurchase& purchase : std::exchange(m_earlyDeliveries, {})) OnDelivered(purchase);
}

void Payment::OnInitializeFailed(Engine::StoreFailure reason, const std::string& message) {
  // Ties a reason to the number that is recorded and to a hint for the log. For
  // NoProductsAvailable, 5 is recorded; a reason that is not in the table gets the general line
  // alone.
  struct Advice {
    Engine::StoreFailure reason;
    int32_t record;
    const char* text;
  };
  constexpr Advice kAdvice[] = {
      {Engine::StoreFailure::PurchasingUnavailable, 4,
       "[IAP] Billing disabled! Ask the user if billing is disabled in device settings. message : "},
      {Engine::StoreFailure::NoProductsAvailable, 5,
       "[IAP] No products available for purchase! Developer configuration error; check product metadata! message : "},
      {Engine::StoreFailure::AppNotKnown, 3,
       "[IAP] Is your App correctly uploaded on the relevant publisher console? message : "},
  };
  // With both flags cleared, a later Initialize begins a full new attempt.
  m_initing = m_inited = false;
  LogError("[IAP] OnInitializeFailed, Error : " + Engine::NameOf(reason));
  if (const Advice* advice = std::ranges::find(kAdvice, reason, &Advice::reason); advice != std::end(kAdvice)) {
    RecordInitFailure(advice->record);
    LogError(advice->text + message);
  }
  onInitFailed();
}

void Payment::OnDisconnected() {
  RecordInitFailure(1);
  LogError(
      "[IAP] Unable to connect to the Google Play Billing service, User may not have a Google account on their "
      "device.");
  // Lets Initialize try again. m_inited is left as it is, so after an earlier success Initialize
  // repeats that success instead.
  m_initing = false;
  try {
    onInitFailed();
  } catch (const std::exception& error) {
    ReportPaymentError("Initialize", "[IAP] call onInitFailed xception : " + Services::StackOf(error), error);
  }
}

// ---- Purchases ----

void Payment::LaunchPurchase(const std::string& productId, const std::string& mark) {
  if (!self().m_inited) {
    return RefuseLaunch(productId, PurchaseError::ServiceNotInit, "[IAP] Purchase Failed, ApplePurchase Uninited.");
  }
  Log("[IAP] LaunchPurchase ......");
  Track(kToOperationLog, "[IAP_TRACK][IAP] LaunchPurchase ......");
  const std::optional<Engine::StoreProduct> product = FindInStore(productId);
  if (!product) {
    RefuseLaunch(productId, PurchaseError::ProductNotFound, "[IAP] Purchase Failed, Product Not Found.");
  } else if (!product->isAvailable) {
    RefuseLaunch(productId, PurchaseError::ProductUnavailable,
                 "[IAP] Purchase Failed, Product Not AvailableToPurchase.");
  } else {
    Services::RecordStep(SDK_LOG_PROCESS::IAP_PURCHASE, 100);
    Store::Current().purchase(productId, mark);
  }
}

// A delivery before the store is ready is kept whole and comes through here again from
// TellInitSuccess. After that it stays pending in the store, unless ProcessPurchase finds that it
// holds nothing to credit.
void Payment::OnDelivered(const Engine::StorePurchase& purchase) {
  // The store's products are not known yet.
  if (!m_inited) return m_earlyDeliveries.push_back(purchase);
  if (ProcessPurchase(purchase) == PurchaseProcessingResult::Pending) return;

  // A confirmation names only the product, so it would also end a real purchase of it that nobody has credited.
  const std::string& productId = purchase.product.id;
  const auto isOfProduct = [&](const Unconfirmed& pending) { return pending.result.productId == productId; };
  if (!productId.empty() && std::ranges::none_of(m_unconfirmed, isOfProduct)) Store::Current().confirm(productId);
}

// Complete is the answer for two kinds of delivery: one without a product id, and one with neither
// a transaction id nor a receipt. All else is Pending, also when no record fits, the token is
// missing or something throws, so that the store keeps a purchase that could not be read.
PurchaseProcessingResult Payment::ProcessPurchase(const Engine::StorePurchase& purchase) try {
  const Engine::StoreProduct& product = purchase.product;
  Log("[IAP] Start ProcessPurchase");
  if (product.id.empty()) {
    LogError("[IAP_TRACK] Invalid Purchase, targetProduct is null");
    return PurchaseProcessingResult::Complete;
  }
  Log("[IAP] ProcessPurchase, productId=" + product.id);
  // Either of the two is enough: a delivery with a receipt but no transaction id goes on.
  if (product.transactionId.empty() && product.receipt.empty()) {
    LogError("[IAP_TRACK] Invalid Purchase, productId=" + product.id);
    return PurchaseProcessingResult::Complete;
  }
  if (const Engine::PurchaseRecord* record = ChooseRecord(purchase)) {
    if (record->token.empty()) {
      LogError("[IAP] PurchaseReceipt Exception, purchaseToken is null");
    } else {
      TakeResult(
          {product.id, record->token, record->orderId, record->time, StateOfRecord(record->state), record->mark});
    }
  }
  Log("[IAP] End ProcessPurchase");
  return PurchaseProcessingResult::Pending;
} catch (const std::exception& error) {
  const Services::CaughtException caught(error);
  ReportPaymentError("Purchase", "[IAP] ProcessPurchase Exception : " + caught.message + " " + caught.stack, error);
  return PurchaseProcessingResult::Pending;
}

void Payment::TakeResult(const PurchaseResult& result) {
  Log("[IAP] PurchaseResult=[productId={0}, orderId={1}, purchaseDate={2}, ...]",
      {result.productId, result.orderId, result.purchaseDate.RoundTripText()});
  Engine::Log::Info(Engine::Format("token={0}, receipt={1}", Services::kHiddenToken, Services::kHiddenToken));
  // The first delivery makes the count 1 and is taken. The second makes it 2 and ends here, so the
  // purchase is not reported twice.
  const int32_t count = ++m_handleRecord[DeliveryKey(result)];
  if (count > 1) return LogError("[IAP_TRACK] Receive repeat purchase result " + std::to_string(count) + " times");

  // After ForgetDelivery the same purchase passes the filter while its old entry is still listed.
  // Removing that entry keeps one per token, and the new one is reported afresh.
  std::erase_if(m_unconfirmed,
                [&](const Unconfirmed& old) { return old.result.purchaseToken == result.purchaseToken; });
  m_unconfirmed.push_back({result});
  ReportUnconfirmed();
}

// The listener may confirm purchases, so the list is searched anew after each report.
void Payment::ReportUnconfirmed() {
  // Ends when nothing unreported is left or when nobody listens; in the second case the entries
  // keep their flag for a later listener.
  while (onPurchaseSuccess) {
    const auto next = std::ranges::find(m_unconfirmed, false, &Unconfirmed::isReported);
    if (next == m_unconfirmed.end()) return;
    // Marked before the listener is called, since a call back into this method would otherwise
    // report the same purchase again. The iterator must not be used after that call, as
    // ConfirmPurchase may have erased the entry.
    next->isReported = true;
    // The filter may have forgotten it. A late repeat would then pass for the next purchase of its product.
    int32_t& deliveries = m_handleRecord[DeliveryKey(next->result)];
    deliveries = std::max(deliveries, 1);
    // The listener gets a copy of its own, which stays valid when the entry is removed.
    onPurchaseSuccess(next->result.productId, std::make_shared<PurchaseResult>(next->result));
  }
}

void Payment::ReportUnconfirmedAgain() {
  // Reports nothing by itself: TellInitSuccess or the next new delivery does that.
  for (Unconfirmed& pending : self().m_unconfirmed) pending.isReported = false;
}

// The key is rebuilt from the listed purchase, so a token that has been confirmed, and is thus no
// longer listed, changes nothing. The entry stays until TakeResult replaces it.
void Payment::ForgetDelivery(const std::string& token) {
  for (const Unconfirmed& pending : self().m_unconfirmed) {
    if (pending.result.purchaseToken == token) self().m_handleRecord.Remove(DeliveryKey(pending.result));
  }
}

void Payment::OnPurchaseFailed(const Engine::StoreProduct& product, Engine::PurchaseFailure reason) {
  LogError("[IAP] OnPurchaseFailed, Product={0}, Reason={1}", {product.id, Engine::NameOf(reason)});
  onPurchaseFailed(product.id, ErrorOfReason(reason));
}

void Payment::OnPurchaseDeferred(const Engine::StoreProduct& product) {
  LogError("[IAP] OnPurchaseDeferred, Product={0}", {product.id});
  onPurchaseDeferred(product.id);
}

// True means that the store was asked, not that it has finished. Both checks come before the entry
// is removed, so after false the purchase is still listed and can be confirmed later.
bool Payment::ConfirmPurchase(const std::string& productId) {
  LogError("[IAP_TRACK] ConfirmPurchase Start");
  if (!self().m_inited) {
    LogError("[IAP_TRACK][IAP] ConfirmPurchase Failed, ApplePurchase Uninited.");
    return false;
  }
  if (!FindInStore(productId)) {
    LogError("[IAP_TRACK][IAP] ConfirmPurchase Failed, Product Not Found.");
    return false;
  }
  Log("[IAP_TRACK][IAP] ConfirmPendingPurchase, productId={0}", {productId});
  Track(kToOperationLog, "[IAP_TRACK] ##PayService##  ConfirmPendingPurchase ...... productId: " + productId);
  // The store means the one that it delivered last.
  std::vector<Unconfirmed>& unconfirmed = self().m_unconfirmed;
  // The list runs from oldest to newest, so it is searched from the end. With purchases of A, B
  // and A, confirming A removes the third and leaves the first waiting.
  const auto last = std::find_if(unconfirmed.rbegin(), unconfirmed.rend(),
                                 [&](const Unconfirmed& pending) { return pending.result.productId == productId; });
  // The base of a reverse iterator lies one past the element it shows, hence the step back.
  // Without an entry the store is still told to confirm.
  if (last != unconfirmed.rend()) unconfirmed.erase(std::prev(last.base()));
  Store::Current().confirm(productId);
  return true;
}

void Payment::RestorePurchases(const Engine::Callback<void(bool)>& callback) {
  if (!self().m_inited) return LogError("[IAP] RestorePurchases Failed, ApplePurchase Uninited.");
  Store::Current().restore(Services::Once<bool>(callback));
}

}  // namespace PayService
