/*
 * Ranks call counts by name and reports them as JSON. IdOf gives each name an index that is valid
 * in both the frame tally and the total tally. TakeSnapshot moves the frame tally into the list of
 * snapshots, and ToJson combines these with the totals of the period. BeginPeriod starts the
 * totals and snapshots afresh but keeps the known names.
 */
#include "devtools/statistics/CallStatistics.h"

#include <algorithm>
#include <functional>

#include "core/json/JSONObject.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"

namespace DevTools {
namespace {

// Rounded to two decimals; 0 for a period without frames.
double CallsPerFrame(int64_t calls, int32_t frames) {
  if (frames == 0) return 0;
  const float average = static_cast<float>(calls) / static_cast<float>(frames);
  // Rounds by formatting and reading back: 7 calls in 3 frames become "2.33" and then 2.33.
  return Engine::ReadDouble(Engine::FormatNumber(average, "F2")).value_or(0);
}

}  // namespace

CallStatistics::Ranking CallStatistics::Tally::Rank() const {
  Ranking ranking;
  ranking.reserve(order.size());
  for (const Id id : order) ranking.emplace_back(id, counts[id]);
  // Highest count first; the stable sort leaves equal counts in the order of `order`. Counts of 2,
  // 5 and 2 for a, b and c give b, a, c.
  std::ranges::stable_sort(ranking, std::greater(), &Ranking::value_type::second);
  return ranking;
}

void CallStatistics::Tally::Clear() {
  // Resets only the listed ids, so every id with a count must be in `order`.
  for (const Id id : order) counts[id] = 0;
  order.clear();
}

CallStatistics::Id CallStatistics::IdOf(std::string_view name) {
  if (const Id* id = m_ids.Find(name)) return *id;
  // Both tallies grow with each new name, or its id would lie outside their counts.
  m_frame.counts.push_back(0);
  m_total.counts.push_back(0);
  return m_ids.Add(m_names.emplace_back(name), m_ids.Count());
}

void CallStatistics::TakeSnapshot(int32_t frame) {
  // A frame number is a key of the file, so calls after its snapshot wait for the next frame.
  const bool isTaken = !m_snapshots.empty() && m_snapshots.back().first == frame;
  if (isTaken || m_frame.order.empty()) return;
  // The ranking must be taken before Clear sets the counts to 0.
  m_snapshots.emplace_back(frame, m_frame.Rank());
  m_frame.Clear();
}

std::string CallStatistics::ToJson(int32_t frame, bool withAverages) const {
  const int32_t frames = frame - m_periodStart;
  const auto byName = [this](const Ranking& ranking, const auto& figureOf) {
    const JSONObject object(JSONObject::Type::OBJECT);
    for (const auto& [id, count] : ranking) object.AddField(m_names[id], figureOf(count));
    return object;
  };

  const JSONObject report(JSONObject::Type::OBJECT), snapshots(JSONObject::Type::OBJECT);
  const Ranking total = m_total.Rank();
  report.AddField("total", byName(total, std::identity()));
  if (withAverages) report.AddField("general", byName(total, [frames](int64_t n) { return CallsPerFrame(n, frames); }));
  for (const auto& [number, ranking] : m_snapshots) {
    snapshots.AddField(Engine::ToText(number), byName(ranking, std::identity()));
  }
  report.AddField("frame_call", snapshots);
  report.AddField("general_func_call", frames == 0 ? 0 : m_calls / frames);
  return report.print();
}

// The frame tally is left alone, so calls not yet in a snapshot go into the next one.
void CallStatistics::BeginPeriod(int32_t frame) {
  m_total.Clear();
  m_snapshots.clear();
  m_periodStart = frame;
  m_calls = 0;
}

}  // namespace DevTools
