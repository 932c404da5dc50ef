/*
 * Builds small scenes from markup, lets the scene tools run in them for a chosen number of frames
 * of a chosen length, and then compares positions, angles, recorded axes and log lines. The
 * fixture's world carries the folder, the log, the script runner and the frame stepping that the
 * tests lean on. Most tools act while the world steps, so input is set first, then frames pass,
 * then results are read. The expected numbers follow from speed times seconds, which means that a
 * changed frame count or length changes them too.
 */
#include <chrono>
#include <filesystem>
#include <thread>

#include "devtools/ToolTest.h"
#include "devtools/scene/DirectoryUtil.h"
#include "devtools/scene/PlayerController.h"
#include "devtools/scene/SmallTools.h"
#include "devtools/scene/Waypoints.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderRecord.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"

using Engine::InputControl;
using Engine::Key;
using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;
using testing::ElementsAre;

namespace {

using SceneTools = ToolTest;

TEST_F(SceneTools, TheDirectoryReachesTheScriptAsOneAbsoluteArgument) {
  // The space, the semicolon and the substitution would split the path or run a command if a shell
  // ever parsed it as text, so the name shows that it travels as one plain argument.
  const std::string folder = world.folder / "a b; $(touch x)", seen = world.folder / "seen";
  Engine::Files::CreateFolder(folder);
  Engine::Application::current.streamingAssetsPath = world.folder / "streaming";
  // The script writes to a second name and renames it afterwards. The wait below looks for the
  // final name, so it can't read a half-written file.
  world.Write("streaming/sh/openDir.sh",
              "printf '%s|%s' $# \"$1\" > '" + seen + ".new'; mv '" + seen + ".new' '" + seen + "'");
  world.Run("DirectoryUtil.OpenDirectory('') DirectoryUtil.OpenDirectory('nowhere')");
  EXPECT_THAT(Errors(), ElementsAre("No Directory: nowhere"));

  const std::string relative = std::filesystem::relative(folder);
  DirectoryUtil::OpenDirectory(relative);
  // The script may still be running when the call returns, so this polls for up to 3000 times 10
  // ms, about 30 seconds.
  for (int wait = 0; wait < 3000 && !Engine::Files::Exists(seen); ++wait) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  // The digit before the bar is the shell's argument count, and the rest is the absolute form of
  // the relative path passed in.
  EXPECT_EQ(Engine::Files::ReadText(seen), "1|" + std::filesystem::absolute(relative).string());
}

TEST_F(SceneTools, AGunTurnsAtItsSpeedAndStopsAtItsTarget) {
  auto* gun = AddTool<GunLook>();
  gun->mubiao = "target";
  gun->speed = 80;
  // A missing target is logged in every frame, hence two equal lines for two frames.
  world.Step(2);
  EXPECT_THAT(world.log.Texts(), ElementsAre("目标没有找到", "目标没有找到"));
  world.Make("target")->SetPosition({5, 0, 0});
  // Two frames of 0.25 s at 80 degrees a second make 40 degrees. Nine more would add 180, but the
  // turn stops at 90, where the target lies on the x axis.
  world.Step(2, 0.25);
  EXPECT_NEAR(gun->GetNode().Euler().y, 40, 0.01);
  world.Step(9, 0.25);
  EXPECT_NEAR(gun->GetNode().Euler().y, 90, 0.01);
}

TEST_F(SceneTools, TheCameraFliesRoundTheWaypointsThatAreLeft) {
  Node* route = Build(R"(<Node name="route"><WaypointCam/>
    <Node name="a" position="0 0 50"><Node name="gone" position="900 0 0"/></Node><Node name="b" position="50 0 50"/></Node>)");
  Engine::DestroyNow(route->Find("a/gone"));
  auto* flight = AddTool<FlyCam>();
  // An index far beyond the route must be brought back into range; the first one noted below is 1.
  flight->currentWaypoint = 77;
  std::vector<int> visits;
  for (int frame = 0; frame < 1000 && visits.size() < 5; ++frame) {
    world.Step(1, 0.1);
    // Notes an index only when it changes, so the many frames spent on the way to one waypoint
    // count as one visit.
    if (visits.empty() || visits.back() != flight->currentWaypoint) visits.push_back(flight->currentWaypoint);
  }
  EXPECT_THAT(visits, ElementsAre(1, 2, 3, 0, 1));

  AddTool<Engine::Camera>()->kind = Engine::CameraKind::SceneView;
  Engine::RenderRecord::Begin();
  world.Step();
  EXPECT_EQ(Engine::Lines::Drawn().size(), 3u * 2 * 3 * 32);  // waypoints, spheres, circles, segments

  // With the route gone the camera has nowhere to fly and must stay exactly where it was.
  Engine::DestroyNow(route);
  const Vector3 place = flight->GetNode().Position();
  world.Step();
  EXPECT_EQ(flight->GetNode().Position(), place);
}

// Keeps the axes it was last given, so a test can read what the controller sent.
struct WalkingLegs : Engine::Component, DevTools::CharacterInput {
  void SetAxes(float forward, float right) override { axes = {forward, right}; }
  Vector2 axes;
};

TEST_F(SceneTools, KeysAndJoystickDriveTheCharacterUnlessItPicksUp) {
  world.Write("resources/hero.controller", R"(<AnimatorController><parameters>
    <Parameter name="move" kind="Bool"/><Parameter name="pickup" kind="Trigger"/></parameters>
    <layers><Layer name="Base"><states><State name="Idle"/></states></Layer></layers></AnimatorController>)");
  Node* hero = Build(
      R"(<Node name="hero"><Animator controller="hero"/><PlayerController xFactor="-2 3"/><AnimInfoShowUtility/></Node>)");
  auto *legs = hero->Add<WalkingLegs>(), *spare = hero->Add<WalkingLegs>();
  // A disabled receiver must be passed over, so its axes keep their initial value.
  spare->SetEnabled(false);
  PlayerController* player = PlayerController::GetInstance();
  const auto hold = [](bool isHeld) {
    for (const char key : {'a', 'w'}) InputControl::SetKey(Key(key), isHeld);
  };
  hold(true);
  // The held keys raise the axes by 2 a second: 0.25 s gives 0.5, and three more frames would give
  // 2 but stop at 1.
  world.Step(1, 0.25);
  EXPECT_EQ(legs->axes, Vector2(0.5, -0.5));
  world.Step(3, 0.25);
  EXPECT_EQ(legs->axes, Vector2(1, -1));
  EXPECT_EQ(spare->axes, Vector2());
  EXPECT_EQ(world.Run("return PlayerController.GetInstance().node:GetComponent('AnimInfoShowUtility')"
                      ":GetParas('move', Engine.AnimatorParameterKind.Bool)"),
            "True");
  hold(false);
  // After release the axes are back at zero within 0.102 s, faster than they rose.
  world.Step(2, 0.051);
  EXPECT_EQ(legs->axes, Vector2());
  EXPECT_FALSE(hero->Get<Engine::Animator>()->GetBool("move"));

  // The joystick values outlast the pick-up: they are held back as zero while it goes on and reach
  // the legs after OnPickUpEnd without a second HandleInput.
  player->HandleInput(0.25, 0.75, false);
  PressKey(world, Key('f'));
  EXPECT_TRUE(hero->Get<Engine::Animator>()->GetBool("pickup"));
  EXPECT_EQ(legs->axes, Vector2());
  player->OnPickUpEnd();
  world.Step();
  EXPECT_EQ(legs->axes, Vector2(0.25, 0.75));

  // The percentage is limited to -1 and 1, then scaled by the factor of its side: -0.5 with -2
  // gives -1, and 0.5 with 3 gives 1.5.
  for (const auto& [percent, factor] : {std::pair(-5.f, -2.f), {-0.5f, -1.f}, {0.5f, 1.5f}, {5.f, 3.f}}) {
    EXPECT_EQ(player->GetFactorX(percent), factor);
  }
}

TEST_F(SceneTools, TheScratchComponentFadesAndMoves) {
  Node* scene = Build(R"(<Node name="scene"><MyTest image="picture" go="box" Speed="0 4"/>
    <Node name="picture" size="9 9"><Image colour="1 0 0 0.8"/></Node><Node name="box"/></Node>)");
  InputControl::SetKey(Key::Return, true);
  InputControl::SetKey(Key('a'), true);
  world.Step(4, 0.25);
  const Node* box = scene->Find("box");
  EXPECT_NEAR(box->Euler().y, 5, 0.001);
  // After one second the box stands four units along the heading it has at the end, not along the
  // one it started with.
  EXPECT_LT(Vector3::Distance(box->Position(), box->Forward() * 4), 0.001);
  // The fade ends at an alpha of exactly 0 and doesn't run below it in the frames that follow.
  world.Step(5, 0.25);
  EXPECT_EQ(scene->GetBelow<Engine::Image>()->GetColour(), Engine::Colour(1, 0, 0, 0));
}

}  // namespace
