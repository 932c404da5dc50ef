// What the measurements send: the report of a play period with its protocol statistics, and once the device itself.

#include <cmath>
#include <utility>

#include "core/device/DeviceTexts.h"
#include "core/json/JsonText.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/values/DateTime.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"
#include "engine/values/RecordJson.h"
#include "telemetry/AndroidDeviceInfo.h"
#include "telemetry/BehaviourRecords.h"
#include "telemetry/Log4NetManager.h"
#include "telemetry/LogManager.h"
#include "telemetry/ProfileMgr.h"
#include "telemetry/ServerLog.h"

using Engine::Device;

namespace {

// ReportProtocol starts a new record after this many entries: 120 active commands go out as
// records of 50, 50 and 20.
constexpr size_t kMostInARecord = 50;

// Rounds down, unlike Nearest, so a second counts only once it is complete: 59.9 gives 59.
int32_t WholeBelow(float value) {
  return Engine::ToInteger(std::floor(value));
}
// Divides before it narrows, so sizes of more than 2^31 bytes still fit: 3221225472 bytes give
// 3072. The remainder is dropped.
int32_t Megabytes(int64_t bytes) {
  return static_cast<int32_t>(bytes / (1 << 20));
}

// 0 and 1 for pointers of 4 and 8 bytes.
int32_t PointerKind(int32_t size) {
  // An unexpected size comes back negated, so 16 gives -16 and can't be taken for one of the two
  // kinds.
  return size == 4 ? 0 : size == 8 ? 1 : -size;
}

}  // namespace

// ---- A play period ----

void ProfileMgr::Report(Performance_Stator& stator) {
  // Too short a period is dropped, but only the frame statistics are cleared. The protocol,
  // network, crash and error counts are kept and go into the next report that is sent.
  if (stator.duration < minReportDuration) return stator.Reset();
  // The version comes first because ReportProtocol copies it, and Reset comes last because it
  // clears the counts that the steps before it read.
  FillVersion();
  FillPerformance(stator);
  FillCommon(stator);
  FillNet();
  SendCbLog(e_SendDataType::PerformaceData, Engine::ToJson(reportInfo));
  ReportProtocol();
  Reset(stator);
}

void ProfileMgr::FillVersion() {
  // Set once and then kept, so all reports of a run share this time and differ by their index.
  if (startReportTime == 0) startReportTime = Engine::DateTime::UtcNow().Ticks();
  // The index is raised before use, so the first report has 1. The protocol records of the same
  // period reuse it.
  reportInfo.version = {reportVersion, 1, ++reportIndex, startReportTime};
}

void ProfileMgr::FillPerformance(const Performance_Stator& stator) {
  const Spike_Stator& spikes = stator.spike_stator;
  reportInfo.perf = {stator.TargetFrameRate,       Nearest(Engine::Screen::current.refreshRate),
                     stator.fps_stator.averageFPS, stator.var_stator.Variance(),
                     spikes.spikeSmallCount,       spikes.spikeLargeCount,
                     spikes.spikeSmallCount_UWA,   spikes.spikeLargeCount_UWA};
}

void ProfileMgr::FillCommon(const Performance_Stator& stator) {
  const Engine::MemoryUse memory = Engine::MemoryUse::Read();
  PerformanceData_Common& common = reportInfo.perf_common;
  // Divides as float to keep the fraction: 1536 KB give 1.5.
  common.mem = static_cast<float>(GetMemKB()) / 1024;
  common.luaMem = LuaManager::GetLuaMem() / 1024;
  common.MonoUseSize = Megabytes(memory.heapUsed);
  common.MonoAllSize = Megabytes(memory.heapSize);
  common.EngineUseSize = Megabytes(memory.allocated);
  common.EngineAllSize = Megabytes(memory.reserved);
  common.temperature = GetTemperature();
  common.errCode = isInNoOperaStatus ? 2 : 0;
  common.reloadCount = reloadCount;
  // Reading clears the maximum, so it must be read just once per report; a second call would find
  // only what came after the first.
  common.maxReqQueueCount = ServerLog::Current().GetAndClearMaxCount();
  common.noOperaTime = WholeBelow(NoOperaTime);
  common.bgTime = WholeBelow(stator.bgTime);
  common.BatteryVal = WholeBelow(Device::current.batteryLevel * 100);
  common.BatteryStatus = static_cast<int32_t>(Device::current.batteryStatus);
  common.LowPowerEnabled = lowPowerState;
}

void ProfileMgr::FillNet() {
  const int64_t received = AndroidDeviceInfo::GetRxBytes();
  const int64_t sent = AndroidDeviceInfo::GetTxBytes();
  const int32_t frames = wifiConnectTime + carrierConnectTime;
  NetData& net = reportInfo.net;
  // Without a counted frame the rate is 100, which also avoids a division by zero. 30 frames on
  // Wi-Fi and 10 on the carrier's network give 75.
  net.wifiRate = frames == 0 ? 100 : Nearest(static_cast<float>(wifiConnectTime) * 100 / static_cast<float>(frames));
  net.ackAvg = totalProtoCount == 0 ? 0 : Nearest(totalProtoAckTime / static_cast<float>(totalProtoCount));
  net.spikeCnt = netSpkieCount;
  // The traffic since the last report: the counter's reading now, plus the bytes put aside in
  // recordRxBytes, minus the last reading. With 5000, 300 and 4000 that is 1300. The exchange
  // zeroes the bytes put aside, so that they count once.
  net.inFlow = static_cast<int32_t>(received + std::exchange(recordRxBytes, 0) - lastRxBytes);
  net.outFlow = static_cast<int32_t>(sent + std::exchange(recordTxBytes, 0) - lastTxBytes);
  lastRxBytes = received;
  lastTxBytes = sent;
}

