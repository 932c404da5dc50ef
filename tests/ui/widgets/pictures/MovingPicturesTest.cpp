/*
 * Checks moving pictures: videos that scripts start, and components that tie animations to
 * windows, particles or plain fields. The video tests publish a clip of one second into a
 * temporary world, let the asset manager take it in, and then drive players through Lua while
 * stepping time by hand. Steps of 0.25 seconds make progress and looping countable. The animation
 * tests need no published assets and build their nodes directly.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "assets/TestContent.h"
#include "assets/publish/Publisher.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/EventCall.h"
#include "engine/canvas/Image.h"
#include "engine/device/Application.h"
#include "engine/kit/KitPicture.h"
#include "engine/media/ParticleSystem.h"
#include "engine/media/SkeletonAnimation.h"
#include "engine/media/VideoPlayer.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/pictures/AnimationHelpers.h"
#include "ui/widgets/pictures/VideoPlayers.h"

namespace {

using Engine::Node;
using testing::ElementsAre;

// Members initialise in declaration order and before the constructor body: the world comes first
// because the node is made in it, and the player sits on that node.
class Videos : public testing::Test {
 protected:
  Videos() {
    // 30 frames at 30 per second last one second, so a step of 0.25 is a quarter of the clip.
    world.Write("source/video/guide/intro.video", "<VideoClip frameCount='30' frameRate='30'/>");
    Engine::Application::current.streamingAssetsPath = world.folder / "streaming";
    // The clip has to be shipped before the manager starts and checks the base files. Clearing the
    // log afterwards leaves only messages that a test itself causes.
    Assets::Publisher{{world.folder / "source"}, "", ""}.Ship(AssetUpdateManager::ASSETS_RELEASE_PATH());
    Manager::MakeManagerObj();
    AssetUpdateManager::Init();
    AssetUpdateManager::CheckBaseFile();
    world.log.Clear();
  }

  GameWorld world;
  Node* node = world.Make("screen");
  Engine::VideoPlayer* player = node->Add<Engine::VideoPlayer>();
};

TEST_F(Videos, GuideLoopsUntilItIsHidden) {
  const auto* image = node->Add<Engine::RawImage>();
  world.SetGlobal("guide", node->Add<VideoGuidePlayer>());
  world.Run("guide:SetVideo('guide/intro.video')");
  // Choosing a video alone shows nothing; the texture appears after Play.
  world.Step(3, 0.25);
  EXPECT_FALSE(image->GetTexture());
  world.Run("guide:Play()");
  // Ten steps make 2.5 seconds, more than twice the clip's length, so a player that is still
  // playing must have looped.
  world.Step(10, 0.25);
  EXPECT_TRUE(player->IsPlaying() && image->GetTexture());
  // Hiding stops the video, and showing the node again does not resume it.
  node->SetActive(false);
  node->SetActive(true);
  world.Step(3, 0.25);
  EXPECT_FALSE(player->IsPlaying());
}

TEST_F(Videos, ScriptMayRunTheGuidesHooksItself) {
  const auto* image = node->Add<Engine::RawImage>();
  auto* guide = node->Add<VideoGuidePlayer>();
  // A disabled component gets no frames of its own. Three steps therefore leave the image empty
  // until the script calls OnFrame, and OnDisabled then stops the player.
  guide->SetEnabled(false);
  world.SetGlobal("guide", guide);
  world.Run("guide:OnCreated() guide:SetVideo('guide/intro.video') guide:Play()");
  world.Step(3, 0.25);
  EXPECT_FALSE(image->GetTexture());
  world.Run("guide:OnFrame()");
  EXPECT_TRUE(image->GetTexture());
  world.Run("guide:OnDisabled()");
  EXPECT_FALSE(player->IsPlaying());
}

TEST_F(Videos, HelperReportsPreparationProgressAndEnd) {
  world.SetGlobal("help", node->Add<VideoPlayerHelp>());
  // Without a picture component on the node, Init gives up with one message that ends in the
  // node's name. The same Init works once a KitTexture is there.
  world.Run("help:Init('guide/intro.video')");
  EXPECT_THAT(world.log.Texts(),
              ElementsAre("[VIEW][VIDEO] VideoPlayerHelp.Start() : 缺少必要的组件，初始化失败。 screen"));
  node->Add<Engine::KitTexture>();
  // Init runs twice with fresh callbacks that write into one list, so a callback registered twice
  // would show as a repeated word. tell() without a word records the value it is handed, which is
  // how progress gets into the list.
  EXPECT_EQ(world.Run(R"(
    told = {}
    local function tell(word) return function(value) told[#told + 1] = value or word end end
    for i = 1, 2 do help:Init('guide/intro.video', tell('ready'), tell('end'), tell()) end
    return help:VideoProgress())"),
            "0");
  world.Step(2, 0.25);
  world.Run("help:Play()");
  world.Step(2, 0.25);
  // The pause lasts 5 × 0.25 = 1.25 seconds, longer than the clip, yet adds no entry. After
  // resuming, the remaining progress values and a single end follow, and the spare steps start no
  // second round.
  world.Run("help:Pause()");
  world.Step(5, 0.25);
  world.Run("help:Play()");
  world.Step(5, 0.25);
  EXPECT_EQ(world.Run("return table.concat(told, ' ')"), "ready 0.0 0.25 0.5 0.75 end");
}

TEST(OptionalVideos, AreFetchedWhenTheyAreAskedFor) {
  GameWorld world;
  TestContent content{world};
  content.Serve("video/later.video---.option", "<VideoClip frameCount='30' frameRate='30'/>");
  content.Start();
  Node* node = world.Make("screen");
  const auto* player = node->Add<Engine::VideoPlayer>();
  world.SetGlobal("guide", node->Add<VideoGuidePlayer>());
  // The first request finds no file and only fetches it: the player stays still even after the
  // download has finished. The same request in the second round plays.
  for (const bool isHere : {false, true}) {
    world.Run("guide:SetVideo('later.video') guide:Play()");
    content.FinishDownloads();
    EXPECT_EQ(player->IsPlaying(), isHere);
  }
}

// The controller's name is trimmed and put in lower case to become the event's name, and the
// window's name gives the prefix Chat. One component tells the script callback, the other the
// message bus.
TEST(AnimationHelpers, ClipEventsReachTheWindowsPlugin) {
  GameWorld world;
  Node* node = world.Make("chest", world.Make("Chat_uiwindow"));
  auto* controller = Engine::New<Engine::AnimatorController>();
  controller->SetName(" Open_Chest ");
  node->Add<Engine::Animator>()->SetController(controller);
  node->Add<MVAnimatorEvent>();
  node->Add<MVCSharpAnimatorEvent>();
  MsgManager::AddListener("Chat:action_anim_event", MsgManager::TableListener([](Engine::Table event) {
                            World::Note(event.Get("event_name").Text() + " " + event.Get("event_id").Text());
                          }));
  world.Run("MVAnimatorEvent.SetAnimCallback(function(key, name, id, node) told = key..' '..name..id..node.name end)");
  const Engine::EventCall event{"TriggerEvent", "7"};
  event.Run(*node);
  EXPECT_EQ(world.Run("return told"), "Chat:action_anim_event open_chest7chest");
  // Outside a window there is no prefix to build a key from. The second run logs an error, and the
  // bus has heard only the first.
  node->SetParent(nullptr);
  event.Run(*node);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("open_chest 7"));
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "uiwindow not exist!"));
}

TEST(AnimationHelpers, SkeletonCatchesUpWithTheParticlesByGoingForward) {
  GameWorld world;
  auto* particles = world.Make("fire")->Add<Engine::ParticleSystem>();
  particles->duration = 2;
  auto* skeleton = world.Make("hero")->Add<Engine::SkeletonAnimation>();
  skeleton->skeleton = Engine::New<Engine::SkeletonData>();
  skeleton->skeleton->animations = {{"idle", 2}};
  skeleton->SetAnimation(0, "idle", true);
  skeleton->GetNode().Add<SkeletonSyncWithParticle>()->particle = particles;

  skeleton->Advance(1);
  // The particles are at 1.5 and the skeleton at 1, so it is moved forward. Steps of zero time
  // make sure that only the synchronisation moves the track.
  particles->Simulate(1.5f);
  world.Step(2, 0);
  EXPECT_NEAR(skeleton->Track()->time, 1.5, 1e-4);
  // The particles are now at 0.25, behind the track's 1.5. Instead of turning back, the track goes
  // on to the same phase of the next round, 2 + 0.25 = 2.25. The correction does not come in every
  // frame: three steps change nothing, the fourth does.
  particles->Simulate(0.25f);
  world.Step(3, 0);
  EXPECT_NEAR(skeleton->Track()->time, 1.5, 1e-4);
  world.Step(1, 0);
  EXPECT_NEAR(skeleton->Track()->time, 2.25, 1e-4);

  // A duration of 0 offers no round to compare with, so the track is left where it is.
  particles->duration = 0;
  world.Step(1, 0);
  EXPECT_NEAR(skeleton->Track()->time, 2.25, 1e-4);
}

TEST(AnimationHelpers, SpinAndFillFollowTheirFields) {
  GameWorld world;
  Node* node = world.Make("wheel");
  node->SetLocalEuler({0, 90, 0});
  const auto* sprite = node->Add<Engine::KitSprite>();
  node->Add<AnimatedFillAmount>()->fillAmount = 0.25f;
  world.SetGlobal("spin", node->Add<RotationController>());
  // With x and y at 0 the default z speed remains: four steps of 0.25 turn the node by 40 degrees
  // and keep the 90 degrees it started with.
  world.Run("spin.speedX, spin.speedY = 0, 0");
  world.Step(4, 0.25);
  EXPECT_EQ(node->LocalRotation(), Engine::Quaternion::FromEuler({0, 90, 40}));
  EXPECT_EQ(sprite->FillAmount(), 0.25f);
}

}  // namespace
