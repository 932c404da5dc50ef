/*
 * Makes the telemetry classes known to the engine's type system, with the members that can be
 * reached by name. Each Describe fills the type information of one class, and DescribeTelemetry
 * adds the types to the registry. The names are given as strings apart from the C++ identifiers,
 * so renaming a member in C++ alone leaves its registered name as it was. The Describe functions
 * of the report records are in ProfileRecordDescriptions.cpp.
 */
#include "telemetry/module.h"

#include "engine/scene/Node.h"
#include "engine/values/Fields.h"
#include "engine/values/TextBuilder.h"
#include "telemetry/Log4NetManager.h"
#include "telemetry/LogManager.h"
#include "telemetry/LogUtil.h"
#include "telemetry/MonitorLogManager.h"
#include "telemetry/ProfileMgr.h"
#include "telemetry/UDPSender.h"

using Engine::Pick;

void LogManager::Describe(Engine::TypeInfo<LogManager>& type) {
  Engine::DescribeFields<&ForceSendImmediately, &m_manager>(type);
  // CBLog is overloaded, so Pick names the signature that is meant, and both overloads share one
  // registered name. Defaults belongs to the Method just before it and fills its last parameters:
  // for CBLog the last text and the two flags, for GetTmpLogFileName the time. It has to be given
  // here because C++ default arguments are not part of a function's type. The lambda adds a form
  // of CBLogProcess that takes three arguments.
  type.Property<&Instance>("Instance")
      .Method<&Init>("Init")
      .Method<&UnInit>("UnInit")
      .Method<Pick<void(CB_LOG_TYPE, std::string_view, std::string_view, bool, bool)>(&CBLog)>("CBLog")
      .Defaults("", false, false)
      .Method<Pick<void(std::string_view, std::string_view, std::string_view, bool, bool)>(&CBLog)>("CBLog")
      .Defaults("", false, false)
      .Method<&CBLogProcess>("CBLogProcess")
      .Method<[](int32_t process, bool success, int32_t step) { CBLogProcess(process, success, step); }>("CBLogProcess")
      .Method<&LogManager::AddCBLog>("AddCBLog")
      .Method<&LogManager::GenCBLogString>("GenCBLogString")
      .Method<&LogManager::InitCbLogCommonData>("InitCbLogCommonData")
      .Method<&LogManager::SaveLog>("SaveLog")
      .Method<&LogManager::GetTmpLogFileName>("GetTmpLogFileName")
      .Defaults(-1)
      .Method<&LogManager::FinishTmpLogFile>("FinishTmpLogFile")
      .Method<&LogManager::Sender>("Sender")
      .Method<&LogManager::ImmediateSender>("ImmediateSender")
      .Method<&LogManager::GenLogString>("GenLogString")
      .Method<&LogManager::AddDebugLog>("AddDebugLog")
      .Method<&LogManager::GetAllLog>("GetAllLog")
      .Method<&DebugLog>("DebugLog")
      .Method<&LocalLog>("LocalLog")
      .Method<&AddBuglyAgentTraceBack>("AddBuglyAgentTraceBack")
      .Method<&RemoveBuglyAgentTraceBack>("RemoveBuglyAgentTraceBack")
      .Method<&HandleBuglyTraceback>("HandleBuglyTraceback");
}

void CBTypeInfo::Describe(Engine::TypeInfo<CBTypeInfo>& type) {
  Engine::DescribeFields<&CBTypeInfo::Index, &CBTypeInfo::StrValue>(type);
}

void Log4NetManager::Describe(Engine::TypeInfo<Log4NetManager>& type) {
  // needReportUnhandled is read through load() and written through its setter, so it is registered
  // as a property with two functions and not as a plain field. The same setter is also there as a
  // method. The Defaults further down belong to CBLog4Net.
  type.Property<[] { return needReportUnhandled.load(); }, &SetNeedReportUnhandledStatus>("needReportUnhandled")
      .Method<&Init>("Init")
      .Method<&UnInit>("UnInit")
      .Method<&InitLogExceptionPrefix>("InitLogExceptionPrefix")
      .Method<&SendUnfinishedReport>("SendUnfinishedReport")
      .Method<&Handler>("Handler")
      .Method<&LogSDKException>("LogSDKException")
      .Method<&UpdateConf>("UpdateConf")
      .Method<&UpdateLog4NetConf>("UpdateLog4NetConf")
      .Method<&SetNeedReportUnhandledStatus>("SetNeedReportUnhandledStatus")
      .Method<&StringContains>("StringContains")
      .Method<&Debug>("Debug")
      .Method<&Info>("Info")
      .Method<&Warn>("Warn")
      .Method<&Error>("Error")
      .Method<&Fatal>("Fatal")
      .Method<&CBFatal>("CBFatal")
      .Method<&CBFatalOffline>("CBFatalOffline")
      .Method<&CBLog4Net>("CBLog4Net")
      .Defaults("", false, false)
      .Method<&GenCBLogString>("GenCBLogString")
      .Method<&InitCbLogCommonData>("InitCbLogCommonData")
      .Method<&GetCBRandomID>("GetCBRandomID")
      .Method<&GetCbTypeInfo>("GetCbTypeInfo")
      .Method<&AppendAsList>("AppendAsList");
}

