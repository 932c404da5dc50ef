#pragma once

#include <exception>
#include <optional>
#include <string>
#include <string_view>

#include "engine/values/PluggedIn.h"

// The crash reports, as far as the core needs them.
class CrashSink : public Engine::PluggedIn<CrashSink> {
 public:
  virtual ~CrashSink() = default;
  virtual void AddException(const std::exception&) {}  // from any thread
  virtual void PrintLog(std::string_view) {}           // a line that the next crash report carries
  virtual void UnregisterExceptionHandler() {}         // before the program quits

  // These report at once, on any thread. Without a stack the caller's own is taken.
  virtual void ReportException(const std::exception& /*error*/, std::string_view /*title*/) {}
  virtual void ReportException(std::string_view /*title*/, std::string_view /*message*/,
                               std::optional<std::string> /*stack*/ = {}) {}
};
