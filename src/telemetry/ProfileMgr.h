#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "telemetry/ProfileRecords.h"
#include "telemetry/Stators.h"

namespace Engine {
struct LogLine;
}  // namespace Engine

enum class e_SendDataType : int32_t { PerformaceData, ProtoData, LoadingInfo, SystemInfo };

// Measures how the game runs on the player's device: frames, memory, network, battery, errors. Nothing counts until the
// scripts open the statistic.
//
// Every target frame rate has a statistic of its own. When one has seen ten seconds of play, a report goes out,
// followed by those on the requests and tables since the last one. They travel as behaviour records.
class ProfileMgr {
 public:
  static constexpr int32_t ReceivePkg = 0;  // the one type of RecordNetMsgInfo

  // The only one.
  static ProfileMgr& GetInstance();

  // From now on it measures, or it doesn't.
  void OpenStatistic(bool isOpen) { isStart = isOpen; }
  // While it pauses, time doesn't count.
  void PauseStatistic(bool isPaused) { isPause = isPaused; }
  // The program calls it in each frame, with unscaled seconds.
  void UpdateTime(float seconds);
  void OnApplicationPause(bool isPaused);

  // An answer to a request, or none; the delay in milliseconds.
  void AddProtoData(std::string_view command, float delay, bool isTimeOut);
  void RecordNetMsgInfo(int32_t type, std::string_view name, int64_t length);  // a table that came

  // The level of the device, which reports name.
  void SetDeviceLv(int32_t level);
  // What the player sees now; reports name it.
  void SetMapType(const std::string& type) { reportInfo.client.mapType = type; }
  // With true the loading time isn't reported, because content was downloaded in it.
  void SetIsDownLoadRes(bool isDownloaded) { isDownloadRes = isDownloaded; }
  // When the loading began, in seconds since the program's start.
  void SetLoadStartTime(float time) { LoadingStartTime = time; }
  // Reports the time since SetLoadStartTime.
  void SetLoadEndTime(float time) { ReportLoadTime(time - LoadingStartTime); }
  // Reports how long the game took to load.
  void ReportLoadTime(float seconds);
  // Reports what the device is.
  void ReportSystemInfo();
  void OnReload() { ++reloadCount; }

  // Memory in use, in KB; 0 except on Android.
  int32_t GetMemKB() const;
  // Of the device, in degrees Celsius; 0 except on Android.
  float GetTemperature() const;
  // Seconds for which the player has not touched the screen.
  float GetNoOperaDuration() const { return noOperationDuration; }

  // The version of the reports' form.
  int32_t reportVersion = 800;
  // Less play than these seconds makes no report.
  float minReportDuration = 1;
  // Seconds of play after which a report goes out.
  float maxReportDuration = 10;
  // Kept for the scripts.
  int32_t Spkie_SmallSpkieValue = 10;
  // Kept for the scripts.
  int32_t Spkie_LargeSpkieValue = 15;
  // Kept for the scripts.
  int32_t MediumDeviceFrameLimit = 40;
  // Kept for the scripts.
  int32_t NoOperaFrameRate = 20;
  float Net_SpikeValue = 100;  // milliseconds above the average
  // Seconds without a touch after which the player counts as away; GetNoOperaDuration counts them.
  float NoOperaDurationLimit = 300;
  float noOperaDuration = 1;
  int32_t maxIgnoreFrameCount = 0;  // after a pause
  bool useLog4 = false;             // send by the loggers

  float LoadingStartTime = 0;

  static void Describe(Engine::TypeInfo<ProfileMgr>& type);

 private:
  ProfileMgr();
  static int32_t Nearest(float value);  // a half goes to the even neighbour
  void Hear(const Engine::LogLine& line);

  void NotePower(float seconds);
  void NoteInput(float seconds);
  void NoteNetwork();
  Performance_Stator& CurrentStator();

  void Report(Performance_Stator& stator);
  void FillVersion();
  void FillCommon(const Performance_Stator& stator);
  void FillPerformance(const Performance_Stator& stator);
  void FillNet();
  void ReportProtocol();
  void Reset(Performance_Stator& stator);
  void SendCbLog(e_SendDataType kind, const std::string& json) const;

  ProfileInfo reportInfo;
  int32_t deviceLv = 0;
  bool isStart = false;
  bool isPause = false;
  bool isDownloadRes = false;
  Engine::Dictionary<int32_t, Performance_Stator> StatorDic;
  int32_t reportIndex = 0;
  int64_t startReportTime = 0;
  int32_t reloadCount = 0;
  int32_t ignoreFrameCount = 0;

  // Seconds.
  float lastOperaTime = 0;
  float NoOperaTime = 0;
  float noOperationDuration = 0;
  bool isInNoOperaStatus = false;
  int32_t lowPowerState = 0;
  float lowPowerCheckTime = 0;
  bool isInBackGround = false;
  float lastPauseTime = 0;
  float backgroundDuration = 0;

  // Bytes: the counters as they stood when the current play period began, and the traffic of earlier periods.
  int64_t lastTxBytes = 0, lastRxBytes = 0;
  int64_t recordTxBytes = 0, recordRxBytes = 0;

  Engine::Dictionary<std::string, ProtoData> protoDic;
  int32_t wifiConnectTime = 0, carrierConnectTime = 0;  // frames
  float totalProtoAckTime = 0;
  int32_t totalProtoCount = 0;
  std::array<int32_t, 30> recentAckList{};
  int32_t recentAvgAckTime = 0;
  int32_t netSpkieCount = 0;
};
