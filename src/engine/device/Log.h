#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// How bad a line in the log is.
enum class LogType : uint8_t { Error, Assert, Warning, Log, Exception };

// Who wrote a line: the platform and whoever calls it directly, or the game's own log switches.
enum class LogSource : uint8_t { Console, Debuger };

struct LogLine {
  std::string text;
  std::string stack;
  LogType type;
  LogSource source;
};

// The log. Any thread may write. The program keeps it in game.log, below its data folder; without a program, as in
// tests, lines go to standard error.
class Log {
 public:
  static void Write(LogType type, std::string_view text, LogSource source = LogSource::Console);
  // Writes a line to the log.
  static void Info(std::string_view text) { Write(LogType::Log, text); }
  // Writes a warning to the log.
  static void Warning(std::string_view text) { Write(LogType::Warning, text); }
  // Writes an error to the log.
  static void Error(std::string_view text) { Write(LogType::Error, text); }
  // As type Exception, with the error's type name, message and stack.
  static void Exception(const std::exception& error);
  // Whether anything is written to the log.
  static void SetEnabled(bool enabled);

  // Listeners hear each line at once on the writing thread, or on the main thread: at once for its own lines, else with
  // the next posted work. Lines written inside a listener reach no listener. The returned id is for removal; a listener
  // that another thread calls at that moment still runs to its end.
  using Listener = std::function<void(const LogLine&)>;
  static int AddThreadListener(Listener listener);
  static int AddMainListener(Listener listener);
  static void RemoveListener(int number);

  static void Describe(TypeInfo<Log>& type);
};

}  // namespace Engine
