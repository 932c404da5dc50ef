/*
 * Keeps what the running program has asked for and defines the current records. Quit and OpenUrl
 * write into one ProgramState, which ApplicationControl reads back or sets up. Quit itself ends
 * nothing: it leaves a mark for HasQuit to report.
 */
#include "engine/device/Application.h"

#include <malloc.h>

#include "engine/device/ApplicationControl.h"
#include "engine/device/Screen.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct ProgramState {
  bool hasQuit = false;
  std::vector<std::string> openedAddresses;
  ApplicationControl::Opener opener;
  std::optional<MemoryUse> memoryByHand;
};
ProgramState& Program() {
  return FreshState<ProgramState>();
}

}  // namespace

Application Application::current;
Screen Screen::current;
Device Device::current;

void Application::Quit() {
  Program().hasQuit = true;
}

void Application::OpenUrl(const std::string& address) {
  Program().openedAddresses.push_back(address);
  // The address is noted first, so OpenedAddresses lists it even when there is no opener.
  if (Program().opener) Program().opener(address);
}

bool ApplicationControl::HasQuit() {
  return Program().hasQuit;
}
const std::vector<std::string>& ApplicationControl::OpenedAddresses() {
  return Program().openedAddresses;
}
void ApplicationControl::SetOpener(Opener newOpener) {
  Program().opener = std::move(newOpener);
}

void ApplicationControl::SetMemoryUse(std::optional<MemoryUse> use) {
  Program().memoryByHand = use;
}

MemoryUse MemoryUse::Read() {
  if (Program().memoryByHand) return *Program().memoryByHand;
  // Large blocks that malloc maps on their own count only in hblkhd. With 60 MB in use of an arena
  // of 100, and 40 MB mapped, allocated is 100 and reserved 140.
  const struct mallinfo2 heap = mallinfo2();
  MemoryUse use;
  use.heapUsed = static_cast<int64_t>(heap.uordblks);
  use.heapSize = static_cast<int64_t>(heap.arena);
  use.allocated = static_cast<int64_t>(heap.uordblks + heap.hblkhd);
  use.reserved = static_cast<int64_t>(heap.arena + heap.hblkhd);
  return use;
}

}  // namespace Engine
