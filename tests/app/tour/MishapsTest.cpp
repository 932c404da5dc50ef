// What random play has found, each as the shortest way to it.

#include <gtest/gtest.h>

#include "app/tour/SampleGame.h"
#include "app/tour/Tour.h"

namespace {

TEST(Mishaps, TheAutoButtonPlaysOneFightAndTheNextHasItsControlsAgain) {
  SampleGame game;
  Tour tour(game);
  tour.Visit("Arena", [&] {
    game.UntilShown("BtnShoot");
    game.Wait(2);
    tour.finger.Tap("BtnAuto");
    game.Until("the fight is won", [] { return SampleGame::Shown("BoxRoot/UnOpen") != nullptr; }, 240);
    tour.finger.Tap("SceneBar/back");
  });
  tour.Play("Arena");
}

}  // namespace
