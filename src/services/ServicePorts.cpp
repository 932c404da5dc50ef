/*
 * Passes the calls of three ports on to the services that answer them. The ports keep nothing
 * themselves, so state and threading are matters of the services behind them.
 */
#include "services/ServicePorts.h"

#include "services/device/AndroidSetting.h"
#include "services/device/MVCountryCode.h"
#include "services/reports/CrashReportAgentManager.h"
#include "services/reports/CrashReportManager.h"
#include "services/reports/FirebaseUtil.h"
#include "services/reports/StatAdjust.h"

namespace Services {

// This call goes to CrashReportManager, while the other calls of the port go to
// CrashReportAgentManager.
void CrashPort::AddException(const std::exception& error) {
  CrashReportManager::AddException(error);
}

void CrashPort::PrintLog(std::string_view line) {
  CrashReportAgentManager::PrintLog(std::string(line));
}

void CrashPort::UnregisterExceptionHandler() {
  CrashReportAgentManager::UnregisterExceptionHandler();
}

void CrashPort::ReportException(const std::exception& error, std::string_view title) {
  CrashReportAgentManager::ReportException(error, std::string(title));
}

// A missing stack is passed on as an empty optional, which the receiver can tell from an empty
// text.
void CrashPort::ReportException(std::string_view title, std::string_view message, std::optional<std::string> stack) {
  CrashReportAgentManager::ReportException(std::string(title), std::string(message), std::move(stack));
}

std::string IdentityPort::GetIdfa() {
  return AndroidSetting::GetIdfa();
}

// An empty optional from the service reaches the caller unchanged, here and in the two methods
// below.
std::optional<std::string> TextsPort::GetCountryCode() {
  return MVCountryCode::GetCountryCode();
}

std::optional<std::string> TextsPort::GetAdjustDid() {
  return StatAdjust::GetAdjustDid();
}

std::optional<std::string> TextsPort::GetFirebaseId() {
  return FirebaseUtil::GetFirebaseId();
}

}  // namespace Services
