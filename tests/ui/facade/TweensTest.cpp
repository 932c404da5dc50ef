/*
 * Checks the tweens that MVUI and MVUINew start on numbers, colours, alphas and typed text, mostly
 * by stepping the world a known time and reading the value shown. Script calls go through
 * `world.Run`, so the choice of a form by its arguments is tested along with the tween itself. A
 * recurring rule is that a new tween on the same target ends the earlier one and must not mistake
 * its half-way value for the original. Others are that hidden or destroyed targets do no harm, and
 * that whatever a tween switches off comes back however it ends.
 */
#include "FacadeWorld.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/kit/KitButton.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "ui/facade/tweens/Colours.h"
#include "ui/facade/tweens/Counters.h"
#include "ui/facade/tweens/GraphicFades.h"
#include "ui/facade/tweens/KitTweens.h"
#include "ui/facade/tweens/SceneFades.h"
#include "ui/facade/tweens/WindowFades.h"
#include "ui/root/SceneLooks.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/windows/ViewBase.h"

namespace {

using Engine::Colour;
using Engine::Ease;
using Engine::KitSprite;
using Engine::Tweens;
using testing::ElementsAre;
using testing::IsEmpty;

class FacadeTweens : public FacadeWorld {};

TEST_F(FacadeTweens, ANumberCountsOnItsTextUntilThatIsHidden) {
  auto* text = AddAt<Engine::Text>("");
  EXPECT_TRUE(world.Evaluate("return MVUINew.TweenNumber(root, 0, 10, 1, 1)").IsNull());
  // After quarters of a second the values are 2.5, 5, 7.5 and 10; the fraction is cut off.
  for (const char* shown : {"2", "5", "7", "10"}) {
    world.Step(1, 0.25);
    EXPECT_EQ(text->GetText(), shown);
  }

  world.Run("MVUINew.TweenNumber(root, 0, -10, 1, 1)");
  world.Step(1, 0.25);
  // Hiding the text ends the count for good. It stays at "-2", which is -2.5 cut towards zero,
  // though it is shown again for another second.
  root->SetActive(false);
  world.Step(1, 0.25);
  root->SetActive(true);
  world.Step(4, 0.25);
  EXPECT_EQ(text->GetText(), "-2");

  // The last count holds, though the one before would have lasted longer.
  world.Run("MVUINew.TweenNumber(root, 0, 1000, 8, 1)");
  world.Step(1, 0.25);
  world.Run("MVUINew.TweenNumber(root, 500, 5, 1, 1)");
  // 10 seconds outlast both counts, so an earlier count of 8 seconds that was still alive would
  // have the last word.
  world.Step(40, 0.25);
  EXPECT_EQ(text->GetText(), "5");
}

TEST_F(FacadeTweens, OnlyTheSystemsLongNumberWritesItsLabel) {
  auto* text = AddAt<Engine::Text>("");
  auto* label = AddAt<Engine::KitLabel>("label");
  // The script form hands its values to the callback and leaves the text alone. The count to 1 <<
  // 40 takes half a second, so it reports in the first frame, before the other one is done in the
  // second.
  world.Run(R"(
    heard = ""
    MVUINew.TweenLongNumber(root, 0, 5, 1, 1, nil, function() heard = heard .. "done" end)
    MVUINew.TweenLongNumber(root, 0, 1 << 40, 0.5, 1, function(value) heard = heard .. value .. " " end))");
  // A callback of the caller's doesn't take the place of the work.
  MVUI::TweenLongNumber(NodeAt("label"), 0, 5'000'000'000, 1, Ease::Linear)->OnStep([] {});
  world.Step(2, 0.5);
  EXPECT_EQ(text->GetText(), "");
  EXPECT_EQ(label->Text(), "5000000000");
  EXPECT_EQ(world.Run("return heard"), "1099511627776 done");
}

TEST_F(FacadeTweens, TheFormsOfTweenTransAlphaAreToldApartByCountAndKind) {
  auto* group = AddAt<Engine::CanvasGroup>("");
  // Alpha is 0.4 before each call. Five numbers, or three with a fractional last one, give start
  // and end. `1, 2, 1` goes from the present 0.4 to 1 in 2 seconds, so 0.7 half way. `0, 2` starts
  // at 0 and returns to 0.4, so 0.2.
  const struct {
    const char* arguments;
    float atStart, halfWay;
  } cases[] = {
      {"0, 1, 2, 1, 0", 0, 0.5f},
      {"1, 0, 2.0", 1, 0.5f},
      {"1, 2, 1", 0.4f, 0.7f},
      {"0, 2", 0, 0.2f},
  };
  for (const auto& [arguments, atStart, halfWay] : cases) {
    SCOPED_TRACE(arguments);
    // The tween of the case before has run for just half of its 2 seconds and would write over the
    // alpha set next.
    Tweens::Kill(group);
    group->SetAlpha(0.4f);
    world.Run(std::string("MVUINew.TweenTransAlpha(root, ") + arguments + ")");
    EXPECT_FLOAT_EQ(group->Alpha(), atStart);
    world.Step(1, 1);
    EXPECT_FLOAT_EQ(group->Alpha(), halfWay);
  }
}

TEST_F(FacadeTweens, AFadeWithoutAHandleEndsTheOneBefore) {
  auto* group = AddAt<Engine::CanvasGroup>("");
  auto* widget = AddAt<KitSprite>("widget");
  // Back to the alpha before both, though the second begins in the middle of the first.
  for (int fade = 0; fade < 2; ++fade) {
    world.Run("MVUINew.TweenTransAlpha(root, 0, 1)");
    // If the second fade took the alpha it finds as its goal, the group would stay dim; it has to
    // return to 1.
    MVUI::TweenTransAlpha(root, 0, 1);
    world.Step(1, 0.25);
  }
  world.Step(4, 0.25);
  EXPECT_EQ(group->Alpha(), 1);
  EXPECT_EQ(widget->Alpha(), 1);

  world.Run("MVUINew.TweenAllWidgetAlpha(root, 8, 0)");
  world.Step(1, 0.25);
  world.Run("MVUINew.TweenAllWidgetAlpha(root, 1, 1)");
  // After 2 seconds the fade of 8 seconds would still be pulling the alpha down, had the shorter
  // one not ended it.
  world.Step(8, 0.25);
  EXPECT_EQ(group->Alpha(), 1);

  // Setting the alpha directly has to end the running fade as well, or the group would be at 0
  // after a second.
  world.Run("MVUINew.TweenAllWidgetAlpha(root, 1, 0) MVUINew.SetPanelAlpha(1, root)");
  world.Step(8, 0.25);
  EXPECT_EQ(group->Alpha(), 1);
}

TEST_F(FacadeTweens, KitButtonsComeBackHoweverAFadeEnds) {
  // All three forms fade for one second, so a single step of 1 completes each of them.
  const std::function<void()> forms[] = {
      [&] { MVUI::TweenTransAlpha(root, 1, 0, 1.0f); },
      [&] { MVUI::TweenTransAlpha(root, 0, 1, Ease::Linear); },
      [&] { MVUI::TweenTransAlpha(root, 0, 1); },
  };
  // A fade can run out, be killed from outside, or lose its widget on the way.
  const std::function<void()> endings[] = {
      [&] { world.Step(1, 1); },
      [] { Tweens::KillAll(); },
      [&] {
        Engine::DestroyNow(NodeAt("widget"));
        world.Step(1, 1);
      },
  };
  auto* button = AddAt<Engine::KitButton>("button");
  for (const auto& fade : forms) {
    for (const auto& end : endings) {
      // The last ending destroys the widget's node, so it is made again for each round.
      NodeAt("widget")->GetOrAdd<KitSprite>();
      fade();
      EXPECT_FALSE(button->IsEnabled());
      end();
      EXPECT_TRUE(button->IsEnabled());
    }
    // The widget is gone after the last ending. A fade without a target has no end that could
    // enable the button again, so it must not disable it at all.
    fade();
    EXPECT_TRUE(button->IsEnabled()) << "there is nothing to fade";
  }
}

TEST_F(FacadeTweens, KitWidgetsFadeBackToTheirOwnAlphaAndAViewToItsPanels) {
  auto *half = AddAt<KitSprite>("half"), *hidden = AddHiddenAt<KitSprite>("hidden");
  half->SetAlpha(0.5f);
  // Each widget returns to the alpha it had, 0.5 for `half`, and the hidden one is left out.
  MVUI::TweenTransAlpha(root, 0, 1);
  EXPECT_EQ(half->Alpha(), 0);
  EXPECT_EQ(hidden->Alpha(), 1);
  world.Step(1, 1);
  EXPECT_EQ(half->Alpha(), 0.5f);
  // The last argument takes in hidden widgets too: from 1 to 0, after 0.75 seconds, leaves 0.25.
  MVUI::TweenTransAlpha(root, 1, 0, 1, Ease::Linear, true);
  world.Step(1, 0.75);
  EXPECT_EQ(hidden->Alpha(), 0.25f);

  ViewBase* view = AddAt<ViewBaseCSharp>("view");
  EXPECT_EQ(MVUI::TweenViewFadeIn(view, 0, 2, 1, Ease::Linear), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre("[MVUI Error]:TweenViewFadeIn panel null: view"));
  auto* panel = AddAt<Engine::KitPanel>("view/panel");
  panel->SetAlpha(0.8f);
  // From 0 to 2 the value after 0.75 seconds is 1.5, but the panel goes no higher than its own
  // 0.8. The tween is registered on the view and not on the panel.
  MVUI::TweenViewFadeIn(view, 0, 2, 1, Ease::Linear);
  EXPECT_EQ(panel->Alpha(), 0);
  world.Step(1, 0.75);
  EXPECT_EQ(panel->Alpha(), 0.8f);
  EXPECT_EQ(Tweens::Of(view).size(), 1u);
}

TEST_F(FacadeTweens, TypingGivesAutoShrinkBackHoweverItEnds) {
  auto* text = AddAt<MVUIImgText>("");
  text->AutoShrink = true;
  const auto type = [&](const char* speed) {
    text->SetText("0123456789");
    world.Run(std::string("MVUINew.DOText(") + speed + ", root)");
  };
  type("4");
  // 4 characters a second for 1.25 seconds make 5.
  world.Step(1, 1.25);
  EXPECT_EQ(text->GetText(), "01234");
  EXPECT_FALSE(text->AutoShrink);
  // Typing starts again while the first run has AutoShrink switched off. The second run must not
  // take that for the original setting, or it would stay off at the end.
  type("4");
  world.Step(1, 2.5);
  EXPECT_EQ(text->GetText(), "0123456789");
  EXPECT_TRUE(text->AutoShrink);

  type("4");
  world.Run("MVUINew.KillDOText(root)");
  EXPECT_TRUE(text->AutoShrink);
  // A speed of 0 shows the whole text at once and starts no tween.
  type("0");
  EXPECT_EQ(text->GetText(), "0123456789");
  EXPECT_THAT(Tweens::Of(text), IsEmpty());
}

TEST_F(FacadeTweens, TypingThatIsEndedLeavesTheWholeText) {
  auto* text = AddAt<MVUIImgText>("");
  text->SetText("0123456789");
  for (const char* end : {"MVUINew.KillDOText(root)", "MVUINew.DOText(0, root)"}) {
    world.Run("MVUINew.DOText(10, root)");
    world.Step(1, 0.3);
    EXPECT_EQ(text->GetText(), "012");
    world.Run(end);
    EXPECT_EQ(text->GetText(), "0123456789") << end;
  }
  world.Run("MVUINew.DOText(10, root)");
  world.Step(1, 0.3);
  // The text shows just "012" at this moment, so the new run has to start from the whole text;
  // half a second then gives 5 characters.
  world.Run("MVUINew.DOText(10, root)");
  world.Step(1, 0.5);
  EXPECT_EQ(text->GetText(), "01234");

  // Text set from outside during the typing wins: neither the next step nor the kill may bring the
  // old text back.
  text->SetText("written since");
  world.Step(1, 0.1);
  EXPECT_EQ(text->GetText(), "written since");
  world.Run("MVUINew.KillDOText(root)");
  EXPECT_EQ(text->GetText(), "written since");
}

TEST_F(FacadeTweens, TheFacadesDifferInWhatTheyPaint) {
  auto* image = AddAt<Engine::Image>("");
  auto* widget = AddAt<KitSprite>("");
  // An unreadable colour leaves the canvas image white, while the MVUI form turns the kit widget
  // clear.
  MVUINew::SetColor("no colour", root);
  MVUI::SetColor("no colour", root);
  EXPECT_EQ(image->GetColour(), Colour::White);
  EXPECT_EQ(widget->GetColour(), Colour::Clear);

  auto* hidden = AddHiddenAt<Engine::RawImage>("hidden");
  hidden->SetColour(Colour::Red);
  EXPECT_THAT(MVUI::TweenAllRawImageAlpha(root, 0.5f, 1), IsEmpty());
  // A duration of 0 makes no tween. The hidden image still ends up as white with alpha 0.5, so its
  // red is lost.
  EXPECT_EQ(world.Run("return MVUINew.TweenAllRawImageAlpha(root, 0.5, 0).Count"), "0");
  EXPECT_EQ(hidden->GetColour(), Colour(1, 1, 1, 0.5f));

  auto* plain = Engine::New<Engine::Material>();
  auto* renderer = AddHiddenAt<Engine::MeshRenderer>("mesh");
  renderer->SetSharedMaterial(plain);
  MVUINew::TweenAllRendererAlpha(1, 0.5f, 1, Ease::Linear, root);
  world.Step(1, 1);
  EXPECT_EQ(renderer->SharedMaterial(), plain);
  MVUI::TweenAllRendererAlpha(1, 0.5f, 1, Ease::Linear, root);
  world.Step(1, 1);
  EXPECT_EQ(renderer->SharedMaterial()->MainColour().a, 0.5f);
  // The shared material is untouched: the MVUI form has given the renderer a material of its own
  // to fade.
  EXPECT_FALSE(plain->IsSet("_Color"));
}

TEST_F(FacadeTweens, SpritesFadeTogetherAndDestroyedOnesArePassedOver) {
  auto *first = AddAt<Engine::SpriteRenderer>("first"), *second = AddAt<Engine::SpriteRenderer>("second");
  second->colour = Colour::Red;
  world.Run("MVUINew.TweenSpriteRendererAlphaWithDelay(root, 0.25, 1, 1, 1)");
  // Added after the call, so it isn't among the sprites gathered and keeps its alpha.
  const auto* late = AddAt<Engine::SpriteRenderer>("late");
  Engine::DestroyNow(first);
  // The delay of 1 second is just over, so the start value of 0.25 shows; the full alpha comes a
  // second later.
  world.Step(1, 1);
  EXPECT_EQ(second->colour, Colour(1, 0, 0, 0.25f));
  EXPECT_EQ(late->colour.a, 1);
  world.Step(1, 1);
  EXPECT_EQ(second->colour, Colour::Red);

  world.Run("MVUINew.TweenSpriteRendererAlpha(root, 1, 0, 8)");
  world.Step();
  world.Run("MVUINew.TweenSpriteRendererAlpha(root, 0, 1, 1)");
  world.Step(8, 0.25);
  EXPECT_EQ(second->colour, Colour::Red);

  world.SetGlobal("sprite", second);
  // This one paints the sprite white and transparent at once, before any frame has passed.
  world.Run("MVUINew.DOFade(sprite, 0.5, 1, 1)");
  EXPECT_EQ(second->colour, Colour(1, 1, 1, 0));
  EXPECT_THAT(world.log.Texts(), IsEmpty());
}

TEST_F(FacadeTweens, ChatMarksPulseOnceOrBlinkUntilStopped) {
  auto* image = AddAt<Engine::Image>("image");
  auto* widget = AddAt<KitSprite>("widget");
  image->SetColour({1, 1, 1, 0.2f});
  MVUINew::TweenBeginChatNewMessage(root, 1);
  world.Step(2, 0.25);  // the next message comes during the pulse
  // The pulse starts again, up for a second and down for another. It must still return to 0.2 and
  // not to the alpha reached half way.
  MVUINew::TweenBeginChatNewMessage(root, 1);
  MVUI::TweenBeginChatNewMessage(root, 1);
  world.Step(4, 0.25);
  EXPECT_EQ(image->GetColour().a, 1);
  // 2.5 seconds in all: the canvas pulse is over, but the kit widget blinks on and is half way
  // again.
  world.Step(6, 0.25);
  EXPECT_FLOAT_EQ(image->GetColour().a, 0.2f);
  EXPECT_NEAR(widget->Alpha(), 0.5f, 0.01);

  MVUINew::TweenBeginChatNewMessage(root, 1);
  world.Step(2, 0.25);
  // The canvas pulse isn't cut short. After 1.25 seconds it is a quarter of the way down from 1 to
  // 0.2, which is 0.8, while the kit widget is back at 1 at once.
  MVUINew::TweenEndChatNewMessage(root);
  MVUI::TweenEndChatNewMessage(root);
  world.Step(3, 0.25);
  EXPECT_FLOAT_EQ(image->GetColour().a, 0.8f);
  EXPECT_EQ(widget->Alpha(), 1);
}

TEST_F(FacadeTweens, KitTweensPulseTakeCurvesAndPlayOnGroups) {
  world.Run("MVUINew.CreateOrDestroytween(root, 1, 5) MVUINew.CreateOrDestroytween(root, 0, 5)");
  world.Run("MVUINew.CreateOrDestroytween(root, true, 5)");
  world.Step(4, 0.25);
  EXPECT_NEAR(root->LocalScale().x, 1.1f, 1e-4);
  MVUINew::DestroyAllUITweener(root);
  EXPECT_EQ(root->Get<Engine::KitScaleTween>(), nullptr);

  auto* fade = AddHiddenAt<Engine::KitAlphaTween>("fade");
  fade->from = 0;
  // The four lists describe the same keys, so one of another length is refused.
  EXPECT_THROW(MVUINew::SetUITweenerAnimationCurve(fade, {0, 1}, {0, 1}, {0}, {0, 0}), Engine::ArgumentError);
  MVUINew::SetUITweenerAnimationCurve(fade, {0, 0.5f, 1}, {0, 0.9f, 1}, {0, 0, 0}, {0, 0, 0});
  MVUINew::TweenPanelAlpha(0, 10, root);
  // Takes the place of the 10 second fade on the group, which is why one tween is left. Half a
  // second in, the curve's middle key gives 0.9.
  MVUINew::ConvertPlayTweenAlpha(fade, root);
  world.Step(1, 0.5);
  EXPECT_FLOAT_EQ(root->Get<Engine::CanvasGroup>()->Alpha(), 0.9f);
  EXPECT_EQ(Tweens::Of(root->Get<Engine::CanvasGroup>()).size(), 1u);
}

// Stands in for the real screen fade and notes the depth of each camera it is asked to fade, in
// order.
struct FadedCameras : SceneLooks {
  std::vector<float> depths;
  void FadeScreen(Engine::Camera& camera, bool, float) override { depths.push_back(camera.depth); }
};

TEST_F(FacadeTweens, TheScreenFadeTakesTheTopGroupOfCamerasAndTheOverlays) {
  Plugged<FadedCameras> looks;
  for (const float depth : {-1.0f, 3.0f}) world.Make("camera")->Add<Engine::Camera>()->depth = depth;
  MVUINew::PlayScreenFade(true, 1);
  for (const float depth : {15.0f, 12.0f, 1001.0f}) world.Make("camera")->Add<Engine::Camera>()->depth = depth;
  // The cameras at -1 and 3 no longer count once there are higher ones. The order follows depth
  // and not creation, so 12 comes before 15.
  MVUINew::PlayScreenFade(true, 1);
  EXPECT_THAT(looks.depths, ElementsAre(-1, 3, 12, 15, 1001));
}

}  // namespace
