#include "engine/scene/FrameLoop.h"

#include <gmock/gmock.h>

#include "engine/device/Application.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Work.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Routine.h"
#include "engine/scene/TreeBuilder.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Trace = std::vector<std::string>;

// One of everything that a frame runs.
class Busy : public Component {
 public:
  void OnCreated() override {
    StartRoutine(Routine());
    CallLater("Call", 0, 0.5);
  }
  void OnStart() override { World::Note("start"); }
  void OnFixedStep() override { World::Note("fixed"); }
  void OnFrame() override {
    World::Note("update");
    if (Clock::FrameNumber() == 4) Destroy(&GetNode());
  }
  void OnLateFrame() override {
    World::Note("late");
    EXPECT_EQ(GetNode().Parent()->ChildCount(), 1) << "also when its end was asked for";
  }
  void OnDisabled() override { World::Note("disabled"); }
  void OnDestroyed() override { World::Note("destroyed"); }
  void Call() { World::Note("call"); }
  Engine::Routine Routine() {
    co_await NextFrame();
    World::Note("routine");
    co_await EndOfFrame();
    World::Note("end of frame");
  }
  static void Describe(TypeInfo<Busy>& type) { type.Method<&Busy::Call>("Call"); }
};

// Calls back from any hook.
struct Caller : Component {
  std::function<void()> created, frame, late, disabled, destroyed;
  static void Run(const std::function<void()>& function) {
    if (function) function();
  }
  void OnCreated() override { Run(created); }
  void OnFrame() override { Run(frame); }
  void OnLateFrame() override { Run(late); }
  void OnDisabled() override { Run(disabled); }
  void OnDestroyed() override { Run(destroyed); }
};

// It has no frame hook.
struct Follower : Component {
  void OnStart() override { World::Note("follower start"); }
  void OnLateFrame() override { World::Note("follower late frame"); }
};

struct LastOfAll : HookTracer {
  int LateOrder() const override { return 100; }
};

}  // namespace

TEST(Frame, RunsItsStagesInOrder) {
  World world;
  Node* parent = World::Make("parent");
  Ref<Node> node = World::Make("node", parent);
  Ref<Busy> busy = node->Add<Busy>();
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  world.Step(1, 0.25);
  EXPECT_EQ(world.TakeTrace(),
            (Trace{"start", "fixed", "fixed", "fixed", "update", "call", "routine", "late", "end of frame"}));
  world.Step(1, 0.25);
  EXPECT_EQ(world.TakeTrace(), (Trace{"fixed", "fixed", "fixed", "fixed", "update", "call", "late"}));
  world.Step(1, 0.25);
  EXPECT_EQ(world.TakeTrace(), (Trace{"fixed", "fixed", "fixed", "fixed", "update", "late"}));
  world.Step(1, 0.25);
  EXPECT_EQ(world.TakeTrace(),
            (Trace{"fixed", "fixed", "fixed", "fixed", "update", "call", "late", "disabled", "destroyed"}));
  EXPECT_EQ(node, nullptr);
  EXPECT_EQ(busy, nullptr);
  EXPECT_EQ(parent->ChildCount(), 0);
}

TEST(Frame, FixedStepsFollowTheScaledTime) {
  World world;
  World::Make("a")->Add<HookTracer>();
  world.Step(1, 0.063);
  world.TakeTrace();
  Clock::SetTimeScale(0);
  world.Step(2, 1.0);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a frame", "a late frame", "a frame", "a late frame"}));
  Clock::SetTimeScale(2);
  world.Step(1, 0.063);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a fixed step", "a fixed step", "a frame", "a late frame"}));
}

TEST(Frame, PostedWorkPausesAndQuitComeWhenTheFrameBegins) {
  World world;
  World::Make("a")->Add<HookTracer>();
  World::Make("hidden")->Add<HookTracer>();
  Scene::Find("hidden")->SetActive(false);
  world.Step();
  world.TakeTrace();
  Post([] { World::Note("posted"); });
  FrameLoop::SetPaused(true);
  FrameLoop::SetPaused(false);
  Application::Quit();
  EXPECT_FALSE(FrameLoop::HasEnded());
  world.Step(1, 0.001);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a paused", "a resumed", "a quitting", "posted", "a frame", "a late frame"}));
  EXPECT_TRUE(FrameLoop::HasEnded());
}

