#pragma once

#include <string>

#include "engine/phone/Service.h"

namespace Engine {

// Keeps the last lines before a crash, and errors that the game survived. Any thread may report.
struct CrashReports : OutsideService<CrashReports> {
  ServiceOperation<void()> start{"CrashReports.start"};
  ServiceOperation<void(bool)> setUncaughtAreFatal{"CrashReports.setUncaughtAreFatal"};
  ServiceOperation<void(const std::string& id)> setUserId{"CrashReports.setUserId"};
  ServiceOperation<void(const std::string& key, const std::string& value)> setCustomKey{"CrashReports.setCustomKey"};
  ServiceOperation<void(const std::string& line)> log{"CrashReports.log"};
  ServiceOperation<void(const std::string& message, const std::string& stack)> report{"CrashReports.report"};
};

}  // namespace Engine
