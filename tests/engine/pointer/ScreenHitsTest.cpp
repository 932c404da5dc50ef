// Canvases, kit screens and developer panels share the taps. Who is seen where is tested in
// desktop/SeenAndTappedTest.cpp.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitScreen.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Gui.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/TypeInfo.h"

using namespace Engine;

namespace {

using Lines = std::vector<std::string>;

// Notes its presses, and disappears with the first when it is told to.
class Cover : public Component, public PointerDownHandler {
 public:
  bool closes = false;
  void OnPointerDown(PointerEvent&) override {
    World::Note("canvas");
    if (closes) GetNode().SetActive(false);
  }
};

// The button covers 600 to 680 by 320 to 400, and so the middle of the screen at 640, 360. The
// label covers the whole screen.
class Panel : public Component {
 public:
  void OnGui() override {
    Gui::Label({0, 0, 2000, 2000}, "frames per second");
    Gui::Button({600, 320, 80, 80}, "log");
  }
};

// Lays a kit button and a canvas image, both 100 wide, over the same spot, so that only their
// order decides who gets the press.
class ScreenHitsTest : public KitScreen {
 protected:
  ScreenHitsTest() {
    Node* panelNode = World::Make("panel");
    panel = panelNode->Add<KitPanel>();
    Node* button = MakeArea("button", {-50, -50, 100, 100}, 1, panelNode);
    KitEventRelay::Of(*button).listeners.press.Add([](Node*, bool isDown) {
      if (isDown) World::Note("kit");
    });
    Node* root = World::Make("canvas");
    canvas = root->Add<Canvas>();
    canvas->SetCamera(camera);
    canvas->SetMode(CanvasMode::BeforeCamera);
    root->Add<CanvasReceiver>();
    cover = World::Make("cover", root)->Add<Cover>();
    cover->GetNode().Add<Image>();
    cover->GetNode().Rect()->SetSize({100, 100});
  }

  Lines PressMiddle() {
    Press({0, 0});
    Release();
    return world.TakeTrace();
  }

  KitPanel* panel;
  Canvas* canvas;
  Cover* cover;
};

// With equal orders, as at the end with 1 and 1, the canvas is in front; the kit needs the higher
// one.
TEST_F(ScreenHitsTest, OnlyTheSystemInFrontHearsOfAPress) {
  EXPECT_EQ(PressMiddle(), Lines({"canvas"}));
  panel->SetSortingOrder(1);
  EXPECT_EQ(PressMiddle(), Lines({"kit"}));
  canvas->SetSortingOrder(1);
  EXPECT_EQ(PressMiddle(), Lines({"canvas"}));
}

// The cover is gone before the release, and still the rest of this press must not reach the kit
// button. The next press does.
TEST_F(ScreenHitsTest, APressThatClosesAWindowDoesNotReachTheOneBehind) {
  cover->closes = true;
  EXPECT_EQ(PressMiddle(), Lines({"canvas"}));
  EXPECT_EQ(PressMiddle(), Lines({"kit"}));
}

// A step lets OnGui run before the press, and another lets the button go after disabling. A press
// at 45 is past the button, which ends 40 from the middle, but still on the cover, which reaches
// 50.
TEST_F(ScreenHitsTest, ButtonsOfDeveloperPanelsHideWhatIsBehindAndLabelsDoNot) {
  auto* gui = World::Make("tools")->Add<Panel>();
  world.Step();
  EXPECT_EQ(PressMiddle(), Lines());
  Press({45, 0});  // beside the button, on the label
  Release();
  EXPECT_EQ(world.TakeTrace(), Lines({"canvas"}));
  gui->SetEnabled(false);
  world.Step();
  EXPECT_EQ(PressMiddle(), Lines({"canvas"}));
}

}  // namespace
