#pragma once

#include <cstddef>
#include <deque>
#include <string>
#include <utility>
#include <vector>

// Reports that wait in memory for their collector, the oldest first. When there are more than a thousand, the oldest
// go; whoever sends the others says once how many were lost.
class WaitingReports {
 public:
  static constexpr size_t kMost = 1000;

  void Add(std::string report) {
    m_reports.push_back(std::move(report));
    Limit();
  }
  std::string Take() {
    std::string report = std::move(m_reports.front());
    m_reports.pop_front();
    return report;
  }
  // Reports that were taken and have not left.
  void PutBack(std::vector<std::string> reports) {
    m_reports.insert(m_reports.begin(), std::make_move_iterator(reports.begin()),
                     std::make_move_iterator(reports.end()));
    Limit();
  }
  size_t TakeLostCount() { return std::exchange(m_lost, 0); }

  void clear() { m_reports.clear(); }
  bool empty() const { return m_reports.empty(); }
  size_t size() const { return m_reports.size(); }
  auto begin() const { return m_reports.begin(); }
  auto end() const { return m_reports.end(); }

 private:
  void Limit() {
    for (; m_reports.size() > kMost; ++m_lost) m_reports.pop_front();
  }

  std::deque<std::string> m_reports;
  size_t m_lost = 0;
};