TEST(Frame, ASleepIsToldAsAPauseAndAReturn) {
  World world;
  World::Make("a")->Add<HookTracer>();
  world.Step();
  world.TakeTrace();
  ClockControl::Sleep(3600);
  world.Step(1, 0.001);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a paused", "a resumed", "a frame", "a late frame"}));
  // Behind a minimised window it is no second pause.
  FrameLoop::SetPaused(true);
  world.Step(1, 0.001);
  ClockControl::Sleep(3600);
  FrameLoop::SetPaused(false);
  world.Step(1, 0.001);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a paused", "a frame", "a late frame", "a resumed", "a frame", "a late frame"}));
  world.Step(1, 0.001);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a frame", "a late frame"}));
}

TEST(Hooks, AHiddenComponentWaitsForItsFirstHook) {
  World world;
  Node* node = World::Make("a");
  node->SetActive(false);
  auto* tracer = node->Add<HookTracer>();
  tracer->SetEnabled(false);
  world.Step();
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  node->SetActive(true);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a created"}));
  tracer->SetEnabled(true);
  EXPECT_EQ(world.TakeTrace(), (Trace{"a enabled"}));
  world.Step(1, 0.01);
  node->SetActive(false);
  node->SetActive(true);
  world.Step(1, 0.01);
  EXPECT_EQ(world.TakeTrace(),
            (Trace{"a start", "a frame", "a late frame", "a disabled", "a enabled", "a frame", "a late frame"}));
  Node* never = World::Make("b");
  never->SetActive(false);
  never->Add<HookTracer>();
  DestroyNow(never);
  EXPECT_THAT(world.TakeTrace(), IsEmpty()) << "destroyed comes only after created";
}

TEST(Hooks, WhatAFrameMakesIsStartedAndPlacedBeforeItIsDrawn) {
  const std::function<void()> make = [] {
    World::Make("new")->Add<HookTracer>();
    World::Make("follower")->Add<Follower>();
  };
  struct Case {
    const char* maker;
    std::function<void(Caller&)> prepare;
  };
  const Case cases[] = {{"a frame hook", [&](Caller& caller) { caller.frame = make; }},
                        {"a tween", [&](Caller&) { Tweens::Wait(0)->OnComplete(make); }},
                        {"a late frame hook", [&](Caller& caller) { caller.late = make; }},
                        {"the start of something new", [&](Caller& caller) {
                           struct Maker : Component {
                             std::function<void()> make;
                             void OnStart() override { make(); }
                           };
                           caller.late = [&] { World::Make("maker")->Add<Maker>()->make = make; };
                         }}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.maker);
    World world;
    auto* caller = World::Make("caller")->Add<Caller>();
    one.prepare(*caller);
    world.Step(1, 0.01);
    caller->frame = caller->late = nullptr;
    EXPECT_EQ(world.TakeTrace(),
              (Trace{"new created", "new enabled", "new start", "follower start", "follower late frame"}));
    world.Step(1, 0.01);
    EXPECT_EQ(world.TakeTrace(), (Trace{"new frame", "new late frame", "follower late frame"}));
  }
}

TEST(Hooks, StartsThatNeverStopMakingMoreAreSpreadOverFrames) {
  struct Endless : Component {
    void OnStart() override { World::Make("next")->Add<Endless>(); }
  };
  World world;
  World::Make("first")->Add<Endless>();
  world.Step();
  const int after = World::CountOf<Endless>();
  world.Step();
  EXPECT_GT(World::CountOf<Endless>(), after);
}

TEST(Hooks, RunInTheOrderOfAddingWhateverComesAndGoes) {
  World world;
  Node* b = World::Make("b");
  Node* a = World::Make("a");
  a->Add<LastOfAll>();
  b->Add<HookTracer>();
  Node* c = World::Make("c");
  c->Add<HookTracer>();
  world.Step(1, 0.01);
  world.TakeTrace();
  a->SetActive(false);
  c->SetActive(false);
  c->SetActive(true);
  a->SetActive(true);
  a->SetSiblingIndex(-1);
  world.TakeTrace();
  world.Step(1, 0.01);
  EXPECT_EQ(world.TakeTrace(),
            (Trace{"a frame", "b frame", "c frame", "b late frame", "c late frame", "a late frame"}));
}

