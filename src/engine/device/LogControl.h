#pragma once

#include "engine/device/Log.h"

namespace Engine {

// Redirects Log: for tests, and for programs that say more of a line than Log does.
class LogControl {
 public:
  // Lines go there instead of standard error, also those that no listener hears. Called on the writing thread, one at a
  // time. Returns what was there before; an empty one is standard error.
  using Output = std::function<void(const LogLine&)>;
  static Output SetOutput(Output output);
  static std::string Format(const LogLine& line);  // as it stands on standard error
};

}  // namespace Engine
