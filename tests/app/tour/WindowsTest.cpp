// Windows of the sample over each other. Who is in front is what a tap meets.

#include <gtest/gtest.h>

#include "app/tour/SampleGame.h"
#include "app/tour/Tour.h"
#include "core/bus/MsgManager.h"
#include "engine/pointer/Pointers.h"
#include "engine/values/Value.h"

namespace {

// OpenThree must run before ShowByLayer and CheckOrder, as these use the Lua globals it sets.
class WindowsOverWindows : public testing::Test {
 protected:
  // The window that takes a tap on the middle of the screen, without its ending.
  std::string Tapped() {
    game.Step(2);
    tour.finger.Press(Finger::OnScreen(0.5f, 0.5f));
    std::string name;
    for (const auto& [id, pointer] : Engine::Pointers::All()) {
      // Climbs from the node under the pointer to its nearest window: from a button in
      // BattleResult_uiwindow it comes to "BattleResult". The name stays empty when no window is
      // met.
      for (const Engine::Node* node = pointer->entered; node && name.empty(); node = node->Parent()) {
        if (node->Name().ends_with("_uiwindow")) name = node->Name().substr(0, node->Name().rfind('_'));
      }
    }
    tour.finger.Release();
    return name;
  }

  // Widgets is created before Sample but activated after it, so CheckOrder can tell that creation
  // decides between equal depths.
  static void OpenThree() {
    SampleGame::Ask(R"(
      require("Home").Close()
      MVUIManager.InitViewLayer({ "Closed", "Main", "Front", "Loading" })
      local function Make(name, layer)
        return MVUIManager.CreateWindow(name, true, nil, MVUIManager.GetViewLayerByName(layer)).node
      end
      front, back, middle = Make("BattleResult", "Front"), Make("Widgets", "Main"), Make("Sample", "Main")
      local list = back:Find("widgets_page/body/list"):GetComponent("MVUIListView")
      list:AddItemsByIndexOneType("mail_row", true, 50, list:AddSetItemFunc(function(row, index) row.name = "row" .. index end))
      list:UpdateView(true)
      back:GetComponent("ViewBase"):SetWinDepth(0)
      for _, window in ipairs({ front, middle, back }) do window:SetActive(true) end)");
  }
  // The window is the name of a Lua global and is pasted in twice: "front" and false give
  // front:GetComponent('ViewBase'):SetAdaptLayerShow(front, false).
  static void ShowByLayer(const std::string& window, bool isShown) {
    SampleGame::Ask(window + ":GetComponent('ViewBase'):SetAdaptLayerShow(" + window + ", " +
                    (isShown ? "true" : "false") + ")");
  }

  // The steps build on each other: hiding front uncovers middle, depth 9000 lifts back over
  // middle, and front still covers both once it is shown again. At the end only middle is left to
  // tap.
  void CheckOrder() {
    EXPECT_EQ(Tapped(), "BattleResult") << "its layer is in front";
    ShowByLayer("front", false);
    EXPECT_EQ(Tapped(), "Sample") << "of two with the same depth the later one is in front";
    SampleGame::Ask("back:GetComponent('ViewBase'):SetWinDepth(9000)");
    EXPECT_EQ(Tapped(), "Widgets");
    EXPECT_NE(SampleGame::Shown("Widgets_uiwindow/widgets_page/body/list")->Find("content/row3"), nullptr);
    ShowByLayer("front", true);
    EXPECT_EQ(Tapped(), "BattleResult") << "whatever the depth of one on a layer behind";
    SampleGame::Ask("front:SetActive(false) back:SetActive(false)");
    EXPECT_EQ(Tapped(), "Sample");
  }

  // Closes the dialog by its own button, so the windows below can be tapped again afterwards.
  void CheckDialog() {
    MsgManager::Broadcast("Error:action_open", {{"content", "Something went wrong."}});
    game.UntilShown("Error_uiwindow/error_root/one_button_tab/center_btn");
    EXPECT_EQ(Tapped(), "Error");
    tour.finger.Tap("Error_uiwindow/error_root/one_button_tab/center_btn");
    game.Until("the dialog has closed", [] { return !SampleGame::Shown("Error_uiwindow"); });
  }

  SampleGame game;
  Tour tour{game};
};

TEST_F(WindowsOverWindows, AreInFrontByLayerDepthAndAgeAlsoAfterAReload) {
  tour.AwaitHome();
  OpenThree();
  CheckOrder();
  CheckDialog();

  // CheckOrder left middle visible; with it hidden too, the reload starts while none of the three
  // is on screen.
  ShowByLayer("middle", false);
  SampleGame::Ask("MVUINew.Reload()");
  game.UntilShown("Loading_uiwindow");
  EXPECT_EQ(Tapped(), "Loading");
  tour.AwaitHome();
  OpenThree();
  CheckOrder();
}

TEST_F(WindowsOverWindows, AGeneratedOneOpensInFrontToo) {
  tour.AwaitHome();
  SampleGame::Ask("require('SampleWindow').Open() require('BagWindow').Open()");
  EXPECT_EQ(Tapped(), "BagMain");
  // Opening a window a second time must raise it over one opened later.
  SampleGame::Ask("require('SampleWindow').Open()");
  EXPECT_EQ(Tapped(), "Sample");
}

TEST_F(WindowsOverWindows, ADialogOfTheProgramIsInFrontOfAStoryToo) {
  tour.Visit("Story", [&] {
    game.Wait(3);
    CheckDialog();
    tour.finger.Tap("SceneBar/back");
  });
}

}  // namespace
