/*
 * Credits purchases by token and works out what each player is told. Recharge takes the lock and
 * either goes straight to Credit or uses up one planned mishap in place of the plain answer.
 * Credit and TotalOf rely on that lock and must not take it again, since the mutex is not
 * recursive.
 */
#include "server/Ledger.h"

#include <algorithm>

#include "core/json/JSONObject.h"
#include "engine/values/Numbers.h"

namespace {

// What the player gets for a product. The request also names a number, but whoever changes his game can ask for more.
int32_t GemsOf(std::string_view product) {
  constexpr std::string_view kPack = "gems14";
  constexpr int32_t kLargestPack = 10000;
  // "500gems14" leaves 500 and gives 5000 gems, while 100 gives 2200 instead of 1000. Another
  // ending, or a number outside 1 to 10000, gives 0.
  if (!product.ends_with(kPack)) return 0;
  const int32_t number = Engine::ReadInt32(product.substr(0, product.size() - kPack.size())).value_or(0);
  if (number <= 0 || number > kLargestPack) return 0;
  return number == 100 ? 2200 : number == 300 ? 7000 : 10 * number;
}

}  // namespace

ServerAnswer Ledger::Recharge(const JSONObject& parameters, int64_t asking) {
  const std::scoped_lock lock(m_mutex);
  if (m_mishaps.empty()) return Credit(parameters, asking);
  const auto [mishap, code] = m_mishaps.front();
  m_mishaps.pop_front();
  // The answer of Credit is dropped but its entry stays, so the same token sent again is answered
  // as credited before.
  if (mishap == Mishap::CloseAfterCredit) Credit(parameters, asking);

  ServerAnswer answer;
  answer.code = code;
  answer.isSilent = mishap != Mishap::Refusal;
  if (mishap == Mishap::CloseBeforeCredit || mishap == Mishap::CloseAfterCredit) answer.afterwards = "close";
  return answer;
}

ServerAnswer Ledger::Credit(const JSONObject& parameters, int64_t asking) {
  const JSONObject purchase = parameters.GetField("purchase_info"), recharge = parameters.GetField("recharge_info");
  const std::string token = purchase.GetField("purchase_token").TextOr("");
  ServerAnswer answer;
  if (token.empty()) {
    answer.code = 1;
    return answer;
  }
  auto entry = std::ranges::find(m_entries, token, &Entry::token);
  const bool isKnown = entry != m_entries.end();
  if (!isKnown) {
    // The fields are read before the insertion, so when one of them throws, nothing is credited. A
    // known token skips this and keeps the user, product and gems of its first request.
    entry = m_entries.insert(entry, {.token = token,
                                     .product = purchase.GetField("item_id").str(),
                                     .user = recharge.GetField("need_operate_gem_recharge_uid").l(),
                                     .pid = recharge.GetField("pid").l(),
                                     .gems = GemsOf(purchase.GetField("item_id").str()),
                                     .storeId = recharge.GetField("store_id").n1()});
  }
  if (isKnown) answer.code = kCreditedBefore;
  // The code is already set here, so another account learns whether the token was known, but gets
  // no table.
  if (entry->user != asking) return answer;
  if (isKnown) {
    answer.pushes.push_back({.tables = {TotalOf(asking)}});
  } else {
    answer.tables.push_back(TotalOf(asking));
  }
  return answer;
}

ServerTable Ledger::TotalOf(int64_t user) const {
  int64_t total = 0;
  for (const Entry& entry : m_entries) total += entry.user == user ? entry.gems : 0;
  return {"sample_gems", "{\"gems\":" + std::to_string(total) + "}"};
}

std::vector<Ledger::Entry> Ledger::Entries() const {
  const std::scoped_lock lock(m_mutex);
  return m_entries;
}

void Ledger::SpoilNext(Mishap mishap, int32_t code) {
  const std::scoped_lock lock(m_mutex);
  m_mishaps.emplace_back(mishap, code);
}
