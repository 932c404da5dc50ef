/*
 * Follows an icon from the name it is given to the sprite, mesh and touches that result. Setting a
 * name only records it; the load happens late in the frame, so most tests call Step before looking
 * at the image, while LoadNativeIcon takes effect at once. The object pool shows whether a texture
 * is still held by an icon. Plain images take their sprites from the atlas index instead, and the
 * last test covers a loading spinner that follows a button by name and place.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "assets/pools/ObjectPoolPro.h"
#include "assets/resources/ResMgr.h"
#include "core/settings/Const.h"
#include "engine/canvas/Image.h"
#include "engine/device/InputControl.h"
#include "engine/kit/KitButton.h"
#include "engine/motion/Tweens.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/WidgetsOfRoot.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/pictures/MVUITextureIndex.h"
#include "ui/widgets/pictures/SetImg.h"
#include "ui/widgets/pictures/WeakLoadController.h"

namespace {

using Engine::Node;
using testing::ElementsAre;
using testing::IsEmpty;

// Lies under the icon and records the clicks that get through to it.
class ClickedBelow : public Engine::Component, public Engine::PointerClickHandler {
  void OnPointerClick(Engine::PointerEvent&) override { World::Note("click " + GetNode().Name()); }
};

class Icons : public testing::Test {
 protected:
  Icons() {
    world.UseResourcesOfGame();
    ResMgr::StaticInit();
    MVUIManager::Init();
    image = MakeImage("icon");
    icon = image->GetNode().Add<MVIcon>();
    world.SetGlobal("icon", icon);
    // Setup may log as well; clearing here lets Errors() report only what a test causes.
    world.log.Clear();
  }

  static Engine::Image* MakeImage(std::string_view name) {
    auto* made = MVUIManager::CreateElement<Engine::Image>();
    made->GetNode().SetName(name);
    made->Rect().SetSize({100, 50});
    made->SetTakesHits(true);
    return made;
  }
  std::string Shown() const { return image->GetSprite() ? image->GetSprite()->Name() : "nothing"; }
  Engine::Vector2 MeshSize() const {
    // Vertices 0 and 2 are opposite corners of the quad, so their difference is its size.
    return Engine::Vector2(image->GetMesh().Vertex(2).position - image->GetMesh().Vertex(0).position);
  }
  std::vector<std::string> Errors() const { return world.log.Texts(Engine::LogType::Error); }

  GameWorld world;
  WidgetsOfRoot widgets;
  // Declared after widgets and so destroyed before it: the port never refers to an object that is
  // already gone.
  ScopedPort<RootWidgets> plug{&widgets};
  Engine::Image* image;
  MVIcon* icon;
};

TEST_F(Icons, LastNameOfAFrameIsLoadedAfterItsLateUpdates) {
  world.Run("icon:SetIconName('icon_coin', false, false) icon:SetIconName('icon_gem') icon:SetIconName('')");
  EXPECT_EQ(Shown(), "nothing");
  world.Step();
  EXPECT_EQ(Shown(), "icon_gem");
  ObjectPoolPro& pool = *ResMgr::GetPool(POOL_TYPE::Texture);
  // The coin was replaced within the same frame and must never have been loaded. The gem is on
  // show, so the pool may not remove it.
  EXPECT_FALSE(pool.ContainsObj("icon_coin") || pool.CanRemove("icon_gem"));
  icon->SetIconName("icon_coin");
  world.Step();
  EXPECT_TRUE(pool.CanRemove("icon_gem") && !pool.CanRemove("icon_coin"));

  // Cleaning in the same frame drops the name still waiting to be loaded, and also releases the
  // coin that was shown until now.
  world.Run("icon:SetIconName('icon_gem') icon:CleanIcon()");
  world.Step();
  EXPECT_TRUE(pool.CanRemove("icon_coin"));
  EXPECT_EQ(image->GetSprite(), MVUIManager::noneSprite());
  EXPECT_EQ(world.Run("return icon.IconName"), "");
}

TEST_F(Icons, AnIconThatAStartHookNamesAfterTheLateUpdatesIsSeenInThatFrame) {
  struct Namer : Engine::Component {
    void OnStart() override { GetNode().Get<MVIcon>()->SetIconName("icon_gem"); }
  };
  // The component is added during the late updates, so its start hook runs after them. The name it
  // sets must still be loaded within this same step.
  Engine::Tweens::Wait(0)->SetLate()->OnComplete([this] { icon->GetNode().Add<Namer>(); });
  world.Step();
  EXPECT_EQ(Shown(), "icon_gem");
}

TEST_F(Icons, MissingIconShowsTheDefaultOrASmallPlaceholder) {
  Widgets::SetImg(image->GetNode(), "nowhere");
  world.Step();
  EXPECT_EQ(Shown(), "1000-1");
  // The placeholder is a square whose side is the smallest of 32 and the two sides of the image:
  // 32 for 100 x 50, and 20 once the width is 20.
  EXPECT_EQ(MeshSize(), (Engine::Vector2{32, 32}));
  image->Rect().SetWidth(20);
  world.Step();
  EXPECT_EQ(MeshSize(), (Engine::Vector2{20, 20}));

  icon->SetDefaultIconName("icon_coin");
  icon->SetIconName("nowhere");
  world.Step();
  EXPECT_EQ(Shown(), "icon_coin");
  // A default icon chosen by name fills the whole image, 20 x 50, unlike the placeholder.
  EXPECT_EQ(MeshSize(), (Engine::Vector2{20, 50}));

  // When the chosen default is missing too, the built-in one returns and the error names the
  // missing default.
  icon->SetDefaultIconName("neither");
  icon->LoadNativeIcon();
  EXPECT_EQ(Shown(), "1000-1");
  EXPECT_THAT(Errors(), testing::Contains("[MVIcon] Set default icon name but not add it .force:neither"));
}

TEST_F(Icons, ScriptGetsThePlaceholderMeshOnlyWhileTheIconIsMissing) {
  const char* modify = "mesh = Engine.MeshBuilder() icon:ModifyMesh(mesh) return mesh.vertexCount";
  icon->SetIconName("icon_gem");
  world.Step();
  // With the icon found, ModifyMesh leaves the script's mesh empty; the four vertices appear only
  // for a missing one.
  EXPECT_EQ(world.Run(modify), "0");
  icon->SetIconName("nowhere");
  world.Step();
  EXPECT_EQ(world.Run(modify), "4");
  EXPECT_EQ(world.Run("return math.tointeger(mesh:PositionAt(2).x - mesh:PositionAt(0).x)"), "32");
}

TEST_F(Icons, LongPressTellsTheNameAndClicksGoThrough) {
  Const::IS_RELEASE = false;
  Const::ShowIconId = true;
  for (const char* name : {"button", "bg_empty_btn"}) MakeImage(name)->GetNode().Add<ClickedBelow>();
  // Puts the icon last among its siblings, above the two buttons created after it, so that it is
  // the first to be touched.
  image->GetNode().SetSiblingIndex(-1);
  image->SetTakesHits(false);
  // The text is appended rather than replaced, so a callback that ran twice would show up in the
  // result.
  world.Run("MVIcon.SetMissIconCallback(function(name, text, node) told = (told or '') .. text .. node.name end)");
  // The same name is set twice on purpose: the long press must still be told only once.
  for (int i = 0; i < 2; ++i) {
    icon->SetIconName("nowhere");
    world.Step();
  }
  const Engine::Vector2 point(MVUIManager::uiCamera()->WorldToScreen(image->GetNode().Position()));
  // Held for 2 * 0.125 = 0.25 and 8 * 0.125 = 1 second: only the long press reaches the callback,
  // yet both pass a click on to "button".
  for (const int frames : {2, 8}) {
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, point);
    world.Step(frames, 0.125);
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, point);
    world.Step();
  }
  EXPECT_EQ(world.Run("return told"), "Icon: nowhereicon");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("click button", "click button"));

  Const::ShowIconId = false;
  icon->LoadNativeIcon();
  // The image did not take hits before the icon ids were shown, and that setting returns once they
  // are switched off.
  EXPECT_FALSE(image->TakesHits());
}

TEST_F(Icons, PlainImageTakesItsSpriteFromTheUiAtlases) {
  MVUITextureIndex::Init();
  EXPECT_THAT(Errors(), IsEmpty());
  image = MakeImage("plain");
  Widgets::SetImg(image->GetNode(), "main_button");
  EXPECT_EQ(Shown(), "main_button");
  const Engine::Sprite* first = image->GetSprite();
  // Adding an atlas again must keep the sprite already listed, so that images showing it and later
  // loads share one object.
  MVUITextureIndex::AddAtlasToSpriteDict(*MVUITextureIndex::GetSpriteAtlas("RWMain_ref"));
  EXPECT_EQ(MVUITextureIndex::LoadSprite("main_button"), first);

  MVUITextureIndex::UnInit();
  // With the index emptied the lookup fails: the image gets the empty sprite instead of keeping
  // the old one.
  Widgets::SetImg(image->GetNode(), "main_button");
  EXPECT_EQ(image->GetSprite(), MVUIManager::noneSprite());
  Widgets::SetImg(*world.Make("bare"), "main_button");
  EXPECT_THAT(Errors(), ElementsAre("Error: cannot load sprite: main_button",
                                    "Error: Image component inExist!! transName = bare"));
}

TEST(WeakLoad, FollowsARebuiltButtonAndShowsItAgainAtItsEnd) {
  GameWorld world;
  const auto makeButton = [&](const char* name, float x) {
    Node* button = &world.Make(name)->Add<Engine::KitButton>()->GetNode();
    button->SetPosition({x, 0});
    return button;
  };
  Node* first = makeButton("[1]buy", 5);
  const Engine::Ref<WeakLoadController> spinner = world.Make("spinner")->Add<WeakLoadController>();
  world.SetGlobal("spinner", spinner);
  world.SetGlobal("first", first);
  world.Run("spinner.button = first");
  EXPECT_FALSE(first->IsActive());

  // "sell" has the right place but the wrong name, and the first button has the right name but
  // moves away to 9. Only "[2]buy" fits: the bracketed number is ignored and an offset of 0.005 is
  // tolerated.
  makeButton("sell", 5);
  Node* second = makeButton("[2]buy", 5.005f);
  first->SetPosition({9, 0});
  first->SetActive(true);
  world.Step();
  EXPECT_TRUE(spinner->button() == second && !second->IsActive());
  EXPECT_EQ(spinner->GetNode().Position(), second->Position());

  // The followed button is destroyed outright here, so its replacement has to be found from the
  // remembered name and place.
  Engine::DestroyNow(second);
  Node* third = makeButton("buy", 5);
  world.Step();
  EXPECT_TRUE(spinner->button() == third && !third->IsActive());

  // Hiding the spinner ends it: within the next step it destroys itself and shows the button it
  // had hidden.
  spinner->GetNode().SetActive(false);
  world.Step();
  EXPECT_TRUE(!spinner && third->IsActive());
}

}  // namespace
