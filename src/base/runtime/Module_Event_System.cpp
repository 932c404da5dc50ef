/*
 * Keeps a list of listeners for each event and calls them in the order of adding. Adding and
 * removing raise a counter, which dispatchEvent compares after each call to notice that its list
 * was changed.
 */
#include "base/runtime/Module_Event_System.h"

#include <vector>

#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"

namespace MavoGame {
namespace {

struct Listeners {
  std::vector<event_delegate> list;
  int changes = 0;
};

Listeners& Of(EventID nEventID) {
  struct Kept {
    Engine::Dictionary<int32_t, Listeners> caches;
  };
  return Engine::FreshState<Kept>().caches[static_cast<int32_t>(nEventID)];
}

}  // namespace

void Module_Event_System::addEventListener(EventID nEventID, event_delegate func) {
  Listeners& listeners = Of(nEventID);
  listeners.list.push_back(std::move(func));
  ++listeners.changes;
}

void Module_Event_System::removeEventListener(EventID nEventID, const event_delegate& func) {
  Listeners& listeners = Of(nEventID);
  // A copy, because func may refer to an element of this very list, which the erasing would
  // overwrite.
  const event_delegate unwanted = func;
  if (std::erase(listeners.list, unwanted) > 0) ++listeners.changes;
}

void Module_Event_System::dispatchEvent(EventID nEventID, const Engine::Value& param) {
  const Listeners& listeners = Of(nEventID);
  const int changes = listeners.changes;
  for (size_t index = 0; index < listeners.list.size(); ++index) {
    // Copied, since the listener may change the list and so move or destroy its own element during
    // the call.
    const event_delegate listener = listeners.list[index];
    Engine::Guarded([&] { listener(param); });
    // Tested outside of Guarded, so the error reaches the sender and ends the round.
    if (listeners.changes != changes) {
      throw Engine::Error("ListChanged", "a listener changed the list that is being called");
    }
  }
}

}  // namespace MavoGame
