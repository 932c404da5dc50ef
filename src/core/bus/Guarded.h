#pragma once

#include <exception>

#include "engine/device/Log.h"

// One step of a message: an error in it is logged, and the next step follows.
template <class Step>
void Guarded(const Step& step) {
  try {
    step();
  } catch (const std::exception& error) {
    Engine::Log::Exception(error);
  }
}

// Tells an event's listeners. An error in one of them doesn't keep it from the others.
template <class Event, class... Args>
void TellAll(const Event& event, const Args&... args) {
  event.ForEach([&](const auto& listener) { Guarded([&] { listener(args...); }); });
}
