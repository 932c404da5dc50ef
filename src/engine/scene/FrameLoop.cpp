#include "engine/scene/FrameLoop.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "engine/device/ApplicationControl.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Guarded.h"
#include "engine/device/InputControl.h"
#include "engine/device/WorkControl.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/HookRunner.h"
#include "engine/scene/NamedCalls.h"
#include "engine/scene/RoutineRunner.h"

namespace Engine {
namespace {

std::array<std::vector<void (*)()>, static_cast<size_t>(FrameStage::Drawing) + 1> added;
std::vector<bool> pauses;  // that were not told yet
bool hasToldQuit = false;

void RunAdded(FrameStage stage) {
  const std::vector<void (*)()>& functions = added[static_cast<size_t>(stage)];
  for (size_t i = 0; i < functions.size(); ++i) Guarded(functions[i]);
}

void TellPausesAndQuit() {
  for (const bool paused : std::exchange(pauses, {})) HookRunner::RunPaused(paused);
  if (ApplicationControl::HasQuit() && !std::exchange(hasToldQuit, true)) HookRunner::Run(Hook::Quitting);
}

// Everything after the clocks.
void RunStages() {
  WorkControl::BeginFrame();
  TellPausesAndQuit();
  InputControl::BeginFrame();
  RunAdded(FrameStage::Input);
  WorkControl::RunPosted();

  HookRunner::RunStarts();
  while (ClockControl::BeginFixedStep()) HookRunner::Run(Hook::FixedStep);
  HookRunner::RunStarts();
  HookRunner::Run(Hook::Frame);

  NamedCalls::RunDue();
  RoutineRunner::RunDue();
  RunAdded(FrameStage::Motion);
  HookRunner::Run(Hook::LateFrame);
  RunAdded(FrameStage::LateMotion);

  RunAdded(FrameStage::Layout);
  HookRunner::Run(Hook::Gui);
  RunAdded(FrameStage::Drawing);
  RoutineRunner::RunFrameEnd();
  Destruction::Run();
}

}  // namespace

void FrameLoop::Add(FrameStage stage, void (*function)()) {
  std::vector<void (*)()>& functions = added[static_cast<size_t>(stage)];
  if (std::ranges::find(functions, function) == functions.end()) functions.push_back(function);
}

void FrameLoop::Run() {
  ClockControl::BeginLiveFrame();
  RunStages();
}

void FrameLoop::Run(double delta, double unscaledDelta) {
  ClockControl::BeginFrame(delta, unscaledDelta);
  RunStages();
}

void FrameLoop::SetPaused(bool paused) {
  pauses.push_back(paused);
}

bool FrameLoop::HasEnded() {
  return hasToldQuit;
}

void FrameLoop::Reset() {
  pauses.clear();
  hasToldQuit = false;
}

}  // namespace Engine
