/*
 * Checks the window and its input at two levels. The first test runs a whole Session on a virtual
 * X display, where xdotool moves the mouse and types, and frames run until the effect shows. The
 * others fill in SDL events by hand, give them to a WindowInput and step the world, after which
 * the engine's touches and state show what became of them.
 */
#include <SDL2/SDL.h>
#include <signal.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <memory>
#include <thread>

#include "desktop/Scenes.h"
#include "desktop/Session.h"
#include "desktop/window/WindowInput.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/ApplicationControl.h"
#include "engine/device/Clipboard.h"
#include "engine/device/Screen.h"
#include "engine/pointer/Receivers.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

// An X server without a screen, which is this process's display while it lives.
class VirtualDisplay {
 public:
  // The shell prints its process number and then becomes Xvfb through exec, so the number is the
  // server's own. With -displayfd the server picks a free display and prints its number once it is
  // ready, so reading both also waits for it.
  VirtualDisplay() : m_output(popen("echo $$; exec Xvfb -displayfd 1 -screen 0 1280x720x24 2>/dev/null", "r")) {
    int number = 0;
    if (fscanf(m_output, "%d %d", &m_process, &number) == 2)
      setenv("DISPLAY", (":" + std::to_string(number)).c_str(), 1);
  }
  ~VirtualDisplay() {
    unsetenv("DISPLAY");
    // pclose waits for the server to end, so it has to be told to stop first. A number of 0 was
    // never read, and kill would take it for this whole process group.
    if (m_process > 0) kill(m_process, SIGTERM);
    pclose(m_output);
  }

 private:
  FILE* m_output;
  int m_process = 0;
};

}  // namespace

TEST(Window, AClickAndTypedTextReachAButtonAndAField) {
  // Made before the session, which needs DISPLAY to open its window, and destroyed after it.
  const VirtualDisplay display;
  World world;
  Desktop::Session session(true, false);
  Node* canvas = MakeScreenCanvas();
  canvas->Add<CanvasReceiver>();
  int clicks = 0;
  AddImage(canvas, {0, 620, 200, 100}, Colour::Red)->GetNode().Add<Button>()->clicked.Add([&] { ++clicks; });
  Node& box = AddImage(canvas, {0, 0, 400, 100}, Colour::Blue)->GetNode();
  auto* field = box.Add<InputField>();
  field->SetLabel(AddAt<Text>(&box, {0, 0, 400, 100}));
  world.Step();
  const auto sendAndWait = [&](const std::string& command, const auto& isDone) {
    EXPECT_EQ(std::system(("xdotool " + command).c_str()), 0);
    // Input arrives through the X server at some later frame, so frames run until it has taken
    // effect, for at least a minute before giving up.
    for (int frame = 0; frame < 30'000 && !isDone(); ++frame) {
      session.BeforeFrame();
      world.Step();
      session.AfterFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return isDone();
  };
  // xdotool counts from the top and the canvas from the bottom: on a screen 720 high, 50 is 670 on
  // the canvas, within the button's 620 to 720. Likewise 670 below is 50, within the field.
  EXPECT_TRUE(sendAndWait("mousemove 100 50 click 1", [&] { return clicks == 1; }));
  EXPECT_TRUE(sendAndWait("mousemove 100 670 click 1", [&] { return field->IsFocused(); }));
  EXPECT_TRUE(sendAndWait("type Hello", [&] { return field->GetText() == "Hello"; })) << field->GetText();
  EXPECT_TRUE(sendAndWait("key BackSpace", [&] { return field->GetText() == "Hell"; }));
  Clipboard::SetText("o");
  // Asks SDL itself, to see that the engine's clipboard reaches the system's. The text is the
  // caller's to free, with SDL_free.
  const std::unique_ptr<char, void (*)(void*)> copied(SDL_GetClipboardText(), SDL_free);
  EXPECT_STREQ(copied.get(), "o");
  EXPECT_TRUE(sendAndWait("key ctrl+v", [&] { return field->GetText() == "Hello"; })) << field->GetText();
  EXPECT_TRUE(sendAndWait("search --name game windowsize 800 600", [&] { return Screen::current.width == 800; }));
  EXPECT_EQ(clicks, 1);
}

TEST(Window, AMouseThatLeavesTheWindowDragsAlongItsEdge) {
  World world;
  Desktop::WindowInput input;
  SDL_Event press{.button = {}}, move{.motion = {}};
  press.button.type = SDL_MOUSEBUTTONDOWN;
  press.button.button = SDL_BUTTON_LEFT;
  press.button.x = press.button.y = 100;
  move.motion.type = SDL_MOUSEMOTION;
  // Both are far outside the window. x stops at 0, and y, which SDL counts downward, stops at the
  // lowest row, which is 1 in the engine's upward count.
  move.motion.x = -300;
  move.motion.y = 5000;
  for (const SDL_Event& event : {press, move}) {
    input.Take(event);
    world.Step();
  }
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].position, Vector2(0, 1));
}

