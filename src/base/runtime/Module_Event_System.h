#pragma once

#include "engine/values/Callback.h"

namespace MavoGame {

enum class EventID { Event_StartGame };

using event_delegate = Engine::Callback<void(const Engine::Value& para)>;

// Events of the fight's screens. A listener is called as often as it was added, and must not change the list that is
// being called: the round fails then. An error in a listener is logged, and the round goes on.
class Module_Event_System {
 public:
  static void addEventListener(EventID nEventID, event_delegate func);
  static void removeEventListener(EventID nEventID, const event_delegate& func);  // all equal ones
  static void dispatchEvent(EventID nEventID, const Engine::Value& param);
};

}  // namespace MavoGame
