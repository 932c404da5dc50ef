/*
 * Leads a purchase from the player's request through the store to the recharge on the server.
 * PurchaseProcess saves the details and asks the adapter; the store's answers come back through
 * the callbacks set in Init, where HandlePaid starts a recharge and EndUnpaid or
 * OnIapPurchaseDeferred closes the wait. One session holds the product being bought, the details
 * that wait for the store and the delayed loop, and it is replaced when the adapter ends.
 * PurchaseRecords keeps the details of purchases and ServerRecharge sends them. Init has to come
 * before a purchase, because Adapter throws without it.
 */
#include "services/purchases/PurchaseFlow.h"

#include <algorithm>

#include "core/bus/Manager.h"
#include "core/settings/ERR_CODE.h"
#include "engine/device/Clock.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Format.h"
#include "engine/values/RandomId.h"
#include "engine/values/TypeInfo.h"
#include "services/ProcessRecord.h"
#include "services/purchases/PayHelper.h"
#include "services/purchases/ProductCatalogue.h"
#include "services/purchases/PurchaseRecords.h"
#include "services/purchases/ServerRecharge.h"
#include "services/purchases/Track.h"
#include "services/reports/StatFacebook.h"

namespace Services {
namespace {

// What ends with the adapter.
struct PurchaseSession {
  // Set for as long as a purchase that the player began is under way; while it is,
  // CheckPurchasePreCondition turns away further ones.
  std::optional<std::string> m_normal_purchasing_product_id;
  std::optional<IapPurchaseInfo> m_current_purchase_info;  // while the player waits for the store
  std::optional<IapTransaction> m_current_transaction;     // of the recharge that began last
  // The token of the latest delivery, by which an immediate repeat is recognised.
  std::string m_last_process_transaction_id;
  Engine::RoutineHandle delayedLoop;
  // True while a new request for the product list is already scheduled.
  bool m_need_retry_request_product_list = false;
};

// Kept apart from the session, so that EndSession leaves the last result readable.
struct PurchaseCodes {
  ERR_CODE m_err_code = ERR_CODE::SUCCESS;
  int32_t m_svr_err_code = 0;
};

PurchaseSession& Session() {
  return Engine::FreshState<PurchaseSession>();
}
PurchaseCodes& Codes() {
  return Engine::FreshState<PurchaseCodes>();
}

// For calls that make no sense without an adapter. The plain queries below test m_iap_helper
// themselves and answer with an empty value instead.
IIapHelper& Adapter() {
  if (!PurchaseFlow::m_iap_helper) throw Engine::NullReference("IapManager.Init has not been called.");
  return *PurchaseFlow::m_iap_helper.Get();
}

// Works without an adapter too, as on the first Init. The loop is stopped before the session is
// replaced, because its handle is lost with it, and the adapter gets UnInitHelper while it still
// exists.
void EndSession() {
  ServerRecharge::OnTrackPurchase = {};
  Session().delayedLoop.Stop();
  const Engine::Node* host = Manager::GetManagerObj();
  if (PayHelper* adapter = host ? host->Get<PayHelper>() : nullptr) {
    adapter->UnInitHelper();
    Engine::DestroyNow(adapter);
  }
  PurchaseFlow::m_iap_helper = nullptr;
  Session() = {};
  ServerRecharge::Reset();
}

void TrackSetAside(const IapTransaction& transaction) {
  std::string line = "[IAP_TRACK][OnIapPurchaseAwaitingConfirm] Requesting recharge, skip.";
  if (const auto& current = Session().m_current_transaction) line += " requesting transaction: " + current->ToString();
  Track(kToBothLogs, line + ", skip transaction: " + transaction.ToString());
}

// Takes a paid purchase from the store, or from a record on a retry, and sees to its recharge. It
// is normal when the player is waiting for it, and otherwise a reissue. A token whose recharge
// already runs gets no second one, and a reissue may be set aside so as not to cross the player's
// own purchase.
void HandlePaid(const IapTransaction& transaction, bool isRetry) {
  IIapHelper& adapter = Adapter();
  PurchaseSession& session = Session();
  const std::string& token = transaction.m_transaction_id;
  Track(kToBothLogs, "[IAP_TRACK][OnIapPurchaseAwaitingConfirm] " + transaction.ToString());

  // Has to be read before the next call, which may add the entry.
  const bool hadEntry = PurchaseRecords::AwaitingConfirm().Contains(token);
  PurchaseRecords::CheckAndAddAwaitingConfirmIapPurchaseInfo(transaction);
  // A copy, so that later changes to the records do not reach it.
  const IapPurchaseInfo record = PurchaseRecords::AwaitingConfirm().At(token).Copy();
  // While the player buys a product, the store may also deliver an older purchase of it.
  std::optional<IapPurchaseInfo>& current = session.m_current_purchase_info;
  // A retry is normal by definition. Otherwise the details must match, as the product id alone
  // would confuse two purchases of one product.
  const bool isNormal = isRetry || (current && current->IsSamePurchase(record));
  if (isNormal) current.reset();
  if (ServerRecharge::IsRunning(token)) {
    // One that was put off is sent only once. Now that the store has it, the loop goes on should that fail.
    if (!hadEntry) ServerRecharge::SetDelayed(transaction, false);
    // The player now waits for a recharge that began as a reissue.
    if (isNormal) ServerRecharge::MakeNormal(token);
    return;
  }
  // A reissue is put off when three things meet: the player waits for the store, a recharge is
  // being requested, and the product is no subscription. Its record was stored above, so the
  // details are kept meanwhile.
  if (!isNormal && current && ServerRecharge::IsRequestingRecharge() &&
      !ProductCatalogue::IsSubScriptProduct(transaction.m_product_id)) {
    TrackSetAside(transaction);
    return ServerRecharge::SetDelayed(transaction, false);
  }

  session.m_current_transaction = transaction;
  PurchaseRecords::NotePaid(record);
  // A reissue is also entered among the delayed recharges. The flag is true here because its
  // recharge starts right below, whereas one that is set aside gets false.
  if (!isNormal) {
    RecordStep(SDK_LOG_PROCESS::IAP_REISSUE, 0);
    ServerRecharge::SetDelayed(transaction, true);
  }
  adapter.StartRoutine(ServerRecharge::GemRecharge(record, !isNormal));
}

// Ends the wait for the store, and gives the details of what it was asked for; none when nobody waits.
std::optional<IapPurchaseInfo> EndWait(ERR_CODE code) {
  PurchaseSession& session = Session();
  // Taking the details out ends the wait, so a second answer to the same purchase finds nothing
  // and changes nothing.
  std::optional<IapPurchaseInfo> record = std::exchange(session.m_current_purchase_info, {});
  if (!record) return {};
  session.m_current_transaction.reset();
  // Without this IsPurchaseProcessing would stay true: SyncPurchase would go on waiting and new
  // purchases would be refused.
  PurchaseFlow::ResetNormalPurchasing();
  Codes().m_err_code = code;
  return record;
}

// How the store ended the normal purchase without a token. A line that is empty is not written.
struct UnpaidEnd {
  ERR_CODE code;
  std::string lineOfProduct;
  std::string summary{}, consoleLine{};
};

void EndUnpaid(const UnpaidEnd& end) {
  std::optional<IapPurchaseInfo> record = EndWait(end.code);
  // An answer that nobody waits for leaves the error codes and the records alone.
  if (!record) return;
  record->m_was_refused = true;  // but it may be sold all the same, so its details wait for a token
  // Stored among the failed ones before the open record is deleted, so the details are not missing
  // from both places in between.
  PurchaseRecords::AddLastFailedIapPurchaseInfo(record->Copy(), true);
  PurchaseRecords::DeleteIapPurchaseRecord(record->m_product_id);

  Track(kToOperationLog, end.lineOfProduct + record->m_product_id);
  StatFacebook::LogEvent("PurchaseCancelled");
  if (!end.summary.empty()) Track(kToCollectors, end.summary);
  if (!end.consoleLine.empty()) Track(kToConsole, end.consoleLine);
}

// Each format gets the same five values in this order, so {0} is the tag and {4} the project id.
void TrackStart(const char* format, const char* tag, const IapPurchaseInfo& record) {
  Track(kToBothLogs,
        Engine::Format(format, tag, record.m_product_id, record.m_store_type, record.m_store_id, record.m_project_id));
}

// Does not ask the store. It looks for a recorded purchase of the product and sends that record's
// details; those given by the caller serve for the lookup and the log.
void RetryPurchase(const IapPurchaseInfo& asked) {
  constexpr const char* kTag = "[IAP_TRACK][RETRY]";
  constexpr int32_t kNoRecord = 37100;
  TrackStart("{0} Start Retry PurchaseProcess, product_id:{1}, store_type:{2}, store_id:{3} project_id:{4}", kTag,
             asked);
  const IapPurchaseInfo* record = PurchaseRecords::Purchases().Find(asked.m_product_id);
  if (!record) {
    TrackStart("{0} No recorded purchase info, product_id, product_id:{1}, store_type:{2}, store_id:{3} project_id:{4}",
               kTag, asked);
    Codes().m_svr_err_code = kNoRecord;
    // PurchaseProcess has already marked the product as being bought. With nothing to send, the
    // mark must go, or the next purchase would be refused as unfinished.
    return PurchaseFlow::ResetNormalPurchasing();
  }
  TrackStart(
      "{0} Transaction is null but has recorded purchase, product_id:{1}, store_type:{2}, store_id:{3} project_id:{4}",
      kTag, asked);
  HandlePaid(IapTransaction(*record), true);
}

void BeginPurchase(IapPurchaseInfo record) {
  TrackStart("{0} Start Normal PurchaseProcess, product_id:{1}, store_type:{2}, store_id:{3} project_id:{4}",
             "[IAP_TRACK]", record);
  // The mark is made before the details are copied into the session and saved, so that both copies
  // and the one given to the adapter carry the same mark.
  record.m_mark = Engine::MakeRandomId();
  // Set before the store is asked, because a refusal may come back from within that call and needs
  // a wait to end.
  Session().m_current_purchase_info = record;
  if (PurchaseRecords::SaveIapPurchaseInfo(record)) {
    // The adapter gets a pointer to a local object, which is valid only during the call.
    Adapter().Purchase(&record);
  } else {
    // The store is not asked: after a kill nobody would know what the player had paid for.
    PurchaseFlow::OnIapPurchaseFail(Engine::NameOf(PayService::PurchaseError::Unknown));
  }
}

}  // namespace

// ---- Start and end ----

void PurchaseFlow::Init() {
  // Ends an earlier session first, so Init can be called again. The records are loaded and the
  // callbacks set before InitHelper, since a store that is already ready may deliver a purchase at
  // once, and HandlePaid needs both.
  EndSession();
  Track(kToConsole, "[IAP_TRACK] Init IapManager");
  Engine::Node* host = Manager::GetManagerObj();
  if (!host) throw Engine::NullReference("IapManager.Init needs the managers, which are not running.");
  PayHelper* adapter = host->Add<PayHelper>();
  m_iap_helper = adapter;

  PurchaseRecords::LoadIapPurchaseRecords();
  PurchaseRecords::LoadLastFailedIapPurchaseRecords();
  PurchaseRecords::LoadAwaitConfirmIapPurchaseRecords();
  Track(kToConsole, "[IAP_TRACK] Last failed iap count: " + std::to_string(PurchaseRecords::LastFailed().Count()));

  adapter->SetIapRequireProductListSuccCallback(&OnIapRequireProductListSucc);
  adapter->SetIapRequireProductListFailCallback(&OnIapRequireProductListFail);
  adapter->SetIapPurchaseAwaitingConfirmCallback(&CheckOnIapPurchaseAwaitingConfirm);
  adapter->SetIapPurchaseSuccCallback(&OnIapPurchaseSucc);
  adapter->SetIapPurchaseFailCallback(&OnIapPurchaseFail);
  adapter->SetIapPurchaseCancelCallback(&OnIapPurchaseCancel);
  adapter->SetIapPurchaseDeferredCallback(&OnIapPurchaseDeferred);
  adapter->SetIapPurchaseErrorCallback(&OnIapPurchaseError);
  adapter->InitHelper();
}

void PurchaseFlow::UnInit() {
  Track(kToConsole, "[IAP_TRACK] UnInit IapManager");
  EndSession();
}

// Asks the existing adapter to start again and returns without waiting for the answer, unlike
// SyncInit.
void PurchaseFlow::AsyncInit() {
  Track(kToConsole, "[IAP_TRACK][AsyncInit]");
  Codes().m_err_code = ERR_CODE::APPLE_NOT_INIT;
  Adapter().InitHelper();
}

Engine::Routine PurchaseFlow::SyncInit() {
  Track(kToConsole, "[IAP_TRACK][SyncInit]");
  Codes().m_err_code = ERR_CODE::SUCCESS;
  Adapter().InitHelper();
  // Looks every 0.1 seconds for at most 15 seconds. IsIniting is false when the adapter has gone,
  // so that ends the wait as well, and the adapter is tested again afterwards.
  const double deadline = Engine::Clock::AwakeTime() + 15;
  while (Engine::Clock::AwakeTime() < deadline && IsIniting()) co_await Engine::RealSeconds(0.1);
  if (!m_iap_helper || !m_iap_helper->HasInited()) Codes().m_err_code = ERR_CODE::APPLE_NOT_INIT;
}

// ---- The product list ----

void PurchaseFlow::OnIapRequireProductListSucc() {
  // The list can arrive more than once; stopping the old loop keeps a single one running.
  Session().delayedLoop.Stop();
  Session().delayedLoop = Adapter().StartRoutine(ServerRecharge::CheckDelayRecharge());
  // The records are sorted out before the loop below reads them, so an entry that was deleted here
  // is not scheduled.
  PurchaseRecords::MovePurchasesToLastFailed();
  PurchaseRecords::DeleteExpired();
  PurchaseRecords::DeleteInvalidAwaitingRecords();
  ServerRecharge::AskAboutPutOffPurchases();
  for (const auto& [token, record] : PurchaseRecords::AwaitingConfirm()) {
    // A token that is already delayed keeps its state and is not entered a second time.
    if (ServerRecharge::DelayedRecharges().Contains(token)) {
      Track(kToBothLogs, std::string("[IAP_TRACK] AwaitingConfirmIapRecord already been triggered By SDK,it wouldn't "
                                     "add to  delay_recharge_product_dict transaction_id ") +
                             kHiddenToken);
    } else {
      Track(kToBothLogs,
            std::string("[IAP_TRACK] AwaitingConfirmIapRecord  add to  delay_recharge_product_dict transaction_id ") +
                kHiddenToken + " product id:" + record.m_product_id);
      ServerRecharge::SetDelayed(IapTransaction(record), false);
    }
  }
}

void PurchaseFlow::OnIapRequireProductListFail() {
  Codes().m_err_code = ERR_CODE::APPLE_NOT_INIT;
  // The exchange sets the flag and reads its old value in one step. Of several failures in a row,
  // the first starts the timer and the others return here.
  if (!m_iap_helper || std::exchange(Session().m_need_retry_request_product_list, true)) return;
  m_iap_helper->StartRoutine(DelayRequestProductList(5));
}

Engine::Routine PurchaseFlow::DelayRequestProductList(float seconds) {
  co_await Engine::RealSeconds(seconds);
  // Cleared before the request, so that a failure of this request can schedule the next one. While
  // the list keeps failing, it is thus asked for again after five seconds.
  Session().m_need_retry_request_product_list = false;
  Adapter().RequestProductList();
}

bool PurchaseFlow::IsIniting() {
  return m_iap_helper && m_iap_helper->IsIniting();
}
bool PurchaseFlow::IsProductListValid() {
  return m_iap_helper && m_iap_helper->IsProductListValid();
}
bool PurchaseFlow::HasProduct(const std::string& productId) {
  return m_iap_helper && m_iap_helper->HasProduct(productId);
}
std::shared_ptr<ProductInfo> PurchaseFlow::GetProductById(const std::string& productId) {
  return m_iap_helper ? m_iap_helper->GetProductById(productId) : nullptr;
}
std::shared_ptr<ProductInfo> PurchaseFlow::GetProductByGems(int32_t gems) {
  return m_iap_helper ? m_iap_helper->GetProductByGems(gems) : nullptr;
}
std::shared_ptr<ProductInfo> PurchaseFlow::GetProductByDays(int32_t days) {
  return m_iap_helper ? m_iap_helper->GetProductByDays(days) : nullptr;
}
std::string PurchaseFlow::GetProductFormattedPrice(const std::string& productId) {
  return m_iap_helper ? m_iap_helper->GetProductFormattedPrice(productId) : "0";
}
std::vector<std::string> PurchaseFlow::GetProductList() {
  return m_iap_helper ? m_iap_helper->GetProductList() : std::vector<std::string>();
}

// ---- The player's purchase ----

bool PurchaseFlow::CheckPurchasePreCondition(bool isRetry, const std::string& productId) {
  const auto refuse = [](ERR_CODE code) {
    Codes().m_err_code = code;
    return false;
  };
  if (!IsProductListValid()) return refuse(ERR_CODE::APPLE_NOT_INIT);
  if (IsPurchaseProcessing()) return refuse(ERR_CODE::EXIST_UNFINISHED_PURCHASE);
  if (isRetry) return true;
  const auto isOfProduct = [&](const auto& entry) { return entry.value.m_product_id == productId; };
  const bool isAnyOpen = Adapter().HasUnFinishedTransaction() ||
                         std::ranges::any_of(PurchaseRecords::AwaitingConfirm(), isOfProduct) ||
                         !PurchaseRecords::Purchases().IsEmpty();
  return !isAnyOpen || refuse(ERR_CODE::EXIST_UNFINISHED_PURCHASE);
}

void PurchaseFlow::PurchaseProcess(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                                   int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                                   int32_t storeId, std::string extra, std::string customParam) {
  Adapter();  // what throws does so before any flag is set
  // The id is turned into that of the back end here, and what follows uses the converted one from
  // the record.
  const IapPurchaseInfo record(ProductCatalogue::GetEnvProductId(productId), projectId, gemSequence, gemCount, vipLevel,
                               storeType, storeId, std::move(extra), rechargeType, std::move(customParam));
  SetNormalPurchasing(record.m_product_id);
  Codes().m_err_code = ERR_CODE::SERVER_PURCHASE_FAIL;  // until the server credits it
  isRetry ? RetryPurchase(record) : BeginPurchase(record);
}

void PurchaseFlow::AsyncPurchase(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                                 int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                                 int32_t storeId, std::string extra, std::string customParam) {
  // The caller hears nothing of a refusal except through GetLastErrorCode.
  if (!CheckPurchasePreCondition(isRetry, productId)) return;
  PurchaseProcess(productId, projectId, isRetry, gemSequence, gemCount, rechargeType, vipLevel, storeType, storeId,
                  extra, customParam);
}

Engine::Routine PurchaseFlow::SyncPurchase(std::string productId, int64_t projectId, bool isRetry, int64_t gemSequence,
                                           int32_t gemCount, int32_t rechargeType, int32_t vipLevel, int32_t storeType,
                                           int32_t storeId, std::string extra, std::string customParam) {
  // A refusal ends the routine at once, so the caller has to read the error code in either case.
  if (!CheckPurchasePreCondition(isRetry, productId)) co_return;
  PurchaseProcess(productId, projectId, isRetry, gemSequence, gemCount, rechargeType, vipLevel, storeType, storeId,
                  extra, customParam);
  while (IsPurchaseProcessing()) co_await Engine::RealSeconds(0.5);
  co_await Engine::RealSeconds(0.5);
}

void PurchaseFlow::ClearAllPendingPurchases() {
  // The adapter goes first: if there is none, Adapter throws and the records are kept.
  Adapter().FinishAllPendingPurchases();
  PurchaseRecords::ClearRecords();
}

void PurchaseFlow::SetNormalPurchasing(const std::string& productId) {
  Session().m_normal_purchasing_product_id = productId;
}
void PurchaseFlow::ResetNormalPurchasing() {
  Session().m_normal_purchasing_product_id.reset();
}
bool PurchaseFlow::IsNormalProcessing() {
  return Session().m_normal_purchasing_product_id.has_value();
}
bool PurchaseFlow::IsPurchaseProcessing() {
  // The player's mark alone is not enough, as a recharge may still be on its way to the server.
  return IsNormalProcessing() || ServerRecharge::IsSending();
}

int32_t PurchaseFlow::GetLastErrorCode() {
  return static_cast<int32_t>(Codes().m_err_code);
}
int32_t PurchaseFlow::GetFailedErrorCode() {
  return Codes().m_svr_err_code;
}
void PurchaseFlow::SetServerCode(int32_t code) {
  // Sets both codes together: 0 gives SUCCESS and 0, while 37100 gives SERVER_PURCHASE_FAIL and
  // 37100.
  Codes() = {code == 0 ? ERR_CODE::SUCCESS : ERR_CODE::SERVER_PURCHASE_FAIL, code};
}

// ---- The store's answers ----

void PurchaseFlow::CheckOnIapPurchaseAwaitingConfirm(const IapTransaction& transaction) {
  const std::string& token = transaction.m_transaction_id;
  // Stores the new token and compares it with the one before. Of A, A the second is dropped, but
  // in A, B, A the last one passes, and HandlePaid then has to notice a recharge that still runs.
  if (std::exchange(Session().m_last_process_transaction_id, token) != token) OnIapPurchaseAwaitingConfirm(transaction);
}

void PurchaseFlow::OnIapPurchaseAwaitingConfirm(const IapTransaction& transaction) {
  HandlePaid(transaction, false);
}

void PurchaseFlow::ForgetDelivery(const std::string& token) {
  // Lets the same token through when the store delivers it again. If another token has come since,
  // there is nothing to clear.
  if (Session().m_last_process_transaction_id == token) Session().m_last_process_transaction_id.clear();
}

void PurchaseFlow::OnIapPurchaseFail(const std::string& error) {
  // EndUnpaid makes this check too, but the first log line would be written before it.
  if (!Session().m_current_purchase_info) return;
  const std::string line = "[IAP_TRACK] Purchase iap failed: ";
  Track(kToOperationLog, line + error);
  EndUnpaid({ERR_CODE::APPLE_PURCHASE_FAIL, line, line + error,
             "[IAP_TRACK][OnIapPurchaseFail] Purchase iap failed: " + error});
}

void PurchaseFlow::OnIapPurchaseCancel() {
  EndUnpaid({ERR_CODE::APPLE_PURCHASE_CANCEL, "[IAP_TRACK] Purchase iap canceled: ",
             "[IAP_TRACK] Purchase iap canceled", "[IAP_TRACK][OnIapPurchaseCancel] Purchase iap canceled"});
}

void PurchaseFlow::OnIapPurchaseDeferred(const std::string& productId) {
  constexpr int32_t kPaymentPending = 37600;  // the server says the same of a token
  const std::optional<IapPurchaseInfo>& current = Session().m_current_purchase_info;
  // Another product's deferral must not end the wait for this one.
  if (!current || current->m_product_id != productId) return;
  // The wait was checked above, so there is a value to take. From here on current is empty, which
  // is why the log line uses productId.
  PurchaseRecords::PutOff(*EndWait(ERR_CODE::SERVER_PURCHASE_FAIL));
  Codes().m_svr_err_code = kPaymentPending;
  Track(kToBothLogs, "[IAP_TRACK] Purchase iap deferred: " + productId);
}

void PurchaseFlow::OnIapPurchaseError() {
  // Ends like a failure with the same code, but the empty summary and console line are left out of
  // the logs.
  EndUnpaid({ERR_CODE::APPLE_PURCHASE_FAIL, "[IAP_TRACK] Purchase iap error: "});
}

}  // namespace Services
