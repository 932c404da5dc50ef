/*
 * Plays through the story city, from loading its scene to closing it, and checks camera rules, the
 * fading of sprites, swinging nodes and animation events beside it. The fixture serves a scene
 * template from memory, loads it through MainCityManager and steps until the manager's instance
 * appears. Taps are turned from node positions into screen positions, so they pass through the
 * same camera and colliders as a player's finger. Tests depend on frames having run, because
 * loading, effects and camera movements spread over several of them.
 */
#include <gtest/gtest.h>

#include "city/scene/AnimationEvents.h"
#include "city/scene/CameraRules.h"
#include "city/scene/MainCityManager.h"
#include "city/scene/RaycastMgr.h"
#include "city/scene/TweenRotate.h"
#include "core/bus/MsgManager.h"
#include "engine/device/InputControl.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "fightgame/client/ClientNeighbours.h"
#include "support/ScopedPort.h"
#include "support/fight/FightWorld.h"
#include "worldmap/looks/URPBaseCamera.h"

namespace {

using Engine::Vector3;

// The child names form the paths that Tap looks up. The bubble sits 200 above the building's own
// collider, so the two can be tapped separately.
std::string StoryBuilding(const std::string& name, int x) {
  return R"(<Node name=")" + name + R"(" position=")" + std::to_string(x) + R"( 0 0"><SpriteRenderer/>
    <Node name="operateRoot">
      <Node name="BuildingCollider"><BoxCollider size="100 100 1"/></Node>
      <Node name="bubbleRoot" position="0 200 0">
        <Node name="frame"><Node name="bubble"><BoxCollider size="80 80 1"/></Node></Node>
      </Node>
    </Node></Node>)";
}

// The backdrop is at z = 100, behind the buildings as seen from the camera at z = -500, so it
// catches just the touches that miss them.
std::string StoryCityTemplate() {
  return R"(<Node name="story_city"><KitRoot/>
    <MainCityManager mainCamera="camera" bgBoxColliderTrans="backdrop" clickBuildingEffect="spark" buyBuildingEffect="spark"/>
    <Node name="camera" position="0 0 -500"><Camera isOrthographic="true" orthographicSize="2"/><SceneCamera/></Node>
    <Node name="backdrop" position="0 0 100"><BoxCollider size="9000 6000 1"/></Node>
    <Node name="position_root"><Node name="WeakGuide"/><Node name="Buildings">)" +
         StoryBuilding("home", 0) + StoryBuilding("shop", 300) + StoryBuilding("bank", 600) + "</Node></Node></Node>";
}

struct CountedStatEvents : MavoGame::ClientNeighbours {
  void TrackAdjustCustomEvent(const Engine::Table&) override { ++count; }
  int count = 0;
};

class StoryCityScene : public testing::Test {
 protected:
  StoryCityScene() {
    World::Make("base")->Add<Engine::Camera>()->GetNode().Add<URPBaseCamera>();
    world.ListResource(MainCityManager::kResourceId, "model/story_city");
    Load();
  }

  void Load() {
    // The second call comes before the first has delivered its scene. The single overlay that a
    // test counts shows that one scene comes of both.
    MainCityManager::Init();
    MainCityManager::Init();
    world.StepUntil([] { return MainCityManager::Instance(); });
    // Fetched anew on every Load, since destroying the scene leaves both pointers without a
    // target.
    root = &MainCityManager::Instance()->GetNode();
    EXPECT_FALSE(root->IsActive());
    camera = MainCityManager::Instance()->mainCamera;
    MainCityManager::Show(false);
    world.Step(30);
  }

  void Finger(Engine::TouchPhase phase, Engine::Vector2 position, int32_t id = 0) {
    Engine::InputControl::SetTouch(id, phase, position);
    world.Step();
  }
  // Works out the screen position at each tap, because the camera may have moved since the last
  // one.
  void Tap(const std::string& path) {
    const Engine::Vector2 point(camera->WorldToScreen(root->Find("position_root/Buildings/" + path)->Position()));
    Finger(Engine::TouchPhase::Began, point);
    Finger(Engine::TouchPhase::Ended, point);
  }

  MavoGame::FightWorld world{{{"model/story_city.assetbundle/story_city.template", StoryCityTemplate()},
                              {"model/story_city.assetbundle/spark.template", R"(<Node name="spark"/>)"}}};
  Plugged<CountedStatEvents> events;
  Engine::Node* root;
  Engine::Camera* camera;
};

TEST_F(StoryCityScene, BuyingBothBuildingsEndsIt) {
  const Engine::Node* guide = root->Find("position_root/WeakGuide");
  EXPECT_NEAR(guide->LocalPosition().y, 350, 0.1);
  EXPECT_EQ(URPBaseCamera::GetInstance()->GetCamera()->overlays.size(), 1u);
  // Three taps lead to one counted event, and the second tap on the shop adds nothing. The guide
  // then moves on to the bank at x = 600.
  Tap("home/operateRoot/BuildingCollider");
  Tap("shop/operateRoot/BuildingCollider");
  Tap("shop/operateRoot/BuildingCollider");
  EXPECT_EQ(events.count, 1);
  EXPECT_NEAR(guide->LocalPosition().x, 600, 0.1);
  EXPECT_NE(root->Find("position_root/spark(Clone)"), nullptr);

  Tap("bank/operateRoot/bubbleRoot/frame/bubble");
  EXPECT_FALSE(guide->IsActive());
  // The scene stays for a while after the last purchase: it is still shown after 90 frames and
  // gone after 110, together with its overlay on the base camera.
  world.Step(90);
  EXPECT_TRUE(root->IsActive());
  world.Step(20);
  EXPECT_FALSE(root->IsActive());
  EXPECT_TRUE(URPBaseCamera::GetInstance()->GetCamera()->overlays.empty());

  // A newly loaded scene starts with nothing bought; purchases belong to the instance.
  Engine::DestroyNow(root);
  Load();
  EXPECT_FALSE(MainCityManager::Instance()->IsAllBuildingBought());
}

