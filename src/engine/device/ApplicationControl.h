#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/device/Application.h"
#include "engine/device/Device.h"

namespace Engine {

// The other side of Application.
class ApplicationControl {
 public:
  static bool HasQuit();
  static const std::vector<std::string>& OpenedAddresses();
  // Who opens addresses. Nobody does until ReadSystem hands them to the system.
  using Opener = std::function<void(const std::string& address)>;
  static void SetOpener(Opener opener);
  // In place of what the program really uses.
  static void SetMemoryUse(std::optional<MemoryUse> use);
};

// Fills the records in from the system the program runs on; later calls bring the battery up to date. Tests live
// without it.
void ReadSystem();

}  // namespace Engine
