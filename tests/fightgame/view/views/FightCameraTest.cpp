/*
 * Checks how the fight camera follows, blends, shakes and moves, by driving CameraMgr from C++ and
 * from scripts and comparing positions after a measured stretch of game time. The fixture puts a
 * hero at (10, 0, 5), starts the camera on it and uses Follows() to probe whether the camera is
 * locked to that hero. The hero's position and the camera's lock carry over from step to step
 * inside a test, so the order of the steps matters.
 */
#include "ViewWorld.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/device/CameraControl.h"
#include "engine/media/AudioListener.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"

namespace MavoGame {
namespace {

class FightCamera : public ViewTest {
 protected:
  // The member initialisers have loaded the hero before InitCamera takes it. With the offset of
  // (0, 2, 0) the camera then rests at (10, 2, 5).
  FightCamera() {
    Client::Required().CameraUseAnimator = false;
    Client::Required().CameraOffset = {0, 2, 0};
    camera.SetClientConfigData();
    camera.InitCamera(hero);
    world.Step();
  }
  // Moves the hero's entity by one along x and compares the camera before and after one frame. The
  // hero stays moved, whatever the answer.
  bool Follows() {
    hero->GetEnt()->SetPos(hero->GetEnt()->GetPos() + Engine::Vector3(1, 0, 0));
    const Engine::Vector3 before = camera.GetPos();
    world.Step();
    return camera.GetPos() != before;
  }
  Engine::Node& Parent() const { return *camera.m_CameraParentTrans; }

