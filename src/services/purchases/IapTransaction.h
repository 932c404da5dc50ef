#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

class IapPurchaseInfo;
namespace PayService {
struct PurchaseResult;
}

// How a purchase stands.
enum class IapTransactionState : int32_t { Purchasing, Purchased, Failed, Restored, Deferred, Refunded };

// What the store says of a purchase.
class IapTransaction {
 public:
  IapTransaction() = default;
  explicit IapTransaction(const PayService::PurchaseResult& result);
  explicit IapTransaction(const IapPurchaseInfo& record);

  std::string ToString() const;  // for logs: without token and receipt

  std::string m_product_id;
  std::string m_transaction_id;  // the purchase token
  std::string m_receipt;
  std::string m_order_id;
  std::string m_package_name;
  std::string m_payload;  // the mark of the order, by which its details are found; empty for a redeemed code
  IapTransactionState m_transaction_state = IapTransactionState::Purchasing;

  static void Describe(Engine::TypeInfo<IapTransaction>& type);
};

// A purchase that is sent to the server until it has been settled, without the player waiting for it.
class DelayRechargeInfo {
 public:
  DelayRechargeInfo() = default;
  DelayRechargeInfo(IapTransaction transaction, bool isHandling)
      : m_is_handling(isHandling), m_iap_transaction(std::move(transaction)) {}

  void SetIsHandling(bool isHandling) { m_is_handling = isHandling; }
  // Each failure doubles the pause, up to a minute.
  void PauseAfterFailure();
  void SetIapTransaction(IapTransaction transaction) { m_iap_transaction = std::move(transaction); }

  bool m_is_handling = false;  // a request is under way
  IapTransaction m_iap_transaction;
  double m_pause = 0;    // in seconds
  double m_nextTry = 0;  // by AwakeTime

  static void Describe(Engine::TypeInfo<DelayRechargeInfo>& type);
};
