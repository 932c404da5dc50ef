#pragma once

#include <string>

#include "engine/phone/Service.h"

namespace Engine {

// Links elsewhere on the phone that open the game.
struct DeepLinks : OutsideService<DeepLinks> {
  // With what stands in the link, in its order.
  ServiceEvent<Dictionary<std::string, std::string>> activated;
};

}  // namespace Engine
