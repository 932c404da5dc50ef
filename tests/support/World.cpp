/*
 * Brings the platform's global state to a known start, drives its frames by hand and cleans up
 * afterwards. Since that state and the trace are shared by the process, only one world should live
 * at a time.
 */
#include "support/World.h"

#include <utility>

#include "engine/device/Application.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/scene/FrameLoop.h"
#include "engine/values/ClassInfo.h"
#include "support/LinkedFolders.h"

using namespace Engine;

namespace {

// Shared by the process because Note is static; emptied by each new world.
std::vector<std::string> trace;

// The log's output is the test's own, so it is taken after the reset.
TemporaryFolder MakeDevice() {
  // Classes are described once per process, and before m_statics is constructed, which reads the
  // registry.
  [[maybe_unused]] static const bool isDescribed = (LinkedFolders::Describe(ClassRegistry::Instance()), true);
  SceneControl::Reset();
  trace.clear();
  return {};
}

}  // namespace

// `folder` is the first member, so MakeDevice runs before the log is captured and the static
// fields are saved.
World::World() : folder(MakeDevice()) {
  ClockControl::SetRealTime(0);
  ClockControl::SetUtcMilliseconds(1'600'000'000'000);
  ClockControl::SetUtcOffsetSeconds(0);
  Application::current.persistentDataPath = folder.Path();
}

World::~World() {
  // The members still live here, so lines logged during the reset are captured. The static fields
  // come back after it, which also undoes what the reset may change in them.
  SceneControl::Reset();
  m_statics.Restore();
  Device::current = {};  // scripts reach only some of its fields, and can't change all of the application's
  Application::current = {};
}

void World::Step(int frames, double seconds) {
  // The scale is read anew for each frame, so a change counts from the next one. At scale 2, 0.25
  // seconds give a delta of 0.5 and an unscaled one of 0.25.
  for (int i = 0; i < frames; ++i) FrameLoop::Run(seconds * Clock::TimeScale(), seconds);
}

void World::Step(int frames, double delta, double unscaledDelta) {
  for (int i = 0; i < frames; ++i) FrameLoop::Run(delta, unscaledDelta);
}

void World::StepFixed() {
  // Passing both lengths goes around the time scale.
  Step(1, ClockControl::PreciseFixedStep(), ClockControl::PreciseFixedStep());
}

void World::Write(const std::string& name, std::string_view text) const {
  const std::filesystem::path path = folder / name;
  Files::CreateFolder(path.parent_path());
  Files::Write(path, text);
}

std::vector<std::string> World::TakeTrace() {
  // Leaves an empty trace behind, so each note is handed out once.
  return std::exchange(trace, {});
}

void World::Note(std::string text) {
  trace.push_back(std::move(text));
}
