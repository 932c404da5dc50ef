/*
 * Passes the stories' events to their listeners and keeps, while one is being sent, its source and
 * whether a step has taken it. Both ways of sending meet in Dispatch, which also numbers the
 * designers' events by name, so that LastEvent can be compared with EventCount later.
 */
#include "story/graph/EventManager.h"

#include <utility>

#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/EnumInfo.h"

EventManager* EventManager::GetInstance() {
  struct Kept {
    EventManager instance;
  };
  return &Engine::FreshState<Kept>().instance;
}

void EventManager::AddListener(GameEvent key, MavoGame::FGEventDelegate func) {
  if (eventDics.Add(static_cast<int32_t>(key), std::move(func))) return;
  Engine::Log::Error("已注册方法,检查是否重复注册:" + Engine::NameOf(key));
}

void EventManager::RemoveListener(GameEvent key, const MavoGame::FGEventDelegate& func) {
  if (!eventDics.HasList(static_cast<int32_t>(key))) return Engine::Log::Error("尚未注册，检查是否注册过");
  if (eventDics.Remove(static_cast<int32_t>(key), func)) return;
  Engine::Log::Error("尚未注册，检查是否注册过:" + Engine::NameOf(key));
}

void EventManager::DispatchEvent(GameEvent key, const Engine::Value& value) {
  Dispatch(nullptr, key, value);
}

void EventManager::DispatchFrom(Engine::Node& source, GameEvent key, const Engine::Value& value) {
  Dispatch(&source, key, value);
}

void EventManager::Dispatch(Engine::Node* source, GameEvent key, const Engine::Value& value) {
  Engine::Log::Info("派发事件:" + Engine::NameOf(key) + "  值为:" + (value.IsNull() ? "null" : value.Text()));
  const std::string* name = key == GameEvent::Global_Event ? value.Find<std::string>() : nullptr;
  // Comes before the check for listeners, so an event that nobody hears is counted too. The first
  // gets 1, which leaves 0 to mean none.
  if (name) m_lastEvents[*name] = ++m_eventCount;
  if (!eventDics.HasList(static_cast<int32_t>(key))) return Engine::Log::Error("派发没有监听事件");
  const Sending outer = std::exchange(m_sending, {source});  // its listeners are still being called
  eventDics.Dispatch(static_cast<int32_t>(key), value);
  // A listener may send an event itself. Its source and taken flag end here, and the outer event's
  // listeners that follow see their own again.
  m_sending = outer;
}

uint32_t EventManager::LastEvent(const std::string& name) const {
  const auto entry = m_lastEvents.find(name);
  return entry == m_lastEvents.end() ? 0 : entry->second;
}
