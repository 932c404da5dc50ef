/*
 * Fetches the advertising identifier from the current DeviceIdentity and hands the request to quit
 * to the engine.
 */
#include "core/device/ExportFunction.h"

#include "core/device/DeviceIdentity.h"
#include "engine/device/Application.h"

std::string ExportFunction::AdvertiseId() {
  return DeviceIdentity::Current().GetIdfa();
}

void ExportFunction::SafeExit() {
  Engine::Application::Quit();
}
