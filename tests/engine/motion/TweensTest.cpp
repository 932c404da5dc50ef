/*
 * Checks tweens, which carry a value from its start to an end over time, by stepping their clock
 * by hand and comparing the value after each frame. To() makes a tween on m_value, Frames() steps
 * and collects the values, and Note() makes callbacks that log into m_notes, so a test can compare
 * both the movement and the order of the callbacks. Live tweens are global state: a step advances
 * whatever is due, whichever line made it. Later tests drive nodes, rectangles, routines, paths
 * and shakes in the same way.
 */
#include "engine/motion/Tweens.h"

#include <gmock/gmock.h>

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Curve.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class TweensTest : public testing::Test {
 protected:
  // Some tests end with tweens still running, whose closures point into this fixture, while others
  // expect Live() to hold just their own. So the shared state is reset here, before the members
  // go.
  ~TweensTest() override { SceneControl::Reset(); }

  // The closures hold this fixture, not a copy of the value. Without SetEase() the default ease
  // applies, which is not linear: halfway from 0 to 10 it stands at 7.5.
  TweenHandle To(float end, float seconds) {
    return Tweens::To<float>([this] { return m_value; }, [this](float value) { m_value = value; }, end, seconds);
  }
  // Steps frames and keeps the value after each.
  std::vector<float> Frames(int count, float delta) {
    std::vector<float> values;
    for (int i = 0; i < count; ++i) {
      // Scaled and unscaled time get the same delta, and false picks the stage that is not late. A
      // tween set to late would stand still here.
      Tweens::Step(false, delta, delta);
      values.push_back(m_value);
    }
    return values;
  }
  // The text is captured by value, as the callback runs long after the argument is gone.
  std::function<void()> Note(const std::string& text) {
    return [this, text] { m_notes.push_back(text); };
  }

  float m_value = 0;
  std::vector<std::string> m_notes;
};

TEST_F(TweensTest, RunsToItsEndAndTellsOnce) {
  To(10, 1)->SetEase(6)->OnStep(Note("step"))->OnComplete(Note("completed"))->OnEnd(Note("ended"));
  // The values fit 10 * (1 - (1 - t)^2): at t = 0.25 that is 10 * (1 - 0.5625) = 4.375. The fifth
  // frame finds the tween ended, so the value stays and no fifth "step" is noted.
  EXPECT_THAT(Frames(5, 0.25f), ElementsAre(4.375f, 7.5f, 9.375f, 10, 10));
  EXPECT_THAT(m_notes, ElementsAre("step", "step", "step", "step", "completed", "ended"));
  EXPECT_TRUE(Tweens::Live().empty());
}

TEST_F(TweensTest, EndedOnesAreDroppedWithoutAStep) {
  const std::weak_ptr<Tween> first = To(10, 1)->SetTarget(this);
  for (int i = 0; i < 1000; ++i) {
    // No frame is stepped in this loop, so killed tweens must be let go by the other calls.
    // Otherwise code that kills and makes tweens between two frames would pile them up.
    Tweens::Kill(this);
    To(10, 1)->SetTarget(this);
  }
  EXPECT_TRUE(first.expired());
  EXPECT_EQ(Tweens::Of(this).size(), 1u);
}

TEST_F(TweensTest, AKilledOneStaysWhereItIs) {
  const TweenHandle tween = To(10, 1)->OnComplete(Note("completed"))->OnEnd(Note("ended"));
  Frames(2, 0.25f);
  // A plain Kill() leaves the value at 7.5 and tells OnEnd but not OnComplete.
  tween->Kill();
  EXPECT_THAT(Frames(2, 0.25f), ElementsAre(7.5f, 7.5f));
  EXPECT_THAT(m_notes, ElementsAre("ended"));

  const TweenHandle other = To(20, 1)->SetDelay(5)->OnComplete(Note("completed"))->OnEnd(Note("ended"));
  // Kill(true) jumps to the end first, even though the delay of 5 seconds has not begun to run,
  // and then tells both callbacks in order.
  other->Kill(true);
  EXPECT_EQ(m_value, 20);
  EXPECT_THAT(m_notes, ElementsAre("ended", "completed", "ended"));
  EXPECT_TRUE(other->IsCompleted());
}

