/*
 * Sends the game's log lines to the console or, with s_log_console off, to a file. The three level
 * functions go through Write, which first tests the switch of their level; SaveLog called directly
 * tests none of them.
 */
#include "base/runtime/Debuger.h"

#include <mutex>
#include <string>

#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

using Engine::LogType;

namespace {

void WriteToConsole(LogType type, std::string_view message) {
  Engine::Log::Write(type, message, Engine::LogSource::Debuger);
}

void Write(const std::atomic<bool>& isClosed, LogType type, std::string_view message) {
  if (isClosed) return;
  if (Debuger::s_log_console) {
    WriteToConsole(type, message);
  } else {
    Debuger::SaveLog(message);
  }
}

}  // namespace

void Debuger::Log(std::string_view message) {
  Write(s_log_close, LogType::Log, message);
}

void Debuger::LogWarning(std::string_view message) {
  Write(s_logwarning_close, LogType::Warning, message);
}

void Debuger::LogError(std::string_view message) {
  Write(s_logerror_close, LogType::Error, message);
}

void Debuger::SaveLog(std::string_view message) {
  static std::mutex mutex;
  // Threads take turns here, so their lines reach the file one after another.
  const std::scoped_lock lock(mutex);
  std::string line = "[" + Engine::ToText(Engine::Clock::RealTime()) + "]  ";
  line.append(message).append("\n");
  // The fallback below writes to the console directly: LogError could lead back into SaveLog while
  // this thread holds the lock.
  try {
    Engine::Files::Append(Engine::Application::current.persistentDataPath + "/console.log", line);
  } catch (const Engine::Error&) {
    // Reporting a failure must not itself fail.
    WriteToConsole(LogType::Error, message);
  }
}
