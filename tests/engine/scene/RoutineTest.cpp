/*
 * Checks when routines, coroutines run by a component, go on after each kind of wait, and what is
 * released when they end, fail or are stopped. Actor's routines hold a Held, whose destructor
 * leaves a note, so the trace of World shows both the order of steps and the moment of release.
 * Starting runs a routine to its first wait at once; after that the frames stepped by the test
 * drive it, except in one test that steps a routine by hand.
 */
#include "engine/scene/Routine.h"

#include <gmock/gmock.h>

#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Trace = std::vector<std::string>;
using Options = Component::RoutineOptions;

// Notes when what it stands for is let go.
struct Held {
  explicit Held(std::string name) : name(std::move(name)) {}
  Held(const Held&) = delete;
  ~Held() { World::Note(name + " released"); }
  std::string name;
};

// Can be awaited just for having IsDone(), which is asked again until it says true.
struct Request {
  bool isDone = false;
  bool IsDone() const { return isDone; }
};

class Actor : public Component {
 public:
  // Inside the class Wait names this method, so the type needs its namespace. A routine stopped
  // during the wait notes the release without the name.
  Routine Wait(std::string name, Engine::Wait wait) {
    const Held held(name);
    co_await std::move(wait);
    World::Note(name);
  }
  Routine Whole() {
    const Held held("whole");
    std::string ownText = "ours";
    // Hands out a reference into this coroutine, which stays valid only while Whole outlives Part.
    co_await Part(ownText);
    World::Note("whole");
  }
  // Looks at what the whole holds: neither may go before the other.
  Routine Part(const std::string& theirText) {
    const Held held("part");
    co_await NextFrame();
    if (m_inPart) m_inPart();
    World::Note("part of " + theirText);
    co_await NextFrame();
    World::Note("end of part");
  }
  Routine Fail() {
    co_await NextFrame();
    throw ArgumentError("no chest");
  }
  Routine Await(RoutineHandle other) {
    co_await other;
    World::Note("awaited");
  }
  Routine AwaitRequest(Request& request) {
    co_await request;
    World::Note("answered");
  }
  Routine StopMyself() {
    const Held held("routine");
    if (m_inPart) m_inPart();
    World::Note("went on");
    co_await NextFrame();
    World::Note("never");
  }
  Routine Open(int32_t chest) {
    World::Note("chest " + std::to_string(chest));
    co_await Seconds(1);
  }

  // Called in the middle of Part and StopMyself, so that a test can end the routine from inside.
  std::function<void()> m_inPart;

  static void Describe(TypeInfo<Actor>& type) { type.Method<&Actor::Open>("Open").Method<&Actor::StopMyself>("Stop"); }
};

class RoutineTest : public testing::Test {
 protected:
  World m_world;
  // A Ref, because tests destroy the node and one then asks whether it is still there.
  Ref<Node> m_node = World::Make("node");
  Actor* m_actor = m_node->Add<Actor>();
};

}  // namespace

TEST_F(RoutineTest, EachWaitEndsInItsFrame) {
  bool condition = false;
  const auto start = [&](std::string name, Wait wait) { m_actor->StartRoutine(m_actor->Wait(name, std::move(wait))); };
  const auto namesOf = [&](int frames, double seconds) {
    m_world.Step(frames, seconds);
    Trace names;
    for (std::string& text : m_world.TakeTrace()) {
      if (text.find(" released") == text.npos) names.push_back(std::move(text));
    }
    return names;
  };
  start("0.3 s", Seconds(0.3));
  start("condition", Until([&] { return condition; }));
  start("0 s", Seconds(0));
  start("0.3 s real", RealSeconds(0.3));
  start("end", EndOfFrame());
  start("next", NextFrame());
  // The end of the frame comes after the other waits, though it was started before next.
  EXPECT_THAT(namesOf(1, 0.1), ElementsAre("0 s", "next", "end"));
  Clock::SetTimeScale(0);
  // Real time has run for 0.3 s after these two frames; the scaled wait stands at 0.1 and goes on
  // from there later.
  EXPECT_THAT(namesOf(2, 0.1), ElementsAre("0.3 s real"));
  start("0 s", Seconds(0));
  EXPECT_THAT(namesOf(3, 0.1), ElementsAre("0 s"));
  Clock::SetTimeScale(1);
  condition = true;
  EXPECT_THAT(namesOf(2, 0.1), ElementsAre("condition", "0.3 s")) << "0.1 + 0.1 + 0.1 is enough";
}

