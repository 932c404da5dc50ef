/*
 * Checks the order in which a battle's scheduler steps its objects and runs their waits and the
 * timer's delays. Each object and callback appends its name to one shared string, which Frame()
 * empties, fills by one frame and returns, so an expected string reads as the order of events.
 * Within a frame, due delays come first, then the objects in the order of their start, with an
 * object's waits just before its own name. A started object joins at the end of a frame, so the
 * tests often run one empty frame first.
 */
#include "cardbattle/sim/core/FrameScheduler.h"

#include <gtest/gtest.h>

#include <string>

#include "cardbattle/sim/battle/LogicBattleManager.h"

namespace {

class FrameScheduler : public testing::Test {
 protected:
  // Writes its name with each step and then does what the test wants.
  struct Stepper : LogicFrameUpdateObject {
    Stepper(FrameScheduler& test, std::string name) : LogicFrameUpdateObject(&test.battle), test(test), name(name) {}
    void FrameUpdate() override {
      // The base step counts the object's own frames and must stay in, since the delays that
      // belong to an object are measured by them.
      LogicFrameUpdateObject::FrameUpdate();
      test.steps += name;
      if (onStep) onStep();
    }
    FrameScheduler& test;
    std::string name;
    std::function<void()> onStep;
  };

  std::shared_ptr<Stepper> Start(std::string name) {
    auto stepper = std::make_shared<Stepper>(*this, std::move(name));
    stepper->StartFrameUpdate();
    return stepper;
  }
  std::function<void()> Write(std::string text) {
    return [this, text] { steps += text; };
  }
  std::string Frame() {
    steps.clear();
    battle.mLogicFrameUpdateMgr.FrameUpdate();
    return steps;
  }
  LogicFrameTimer& Timer() { return *battle.mLogicFrameTimer; }

  LogicBattleManager battle;
  std::string steps;
};

}  // namespace

TEST_F(FrameScheduler, StepsInTheOrderOfTheStart) {
  const auto a = Start("a"), b = Start("b");
  EXPECT_EQ(Frame(), "") << "what was started joins at the end of the frame";
  EXPECT_EQ(Frame(), "ab");
  a->StartFrameUpdate();
  EXPECT_EQ(Frame(), "ab");
  EXPECT_EQ(Frame(), "aba") << "started twice is stepped twice";
  // One step in each of the second and third frames and two in the fourth.
  EXPECT_EQ(a->m_cur_frame, 4);
}

TEST_F(FrameScheduler, WhatEndsDuringAFrameStillTakesItsStep) {
  const auto a = Start("a"), b = Start("b");
  Frame();
  a->onStep = [&] {
    b->EndFrameUpdate();
    auto brief = Start("c");
    brief->EndFrameUpdate();
    a->onStep = nullptr;
  };
  EXPECT_EQ(Frame(), "ab");
  EXPECT_EQ(Frame(), "a") << "started and ended within one frame never steps";
}

TEST_F(FrameScheduler, AnObjectMayDropItselfInItsOwnStep) {
  // A plain pointer, so the scheduler holds the object alone. It must keep it until the step is
  // over, as the callback still runs after the end.
  Stepper* a = Start("a").get();
  Frame();
  a->onStep = [this, a] {
    a->EndFrameUpdate();
    Write("!")();
  };
  EXPECT_EQ(Frame(), "a!");
  EXPECT_EQ(Frame(), "");
}

TEST_F(FrameScheduler, PausesHoldFramesWaitsAndDelays) {
  const auto a = Start("a");
  Frame();
  a->WaitUntil([] { return true; }, Write("wait"));
  Timer().DelayFrame(1, Write("delay"), a.get());

  battle.mLogicFrameUpdateMgr.Pause();
  EXPECT_EQ(Frame(), "");
  // A frame during the pause isn't counted.
  EXPECT_EQ(battle.mLogicFrameUpdateMgr.m_cur_frame, 1);
  battle.mLogicFrameUpdateMgr.Resume();

  a->Pause();
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(Frame(), "");
  a->Resume();
  EXPECT_EQ(Frame(), "waita");
  // The delay counts the frames of a, not of the battle. a takes its first step in the frame
  // before, and delays are looked at before anybody steps, so it fires only now.
  EXPECT_EQ(Frame(), "delaya");
}

TEST_F(FrameScheduler, WaitsRunOnceNewestFirst) {
  const auto a = Start("a"), b = Start("b");
  Frame();
  bool isTrue = false;
  EXPECT_EQ(a->WaitUntil([&] { return isTrue; }, Write("1")), 1);
  EXPECT_EQ(a->WaitUntil([&] { return isTrue; }, Write("2")), 2);
  EXPECT_EQ(a->WaitUntil([&] { return isTrue; }, nullptr), 3);
  // Its condition already holds, so only the removal keeps it from running.
  const int32_t cancelled = a->WaitUntil([] { return true; }, Write("never"));
  EXPECT_EQ(b->WaitUntil([] { return false; }, nullptr), 1) << "each object counts for itself";
  a->RemoveWaitUntil(cancelled);
  EXPECT_EQ(Frame(), "ab");
  isTrue = true;
  EXPECT_EQ(Frame(), "21ab");
  EXPECT_EQ(Frame(), "ab");
}

TEST_F(FrameScheduler, DelaysFireBeforeAnybodySteps) {
  const auto a = Start("a");
  // a joined at the end of the first frame and so is one frame behind the battle; a delay that
  // mixed up the two counts would fire at the wrong time.
  for (int frame = 1; frame < 10; ++frame) Frame();
  a->onStep = [&] {
    a->onStep = nullptr;
    Timer().DelayFrame(1, Write("one"));
    Timer().DelayFrame(0, Write("none"));
    Timer().DelayFrame(1, Write("own"), a.get());
    Timer().DelayFrame(2, Write("two"));
    Timer().DelayFrame(2, Write("later"));
  };
  EXPECT_EQ(Frame(), "a");
  EXPECT_EQ(Frame(), "noneonea") << "the newest first";
  EXPECT_EQ(Frame(), "latertwoowna") << "a's own frame counts when a has stepped";
}

TEST_F(FrameScheduler, DelaysAreCancelledByNumberOrWithTheirObject) {
  const auto a = Start("a");
  Frame();
  const int32_t first = Timer().DelayFrame(1, Write("first"));
  Timer().DelayFrame(1, Write("owned"), a.get());
  // The last argument lets the delay outlive the removal for a. It also comes due in the very next
  // frame, without waiting for a to step first.
  const int32_t kept = Timer().DelayFrame(1, Write("kept"), a.get(), true);
  EXPECT_EQ(kept, first + 2);
  Timer().RemoveDelayFrame(first);
  Timer().RemoveObjectAllDelayFrame(a.get());
  // A cancelled delay keeps its entry for now; it is gone once frames have run.
  ASSERT_TRUE(Timer().GetData(first));
  EXPECT_EQ(Timer().GetData(99), nullptr);
  EXPECT_EQ(Frame(), "kepta");
  EXPECT_EQ(Frame(), "a");
  EXPECT_EQ(Timer().GetData(first), nullptr);
}

TEST_F(FrameScheduler, ACallbackMayCancelTheNext) {
  Frame();
  const int32_t older = Timer().DelayFrame(1, Write("older"));
  Timer().DelayFrame(1, [&] {
    Timer().RemoveDelayFrame(older);
    // Even a delay of 0 made while delays are running waits for the next frame.
    Timer().DelayFrame(0, Write("next"));
  });
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(Frame(), "next");
}