TEST_F(TweensTest, ReadsItsStartAfterTheDelay) {
  To(10, 0.1f)->SetEase(Ease::Linear)->SetDelay(0.4f);
  Frames(1, 0.25f);
  // The value changes while the delay still runs. The next frame reaches 0.45, which is 0.05 past
  // the delay and half of the duration, so the result is 4 + (10 - 4) * 0.5 = 7. A start read at
  // creation would give 5.
  m_value = 4;
  EXPECT_THAT(Frames(1, 0.2f), ElementsAre(testing::FloatEq(7)));
}

TEST_F(TweensTest, LoopsRestartOrGoBack) {
  To(4, 1)->SetEase(Ease::Linear)->SetLoops(2);
  // At 1 second the first round ends and the second begins, and the frame shows the new start, 0.
  // The last round has no successor, so it rests on its end, 4.
  EXPECT_THAT(Frames(4, 0.5f), ElementsAre(2, 0, 2, 4));
  m_value = 0;
  // With -1 the tween has no last round and runs until it is killed. After six frames, at 3
  // seconds, it has just turned back for the second time, which decides where KillAll(true) puts
  // it.
  To(4, 1)->SetEase(Ease::Linear)->SetLoops(-1, Tween::LoopStyle::BackAndForth);
  EXPECT_THAT(Frames(6, 0.5f), ElementsAre(2, 4, 2, 0, 2, 4));
  Tweens::KillAll(true);
  EXPECT_EQ(m_value, 0);  // the end of the way back, which it had begun
}

TEST_F(TweensTest, NoDurationEndsOnTheFirstStep) {
  To(3, 0)->OnStep(Note("step"))->OnComplete(Note("completed"));
  EXPECT_EQ(m_value, 0);
  // Even a frame of zero length finishes it. Making the tween does not touch the value, so a
  // caller can still add callbacks before anything happens.
  EXPECT_THAT(Frames(1, 0), ElementsAre(3));
  EXPECT_THAT(m_notes, ElementsAre("step", "completed"));
}

TEST_F(TweensTest, ACurveHasTheLastWord) {
  // The curve ends at 0.5, not 1. A finished tween takes what the curve says at its end, 10 * 0.5
  // = 5, and is not forced to its end value.
  const auto half = std::make_shared<Curve>(std::vector<CurveKey>{{0, 0, 0, 0}, {1, 0.5f, 0, 0}});
  To(10, 1)->SetEase(Ease(half));
  EXPECT_THAT(Frames(1, 1), ElementsAre(5));
}

TEST_F(TweensTest, CallbacksMaySteerAllTweens) {
  // One that starts over in its own completion, one that kills another, and one that makes a new one.
  int rounds = 0;
  const TweenHandle again = To(1, 0.5f);
  // The closure holds a raw pointer, because a captured handle would make the tween own itself and
  // never be freed. The handle outside keeps the pointer valid.
  again->OnComplete([&, raw = again.get()] {
    if (++rounds < 3) raw->Restart();
  });
  const TweenHandle victim = Tweens::Wait(10)->OnEnd(Note("victim"));
  Tweens::Wait(0.5f)->OnComplete([&] {
    victim->Kill();
    // A tween made during a step waits for the next one, even with no duration, so "new" is
    // missing after the first frame and there after the second.
    Tweens::Wait(0)->OnComplete(Note("new"));
  });
  const TweenHandle suicide = Tweens::Wait(10);
  suicide->OnStep([this, raw = suicide.get()] {
    // The next line still uses what the closure captured, so killing a tween from its own callback
    // must not destroy that callback while it runs.
    raw->Kill();
    m_notes.push_back("suicide");
  });
  Frames(1, 0.5f);
  EXPECT_THAT(m_notes, ElementsAre("victim", "suicide"));
  Frames(1, 0.5f);
  EXPECT_THAT(m_notes, ElementsAre("victim", "suicide", "new"));
  Frames(1, 0.5f);
  // The tween completes once per frame and restarts after rounds 1 and 2. In round 3 it does not,
  // and so it is dead afterwards.
  EXPECT_EQ(rounds, 3);
  EXPECT_FALSE(again->IsAlive());
}

