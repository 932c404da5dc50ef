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
  type.State<&MVUtil::onRecordView>("onRecordView")
      .Method<&Write<LogType::Log>>("Log")
      .Method<&Write<LogType::Warning>>("LogWarning")
      .Method<&Write<LogType::Error>>("LogError")
      .Method<[](bool, const Engine::Value&) {}>("Assert")
      .Defaults(nullptr);

  using TextKind = void(std::string_view, std::string_view, std::string_view, bool, bool);
  type.Method<&LogUtil::OperateLog>("OperateLog")
      .Method<Engine::Pick<TextKind>(&LogManager::CBLog)>("CBLog")
      .Method<[](int32_t process, bool success, int32_t step) { LogManager::CBLogProcess(process, success, step); }>(
          "CBLogProcess")
      .Method<[](bool isImmediate) { LogManager::ForceSendImmediately = isImmediate; }>("SetCBLogSendImmediately")
      .Method<&Log4NetManager::LogSDKException>("ReportSDKException")
      .Method<[](const std::string& line) { CrashReportAgentManager::PrintLog(line); }>("BuglyLog")
      .Method<[] { CrashReportAgentManager::SetCustomKey("Language", LoginModel::GetCurLanguageString()); }>(
          "BuglyInitParam")
      .Method<[](const std::string& window, const std::string& function) { onRecordView(window, function); }>(
          "RecordView")
      .Method<[] {}>("DumpFontTexture");

  type.Method<&StatisticFuncTime>("StatisticFuncTime")
      .Method<&GetFunc2TimeDic>("GetFunc2TimeDic")
      .Method<&PrintStatisticFuncTime>("PrintStatisticFuncTime");
}
