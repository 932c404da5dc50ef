/*
 * Covers three small components that change how the scene looks: the list of overlay cameras, the
 * tween of a global colour and the playback of particles. Each test builds its own world and reads
 * the result from the engine objects or the shader globals.
 */
#include <gtest/gtest.h>

#include "engine/device/Clock.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/PropertyValues.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "support/World.h"
#include "worldmap/effects/ParticleSystemUnscaledTime.h"
#include "worldmap/looks/GlobalColor.h"
#include "worldmap/looks/URPBaseCamera.h"

using Engine::Camera;

TEST(URPBaseCamera, KeepsItsOverlaysOnceAndByDepth) {
  World world;
  Camera* base = world.Make("base")->Add<Camera>();
  base->GetNode().Add<URPBaseCamera>();
  Camera* cameras[3];
  for (int i = 0; i < 3; ++i) {
    cameras[i] = world.Make("overlay")->Add<Camera>();
    // The depths are 3, 2 and 1, so the order of adding is the reverse of the order by depth.
    cameras[i]->depth = static_cast<float>(3 - i);
    URPBaseCamera::AddOverlayCamera(*cameras[i]);
  }
  Engine::DestroyNow(cameras[1]);
  cameras[2]->depth = 9;
  // Adding a camera again must not list it twice. It also drops the destroyed camera and sorts
  // anew by the changed depths, 3 before 9.
  URPBaseCamera::AddOverlayCamera(*cameras[0]);
  ASSERT_EQ(base->overlays.size(), 2u);
  EXPECT_EQ(base->overlays[0].Get(), cameras[0]);
  EXPECT_EQ(cameras[0]->renderType, Engine::CameraRenderType::Overlay);
  URPBaseCamera::RemoveOverlayCamera(cameras[0]);
  EXPECT_EQ(base->overlays.at(0).Get(), cameras[2]);
}

TEST(GlobalColor, TurnsBackFromTheColourReachedWhileTimeStandsStill) {
  World world;
  const auto red = [] { return Engine::ShaderGlobals::Values().GetColour("_EnvirSystemColor").r; };
  Engine::Clock::SetTimeScale(0);
  GlobalColor::SetGlobalColorDefault();
  GlobalColor::TweenGlobalColorDark();
  world.Step(1, 0.1);
  EXPECT_NEAR(red(), 0.65, 1e-4);
  GlobalColor::TweenGlobalColorDefault();
  world.Step(1, 0.1);
  // Halfway from 0.65 back to 1 is 0.825. The way back starts from the colour reached, not from
  // the dark end.
  EXPECT_NEAR(red(), 0.825, 1e-4);
}

TEST(ParticleSystemUnscaledTime, GoesBackToNormalWhenDisabled) {
  World world;
  auto* particles = world.Make("effect")->Add<Engine::ParticleSystem>();
  auto* player = particles->GetNode().Add<ParticleSystemUnscaledTime>();
  player->SetSpeed(0.5f);
  player->SetUseUnscaledTime(true);
  EXPECT_TRUE(particles->usesUnscaledTime && particles->playbackSpeed == 0.5f);
  player->SetEnabled(false);
  EXPECT_TRUE(!particles->usesUnscaledTime && particles->playbackSpeed == 1);
}
