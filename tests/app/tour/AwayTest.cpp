// The player leaves in the middle of something: the device sleeps for a night,
// the window is minimised for an hour, or he logs out while the game stands
// still. Afterwards everything can be played to its end.

#include <gtest/gtest.h>

#include <string>

#include "app/tour/SampleGame.h"
#include "app/tour/Tour.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/bus/MsgManager.h"
#include "engine/device/Clock.h"
#include "services/purchases/IapManager.h"

namespace {

enum class Absence { Sleep, Minimise, LogOut };

class Away : public testing::TestWithParam<Absence> {
 protected:
  static bool LogsOut() { return GetParam() == Absence::LogOut; }
  // A log-out stops the time first, so that the reload has to work in a game that stands still,
  // and returns once the loading window is shown. The other two stay away for 8 hours or 1 hour
  // within the same game.
  static void Leave(SampleGame& game) {
    if (GetParam() == Absence::Sleep) return game.Sleep(8 * 3600);
    if (GetParam() == Absence::Minimise) return game.Pause(3600);
    Engine::Clock::SetTimeScale(0);
    MsgManager::Broadcast("system:reload");
    game.UntilShown("Loading_uiwindow");
  }
};

TEST_P(Away, ADownloadIsFinished) {
  SampleGame game;
  Tour tour(game);
  game.Until("the content is fetched", AssetUpdateManager::IsBusy);
  Leave(game);
  tour.AwaitHome();
  EXPECT_EQ(SampleGame::Ask("return require('sample.Greeting').words").Text(), "Hello from the updated module");
}

TEST_P(Away, ABattleAndAFightGoOnWhereTheyWere) {
  SampleGame game;
  Tour tour(game);
  for (const auto& [scene, sight] : {std::pair{"Battle", "battle"}, std::pair{"Arena", "fight"}}) {
    // After a log-out the scene can't go on: the visit is broken off after a wait of 8, and Play
    // below goes through the scene anew. The other absences come during Play, when the battle or
    // the fight is in sight.
    if (LogsOut()) {
      tour.Visit(scene, [&] {
        game.Wait(8);
        Leave(game);
      });
    }
    tour.onSight = [&](std::string_view seen) {
      if (seen == sight && !LogsOut()) Leave(game);
    };
    tour.Play(scene);
  }
}

TEST_P(Away, APurchaseIsCreditedOnce) {
  SampleGame game;
  Tour tour(game);
  tour.Visit("Shop", [&] {
    tour.finger.Press(Finger::PointOf(game.UntilShown("Shop_uiwindow/small_btn")));
    tour.finger.Release();
    game.Until("the purchase is sent", &IapManager::IsSending);
    Leave(game);
    // The steps below need the shop window, which the player has left by logging out.
    if (LogsOut()) return;
    game.Until("it is credited", [] { return SampleGame::Label("Shop_uiwindow/status").starts_with("Thank you!"); });
    tour.finger.Tap("SceneBar/back");
  });
  tour.Play("Shop");
  EXPECT_EQ(SampleGame::Ask("return require('SampleShop').Gems()").Text(), "11400");
}

std::string NameOf(const testing::TestParamInfo<Absence>& info) {
  // Indexed by the value of Absence, so the order must be that of the enum: LogOut is 2 and takes
  // the third name.
  constexpr const char* kNames[] = {"Sleep", "Minimise", "LogOut"};
  return kNames[static_cast<int>(info.param)];
}
INSTANTIATE_TEST_SUITE_P(Absences, Away, testing::Values(Absence::Sleep, Absence::Minimise, Absence::LogOut), NameOf);

}  // namespace
