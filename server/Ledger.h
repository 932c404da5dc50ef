#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "server/Answer.h"

// The purchases that the small server has credited, each token once. It is kept in memory; any thread may call.
//
// There is no store to ask, so it believes which product was bought, but not how many gems the player wants for it.
//
// A new token is answered with 0 and the table "sample_gems", which has the player's total. A known one is answered
// with 37101, and the table is pushed, since the game ignores those of a refusal and may have lost the first answer.
// Who asks for the purchase of another account on his device isn't told that one's total. An empty token is answered
// with 1.
class Ledger {
 public:
  static constexpr int32_t kCreditedBefore = 37101;

  struct Entry {
    std::string token, product;
    int64_t user = 0, pid = 0;
    int32_t gems = 0, storeId = 0;
  };
  // What happens to a recharge instead of the plain answer. All but the last leave it uncredited.
  enum class Mishap { Refusal, Silence, CloseBeforeCredit, CloseAfterCredit };

  static bool IsRecharge(std::string_view command) {
    return command == "gem_recharge" || command == "operate_gem_recharge";
  }
  // `asking` is the player who is logged in. Throws InvalidCast for parameters that lack a member.
  ServerAnswer Recharge(const JSONObject& parameters, int64_t asking);

  std::vector<Entry> Entries() const;
  // Each call affects one more recharge. The code is that of a refusal.
  void SpoilNext(Mishap mishap, int32_t code = 0);

 private:
  ServerAnswer Credit(const JSONObject& parameters, int64_t asking);
  ServerTable TotalOf(int64_t user) const;

  mutable std::mutex m_mutex;
  std::vector<Entry> m_entries;
  std::deque<std::pair<Mishap, int32_t>> m_mishaps;
};
