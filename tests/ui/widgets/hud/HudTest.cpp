/*
 * Checks texts that float up over a fighter, a bar that follows a target seen by two cameras, and
 * the Lua setup of a HUD root. Time passes just through the steps of the world, so moments can be
 * checked exactly. Removed texts return to a pool below the HUD, which is why child counts and
 * visible texts are compared separately.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/kit/KitHudText.h"
#include "engine/kit/KitPanel.h"
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"
#include "ui/widgets/hud/UIFollowTarget.h"
#include "ui/widgets/text/MVUIGradient.h"

namespace {

using Engine::Node;
using Engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

class FloatingTexts : public testing::Test {
 protected:
  // Runs after the members below are initialised, so the world and the HUD already exist.
  FloatingTexts() { HUDTextRpgBattle::Init(); }

  // Puts each entry at the same start and counts its removal, leaving value, stay, colours and
  // layer to the test.
  void Add(const Engine::Value& value, float stay = 0, int32_t colours = 0, int32_t layer = 1) {
    const auto place = [](Node* entry) { entry->SetLocalPosition({5, 100}); };
    hud->Add(
        "", value, {}, stay, layer, place, true, [this] { ++removed; }, colours);
  }
  // Pooled entries remain children of the HUD but are inactive and don't appear here.
  std::vector<std::string> Shown() const {
    std::vector<std::string> texts;
    for (auto* label : hud->GetNode().GetAllBelow<Engine::Text>()) texts.push_back(label->GetText());
    return texts;
  }

  GameWorld world;
  // Needs the world, so it must stay declared after it.
  HUDTextRpgBattle* hud = world.Make("hud")->Add<HUDTextRpgBattle>();
  int removed = 0;
};

TEST_F(FloatingTexts, RiseFadeAndReturnToThePool) {
  Add("Miss", 0.5f, 2);
  Node* entry = hud->GetNode().Child(0);
  // Half a second passes during the stay of 0.5, and the entry still has its tiny starting scale.
  world.Step(2, 0.25);
  EXPECT_EQ(entry->LocalScale().x, 0.001f);
  // The second argument is 0 here, yet the text moves: it runs on the other clock, so it goes on
  // while game time stands still. It has risen from 100 to 120.
  world.Step(6, 0, 0.25);
  EXPECT_EQ(entry->LocalPosition(), Vector3(5, 120));
  EXPECT_FLOAT_EQ(entry->Get<Engine::Text>()->GetColour().a, 0.84375f);
  EXPECT_FLOAT_EQ(entry->Get<Engine::Text>()->CanvasAlpha(), 0.84375f);
  EXPECT_EQ(Engine::Colour32(entry->Get<MVUIGradient>()->ColorArray()[1]), Engine::Colour32(194, 5, 14));

  // Twenty steps while stopped must not age the entry. At double speed it then lasts three more
  // steps and goes with the fourth.
  HUDTextRpgBattle::SetHudNeedStop(true);
  world.Step(20, 0.25);
  HUDTextRpgBattle::SetHudNeedStop(false);
  HUDTextRpgBattle::SetHudTimeScale(2);
  world.Step(3, 0.25);
  EXPECT_EQ(removed, 0);
  world.Step(1, 0.25);
  EXPECT_EQ(removed, 1);
  EXPECT_FALSE(hud->isVisible());
  // Takes the entry back from the pool, so there is still one child. A positive number gets a plus
  // sign.
  Add(7);
  EXPECT_EQ(hud->GetNode().ChildCount(), 1);
  EXPECT_THAT(Shown(), ElementsAre("+7"));
}

TEST_F(FloatingTexts, NumbersOfOneSignAddUpForASecond) {
  Add(-120);
  // Zero shows nothing and adds to neither sum.
  Add(0);
  Add(12.5f);
  world.Step(2, 0.25);
  // Half a second later both signs still collect: -120 - 80 = -200, and 12.5 + 1 is shown as +14.
  Add(-80.0);
  Add(1);
  EXPECT_THAT(Shown(), ElementsAre("-200", "+14"));
  // Now 1.25 seconds since the first number but 0.75 since the last. The second counts from the
  // start of the entry, so -1 opens a new one.
  world.Step(3, 0.25);
  Add(-1);
  EXPECT_THAT(Shown(), ElementsAre("-200", "+14", "-1"));
  EXPECT_THROW(Add(5, 0, 0, 4), Engine::ArgumentError);
  EXPECT_THROW(Add(nullptr), Engine::ArgumentError);
}

TEST_F(FloatingTexts, DisablingRemovesEachEntryInTheUsualWay) {
  // Repeated so that later rounds work with pooled entries; two nodes serve three rounds.
  for (int round = 1; round <= 3; ++round) {
    Add("a");
    Add("b");
    hud->GetNode().SetActive(false);
    hud->GetNode().SetActive(true);
    EXPECT_EQ(removed, 2 * round);
    EXPECT_THAT(Shown(), IsEmpty());
  }
  EXPECT_EQ(hud->GetNode().ChildCount(), 2);
}

TEST_F(FloatingTexts, CallbackMayDestroyTheHud) {
  Add("a");
  // Destroys the HUD from inside its own update, which must then stop touching its entries.
  hud->Add(
      "", "b", {}, 0, 1, {}, true, [this] { Engine::DestroyNow(&hud->GetNode()); }, 0);
  world.Step(2, 2);
  EXPECT_EQ(removed, 1);
  EXPECT_THAT(world.log.Texts(), IsEmpty());
}

class WatchedFollower : public UIFollowTarget {
  void OnUpdate(bool visible) override { World::Note(visible ? "visible" : "not visible"); }
};

TEST(FollowTarget, GoesThroughBothCameras) {
  GameWorld world;
  auto* follower = world.Make("bar")->Add<WatchedFollower>();
  follower->target = world.Make("hero");
  follower->gameCamera = world.Make("game")->Add<Engine::Camera>();
  follower->gameCamera->fieldOfView = 90;
  follower->uiCamera = world.Make("ui")->Add<Engine::Camera>();
  follower->uiCamera->isOrthographic = true;
  // With a field of 90 degrees the view reaches 10 up at distance 10, so a height of 5 is halfway
  // to the edge. Halfway in the UI camera is 2.5.
  follower->target->SetPosition({0, 5, 10});
  world.Step();
  EXPECT_EQ(follower->GetNode().Position(), Vector3(0, 2.5f, 0));
  // One place behind the camera, one above its view: 50 is far more than 10.
  for (const Vector3 place : {Vector3(0, 0, -10), Vector3(0, 50, 10)}) {
    follower->target->SetPosition(place);
    world.Step();
  }
  EXPECT_THAT(world.TakeTrace(), ElementsAre("visible", "not visible", "not visible"));

  auto* idle = world.Make("idle")->Add<UIFollowTarget>();
  world.Step();
  // Without a target and cameras the component switches itself off.
  EXPECT_FALSE(idle->IsEnabled());
}

TEST(HudRoot, IsSetUpOnceBelowANode) {
  GameWorld world;
  world.UseResourcesOfGame();
  Node* hero = world.Make("hero");
  hero->SetLayer(5);
  world.SetGlobal("hero", hero);
  // The second call finds the root of the first and adds none. The vector becomes the target's
  // place, and the last argument the sorting layer.
  world.Run("for i = 1, 2 do HudTextControl.InitHudText(hero, Engine.Vector2(3, 4), true, 2) end");
  ASSERT_EQ(hero->ChildCount(), 1);
  EXPECT_EQ(hero->Find("HudTextRoot/target")->LocalPosition(), Vector3(3, 4));
  EXPECT_EQ(hero->GetBelow<Engine::KitPanel>()->SortingLayer(), 2);
  EXPECT_EQ(hero->GetBelow<Engine::KitPanel>()->GetNode().Layer(), 5);
  EXPECT_EQ(world.Evaluate("return HudTextControl.hudText").AsObject(), hero->GetBelow<Engine::KitHudText>());
}

}  // namespace
