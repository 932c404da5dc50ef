/*
 * Turns the details of a purchase into JSON and back, and decides whether two records tell of the
 * same purchase. One list of members, VisitStoredMembers, serves both directions, so that keys and
 * order can't drift apart. A record is made when a purchase begins, gets its token later through
 * SetTransactionInfo, and is written by ToJSON. Its price is looked up in the store's catalogue
 * whenever a record is made, read or copied, and is not taken from the file.
 */
#include "services/purchases/IapPurchaseInfo.h"

#include <tuple>

#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "core/json/JSONObject.h"
#include "engine/values/Numbers.h"
#include "services/purchases/IapManager.h"

namespace {

// An Optional member that is missing keeps the default from the class, so files written before it
// existed still load. If it is there with the wrong kind, reading fails as for a Required one. A
// member added to the list later must be Optional, or existing files would be rejected.
enum class Presence { Required, Optional };

// The members of the JSON form after "game_time", in their order.
template <class Info, class Visit>
void VisitStoredMembers(Info& info, const Visit& visit) {
  using enum Presence;
  // Info is const when ToJSON writes and mutable when the constructor reads. The C++ type of each
  // member decides which kind of JSON value is accepted. m_sand_box is not in the list, so it is
  // false again after reading.
  visit("user_id", info.user_id, Required);
  visit("seq_no", info.m_seq_no, Required);
  visit("gem_num", info.m_gem_num, Required);
  visit("product_id", info.m_product_id, Required);
  visit("transaction_id", info.m_transaction_id, Required);
  visit("receipt", info.m_receipt, Required);
  visit("project_id", info.m_project_id, Required);
  visit("is_subscript", info.m_is_subscript, Optional);
  visit("package_name", info.m_package_name, Required);
  visit("vip_level", info.m_vip_level, Optional);
  visit("order_id", info.m_order_id, Required);
  visit("store_type", info.m_store_type, Optional);
  visit("store_id", info.m_store_id, Optional);
  visit("extra_json", info.m_extra_json, Optional);
  visit("custom_param", info.m_custom_param, Optional);
  visit("recharge_type", info.m_recharge_type, Optional);
  visit("begin_time", info.m_begin_time, Optional);
  visit("was_refused", info.m_was_refused, Optional);
  visit("mark", info.m_mark, Optional);
}

// Nothing for a member of another kind. Integers are read from their text, since JSONObject's readers round and clamp.
template <class T>
std::optional<T> ReadExactly(const JSONObject& member) {
  if constexpr (std::is_same_v<T, std::string>) {
    if (member.IsString()) return member.str();
  } else if constexpr (std::is_same_v<T, bool>) {
    // bool needs its own branch before the numbers, because std::in_range does not compile for it.
    if (member.IsBool()) return member.b();
  } else if (member.IsNumber()) {
    const std::optional<int64_t> number = Engine::ReadInt64(member.print());
    // A number can be a good int64_t and still too large for its member: 3000000000 as "vip_level"
    // does not fit int32_t, so the result is empty and the constructor throws instead of storing a
    // wrapped value.
    if (number && std::in_range<T>(*number)) return static_cast<T>(*number);
  }
  return {};
}

}  // namespace

// Members are initialised in the order of their declaration. m_gem_num comes before m_product_id
// and so reads productId before it is moved away; m_is_subscript comes after and must read
// m_product_id. A gemCount of 0 stays 0, and a gemSequence of 41 gives m_seq_no 42.
IapPurchaseInfo::IapPurchaseInfo(std::string productId, int64_t projectId, int64_t gemSequence, int32_t gemCount,
                                 int32_t vipLevel, int32_t storeType, int32_t storeId, std::string extra,
                                 int32_t rechargeType, std::string customParam)
    : m_gem_num(gemCount < 0 ? IapManager::GetGemByProductId(productId) : gemCount),
      m_store_type(storeType),
      m_store_id(storeId),
      m_project_id(projectId),
      m_extra_json(std::move(extra)),
      m_custom_param(std::move(customParam)),
      m_recharge_type(rechargeType),
      m_vip_level(vipLevel),
      user_id(UtilUserData::GetUserId()),
      m_product_id(std::move(productId)),
      m_seq_no(gemSequence + 1),
      m_begin_time(TimerManager::GameTimeMs()),
      m_is_subscript(IapManager::IsSubScriptProduct(m_product_id)) {
  TakePrice();
}

