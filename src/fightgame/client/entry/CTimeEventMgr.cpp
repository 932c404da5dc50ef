/*
 * Keeps timed callbacks in a map by id and moves them on by each frame's delta. Removal is put
 * off: unregistering only notes the id, and the next update takes it out before it walks the
 * events. The walk goes over a copy of the ids, so callbacks may register, reset or remove events
 * meanwhile. The same deltas also carry the server clock forward from the last tick that was set.
 */
#include "fightgame/client/entry/CTimeEventMgr.h"

#include <algorithm>

#include "engine/device/Guarded.h"
#include "engine/values/Numbers.h"

namespace MavoGame {

uint32_t CTimeEventMgr::RegisterEvent(double fDueTime, double fLifeTime, double fInterval, int32_t iIterations,
                                      TimeEventCallback kFunction, Engine::Value objArguments) {
  do {
    ++m_uiStartID;
  } while (m_kTimeEventMap.Contains(m_uiStartID));  // ResetEvent takes any id
  ResetEvent(m_uiStartID, fDueTime, fLifeTime, fInterval, iIterations, std::move(kFunction), std::move(objArguments));
  return m_uiStartID;
}

void CTimeEventMgr::ResetEvent(uint32_t uiEventID, double fDueTime, double fLifeTime, double fInterval,
                               int32_t iIterations, TimeEventCallback kFunction, Engine::Value objArguments) {
  // An event that exists is overwritten in place, so whoever holds it from GetEvent sees the new
  // values. The assignment also ends a pause.
  std::shared_ptr<CTimeEvent>& event = m_kTimeEventMap[uiEventID];
  if (!event) event = std::make_shared<CTimeEvent>();
  *event = {uiEventID, std::move(kFunction), std::move(objArguments), iIterations, fInterval, fDueTime, fLifeTime,
            fLifeTime};
  // Without this, an event unregistered and then reset before the next update would be removed
  // after all.
  std::erase(m_kDelayRemoveEventList, uiEventID);
}

void CTimeEventMgr::UnRegisterEvent(uint32_t uiID) {
  // The event stays in the map until then, so one unregistered during a walk may still fire in it.
  if (!std::ranges::count(m_kDelayRemoveEventList, uiID)) m_kDelayRemoveEventList.push_back(uiID);
}

void CTimeEventMgr::PauseEvent(uint32_t uiID, bool isPaused) {
  if (const auto event = GetEvent(uiID)) event->m_isPaused = isPaused;
}

std::shared_ptr<CTimeEvent> CTimeEventMgr::GetEvent(uint32_t uiID) const {
  const std::shared_ptr<CTimeEvent>* event = m_kTimeEventMap.Find(uiID);
  return event ? *event : nullptr;
}

void CTimeEventMgr::RemoveAllDelayEventList() {
  for (const uint32_t id : m_kDelayRemoveEventList) m_kTimeEventMap.Remove(id);
  m_kDelayRemoveEventList.clear();
}

void CTimeEventMgr::Update(float, float fDTime) {
  RemoveAllDelayEventList();
  // The list is taken out for the walk, because a callback may update again.
  std::vector<uint32_t> ids = std::move(tmpKeys);
  ids.clear();
  for (const auto& [id, event] : m_kTimeEventMap) ids.push_back(id);
  for (const uint32_t id : ids) {
    // Looked up again, because an earlier callback may have removed it. The shared pointer held
    // here keeps the event alive even if its own callback clears the map.
    if (const auto event = GetEvent(id); event && !event->m_isPaused) Advance(*event, id, fDTime);
  }
  tmpKeys = std::move(ids);
  m_totalFdTime += fDTime;
}

void CTimeEventMgr::Advance(CTimeEvent& event, uint32_t id, double seconds) {
  // Once due, m_fDueTime stays at or below zero until the cycle ends, so the event gets past this
  // line on each frame of its life time. With due time 1, life time 0, interval 2, three
  // iterations and frames of 0.5 seconds, it fires at 1, 3 and 5 seconds.
  if ((event.m_fDueTime -= seconds) > 0) return;
  if (!((event.m_fLeftLifeTime -= seconds) > 0)) {
    // Before the callback, so that one which resets its own event keeps it.
    if (event.m_iIterations >= 1 && --event.m_iIterations == 0) {
      event.m_isPaused = true;
      UnRegisterEvent(id);
    } else {
      // The interval counts from this frame; what the due time ran over is not carried into the
      // next cycle.
      event.m_fDueTime = event.m_fInterval;
      event.m_fLeftLifeTime = event.m_fLifeTime;
    }
  }
  // The arguments are copied before the call, since a callback that resets its own event assigns
  // m_objArguments anew.
  Engine::Guarded([&] { event.m_kFunction(Engine::Value(event.m_objArguments)); });
}

void CTimeEventMgr::Clear() {
  UnInitModule();
  // Ids begin at 1 again, so an id kept from before may come to name another event.
  m_uiStartID = 0;
  m_dwTickCoutTime = 0;
  m_totalFdTime = 0;
  m_nCurGameServerTime = -1;
}

void CTimeEventMgr::UnInitModule() {
  m_kTimeEventMap.Clear();
  m_kDelayRemoveEventList.clear();
}

void CTimeEventMgr::SetServerTime(int64_t dwTickCoutTime, int64_t disTime) {
  m_dwTickCoutTime = dwTickCoutTime;
  m_disTime = disTime;
  // The frames' time counts from the tick just set. A tick of 5000 and 1.25 seconds of frames give
  // 6250.
  m_totalFdTime = 0;
}

int32_t CTimeEventMgr::GetServerTickCountTime() const {
  return static_cast<int32_t>(m_dwTickCoutTime + Engine::ToInteger<int64_t>(m_totalFdTime * 1000, 0));
}

bool CTimeEventMgr::IsGameTimeDay() const {
  // Minutes past midnight wrap: 1800 becomes 360, which is day. The unset -1 stays -1 and counts
  // as night.
  const int32_t minute = m_nCurGameServerTime % (24 * 60);
  return minute >= 6 * 60 && minute < 18 * 60;
}

int32_t CTimeEventMgr::GetCurTime() {
  return static_cast<int32_t>(Engine::DateTime::UtcNow().UnixSeconds());
}

int64_t CTimeEventMgr::getNowTick() {
  return Engine::DateTime::UtcNow().Ticks() / (Engine::DateTime::kTicksPerSecond / 1000);
}

Engine::DateTime CTimeEventMgr::TransformServerTimeToDateTime(int64_t nServerTime) {
  // The eight hours are added to the value itself, so 0 reads as 08:00 on 1 January 1970. Taking
  // Unix seconds from the result would give a time eight hours late.
  return Engine::DateTime::FromUnixSeconds(nServerTime + 8 * 3600);
}

std::string CTimeEventMgr::ChangeServerTime2Data(int64_t nServerTime) {
  return TransformServerTimeToDateTime(nServerTime).Text("yyyy-MM-dd HH:mm:ss");
}

std::string CTimeEventMgr::ChangeServerTime2DataSimple(int64_t nServerTime) {
  return TransformServerTimeToDateTime(nServerTime).Text("yyyy-MM-dd");
}

}  // namespace MavoGame
