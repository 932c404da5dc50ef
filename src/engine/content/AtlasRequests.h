#pragma once

#include <string>

#include "engine/values/Callback.h"

namespace Engine {

class Asset;

// A sprite may name an atlas that nobody has loaded. The game then says where it comes from: at once or later, or not
// at all.
class AtlasRequests {
 public:
  using Deliver = Callback<void(Asset*)>;
  using Handler = Callback<void(std::string, Deliver)>;
  static void SetHandler(Handler handler);
  // Delivers null when there is no handler.
  static void Ask(const std::string& name, const Deliver& deliver);
};

}  // namespace Engine
