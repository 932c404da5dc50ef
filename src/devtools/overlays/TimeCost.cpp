/*
 * Measures real time from one mark to the next; the first mark counts from construction.
 */
#include "devtools/overlays/TimeCost.h"

#include <utility>

#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "engine/values/Format.h"

TimeCost::TimeCost(std::string prefix) : m_prefix(std::move(prefix)), m_time(Engine::Clock::PreciseRealTime()) {}

void TimeCost::LogCost(std::string_view flag) {
  const double now = Engine::Clock::PreciseRealTime();
  // The clock is read before logging, so the time the log call takes falls into the next interval.
  const auto seconds = static_cast<float>(now - std::exchange(m_time, now));
  Debuger::LogWarning(Engine::Format("{0}:  {1}  {2}  {3}", m_prefix, flag, m_count++, seconds));
}
