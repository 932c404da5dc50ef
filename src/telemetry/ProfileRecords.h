#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

// The reports of the measurements. They go out as JSON with these very names in this order.

// Which report this is.
struct VersionInfo {
  int32_t reportVersion = 0;
  int32_t protoVer = 0;
  int32_t index = 0;    // reports in this run, from 1
  int64_t utcTime = 0;  // of the first of them, in ticks

  static void Describe(Engine::TypeInfo<VersionInfo>& type);
};

// On what device the game runs.
struct ClientInfo {
  std::string ModelName;
  int32_t screenW = 0;
  int32_t screenH = 0;
  int32_t deviceLv = 0;
  std::optional<std::string> mapType;

  static void Describe(Engine::TypeInfo<ClientInfo>& type);
};

// Memory in megabytes, times in seconds.
struct PerformanceData_Common {
  float mem = 0;
  int32_t totalMem = 0;
  int32_t luaMem = 0;
  int32_t MonoUseSize = 0;
  int32_t MonoAllSize = 0;
  int32_t EngineUseSize = 0;
  int32_t EngineAllSize = 0;
  float temperature = 0;
  int32_t errCode = 0;  // 2 when nobody has touched the game for long
  int32_t reloadCount = 0;
  int32_t maxReqQueueCount = 0;
  int32_t noOperaTime = 0;
  int32_t bgTime = 0;
  int32_t BatteryVal = 0;
  int32_t BatteryStatus = 0;
  int32_t LowPowerEnabled = 0;

  static void Describe(Engine::TypeInfo<PerformanceData_Common>& type);
};

// The frame rate: what it should be, its average and variation, and how many frames took too long.
struct PerformanceData {
  int32_t targetFrame = 0;
  int32_t refreshRate = 0;
  float fpsAvg = 0;
  float fpsVar = 0;
  int32_t spikeSmall = 0;
  int32_t spikeLarge = 0;
  int32_t spikeSmall_UWA = 0;
  int32_t spikeLarge_UWA = 0;

  static void Describe(Engine::TypeInfo<PerformanceData>& type);
};

// How the connection was.
struct NetData {
  int32_t wifiRate = 0;  // Wi-Fi's percentage of the frames with a network
  int32_t ackAvg = 0;    // milliseconds
  int32_t spikeCnt = 0;
  int32_t inFlow = 0;  // bytes
  int32_t outFlow = 0;

  static void Describe(Engine::TypeInfo<NetData>& type);
};

// How many exceptions there were.
struct CrashData {
  int32_t cnt = 0;

  static void Describe(Engine::TypeInfo<CrashData>& type);
};

// How many errors were logged.
struct OtherData {
  int32_t errCnt = 0;

  static void Describe(Engine::TypeInfo<OtherData>& type);
};

// The report on how the game runs.
struct ProfileInfo {
  VersionInfo version;
  ClientInfo client;
  PerformanceData_Common perf_common;
  PerformanceData perf;
  NetData net;
  CrashData crash;
  OtherData other;

  static void Describe(Engine::TypeInfo<ProfileInfo>& type);
};

// The requests of one command, or the versions of one table.
struct ProtoData {
  std::string cmd;
  int32_t ack = 0;  // milliseconds on average
  int32_t isTimeOut = 0;
  int32_t count = 0;
  int32_t size = 0;  // bytes

  int32_t SendRecvCount = 0;  // answers and time-outs; these two are not sent
  float totalDelay = 0;

  static void Describe(Engine::TypeInfo<ProtoData>& type);
};

// The report on requests and tables.
struct ProtoPkgInfo {
  VersionInfo version;
  ClientInfo client;
  std::vector<ProtoData> proto;

  static void Describe(Engine::TypeInfo<ProtoPkgInfo>& type);
};

// How long the start has taken.
struct LoadingData {
  int32_t deviceLv = 0;
  int32_t launchTime = 0;
  int32_t loadingTime = 0;  // milliseconds

  static void Describe(Engine::TypeInfo<LoadingData>& type);
};

// The report on the start.
struct LoadingInfo {
  VersionInfo version;
  LoadingData startInfo;

  static void Describe(Engine::TypeInfo<LoadingInfo>& type);
};
