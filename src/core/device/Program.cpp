/*
 * Passes three wishes on to the engine and the platform. Quit takes down the crash handler before
 * SafeExit, which has to come last.
 */
#include "core/device/Program.h"

#include "core/device/ExportFunction.h"
#include "core/files/CrashSink.h"
#include "engine/content/Resources.h"
#include "engine/device/Application.h"
#include "engine/device/Log.h"

void Quit() {
  Engine::Log::Error("Quit Game!");
  CrashSink::Current().UnregisterExceptionHandler();
  ExportFunction::SafeExit();
}

void OpenURL(const std::string& url) {
  Engine::Application::OpenUrl(url);
}

void ReleaseMemory() {
  Engine::Resources::ReclaimMemory();
}
