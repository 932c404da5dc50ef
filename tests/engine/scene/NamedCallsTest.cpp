/*
 * Checks that methods of a component can be called by a name given as text: later and repeatedly
 * through CallLater, or at once on the components of a node through Send. Bell registers its
 * methods in Describe and leaves notes in the trace of World. Taking the trace also empties it, so
 * a count covers just what was noted since the last taking.
 */
#include <gmock/gmock.h>

#include "engine/scene/Routine.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Bell : public Component {
 public:
  void Ring() { World::Note(std::string(DisplayName()) + " rings"); }
  void Count(int32_t strokes) { World::Note(std::to_string(strokes)); }
  void Break() { throw ArgumentError("cracked"); }
  void RingAgain() {
    Ring();
    CallLater("Ring", 0);
  }
  Routine Swing(std::string side) {
    World::Note(side);
    co_await NextFrame();
    World::Note(side + " again");
  }
  static void Describe(TypeInfo<Bell>& type) {
    type.Method<&Bell::Ring>("Ring")
        .Method<&Bell::Count>("Count")
        .Method<&Bell::Break>("Break")
        .Method<&Bell::RingAgain>("RingAgain")
        .Method<&Bell::Swing>("Swing");
  }
};

class NamedCallsTest : public testing::Test {
 protected:
  // Declared first, so that it is built before the initialisers below make a node.
  World m_world;
  Node* m_node = World::Make("bell");
  Bell* m_bell = m_node->Add<Bell>();
  size_t RingsIn(int frames, double seconds) {
    m_world.Step(frames, seconds);
    return m_world.TakeTrace().size();
  }
};

using CallLater = NamedCallsTest;
using Send = NamedCallsTest;

}  // namespace

TEST_F(CallLater, RepeatsOncePerPeriodAndFrame) {
  // At a quarter second a frame the first call is due at 1.0, in the fourth frame, and the next
  // ones at 1.5 and 2.0. The long frame then reaches 3.0, where the calls of 2.5 and 3.0 are both
  // due.
  m_bell->CallLater("Ring", 1, 0.5);
  EXPECT_EQ(RingsIn(3, 0.25), 0u);
  EXPECT_EQ(RingsIn(1, 0.25), 1u);
  EXPECT_EQ(RingsIn(4, 0.25), 2u);
  EXPECT_EQ(RingsIn(1, 1.0), 1u) << "one run a frame";
  EXPECT_EQ(RingsIn(1, 0.001), 1u) << "the other was due one period after the last";
  EXPECT_EQ(RingsIn(1, 0.001), 0u);
}

TEST_F(CallLater, AddsUpAndCanBeCancelled) {
  m_bell->CallLater("Ring", 0);
  m_bell->CallLater("Ring", 0);
  m_bell->CallLater("RingAgain", 0.1);
  EXPECT_EQ(SceneControl::CallsOf(*m_bell), 3);
  EXPECT_EQ(RingsIn(1, 0.01), 2u);
  EXPECT_FALSE(m_bell->IsCalling("Ring"));
  EXPECT_EQ(RingsIn(1, 0.1), 1u) << "what a call asks for comes in the next frame";
  EXPECT_EQ(RingsIn(1, 0.1), 1u);
  m_bell->CallLater("Ring", 0, 1);
  m_bell->CallLater("RingAgain", 0);
  // Cancelling by name leaves the call to RingAgain standing, though that method rings too.
  m_bell->CancelCalls("Ring");
  EXPECT_TRUE(m_bell->IsCalling("RingAgain"));
  m_bell->CancelCalls();
  EXPECT_EQ(RingsIn(3, 1), 0u);
  EXPECT_THROW(m_bell->CallLater("Toll", 1), ArgumentError);
}

TEST_F(CallLater, GoesOnWhileTheNodeIsHiddenAndEndsWithIt) {
  m_node->SetActive(false);
  m_bell->CallLater("Ring", 0, 0.1);
  EXPECT_EQ(RingsIn(2, 0.1), 2u);
  DestroyNow(m_node);
  EXPECT_EQ(RingsIn(2, 0.1), 0u);
}

TEST_F(CallLater, RealTimeRunsOnAtTimeScaleZero) {
  Clock::SetTimeScale(0);
  m_bell->CallLater("Ring", 0.5);
  // The last argument chooses real time: five frames of 0.1 s make this call due, while Ring waits
  // on a clock that stands still. The error is logged and does not leave Step.
  m_bell->CallLater("Break", 0.5, 0, true);
  EXPECT_EQ(RingsIn(5, 0.1), 0u);
  EXPECT_THAT(m_world.log.Texts(LogType::Exception), ElementsAre("ArgumentError: cracked"));
}

TEST_F(Send, ReachesHiddenAndDisabledComponents) {
  m_node->Add<Bell>()->SetEnabled(false);
  m_node->SetActive(false);
  EXPECT_TRUE(m_node->Send("Ring"));
  EXPECT_TRUE(m_node->Send("Count", 12));
  EXPECT_TRUE(m_node->Send("Ring", "a value that nobody takes"));
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("bell rings", "bell rings", "12", "12", "bell rings", "bell rings"));
  EXPECT_FALSE(m_node->Send("Toll"));
  // The last argument demands a receiver, so an unknown name throws instead of giving false.
  EXPECT_THROW(m_node->Send("Toll", {}, true), ArgumentError);
}

TEST_F(Send, StartsRoutines) {
  m_node->Send("Swing", "left");
  // The routine ran to its first wait within Send, before a frame was stepped.
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("left"));
  m_world.Step();
  EXPECT_THAT(m_world.TakeTrace(), ElementsAre("left again"));
}

TEST_F(Send, TheFirstErrorComesAfterAllWereCalled) {
  m_node->Add<Bell>();
  EXPECT_THROW(m_node->Send("Count", "many"), Error);
  try {
    m_node->Send("Break");
    FAIL();
  } catch (const ArgumentError& error) {
    EXPECT_EQ(error.Message(), "cracked");
  }
}
