#pragma once

#include <memory>
#include <vector>

#include "base/runtime/FG_GameEvent.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

using FGEventDelegate = Engine::Callback<void(const Engine::Value& para)>;

// Tells the fight, its views, screens and scripts of each other's events, at once.
//
// A list of listeners may change while it is called: an added listener is called in the same round. A removed one is
// replaced by the last one, which may then be skipped in that round. An error reaches the sender.
class FG_EventSystemMgr {
 public:
  static FG_EventSystemMgr* Instance();

  void AddListener(FG_GameEvent key, FGEventDelegate func);  // once for each key
  void RemoveListener(FG_GameEvent key, const FGEventDelegate& func);
  void DispatchEvent(FG_GameEvent key, const Engine::Value& param);
  void Reset() { m_eventDics.Clear(); }

  static void Describe(Engine::TypeInfo<FG_EventSystemMgr>& type);

 private:
  using List = std::vector<FGEventDelegate>;

  // Shared with the rounds that are under way, which a reset does not end.
  Engine::Dictionary<int32_t, std::shared_ptr<List>> m_eventDics;
};

}  // namespace MavoGame
