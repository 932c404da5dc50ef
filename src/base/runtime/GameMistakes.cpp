/*
 * Reports content mistakes under the same switches as the errors of the two logs.
 */
#include "base/runtime/GameMistakes.h"

#include <string>

#include "base/runtime/Debuger.h"
#include "base/runtime/FightDebuger.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"

void LogMistake(std::string_view message) {
  if (Debuger::s_logerror_close) return;
  // With the console off the message goes to the file instead, without ReportMistake.
  Debuger::s_log_console ? Engine::ReportMistake(message) : Debuger::SaveLog(message);
}

void MavoGame::LogMistake(std::string_view tag, std::string_view format, std::initializer_list<Engine::Value> args) {
  // Inside this MavoGame function Debuger means the fight's class, not the global one used above.
  if (!Debuger::EnableLog) return;
  const std::string message = Engine::FormatValues(format, {args.begin(), args.size()});
  Engine::ReportMistake("LogType： Error " + Debuger::GetLogText("[E]", tag, message));
}