TEST_F(TweensTest, AreFoundByTargetAndId) {
  int plain = 0, other = 0;
  const TweenHandle first = To(1, 1)->SetTarget(&plain)->SetId(7);
  const TweenHandle second = Tweens::Wait(1)->SetTarget(&plain);
  const TweenHandle third = Tweens::Wait(1)->SetTarget(&other);
  EXPECT_THAT(Tweens::Of(&plain), ElementsAre(first, second));
  // An id narrows the choice within a target: second has the same target but no id 7, and plays
  // on.
  Tweens::Pause(&plain, 7);
  EXPECT_FALSE(first->IsPlaying());
  EXPECT_TRUE(second->IsPlaying());
  Tweens::Kill(&plain, false, 7);
  EXPECT_FALSE(first->IsAlive());
  Tweens::PauseAll();
  // Play() with a target wakes just the tweens of that target, so third stays paused.
  Tweens::Play(&plain);
  EXPECT_TRUE(second->IsPlaying());
  EXPECT_FALSE(third->IsPlaying());
  Tweens::Kill(&other);
  EXPECT_THAT(Tweens::Live(), ElementsAre(second));

  // A missing object has no tweens. Those without a target are found by their id.
  const TweenHandle free = Tweens::Wait(1)->SetId(3);
  Tweens::Kill({});
  EXPECT_TRUE(free->IsAlive());
  Tweens::Kill({}, false, 3);
  EXPECT_FALSE(free->IsAlive());
}

TEST_F(TweensTest, StartsOverWithItsDelayAndFromItsStart) {
  To(10, 1)->SetEase(Ease::Linear)->SetDelay(0.5f);
  EXPECT_THAT(Frames(2, 0.5f), ElementsAre(0, 5));
  Tweens::RestartAll();
  // RestartAll() writes the start back at once, without waiting for a frame. The delay then runs
  // again, which is why the first frame after it still shows 0.
  EXPECT_EQ(m_value, 0);
  EXPECT_THAT(Frames(3, 0.5f), ElementsAre(0, 5, 10));
}

TEST_F(TweensTest, JumpsAndGoesOn) {
  const TweenHandle tween = To(10, 1)->SetEase(Ease::Linear);
  tween->GoTo(0.5f);
  EXPECT_EQ(m_value, 5);
  EXPECT_THAT(Frames(1, 0.25f), ElementsAre(7.5f));
  // With false the tween is paused at the new place. GoTo() sets the value to 2.5 straight away,
  // and the next frame leaves it there.
  tween->GoTo(0.25f, false);
  EXPECT_THAT(Frames(1, 0.25f), ElementsAre(2.5f));
  EXPECT_EQ(tween->Position(), 0.25f);
}

TEST_F(TweensTest, OwnClocksAndStages) {
  int value = 0;
  const auto count = [&](float) { ++value; };
  Tweens::Count(0, 1, 1, count)->SetUnscaled()->SetLate();
  // A step of the wrong stage must not advance the tween. The second step is late and has scaled
  // time 0 but unscaled time 1, which finishes it with a single call of the setter.
  Tweens::Step(false, 0, 1);
  EXPECT_EQ(value, 0);
  Tweens::Step(true, 0, 1);
  EXPECT_EQ(value, 1);
  EXPECT_TRUE(Tweens::Live().empty());
}

TEST_F(TweensTest, AFailingSetterEndsItsTweenAlone) {
  // The exception ends this tween, tells its OnEnd and does not leave Step(), so the tween made
  // after it still gets its frames.
  Tweens::Count(0, 1, 1, [](float) { throw ArgumentError("no"); })->OnEnd(Note("ended"));
  To(1, 1)->SetEase(Ease::Linear);
  EXPECT_THAT(Frames(2, 0.25f), ElementsAre(0.25f, 0.5f));
  EXPECT_THAT(m_notes, ElementsAre("ended"));
}

TEST_F(TweensTest, SequencesCountAsOne) {
  // The row is laid out as 0 to 1 for the first move, 0 to 0.5 for the joined wait, "between" at
  // 1, a gap until 1.5 and the second move until 2.5. Tweens put into it leave Live(), as the row
  // steps them.
  const auto row = Tweens::Row();
  row->Append(To(10, 1)->SetEase(Ease::Linear)->OnComplete(Note("first")));
  row->Join(Tweens::Wait(0.5f)->OnComplete(Note("joined")));
  row->AppendCallback(Note("between"));
  row->AppendInterval(0.5f);
  row->Append(To(20, 1)->SetEase(Ease::Linear));
  row->InsertCallback(0.25f, Note("early"));
  row->OnComplete(Note("all"));
  EXPECT_THAT(Tweens::Live(), ElementsAre(row));
  EXPECT_EQ(row->Duration(), 2.5f);
  // The second move reads its start when its turn comes, so at 2 seconds it is halfway from 10 to
  // 20, at 15.
  EXPECT_THAT(Frames(5, 0.5f), ElementsAre(5, 10, 10, 15, 20));
  // The first frame passes both the callback at 0.25 and the end of the joined wait at 0.5, and
  // the joined wait is told first.
  EXPECT_THAT(m_notes, ElementsAre("joined", "early", "first", "between", "all"));
  // A row inside itself would have no finite length, so it is refused with an error.
  EXPECT_THROW(row->Append(row), ArgumentError);
}

