/*
 * Gathers frame statistics from the length of each frame. Performance_Stator::Add passes it to the
 * average, the histogram and the spike counter and sums up the duration, which ProfileMgr::Report
 * compares with its minimum.
 */
#include "telemetry/Stators.h"

#include <algorithm>

#include "engine/values/Numbers.h"

void FPS_Stator::Add(float seconds) {
  ++FPS_FrameCount;
  FPS_TotalTime += seconds;
  averageFPS = static_cast<float>(FPS_FrameCount) / FPS_TotalTime;
}

void FPSVar_Stator::Add(float seconds) {
  const int32_t last = static_cast<int32_t>(allFrameRate.size()) - 1;
  // The clamp keeps the index inside the array: a frame of 5 ms has rate 200 and lands in bucket
  // 99.
  ++allFrameRate[std::clamp(Engine::ToInteger(1 / seconds), 0, last)];
}

// Weighs each bucket by its frames. One frame at 30 and one at 60 have the mean 45 and the
// variance 225.
float FPSVar_Stator::Variance() const {
  double frames = 0, sum = 0;
  for (size_t rate = 0; rate < allFrameRate.size(); ++rate) {
    frames += allFrameRate[rate];
    sum += static_cast<double>(rate) * allFrameRate[rate];
  }
  if (frames == 0) return 0;
  const double mean = sum / frames;
  double squares = 0;
  for (size_t rate = 0; rate < allFrameRate.size(); ++rate) {
    const double distance = mean - static_cast<double>(rate);
    squares += allFrameRate[rate] * distance * distance;
  }
  return static_cast<float>(squares / frames);
}

void Spike_Stator::Add(float seconds) {
  const float milliseconds = seconds * 1000;
  if (milliseconds == 0) return;
  // The first frame fills all three slots, so that the average is never zero, and isn't judged
  // itself.
  if (Spike_StatisticCount_UWA == 0) {
    recentFrameList_UWA.fill(milliseconds);
    Spike_StatisticCount_UWA = 1;
    return;
  }
  const Kind kind = KindOf(milliseconds);
  if (kind == Large) ++spikeLargeCount_UWA;
  if (kind == Small) ++spikeSmallCount_UWA;
  if (kind != None) Step(kind);
  Step(None);
  // Stored only after KindOf, which must compare the frame with earlier ones.
  recentFrameList_UWA[Spike_StatisticCount_UWA % recentFrameList_UWA.size()] = milliseconds;
  ++Spike_StatisticCount_UWA;
}

Spike_Stator::Kind Spike_Stator::KindOf(float milliseconds) const {
  constexpr float kSmall = 83.3f, kLarge = 150, kTimesAsLong = 2;
  const float average = (recentFrameList_UWA[0] + recentFrameList_UWA[1] + recentFrameList_UWA[2]) / 3;
  // With an average of 50 ms, 90 is no spike, 100 is small and 160 is large.
  if (milliseconds / average < kTimesAsLong || milliseconds < kSmall) return None;
  return milliseconds >= kLarge ? Large : Small;
}

void Spike_Stator::Step(Kind kind) {
  constexpr int32_t kStepsOfWindow = 10;
  // Relies on the enum's order, None < Small < Large.
  curSpkieType = std::max(curSpkieType, kind);
  if (++curSpkieFrameCount < kStepsOfWindow) return;
  if (curSpkieType == Large) ++spikeLargeCount;
  if (curSpkieType == Small) ++spikeSmallCount;
  curSpkieFrameCount = 0;
  curSpkieType = None;
}

void Spike_Stator::Reset() {
  // A zero count makes the next frame fill the slots anew.
  spikeSmallCount = spikeLargeCount = spikeSmallCount_UWA = spikeLargeCount_UWA = Spike_StatisticCount_UWA = 0;
}

void Performance_Stator::Add(float seconds) {
  fps_stator.Add(seconds);
  var_stator.Add(seconds);
  spike_stator.Add(seconds);
  duration += seconds;
}

void Performance_Stator::Reset() {
  fps_stator.Reset();
  var_stator.Reset();
  spike_stator.Reset();
  bgTime = duration = 0;
}
