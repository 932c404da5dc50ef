/*
 * Plays the widgets example with one simulated finger: flings a list, taps a row and the text in
 * it, reloads, does the same again, and then tries the grid, the slider and the font styles. The
 * routines run one after another, each awaited by Play, and leave notes that the test compares at
 * the end. While the list moves, each frame is checked for missing rows and wrong icons.
 */
#include <gmock/gmock.h>

#include "app/ProgramRun.h"
#include "core/lua/LuaManager.h"
#include "engine/canvas/Image.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/InputControl.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Routine.h"
#include "engine/script/ScriptState.h"
#include "engine/text/Font.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/Repository.h"
#include "support/World.h"
#include "ui/root/paths/Application.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/list/MVUIListView.h"
#include "ui/widgets/text/MVUIFontStyleMgr.h"

namespace {

// Plays the example "widgets.lua" beside the real program, with one finger.
class WidgetsPlayer : public Engine::Component {
 public:
  void OnStart() override { StartRoutine(Play()); }

 private:
  using Vector2 = Engine::Vector2;

  static Engine::Node& At(const std::string& path) {
    return *Engine::Ref(Engine::Ref(MVUIManager::GetWindow("Widgets_uiwindow"))->Find("widgets_page/" + path));
  }
  static Vector2 OnScreen(const Engine::Node& node, Engine::Vector3 place = {}) {
    return Vector2(MVUIManager::uiCamera()->WorldToScreen(node.ToWorld(place)));
  }
  static std::string Title() { return At("head/title").Get<Engine::Text>()->GetText(); }

  // Rows are 86 apart. Each one in view is there, and shows its own icon in the frame in which it comes.
  static void ExpectNoGap(const MVUIListView& list) {
    const float top = list.GetScrollPos().y;
    // Begins with the row that the upper edge cuts. With top at 200 and a view 500 high, i runs
    // from 2 (200 / 86 = 2.3) to 8, as 8 * 86 + 6 = 694 is still below 700.
    for (auto i = static_cast<int32_t>(top / 86); i * 86 + 6 < top + list.ViewPortHeight(); ++i) {
      ASSERT_TRUE(list.IsPreviewIndex(i)) << top;
      const Engine::Sprite* icon = list.Items()[i]->trans->Find("icon")->Get<Engine::Image>()->GetSprite();
      ASSERT_THAT(icon ? icon->Name() : "", testing::StartsWith(i % 2 == 0 ? "icon_coin" : "icon_gem")) << i;
    }
  }

  Engine::Routine Tap(const Engine::Node& node, Engine::Vector3 place = {}) {
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, OnScreen(node, place));
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, OnScreen(node, place));
    co_await Engine::Seconds(0.2);
  }

  Engine::Routine FlingAndTapARow() {
    // Looked up again on each call, because the list of the first fling belongs to the window from
    // before the reload.
    MVUIListView& list = *At("body/list").Get<MVUIListView>();
    Vector2 finger = OnScreen(list.GetNode()) - Vector2{0, 240};
    for (int frame = 0; frame < 60; ++frame) {
      using enum Engine::TouchPhase;
      // The finger goes down in frame 0, moves in frames 1 to 7 and lifts in frame 8, after 8 * 70
      // = 560. In the other 51 frames the list glides by itself, still under the check for gaps.
      if (frame <= 8) Engine::InputControl::SetTouch(0, frame == 0 ? Began : frame < 8 ? Moved : Ended, finger);
      finger.y += 70;
      co_await Engine::EndOfFrame();
      ExpectNoGap(list);
    }
    // A list that still glides would carry the row away from under the tap.
    list.StopMovement();
    // The third row after the one at the upper edge, so that it is well in view: a position of
    // 2000 gives 23 + 3 = 26. The check below it makes sure that the fling passed at least 13
    // rows.
    const auto middle = static_cast<int32_t>(list.GetScrollPos().y / 86) + 3;
    EXPECT_GT(middle, 15);
    co_await Tap(*list.Items()[middle]->trans);
    World::Note(Title() == "Mail " + std::to_string(middle) ? "row heard" : Title());
    // Hits a spot 150 to the left within the row's text, which answers with a title of its own and
    // not with that of the row.
    co_await Tap(*list.Items()[middle]->trans->Find("text"), {-150, 0, 0});
    World::Note(Title());
  }

  Engine::Routine Play() {
    co_await Engine::Seconds(0.5);
    co_await FlingAndTapARow();
    MVUINew::Reload();
    co_await Engine::Seconds(1);
    LuaManager::GameLua()->Run(Engine::Files::ReadText(InRepository("content/examples/widgets.lua")), "again");
    // Clears the title, so that the next notes can't come from a text set earlier.
    At("head/title").Get<Engine::Text>()->SetText("");
    co_await Engine::Seconds(0.1);
    co_await FlingAndTapARow();
    co_await Tap(At("foot/tabs/grid_btn"));
    // Two children of this node count as one row, so eight of them give "4 rows".
    World::Note(std::to_string(At("body/grid/grid_root/rows").ChildCount() / 2) + " rows");
    co_await Tap(At("foot/tabs/form_btn"));
    // A tap at the slider's own origin sets it half way, hence "Volume 50 %".
    co_await Tap(At("body/form/slider"));
    World::Note(Title());
    for (const char* style : {"body", "title"}) {
      Engine::Text& label = *At("head/title").Get<Engine::Text>();
      MVUIFontStyleMgr::SetFontInfo(label, style);
      EXPECT_TRUE(label.GetFont()->HasPictures()) << style << " has no real font";
    }
    Engine::Application::Quit();
  }
};

TEST(WidgetsWindow, ScrollsWithoutGapsAndHearsTapsAlsoAfterAReload) {
  EXPECT_THAT(
      PlayExample<WidgetsPlayer>("widgets.lua"),
      testing::ElementsAre("row heard", "Who is a friend?", "row heard", "Who is a friend?", "4 rows", "Volume 50 %"));
}

}  // namespace