TEST_F(TweensTest, SequencesLoopJumpAndComplete) {
  // Each call resets the value and the notes, so a case starts from 0 whatever the one before left
  // behind.
  const auto make = [this] {
    m_value = 0;
    m_notes.clear();
    const auto row = Tweens::Row();
    row->Append(To(10, 1)->SetEase(Ease::Linear));
    row->AppendCallback(Note("middle"));
    row->Append(To(0, 1)->SetEase(Ease::Linear));
    return row;
  };
  make()->SetLoops(2);
  EXPECT_THAT(Frames(4, 1), ElementsAre(10, 0, 10, 0));
  EXPECT_THAT(m_notes, ElementsAre("middle", "middle"));

  make()->SetLoops(2, Tween::LoopStyle::BackAndForth);
  EXPECT_THAT(Frames(8, 0.5f), ElementsAre(5, 10, 5, 0, 5, 10, 5, 0));

  const auto jumping = make();
  // A jump sets the value of the place it lands on, here halfway back from 10 to 0, without
  // calling what lies between. Jumping back to 0.5 lets the next normal frame pass the callback at
  // 1 and call it.
  jumping->GoTo(1.5f);
  EXPECT_EQ(m_value, 5);
  EXPECT_TRUE(m_notes.empty());  // leapt over
  jumping->GoTo(0.5f);
  EXPECT_EQ(m_value, 5);
  EXPECT_THAT(Frames(1, 0.5f), ElementsAre(10));
  EXPECT_THAT(m_notes, ElementsAre("middle"));

  const auto hurried = make();
  // Completing differs from jumping: the callbacks not yet reached are called on the way to the
  // end.
  hurried->Kill(true);
  EXPECT_EQ(m_value, 0);
  EXPECT_THAT(m_notes, ElementsAre("middle"));
  EXPECT_TRUE(hurried->IsCompleted());
}

class Waiter final : public Component {
 public:
  // The handle is taken by value, so it lives in the coroutine's frame and keeps the tween there
  // while the routine is suspended.
  Routine Wait(TweenHandle tween) {
    co_await tween;
    hasGoneOn = true;
  }
  bool hasGoneOn = false;
};

TEST_F(TweensTest, ANodeTurnsBackTheWayItCame) {
  Node* door = World::Make("door");
  // The two ends are half a turn apart, where the shortest way between two rotations is not
  // unique. Right() must keep pointing along x in each frame, which fails if the turn takes any
  // other axis.
  for (const float end : {180.0f, 0.0f}) {
    Tweens::RotateLocalTo(door, {end, 0, 0}, 1)->SetEase(Ease::Linear);
    for (int step = 0; step < 5; ++step) {
      Tweens::Step(false, 0.2, 0.2);
      EXPECT_NEAR(door->Right().x, 1, 1e-4f) << "it turns around x alone";
    }
    EXPECT_NEAR(door->LocalEuler().x, end, 1e-3f);
  }
}

TEST_F(TweensTest, RectanglesMoveFromTheirAnchors) {
  Node* node = Node::Make("item");
  node->MakeRect().SetAnchoredPosition3({10, 20, 3});
  // The target has two coordinates, so the depth of 3 stays. Halfway from (10, 20) to (20, 40) is
  // (15, 30).
  Tweens::MoveAnchoredTo(node, {20, 40}, 1)->SetEase(Ease::Linear);
  Tweens::Step(false, 0.5f, 0.5f);
  EXPECT_EQ(node->Rect()->AnchoredPosition3(), Vector3(15, 30, 3));
  // The node serves as the tween's target without SetTarget(). Unless killed, the first tween
  // would go on writing y next to the one for axis 1, which goes from 30 to 0.
  Tweens::Kill(node);
  Tweens::MoveAnchoredAxisTo(node, 1, 0, 1)->SetEase(Ease::Linear);
  Tweens::Step(false, 0.5f, 0.5f);
  EXPECT_EQ(node->Rect()->AnchoredPosition3(), Vector3(15, 15, 3));
  DestroyNow(node);
}

