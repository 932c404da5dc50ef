#pragma once

#include <string_view>

#include "base/runtime/PluggedIn.h"

// What the guard around file work asks of the message bus and of the build's switches.
class FileGuardHost : public PluggedIn<FileGuardHost> {
 public:
  virtual ~FileGuardHost() = default;
  // To the plugin "system", without parameters, on the main thread: a failure that the player has to see.
  virtual void Broadcast(std::string_view) {}
  virtual bool ReportsCaughtErrors() { return true; }
};