TEST(Hooks, AnErrorIsLoggedAndTheNextOneRuns) {
  World world;
  auto* first = World::Make("first")->Add<Caller>();
  auto* second = World::Make("second")->Add<Caller>();
  first->frame = [] { throw ArgumentError("no such door"); };
  second->frame = [] { World::Note("second"); };
  world.Step(2);
  EXPECT_EQ(world.TakeTrace(), (Trace{"second", "second"}));
  EXPECT_EQ(world.log.Texts(LogType::Exception), (Trace{"ArgumentError: no such door", "ArgumentError: no such door"}));
}

TEST(Hooks, CreatedRunsForAWholeTreeBeforeEnabled) {
  World world;
  TreeBuilder builder("window");
  builder.Root().Add<HookTracer>();
  Node* hidden = World::Make("hidden", &builder.Root());
  hidden->SetActive(false);
  hidden->Add<HookTracer>();
  World::Make("child", &builder.Root())->Add<HookTracer>();
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  EXPECT_EQ(Scene::Find("window"), nullptr);
  Node* window = builder.Finish();
  EXPECT_EQ(world.TakeTrace(), (Trace{"window created", "child created", "window enabled", "child enabled"}));
  window->SetActive(false);
  EXPECT_EQ(world.TakeTrace(), (Trace{"window disabled", "child disabled"}));
}

TEST(Hooks, WhoeverIsRemovedBeforeItsFirstHookGetsNone) {
  World world;
  Node* window = World::Make("window");
  window->SetActive(false);
  auto* caller = window->Add<Caller>();
  auto* removed = window->Add<HookTracer>();
  auto* hidden = World::Make("hidden", window)->Add<HookTracer>();
  caller->created = [&] {
    DestroyNow(removed);
    hidden->GetNode().SetActive(false);
  };
  window->SetActive(true);
  world.Step();
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
}

TEST(Destruction, AtOnceEndsTheWholeTreeInsideTheCall) {
  World world;
  Node* parent = World::Make("parent");
  Node* window = World::Make("window", parent);
  Ref<HookTracer> tracer = window->Add<HookTracer>();
  Ref<HookTracer> below = World::Make("child", window)->Add<HookTracer>();
  world.TakeTrace();
  DestroyNow(window);
  EXPECT_EQ(world.TakeTrace(), (Trace{"window disabled", "child disabled", "window destroyed", "child destroyed"}));
  EXPECT_EQ(tracer, nullptr);
  EXPECT_EQ(below, nullptr);
  EXPECT_EQ(parent->ChildCount(), 0);
}

TEST(Destruction, AWindowGoesOnWithItsMethodAfterItsEnd) {
  World world;
  Ref<Node> window = World::Make("window");
  auto* caller = window->Add<Caller>();
  caller->frame = [caller] {
    Node& node = caller->GetNode();
    DestroyNow(&node);
    // All of this is pointless but harmless, and ends with the frame.
    node.SetActive(true);
    Node::Make("late", &node)->Add<HookTracer>();
    node.Add<HookTracer>();
    node.SetParent(World::Make("other"));
    caller->CallLater("Nothing", 1);
  };
  world.Step();
  EXPECT_EQ(window, nullptr);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  EXPECT_EQ(World::NodeCount(), 1);
  EXPECT_EQ(World::CountOf<Component>(), 0);
}

TEST(Destruction, AtTheFramesEndSparesWhatMovesOut) {
  World world;
  Ref<Node> parent = World::Make("parent");
  Ref<Node> child = World::Make("child", parent);
  Ref<Node> other = World::Make("other", parent);
  Destroy(parent);
  Destroy(other);
  Destroy(parent);
  EXPECT_TRUE(IsDoomed(*child));
  parent->SetTag("ToDestroyed");
  child->SetParent(nullptr);
  EXPECT_FALSE(IsDoomed(*child));
  world.Step();
  EXPECT_EQ(parent, nullptr);
  EXPECT_EQ(other, nullptr);
  EXPECT_NE(child, nullptr);
}

// Notes which nodes are to be seen when the frame is drawn.
TEST(Destruction, WhatWasReplacedIsNotSeenBesideTheNew) {
  World world;
  World::Make("camera")->Add<Camera>();
  const auto add = [](std::string_view name) {
    Node* node = World::Make(name);
    node->Add<SpriteRenderer>();
    return node;
  };
  Camera::BeginRendering().Add([](Camera*) {
    for (const Drawable* drawable : Drawable::All()) World::Note(std::string(drawable->DisplayName()));
  });
  Node* old = add("old");
  world.Step();
  Destroy(old);
  world.Step();
  EXPECT_EQ(world.TakeTrace(), (Trace{"old", "old"})) << "it fills its place until the new one comes";

  old = add("old");
  world.Step();
  Destroy(old);
  add("new");
  EXPECT_TRUE(old->IsActiveInHierarchy()) << "whoever works with it may go on until the frame is drawn";
  world.Step();
  EXPECT_EQ(world.TakeTrace(), (Trace{"old", "new"}));
}

