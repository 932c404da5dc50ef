/*
 * Builds the fight's log lines and writes them to the engine's log. LogInfo and LogError fill in
 * the pattern, let GetLogText put mark and tag in front, and end in LogToConsole, where EnableLog
 * is tested.
 */
#include "base/runtime/FightDebuger.h"

#include "engine/values/DateTime.h"
#include "engine/values/Format.h"

using Engine::LogType;

namespace MavoGame {

void Debuger::LogInfo(std::string_view tag, std::string_view format, std::initializer_list<Engine::Value> args) {
  LogToConsole(LogType::Log, GetLogText("[I]", tag, Engine::FormatValues(format, {args.begin(), args.size()})));
}

void Debuger::LogError(std::string_view tag, std::string_view format, std::initializer_list<Engine::Value> args) {
  LogToConsole(LogType::Error, GetLogText("[E]", tag, Engine::FormatValues(format, {args.begin(), args.size()})));
}

void Debuger::LogWarning(std::string_view message) {
  LogToConsole(LogType::Warning, message);
}

std::string Debuger::GetLogText(std::string_view logType, std::string_view tag, std::string_view message) {
  // LogError with the tag Net, the pattern "{0} lost" and the value 3 gives "[E]Net::3 lost"; with
  // EnableTime the time replaces the [E].
  std::string text = EnableTime ? Engine::DateTime::LocalNow().Text("[HH:mm:ss.fff] ") : std::string(logType);
  return text.append(tag).append("::").append(message);
}

void Debuger::LogToConsole(LogType type, std::string_view message) {
  if (!EnableLog) return;
  if (type == LogType::Warning) {
    Engine::Log::Write(type, message, Engine::LogSource::Debuger);
    return;
  }
  // Indexed by the number of the LogType, so the names must stay in the enum's order.
  static constexpr std::string_view kNames[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  std::string text = "LogType： ";
  text.append(kNames[static_cast<int>(type)]).append(" ").append(message);
  // Assert and Exception keep their name in the text but are written at the Log level.
  Engine::Log::Write(type == LogType::Error ? type : LogType::Log, text, Engine::LogSource::Debuger);
}

}  // namespace MavoGame