TEST_F(RoutineTest, TheLongestWaitingGoesFirst) {
  const auto beat = [](Actor&, std::string name) -> Routine {
    for (int i = 0; i < 3; ++i) {
      co_await NextFrame();
      World::Note(name);
    }
  };
  m_actor->StartRoutine(beat(*m_actor, "a"));
  m_actor->StartRoutine(m_actor->Wait("two", Seconds(0.2)));
  m_actor->StartRoutine(beat(*m_actor, "b"));
  m_world.Step(2, 0.1);
  // In the second frame two has waited since its start, while a and b began new waits in the
  // first; so it goes ahead of a, which was started earlier.
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("a", "b", "two", "two released", "a", "b"));
}

TEST_F(RoutineTest, AWaitForTheFramesEndMadeThereEndsInTheNextFrame) {
  const auto twice = [](Actor&) -> Routine {
    co_await EndOfFrame();
    World::Note("first");
    // Made while the frame's end is being handled, this wait must not be met by the same end, or
    // both notes would fall into one frame.
    co_await EndOfFrame();
    World::Note("second");
  };
  m_actor->StartRoutine(twice(*m_actor));
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("first"));
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("second"));
}

TEST_F(RoutineTest, WaitsForAnotherOne) {
  const RoutineHandle late = m_actor->StartRoutine(m_actor->Wait("late", NextFrame()));
  m_actor->StartRoutine(m_actor->Await(late));
  m_world.Step();
  EXPECT_FALSE(late.IsRunning());
  // The waiter goes on only after the awaited routine has let go of what it held.
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("late", "late released", "awaited")) << "at once";
  m_actor->StartRoutine(m_actor->Await(late));
  EXPECT_THAT(m_world.TakeTrace(), IsEmpty());
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("awaited")) << "it had ended: one frame later";
}

TEST_F(RoutineTest, WaitsForWhateverCanBeDone) {
  Request request;
  m_actor->StartRoutine(m_actor->AwaitRequest(request));
  m_world.Step(2);
  EXPECT_THAT(m_world.TakeTrace(), IsEmpty());
  request.isDone = true;
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("answered"));
}

TEST_F(RoutineTest, AFailureIsAnEndForThoseWhoWait) {
  const RoutineHandle failing = m_actor->StartRoutine(m_actor->Fail());
  // An await does not pass the error on: it is logged, and the waiter goes on as after a normal
  // end.
  m_actor->StartRoutine(m_actor->Await(failing));
  EXPECT_FALSE(failing.HasFailed());
  m_world.Step();
  EXPECT_TRUE(failing.HasFailed());
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("awaited"));
  EXPECT_THAT(m_world.log.Texts(LogType::Exception), ElementsAre("ArgumentError: no chest"));
}

TEST_F(RoutineTest, AnErrorInAConditionIsThrownWhereItIsAwaited) {
  const auto careful = [](Actor&) -> Routine {
    try {
      // Unlike the failure of another routine, an error in the condition arrives at the co_await
      // itself, so the routine can catch it.
      co_await Until([]() -> bool { throw ArgumentError("gone"); });
    } catch (const ArgumentError& error) {
      World::Note(error.Message());
    }
  };
  m_actor->StartRoutine(careful(*m_actor));
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("gone"));
}

TEST_F(RoutineTest, StoppingReleasesWhatItHolds) {
  const RoutineHandle one = m_actor->StartRoutine(m_actor->Wait("one", NextFrame()));
  m_actor->StartRoutine(m_actor->Whole());
  m_actor->StartRoutine("Open", 7);
  // Whole and the Part it awaits count as one routine.
  EXPECT_EQ(SceneControl::RoutinesOf(*m_actor), 3);
  // Drops the chest note that Open left at its start.
  m_world.TakeTrace();
  m_actor->StopRoutine(one);
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("one released"));
  m_actor->StopRoutines("Open");
  EXPECT_EQ(SceneControl::RoutinesOf(*m_actor), 1);
  m_actor->StopAllRoutines();
  // The inner one goes first, since it holds a reference into the outer.
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("part released", "whole released"));
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), IsEmpty());
}

TEST_F(RoutineTest, WhoeverWaitsForAStoppedOneGoesOn) {
  const RoutineHandle stopped = m_actor->StartRoutine(m_actor->Wait("one", Seconds(9)));
  m_actor->StartRoutine(m_actor->Await(stopped));
  // The release happens within Stop; the waiter needs the next frame.
  stopped.Stop();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("one released"));
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("awaited"));
}

