/*
 * Passes listeners and events on to one LiveEventLists, with the enum's number as key: StartGame
 * is 0, ShowTips 1. Reordering FG_GameEvent changes the keys, but senders and listeners that use
 * the names still meet.
 */
#include "base/runtime/FG_EventSystemMgr.h"

#include "engine/scene/FreshState.h"

namespace MavoGame {

FG_EventSystemMgr* FG_EventSystemMgr::Instance() {
  struct Kept {
    FG_EventSystemMgr instance;
  };
  return &Engine::FreshState<Kept>().instance;
}

void FG_EventSystemMgr::AddListener(FG_GameEvent key, FGEventDelegate func) {
  m_eventDics.Add(static_cast<int32_t>(key), std::move(func));
}

void FG_EventSystemMgr::RemoveListener(FG_GameEvent key, const FGEventDelegate& func) {
  m_eventDics.Remove(static_cast<int32_t>(key), func);
}

void FG_EventSystemMgr::DispatchEvent(FG_GameEvent key, const Engine::Value& param) {
  m_eventDics.Dispatch(static_cast<int32_t>(key), param);
}

}  // namespace MavoGame
