/*
 * Gathers figures on frames, input, network traffic and errors while the statistic is open.
 * UpdateTime drives it: each counted frame goes to the statistic of the current target frame rate,
 * and a report is made when that one has enough play. Pauses, requests, tables and log lines come
 * in through calls of their own between the frames and are dropped while the statistic is closed.
 * There is one instance, made on first use, and making it also starts the log listener and the
 * device's memory readings.
 */
#include "telemetry/ProfileMgr.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>

#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Log.h"
#include "engine/device/Screen.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"
#include "telemetry/AndroidDeviceInfo.h"

using Engine::Clock;
using Engine::Input;

namespace {

std::unique_ptr<ProfileMgr>& TheProfileMgr() {
  struct Single {
    std::unique_ptr<ProfileMgr> instance;
  };
  return Engine::FreshState<Single>().instance;
}

}  // namespace

// A half goes to the even side: 2.5 gives 2, and 3.5 gives 4.
int32_t ProfileMgr::Nearest(float value) {
  return Engine::ToInteger(Engine::RoundHalfEven(value));
}

ProfileMgr& ProfileMgr::GetInstance() {
  auto& instance = TheProfileMgr();
  if (!instance) instance.reset(new ProfileMgr());
  return *instance;
}

ProfileMgr::ProfileMgr() {
  reportInfo.perf_common.totalMem = Engine::Device::current.memorySize;
  Engine::Log::AddMainListener([](const Engine::LogLine& line) {
    // Looks the instance up for each line instead of holding a pointer, because the listener may
    // outlive it. Lines logged during construction find none yet and are passed over.
    if (TheProfileMgr()) TheProfileMgr()->Hear(line);
  });
  AndroidDeviceInfo::RegisterTempEvent();
  AndroidDeviceInfo::StartGetPssThread();
  // The counters as they stand now are the base, so earlier traffic isn't counted.
  lastRxBytes = AndroidDeviceInfo::GetRxBytes();
  lastTxBytes = AndroidDeviceInfo::GetTxBytes();
}

void ProfileMgr::Hear(const Engine::LogLine& line) {
  if (!isStart) return;
  if (line.type == Engine::LogType::Exception) ++reportInfo.crash.cnt;
  if (line.type == Engine::LogType::Error) ++reportInfo.other.errCnt;
}

int32_t ProfileMgr::GetMemKB() const {
  return AndroidDeviceInfo::GetPSS();
}

float ProfileMgr::GetTemperature() const {
  return AndroidDeviceInfo::GetCPUTemp();
}

// The model and the screen size are read at the time of this call, along with the level.
void ProfileMgr::SetDeviceLv(int32_t level) {
  deviceLv = level;
  reportInfo.client.deviceLv = level;
  reportInfo.client.ModelName = Engine::Device::current.model;
  reportInfo.client.screenW = Engine::Screen::current.width;
  reportInfo.client.screenH = Engine::Screen::current.height;
}

// ---- Frames ----

void ProfileMgr::UpdateTime(float seconds) {
  constexpr float kShortest = 0.00001f;
  // Comes before the other checks, so the frames to skip are used up even while the statistic is
  // closed or paused.
  if (ignoreFrameCount >= 1) {
    --ignoreFrameCount;
    return;
  }
  if (!isStart || isPause || seconds <= kShortest) return;
  NotePower(seconds);
  NoteInput(seconds);
  NoteNetwork();
  Performance_Stator& stator = CurrentStator();
  stator.Add(seconds);
  // The time in the background goes to the statistic of the first counted frame afterwards, and
  // the exchange sets it to zero so that it is added once.
  stator.bgTime += std::exchange(backgroundDuration, 0.0f);
  if (stator.duration >= maxReportDuration) Report(stator);
}

Performance_Stator& ProfileMgr::CurrentStator() {
  const int32_t rate = Clock::TargetFrameRate();
  // A rate's first use creates its statistic. When the rate changes, the former one keeps its
  // partial time and goes on when that rate returns.
  Performance_Stator& stator = StatorDic[rate];
  stator.TargetFrameRate = rate;
  return stator;
}

