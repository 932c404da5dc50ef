/*
 * Drives a SceneCamera with simulated touches and mouse input and checks the exact order of the
 * events it raises. Each test builds its own small scene, in which script listeners write every
 * event as words into the Lua list `events`. Input is set on InputControl first, then a frame
 * runs, then the list is read as one text joined by "; " and emptied. An expected text therefore
 * covers what happened since the last reading, and an empty one means that no listener was called.
 */
#include "city/input/SceneCamera.h"

#include <gtest/gtest.h>

#include "engine/device/Application.h"
#include "engine/device/InputControl.h"
#include "engine/device/Screen.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "support/GameWorld.h"
#include "ui/root/windows/MVUIManager.h"

namespace {

using Engine::InputControl;
using Engine::TouchPhase;

// One unit is one pixel. The node "house" covers 200 to 600 in x and y; all else falls through to "city".
class CameraWorld : public GameWorld {
 public:
  explicit CameraWorld(Engine::Platform platform) {
    Engine::Application::current.platform = platform;
    Engine::Node* city = Make("city");
    house = Make("house", city);
    house->SetLocalPosition({400, 400, 10});
    house->Add<Engine::BoxCollider>()->SetSize({400, 400, 1});
    Engine::Node* node = Make("camera", city);
    node->SetLocalPosition({640, 360, 0});
    auto* camera = node->Add<Engine::Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 360;
    // `camera` has to be a global before the script below runs, because the script hangs its
    // listeners on it.
    SetGlobal("camera", input = node->Add<SceneCamera>());
    // Short makes one word of each argument: a node gives its name, a number is printed with %g,
    // nil gives "nil" and a vector gives "x,y". The pcall catches the error that reading `name`
    // from something other than a node may raise. AllClick is set on the class SceneCamera, the
    // others on this one camera.
    Run(R"(
      events = {}
      local function Short(value)
        if type(value) ~= "userdata" then return type(value) == "number" and ("%g"):format(value) or tostring(value) end
        local isNode, name = pcall(function() return value.name end)
        return isNode and name or ("%g,%g"):format(value.x, value.y)
      end
      for name in ("Press Click DoubleClick Hover Scroll Drag DragStart DragEnd DragOver DragOut Drop Scale ScaleStart "
                   .. "ScaleEnd ScreenResize AllClick"):gmatch("%a+") do
        (name == "AllClick" and SceneCamera or camera)["on" .. name] = function(...)
          local words = {name}
          for index = 1, select("#", ...) do words[index + 1] = Short((select(index, ...))) end
          events[#events + 1] = table.concat(words, " ")
        end
      end
    )");
    Step(25);
  }

  // Runs one frame, then returns and empties the list. Events from earlier calls of Step are still
  // in it, so a test can step several times and collect the result here.
  std::string Frame() {
    Step();
    return Run("local text = table.concat(events, '; ') events = {} return text");
  }
  // The height is fixed at 400, which is inside the house, so x alone decides what is hit: 300 is
  // the house, 900 the city.
  std::string Finger(TouchPhase phase, float x, int32_t id = 0, int32_t taps = 1) {
    InputControl::SetTouch(id, phase, {x, 400}, taps);
    return Frame();
  }

  // Plain pointers into the scene: neither may be used once the city node above them is destroyed.
  Engine::Node* house;
  SceneCamera* input;
};

// The finger may slip a little, here from 300 to 310, and still click. A tap count of 2 adds
// DoubleClick after the usual click events. Holding for 11 more frames leaves just the release.
TEST(SceneCamera, ABriefTapClicksAndALongPressDoesNot) {
  CameraWorld world(Engine::Platform::Android);
  EXPECT_EQ(world.Finger(TouchPhase::Began, 300), "Press house true");
  EXPECT_TRUE(world.input->IsPressed(world.house));
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 310), "Press house false; Click house; AllClick house");

  world.Finger(TouchPhase::Began, 300, 0, 2);
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 300, 0, 2),
            "Press house false; Click house; AllClick house; DoubleClick house");

  EXPECT_EQ(world.Finger(TouchPhase::Began, 900), "Press city true");
  world.Step(11);
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 900), "Press city false");
  // The camera is centred on x = 640, so the view ends at 1280 and a finger at 1300 touches
  // nothing.
  EXPECT_EQ(world.Finger(TouchPhase::Began, 1300), "");
}

