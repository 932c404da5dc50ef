/*
 * Runs a frame as a fixed row of stages, from pauses and input over the hooks, calls, routines and
 * animations to layout, drawing and destruction. Other modules put their functions into a table
 * with Set, and RunTasks calls them in their turn. Pause changes and new beginnings are only noted
 * when they happen, and dealt with at set places in the frame.
 */
#include "engine/scene/FrameLoop.h"

#include <array>
#include <utility>
#include <vector>

#include "engine/device/ApplicationControl.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Guarded.h"
#include "engine/device/InputControl.h"
#include "engine/device/Preferences.h"
#include "engine/device/SettingsFiles.h"
#include "engine/device/WorkControl.h"
#include "engine/scene/Destruction.h"
#include "engine/scene/HookRunner.h"
#include "engine/scene/NamedCalls.h"
#include "engine/scene/RoutineRunner.h"

namespace Engine {
namespace {

// Sized by AnimatorBeginnings, which therefore has to stay the last value of FrameTask.
std::array<void (*)(), static_cast<size_t>(FrameTask::AnimatorBeginnings) + 1> frameTasks;
std::vector<bool> pauses;  // pause changes that components have not been told yet
bool hasToldQuit = false;
bool hasBeginnings = false;

// Runs both ends of the range and all between, in the order of the enum's values. Tasks without a
// function are skipped.
void RunTasks(FrameTask first, FrameTask last) {
  for (auto task = static_cast<size_t>(first); task <= static_cast<size_t>(last); ++task) {
    if (frameTasks[task]) Guarded(frameTasks[task]);
  }
}

void TellPausesAndQuit() {
  // A sleep that came with no pause of its own is told as a pause and its end.
  if (ClockControl::HasSlept() && pauses.empty()) pauses = {true, false};
  // The list is emptied first, so a pause that a hook sets is told in the next frame.
  for (const bool paused : std::exchange(pauses, {})) HookRunner::RunPaused(paused);
  if (ApplicationControl::HasQuit() && !std::exchange(hasToldQuit, true)) HookRunner::Run(Hook::Quitting);
}

// Start hooks may create more, which is started as well. Whatever creates without an end goes on in the next frame.
void PrepareNew() {
  constexpr int kMostRounds = 8;
  // The flag is cleared before the round, so what begins during it causes another. After eight
  // rounds the exchange is no longer reached, and a flag still set lasts into the next frame.
  for (int round = 0; round < kMostRounds && std::exchange(hasBeginnings, false); ++round) {
    HookRunner::RunStarts();
    RunTasks(FrameTask::TweenBeginnings, FrameTask::AnimatorBeginnings);
  }
}

// Layout tells components of their sizes, and may thereby create more.
void LayOut() {
  constexpr int kMostPasses = 3;
  PrepareNew();
  HookRunner::RunMissedLateFrames();
  Destruction::HideReplaced();
  RunTasks(FrameTask::Shakes, FrameTask::Layout);
  HookRunner::Run(Hook::Gui);
  // Counts from 1 because the layout above was the first pass; two more can follow.
  for (int pass = 1; pass < kMostPasses && hasBeginnings; ++pass) {
    PrepareNew();
    HookRunner::RunMissedLateFrames();
    Destruction::HideReplaced();
    RunTasks(FrameTask::Layout, FrameTask::Layout);
  }
}

// Everything after the clocks.
void RunStages() {
  HookRunner::BeginFrame();
  WorkControl::BeginFrame();
  TellPausesAndQuit();
  InputControl::BeginFrame();
  RunTasks(FrameTask::LogClock, FrameTask::Gestures);
  WorkControl::RunPosted();

  // Repeated after stages that may create components, so that these are started before the next
  // hooks run.
  HookRunner::RunStarts();
  while (ClockControl::BeginFixedStep()) HookRunner::Run(Hook::FixedStep);
  HookRunner::RunStarts();
  HookRunner::Run(Hook::Frame);

  NamedCalls::RunDue();
  RoutineRunner::RunDue();
  HookRunner::RunStarts();
  RunTasks(FrameTask::Tweens, FrameTask::Tweens);
  HookRunner::RunStarts();
  RunTasks(FrameTask::Animators, FrameTask::Triggers);
  PrepareNew();
  HookRunner::Run(Hook::LateFrame);

  RunTasks(FrameTask::LateTweens, FrameTask::LateTweens);
  LayOut();
  RunTasks(FrameTask::Drawing, FrameTask::Drawing);
  RoutineRunner::RunFrameEnd();
  // After drawing and the routines of the frame's end, so what those mark is still destroyed in
  // this frame.
  Destruction::Run();
  Preferences::Save();
  SettingsFiles::SaveRefused();
}

}  // namespace

void FrameLoop::Set(FrameTask task, void (*function)()) {
  frameTasks[static_cast<size_t>(task)] = function;
}

void FrameLoop::NoteBeginning() {
  hasBeginnings = true;
}

void FrameLoop::NoteLateWork(Component& component) {
  HookRunner::NoteLateWork(component);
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
  ClockControl::SetPaused(paused);
  // The clock changes at once; components hear of it in the next frame.
  pauses.push_back(paused);
}

bool FrameLoop::HasEnded() {
  return hasToldQuit;
}

// The table of tasks is kept.
void FrameLoop::Reset() {
  pauses.clear();
  hasBeginnings = false;
  hasToldQuit = false;
}

}  // namespace Engine
