/*
 * Plays the sample from end to end through a Tour, which acts on a SampleGame with one simulated
 * pointer. The tests run complete rounds, break scenes off at chosen moments, and leave fights by
 * different exits. Scenes are played in full after they were broken off, since that is where state
 * left behind by an exit would show.
 */
#include <gtest/gtest.h>

#include <string>

#include "app/tour/Tour.h"
#include "desktop/Session.h"
#include "engine/device/Files.h"

namespace {

TEST(WholeGame, IsPlayedWithTheMouseAndThenWithAFinger) {
  SampleGame game;
  Tour tour(game);
  tour.finger.isMouse = true;
  tour.Play();
  // Taken after the first round, so that nodes which it creates for good do not count as left
  // behind by the second.
  const int nodes = World::NodeCount();
  tour.finger.isMouse = false;
  tour.Play();
  EXPECT_EQ(World::NodeCount(), nodes);
}

TEST(WholeGame, EachSceneCanBeLeftAtAnyMomentAndPlayedAfterwards) {
  SampleGame game({2340, 1080});
  Tour tour(game);
  for (const std::string_view scene : Tour::Scenes()) {
    if (scene == "Reload") continue;
    for (const int frames : {0, 2, 5, 12, 30, 150}) tour.Peek(scene, frames);
    for (const int frames : {1, 60}) tour.Peek(scene, frames, Tour::Exit::Reload);
    tour.Play(scene);
  }
}

TEST(WholeGame, TheBackButtonAlsoLeadsOutOfAPauseAnUltimateAndADefeat) {
  SampleGame game;
  Tour tour(game);
  for (const char* target : {"pause_btn", "fx_ready(Clone)"}) {
    tour.Visit("Battle", [&] {
      game.Wait(6);
      tour.finger.Tap(target);
      game.Wait(0.3);
      tour.finger.Tap("SceneBar/back");
    });
  }
  for (const char* target : {"SceneBar/back", "BtnQuit"}) {
    tour.Visit("Arena", [&] {
      game.UntilShown("BtnShoot");
      game.Wait(2);
      // Ends the fight in a defeat at once; BtnQuit then appears, and both it and the back button
      // must lead out.
      SampleGame::Ask("for _, hero in pairs(MavoGame.CPlayerMgr.GetAllPlayers()) do hero:KillSelf() end");
      game.UntilShown("BtnQuit");
      tour.finger.Tap(target);
    });
  }
  EXPECT_EQ(SampleGame::Label("Home_uiwindow/news"), "You have lost the fight.");
  tour.Play("Battle");
  tour.Play("Arena");
}

// For looking at the scenes; it needs OpenGL, but no display. The pictures go to the folder "tour" below the current
// one.
TEST(WholeGame, DISABLED_SavesPictures) {
  Engine::Files::CreateFolder("tour");
  for (const Engine::Vector2 size : {Engine::Vector2(1280, 720), Engine::Vector2(2340, 1080)}) {
    SampleGame game(size);
    Tour tour(game);
    tour.onSight = [&](std::string_view sight) {
      Desktop::Session desktop(false, true);
      game.Step();
      // The width in the name keeps the pictures of both sizes apart, as in _1280.png and
      // _2340.png.
      desktop.SaveScreenshot("tour/" + std::string(sight) + "_" + std::to_string(static_cast<int>(size.x)) + ".png");
    };
    tour.Play();
  }
}

}  // namespace