// Sends the commands in batches under the version and client of the performance report. It has to
// run before Reset, which blanks the entries.
void ProfileMgr::ReportProtocol() {
  ProtoPkgInfo record{reportInfo.version, reportInfo.client, {}};
  const auto send = [&] {
    SendCbLog(e_SendDataType::ProtoData, Engine::ToJson(record));
    record.proto.clear();
  };
  for (auto& [name, data] : protoDic) {
    // Reset keeps the names in protoDic and zeroes their data, so commands that were idle in this
    // period are still there and are skipped.
    if (data.count == 0 && data.SendRecvCount == 0) continue;
    // The name is written again each time because Reset clears it with the rest of the entry.
    data.cmd = name;
    record.proto.push_back(data);
    if (record.proto.size() == kMostInARecord) send();
  }
  // Sends the remainder. After exactly 100 entries both batches have left and no empty record
  // follows.
  if (!record.proto.empty()) send();
}

// Clears what belongs to one period. The version, the client, the report index and the last
// traffic readings stay, since the next report builds on them.
void ProfileMgr::Reset(Performance_Stator& stator) {
  stator.Reset();
  reportInfo.crash = {};
  reportInfo.other = {};
  for (auto& [name, data] : protoDic) data = {};
  recentAvgAckTime = netSpkieCount = wifiConnectTime = carrierConnectTime = totalProtoCount = lowPowerState = 0;
  totalProtoAckTime = NoOperaTime = 0;
}

// ---- The start ----

void ProfileMgr::ReportLoadTime(float seconds) {
  if (!isStart || isPause) return;
  ReportSystemInfo();
  // During a resource download the device is still reported, but the loading time is not.
  if (isDownloadRes) return;
  // Index and time are 0 and reportIndex is not raised, so this report leaves no gap in the
  // numbering of the play periods. 12.3456 seconds become 12346 milliseconds.
  const LoadingInfo record{{reportVersion, 0, 0, 0}, {deviceLv, 0, Nearest(seconds * 1000)}};
  SendCbLog(e_SendDataType::LoadingInfo, Engine::ToJson(record));
}

// The names are numbers: this is the longest record, and each device sends it at every start.
void ProfileMgr::ReportSystemInfo() {
  const Device& device = Device::current;
  const auto flag = [](bool isThere) { return isThere ? "1" : "0"; };
  const std::pair<const char*, std::string> members[] = {
      {"-1", Engine::Application::current.engineVersion},
      {"deviceLv", std::to_string(deviceLv)},
      {"3", Engine::NameOf(device.otherTextureSizes)},
      {"4", flag(device.supportsInstancing)},
      {"5", flag(device.supportsComputeShaders)},
      {"8", device.model},
      {"10", std::to_string(device.memorySize)},
      {"11", std::to_string(device.processorFrequency)},
      {"12", device.processor},
      {"13", device.operatingSystem},
      {"15", device.graphicsName},
      {"16", flag(device.removesHiddenSurfaces)},
      {"17", device.graphicsApi},
      {"18", device.graphicsVersion},
      {"19", flag(device.supportsSparseTextures)},
      {"20", flag(device.supportsAstc4x4)},
      {"21", std::to_string(PointerKind(device.pointerSize))},
      {"22", GetTextureCopy()},
      {"23", GetCPU()},
  };
  std::string record = "{";
  AddJsonInt(record, "version", reportVersion);
  // The values in the table go out as strings, numbers and flags included; only the version is
  // added as an integer.
  for (const auto& [name, value] : members) AddJsonStringBetter(record, name, value);
  BehaviourRecords::End(record, {});
  SendCbLog(e_SendDataType::SystemInfo, record);
}

void ProfileMgr::SendCbLog(e_SendDataType kind, const std::string& json) const {
  // The kind's numeric value is the row, so the rows must follow the order of e_SendDataType, and
  // a new kind needs a row here. The first two rows are alike, so those kinds share a name.
  constexpr std::pair<const char*, LOG4Net_CB_TYPE> kKinds[] = {
      {"performancedata", LOG4Net_CB_TYPE::PERFORMANCEDATA},
      {"performancedata", LOG4Net_CB_TYPE::PERFORMANCEDATA},
      {"performanceStartInfo", LOG4Net_CB_TYPE::PERFORMANCESTARTINFO},
      {"systeminfo", LOG4Net_CB_TYPE::SYSTEMINFO},
  };
  const auto& [name, loggedKind] = kKinds[static_cast<size_t>(kind)];
  // A report takes one of the two ways, never both; the first identifies it by enum value, the
  // second by name.
  if (useLog4) {
    Log4NetManager::CBLog4Net(loggedKind, json);
  } else {
    LogManager::CBLog(std::string_view(name), json);
  }
}
