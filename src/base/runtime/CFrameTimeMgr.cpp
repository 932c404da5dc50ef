/*
 * Counts registered callbacks down in fixed steps and calls them when their time is up. Step
 * copies the present ids, moves the events on through StepEvent and removes the finished ones
 * after the loop. An event that a callback registers gets its first step in the next round.
 */
#include "base/runtime/CFrameTimeMgr.h"

#include <exception>
#include <utility>

namespace MavoGame {

int32_t CFrameTimeMgr::RegisterEvent(int32_t maxTime, Engine::Callback<void()> func) {
  auto event = std::make_shared<CFrameEvent>();
  event->maxTime = maxTime;
  event->endEvent = std::move(func);
  m_timeEvent.Add(++m_startId, std::move(event));
  return m_startId;
}

bool CFrameTimeMgr::UnRegisterEvent(int32_t eventId) {
  return m_timeEvent.Remove(eventId);
}

std::shared_ptr<CFrameEvent> CFrameTimeMgr::GetEventData(int32_t eventId) const {
  const auto* event = m_timeEvent.Find(eventId);
  return event ? *event : nullptr;
}

bool CFrameTimeMgr::SetPause(int32_t eventId, bool isPause) {
  const auto event = GetEventData(eventId);
  if (event) event->isPause = isPause;
  return event != nullptr;
}

void CFrameTimeMgr::ClearAllEvents() {
  m_timeEvent.Clear();
  m_delList.clear();
  // The ids in a step that is under way would now name other events.
  m_syncKeyList.clear();
  m_startId = 0;
}

void CFrameTimeMgr::Step() {
  std::exception_ptr firstFailure;
  m_syncKeyList = m_timeEvent.Keys();
  // The size is read anew each turn, because a callback that calls ClearAllEvents empties this
  // list and so ends the round.
  for (size_t index = 0; index < m_syncKeyList.size(); ++index) {
    try {
      StepEvent(m_syncKeyList[index]);
    } catch (const std::exception&) {
      if (!firstFailure) firstFailure = std::current_exception();
    }
  }
  for (int32_t eventId : std::exchange(m_delList, {})) m_timeEvent.Remove(eventId);
  if (firstFailure) std::rethrow_exception(firstFailure);
}

void CFrameTimeMgr::StepEvent(int32_t eventId) {
  const auto event = GetEventData(eventId);
  if (!event) return;  // a callback has removed it
  if (!event->endEvent.IsEmpty()) {
    if (event->isPause) return;
    event->curTime += kStepMilliseconds;
    // With a maxTime of 100 the first step reaches 63 and waits, the second reaches 126 and goes
    // on.
    if (event->curTime < event->maxTime) return;
  }
  // Listed before the call, so that the event is removed even when its callback throws.
  m_delList.push_back(eventId);
  std::exchange(event->endEvent, {})();
}

void CFrameTimeMgr::FixedUpdate() {
  if (m_stepsByRegistry) Step();
}

}  // namespace MavoGame
