/*
 * Runs two layers of clocks. The frame's times move when BeginFrame or BeginLiveFrame goes through
 * StartFrame, after which BeginFixedStep lets the fixed time catch up with the game time. Below
 * them lie the shared clocks, read at the moment of the call: a value set by hand wins over the
 * device's. Awake time is the clock without sleep less the finished pauses, and live frames are
 * measured by it.
 */
#include "engine/device/Clock.h"

#include <time.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <limits>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/device/ClockControl.h"
#include "engine/device/Screen.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

// A stall of 2 s at normal speed moves the game by only 1/3 s, which holds five steps of 0.063 s,
// or six with what was left over.
constexpr double kLongestFrame = 1.0 / 3;
constexpr double kShortestStep = 0.0001;
// Frames of a third of a step each must add up to a whole one.
constexpr double kRounding = 1e-7;
constexpr double kShortestSleep = 0.1;

struct FrameTimes {
  double time = 0;
  double delta = 0;
  double unscaledTime = 0;
  double unscaledDelta = 0;
  double fixedTime = 0;
  double fixedStep = 0.063;
  double sceneStart = 0;
  double liveFrameStart = 0;  // in awake time
  double knownSleep = 0;
  double scale = 1;
  int32_t targetFrameRate = -1;
};
FrameTimes& Frame() {
  return FreshState<FrameTimes>();
}

// The clocks as set by hand, or a sentinel for "use the device's"; workers read them too.
constexpr int64_t kLive = std::numeric_limits<int64_t>::min();
constexpr int32_t kOwnZone = std::numeric_limits<int32_t>::min();
struct SharedClocks {
  std::atomic<int32_t> frameNumber{0};
  std::atomic<double> realTime{-1};
  std::atomic<int64_t> utcMilliseconds{kLive};
  std::atomic<int32_t> utcOffset{kOwnZone};
  std::atomic<double> sleepByHand{0};

  std::mutex pauseMutex;
  std::optional<double> pausedAt;
  double pausedTime = 0;  // of all pauses that are over

  // The mutex and the atomics rule out assigning a fresh object, so the fields are put back one by
  // one. A new field needs its line here too.
  void ResetForTests() {
    sleepByHand = 0;
    pausedAt.reset();
    pausedTime = 0;
    frameNumber = 0;
    realTime = -1;
    utcMilliseconds = kLive;
    utcOffset = kOwnZone;
  }
};
SharedClocks& Shared() {
  return FreshState<SharedClocks>();
}

double Seconds(clockid_t clock) {
  timespec now;
  clock_gettime(clock, &now);
  return static_cast<double>(now.tv_sec) + now.tv_nsec * 1e-9;
}

// Only the second of these clocks counts while the device sleeps.
const double awakeStart = Seconds(CLOCK_MONOTONIC);
const double realStart = Seconds(CLOCK_BOOTTIME);

// Sleep also moves a real time set by hand, so that part is taken off again: Sleep(5) turns 100
// into 105, and 105 - 5 is still 100.
double TimeWithoutSleep() {
  const double byHand = Shared().realTime;
  return byHand >= 0 ? byHand - Shared().sleepByHand : Seconds(CLOCK_MONOTONIC) - awakeStart;
}

void StartFrame(double delta, double unscaledDelta) {
  ++Shared().frameNumber;
  Frame().delta = delta;
  Frame().time += delta;
  Frame().unscaledDelta = unscaledDelta;
  Frame().unscaledTime += unscaledDelta;
}

}  // namespace

int32_t Clock::FrameNumber() {
  return Shared().frameNumber;
}
float Clock::Time() {
  return static_cast<float>(Frame().time);
}
float Clock::Delta() {
  return static_cast<float>(Frame().delta);
}
float Clock::UnscaledTime() {
  return static_cast<float>(Frame().unscaledTime);
}
float Clock::UnscaledDelta() {
  return static_cast<float>(Frame().unscaledDelta);
}
float Clock::FixedTime() {
  return static_cast<float>(Frame().fixedTime);
}
float Clock::FixedStep() {
  return static_cast<float>(Frame().fixedStep);
}
// The lower limit keeps the step above 0, with which BeginFixedStep would return true for ever.
void Clock::SetFixedStep(float seconds) {
  // The step that was meant: 0.063, not the nearest single float, whose error would add up over the hours.
  Frame().fixedStep = std::max(kShortestStep, std::round(seconds * 1e7) / 1e7);
}
float Clock::TimeSinceSceneLoaded() {
  return static_cast<float>(Frame().time - Frame().sceneStart);
}
float Clock::RealTime() {
  return static_cast<float>(PreciseRealTime());
}
double Clock::PreciseTime() {
  return Frame().time;
}
double Clock::PreciseUnscaledTime() {
  return Frame().unscaledTime;
}
// A clock set by hand is moved by Sleep itself, so adding sleepByHand to it here would count the
// sleep twice.
double Clock::PreciseRealTime() {
  const double byHand = Shared().realTime;
  return byHand >= 0 ? byHand : Seconds(CLOCK_BOOTTIME) - realStart + Shared().sleepByHand;
}
// During a pause, pausedAt stands in for the current time. Paused at 10 and resumed at 14, the
// result stays 10, then goes on from 14 - 4. The lock keeps a worker from seeing a pause that has
// ended but is not yet in pausedTime.
double Clock::AwakeTime() {
  const std::lock_guard lock(Shared().pauseMutex);
  return Shared().pausedAt.value_or(TimeWithoutSleep()) - Shared().pausedTime;
}
float Clock::TimeScale() {
  return static_cast<float>(Frame().scale);
}
void Clock::SetTimeScale(float scale) {
  Frame().scale = std::max(0.0f, scale);
}
int32_t Clock::TargetFrameRate() {
  return Frame().targetFrameRate;
}
void Clock::SetTargetFrameRate(int32_t framesPerSecond) {
  Frame().targetFrameRate = framesPerSecond;
}

