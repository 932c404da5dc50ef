#pragma once

#include <exception>

#include "engine/device/Log.h"

namespace Engine {

// The result of a hook. An error that leaves it is logged, and the walk over the others goes on with `failed`.
template <class Result, class Hook>
Result Guarded(Result failed, const Hook& hook) {
  try {
    return hook();
  } catch (const std::exception& error) {
    Log::Exception(error);
    return failed;
  }
}
template <class Hook>
void Guarded(const Hook& hook) {
  Guarded(0, [&] { return hook(), 0; });
}

// Calls the listeners of an event. An error in one of them is logged and doesn't keep the event from the others.
template <class Event, class... Args>
void TellAll(const Event& event, const Args&... args) {
  event.ForEach([&](const auto& listener) { Guarded([&] { listener(args...); }); });
}

}  // namespace Engine