TEST(Window, FingersCountTheirTaps) {
  World world;
  Desktop::WindowInput input;
  const auto tap = [&](uint32_t milliseconds, float x) {
    SDL_Event finger{.tfinger = {}};
    finger.tfinger.x = x;
    // The time between taps is taken from the events, so the test needn't wait: 300 milliseconds
    // later at the same place counts on, and 1000 later starts again at 1.
    finger.tfinger.timestamp = milliseconds;
    finger.tfinger.type = SDL_FINGERDOWN;
    input.Take(finger);
    world.Step();
    const int32_t count = Input::Touches().at(0).tapCount;
    finger.tfinger.type = SDL_FINGERUP;
    input.Take(finger);
    // The finger must be gone before the next tap, which would otherwise not be the first touch in
    // the list.
    world.Step(2);
    return count;
  };
  EXPECT_EQ(tap(1000, 0.5f), 1);
  EXPECT_EQ(tap(1300, 0.5f), 2);
  EXPECT_EQ(tap(1500, 0.9f), 1) << "elsewhere";
  EXPECT_EQ(tap(2500, 0.9f), 1) << "too late";
}

TEST(Window, TheWheelWithControlHeldIsAPinch) {
  World world;
  Desktop::WindowInput input;
  SDL_Event command{.key = {}}, wheel{.wheel = {}};
  command.key.type = SDL_KEYDOWN;
  command.key.keysym.sym = SDLK_LGUI;
  wheel.wheel.type = SDL_MOUSEWHEEL;
  wheel.wheel.preciseY = 1;
  input.Take(command);
  input.Take(wheel);
  const auto spreadAfterFrame = [&] {
    input.Poll(1);
    world.Step();
    return Input::Touches().size() == 2 ? Input::Touches()[1].position.x - Input::Touches()[0].position.x : 0;
  };
  const float first = spreadAfterFrame();
  EXPECT_GT(first, 0);
  // One turn of the wheel is spread over several frames, in which two touches move apart; after
  // some more frames both must have been lifted.
  EXPECT_GT(spreadAfterFrame(), first);
  for (int frame = 0; frame < 15; ++frame) spreadAfterFrame();
  EXPECT_TRUE(Input::Touches().empty());
}

TEST(Window, MinimisingPausesLosingTheFocusEndsThePressAndClosingQuits) {
  World world;
  world.Make("game")->Add<HookTracer>();
  Desktop::WindowInput input;
  const auto tell = [&](Uint8 what) {
    SDL_Event event{.window = {}};
    event.window.type = SDL_WINDOWEVENT;
    event.window.event = what;
    input.Take(event);
    world.Step();
  };
  SDL_Event press{.button = {}};
  press.button.type = SDL_MOUSEBUTTONDOWN;
  press.button.button = SDL_BUTTON_LEFT;
  input.Take(press);
  world.Step();
  ASSERT_EQ(Input::Touches().size(), 1u);
  // The button was not released, so the press has to end as cancelled, or it would stay held while
  // the window is without focus.
  tell(SDL_WINDOWEVENT_FOCUS_LOST);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Cancelled);
  EXPECT_FALSE(Input::IsButtonHeld(0));

  tell(SDL_WINDOWEVENT_MINIMIZED);
  tell(SDL_WINDOWEVENT_RESTORED);
  // The tracer may note other hooks as well, so the trace need only contain these two.
  EXPECT_THAT(world.TakeTrace(), testing::IsSupersetOf({"game paused", "game resumed"}));
  input.Take({.type = SDL_QUIT});
  EXPECT_TRUE(ApplicationControl::HasQuit());
}