void MonitorLogManager::Describe(Engine::TypeInfo<MonitorLogManager>& type) {
  type.Property<&Instance>("Instance").Method<&MonitorLogManager::Log>("Log");
}

void LogUtil::Describe(Engine::TypeInfo<LogUtil>& type) {
  type.Method<&OperateLog>("OperateLog");
}

void ProfileMgr::Describe(Engine::TypeInfo<ProfileMgr>& type) {
  using P = ProfileMgr;
  // These are settings and limits; running values such as reportIndex or startReportTime are left
  // out. Report reads minReportDuration and SendCbLog reads useLog4 at each call, so a change
  // counts from the next report on.
  Engine::DescribeFields<&P::reportVersion, &P::minReportDuration, &P::maxReportDuration, &P::Spkie_SmallSpkieValue,
                         &P::Spkie_LargeSpkieValue, &P::Net_SpikeValue, &P::MediumDeviceFrameLimit,
                         &P::NoOperaFrameRate, &P::NoOperaDurationLimit, &P::noOperaDuration, &P::maxIgnoreFrameCount,
                         &P::useLog4, &P::LoadingStartTime>(type);
  // GetInstance returns a reference, and the lambda turns it into a pointer. Report and its Fill
  // steps are not registered, since they depend on their order. ReportLoadTime already calls
  // ReportSystemInfo, so calling both sends the device record twice.
  type.Method<[] { return &GetInstance(); }>("GetInstance")
      .Method<&P::OpenStatistic>("OpenStatistic")
      .Method<&P::PauseStatistic>("PauseStatistic")
      .Method<&P::UpdateTime>("UpdateTime")
      .Method<&P::OnApplicationPause>("OnApplicationPause")
      .Method<&P::AddProtoData>("AddProtoData")
      .Method<&P::RecordNetMsgInfo>("RecordNetMsgInfo")
      .Method<&P::SetDeviceLv>("SetDeviceLv")
      .Method<&P::SetMapType>("SetMapType")
      .Method<&P::SetIsDownLoadRes>("SetIsDownLoadRes")
      .Method<&P::SetLoadStartTime>("SetLoadStartTime")
      .Method<&P::SetLoadEndTime>("SetLoadEndTime")
      .Method<&P::ReportLoadTime>("ReportLoadTime")
      .Method<&P::ReportSystemInfo>("ReportSystemInfo")
      .Method<&P::OnReload>("OnReload")
      .Method<&P::GetMemKB>("GetMemKB")
      .Method<&P::GetTemperature>("GetTemperature")
      .Method<&P::GetNoOperaDuration>("GetNoOperaDuration");
}

void UDPSenderHelper::Describe(Engine::TypeInfo<UDPSenderHelper>& type) {
  // Only the base class is named: OnFrame overrides a virtual method, so the frame update needs no
  // entry here.
  type.Base<Engine::Component>();
}

void DescribeTelemetry(Engine::ClassRegistry& registry) {
  registry.Add<LogManager>();
  // The types that the registered methods take as parameters are added as well, such as this one
  // for CBLog and LOG4Net_CB_TYPE for CBLog4Net.
  registry.Add<CB_LOG_TYPE>();
  registry.Add<LOG_TYPE>();
  registry.Add<SDK_LOG_PROCESS>();
  registry.Add<Log4NetManager>();
  registry.Add<LOG4Net_CB_TYPE>();
  registry.Add<CBTypeInfo>();
  registry.Add<MonitorLogManager>();
  registry.Add<MonitorLogType>();
  registry.Add<LogUtil>();
  registry.Add<ProfileMgr>();
  // Of the records, only the three that are sent as whole reports are added here; their parts are
  // not.
  registry.Add<ProfileInfo>();
  registry.Add<ProtoPkgInfo>();
  registry.Add<LoadingInfo>();
  // UDPSender itself is not registered, just the component that drives it.
  registry.Add<UDPSenderHelper>();
}