TEST(Destruction, LaterCountsGameTime) {
  World world;
  Ref<Node> node = World::Make("node");
  Destroy(node, 0.5);
  EXPECT_FALSE(IsDoomed(*node));
  world.Step(3, 0, 1.0);
  world.Step(1, 0.25);
  EXPECT_NE(node, nullptr);
  world.Step(1, 0.25);
  EXPECT_EQ(node, nullptr);
}

TEST(Destruction, HooksMayDestroyAndMoveWhatIsEnding) {
  World world;
  Ref<Node> window = World::Make("window");
  auto* top = window->Add<Caller>();
  Ref<Node> icon = World::Make("icon", window);
  Ref<Node> pooled = World::Make("pooled", window);
  icon->Add<HookTracer>();
  pooled->Add<HookTracer>();
  world.TakeTrace();
  top->disabled = [&] { DestroyNow(icon); };
  top->destroyed = [&] {
    DestroyNow(window);
    pooled->SetParent(World::Make("pool"));
  };
  DestroyNow(window);
  EXPECT_EQ(world.TakeTrace(), (Trace{"icon disabled", "icon destroyed", "pooled disabled", "pooled enabled"}));
  EXPECT_EQ(icon, nullptr);
  EXPECT_EQ(window, nullptr);
  ASSERT_NE(pooled, nullptr);
  EXPECT_NE(pooled->Get<HookTracer>(), nullptr);
  world.Step(1, 0.01);
  EXPECT_EQ(world.TakeTrace(), (Trace{"pooled start", "pooled frame", "pooled late frame"}));
}

TEST(Destruction, AComponentMayRemoveAndReplaceItselfInItsFirstHook) {
  struct Fickle : Component {
    void OnCreated() override {
      World::Note("created");
      Node& node = GetNode();
      DestroyNow(this);
      if (node.Tag().empty()) {
        node.SetTag("again");
        node.Add<Fickle>();
      }
    }
    void OnEnabled() override { World::Note("enabled"); }
    void OnDestroyed() override { World::Note("destroyed"); }
  };
  World world;
  Node* node = World::Make("node");
  node->Add<Fickle>();
  EXPECT_EQ(world.TakeTrace(), (Trace{"created", "destroyed", "created", "destroyed"}));
  EXPECT_THAT(node->Components(), IsEmpty());
}

TEST(Destruction, AReferenceNeverNamesTheNextObjectInThatPlace) {
  World world;
  std::vector<Ref<Node>> old;
  for (int i = 0; i < 100; ++i) old.push_back(World::Make("old"));
  for (const Ref<Node>& node : old) DestroyNow(node);
  world.Step();
  for (int i = 0; i < 100; ++i) World::Make("new");
  for (const Ref<Node>& node : old) EXPECT_EQ(node, nullptr);
  EXPECT_TRUE(old[0].WasSet());
  EXPECT_EQ(World::NodeCount(), 100);
}

TEST(FrameTasks, RunInTheirOwnOrderWhicheverWasUsedFirst) {
  struct Mover : AnimatedComponent {
    void Move(const FrameTimes&) override { World::Note("animator"); }
  };
  World world;
  world.Make("mover")->Add<Mover>();
  const auto tween = Tweens::Row();
  tween->AppendCallback([] { World::Note("tween"); });
  world.Step();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("tween", "animator"));
}

TEST(FrameTasks, MotionThatBeginsAfterItsStageShowsItsBeginning) {
  struct Mover : AnimatedComponent {
    void Move(const FrameTimes& times) override { World::Note("moved by " + ToText(times.game)); }
  };
  World world;
  auto* caller = World::Make("caller")->Add<Caller>();
  float alpha = 1;
  caller->late = [&] {
    caller->late = nullptr;
    World::Make("mover")->Add<Mover>();
    Tweens::Count(0, 1, 1, [&](float value) { alpha = value; })->SetEase(Ease::Linear);
  };
  world.Step(1, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("moved by 0"));
  EXPECT_EQ(alpha, 0);
  world.Step(1, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("moved by 0.25"));
  EXPECT_EQ(alpha, 0.25f);
}
