/*
 * Gives the engine's type information the fields of each telemetry record, as a list of member
 * pointers per struct. ProfileReports.cpp fills these records and hands the finished ones to
 * Engine::ToJson, so the lists decide what a report contains and in what order. A member that a
 * struct has but its list lacks stays out of the report.
 */
#include "telemetry/ProfileRecords.h"

#include "engine/values/Fields.h"

void VersionInfo::Describe(Engine::TypeInfo<VersionInfo>& type) {
  using R = VersionInfo;
  Engine::DescribeFields<&R::reportVersion, &R::protoVer, &R::index, &R::utcTime>(type);
}

void ClientInfo::Describe(Engine::TypeInfo<ClientInfo>& type) {
  using R = ClientInfo;
  Engine::DescribeFields<&R::ModelName, &R::screenW, &R::screenH, &R::deviceLv, &R::mapType>(type);
}

void PerformanceData_Common::Describe(Engine::TypeInfo<PerformanceData_Common>& type) {
  using R = PerformanceData_Common;
  Engine::DescribeFields<&R::mem, &R::totalMem, &R::luaMem, &R::MonoUseSize, &R::MonoAllSize, &R::EngineUseSize,
                         &R::EngineAllSize, &R::temperature, &R::errCode, &R::reloadCount, &R::maxReqQueueCount,
                         &R::noOperaTime, &R::bgTime, &R::BatteryVal, &R::BatteryStatus, &R::LowPowerEnabled>(type);
}

void PerformanceData::Describe(Engine::TypeInfo<PerformanceData>& type) {
  using R = PerformanceData;
  Engine::DescribeFields<&R::targetFrame, &R::refreshRate, &R::fpsAvg, &R::fpsVar, &R::spikeSmall, &R::spikeLarge,
                         &R::spikeSmall_UWA, &R::spikeLarge_UWA>(type);
}

void NetData::Describe(Engine::TypeInfo<NetData>& type) {
  using R = NetData;
  Engine::DescribeFields<&R::wifiRate, &R::ackAvg, &R::spikeCnt, &R::inFlow, &R::outFlow>(type);
}

void CrashData::Describe(Engine::TypeInfo<CrashData>& type) {
  using R = CrashData;
  Engine::DescribeFields<&R::cnt>(type);
}

void OtherData::Describe(Engine::TypeInfo<OtherData>& type) {
  using R = OtherData;
  Engine::DescribeFields<&R::errCnt>(type);
}

// The seven parts are records with lists of their own, so a new measurement is added to the list
// of its part and not here.
void ProfileInfo::Describe(Engine::TypeInfo<ProfileInfo>& type) {
  using R = ProfileInfo;
  Engine::DescribeFields<&R::version, &R::client, &R::perf_common, &R::perf, &R::net, &R::crash, &R::other>(type);
}

// SendRecvCount is left out, yet ReportProtocol still tests it: an entry whose count is 0 goes out
// when SendRecvCount is not.
void ProtoData::Describe(Engine::TypeInfo<ProtoData>& type) {
  using R = ProtoData;
  Engine::DescribeFields<&R::cmd, &R::ack, &R::isTimeOut, &R::count, &R::size>(type);
}

void ProtoPkgInfo::Describe(Engine::TypeInfo<ProtoPkgInfo>& type) {
  using R = ProtoPkgInfo;
  Engine::DescribeFields<&R::version, &R::client, &R::proto>(type);
}

// Has deviceLv of its own because LoadingInfo, unlike the other two reports, carries no
// ClientInfo.
void LoadingData::Describe(Engine::TypeInfo<LoadingData>& type) {
  using R = LoadingData;
  Engine::DescribeFields<&R::deviceLv, &R::launchTime, &R::loadingTime>(type);
}

void LoadingInfo::Describe(Engine::TypeInfo<LoadingInfo>& type) {
  using R = LoadingInfo;
  Engine::DescribeFields<&R::version, &R::startInfo>(type);
}
