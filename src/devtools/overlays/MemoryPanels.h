#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The memory in use and the streams over the install packs, on a copy of the template "DPResPanel". While
// Const::PROFILE_REPORT is on, the End key or a touch with three fingers shows and hides it.
class MemoryDebugger final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MemoryDebugger>& type);
  static void CreateInstance();
  static void DestoryInstance();

  float MemRefreshInterval = 2;

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void Toggle();
  void Refresh();

  static inline Engine::Ref<MemoryDebugger> instance;

  bool showDebug = false;
  Engine::Ref<Engine::Node> DPResPanel, MemInfoText;
  float MemRefreshRemain = 0;
  int32_t PSS_mem = 0;  // the peak, in megabytes
  int32_t LstTouchCount = 0;
};

// The frame rate and the memory in use as two plain labels, while the switch that all of them share is on.
class ProfilerPanel final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ProfilerPanel>& type);
  static inline bool OpenProfile = false;

  float updateInterval = 0.2f;

  void OnStart() override { timeleft = updateInterval; }
  void OnFrame() override;
  void OnGui() override;

 private:
  void CountFrame(float seconds);

  float timeleft = 0;
  float accum = 0;  // the sum of the frames' rates
  int32_t frames = 0;
  std::string framerate, memory;
};
