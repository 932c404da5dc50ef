#pragma once

#include <cstdint>
#include <exception>
#include <string>

#include "engine/values/TypeInfoFwd.h"

enum class ReportAgentType : int32_t { Bugly, FirebaseCrashlytics };  // only the second has an agent

// What a crash-reporting service needs to begin.
struct ReportAgentInitInfo {
  ReportAgentType AgentType = ReportAgentType::Bugly;
  std::string AppId{};
  bool IsRelease = false;
  std::string AppKey{};
  std::string DeviceId{};

  static void Describe(Engine::TypeInfo<ReportAgentInitInfo>& type);
};

// One crash-reporting service behind CrashReportAgentManager. Any thread may call.
class ReportAgent {
 public:
  explicit ReportAgent(ReportAgentType type = ReportAgentType::Bugly) : AgentType(type) {}
  virtual ~ReportAgent() = default;

  virtual void UnregisterExceptionHandler() {}
  virtual void InitWithInfo(const ReportAgentInitInfo& /*info*/) {}
  virtual void SetUserId(const std::string& /*userId*/) {}
  virtual void PrintLog(const std::string& /*message*/) {}
  virtual void SetCustomKey(const std::string& /*key*/, const std::string& /*value*/) {}
  virtual void ReportException(const std::exception& /*error*/, const std::string& /*title*/) {}
  virtual void ReportException(const std::string& /*title*/, const std::string& /*message*/,
                               const std::string& /*stackTrace*/) {}

  const ReportAgentType AgentType;
};