// The release arrives in one long frame of 0.5. It must still count as a brief tap, although the
// press seems to last far longer than a normal one.
TEST(SceneCamera, ATapDuringAHitchClicks) {
  CameraWorld finger(Engine::Platform::Android);
  finger.Finger(TouchPhase::Began, 300);
  InputControl::SetTouch(0, TouchPhase::Ended, {300, 400});
  finger.Step(1, 0.5);
  EXPECT_EQ(finger.Frame(), "Press house false; Click house; AllClick house");
}

// Moving 30 pixels is not yet a drag, 50 is. The first Drag reports the whole way from the press,
// 350 - 300 = 50, so the 30 held back are not lost; later ones report the way since the last
// frame. A finished drag gives Drop and no Click.
TEST(SceneCamera, ADragStartsPastTheThresholdOrOnAnotherNode) {
  CameraWorld world(Engine::Platform::Android);
  world.Finger(TouchPhase::Began, 300);
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 330), "");
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 350), "DragStart house; DragOver house house; Drag house 50,0");
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 355), "Drag house 5,0");
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 355),
            "DragOut house house; DragEnd house; Press house false; Drop house house");

  // Ten pixels are below the threshold, but the house ends at 600, so 605 is already over the city
  // and the drag starts anyway. The pair of DragStart and DragOver comes twice in this case,
  // before the single Drag.
  world.Finger(TouchPhase::Began, 595);
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 605),
            "DragStart house; DragOver house house; DragStart house; DragOver house house; Drag house 10,0");
}

// Scale reports the change of the distance between the fingers: from 300 and 400 to 300 and 500 it
// grows from 100 to 200, hence 100, and moving the first finger to 320 leaves 180, hence -20.
// ScaleStart gives the middle, (300 + 500) / 2 = 400.
TEST(SceneCamera, TwoFingersPinchAndDoNotDrag) {
  CameraWorld world(Engine::Platform::Ios);
  world.Finger(TouchPhase::Began, 300);
  EXPECT_EQ(world.Finger(TouchPhase::Began, 400, 1), "Press house true");
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 500, 1), "ScaleStart nil 400,400; Scale house 100");
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 320), "Scale house -20");
  // The frame in which one of two fingers lifts reports nothing. The next frame ends the pinch and
  // releases that finger, so the test needs the extra Frame.
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 500, 1), "");
  EXPECT_EQ(world.Frame(), "ScaleEnd nil; Press house false");
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 320), "Press house false") << "a brief pinch is no click";
  EXPECT_FALSE(world.input->IsPressed(world.house));
}

// The pinch takes over without ending the drag of finger 0. The drag's closing events wait until
// that finger has lifted and come after ScaleEnd; finger 1, which never dragged, gets a plain
// release.
TEST(SceneCamera, ADragThatTurnsIntoAPinchEndsWithItsFinger) {
  CameraWorld world(Engine::Platform::Android);
  world.Finger(TouchPhase::Began, 300);
  world.Finger(TouchPhase::Moved, 350);
  world.Finger(TouchPhase::Began, 400, 1);
  world.Finger(TouchPhase::Moved, 500, 1);
  EXPECT_TRUE(world.input->isZooming);
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 350), "");
  EXPECT_EQ(world.Frame(), "ScaleEnd nil; DragOut house house; DragEnd house; Press house false; Drop house house");
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 500, 1), "Press house false");
}

// The node that loses the pointer hears of it before the new one does. While the button is down
// there is no new Hover; it comes again on release, ahead of Click.
TEST(SceneCamera, TheMouseHoversClicksAndScrolls) {
  CameraWorld world(Engine::Platform::Desktop);
  InputControl::MoveMouse({900, 400});
  EXPECT_EQ(world.Frame(), "Hover city true");
  InputControl::MoveMouse({300, 400});
  EXPECT_EQ(world.Frame(), "Hover city false; Hover house true");
  InputControl::SetButton(1, true);
  EXPECT_EQ(world.Frame(), "Press house true");
  InputControl::SetButton(1, false);
  EXPECT_EQ(world.Frame(), "Press house false; Hover house true; Click house; AllClick house");

  InputControl::Scroll(1);
  // The first notch opens a zoom with ScaleStart, and the second continues it without another. By
  // the end isZooming is false again, although no ScaleEnd was reported.
  EXPECT_EQ(world.Frame(), "ScaleStart nil 300,400; Scroll house 1");
  InputControl::Scroll(-2);
  EXPECT_EQ(world.Frame(), "Scroll house -2");
  Engine::Screen::current.height = 700;
  EXPECT_EQ(world.Frame(), "ScreenResize");
  EXPECT_FALSE(world.input->isZooming);
}

