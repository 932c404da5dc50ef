/*
 * Drives the sample window with simulated touches while the real program runs, and compares the
 * trace with six expected notes. One routine sets the order: two taps, a reload, a look at what
 * the reload left, a tap in the reopened window, and a tap on a reward. Each tap goes in through
 * InputControl and is judged by the text of the same label afterwards.
 */
#include <gmock/gmock.h>

#include "app/ProgramRun.h"
#include "core/lua/LuaManager.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/device/Application.h"
#include "engine/device/InputControl.h"
#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"
#include "engine/script/ScriptState.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"
#include "ui/root/paths/Application.h"
#include "ui/root/paths/Rows.h"
#include "ui/root/windows/MVUIManager.h"

namespace {

// Plays beside the real program: taps the button twice, reloads the game, taps once more, and then on a reward.
class SampleWindowPlayer : public Engine::Component {
 public:
  void OnStart() override { StartRoutine(Play()); }

 private:
  static Engine::Node* Window() { return MVUIManager::GetWindow("Sample_uiwindow"); }

  Engine::Routine Tap() {
    co_await Engine::Seconds(0.5);
    Engine::Node* number = MVUINew::GetTrans(Window(), "panel/count_btn/number");
    // Without the label no note is made, so the test fails on a missing entry in the trace.
    if (!number) co_return;
    // Touches are given in places of the screen, so the label's position goes through the camera
    // of the UI.
    const Engine::Vector2 place(MVUIManager::uiCamera()->WorldToScreen(number->Position()));
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, place);
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, place);
    co_await Engine::Seconds(0.5);
    World::Note(number->Get<Engine::Text>()->GetText());
  }

  // The slot itself takes no hits.
  static void CoverNumberWithReward() {
    // The slot lies over the number on the same layer. Its callback writes the item's name into
    // the label that Tap reads, so the note "default_reward" means that the reward heard the tap.
    LuaManager::GameLua()->Run(R"(
      local number = require("Windows").Open("Sample"):Find("panel/count_btn/number")  -- and counts no more
      local slot = Engine.Scene.MakeNode("slot", number.parent)
      slot.layer, slot.size = number.layer, Engine.Vector2(100, 100)
      slot:AddComponent("MVUIReward")
      MVUINew.SetReward("default_reward", nil, function(item) MVUINew.SetText({ item.name }, number) end, slot)
    )",
                               "reward");
  }

  Engine::Routine Play() {
    co_await Tap();
    co_await Tap();
    MVUINew::Reload();
    co_await Engine::Seconds(1);
    // A window that is gone counts as "not hidden" too: the reload has to keep it, but inactive.
    World::Note(Window() && !Window()->IsActive() ? "hidden" : "not hidden");
    World::Note(MVUINew::GetTrans(MVUIManager::root(), "_reload_bg/logo") ? "logo" : "no logo");
    // The count goes on from 20 to 30, so it has to survive both the reload and the reopening.
    LuaManager::GameLua()->Run("require('SampleWindow').Open()", "again");
    co_await Tap();
    CoverNumberWithReward();
    co_await Tap();
    Engine::Application::Quit();
  }
};

TEST(SampleWindow, CountsTapsAlsoAfterAReloadAndHearsThoseOnRewards) {
  EXPECT_THAT(PlayExample<SampleWindowPlayer>("sample_window.lua"),
              testing::ElementsAre("10", "20", "hidden", "no logo", "30", "default_reward"));
}

}  // namespace
