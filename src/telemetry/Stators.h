#pragma once

#include <array>
#include <cstdint>

// The statistics of frames at one target frame rate. Each is fed with the length of every frame, in seconds.

class FPS_Stator {
 public:
  void Add(float seconds);
  void Reset() { *this = {}; }

  float averageFPS = -1;
  int32_t FPS_FrameCount = 0;
  float FPS_TotalTime = 0;
};

// How uneven the frame rate is: the variance over the rates of single frames.
class FPSVar_Stator {
 public:
  void Add(float seconds);
  float Variance() const;
  void Reset() { *this = {}; }

 private:
  // A histogram by integer frame rate; the last bucket also takes faster frames.
  std::array<int32_t, 100> allFrameRate{};
};

// Frames that take long in themselves and twice as long as the three before them. They are counted one by one, and by
// windows of ten steps of which the worst frame counts; a spike takes two steps of its window.
class Spike_Stator {
 public:
  void Add(float seconds);
  void Reset();  // the open window goes on

  int32_t spikeSmallCount = 0;
  int32_t spikeLargeCount = 0;
  int32_t spikeSmallCount_UWA = 0;
  int32_t spikeLargeCount_UWA = 0;

 private:
  enum Kind { None, Small, Large };
  Kind KindOf(float milliseconds) const;
  void Step(Kind kind);

  int32_t curSpkieFrameCount = 0;
  Kind curSpkieType = None;
  std::array<float, 3> recentFrameList_UWA{};  // in milliseconds
  int32_t Spike_StatisticCount_UWA = 0;
};

struct Performance_Stator {
  int32_t TargetFrameRate = 0;
  FPS_Stator fps_stator;
  FPSVar_Stator var_stator;
  Spike_Stator spike_stator;
  float bgTime = 0;    // seconds in the background
  float duration = 0;  // of the frames, in seconds

  void Add(float seconds);
  void Reset();
};
