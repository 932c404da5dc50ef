/*
 * Plays two example windows as a user would, with touches sent from a routine inside the running
 * program. Each player is a component that waits for its window, works on it, leaves notes with
 * World::Note and then quits. PlayExample returns these notes, and the tests compare them with the
 * expected ones. The first player drags two long lists to their ends and looks for gaps in each
 * frame; the second compares a generated window with its stored template and taps a button.
 */
#include <gmock/gmock.h>

#include <map>

#include "app/ProgramRun.h"
#include "core/bus/Messenger.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/InputControl.h"
#include "engine/kit/KitLabel.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "support/Repository.h"
#include "support/World.h"
#include "ui/legacy/list/MVListView.h"
#include "ui/legacy/xml/XmlDriver.h"
#include "ui/root/paths/Searches.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/older/WindowManager.h"

namespace {

using Engine::InputControl;
using Engine::Node;
using Engine::TouchPhase;
using Engine::Vector2;

class KitWindowPlayer : public Engine::Component {
 public:
  void OnStart() override { StartRoutine(Play()); }

 private:
  static constexpr float kViewHeight = 1000, kRowHeight = 100;

  // The texts of the rows in view, from the top.
  static std::vector<std::string> RowsInView(Node& list) {
    Node& content = *list.Find("content");
    const Node* camera = list.Find("view_camera");
    // The middle of the view in the content's own coordinates, taken from the list's camera if it
    // has one and from the list itself otherwise.
    const float middle = content.ToLocal((camera ? camera : &list)->Position()).y;
    std::map<float, std::string> byHeight;
    for (Node* row : content.Children()) {
      const float depth = middle - row->LocalPosition().y;
      // A row touches the view while its middle is less than 500 + 50 from the view's middle. The
      // 1 taken off leaves out rows that only touch the edge, so a resting view of 1000 holds ten
      // rows of 100.
      if (row->IsActive() && std::abs(depth) < (kViewHeight + kRowHeight) / 2 - 1)
        byHeight[depth] = row->GetBelow<Engine::KitLabel>()->Text();
    }
    std::vector<std::string> texts;
    for (const auto& [depth, text] : byHeight) texts.push_back(text);
    return texts;
  }

  // Ten rows in a row, unless the list is pulled past its end.
  static bool HasGap(const std::vector<std::string>& rows) {
    if (rows.empty()) return true;
    const auto numberOf = [](const std::string& text) { return std::stoi(text.substr(text.find(' '))); };
    const int first = numberOf(rows.front()), last = numberOf(rows.back());
    // "Mail 991" to "Mail 1000" gives 1000 - 991 + 1 = 10, which must equal the number of rows.
    // Fewer than ten are allowed only when the last one is 1000.
    return last - first + 1 != std::ssize(rows) || (rows.size() < 10 && last != 1000);
  }

  // Repeats one upward drag until the last row is in view or a gap has been found. The list is
  // passed as a Ref by value because the routine goes on over many frames.
  Engine::Routine DragToEnd(Engine::Ref<Node> list, Vector2 middle) {
    constexpr int kMoves = 7;
    constexpr float kPixelsPerMove = 70;
    int gaps = 0;
    while (RowsInView(*list).back() != "Mail 1000" && gaps == 0) {
      // Move 0 begins the touch, 1 to 7 move it and 8 ends it. The offset from the middle goes
      // from 70 * -3.5 = -245 to 70 * 3.5 = 245, and the end stays at 245, so lifting the finger
      // adds no movement.
      for (int move = 0; move <= kMoves + 1; ++move) {
        const TouchPhase phase = move == 0 ? TouchPhase::Began : move <= kMoves ? TouchPhase::Moved : TouchPhase::Ended;
        InputControl::SetTouch(
            0, phase,
            middle + Vector2{0, kPixelsPerMove * (static_cast<float>(std::min(move, kMoves)) - kMoves / 2.0f)});
        co_await Engine::NextFrame();
        // The rows are read at the end of the frame, when the list has had its turn to place them.
        co_await Engine::EndOfFrame();
        gaps += HasGap(RowsInView(*list));
      }
    }
    // Time for the list to come to rest, since a drag can pull it past its end.
    co_await Engine::Seconds(2);
    const std::vector<std::string> rows = RowsInView(*list);
    // The note stays plain only if all went well. More than 24 nodes for ten visible rows would
    // mean that the list does not reuse them.
    World::Note(rows.front() + " to " + rows.back() + (gaps ? " with gaps" : "") +
                (list->Find("content")->ChildCount() > 24 ? " with too many nodes" : ""));
  }