TEST_F(RoutineTest, EndsWithItsNodesActivityNotWithItsComponents) {
  m_actor->StartRoutine(m_actor->Wait("one", Seconds(0.1)));
  m_actor->SetEnabled(false);
  m_world.Step(1, 0.1);
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("one", "one released"));

  m_actor->StartRoutine(m_actor->Wait("ends", Seconds(0.1)));
  m_actor->StartRoutine(m_actor->Wait("kept", Seconds(0.1)), Options::KeepWhileHidden);
  m_node->SetActive(false);
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("ends released"));
  // Refused with a warning: its body never starts, so no Held is made and no release appears
  // below.
  EXPECT_FALSE(m_actor->StartRoutine(m_actor->Wait("refused", NextFrame())).IsRunning());
  EXPECT_THAT(m_world.log.Texts(LogType::Warning), testing::SizeIs(1));
  EXPECT_TRUE(m_actor->StartRoutine(m_actor->Wait("also kept", NextFrame()), Options::KeepWhileHidden).IsRunning());
  m_world.Step(1, 0.1);
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("kept", "kept released", "also kept", "also kept released"));
}

TEST_F(RoutineTest, OneThatEndsItselfGoesOnToItsNextWait) {
  const std::function<void()> ends[] = {
      [&] { m_actor->StopAllRoutines(); },
      [&] { m_node->SetActive(false); },
      [&] { DestroyNow(m_node); },
  };
  // The one that destroys the node comes last, as the actor is gone after it.
  for (const std::function<void()>& end : ends) {
    m_actor->m_inPart = end;
    const RoutineHandle routine = m_actor->StartRoutine(m_actor->StopMyself());
    // The routine ends within StartRoutine, but its code runs on from the hook to its next
    // co_await and is released there.
    EXPECT_FALSE(routine.IsRunning());
    m_world.Step(2);
    EXPECT_THAT(m_world.TakeTrace(), ElementsAre("went on", "routine released"));
    if (m_node) m_node->SetActive(true);
  }
}

TEST_F(RoutineTest, APartThatEndsTheWholeMayStillLookAtIt) {
  // Part still reads the text held by Whole after the node is destroyed, so both must last until
  // its next wait; the note after that wait is not reached.
  m_actor->m_inPart = [&] { DestroyNow(m_node); };
  m_actor->StartRoutine(m_actor->Whole());
  m_world.Step(3);
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("part of ours", "part released", "whole released"));
}

TEST_F(RoutineTest, NoneOutlivesTheObjectWhoseMethodItIs) {
  Actor* other = World::Make("other")->Add<Actor>();
  const auto borrow = [](Actor&, Actor& other) -> Routine {
    co_await other.Wait("theirs", Seconds(9));
    World::Note("went on");
  };
  m_actor->StartRoutine(borrow(*m_actor, *other));
  // The inner routine goes with the object whose method it is, and the outer one, on another node,
  // takes that as the end of its wait.
  Destroy(&other->GetNode());
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("theirs released"));
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("went on"));

  // One that was made but never started.
  Actor* gone = m_node->Add<Actor>();
  const Routine routine = gone->Wait("never", NextFrame());
  DestroyNow(gone);
  m_world.Step();
  // A routine whose object is gone can still be handed over; it just does not run.
  EXPECT_FALSE(m_actor->StartRoutine(routine).IsRunning());
  EXPECT_THAT(m_world.TakeTrace(), IsEmpty());
}

TEST_F(RoutineTest, CanBeDrivenStepByStep) {
  const Routine routine = m_actor->Whole();
  EXPECT_THAT(m_world.TakeTrace(), IsEmpty()) << "nothing runs before it is started";
  // Step tells whether something is left to do. The first runs to the wait in Part, the second
  // finds that wait not over, and each later one needs a new frame before it.
  EXPECT_TRUE(routine.Step());
  EXPECT_TRUE(routine.Step()) << "its wait is not over in this frame";
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), IsEmpty()) << "nobody else drives it";
  EXPECT_TRUE(routine.Step());
  m_world.Step();
  EXPECT_FALSE(routine.Step());
  EXPECT_THAT(m_world.TakeTrace(),
              ElementsAre("part of ours", "end of part", "part released", "whole", "whole released"));
}

TEST_F(RoutineTest, StartsByNameWithAValue) {
  EXPECT_TRUE(m_actor->StartRoutine("Open", 3.0).IsRunning()) << "a whole double fits an integer";
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("chest 3"));
  EXPECT_THROW(m_actor->StartRoutine("Close", 3), ArgumentError);
}
