/*
 * Checks who hears a log line and when. Thread listeners are called at once on the thread that
 * writes; main listeners hear lines of other threads when the main thread runs its next frame, and
 * its own lines immediately. LogCapture records what was written, independently of the listeners
 * under test. The fixture's Frame stands for the part of a frame that delivers the waiting lines.
 */
#include "engine/device/Log.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

#include "engine/device/WorkControl.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Error.h"
#include "support/LogCapture.h"

using namespace Engine;
using Texts = std::vector<std::string>;

namespace {

class LogTest : public testing::Test {
 protected:
  ~LogTest() override { SceneControl::Reset(); }

  static Log::Listener Into(Texts& texts) {
    // The listener keeps a reference, so texts must outlive the last line that is logged while it
    // is registered.
    return [&texts](const LogLine& line) { texts.push_back(line.text); };
  }
  static void Frame() {
    WorkControl::BeginFrame();
    WorkControl::RunPosted();
  }

  LogCapture log;
};

TEST_F(LogTest, LinesOfAWorkerReachTheirThreadAtOnceAndTheMainThreadWithTheNextFrame) {
  Texts atOnce, onMain;
  Log::AddThreadListener(Into(atOnce));
  Log::AddMainListener(Into(onMain));
  std::thread worker([&] {
    Log::Error("first");
    Log::Error("second");
    // Checked on the worker itself, before the join, to prove that the lines did not wait for a
    // frame.
    EXPECT_EQ(atOnce, (Texts{"first", "second"}));
  });
  worker.join();
  EXPECT_EQ(onMain, Texts{});
  Frame();
  EXPECT_EQ(onMain, (Texts{"first", "second"}));

  Log::Info("third");
  EXPECT_EQ(onMain.back(), "third");
}

TEST_F(LogTest, ListenersMayWriteAndLeaveWithoutBeingToldOfIt) {
  Texts told;
  Log::AddThreadListener([&](const LogLine& line) {
    told.push_back(line.text);
    // This line is recorded but told to no thread listener; otherwise the listener would call
    // itself without end.
    Log::Warning("heard " + line.text);
  });
  int once = 0;
  // The number is known only after the call returns, so the lambda captures the variable by
  // reference and reads it when it is first told.
  once = Log::AddThreadListener([&](const LogLine&) {
    told.push_back("once");
    Log::RemoveListener(once);
  });
  Log::Info("a");
  Log::Info("b");
  EXPECT_EQ(told, (Texts{"a", "once", "b"}));
  EXPECT_EQ(log.Texts(), (Texts{"a", "heard a", "b", "heard b"}));
}

TEST_F(LogTest, ExceptionsSayTheirKind) {
  ScriptError error("no such field");
  error.SetStack("ui.lua:12");
  Log::Exception(error);
  Log::Exception(std::runtime_error("lost"));
  Log::Exception(RangeError("too far"));
  const std::vector<LogLine> lines = log.Lines();
  // A script error carries its own stack and the "LuaException" name; a standard exception is
  // named after its C++ type.
  EXPECT_EQ(lines[0].text, "LuaException: no such field");
  EXPECT_EQ(lines[0].stack, "ui.lua:12");
  EXPECT_EQ(lines[1].text, "std::runtime_error: lost");
  EXPECT_EQ(lines[1].type, LogType::Exception);
  EXPECT_NE(lines[2].stack, "");
}

TEST_F(LogTest, WritesNothingWhileSwitchedOff) {
  Texts told;
  Log::AddThreadListener(Into(told));
  Log::SetEnabled(false);
  Log::Error("unheard");
  Log::SetEnabled(true);
  Log::Error("heard");
  // The line written while the log was off is dropped, not held back until it is switched on.
  EXPECT_EQ(told, Texts{"heard"});
  EXPECT_EQ(log.Texts(LogType::Error), Texts{"heard"});
}

}  // namespace
