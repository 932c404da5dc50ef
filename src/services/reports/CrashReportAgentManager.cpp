/*
 * Passes each report, log line, key and user id on to all registered agents. InitWithInfo fills
 * the shared list of agents and then sends them the standard keys; the other calls walk over a
 * copy of that list. A mutex guards the list, but not the agents, which must cope with calls from
 * several threads themselves.
 */
#include "services/reports/CrashReportAgentManager.h"

#include <memory>
#include <mutex>

#include "core/account/UrlReplaceModel.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "core/text/Times.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/scene/FreshState.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "services/device/AndroidSetting.h"
#include "services/reports/FirebaseReportAgent.h"

namespace {

using ReportAgents = std::vector<std::shared_ptr<ReportAgent>>;

struct AgentState {
  std::mutex mutex;
  ReportAgents _reportAgentList;
};

// A copy, so that no lock is held while an agent runs.
ReportAgents AllAgents() {
  // The copied shared pointers also keep the agents alive during the caller's loop, and an agent
  // may call back into this class without a deadlock.
  AgentState& state = Engine::FreshState<AgentState>();
  const std::scoped_lock lock(state.mutex);
  return state._reportAgentList;
}

void AddAgent(std::shared_ptr<ReportAgent> agent) {
  AgentState& state = Engine::FreshState<AgentState>();
  const std::scoped_lock lock(state.mutex);
  state._reportAgentList.push_back(std::move(agent));
}

// "(UTC+08:00)"
std::string TimeZoneName() {
  // An offset of 19800 s gives 330 minutes and "(UTC+05:30)"; -12600 s gives -210 and
  // "(UTC-03:30)". The sign is taken from the minutes because at -30 the hours are 0 and would
  // lose it.
  const int32_t minutes = Engine::Clock::UtcOffsetSeconds(Engine::DateTime::UtcNow().UnixSeconds()) / 60;
  return Engine::Format("(UTC{0}{1:00}:{2:00})", minutes < 0 ? "-" : "+", std::abs(minutes) / 60,
                        std::abs(minutes) % 60);
}

void SetStandardKeys() {
  const Engine::Application& application = Engine::Application::current;
  // The values are read once, at this moment. If the player changes the system language later, the
  // key keeps the old one.
  const std::pair<const char*, std::string> keys[] = {
      {"Environment", UrlReplaceModel::GetEnvName()},
      {"Is Release", Const::IS_RELEASE ? "1" : "0"},
      {"Init Time", Engine::DateTime::LocalNow().Text("MM/dd/yyyy HH:mm:ss") + " " + TimeZoneName()},
      {"Build Version", application.version},
      {"Unique Id", AndroidSetting::GetIdfa()},
      {"System Language", Engine::NameOf(application.systemLanguage)},
      {"Build Time", SecToYMDHMS(Const::BUILD_VERSION_TIME())},
      {"Support ASTC", Engine::Device::current.supportsAstc4x4 ? "1" : "0"},
  };
  for (const auto& [key, value] : keys) CrashReportAgentManager::SetCustomKey(key, value);
}

}  // namespace

void CrashReportAgentManager::Init() {
  // Only the function is stored; no stack is taken until somebody calls LuaStacktrace.
  LuaStacktrace = &LuaManager::GetDebugTraceback;
}

void CrashReportAgentManager::InitWithInfo(const std::vector<ReportAgentInitInfo>& infos) {
  // Once an agent is in the list, further calls do nothing. An empty list of infos adds none, so a
  // later call can still set up the agents.
  if (!AllAgents().empty()) return;
  for (const ReportAgentInitInfo& info : infos) {
    if (info.AgentType != ReportAgentType::FirebaseCrashlytics) {
      throw Engine::ArgumentError(Engine::Format("ReportAgentType {0} is not support", Engine::NameOf(info.AgentType)));
    }
    const auto agent = std::make_shared<FirebaseReportAgent>();
    // The agent is set up before it enters the list, so no other thread can reach it half ready.
    agent->InitWithInfo(info);
    AddAgent(agent);
  }
  // This must follow the loop, because keys go only to agents that are already in the list.
  SetStandardKeys();
}

void CrashReportAgentManager::UnregisterExceptionHandler() {
  for (const auto& agent : AllAgents()) agent->UnregisterExceptionHandler();
}

void CrashReportAgentManager::SetCustomKey(const std::string& key, const std::string& value) {
  for (const auto& agent : AllAgents()) agent->SetCustomKey(key, value);
}

void CrashReportAgentManager::SetUserId(const std::string& userId) {
  for (const auto& agent : AllAgents()) agent->SetUserId(userId);
}

void CrashReportAgentManager::PrintLog(const std::string& message) {
  for (const auto& agent : AllAgents()) agent->PrintLog(message);
}

void CrashReportAgentManager::PrintLog(const std::string& format, const std::vector<Engine::Value>& args) {
  // Without arguments the text is not treated as a format, so a message that contains "{0}" or a
  // lone brace passes unchanged.
  PrintLog(args.empty() ? format : Engine::FormatValues(format, args));
}

void CrashReportAgentManager::ReportException(const std::exception& error, const std::string& title) {
  for (const auto& agent : AllAgents()) agent->ReportException(error, title);
}

void CrashReportAgentManager::ReportException(const std::string& name, const std::string& message,
                                              std::optional<std::string> stackTrace) {
  // The stack is taken once, before the loop, so all agents get the same one. Only a missing stack
  // is replaced: an empty string counts as given.
  if (!stackTrace) stackTrace = Engine::CallStack::Here(1).Text();
  for (const auto& agent : AllAgents()) agent->ReportException(name, message, *stackTrace);
}

CrashReportAgentManager::CustomException CrashReportAgentManager::GetLuaException(std::string_view message) {
  // The callback runs before the text is split. Nothing is sent to the agents at this point; the
  // caller gets the exception back.
  ReportExceptionCallback();
  return CustomException(message);
}