TEST(TweenTest, RoutinesWaitForIt) {
  World world;
  auto* waiter = World::Make("waiter")->Add<Waiter>();
  waiter->StartRoutine(waiter->Wait(Tweens::Wait(0.5f)));
  world.Step(1, 0.25);
  EXPECT_FALSE(waiter->hasGoneOn);
  // Two more frames bring the time to 0.75, past the wait of 0.5.
  world.Step(2, 0.25);
  EXPECT_TRUE(waiter->hasGoneOn);
}

TEST_F(TweensTest, PathsKeepAnEvenPace) {
  Vector3 position;
  const auto along = [&](Path path) {
    position = {};
    Tweens::Along([&] { return position; }, [&](Vector3 value) { position = value; }, std::move(path), 1)
        ->SetEase(Ease::Linear);
  };
  // The path begins at the current position, so it runs 0, 1, 4. Halfway means half of the length,
  // 2, and not the middle point at 1.
  along({{{1, 0, 0}, {4, 0, 0}}});
  Tweens::Step(false, 0.5f, 0.5f);
  EXPECT_EQ(position, Vector3(2, 0, 0));
  Tweens::Step(false, 0.5f, 0.5f);
  EXPECT_EQ(position, Vector3(4, 0, 0));

  // The points lie 10, 1 and 9 apart, so moving by equal shares per segment would give very uneven
  // steps. The longest of the 20 steps may be at most just under twice the shortest.
  along({{{0, 10, 0}, {1, 10, 0}, {10, 10, 0}}, PathType::CatmullRom, 50});
  Vector3 last;
  std::vector<float> steps;
  for (int i = 0; i < 20; ++i) {
    Tweens::Step(false, 0.05f, 0.05f);
    steps.push_back(Vector3::Distance(last, position));
    last = position;
  }
  EXPECT_EQ(position, Vector3(10, 10, 0));
  const auto [least, most] = std::minmax_element(steps.begin(), steps.end());
  EXPECT_LT(*most, *least * 2);
}

TEST_F(TweensTest, ShakesRepeatAndComeHome) {
  const Vector3 home = {1, 2, 3};
  const auto shake = [&](uint64_t seed) {
    Vector3 position = home;
    std::vector<Vector3> places;
    Shake form;
    form.strength = {0, 2, 1};
    form.seed = seed;
    Tweens::Shaking([&] { return position; }, [&](Vector3 value) { position = value; }, form, 1);
    for (int i = 0; i < 20; ++i) {
      // Twenty steps of 0.0501 make 1.002 seconds, so rounding cannot leave the shake unfinished.
      // It must end within this call, because its closures refer to local variables.
      Tweens::Step(false, 0.0501f, 0.0501f);
      places.push_back(position);
    }
    return places;
  };
  const std::vector<Vector3> places = shake(5);
  EXPECT_EQ(shake(5), places);
  EXPECT_NE(shake(6), places);
  EXPECT_TRUE(places.back().x == home.x && places.back().y == home.y && places.back().z == home.z);
  float reach = 0;
  for (const Vector3 place : places) {
    // Strength 0 on x means no movement at all there, and on y the offset stays within the
    // strength of 2.
    EXPECT_EQ(place.x, home.x);
    reach = std::max(reach, std::abs(place.y - home.y));
  }
  EXPECT_GT(reach, 0.5f);
  EXPECT_LE(reach, 2);
}

TEST_F(TweensTest, AShakenNodeEndsWhereItWasPutMeanwhile) {
  World world;
  Node* node = world.Make("node");
  node->SetLocalPosition({1, 2, 3});
  float reach = 0;
  for (int i = 0; i < 20; ++i) {
    // A new shake starts every 0.15 seconds and lasts 1, so up to seven overlap. Each must add its
    // offset to the true position; taking the shaken place as its home would make the node drift.
    Tweens::ShakePosition(node, {.strength = {5, 5, 0}}, 1);
    world.Step(3, 0.05);
    reach = std::max(reach, std::abs(node->LocalPosition().x - 1));
  }
  EXPECT_GT(reach, 1);
  Tweens::MoveLocalTo(node, {10, 0, 0}, 0.2f);
  world.Step(5, 0.05);
  // The move has finished after 0.25 seconds, but shakes are still running. Killing them must take
  // their offsets away and leave the node exactly where the move put it.
  Tweens::Kill(node);
  world.Step();
  EXPECT_EQ(node->LocalPosition(), Vector3(10, 0, 0));
}

}  // namespace
}  // namespace Engine
