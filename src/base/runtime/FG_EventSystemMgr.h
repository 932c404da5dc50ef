#pragma once

#include "base/runtime/FG_GameEvent.h"
#include "base/runtime/LiveEventLists.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// Tells the fight, its views, screens and scripts of each other's events, at once. An error in a listener is logged and
// reaches neither the others nor the sender.
class FG_EventSystemMgr {
 public:
  // The only one.
  static FG_EventSystemMgr* Instance();

  // Calls the function with the value of each event of that kind. The same function is added only once for each kind.
  void AddListener(FG_GameEvent key, FGEventDelegate func);
  // Removes a function that AddListener was given.
  void RemoveListener(FG_GameEvent key, const FGEventDelegate& func);
  // Sends an event with a value.
  void DispatchEvent(FG_GameEvent key, const Engine::Value& param);
  bool HasListeners(FG_GameEvent key) const { return m_eventDics.HasListeners(static_cast<int32_t>(key)); }
  // Removes all functions, everybody's.
  void Reset() { m_eventDics.Clear(); }

  static void Describe(Engine::TypeInfo<FG_EventSystemMgr>& type);

 private:
  LiveEventLists m_eventDics;
};

}  // namespace MavoGame
