#pragma once

#include "base/runtime/FG_GameEvent.h"
#include "base/runtime/LiveEventLists.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// Tells the fight, its views, screens and scripts of each other's events, at once. LiveEventLists has the rules for
// listeners that come and go during a dispatch.
class FG_EventSystemMgr {
 public:
  static FG_EventSystemMgr* Instance();

  void AddListener(FG_GameEvent key, FGEventDelegate func);  // once for each key
  void RemoveListener(FG_GameEvent key, const FGEventDelegate& func);
  void DispatchEvent(FG_GameEvent key, const Engine::Value& param);
  void Reset() { m_eventDics.Clear(); }

  static void Describe(Engine::TypeInfo<FG_EventSystemMgr>& type);

 private:
  LiveEventLists m_eventDics;
};

}  // namespace MavoGame
