#pragma once

#include <exception>

#include "engine/device/Log.h"

namespace Engine {

// Calls a hook and returns its result. An exception is logged and gives `failed`, so that the caller's loop goes on.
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
