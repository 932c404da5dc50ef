#pragma once

#include <memory>
#include <string>

#include "engine/scene/Routine.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "services/purchases/IapPurchaseInfo.h"
#include "services/purchases/IapTransaction.h"

class NetReq;

namespace Services {

// Asks the game server to credit a paid purchase, and tells the store when the server has settled it. A part of
// IapManager.
//
// A token has one recharge at a time; the server credits it once, however often it is sent. A normal purchase is sent
// once and then waits for a retry or the next start. A delayed one is sent again by a loop until it is settled.
class ServerRecharge {
 public:
  // Called with each credited purchase as a JSON text.
  static inline Engine::Callback<void(std::string)> OnTrackPurchase;

  // Waits until the login is over, sends the request and waits 15 s at most for the answer.
  static Engine::Routine GemRecharge(IapPurchaseInfo record, bool isDelayed);
  // A step of a purchase: the server has credited it.
  static void OnSvrPurchaseSucc(const IapPurchaseInfo& record, bool isDelayed);
  // A step of a purchase: the server has refused it.
  static void OnSvrPurchaseFail(const IapPurchaseInfo& record, bool isDelayed, int32_t code);

  // The request that asks the server to credit a purchase.
  static std::shared_ptr<NetReq> GetGemRechargeRequest(const IapPurchaseInfo& record);
  // The request that asks the server to credit a purchase of an earlier run.
  static std::shared_ptr<NetReq> GetOpGemRechargeRequest(const IapPurchaseInfo& record);
  // Adds what the server has to know of a purchase to its request.
  static void FillReqParam(NetReq& request, const IapPurchaseInfo& record);

  static bool IsRequestingRecharge();  // any recharge runs
  static bool IsSending();             // one that no longer waits for the login
  static bool IsRunning(const std::string& token);
  static void MakeNormal(const std::string& token);  // the player now waits for that running recharge

  // Begins one delayed recharge every 3 s, and writes the record files that could not be written before.
  static Engine::Routine CheckDelayRecharge();
  static const Engine::Dictionary<std::string, DelayRechargeInfo>& DelayedRecharges();  // by token
  static void SetDelayed(const IapTransaction& transaction, bool isHandling);
  // A purchase of an earlier run is settled.
  static void CheckAndDeleteDelayRecharge(const std::string& transactionId, bool isDelayed);
  // A purchase of an earlier run has to be sent again.
  static void CheckAndSetDelayRechargeFail(const std::string& transactionId, bool isDelayed);

  // A paid record in the last-failed table waits for the store, which never again delivers what it has confirmed: as
  // after a kill while the disk was full. The loop sends each of those that wait now once, unless the store is quicker.
  // They get no awaiting entry, so one that the server keeps refusing stops no purchase.
  static void AskAboutPutOffPurchases();

  static void Reset();  // when the adapter has ended, and with it the routines
};

}  // namespace Services
