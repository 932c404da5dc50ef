/*
 * Describes a purchase in one form, whether it comes from a fresh result of the store or from a
 * stored record, so that later steps need not tell them apart. It also spaces out repeated
 * requests to the server and gives a text for logs.
 */
#include "services/purchases/IapTransaction.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/values/EnumInfo.h"
#include "services/purchases/IapPurchaseInfo.h"
#include "services/purchases/Payment.h"
#include "services/purchases/Track.h"

IapTransaction::IapTransaction(const PayService::PurchaseResult& result)
    : m_product_id(result.productId),
      m_transaction_id(result.purchaseToken),
      m_receipt(result.purchaseToken),
      m_order_id(result.orderId),
      m_package_name(Engine::Application::current.packageId),
      m_payload(result.mark),
      m_transaction_state(IapTransactionState::Purchased) {
  if (result.purchaseState == PayService::PurchaseState::Cancelled) m_transaction_state = IapTransactionState::Failed;
  if (result.purchaseState == PayService::PurchaseState::Refunded) m_transaction_state = IapTransactionState::Refunded;
}

// The state stays Purchasing, since a record doesn't store one.
IapTransaction::IapTransaction(const IapPurchaseInfo& record)
    : m_product_id(record.m_product_id),
      m_transaction_id(record.m_transaction_id),
      m_receipt(record.m_receipt),
      m_order_id(record.m_order_id),
      m_package_name(record.m_package_name),
      m_payload(record.m_mark) {}

void DelayRechargeInfo::PauseAfterFailure() {
  constexpr double kFirstPause = 1, kLongestPause = 60;
  m_is_handling = false;
  // m_pause starts at 0, which the lower bound lifts to 1. Further failures give 2, 4, 8, 16 and
  // 32 seconds; then 64 is cut to 60, where it stays.
  m_pause = std::clamp(2 * m_pause, kFirstPause, kLongestPause);
  m_nextTry = Engine::Clock::AwakeTime() + m_pause;
}

std::string IapTransaction::ToString() const {
  return "Transaction info, product_id: " + m_product_id +
         ", transaction_state: " + Engine::NameOf(m_transaction_state) + ", transaction_id: " + Services::kHiddenToken +
         ", receipt: " + Services::kHiddenToken + ", order_id: " + m_order_id + ", package_name: " + m_package_name;
}