// The state is 2 after any five seconds, whatever the battery does; the readers of the reports expect that.
void ProfileMgr::NotePower(float seconds) {
  constexpr float lowPowerCheckDuration = 5;
  lowPowerCheckTime += seconds;
  if (lowPowerCheckTime <= lowPowerCheckDuration) return;
  lowPowerCheckTime = 0;
  lowPowerState = std::max(lowPowerState, 2);
}

void ProfileMgr::NoteInput(float seconds) {
  const bool isTouched = !Input::Touches().empty();
  if (isTouched || Input::ButtonWentDown(0) || Input::IsButtonHeld(0)) lastOperaTime = Clock::UnscaledTime();
  // Just what exceeds the threshold is added: with one second, four seconds without input add
  // about three.
  if (Clock::UnscaledTime() - lastOperaTime >= noOperaDuration) NoOperaTime += seconds;

  // Unlike the time above, this one is reset by touches alone, not by a mouse button.
  noOperationDuration = isTouched ? 0 : noOperationDuration + seconds;
  isInNoOperaStatus = noOperationDuration >= NoOperaDurationLimit;
}

void ProfileMgr::NoteNetwork() {
  const Engine::Reachability network = Engine::Application::current.reachability;
  if (network == Engine::Reachability::MobileData) ++carrierConnectTime;
  if (network == Engine::Reachability::LocalNetwork) ++wifiConnectTime;
}

// What passes while the game is in the background counts for nothing but the time.
void ProfileMgr::OnApplicationPause(bool isPaused) {
  if (!isStart) return;
  const int64_t received = AndroidDeviceInfo::GetRxBytes();
  const int64_t sent = AndroidDeviceInfo::GetTxBytes();
  if (isPaused) {
    // Adds up the traffic of the play period that ends. With a base of 1000 and a counter of 1500
    // this adds 500; if the counter is at 1800 on return, that becomes the new base and the 300
    // between are left out.
    recordRxBytes += received - lastRxBytes;
    recordTxBytes += sent - lastTxBytes;
    lastPauseTime = Clock::RealTime();
  } else if (isInBackGround) {
    // Reached only after a pause was seen, so a return without one adds no time.
    backgroundDuration += Clock::RealTime() - lastPauseTime;
  }
  lastRxBytes = received;
  lastTxBytes = sent;
  isInBackGround = isPaused;
  ignoreFrameCount = maxIgnoreFrameCount;
}

// ---- Requests and tables ----

void ProfileMgr::AddProtoData(std::string_view command, float delay, bool isTimeOut) {
  if (!isStart) return;
  ProtoData& data = protoDic[command];
  ++data.SendRecvCount;
  if (isTimeOut) {
    ++data.isTimeOut;
    // A request without an answer counts with the average so far, which keeps the average steady:
    // after 100 and 200 the total is 300 and the average 150, and a timeout makes it 450 over
    // three. Before any answer it adds 0.
    data.totalDelay += static_cast<float>(data.ack);
    return;
  }
  data.totalDelay += delay;
  data.ack = Engine::ToInteger(std::floor(data.totalDelay / static_cast<float>(data.SendRecvCount)));

  const int32_t whole = Nearest(delay);
  if (totalProtoCount == 0) {
    // The first delay fills the whole window, so the average is meaningful at once and the divisor
    // can stay fixed.
    recentAckList.fill(whole);
    recentAvgAckTime = whole;
  } else {
    // Compared before this delay enters the average, so that a spike doesn't hide itself. With an
    // average of 80 and the default threshold, 180 counts.
    if (delay - static_cast<float>(recentAvgAckTime) >= Net_SpikeValue) ++netSpkieCount;
    // The running count wraps around the thirty places, so each new delay replaces the oldest.
    recentAckList[totalProtoCount % recentAckList.size()] = whole;
    const int64_t sum = std::accumulate(recentAckList.begin(), recentAckList.end(), int64_t{0});
    recentAvgAckTime = static_cast<int32_t>(sum / static_cast<int64_t>(recentAckList.size()));
  }
  totalProtoAckTime += delay;
  ++totalProtoCount;
}

void ProfileMgr::RecordNetMsgInfo(int32_t, std::string_view name, int64_t length) {
  if (!isStart || length == 0) return;
  // Tables share the dictionary with requests, so one name used for both has a single entry with
  // separate counts.
  ProtoData& data = protoDic[name];
  ++data.count;
  data.size += static_cast<int32_t>(length);
}
