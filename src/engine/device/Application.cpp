#include "engine/device/Application.h"

#include <malloc.h>

#include "engine/device/ApplicationControl.h"
#include "engine/device/Screen.h"

namespace Engine {
namespace {

bool hasQuit = false;
std::vector<std::string> openedAddresses;
ApplicationControl::Opener opener;
std::optional<MemoryUse> memoryByHand;

}  // namespace

Application Application::current;
Screen Screen::current;
Device Device::current;

void Application::Quit() {
  hasQuit = true;
}

void Application::OpenUrl(const std::string& address) {
  openedAddresses.push_back(address);
  if (opener) opener(address);
}

bool ApplicationControl::HasQuit() {
  return hasQuit;
}
const std::vector<std::string>& ApplicationControl::OpenedAddresses() {
  return openedAddresses;
}
void ApplicationControl::SetOpener(Opener newOpener) {
  opener = std::move(newOpener);
}

void ApplicationControl::SetMemoryUse(std::optional<MemoryUse> use) {
  memoryByHand = use;
}

MemoryUse MemoryUse::Read() {
  if (memoryByHand) return *memoryByHand;
  const struct mallinfo2 heap = mallinfo2();
  MemoryUse use;
  use.heapUsed = static_cast<int64_t>(heap.uordblks);
  use.heapSize = static_cast<int64_t>(heap.arena);
  use.allocated = static_cast<int64_t>(heap.uordblks + heap.hblkhd);
  use.reserved = static_cast<int64_t>(heap.arena + heap.hblkhd);
  return use;
}

void ApplicationControl::Reset() {
  Application::current = {};
  Screen::current = {};
  Device::current = {};
  hasQuit = false;
  openedAddresses.clear();
  opener = nullptr;
  memoryByHand.reset();
}

}  // namespace Engine
