/*
 * Sends paid purchases to the game server and acts on its answer. GemRecharge handles one: it
 * registers the token in the shared state, waits for the login, sends, and hands the answer to
 * OnSvrPurchaseSucc or OnSvrPurchaseFail, which settle the purchase, put it off or leave it for
 * another try. CheckDelayRecharge starts this for delayed entries that are due and, when none is,
 * for tokens of last-failed records. Only a recharge that isn't delayed touches the flow's server
 * code and resets its normal purchase, so background work leaves the player's current purchase
 * alone.
 */
#include "services/purchases/ServerRecharge.h"

#include <algorithm>

#include "core/account/UtilUserData.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Format.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"
#include "net/driver/NetSocketProtocol.h"
#include "services/ParsedOrText.h"
#include "services/ProcessRecord.h"
#include "services/purchases/ProductCatalogue.h"
#include "services/purchases/PurchaseFlow.h"
#include "services/purchases/PurchaseRecords.h"
#include "services/purchases/Track.h"

namespace Services {
namespace {

// The flow's server code from the sending of a normal purchase until its answer, and again after a
// timeout. An answer of 0 means success.
constexpr int32_t kNoAnswer = -1;
constexpr double kAnswerSeconds = 15, kSubscriptionDelaySeconds = 20, kLoopSeconds = 3;

struct RunningRecharge;

struct RechargeState {
  Engine::Dictionary<std::string, DelayRechargeInfo> m_delay_recharge_product_dict;
  // Pointers into the frames of the recharge routines; each object adds and removes its own.
  std::vector<RunningRecharge*> running;
  std::vector<std::string> putOffTokens;  // that the server is still to be asked about
};

RechargeState& Recharges() {
  return Engine::FreshState<RechargeState>();
}

// Lives in the frame of a recharge routine, so the flow's flags are right however that routine ends.
struct RunningRecharge {
  RunningRecharge(std::string token, bool isDelayed) : token(std::move(token)), isDelayed(isDelayed) {
    Recharges().running.push_back(this);
  }
  ~RunningRecharge() { std::erase(Recharges().running, this); }
  // A copy would not be in the list, yet its end would look for itself there. The list holds
  // addresses, so the object must stay where it was made.
  RunningRecharge(const RunningRecharge&) = delete;

  const std::string token;
  // MakeNormal may change this while the routine waits, so the routine reads it here after each
  // wait and not from its parameter.
  bool isDelayed;
  bool isSending = false;
};

std::string RechargeTag(bool isDelayed) {
  return isDelayed ? "[IAP_TRACK] Delay " : "[IAP_TRACK] ";
}

SDK_LOG_PROCESS RechargeProcess(bool isDelayed) {
  return isDelayed ? SDK_LOG_PROCESS::IAP_REISSUE : SDK_LOG_PROCESS::IAP_PURCHASE;
}

std::shared_ptr<NetReq> MakeRechargeRequest(const char* command, const IapPurchaseInfo& record) {
  const auto request = std::make_shared<NetReq>(command, 2003, 0);
  request->m_time_out = 60;
  ServerRecharge::FillReqParam(*request, record);
  return request;
}

std::shared_ptr<NetReq> SendRecharge(const IapPurchaseInfo& record, bool isDelayed) {
  const auto request =
      isDelayed ? ServerRecharge::GetOpGemRechargeRequest(record) : ServerRecharge::GetGemRechargeRequest(record);
  RecordStep(RechargeProcess(isDelayed), isDelayed ? 100 : 300);
  // Both kinds go out with 1, which replaces the 2 from GetOpGemRechargeRequest.
  request->m_wait_time = 1;
  if (!isDelayed) PurchaseFlow::SetServerCode(kNoAnswer);
  Track(kToBothLogs, "[IAP_TRACK][GemRecharge] Send recharge request to server, cmd: " + request->m_command);
  NetSocketProtocol::AddRequest(request);
  return request;
}

void OnRechargeTimedOut(const IapPurchaseInfo& record, bool isDelayed, const std::string& command) {
  const std::string tag = RechargeTag(isDelayed),
                    line = "[GemRecharge] Send recharge request timedout, cmd: " + command;
  Track(kToConsole, "[IAP_TRACK]" + line);
  Track(kToOperationLog, tag + line);
  Track(kToCollectors, tag + "purchase svr timeout");
  // The records stay in their tables, for the server may have credited the purchase without the
  // answer getting here. Sending the token again does no harm, since it is credited once.
  ServerRecharge::CheckAndSetDelayRechargeFail(record.m_transaction_id, isDelayed);
  if (isDelayed) return;
  PurchaseFlow::SetServerCode(kNoAnswer);
  PurchaseFlow::ResetNormalPurchasing();
}

void Settle(const IapPurchaseInfo& record) {
  // Should this fail, the store delivers the purchase again at the next start and the server says that it knows it.
  Engine::Guarded([&] {
    if (PurchaseFlow::m_iap_helper) PurchaseFlow::m_iap_helper->FinishPendingPurchase(&record);
  });
  // Takes the details out of the tables, so callers that use the record afterwards must pass a
  // copy and not a reference into a table.
  PurchaseRecords::DeleteSettled(record);
}

// It was credited before, or it is void.
bool IsFinal(int32_t code) {
  // From 37100 to 37299; 37300 is outside and leads to another try.
  return code >= 37100 && code < 37300;
}

// One row of the table that maps a refusal to what happens next. For 37150 a delayed subscription
// takes the first row and reason 1, another delayed purchase the second row and reason 2, and a
// normal one the second row and reason 7. The last row fits every code, so the search always finds
// one.
struct Refusal {
  enum class Then { Settle, PutOff, SendAgain };

