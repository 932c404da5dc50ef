#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/device/Clock.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneControl.h"
#include "support/LogCapture.h"
#include "support/SavedStatics.h"
#include "support/TemporaryFolder.h"

// The platform for one test: an empty scene whose clocks are set by hand, a data folder that disappears, the log's
// lines in place of its output. Nothing moves until Step is called. With the World everything ends that the test made,
// so it is the first member of a test or its fixture:
//
//   World world;
//   auto* door = world.Make("door")->Add<Door>();
//   world.Step(4, 0.25);
//   EXPECT_TRUE(door->IsOpen());
//
// The classes of all folders that the test program links are registered. Their described static fields get back their
// values at the end, like every FreshState, so a test just assigns to them.
//
// Input comes from InputControl, the calendar from ClockControl, answers to web requests from WebControl.
class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  // Frames of that many seconds; the game's time passes as fast as the time scale says.
  void Step(int frames = 1, double seconds = 0.02);
  // Frames of these lengths, whatever the time scale is.
  void Step(int frames, double delta, double unscaledDelta);
  // A frame that holds exactly one fixed step.
  void StepFixed();

  static Engine::Node* Make(std::string_view name, Engine::Node* parent = nullptr) {
    return Engine::Node::Make(name, parent);
  }

  // What was noted since the last call, in order. HookTracer notes its hooks.
  std::vector<std::string> TakeTrace();
  static void Note(std::string text);

  // Objects that were not destroyed.
  static int NodeCount() { return Engine::SceneControl::CountOf<Engine::Node>(); }
  template <class T>
  static int CountOf() {
    return Engine::SceneControl::CountOf<T>();
  }

  // Writes a file below `folder`, with the folders that it needs.
  void Write(const std::string& name, std::string_view text) const;

  TemporaryFolder folder;  // where the game may write
  LogCapture log;

 private:
  SavedStatics m_statics;
};

// Notes each of its hooks behind the name of its node: "door created", "door frame".
class HookTracer : public Engine::Component {
 public:
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnStart() override { Note("start"); }
  void OnFixedStep() override { Note("fixed step"); }
  void OnFrame() override { Note("frame"); }
  void OnLateFrame() override { Note("late frame"); }
  void OnDisabled() override { Note("disabled"); }
  void OnDestroyed() override { Note("destroyed"); }
  void OnPaused(bool paused) override { Note(paused ? "paused" : "resumed"); }
  void OnQuitting() override { Note("quitting"); }

 protected:
  void Note(std::string_view text) const { World::Note(std::string(DisplayName()) + " " + std::string(text)); }
};
