#pragma once

#include <atomic>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

// The log for the game's own lines, from any thread. Each level has a switch of its own, which the start routine sets
// for builds that shall be silent.
class Debuger {
 public:
  static void Log(std::string_view message);
  static void LogWarning(std::string_view message);
  static void LogError(std::string_view message);
  // Adds a line with the running time to "console.log" in the folder that the game may write.
  static void SaveLog(std::string_view message);

  static inline std::atomic<bool> s_log_close = false;
  static inline std::atomic<bool> s_logwarning_close = false;
  static inline std::atomic<bool> s_logerror_close = false;
  static inline std::atomic<bool> s_log_console = true;  // off: every level goes to the file

  static void Describe(Engine::TypeInfo<Debuger>& type);
};