  bool (*fits)(int32_t code, bool isDelayedSubscription);
  Then then;
  int32_t delayedReason, normalReason;  // of the process record
  const char* format;
};

// The first that fits.
constexpr Refusal kRefusals[] = {
    {[](int32_t code, bool isDelayedSubscription) { return isDelayedSubscription && IsFinal(code); },
     Refusal::Then::Settle, 1, 1,
     "{0}Recharge request fail, product is subscribe, finish pending purchase, product_id: {1},  error_code: {2}, "
     "store_type: {3} , store_id: {4}, project_id: {5}"},
    {[](int32_t code, bool) { return IsFinal(code); }, Refusal::Then::Settle, 2, 7,
     "{0}Recharge request fail, product has been received, finish pending purchase, product_id: {1},  error_code: {2}, "
     "store_type: {3} , store_id: {4}, project_id: {5}"},
    {[](int32_t code, bool) { return code == 37600; }, Refusal::Then::PutOff, 0, 0,
     "{0}Recharge request fail, Have a Pending Purchase, product_id: {1},  error_code: {2}, store_type: {3} , "
     "store_id: {4}, project_id: {5}"},
    {[](int32_t, bool) { return true; }, Refusal::Then::SendAgain, 0, 0,
     "{0}[OnSvrPurchaseFail] Recharge request fail, product_id: {1},  error_code: {2}, store_type: {3} , store_id: "
     "{4}, project_id: {5}"},
};

// The last of those that have waited longest, so that one which the server keeps refusing doesn't starve the others.
DelayRechargeInfo* NextDelayed() {
  DelayRechargeInfo* next = nullptr;
  for (auto& [token, entry] : Recharges().m_delay_recharge_product_dict) {
    if (entry.m_is_handling || entry.m_nextTry > Engine::Clock::AwakeTime() || ServerRecharge::IsRunning(token))
      continue;
    // With next tries at 5, 3 and 3 and the clock at 10, this picks the second 3. The pointer
    // leads into the dictionary and holds only until that changes.
    if (!next || entry.m_nextTry <= next->m_nextTry) next = &entry;
  }
  return next;
}

void SendNextPutOff() {
  std::vector<std::string>& tokens = Recharges().putOffTokens;
  // Without a helper the tokens stay in the list for a later pass of the loop.
  if (tokens.empty() || !PurchaseFlow::m_iap_helper) return;
  const std::string token = std::move(tokens.back());
  // Removed before the checks, so a token gets one attempt at most, whatever comes of it.
  tokens.pop_back();
  const IapPurchaseInfo* record = PurchaseRecords::FindByToken(token);
  // The details may be gone by now, or the store may have delivered the purchase in the meantime,
  // which gives it an awaiting entry and its own way to the server.
  if (!record || PurchaseRecords::AwaitingConfirm().Contains(token) || ServerRecharge::IsRunning(token)) return;
  RecordStep(SDK_LOG_PROCESS::IAP_REISSUE, 0);
  // The routine outlives this call and the table may change meanwhile, hence the copy. The token
  // has no delayed entry unless SetDelayed adds one, so a failure here schedules no further try.
  PurchaseFlow::m_iap_helper->StartRoutine(ServerRecharge::GemRecharge(record->Copy(), true));
}

}  // namespace

// ---- Requests ----

std::shared_ptr<NetReq> ServerRecharge::GetGemRechargeRequest(const IapPurchaseInfo& record) {
  return MakeRechargeRequest("gem_recharge", record);
}

std::shared_ptr<NetReq> ServerRecharge::GetOpGemRechargeRequest(const IapPurchaseInfo& record) {
  const auto request = MakeRechargeRequest("operate_gem_recharge", record);
  request->m_wait_time = 2;
  return request;
}

// Builds one JSON parameter of three parts: recharge_info with what is to be credited and to whom,
// purchase_info with what identifies the payment, and recharge_type.
void ServerRecharge::FillReqParam(NetReq& request, const IapPurchaseInfo& record) {
  const JSONObject recharge(JSONObject::Type::OBJECT);
  recharge.AddField("gems", record.m_gem_num);
  recharge.AddField("store_type", record.m_store_type);
  recharge.AddField("store_id", record.m_store_id);
  recharge.AddField("pid", record.m_project_id);
  // A record without a user is credited to the one who is logged in, so the request must be built
  // after the login. GemRecharge sees to that.
  const int64_t user = record.user_id != 0 ? record.user_id : BinDatabase::UserId();
  recharge.AddField("need_operate_gem_recharge_uid", UtilUserData::NumberOnServer(user));
  if (!record.m_extra_json.empty()) recharge.AddField("extra", ParsedOrText(record.m_extra_json));
  // Custom parameters count only if they are a JSON object; other text is left out, whereas the
  // extra above is sent as text if it can't be parsed.
  if (const JSONObject custom = ParsedOrText(record.m_custom_param); JSONObject::IsObject(custom)) {
    recharge.AddTotalField(custom);
  }
  record.AddPriceTo(recharge);
  // A negative level means that there is none to send; 0 is sent.
  if (record.m_vip_level >= 0) recharge.AddField("vip_level", record.m_vip_level);

  const JSONObject purchase(JSONObject::Type::OBJECT);
  purchase.AddField("package_name", JSONObject::StringJson(record.m_package_name));
  purchase.AddField("purchase_token", JSONObject::StringJson(record.m_transaction_id));
  purchase.AddField("order_id", JSONObject::StringJson(record.m_order_id));
  purchase.AddField("item_id", JSONObject::StringJson(record.m_product_id));

  const bool isReward = ProductCatalogue::IsPreregisterProduct(record.m_product_id);
  const JSONObject parameters(JSONObject::Type::OBJECT);
  parameters.AddField("recharge_info", recharge);
  parameters.AddField("purchase_info", purchase);
  // A preregistration product gets the special type, whatever type its record has.
  parameters.AddField("recharge_type", isReward ? Const::IAP_SPECIAL_RECHARGE_TYPE : record.m_recharge_type);
  request.AddJsonParam(parameters.print());
}

// ---- One recharge ----

Engine::Routine ServerRecharge::GemRecharge(IapPurchaseInfo record, bool isDelayed) {
  // Nothing is awaited between this check and the registration in the next line, so two routines
  // can't both get past it with one token. Records with an empty token count as the same one.
  if (IsRunning(record.m_transaction_id)) co_return;
  RunningRecharge recharge(record.m_transaction_id, isDelayed);
  Track(kToConsole, "[IAP_TRACK][GemRecharge] Prepair to Send recharge request to server.");
  while (!BinDatabase::LoginOver()) co_await Engine::RealSeconds(0.2);
  // Set before the pause for subscriptions, so IsSending is already true during those 20 s.
  recharge.isSending = true;
  if (recharge.isDelayed && record.m_is_subscript) co_await Engine::RealSeconds(kSubscriptionDelaySeconds);

  // If MakeNormal came during the waits, the request goes out as a normal one. If it comes later,
  // the command stays but the answer is treated as that of a normal purchase.
  const std::shared_ptr<NetReq> request = SendRecharge(record, recharge.isDelayed);
  // A frame counts as a second at most: the answer may have come while the game stood still.
  for (float waited = 0; !request->isDone(); waited += std::min(Engine::Clock::UnscaledDelta(), 1.0f)) {
    // isDone is asked first, so an answer that came during a standstill still counts. A frame of
    // 40 s adds only 1 s to the 15.
    if (waited > kAnswerSeconds) co_return OnRechargeTimedOut(record, recharge.isDelayed, request->m_command);
    co_await Engine::NextFrame();
  }
  const int32_t code = request->m_err_code;
  code == 0 ? OnSvrPurchaseSucc(record, recharge.isDelayed) : OnSvrPurchaseFail(record, recharge.isDelayed, code);
}

void ServerRecharge::OnSvrPurchaseSucc(const IapPurchaseInfo& record, bool isDelayed) {
  if (!isDelayed) PurchaseFlow::SetServerCode(0);
  const std::string tag = RechargeTag(isDelayed);
  const std::string details = Engine::Format("{0}, store_type:{1}, store_id:{2},  project_id:{3}", record.m_product_id,
                                             record.m_store_type, record.m_store_id, record.m_project_id);
  Track(kToConsole, tag + "[OnSvrPurchaseSucc] Recharge request success: " + details);
  // Guarded, so that a listener that throws can't keep the purchase from being settled below.
  if (OnTrackPurchase) Engine::Guarded([&] { OnTrackPurchase(Engine::ToJson(record)); });
  Track(kToOperationLog | kToCollectors, tag + "Recharge request success: " + details);
  // Tells the scripts of a credit that the player was no longer waiting for. Subscriptions and
  // preregistration rewards are left out.
  if (isDelayed && !record.m_is_subscript && !ProductCatalogue::IsPreregisterProduct(record.m_product_id)) {
    MsgManager::BroadcastToLua(MsgHelper::Action("user", "action_delay_purchase_success"),
                               Engine::Format("uid:{0},gem_num:{1}", record.user_id, record.m_gem_num));
  }

  if (record.m_transaction_id.empty()) {
    Track(kToBothLogs,
          "[IAP_TRACK][OnSvrPurchaseSucc] Recharge request success, but transactiong id is null or empty.");
  } else {
    Track(kToConsole, "[IAP_TRACK][OnSvrPurchaseSucc] Recharge request success, now to finish pending purchase.");
    Settle(record);
  }
  // A normal purchase has an entry too when it is the retry of a delayed one.
  CheckAndDeleteDelayRecharge(record.m_transaction_id, true);
  // Comes after the settling, so the flow is free for the next purchase only when the records of
  // this one have been dealt with.
  if (!isDelayed) PurchaseFlow::ResetNormalPurchasing();
  RecordStep(RechargeProcess(isDelayed), isDelayed ? 200 : 400);
}

void ServerRecharge::OnSvrPurchaseFail(const IapPurchaseInfo& record, bool isDelayed, int32_t code) {
  if (!isDelayed) PurchaseFlow::SetServerCode(code);
  const Refusal& refusal = *std::ranges::find_if(
      kRefusals, [&](const Refusal& each) { return each.fits(code, isDelayed && record.m_is_subscript); });
  const std::string tag = RechargeTag(isDelayed), &token = record.m_transaction_id;
  const std::string line = Engine::Format(refusal.format, tag, record.m_product_id, code, record.m_store_type,
                                          record.m_store_id, record.m_project_id);
  Track(kToBothLogs, line);
  switch (refusal.then) {
    case Refusal::Then::Settle:
      Settle(record);
      break;
    case Refusal::Then::PutOff:
      // The details go to the last-failed table first; then the store's helper and the flow let go
      // of the purchase, so that a later delivery can find them there.
      PurchaseRecords::PutOff(record);
      if (PurchaseFlow::m_iap_helper) PurchaseFlow::m_iap_helper->IgnorePendingPurchase(&record);
      PurchaseFlow::ForgetDelivery(token);
      break;
    case Refusal::Then::SendAgain:
      Track(kToCollectors, tag + line);
      // Does nothing for a normal purchase. If that began as a delayed one, MakeNormal has already
      // paused its entry.
      CheckAndSetDelayRechargeFail(token, isDelayed);
      break;
  }
  // A settled or put-off purchase leaves the loop, even if it ran as a normal one. One that is to
  // be sent again keeps its entry.
  if (refusal.then != Refusal::Then::SendAgain) CheckAndDeleteDelayRecharge(token, true);
  RecordFailure(RechargeProcess(isDelayed), isDelayed ? refusal.delayedReason : refusal.normalReason);
  if (!isDelayed) PurchaseFlow::ResetNormalPurchasing();
}

bool ServerRecharge::IsRequestingRecharge() {
  return !Recharges().running.empty();
}

bool ServerRecharge::IsSending() {
  return std::ranges::any_of(Recharges().running, &RunningRecharge::isSending);
}

bool ServerRecharge::IsRunning(const std::string& token) {
  return std::ranges::count(Recharges().running, token, &RunningRecharge::token) > 0;
}

void ServerRecharge::MakeNormal(const std::string& token) {
  for (RunningRecharge* recharge : Recharges().running) {
    if (recharge->token == token) recharge->isDelayed = false;
  }
  // The early pause starts no second recharge: NextDelayed passes over a token as long as its
  // routine runs.
  CheckAndSetDelayRechargeFail(token, true);  // should it fail, the loop takes it again
}

// ---- Delayed recharges ----

Engine::Routine ServerRecharge::CheckDelayRecharge() {
  while (true) {
    PurchaseRecords::SaveUnwritten();
    if (DelayRechargeInfo* next = NextDelayed()) {
      // Marked before the flow gets it, so that the next pass doesn't take the same entry again.
      next->SetIsHandling(true);
      // A copy, because the flow may change the dictionary and with it the entry behind the
      // pointer.
      const IapTransaction transaction = next->m_iap_transaction;
      Engine::Guarded([&] { PurchaseFlow::OnIapPurchaseAwaitingConfirm(transaction); });
    } else {
      // Put-off tokens get their turn only in a pass in which no delayed entry is due.
      SendNextPutOff();
    }
    co_await Engine::RealSeconds(kLoopSeconds);
  }
}

const Engine::Dictionary<std::string, DelayRechargeInfo>& ServerRecharge::DelayedRecharges() {
  return Recharges().m_delay_recharge_product_dict;
}

void ServerRecharge::SetDelayed(const IapTransaction& transaction, bool isHandling) {
  // Creates the entry if the token is new; a repeated delivery updates the one that is there.
  DelayRechargeInfo& entry = Recharges().m_delay_recharge_product_dict[transaction.m_transaction_id];
  entry.SetIapTransaction(transaction);
  entry.SetIsHandling(isHandling);
  // The entry now brings the token to the server, so the single question about it is dropped.
  std::erase(Recharges().putOffTokens, transaction.m_transaction_id);
}

void ServerRecharge::CheckAndDeleteDelayRecharge(const std::string& transactionId, bool isDelayed) {
  if (isDelayed) Recharges().m_delay_recharge_product_dict.Remove(transactionId);
}

void ServerRecharge::CheckAndSetDelayRechargeFail(const std::string& transactionId, bool isDelayed) {
  DelayRechargeInfo* entry = Recharges().m_delay_recharge_product_dict.Find(transactionId);
  if (isDelayed && entry) entry->PauseAfterFailure();
}

void ServerRecharge::AskAboutPutOffPurchases() {
  std::vector<std::string>& tokens = Recharges().putOffTokens;
  // Starts the list anew, so calling this twice asks about no token twice. SendNextPutOff takes
  // from the end, which means the last record of the table goes first.
  tokens.clear();
  for (const auto& [key, record] : PurchaseRecords::LastFailed()) {
    if (!PurchaseRecords::IsIapTransactionInvalid(record.m_transaction_id, record.m_receipt)) {
      tokens.push_back(record.m_transaction_id);
    }
  }
}

void ServerRecharge::Reset() {
  // Also forgets the running recharges. A routine that is destroyed afterwards finds nothing to
  // remove, which does no harm.
  Recharges() = {};
}

}  // namespace Services
