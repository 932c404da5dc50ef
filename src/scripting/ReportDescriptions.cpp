#include "core/account/LoginModel.h"
#include "core/clocks/FunctionTimes.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "scripting/MVUtil.h"
#include "services/reports/CrashReportAgentManager.h"
#include "telemetry/Log4NetManager.h"
#include "telemetry/LogManager.h"
#include "telemetry/LogUtil.h"

namespace {

template <Engine::LogType Type>
void Write(const Engine::Value& value) {
  Engine::Log::Write(Type, Engine::ToText(Engine::Clock::RealTime()) + ">" + value.Text());
}

}  // namespace

void MVUtil::DescribeReports(Engine::TypeInfo<MVUtil>& type) {
  using Engine::LogType;
  // Called with a window and a function for each MVUtil.RecordView.
  type.State<&MVUtil::onRecordView>("onRecordView")
      // Writes a line to the log, with the time before it.
      .Method<&Write<LogType::Log>>("Log")
      // Writes a warning to the log.
      .Method<&Write<LogType::Warning>>("LogWarning")
      // Writes an error to the log.
      .Method<&Write<LogType::Error>>("LogError")
      // Has no effect.
      .Method<[](bool, const Engine::Value&) {}>("Assert")
      .Defaults(nullptr);

  using TextKind = void(std::string_view, std::string_view, std::string_view, bool, bool);
  type.Method<&LogUtil::OperateLog>("OperateLog")
      .Method<Engine::Pick<TextKind>(&LogManager::CBLog)>("CBLog")
      // Reports how far a process such as a purchase has come (SDK_LOG_PROCESS): the step that was reached, or without
      // `success` the reason of the failure.
      .Method<[](int32_t process, bool success, int32_t step) { LogManager::CBLogProcess(process, success, step); }>(
          "CBLogProcess")
      // Whether all reports of CBLog are sent at once, as those with `isImmediate` are.
      .Method<[](bool isImmediate) { LogManager::ForceSendImmediately = isImmediate; }>("SetCBLogSendImmediately")
      .Method<&Log4NetManager::LogSDKException>("ReportSDKException")
      // Adds a line to the next crash report.
      .Method<[](const std::string& line) { CrashReportAgentManager::PrintLog(line); }>("BuglyLog")
      // Notes the language for crash reports.
      .Method<[] { CrashReportAgentManager::SetCustomKey("Language", LoginModel::GetCurLanguageString()); }>(
          "BuglyInitParam")
      // Calls `onRecordView` with a window and what is done in it.
      .Method<[](const std::string& window, const std::string& function) { onRecordView(window, function); }>(
          "RecordView")
      // Has no effect.
      .Method<[] {}>("DumpFontTexture");

  type.Method<&StatisticFuncTime>("StatisticFuncTime")
      .Method<&GetFunc2TimeDic>("GetFunc2TimeDic")
      .Method<&PrintStatisticFuncTime>("PrintStatisticFuncTime");
}
