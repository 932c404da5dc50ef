/*
 * Computes the load time from the two marks; an invalid load from 10 to 12 seconds gives -2000.
 */
#include "core/account/StatModel.h"

#include "engine/device/Clock.h"
#include "engine/values/Numbers.h"

int32_t StatModel::GetLoadTotalTime() {
  if (!m_is_valid_load) return Engine::ToInteger((m_end_time - m_begin_time) * -1000);
  // An end before the begin belongs to an earlier load, so the clock stands in for it.
  const float end = m_end_time < m_begin_time ? Engine::Clock::RealTime() : m_end_time;
  return Engine::ToInteger((end - m_begin_time) * 1000);
}
