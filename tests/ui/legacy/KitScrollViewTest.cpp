/*
 * Checks the scroll view over plain content in both generations: where it begins, how dragging,
 * the bar and floating nodes keep in step, how named nodes are brought into view, and which
 * callbacks pulls and swipes set off. MakeColumn builds the content, UpdateView places the view,
 * and Middle() then tells the point of the content at the view's centre. Script callbacks made by
 * note append words to one string, which TakeHeard returns and empties, so their order and number
 * can be compared. A last test covers the camera that only the first generation has.
 */
#include "support/ScopedPort.h"
#include "ui/legacy/KitWorld.h"
#include "ui/root/SceneLooks.h"

namespace {

using testing::IsEmpty;

class KitScrollViews : public KitViewWorld {
 protected:
  // Blocks of 300 by 200, named "0" and so on.
  void MakeColumn(int count, std::string_view attributes = "") {
    // Ten blocks fill 1000 down to -1000 around the middle of the content, so block i is centred
    // at 900 - 200 * i.
    std::string blocks;
    for (int i = 0; i < count; ++i) blocks += Box(std::to_string(i), 300, 200, "<BoxCollider size='300 200 0'/>");
    BuildView("MVScrollView", "Vertical", blocks, attributes);
    world.Run("heard = '' function note(word) return function() heard = heard .. word end end");
  }
  // Empties the string as it reads it, so each check sees only the words added since the one
  // before.
  std::string TakeHeard() { return world.Run("local words = heard heard = '' return words"); }
  float BarAlpha() const { return At("view/bar")->Get<Engine::KitWidget>()->Alpha(); }
};

TEST_P(KitScrollViews, BeginsAtItsLeadingEdgeWithTheBarInStep) {
  MakeColumn(10, "m_offset_index='1'");
  view->m_float_window_list = {At("view/float")};
  world.Run("view:SetOnRefresh(note('refresh')) view:UpdateView(true)");
  EXPECT_EQ(TakeHeard(), "refresh");
  // The view is 600 high, so its centre can go from 1000 - 300 = 700 to -700. The bar covers 600 /
  // 2000 = 0.3.
  EXPECT_THAT(Middle(), IsNear(0, 700));
  EXPECT_NEAR(Bar().Value(), 0, 1e-3);
  EXPECT_NEAR(Bar().BarSize(), 0.3, 1e-3);

  const int shift = IsFirst() ? 3000 : 0;
  Drag({0, 350});
  EXPECT_THAT(Middle(), IsNear(0, 350));
  // 350 of the 1400 that the view can travel.
  EXPECT_NEAR(Bar().Value(), 0.25, 1e-2);
  EXPECT_THAT(At("view/bar")->Position() - At("view/float")->Position(), IsNear(150, -300));
  // The first generation moves its camera over the content, so a floating node has to travel the
  // same 350 to stay in place on the screen. In the second it stays where it is.
  EXPECT_THAT(At("view/float")->Position(), IsNear(shift, IsFirst() ? -350 : 0));

  EXPECT_EQ(BarAlpha(), 1);
  world.Step(100);
  EXPECT_EQ(BarAlpha(), 0);

  world.Run("view.m_drag_forward = false view:UpdateView(true)");
  EXPECT_THAT(Middle(), IsNear(0, -700));
  EXPECT_NEAR(Bar().Value(), 1, 1e-3);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_P(KitScrollViews, ShortContentStaysAtTheTop) {
  MakeColumn(1, "m_drag_forward='false'");
  world.Run("view:UpdateView(true)");
  // The block reaches from 100 to -100. With its top at the view's top the centre is at 100 - 300
  // = -200, even though this view would otherwise begin at its end.
  EXPECT_THAT(Middle(), IsNear(0, -200));
  EXPECT_EQ(Bar().BarSize(), 1);
}

TEST_P(KitScrollViews, ContentThatWasTakenOutComesBackToItsPlace) {
  MakeColumn(1);
  world.Run("view:UpdateView(true)");
  const Vector2 place = LocalAt("view/content/0");
  Node* block = At("view/content/0");
  // The view is updated once while its content is empty. That must not shift the place to which
  // the block returns.
  block->SetParent(screen);
  world.Run("view:UpdateView(true)");
  block->SetParent(At("view/content"));
  world.Run("view:UpdateView(true)");
  EXPECT_EQ(LocalAt("view/content/0"), place);
}

TEST_P(KitScrollViews, BringsNodesIntoView) {
  MakeColumn(10);
  world.Run("view:UpdateView(true)");
  // Both calls run, since the first has to give False for the second to be asked.
  EXPECT_EQ(world.Run("return view:PreviewTrans('none', true) or view:ConstrainTrans('none', true)"), "False");
  world.Run("view:PreviewTrans('5', false, note('there'), 10)");
  EXPECT_THAT(Middle(), IsNear(0, 700));
  world.Step(60);
  // Block 5 is centred at -100, and the offset adds 10.
  EXPECT_THAT(Middle(), IsNear(0, -90));
  world.Run("view:PreviewTrans('9', true)");
  // Block 9 is centred at -900, but the view stops at the end of the content.
  EXPECT_THAT(Middle(), IsNear(0, -700));

  world.Run("view:ConstrainTrans('2', false, note(' again'))");
  world.Step(60);
  // ConstrainTrans goes only as far as needed to show the whole block and does not centre it. The
  // top of block 2 is at 600, so the centre stops at 300 and not at 500.
  EXPECT_THAT(Middle(), IsNear(0, 300));
  EXPECT_EQ(TakeHeard(), "there again");
  world.Run("view:SetCameraPosition(0, 0, 0, screen:Find('view/content/4'))");
  EXPECT_THAT(Middle(), IsNear(0, 100));
}

TEST_P(KitScrollViews, TellsOfPullsPastTheEnd) {
  MakeColumn(10, "m_drag_forward='false'");
  world.Run(R"(view:UpdateView(true) view:SetDragCallback(note('in'), note('out'), note('refresh'), 50)
    view:SetDragBottomCallback(note(' bottom'), 80) view:SetLeftOrRightDragCallBack(note('left'), note('right'), 0))");
  // The limits are 50 and 80: a pull of 40 passes neither, 60 passes the first and 100 both. The
  // left and right callbacks have a limit of 0 and still stay silent, as these pulls are vertical.
  for (const auto& [pull, heard] : {std::pair{40.0f, ""}, {60.0f, "refresh"}, {100.0f, "refresh bottom"}}) {
    Drag({0, pull});
    EXPECT_EQ(TakeHeard(), heard);
    // The frames are so short that the spring hardly moves between the calls. OnUpdate runs five
    // times and more, yet the word may come only once.
    for (int frame = 0; frame < 5; ++frame, world.Step(1, 1e-4)) view->OnUpdate();
    EXPECT_EQ(TakeHeard(), pull < 100 ? "in" : "out") << "the spring has had one frame";
    world.Step(60);
    EXPECT_THAT(Middle(), IsNear(0, -700));
  }
  world.Run("view:Draggable(false)");
  Drag({0, -100});
  EXPECT_THAT(Middle(), IsNear(0, -700));
}

TEST_P(KitScrollViews, TellsOfSwipes) {
  MakeColumn(3);
  world.Run(R"(view:SetDirect(ScrollDirction.Horizontal) view:UpdateView(true)
    view:SetLeftOrRightDragCallBack(note('left'), note('right'), 50))");
  // Swiping left by more than 50 tells of "right" and the other way round; 40 is too short for
  // either.
  for (const auto& [swipe, heard] : {std::pair{-60.0f, "right"}, {60.0f, "left"}, {40.0f, ""}}) {
    Drag({swipe, 0});
    EXPECT_EQ(TakeHeard(), heard);
    world.Step(60);
  }
}

INSTANTIATE_TEST_SUITE_P(Generation, KitScrollViews, testing::Values(1, 2));

using CameraScrollView = KitScrollViews;

// The alias gives this test a suite name of its own, so that it can be instantiated for the first
// generation alone. The container is 640 by 360 in the middle of a screen 1280 wide: the camera's
// rectangle begins at 320 / 1280 = 0.25, and its orthographic size is half the height, 180.
// Turning the view off and on takes its camera off the overlay stack and puts it back, in that
// order.
TEST_P(CameraScrollView, FollowsItsContainerAndJoinsTheOverlayStack) {
  struct Stack : SceneLooks {
    void AddOverlayCamera(Engine::Camera&) override { World::Note("add"); }
    void RemoveOverlayCamera(Engine::Camera&) override { World::Note("remove"); }
  };
  Plugged<Stack> stack;
  MakeColumn(1);
  world.Run(
      R"(local box = view.node:GetComponent('RenderContainer') box.m_size = Engine.Vector2(640, 360) box:ForceRefresh()
    view:SetCameraDepthIsInit(true) view.enabled = false view.enabled = true)");
  const Engine::Camera& camera = *At("view/mover")->Get<Engine::Camera>();
  EXPECT_NEAR(camera.rectangle.x, 0.25, 1e-4);
  EXPECT_NEAR(camera.orthographicSize, 180, 0.01);
  EXPECT_THAT(At("view/mover")->Get<Engine::BoxCollider>()->Size(), IsNear(640, 360));
  EXPECT_THAT(world.TakeTrace(), testing::ElementsAre("remove", "add"));
}

INSTANTIATE_TEST_SUITE_P(Generation, CameraScrollView, testing::Values(1));

}  // namespace