TEST_F(StoryCityScene, ADragOvershootsAndGlidesBackAndAPinchSpringsBack) {
  using enum Engine::TouchPhase;
  Finger(Began, {100, 50});
  Finger(Moved, {100, 700});
  const float overshot = camera->GetNode().LocalPosition().y;
  Finger(Ended, {100, 700});
  world.Step(25);
  // The drag of 650 pixels pulls the camera past its bound, and after the release it glides back
  // by 50.
  EXPECT_NEAR(camera->GetNode().LocalPosition().y - overshot, 50, 0.1);

  Finger(Began, {100, 50});
  Finger(Began, {900, 50}, 1);
  // The fingers close from 800 to 100 pixels apart, which would zoom out far more, but the size
  // stops at exactly 3. Once a finger lifts, it springs back to about 2.79.
  Finger(Moved, {200, 50}, 1);
  world.Step(5);
  EXPECT_EQ(camera->orthographicSize, 3);
  Finger(Ended, {200, 50}, 1);
  world.Step(50);
  EXPECT_NEAR(camera->orthographicSize, 2.79, 0.011);
  Finger(Ended, {100, 50});

  Finger(Began, {100, 50});
  Finger(Moved, {100, 700});
  Finger(Began, {900, 700}, 1);
  Finger(Moved, {1000, 700}, 1);
  // Noted before either finger lifts. The drag came first, so its speed must be dropped when the
  // pinch takes over, or the camera would still glide after the release.
  const float height = camera->GetNode().LocalPosition().y;
  Finger(Ended, {100, 700});
  Finger(Ended, {1000, 700}, 1);
  world.Step(25);
  EXPECT_NEAR(camera->GetNode().LocalPosition().y, height, 0.1) << "a drag that turns into a pinch doesn't glide on";
}

TEST(CityCameraRules, ANotchZoomsAndAFrameWithoutTimeGivesNoSpeed) {
  using namespace City::CameraRules;
  EXPECT_NEAR(Zoomed(2, kPixelsPerNotch), 1.7833, 0.0001);
  // A frame of length 0 must not lead to a division by zero; the speed is then zero as well.
  EXPECT_EQ(DragSpeed({3, 4}, 0), Vector3());
}

TEST(CityScene, ASpriteIsFadedWhileItHidesAMarkedPoint) {
  World world;
  Engine::Node* tree = world.Make("tree");
  tree->SetPosition({0, 0, -5});
  tree->Add<Engine::BoxCollider>();
  auto* sprite = tree->Add<Engine::SpriteRenderer>();
  // An alpha of 0.75 tells restoring the old colour apart from merely making the sprite opaque.
  sprite->colour = {0.5f, 1, 0.5f, 0.75f};
  Engine::Node* camera = world.Make("camera");
  camera->SetPosition({0, 0, -10});
  auto* fader = camera->Add<RaycastMgr>();
  Engine::Node* door = world.Make("door");
  // The door is listed twice, so the tree is found twice. It must not be noted a second time with
  // the faded 0.25 as its own alpha.
  fader->startPosList = {door, door};
  fader->targetAlpha = 0.25f;
  fader->SetCamera(camera);
  world.Step();
  EXPECT_EQ(sprite->colour.a, 0.25f);
  // The tree no longer hides the door, but it is still faded after 5 frames and restored after 11.
  tree->SetPosition({3, 0, -5});
  world.Step(5);
  EXPECT_EQ(sprite->colour.a, 0.25f);
  world.Step(6);
  EXPECT_EQ(sprite->colour, Engine::Colour(0.5f, 1, 0.5f, 0.75f));

  tree->SetPosition({0, 0, -5});
  world.Step(11);
  EXPECT_EQ(sprite->colour.a, 0.25f);
  // Emptying the list must also restore what is faded, even though no point is left to check.
  fader->startPosList.clear();
  world.Step(11);
  EXPECT_EQ(sprite->colour.a, 0.75f);
}

TEST(CityScene, ASwingComesBackAndAnimationEventsReachTheScripts) {
  GameWorld world;
  Engine::Node* sign = world.Make("sign");
  auto* swing = sign->Add<TweenRotate>();
  swing->endValue = {0, 0, 40};
  swing->duration = 1;
  // Seven frames of 0.25 are 1.75: the swing reaches 40 after 1 and has come back three quarters
  // of the way, 40 x 0.25 = 10.
  world.Step(7, 0.25);
  EXPECT_NEAR(sign->LocalEuler().z, 10, 0.01);

  std::string heard;
  MsgManager::SetMsgToLuaCbk([&](std::string key, std::string text) { heard = key + " " + text; });
  sign->Add<MainSceneAnimationEvent>();
  sign->Send("TriggerEvent", "12");
  EXPECT_EQ(heard, R"(MainCity:action_anim_event {"event_id":"12","event_name":"cg_animation"})");
}

}  // namespace
