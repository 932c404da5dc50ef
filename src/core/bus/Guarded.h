#pragma once

#include "engine/device/Guarded.h"

// One step of a message: an error in it is logged, and the next step follows.
using Engine::Guarded;

// Tells an event's listeners. An error in one of them doesn't keep it from the others.
template <class Event, class... Args>
void TellAll(const Event& event, const Args&... args) {
  event.ForEach([&](const auto& listener) { Guarded([&] { listener(args...); }); });
}