  Engine::Routine Play() {
    co_await Engine::Until(
        [] { return WindowManager::s_window_pool && WindowManager::GetPluginTrans("Kit", false, ""); });
    co_await Engine::Seconds(1);
    const Engine::Ref<Node> window = WindowManager::GetPluginTrans("Kit", false, "");
    for (const char* name : {"camera_list_view", "panel_list_view"}) {
      Node* list = window->Find(name);
      co_await DragToEnd(list,
                         Vector2(window->Find("UICamera")->Get<Engine::Camera>()->WorldToScreen(list->Position())));
    }
    Engine::Application::Quit();
  }
};

TEST(KitWindow, BothListsAreDraggedToTheirEndsWithoutAGap) {
  EXPECT_THAT(PlayExample<KitWindowPlayer>("kit_window.lua"),
              testing::ElementsAre("Mail 991 to Mail 1000", "Mail 991 to Mail 1000"));
}

class GeneratedWindowPlayer : public Engine::Component {
 public:
  void OnStart() override { StartRoutine(Play()); }

 private:
  static Node* Window() { return MVUIManager::GetWindow("BagMain_uiwindow"); }

  // In the running program, because the fonts are those that the tool gets.
  static void CheckTemplate() {
    using Xml2UPrefab::XmlDriver;
    Node* draft = XmlDriver::Generate(Engine::Files::ReadText(InRepository("content/descriptions/bag_main.xml")));
    const std::string text = XmlDriver::Write(*draft);
    // The draft is needed only for its text and is destroyed before the routine goes on, so it
    // does not stay in the running program.
    Engine::DestroyNow(draft);
    const std::string path = "prefab/ui/ui_window/BagMain_uiwindow";
    EXPECT_EQ(text, Engine::Files::ReadText(InRepository("content/resources/" + path + ".template")))
        << "run tools/generate-windows.lua";
    // The second comparison loads the template and writes it out again, which shows that reading
    // loses nothing that writing puts in.
    EXPECT_EQ(Engine::WriteTemplate(*Engine::Resources::Load<Engine::Template>(path)), text);
  }

  Engine::Routine Play() {
    co_await Engine::Until([] { return Window() != nullptr; });
    co_await Engine::Seconds(1);
    CheckTemplate();
    // The listener has to be there before the tap. The button's message reaches it over the bus,
    // and its note is what the test expects.
    Messenger::AddListener("BagMain:action_sell_btn",
                           Engine::Callback<void(Engine::Table)>([](Engine::Table) { World::Note("sell"); }));
    const Vector2 place(MVUIManager::uiCamera()->WorldToScreen(MVUINew::FindTrans(Window(), "sell_btn")->Position()));
    // The touch begins and ends at one place with no frame between, which makes it a tap and not a
    // drag.
    InputControl::SetTouch(0, TouchPhase::Began, place);
    InputControl::SetTouch(0, TouchPhase::Ended, place);
    co_await Engine::Seconds(0.5);
    Engine::Application::Quit();
  }
};

TEST(GeneratedWindow, ItsTemplateIsCurrentAndATapReachesTheBus) {
  EXPECT_THAT(PlayExample<GeneratedWindowPlayer>("generated_window.lua"), testing::ElementsAre("sell"));
}

}  // namespace