  CameraMgr& camera = CameraMgr::Required();
  const std::shared_ptr<CViewCreature> hero = Creature({10, 0, 5});
};

TEST_F(FightCamera, BlendsBetweenRunningAndShooting) {
  EXPECT_THAT(camera.GetPos(), IsAt(10, 2, 5));
  stagePort.PlayEnterShoot(true);
  world.Step();
  EXPECT_THAT(camera.GetPos(), IsAt(10.68f, 1.65f, 4));

  FGLua::IsPause = true;
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::PauseGame, true);
  camera.PlayEnterShoot(true);
  world.Step(1, 0.15);
  // The blend runs from (10.68, 1.65, 4) to (10.4, 1.75, 3.2), and for x that gives 10.68 - 0.75 *
  // 0.28 = 10.47.
  EXPECT_THAT(camera.GetPos(), IsAt(10.47f, 1.725f, 3.4f)) << "half the time is three quarters of the way";
  FGLua::IsPause = false;
  camera.PlayEnterShoot(false);  // from 0.25 s on
  // 0.25 s and 0.06 s pass the 0.3 s of a whole blend, so the way back is complete.
  world.Step(1, 0.06);
  EXPECT_THAT(camera.GetPos(), IsAt(10.68f, 1.65f, 4));
}

TEST_F(FightCamera, RestsInTheCityAndOverTheDead) {
  hero->SetMaster(true);
  CGlobalCommonMgr::SwitchGameScene(false, -1);
  EXPECT_TRUE(Follows());
  world.Step();
  EXPECT_THAT(Engine::AudioListener::Current()->GetNode().Position(), IsAt(11, 0, 5));
  hero->m_bDead = true;
  EXPECT_FALSE(Follows());
  hero->m_bDead = false;
  CGlobalCommonMgr::SwitchGameScene(true, -1);
  EXPECT_FALSE(Follows());
  EXPECT_FALSE(camera.m_camTrans->Find("audio")->Get<Engine::AudioListener>()->IsEnabled());

  // Three calls of Follows() have taken the hero from x 10 to 13, also while the camera stood
  // still.
  camera.SwitchCamera(false);
  camera.SetViewType(1);
  world.Step();
  EXPECT_THAT(camera.m_camTrans->Position(), IsAt(13, 2, 3));
}

TEST_F(FightCamera, EffectsShakeItAroundItsRestPosition) {
  SetRows(eAC_CsvEffectCfg, "1,300001,,1,0,1,\n2,300001,,1,0,2,");
  Parent().SetLocalPosition({0, 1, 0});
  CEffectMgr::Required().Create(1, {}, {});
  world.Step(3, 0.013);
  EXPECT_THAT(Parent().LocalPosition(), IsAt(0, 1, 0));
  // The second shake begins while the first still displaces the rig. If it took that displaced
  // position for its rest, the rig would not come back to (0, 1, 0).
  for (int shakes = 0; shakes < 2; ++shakes) {
    CEffectMgr::Required().Create(2, {}, {});
    world.Step(3, 0.013);
    EXPECT_NE(Parent().LocalPosition(), Engine::Vector3(0, 1, 0));
  }
  world.Step(5, 0.25);
  EXPECT_THAT(Parent().LocalPosition(), IsAt(0, 1, 0));
}

TEST_F(FightCamera, ACloseUpStartsFromTheRigAtRest) {
  world.Run("camera:PlayCardAnim(V(2, 0, 1), 20, V(2, 0, 1), V(0, 4, -4), 1)");
  // Half the time is again three quarters of the way: x from 10 to 2 stands at 4, z from 5 to 1 at
  // 2.
  world.Step(2, 0.25);
  EXPECT_THAT(camera.GetPos(), IsAt(4, 0, 2));
  EXPECT_FLOAT_EQ(camera.m_cam->fieldOfView, 30);
  EXPECT_TRUE(IsFinite(Parent().Forward()));
  world.Step(2, 0.25);
  // Looking from (0, 4, -4) to the origin gives (0, -4, 4), which normalises to 0.7071 in each
  // part.
  EXPECT_THAT(Parent().Forward(), IsAt(0, -0.7071f, 0.7071f));
  // In Lua 0/0 is NaN and 1/0 is infinite. Such a call is dropped, so the camera stays where the
  // close-up ended.
  world.Run("camera:SetPos(V(0/0, 0, 0)) camera:SetCameraPos(V(1, 1, 1), V(1/0, 0, 0))");
  EXPECT_THAT(camera.GetPos(), IsAt(2, 0, 1));
}

TEST_F(FightCamera, OnlyAWholeMoveBackLocksIt) {
  // The rows share one camera. A row that expects false after one that expects true therefore also
  // shows that its move releases the lock.
  const std::pair<const char*, bool> moves[] = {
      {"camera:TweenBackToPlayer(0)", true},
      {"camera:TweenBackToPlayer(0.5)", true},
      {"camera:PlayBackToTPS(60, V(0, 1, -1), 0.5, 1)", true},
      {"camera:PlayBackToTPS(60, V(0, 1, -1), 0.5, 0.5)", false},
      {"camera:PlayBackToTPS(60, V(0, 1, -1), 0, 1)", false},
      {"camera:TweenBackToPlayer(9) camera:StopAllTween()", true},
      {"camera:TweenBackToPlayer(9) camera:PlayMoveToPoint(V(1, 0, 1), 0.5, 1)", false},
      {"camera:SetToPoint(V(1, 0, 1), true)", false}};
  for (const auto& [move, locks] : moves) {
    world.Run(move);
    world.Step(3, 0.25);
    EXPECT_EQ(Follows(), locks) << move;
  }
  // The last row left the camera unlocked, so a move back without a CameraControl is seen not to
  // lock it.
  Engine::DestroyNow(Parent().Get<CameraControl>());
  camera.TweenBackToPlayer(0.1f);
  world.Step(3, 0.25);
  EXPECT_FALSE(Follows());
}

TEST_F(FightCamera, AMoveThatIgnoresTheHeightKeepsIt) {
  world.Run("camera:SetToPoint(V(1, 3, 1), false)");
  EXPECT_THAT(camera.GetPos(), IsAt(1, 5, 1));
  // The height is 3 plus the offset of 2. If a call added the offset again, it would grow to 7 and
  // 9.
  for (int calls = 0; calls < 2; ++calls) world.Run("camera:SetToPoint(V(2, 0, 4), true)");
  EXPECT_THAT(camera.GetPos(), IsAt(2, 5, 4));
}

TEST_F(FightCamera, StacksCutsceneCameras) {
  Engine::Camera* const cutscene[] = {world.Make("cutscene")->Add<Engine::Camera>()};
  const size_t others = camera.m_cam->overlays.size();
  clientPort.AddOverlayCameras(cutscene);
  EXPECT_EQ(camera.m_cam->overlays.front().Get(), cutscene[0]);
  camera.OnOverlayCameraChanged();
  EXPECT_EQ(camera.m_cam->overlays.size(), others);
  camera.AddCameraDirector();
  camera.AddCameraDirector();
  EXPECT_EQ(camera.m_camTrans->GetAll<CameraDirector>().size(), 1u);
}

TEST_F(FightCamera, ADragTurnsTheLocalHeroThroughTheStage) {
  world.Run(
      "MavoGame.FG_EventSystemMgr.Instance:DispatchEvent(MavoGame.FG_GameEvent.StartGame, MavoGame.StartGamePara(1, "
      "nil))");
  StepUntil([] { return GameServerManager::Instance()->Context()->isBeignControl; });
  const Engine::Vector3 before = CPlayerMgr::GetMaster()->GetDir().ToVector3(0);
  camera.OnCameraDrag({Engine::kPi / 2, 7});
  world.Step(8);
  EXPECT_NEAR(Engine::Vector3::Angle(before, CPlayerMgr::GetMaster()->GetDir().ToVector3(0)), 90, 0.1);
}

TEST_F(FightCamera, WithoutItsRigItSaysSoOnceAndDoesNothing) {
  Engine::DestroyNow(camera.m_CameraRoot);
  camera.Init();
  // Five moves are tried without a rig, yet the log may hold one error in all.
  world.Run(R"(camera:ShakeCamera(2) camera:SetPos(V(1, 1, 1)) camera:PlayMoveToPoint(V(1, 1, 1), 1, 1)
               camera:PlayCardAnim(V(1, 1, 1), 9, V(0, 0, 0), V(0, 1, 0), 1) camera:TweenBackToPlayer(0))");
  world.Step(2);
  EXPECT_THAT(camera.GetPos(), IsAt(0, 0, 0));
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), testing::ElementsAre(testing::HasSubstr("CameraContorl")));
}

TEST_F(FightCamera, AMoveEndsTheOneBeforeWhateverItsKind) {
  world.Run("camera:PlayMoveToPoint(V(9, 0, 9), 2, 1)");
  world.Step(1, 0.25);
  world.Run("camera:PlayCardAnim(V(2, 0, 1), 20, V(2, 0, 1), V(0, 4, -4), 0.5)");
  // 2.5 s outlasts the 1.75 s that the first move had left. If it still ran, the camera would end
  // at (9, 0, 9).
  world.Step(10, 0.25);
  EXPECT_THAT(camera.GetPos(), IsAt(2, 0, 1));

  // A shake that begins in a close-up leaves the rig in it.
  world.Run("camera:PlayCardAnim(V(2, 0, 1), 20, V(2, 0, 1), V(0, 8, -4), 0.5) camera:ShakeCamera(2)");
  // The rig was at (0, 4, -4) when this shake began, so a shake that restored its starting
  // position would leave y at 4 instead of 8.
  world.Step(10, 0.25);
  EXPECT_THAT(Parent().LocalPosition(), IsAt(0, 8, -4));
}

}  // namespace
}  // namespace MavoGame
