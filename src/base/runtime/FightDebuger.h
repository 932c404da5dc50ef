#pragma once

#include <atomic>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/device/Log.h"
#include "engine/values/Value.h"

namespace MavoGame {

// The fight's log: lines with a mark for the level and a tag, built from a pattern like "{0} of {1}".
class Debuger {
 public:
  // Starts on; the start routine sets it together with the switches of the game's log.
  static inline std::atomic<bool> EnableLog = true;
  static inline std::atomic<bool> EnableTime = false;  // the time of day instead of the mark

  static constexpr int32_t DEFAULT_CFG = -1;

  static void LogInfo(std::string_view tag, std::string_view format, std::initializer_list<Engine::Value> args = {});
  static void LogError(std::string_view tag, std::string_view format, std::initializer_list<Engine::Value> args = {});
  static void LogWarning(std::string_view message);  // without formatting

  static std::string GetLogText(std::string_view logType, std::string_view tag, std::string_view message);
  static void LogToConsole(Engine::LogType type, std::string_view message);
};

}  // namespace MavoGame
