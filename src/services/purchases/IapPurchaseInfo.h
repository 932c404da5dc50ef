#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

class IapTransaction;
class JSONObject;

// The details of one purchase: what the scripts said when it began, and what the store added when it was paid. The
// store knows only the product and the record's mark, so the server could not credit the purchase rightly without this.
class IapPurchaseInfo {
 public:
  IapPurchaseInfo() = default;
  // A negative number of gems stands for that of the product.
  IapPurchaseInfo(std::string productId, int64_t projectId, int64_t gemSequence, int32_t gemCount, int32_t vipLevel,
                  int32_t storeType, int32_t storeId, std::string extra, int32_t rechargeType, std::string customParam);
  // Throws FormatError for a member of another kind, a number that does not fit, and a missing one that isn't optional.
  explicit IapPurchaseInfo(const JSONObject& json);

  // With the price that the store names now; every new record has that.
  IapPurchaseInfo Copy() const;
  // The record as a document, as it is stored.
  JSONObject ToJSON() const;
  // Adds what the store has said of the payment.
  void SetTransactionInfo(const IapTransaction& transaction);
  // Whether both tell of one purchase. One of them may not have its token yet.
  bool IsSamePurchase(const IapPurchaseInfo& other) const;
  // Adds "money" and "amount" when the store knows the product.
  void AddPriceTo(const JSONObject& json) const;

  // How many gems the player gets.
  int32_t m_gem_num = 0;
  // The shop of the game in which it was bought, as the scripts count them.
  int32_t m_store_type = 0;
  // The place in that shop, as the scripts count them.
  int32_t m_store_id = 0;
  // The offer that was bought, as the scripts count them.
  int64_t m_project_id = 0;
  std::string m_extra_json;    // JSON or plain text
  std::string m_custom_param;  // a JSON object
  // The kind of purchase, as the scripts count them.
  int32_t m_recharge_type = 0;
  int32_t m_vip_level = 0;  // -1 is unknown
  std::string m_money;      // ISO currency code
  // The price without its currency.
  std::string m_amount;
  std::string m_transaction_id;  // the store's purchase token; empty until it is paid
  std::string m_receipt;         // the token again
  // The game's name in the store.
  std::string m_package_name;
  // The player's number.
  int64_t user_id = 0;
  // The product that was bought.
  std::string m_product_id;
  // One more than the `gemSequence` that AsyncPurchase was given.
  int64_t m_seq_no = 0;
  int64_t m_time = 0;          // game time at which the document was written that it was read from; 0 for a new record
  int64_t m_begin_time = 0;    // game time in milliseconds; 0 in files of older programs
  bool m_was_refused = false;  // it was cancelled or has failed in the store, which may have sold it all the same
  std::string m_mark;          // of the order in the store; empty when the player has not begun it with this program
  // The store's number of the order.
  std::string m_order_id;
  // Kept for scripts; the program doesn't set it.
  bool m_sand_box = false;
  // It is a subscription.
  bool m_is_subscript = false;

  static void Describe(Engine::TypeInfo<IapPurchaseInfo>& type);

 private:
  void TakePrice();
};
