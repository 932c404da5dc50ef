#pragma once

#include <string>

#include "engine/phone/Service.h"

namespace Engine {

// Messages that reach the player while the game is closed.
struct Notifications : OutsideService<Notifications> {
  ServiceOperation<void(const Callback<void(std::string)>& answer)> askToken{"Notifications.askToken"};
  // The number on the game's icon, on phones that show one.
  ServiceOperation<void()> resetBadge{"Notifications.resetBadge"};

  ServiceEvent<> messageReceived;
};

}  // namespace Engine
