#pragma once

#include <utility>

#include "engine/values/Listeners.h"

namespace UiFacade {

// Makes the callback the event's only listener. It is called without the event's arguments.
template <class... Args>
void SetPlainListener(Engine::Listeners<Args...>& event, Engine::Callback<void()> callback) {
  event.Clear();
  if (callback) event.Add([callback = std::move(callback)](Args...) { callback(); });
}

}  // namespace UiFacade
