#pragma once

#include "base/runtime/CFrameTimeMgr.h"

namespace MavoGame {

// One event of the shared frame timer that can be cancelled or paused. The start of a stage clears that timer and hands
// the same ids out again, so this knows its event by identity and never touches somebody else's.
class FrameTimer {
 public:
  void Start(int32_t milliseconds, Engine::Callback<void()> onEnd) {
    Cancel();
    CFrameTimeMgr& clock = *CFrameTimeMgr::CreateInstance(true);
    m_id = clock.RegisterEvent(milliseconds, std::move(onEnd));
    m_event = clock.GetEventData(m_id);
  }
  void Cancel() {
    if (IsPending()) CFrameTimeMgr::Instance()->UnRegisterEvent(m_id);
    m_event.reset();
  }
  void SetPaused(bool isPaused) {
    if (m_event) m_event->isPause = isPaused;
  }
  bool IsPending() const { return HasNotFired() && CFrameTimeMgr::Required().GetEventData(m_id) == m_event; }
  int32_t PendingId() const { return IsPending() ? m_id : -1; }

  // After the timer was cleared: goes on with the time that was left.
  void Renew() {
    if (!HasNotFired() || IsPending()) return;
    const CFrameEvent lost = *m_event;
    Start(lost.maxTime - lost.curTime, lost.endEvent);
    SetPaused(lost.isPause);
  }

 private:
  bool HasNotFired() const { return m_event && !m_event->endEvent.IsEmpty(); }

  int32_t m_id = 0;
  std::shared_ptr<CFrameEvent> m_event;
};

}  // namespace MavoGame
