#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/values/Dictionary.h"

namespace DevTools {

// Counts calls by name: for each frame, and in total over a period of frames. It knows no scripts, clock or file.
//
// A name is turned into an id once, so that counting a call neither hashes nor copies a string.
class CallStatistics {
 public:
  using Id = int32_t;

  Id IdOf(std::string_view name);  // the same for as long as the statistics live
  void Count(Id id) {
    m_frame.Add(id);
    m_total.Add(id);
    ++m_calls;
  }

  // Files the calls since the last snapshot under this frame number. A frame without calls gets no entry.
  void TakeSnapshot(int32_t frame);

  // The period up to this frame as compact JSON: "total", "general" (calls per frame, only with `withAverages`),
  // "frame_call" and "general_func_call". Names are sorted by count, equal ones in the order of their first call.
  std::string ToJson(int32_t frame, bool withAverages) const;
  // Forgets the totals and the snapshots. Calls that wait for a snapshot stay.
  void BeginPeriod(int32_t frame);

  int32_t PeriodStart() const { return m_periodStart; }
  int64_t Calls() const { return m_calls; }

 private:
  using Ranking = std::vector<std::pair<Id, int64_t>>;

  struct Tally {
    void Add(Id id) {
      if (counts[id]++ == 0) order.push_back(id);
    }
    Ranking Rank() const;
    void Clear();

    std::vector<int64_t> counts;  // by id
    std::vector<Id> order;        // of the first calls
  };

  Engine::Dictionary<std::string, Id> m_ids;
  std::vector<std::string> m_names;  // by id
  Tally m_frame, m_total;
  std::vector<std::pair<int32_t, Ranking>> m_snapshots;
  int32_t m_periodStart = 0;
  int64_t m_calls = 0;
};

}  // namespace DevTools