IapPurchaseInfo::IapPurchaseInfo(const JSONObject& json) {
  const auto read = [&]<class T>(const char* key, T& value, Presence presence) {
    const JSONObject member = json.GetField(key);
    if (!member && presence == Presence::Optional) return;
    std::optional<T> found = ReadExactly<T>(member);
    if (!found) throw Engine::FormatError(std::string("A purchase record has no valid \"") + key + "\".");
    value = std::move(*found);
  };
  read("game_time", m_time, Presence::Required);
  VisitStoredMembers(*this, read);
  TakePrice();
}

IapPurchaseInfo IapPurchaseInfo::Copy() const {
  IapPurchaseInfo copy = *this;
  copy.TakePrice();
  return copy;
}

JSONObject IapPurchaseInfo::ToJSON() const {
  const JSONObject json(JSONObject::Type::OBJECT);
  // Without a time of its own, a record expires after the one at which an older program has written it.
  const bool isOfOlderProgram = m_begin_time == 0 && m_time != 0;
  // A record with m_begin_time 0 that was read with "game_time" 5000 is written with 5000 again,
  // however often it is saved. One with a beginning gets the present time at each save.
  json.AddField("game_time", isOfOlderProgram ? m_time : TimerManager::GameTime());
  VisitStoredMembers(*this, [&]<class T>(const char* key, const T& value, Presence) {
    if constexpr (std::is_same_v<T, std::string>) {
      json.AddField(key, JSONObject::StringJson(value));
    } else {
      json.AddField(key, value);
    }
  });
  // Asks the store's catalogue anew instead of writing m_money and m_amount. Both keys are left
  // out for an unknown product, which the reader allows, as it never looks at them.
  AddPriceTo(json);
  return json;
}

// The mark, the beginning and the product stay as they were, so the record can still be matched
// with a copy that has no token.
void IapPurchaseInfo::SetTransactionInfo(const IapTransaction& transaction) {
  m_transaction_id = transaction.m_transaction_id;
  m_receipt = transaction.m_receipt;
  m_order_id = transaction.m_order_id;
  m_package_name = transaction.m_package_name;
}

bool IapPurchaseInfo::IsSamePurchase(const IapPurchaseInfo& other) const {
  // The renewals of a subscription share a mark.
  if (!m_transaction_id.empty() && !other.m_transaction_id.empty()) return m_transaction_id == other.m_transaction_id;
  // Used when at least one token is missing. All ten values must be equal; gems, VIP level and
  // recharge type are not compared. The tuple holds references, so nothing is copied.
  const auto beginning = [](const IapPurchaseInfo& info) {
    // Those of older programs have no mark.
    return std::tie(info.m_mark, info.m_begin_time, info.m_product_id, info.user_id, info.m_seq_no, info.m_project_id,
                    info.m_store_type, info.m_store_id, info.m_extra_json, info.m_custom_param);
  };
  return beginning(*this) == beginning(other);
}

void IapPurchaseInfo::AddPriceTo(const JSONObject& json) const {
  const std::shared_ptr<ProductInfo> product = IapManager::GetProductById(m_product_id);
  if (!product) return;
  json.AddField("money", JSONObject::StringJson(product->currencyCode));
  json.AddField("amount", JSONObject::StringJson(Engine::ToText(product->price)));
}

// Sets both fields together, so a currency is never left beside the price of another lookup. An
// unknown product empties both.
void IapPurchaseInfo::TakePrice() {
  const std::shared_ptr<ProductInfo> product = IapManager::GetProductById(m_product_id);
  m_money = product ? product->currencyCode : "";
  m_amount = product ? Engine::ToText(product->price) : "";
}
