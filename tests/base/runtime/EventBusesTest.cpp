/*
 * Pins down how two event buses differ. FG_EventSystemMgr is an object that takes a listener once
 * per event, allows changes while it dispatches and logs what a listener throws.
 * Module_Event_System is static, calls a listener as often as it was added and throws when its
 * list changes during a dispatch. Listeners append to a string, so the tests read the order of
 * calls from it.
 */
#include <gtest/gtest.h>

#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/Module_Event_System.h"
#include "engine/values/Error.h"
#include "support/World.h"

using Engine::Value;
using MavoGame::EventID;
using MavoGame::FG_EventSystemMgr;
using MavoGame::FG_GameEvent;
using MavoGame::FGEventDelegate;
using MavoGame::Module_Event_System;

namespace {

constexpr FG_GameEvent kKey = FG_GameEvent::GameOver;

struct Screen {
  std::string heard;
  void Hear(const Value& para) { heard += para.Text(); }
};

TEST(FG_EventSystemMgr, AListenerIsKnownByItsObjectAndMethod) {
  FG_EventSystemMgr bus;
  Screen screen, other;
  // screen is added twice but hears the 7 once: the same object and method count as the same
  // listener.
  for (Screen* each : {&screen, &screen, &other}) bus.AddListener(kKey, {each, &Screen::Hear});
  bus.DispatchEvent(kKey, 7);
  // Neither a dispatch nor, below, a removal minds an event that nobody listens to.
  bus.DispatchEvent(FG_GameEvent::BossDead, 8);
  EXPECT_EQ(screen.heard, "7");
  bus.RemoveListener(kKey, {&screen, &Screen::Hear});
  bus.RemoveListener(FG_GameEvent::BossDead, {&screen, &Screen::Hear});
  bus.DispatchEvent(kKey, "x");
  EXPECT_EQ(screen.heard, "7");
  EXPECT_EQ(other.heard, "7x");
  bus.Reset();
  bus.DispatchEvent(kKey, 9);
  EXPECT_EQ(other.heard, "7x");
}

struct Round : testing::Test {
  FG_EventSystemMgr bus;
  std::string heard;
  // Notes the name before running the extra action, so a listener that throws still shows up in
  // the order. To remove such a lambda listener later, a test keeps the delegate itself.
  FGEventDelegate Make(std::string name, std::function<void()> then = {}) {
    return [this, name, then](const Value&) {
      heard += name;
      if (then) then();
    };
  }
  std::string Dispatch() {
    heard.clear();
    bus.DispatchEvent(kKey, {});
    return heard;
  }
};

// Removal fills the gap with the last entry instead of moving the rest up: 1, 2, 3 becomes 3, 2.
TEST_F(Round, TheLastListenerTakesThePlaceOfARemovedOne) {
  const FGEventDelegate first = Make("1");
  for (const FGEventDelegate& listener : {first, Make("2"), Make("3")}) bus.AddListener(kKey, listener);
  bus.RemoveListener(kKey, first);
  EXPECT_EQ(Dispatch(), "32");
}

TEST_F(Round, ChangesWhileTheListIsCalled) {
  FGEventDelegate once;
  // The action captures by reference, because once gets its value only after the lambda has been
  // made.
  once = Make("1", [&] {
    bus.RemoveListener(kKey, once);
    bus.AddListener(kKey, Make("4"));
  });
  for (const FGEventDelegate& listener : {once, Make("2"), Make("3")}) bus.AddListener(kKey, listener);
  // The list becomes 3, 2, 4 while 1 is being called. The round goes on behind that place with 2
  // and 4, and 3 still gets its turn although its new place has been passed.
  EXPECT_EQ(Dispatch(), "1243");  // 3 moved to the place that was being called
  EXPECT_EQ(Dispatch(), "324");
}

// Listener 2 lands in the very place being called, but unlike a moved listener it was not there
// when the round began.
TEST_F(Round, WhoFollowsARemovedListenerWaitsForTheNextEvent) {
  FGEventDelegate once;
  once = Make("1", [&] {
    bus.RemoveListener(kKey, once);
    bus.AddListener(kKey, Make("2"));
  });
  bus.AddListener(kKey, once);
  EXPECT_EQ(Dispatch(), "1");
  EXPECT_EQ(Dispatch(), "2");
}

TEST_F(Round, AnErrorStaysWithItsListener) {
  World world;  // has the log
  const FGEventDelegate failing = Make("1", [] { throw Engine::Error("Broken", "the first one fails"); });
  for (const FGEventDelegate& listener : {failing, Make("2")}) bus.AddListener(kKey, listener);
  // The exception ends up in the log, and 2 is called all the same.
  EXPECT_EQ(Dispatch(), "12");
  EXPECT_EQ(world.log.Texts(Engine::LogType::Exception).size(), 1u);
}

// The reset empties the list for later events, but 2, already part of the round, is still called.
TEST_F(Round, AResetLetsTheRoundEnd) {
  for (const FGEventDelegate& listener : {Make("1", [&] { bus.Reset(); }), Make("2")}) bus.AddListener(kKey, listener);
  EXPECT_EQ(Dispatch(), "12");
  EXPECT_EQ(Dispatch(), "");
}

TEST(Module_Event_System, CallsAsOftenAsAddedAndRefusesChanges) {
  Screen screen;
  const MavoGame::event_delegate listener(&screen, &Screen::Hear);
  // Added twice and called twice, hence the two digits for one event.
  for (int time = 0; time < 2; ++time) Module_Event_System::addEventListener(EventID::Event_StartGame, listener);
  Module_Event_System::dispatchEvent(EventID::Event_StartGame, 1);
  EXPECT_EQ(screen.heard, "11");
  const MavoGame::event_delegate remover = [&](const Value&) {
    Module_Event_System::removeEventListener(EventID::Event_StartGame, listener);
  };
  Module_Event_System::addEventListener(EventID::Event_StartGame, remover);
  // Both entries of listener hear the 2 before remover runs. Its removal takes both out before the
  // error is raised, which is why the 3 below is not heard. That dispatch does not throw, since
  // nothing is left to remove.
  EXPECT_THROW(Module_Event_System::dispatchEvent(EventID::Event_StartGame, 2), Engine::Error);
  Module_Event_System::dispatchEvent(EventID::Event_StartGame, 3);
  EXPECT_EQ(screen.heard, "1122");
  // The bus is static and would otherwise keep a delegate that refers to locals of this test.
  Module_Event_System::removeEventListener(EventID::Event_StartGame, remover);
}

}  // namespace