int64_t Clock::UtcMilliseconds() {
  const int64_t byHand = Shared().utcMilliseconds;
  if (byHand != kLive) return byHand;
  timespec now;
  clock_gettime(CLOCK_REALTIME, &now);
  return int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1000000 + std::llround(Shared().sleepByHand * 1000);
}

int32_t Clock::UtcOffsetSeconds(int64_t utcSeconds) {
  const int32_t byHand = Shared().utcOffset;
  if (byHand != kOwnZone) return byHand;
  const time_t moment = utcSeconds;
  tm local{};
  tzset();  // localtime_r alone keeps the zone in which the program started
  localtime_r(&moment, &local);
  return static_cast<int32_t>(local.tm_gmtoff);
}

void ClockControl::BeginFrame(double delta, double unscaledDelta) {
  StartFrame(delta, unscaledDelta);
  if (Shared().realTime >= 0) Shared().realTime = Shared().realTime + unscaledDelta;
  if (Shared().utcMilliseconds != kLive) Shared().utcMilliseconds += std::llround(unscaledDelta * 1000);
}

void ClockControl::BeginLiveFrame() {
  const double now = Clock::AwakeTime();
  const double passed = now - Frame().liveFrameStart;
  Frame().liveFrameStart = now;
  // The scale comes before the cap: at double speed a frame of 0.25 s gives 1/3 s of game time,
  // not 0.5.
  StartFrame(std::min(passed * Frame().scale, kLongestFrame), passed);
}

double ClockControl::ScaledLength(double step) {
  return std::min(std::max(step, kLongestFrame), step * Frame().scale);
}

void ClockControl::WaitForLiveFrame() {
  const double rate = Frame().targetFrameRate > 0 ? Frame().targetFrameRate : Screen::current.refreshRate;
  // Counted from the frame's start, so its work shortens the sleep: at 50 frames a second, 12 ms
  // of work leave 8 ms.
  const double left = Frame().liveFrameStart + 1 / rate - Clock::AwakeTime();
  if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(std::min(left, kLongestFrame)));
}

bool ClockControl::BeginFixedStep() {
  const double next = Frame().fixedTime + Frame().fixedStep;
  // At scale 0 no step begins, even when the game time still holds one.
  if (Frame().scale == 0 || next > Frame().time + kRounding) return false;
  Frame().fixedTime = next;
  return true;
}

double ClockControl::PreciseFixedStep() {
  return Frame().fixedStep;
}

void ClockControl::SceneLoaded() {
  Frame().sceneStart = Frame().time;
}

void ClockControl::SetPaused(bool isPaused) {
  const std::lock_guard lock(Shared().pauseMutex);
  std::optional<double>& pausedAt = Shared().pausedAt;
  // Without this a second pause would overwrite the moment of the first, and a second resume would
  // read an empty optional.
  if (isPaused == pausedAt.has_value()) return;
  if (isPaused) {
    pausedAt = TimeWithoutSleep();
  } else {
    Shared().pausedTime += TimeWithoutSleep() - *std::exchange(pausedAt, std::nullopt);
  }
}

bool ClockControl::HasSlept() {
  // Real time is read first. A delay between the two then makes the sleep seem shorter, never longer.
  const double realTime = Clock::PreciseRealTime();
  const double sleep = realTime - TimeWithoutSleep();
  // The mark rises even when the sleep is too short to report, so slow drift between the clocks
  // never adds up to one. Going from 0 to 0.05 and then 0.12, neither gap reaches 0.1.
  const double known = std::exchange(Frame().knownSleep, std::max(Frame().knownSleep, sleep));
  return sleep - known >= kShortestSleep;
}

// The device's clocks cannot be moved, so PreciseRealTime and UtcMilliseconds add sleepByHand when
// they read them. TimeWithoutSleep stays where it was, and HasSlept finds the difference.
void ClockControl::Sleep(double seconds) {
  if (Shared().realTime >= 0) Shared().realTime = Shared().realTime + seconds;
  if (Shared().utcMilliseconds != kLive) Shared().utcMilliseconds += std::llround(seconds * 1000);
  Shared().sleepByHand = Shared().sleepByHand + seconds;
}

void ClockControl::SetRealTime(std::optional<double> seconds) {
  Shared().realTime = seconds.value_or(-1);
}
void ClockControl::SetUtcMilliseconds(std::optional<int64_t> milliseconds) {
  Shared().utcMilliseconds = milliseconds.value_or(kLive);
}
void ClockControl::SetUtcOffsetSeconds(std::optional<int32_t> seconds) {
  Shared().utcOffset = seconds.value_or(kOwnZone);
}

}  // namespace Engine
