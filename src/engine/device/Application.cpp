#include "engine/device/Application.h"

#include "engine/device/ApplicationControl.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"

namespace Engine {
namespace {

bool hasQuit = false;
std::vector<std::string> openedAddresses;
ApplicationControl::Opener opener;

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

void ApplicationControl::Reset() {
  Application::current = {};
  Screen::current = {};
  Device::current = {};
  hasQuit = false;
  openedAddresses.clear();
  opener = nullptr;
}

}  // namespace Engine
