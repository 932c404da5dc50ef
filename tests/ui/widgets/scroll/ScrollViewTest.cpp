/*
 * Checks a scroll view from its scroll positions to the clipping of what it shows. The fixture
 * keeps one window, and a test puts views of known size into it, so expected positions follow from
 * plain arithmetic. Scrolls come from calls, from automatic motion over several steps or from
 * simulated drags, and callbacks write words into the trace that the tests read back. The later
 * tests cover the clip proxy, which serves pictures and effects that the view's own mask does not
 * reach, and the calls that scripts make.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/render/EffectRenderers.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/scroll/ClipProxy.h"
#include "ui/widgets/scroll/MVUIScrollView.h"
#include "ui/widgets/windows/DepthHelpers.h"
#include "ui/widgets/windows/ViewBase.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class WidgetScroll : public WidgetWorld {
 protected:
  // A viewport of 200 × 100 over a content of 1000 × 600, with a mark of 40 × 20 in the content's middle.
  MVUIScrollView* MakeView(const std::string& settings = "", const std::string& inside = "", Node* parent = nullptr) {
    // Settings become attributes of the scroll view, and inside is placed within the content. The
    // viewport leaves a scroll range of 1000 - 200 = 800 by 600 - 100 = 500. The view is updated
    // at once, so tests can scroll without a step first.
    Node* node = Build(
        "<Node name='view' size='200 100'><Image/><RectangleMask/><MVUIScrollView content='content' "
        "_clipProxy='proxy' " +
            settings +
            "/><Node name='proxy' size='0 0'><ClipProxy/></Node>"
            "<Node name='content' size='1000 600'><Node name='mark' size='40 20'/>" +
            inside + "</Node></Node>",
        parent ? parent : window);
    node->Get<MVUIScrollView>()->UpdateView(true);
    return node->Get<MVUIScrollView>();
  }
  // The way is given in the view's units and converted to pixels by comparing two points on the
  // screen. Adding it after the drag distance is used up moves the content by the full way.
  void Drag(const MVUIScrollView* view, Vector2 way) {
    // The content follows the finger from the drag distance on, which is 10 pixels.
    const Vector2 start = OnScreen(&view->GetNode()), begin = start + way.Normalized() * 10.1f;
    const Vector2 end = begin + OnScreen(&view->GetNode(), way) - start;
    Press(start);
    MoveTo(begin);
    MoveTo(end);
    Release(end);
  }

  Node* window = Build("<Node name='w_uiwindow' size='1334 750'><MVUIWindow/><ViewBaseLua/></Node>");
};

// The other tests set these fields as _verticalRevert and _horizontalRevert; both spellings must
// reach the same fields.
TEST_F(WidgetScroll, TemplatesKnowTheRevertsByTheNamesThatScriptsUse) {
  const MVUIScrollView* view = MakeView("VerticalRevert='true' HorizontalRevert='true'");
  EXPECT_TRUE(view->VerticalRevert && view->HorizontalRevert);
}

// A scroll position is the distance from the starting edge, whichever edge a revert makes that.
// The mark sits in the middle of the content, so the same numbers hold in all four cases.
TEST_F(WidgetScroll, DistancesMeanTheSameUnderEveryRevert) {
  for (const char* reverts :
       {"", "_verticalRevert='true'", "_horizontalRevert='true'", "_verticalRevert='true' _horizontalRevert='true'"}) {
    SCOPED_TRACE(reverts);
    MVUIScrollView* view = MakeView(reverts);
    const Node* mark = view->content->Find("mark");
    const auto markInView = [&] { return view->GetNode().ToLocal(mark->Position()); };
    // Values outside the range are clamped: 5000 to 800 and -7 to 0.
    view->ScrollTo({5000, -7});
    EXPECT_THAT(view->GetScrollPos(), IsAt(800, 0));
    view->ScrollRelative(-100, 30);
    EXPECT_THAT(view->GetScrollPos(), IsAt(700, 30));
    view->ScrollToCenter();
    EXPECT_THAT(markInView(), IsAt(0, 0));

    view->ResetScroll();
    EXPECT_TRUE(view->PreviewTrans("mark", true, Notes("there"), 10));
    EXPECT_THAT(markInView(), IsAt(-10, -10));
    view->ResetScroll();
    // Constraining scrolls just far enough to show the whole mark. It covers 480 to 520 and 290 to
    // 310, so its far edges need 520 - 200 = 320 and 310 - 100 = 210.
    EXPECT_TRUE(view->ConstrainTrans("mark", true, Notes("inside")));
    EXPECT_THAT(view->GetScrollPos(), IsAt(320, 210));
    // An unknown name returns false and its callback stays silent. NaN is refused with an
    // exception, as no clamping could turn it into a position.
    EXPECT_FALSE(view->PreviewTrans("none", true, Notes("wrong"), 0));
    EXPECT_THAT(world.TakeTrace(), ElementsAre("there", "inside"));
    EXPECT_THROW(view->ScrollTo({NAN, 0}), Engine::ArgumentError);
  }
}

TEST_F(WidgetScroll, AnAutomaticScrollLocksDragsUntilItEndsOrIsStopped) {
  MVUIScrollView* view = MakeView("direction='Vertical'");
  // Even a time of -1 gives a scroll that ends by itself: 300 of 400 after ten steps, arrived
  // within 22.
  view->AutoScrollToPos({0, 400}, Notes("arrived"), -1, false);
  world.Step(10);
  EXPECT_THAT(view->GetScrollPos(), IsAt(0, 300));
  EXPECT_FALSE(view->isVertical || view->CanPreviewTrans());
  EXPECT_GT(MVUIScrollView::ScrollingSqrDistance(), 100);
  world.Step(12);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("arrived"));
  // The end gives back the axes that were free before, which is vertical alone and not both.
  EXPECT_TRUE(view->isVertical && !view->isHorizontal);

  // The one that a finish callback starts can be stopped like any other.
  view->AutoScrollToPos(
      {0, 390}, [&] { view->AutoScrollToPos({}, Notes("wrong"), 1, false); }, 0.01f, true);
  world.Step(3);
  view->StopAutoScroll();
  world.Step(60);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  EXPECT_TRUE(view->isVertical);
  EXPECT_GT(view->GetScrollPos().y, 300);
}

TEST_F(WidgetScroll, AJumpEndsAnAutomaticScrollAndTheDragAxesStay) {
  MVUIScrollView* view = MakeView();
  view->SetDirect(MVUIScrollView::Direction::Vertical);
  for (const bool isReset : {false, true}) {
    view->AutoScrollToPos({0, 400}, Notes("wrong"), 1, false);
    world.Step(5);
    // Either jump has to cancel the motion, or the 90 steps that follow would carry the content on
    // to 400. The cancelled callbacks stay silent, as the trace at the end shows.
    isReset ? view->ResetScroll() : view->ScrollTo({0, 50});
    world.Step(90);
    EXPECT_THAT(view->GetScrollPos(), IsAt(0, isReset ? 0 : 50));
    EXPECT_TRUE(view->isVertical && !view->isHorizontal);
  }
  view->AutoScrollToPos({0, 400}, Notes("there"), 0.1f, false);
  view->Draggable(false);
  world.Step(20);
  EXPECT_FALSE(view->isVertical || view->isHorizontal) << "what a script chooses meanwhile counts";
  EXPECT_THAT(world.TakeTrace(), ElementsAre("there"));
}

TEST_F(WidgetScroll, ConstrainingLeavesDraggableAxesToTheirElasticity) {
  MVUIScrollView* view = MakeView();
  view->SetDirect(MVUIScrollView::Direction::Vertical);
  view->content->Rect()->SetAnchoredPosition({30, -40});
  // Only x is put right at once, because it cannot be dragged. The vertical axis keeps its -40
  // while dragging is allowed; once it is forbidden, the same call scrolls it back over several
  // steps.
  view->ConstrainToBounds(false);
  EXPECT_THAT(PlaceOf(view->content), IsAt(0, -40));
  view->Draggable(false);
  view->ConstrainToBounds(false);
  EXPECT_TRUE(view->IsAutoScrolling());
  world.Step(16);
  EXPECT_THAT(PlaceOf(view->content), IsAt(0, 0));
}

TEST_F(WidgetScroll, DragsTellOfOffsetsEdgesAndPages) {
  MVUIScrollView* view = MakeView("hasInertia='false'");
  // Inertia is off, so each drag ends exactly where the finger leaves it and the thresholds can be
  // worked out by hand.
  view->SetDirect(MVUIScrollView::Direction::Horizontal);
  view->SetDragCallback(Notes("in"), Notes("out"), {}, 50);
  view->SetDragTopCallback(Notes("top"), 20);
  view->SetDragBottomCallback(Notes("bottom"), 20);
  view->SetLeftOrRightDragCallBack(Notes("left"), Notes("right"), 40);
  view->SetEndDragCallback(Notes("end"));
  const auto heardOf = [&](float way) {
    Drag(view, {way, 0});
    Texts heard = world.TakeTrace();
    // A drag may repeat a word for several moves; only neighbouring repeats are dropped, so the
    // order of events stays visible.
    heard.erase(std::unique(heard.begin(), heard.end()), heard.end());
    return heard;
  };
  // The position goes from 0 to 10, then 100, then 55. In turns to out beyond 50, top needs less
  // than 20 from the start, and a page needs a way of more than 40, which 90 and 45 exceed. From
  // 770 the last drag reaches 785, leaving 15 to the end, less than bottom's 20.
  EXPECT_THAT(heardOf(-10), ElementsAre("in", "top", "end"));
  EXPECT_THAT(heardOf(-90), ElementsAre("in", "out", "right", "end"));
  EXPECT_THAT(heardOf(45), ElementsAre("out", "left", "end"));
  view->ScrollTo({770, 0});
  EXPECT_THAT(heardOf(-15), ElementsAre("out", "bottom", "end"));
}

// Closing the window in the middle of a drag must end the drag and switch off view and mask
// together.
TEST_F(WidgetScroll, ItRestsWhileItsWindowIsClosed) {
  MVUIScrollView* view = MakeView();
  Press(OnScreen(&view->GetNode()));
  MoveTo(OnScreen(&view->GetNode(), {0, 40}));
  EXPECT_TRUE(view->IsDragging());
  for (int i = 0; i < 3; ++i) {
    window->Get<ViewBase>()->SetAdaptLayerShow(window, false);
    EXPECT_FALSE(view->IsEnabled() || view->Mask()->IsEnabled() || view->IsDragging());
    window->Get<ViewBase>()->SetAdaptLayerShow(window, true);
    EXPECT_TRUE(view->IsEnabled() && view->Mask()->IsEnabled());
  }
  // Three rounds of opening must not add further listeners to the view's moved event.
  EXPECT_EQ(view->moved.Count(), 1);
}

TEST_F(WidgetScroll, TheProxyClipsNestedCanvasesAndEffectsWithinAnOuterView) {
  // The nested canvas sorts for itself, which takes the image and the sprite out of reach of the
  // view's own mask and leaves them to the proxy.
  const std::string nested = R"(<Node name='top' size='900 900'><Canvas ownSorting='true'/><Image/>
    <Node name='spark'><SpriteRenderer/></Node></Node>)";
  MVUIScrollView* outer = MakeView();
  MVUIScrollView* inner = MakeView("", nested, outer->content);
  const auto* image = inner->content->Find("top")->Get<Engine::Image>();
  auto* renderer = inner->content->GetBelow<Engine::Renderer>();
  renderer->SetSharedMaterial(Engine::New<Engine::Material>());
  inner->UpdateClip();
  // The inner view is centred in the outer one and then shifted by 50, so 200 - 50 = 150 of its
  // width stays visible. The picture gets this as a clip rectangle, the effect as two corners in
  // its material, in scaled units.
  outer->ScrollToCenter();
  outer->ScrollRelative(50, 0);
  world.Step();
  EXPECT_TRUE(image->IsClipped());
  EXPECT_THAT(image->Clip().Size(), IsAt(150, 100));
  const Engine::Vector4 area = renderer->OwnMaterial()->GetVector("_Area");
  EXPECT_THAT(Vector2(area.z - area.x, area.w - area.y) / MVUIManager::UIScale(), IsAt(150, 100));
  // At the start the outer view shows 0 to 200 of its content, while the inner one begins at 400.
  // With no overlap the area must become all zeros.
  outer->ResetScroll();
  world.Step();
  EXPECT_EQ(renderer->OwnMaterial()->GetVector("_Area"), Engine::Vector4());

  const auto* proxy = inner->GetNode().GetBelow<ClipProxy>();
  // The picture is already known to the proxy, so adding it again keeps the count at 1. A
  // destroyed one has to leave the list within a step.
  inner->AddMaskGraphic(*inner->content);
  EXPECT_EQ(proxy->MaskGraphicCount(), 1);
  Engine::DestroyNow(inner->content->Find("top"));
  world.Step();
  EXPECT_EQ(proxy->MaskGraphicCount(), 0);
}

TEST_F(WidgetScroll, APictureThatComesLaterIsClippedOnlyByTheProxyBelowANestedCanvas) {
  MVUIScrollView* view = MakeView("", "<Node name='top' size='900 900'><Canvas ownSorting='true'/></Node>");
  const auto* proxy = view->GetNode().GetBelow<ClipProxy>();
  // Directly in the content the view's mask already clips the picture, so the proxy does not take
  // it. Below the nested canvas it has to.
  view->AddMaskGraphic(*Build("<Node name='late' size='9 9'><Image/></Node>", view->content));
  EXPECT_EQ(proxy->MaskGraphicCount(), 0);
  view->AddMaskGraphic(*Build("<Node name='late' size='9 9'><Image/></Node>", view->content->Find("top")));
  EXPECT_EQ(proxy->MaskGraphicCount(), 1);
}

TEST_F(WidgetScroll, AParticleMaskFollowsItsMaskWhenTheViewScrolls) {
  MVUIScrollView* view = MakeView("", "<Node name='sparks'><ParticleSystem/></Node>");
  Node& sparks = *view->content->Find("sparks");
  auto* renderer = sparks.GetOrAdd<Engine::ParticleRenderer>();
  renderer->SetSharedMaterial(Engine::New<Engine::Material>());
  // The mask is added before the view changes its size, so the values must be refreshed later: 200
  // and 50 are half of 400 by 100, not of the original 200 by 100.
  ParticleMask::AddParticleMask(view->GetNode());
  world.Step();
  view->SetSize({400, 100});
  view->ScrollTo({0, 50});
  world.Step();
  const Engine::Vector4 area = renderer->OwnMaterial()->GetVector("_ClipRect");
  EXPECT_THAT(Vector2(area.z, area.w) / MVUIManager::UIScale(), IsAt(200, 50));
}

TEST_F(WidgetScroll, ScriptsPlaceTheViewportAndPressWithoutAnEvent) {
  MVUIScrollView* view = MakeView();
  view->SetPressCallback([](bool isDown) { World::Note(isDown ? "down" : "up"); });
  world.SetGlobal("view", view);
  // Two opposite corners describe the viewport: 200 - (-100) = 300 wide, 80 - (-20) = 100 high,
  // with its middle at (50, 30). Press and release arrive with nil for the event and still reach
  // the callback.
  world.Run(R"(view:UpdateViewPort(Engine.Vector3(-100, 80, 0), Engine.Vector3(200, -20, 0))
    view:OnPointerDown(nil)
    view:OnPointerUp(nil))");
  EXPECT_THAT(SizeOf(&view->GetNode()), IsAt(300, 100));
  EXPECT_THAT(PlaceOf(&view->GetNode()), IsAt(50, 30));
  EXPECT_THAT(world.TakeTrace(), ElementsAre("down", "up"));

  // With anchors stretched across the parent, a size would count on top of the parent's width. The
  // same call must still give 300.
  view->GetNode().Rect()->SetAnchorMin({0, 0.5f});
  view->GetNode().Rect()->SetAnchorMax({1, 0.5f});
  view->UpdateViewPort({-100, 80, 0}, {200, -20, 0});
  EXPECT_THAT(SizeOf(&view->GetNode()), IsAt(300, 100));
}

// Three calls and three steps all run into the missing content, yet it may be reported only once,
// or the log would fill up with every frame.
TEST_F(WidgetScroll, AMissingContentIsOneError) {
  world.SetGlobal("view", Build("<Node name='bare' size='9 9'><MVUIListView/></Node>")->Get<MVUIScrollView>());
  world.Run("view:AddItemsByIndexOneType('a', true, 3, 0) view:UpdateView(true) view:ScrollToCenter()");
  world.Step(3);
  EXPECT_THAT(TakeErrors(), ElementsAre("MVUIListView on \"bare\" has no content."));
}

}  // namespace