TEST(SceneCamera, APointerThatIsReleasedOverTheUiOrBesideTheWindowHoldsNothing) {
  CameraWorld mouse(Engine::Platform::Desktop);
  // The frame after the move swallows any Hover events, so that the check sees the press alone.
  const auto press = [&] {
    InputControl::MoveMouse({300, 400});
    mouse.Frame();
    InputControl::SetButton(0, true);
    EXPECT_EQ(mouse.Frame(), "Press house true");
  };
  press();
  // With the flag set, the release still lets go of the house but gives no click. Moving 50 pixels
  // afterwards, enough for a drag, must then stay silent.
  MVUIManager::hasEventCurFrame = true;
  InputControl::SetButton(0, false);
  EXPECT_EQ(mouse.Frame(), "Press house false; Hover house true");
  MVUIManager::hasEventCurFrame = false;
  InputControl::MoveMouse({350, 400});
  EXPECT_EQ(mouse.Frame(), "");

  press();
  InputControl::MoveMouse({350, 400});
  EXPECT_EQ(mouse.Frame(), "DragStart house; DragOver house house; Drag house 50,0");
  // Outside the window there is nothing under the pointer, yet the drag is closed completely and
  // the drop names the house, the last node it was over.
  InputControl::MoveMouse({-20, 400});
  InputControl::SetButton(0, false);
  EXPECT_EQ(mouse.Frame(), "DragOut house house; DragEnd house; Press house false; Hover house true; Drop house house");
}

// The flag hides the lift in its own frame. The release follows one frame later, without a click,
// even though the flag is still set.
TEST(SceneCamera, AFingerThatIsLiftedWhileAnotherIsOnTheUiHoldsNothing) {
  CameraWorld world(Engine::Platform::Android);
  world.Finger(TouchPhase::Began, 300);
  MVUIManager::hasEventCurFrame = true;
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 300), "");
  EXPECT_EQ(world.Frame(), "Press house false");
  MVUIManager::hasEventCurFrame = false;
}

// The finger goes down while the camera's node is inactive. Its later move of 100 pixels and its
// lift are ignored; the next touch counts as usual.
TEST(SceneCamera, AFingerThatWasDownBeforeItBelongsToWhatWasShownThen) {
  CameraWorld world(Engine::Platform::Android);
  world.input->GetNode().SetActive(false);
  world.Finger(TouchPhase::Began, 300);
  world.input->GetNode().SetActive(true);
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 400), "");
  EXPECT_EQ(world.Finger(TouchPhase::Ended, 400), "");
  EXPECT_EQ(world.Finger(TouchPhase::Began, 300), "Press house true");
}

// The first frame after activation must take the distance of 200 as its starting point, not as a
// change. Moving to 520 then gives 20 around the middle (300 + 520) / 2 = 410. Scale names nil
// since neither finger pressed a node.
TEST(SceneCamera, TwoFingersThatWereDownBeforeItZoomOnlyByWhatTheyMove) {
  CameraWorld world(Engine::Platform::Android);
  world.input->GetNode().SetActive(false);
  world.Finger(TouchPhase::Began, 300);
  world.Finger(TouchPhase::Began, 500, 1);
  world.input->GetNode().SetActive(true);
  EXPECT_EQ(world.Frame(), "");
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 520, 1), "ScaleStart nil 410,400; Scale nil 20");
}

TEST(SceneCamera, ListenersMayDestroyTheNodeAndTheCamera) {
  CameraWorld world(Engine::Platform::Android);
  // Destroying the city takes the house and the camera with it in the middle of the event
  // sequence. The script's listener has already noted the house by name; the events that follow in
  // the same frame must cope with nil and log no exception.
  world.input->onDragStart.Add([&](Engine::Node*) { Engine::DestroyNow(world.house->Parent()); });
  world.Finger(TouchPhase::Began, 300);
  EXPECT_EQ(world.Finger(TouchPhase::Moved, 400), "DragStart house; DragOver nil nil; Drag nil 100,0");
  EXPECT_EQ(world.log.Texts(Engine::LogType::Exception), std::vector<std::string>());
}

TEST(SceneCamera, AScriptFillsARecordAndProcessesIt) {
  CameraWorld world(Engine::Platform::Android);
  world.SetGlobal("house", world.house);
  // The second GetTouch(5) has to return the same record as the first, or currentTouch would have
  // no house to press. One call of ProcessTouch then gives both press and release, and so a click.
  world.Run(R"(
    camera.currentTouch = camera:GetTouch(5)
    camera:GetTouch(5).current = house
    camera:ProcessTouch(true, true)
  )");
  EXPECT_EQ(world.Frame(), "Press house true; Press house false; Click house; AllClick house");
}

}  // namespace
