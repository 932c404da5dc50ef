#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Value.h"
#include "services/CaughtException.h"
#include "services/reports/ReportAgent.h"

// The door to the crash reports: breadcrumb lines, custom keys, the user id and errors that the game survived. Each
// call goes to every agent; before InitWithInfo there is none, and calls are lost. Any thread may call.
//
// Folders that stand before this one call it through CrashSink.
class CrashReportAgentManager {
 public:
  // A Lua error, split into message and stack. The first frame names the script and its line.
  struct CustomException : Services::CaughtException {
    explicit CustomException(std::string_view luaError);
    static void Describe(Engine::TypeInfo<CustomException>& type);
  };

  // Gives the scripts' present stack. The reports don't ask for it.
  static inline Engine::Callback<std::optional<std::string>()> LuaStacktrace;
  static inline Engine::Callback<void()> ReportExceptionCallback;  // the scripts' own; GetLuaException runs it

  // Sets `LuaStacktrace`. The program calls it.
  static void Init();
  // Has no effect.
  static void UnInit() {}
  // Makes the agents, once in a run, and tells them of the build and the device. Main thread only.
  static void InitWithInfo(const std::vector<ReportAgentInitInfo>& infos);
  // Has no effect with the service of this build.
  static void UnregisterExceptionHandler();

  // Adds a value to all later crash reports.
  static void SetCustomKey(const std::string& key, const std::string& value);
  // Names the player in all later crash reports.
  static void SetUserId(const std::string& userId);
  // Adds a line to the next crash report.
  static void PrintLog(const std::string& message);
  static void PrintLog(const std::string& format, const std::vector<Engine::Value>& args);
  static void ReportException(const std::exception& error, const std::string& title);
  // Without a stack the caller's native one is taken, which names no script.
  static void ReportException(const std::string& name, const std::string& message,
                              std::optional<std::string> stackTrace);
  // The report of an error in a script, made of the error's text. Calls `ReportExceptionCallback` first.
  static CustomException GetLuaException(std::string_view message);

  static void Describe(Engine::TypeInfo<CrashReportAgentManager>& type);
};
