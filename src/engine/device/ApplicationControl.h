#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/device/Application.h"
#include "engine/device/Device.h"

namespace Engine {

// The side of Application that the program's start and tests control.
class ApplicationControl {
 public:
  static bool HasQuit();
  static const std::vector<std::string>& OpenedAddresses();
  // The function that opens URLs. There is none until ReadSystem installs the system's.
  using Opener = std::function<void(const std::string& address)>;
  static void SetOpener(Opener opener);
  // Overrides the measured memory use.
  static void SetMemoryUse(std::optional<MemoryUse> use);
};

// Fills the records in from the system the program runs on. Tests live without it.
void ReadSystem();
// Brings what changes while the program runs up to date, the battery and the network. It is called before each frame,
// and has a worker look every few seconds, because some batteries take long to answer.
void FollowSystem();

}  // namespace Engine
