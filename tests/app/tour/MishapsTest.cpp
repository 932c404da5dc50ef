// What random play has found, each as the shortest way to it.

#include <gtest/gtest.h>

#include <string>

#include "app/tour/SampleGame.h"
#include "app/tour/Tour.h"
#include "core/bus/MsgManager.h"
#include "engine/text/Text.h"
#include "services/purchases/IapManager.h"

namespace {

TEST(Mishaps, TheAutoButtonPlaysOneFightAndTheNextHasItsControlsAgain) {
  SampleGame game;
  Tour tour(game);
  tour.Visit("Arena", [&] {
    game.UntilShown("BtnShoot");
    game.Wait(2);
    tour.finger.Tap("BtnAuto");
    game.Until(
        "the fight is won", [] { return SampleGame::Shown("BoxRoot/UnOpen") != nullptr; }, 240);
    tour.finger.Tap("SceneBar/back");
  });
  // The second fight runs in the same game, so controls that the auto button left out of reach
  // would show here.
  tour.Play("Arena");
}

TEST(Mishaps, AResultScreenThatIsStillLoadingDoesNotFollowThePlayerHome) {
  SampleGame game;
  Tour tour(game);
  // The words are pasted into the script call below, so they have to be spelled as Lua spells
  // them.
  for (const std::string isWon : {"true", "false"}) {
    tour.Visit("Arena", [&] {
      game.UntilShown("BtnShoot");
      game.Wait(2);
      // Press already runs a frame with the finger on the back button. The end of the fight is
      // dispatched next, and Release completes the tap, so the result is asked for just before the
      // player leaves.
      tour.finger.Press(Finger::PointOf(game.UntilShown("SceneBar/back")));
      SampleGame::Ask("MavoGame.FG_EventSystemMgr.Instance:DispatchEvent(MavoGame.FG_GameEvent.GameOver, " + isWon +
                      ")");
      tour.finger.Release();
    });
  }
  tour.Play("Arena");
}

TEST(Mishaps, AStageBeginsWithoutTheScriptsTextsAndTakesItsCaptionAlongInAReload) {
  SampleGame game;
  Tour tour(game);
  tour.AwaitHome();
  game.forgivesScripts = true;
  // From here on this function raises an error instead of returning a text.
  SampleGame::Ask("function DataDocm.GetFieldCustom() error('no texts') end");
  tour.Visit("Arena", [&] {
    game.UntilShown("BtnShoot");
    SampleGame::Ask("MavoGame.GUIMgr.Instance:ShowCaption('The ogre wakes', 60000)");
    tour.finger.Tap(Finger::OnScreen(0.5f, 0.5f));
    // The reload is broadcast from inside the visit, in the middle of the stage, and the visit
    // ends once the loading window shows.
    MsgManager::Broadcast("system:reload");
    game.UntilShown("Loading_uiwindow");
  });
  game.forgivesScripts = false;
  tour.Play("Arena");
}

TEST(Mishaps, AWindowHasTheFontsOfTheContentAlsoAfterAReload) {
  SampleGame game;
  Tour tour(game);
  std::string first;
  for (int session = 0; session < 3; ++session) {
    tour.AwaitHome();
    SampleGame::Ask("require('BagWindow').Open()");
    std::string fonts;
    for (const Engine::Text* label : SampleGame::Shown("BagMain_uiwindow")->GetAllBelow<Engine::Text>(true)) {
      // Names and fonts join into one string, so a label that is missing, added or in another
      // place counts as a difference too.
      fonts += label->GetNode().Name() + ":" + label->GetFont()->Name() + " ";
    }
    // Session 0 is compared with itself. Only the two sessions that follow a reload can differ.
    if (session == 0) first = fonts;
    EXPECT_EQ(fonts, first) << "in session " << session;
    SampleGame::Ask("require('BagWindow').Close()");
    tour.Play("Reload");
  }
}

TEST(Mishaps, APurchaseThatWasCreditedWhileTheGameStoodStillEndsWell) {
  SampleGame game;
  Tour tour(game);
  tour.Visit("Shop", [&] {
    // Leaves out the extra frame that Tap adds, so the wait for the sending starts a frame sooner.
    tour.finger.Press(Finger::PointOf(game.UntilShown("Shop_uiwindow/large_btn")));
    tour.finger.Release();
    game.Until("the purchase is sent", &IapManager::IsSending);
    // Stalling before the purchase is sent would leave nothing to be credited meanwhile.
    game.Stall(40);
    game.Until("the player hears of it",
               [] { return SampleGame::Label("Shop_uiwindow/status").find("Thank you") != std::string::npos; });
    EXPECT_EQ(SampleGame::Ask("return require('SampleShop').Gems()").Text(), "7000");
    tour.finger.Tap("SceneBar/back");
  });
  tour.Play("Shop");
  // The shop tour in the same game adds 9200 to the 7000 from before.
  EXPECT_EQ(SampleGame::Ask("return require('SampleShop').Gems()").Text(), "16200");
}

}  // namespace
