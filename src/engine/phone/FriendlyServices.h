#pragma once

#include <functional>

#include "engine/device/Clock.h"

namespace Engine {

// Stand-ins for all outside services, for a program that runs where there are none: they answer soon and well, so that
// the game starts and everything in it can be tried. Nothing leaves the program.
//
// The store's clock is in milliseconds since 1970. A real store has one that players can't set.
void UseFriendlyServices(std::function<int64_t()> storeClock = &Clock::UtcMilliseconds);

}  // namespace Engine
