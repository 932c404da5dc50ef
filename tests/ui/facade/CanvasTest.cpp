/*
 * Exercises the canvas functions of MVUINew and MVUI, partly by direct calls and partly from Lua,
 * where arguments may be left out or have other types. Open builds a window from markup and gives
 * it to scripts as `w`, with `note` to write into the world's trace. A test then addresses nodes
 * by their path below the window, and reads back sizes, texts, the trace or the logged errors.
 */
#include "engine/canvas/Image.h"
#include "engine/controls/InputField.h"
#include "engine/controls/Toggle.h"
#include "engine/physics/Collider.h"
#include "engine/pointer/Pointers.h"
#include "engine/render/Sprite.h"
#include "ui/facade/canvas/Bars.h"
#include "ui/facade/canvas/Geometry.h"
#include "ui/facade/canvas/Strings.h"
#include "ui/facade/canvas/Texts.h"
#include "ui/facade/canvas/Touches.h"
#include "ui/facade/canvas/Windows.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/status/MVUIStatusText.h"
#include "ui/widgets/text/MVDynDoc.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class FacadeCanvas : public WidgetWorld {
 protected:
  // Gives the window's first child; other nodes are found through `window`. The step lets the new
  // widgets start before the test touches them. A second call in one test replaces both `window`
  // and the script's `w`.
  Node* Open(const std::string& children) {
    window = Build("<Node name='Test_uiwindow' size='600 400'><MVUIWindow/>" + children + "</Node>");
    world.SetGlobal("w", window);
    world.Scripts().SetGlobal("note", Engine::Conversion<Engine::Callback<void(std::string)>>::To(&World::Note));
    world.Step();
    return window->Child(0);
  }
  std::string TextAt(std::string_view path) { return MVUINew::GetText(window, path); }

  Node* window = nullptr;
};

TEST_F(FacadeCanvas, AClickAreaReachesBeyondItsImage) {
  Node* button = Open("<Node name='b' size='100 40'><Image/></Node>");
  // The area is 40 wider and 20 higher than the image, so 20 more on the left and right and 10
  // below and above. Moving it by 10 to the right makes that 10 on the left and 30 on the right;
  // padding that reaches outwards is negative.
  MVUINew::SetClickArea(button, {140, 60}, {10, 0});
  EXPECT_EQ(button->Get<Engine::Image>()->HitPadding(), Engine::Vector4(-10, -10, -30, -10));
  EXPECT_THAT(MVUINew::GetLeastClickSize(window, "b"), IsAt(140, 60));

  // A box collider takes the place of the click area, except for the form with out values.
  button->Add<Engine::BoxCollider>();
  // The 8 is the collider's height, while 140, 60 and 0 are still the click area. The parentheses
  // around the last call keep just the first of its values.
  EXPECT_EQ(world.Run(R"(
    local b = w:Find('b')
    MVUINew.SetBoxColliderSize(7, 8, b)
    local x, y, z = MVUINew.GetBoxColliderSizeNonAlloc(w, 'b')
    return string.format('%d %d %d %d %d', MVUINew.GetBoxColliderSize(b).y, x, y, z,
                         (MVUINew.GetBoxColliderSizeNonAlloc(b))))"),
            "8 140 60 0 140");
}

TEST_F(FacadeCanvas, SizesMarginsAndAlignment) {
  Node* box =
      Open(R"(<Node name='box' size='50 50'><MVUILayout/><Node name='wide' size='300 20' active='false'/></Node>)");
  // The width given as 0 comes out as the 300 of the child, although that child is inactive. The
  // height of 80 is taken as given, and the margin isn't part of the size.
  world.Run("MVUINew.ForceSetRenderContainer(w, 'box', 0, 80) MVUINew.ForceSetRenderContainerMargin(w, 'box', 10)");
  EXPECT_THAT(SizeOf(box), IsAt(300, 80));
  // The margin of 10 now means a tenth of the window's width: 600 * 10 / 100 = 60.
  box->Get<MVUILayout>()->marginByPercent.x = true;
  EXPECT_THAT(MVUINew::GetRenderContainerMargin(box), IsAt(60, 0));

  // Names and numbers are both accepted: "Left" puts the anchor at x = 0 and "2" puts it at y = 0.
  // Each of the next two calls has one bad argument, "right" in lower case and "4", and leaves the
  // anchors as they are.
  MVUINew::SetAlign("Left", "2", true, box);
  EXPECT_THAT(box->Rect()->AnchorMax(), IsAt(0, 0));
  MVUINew::SetAlign("right", "Top", true, box);
  MVUINew::SetAlign("Right", "4", true, box);
  MVUINew::DisableLayout(window, "none");
  EXPECT_THAT(box->Rect()->AnchorMax(), IsAt(0, 0));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("SetAlign: align invalid, trans = box"), HasSubstr("align invalid"),
                                        HasSubstr("DisableLayout: trans is null, path = none")));
}

TEST_F(FacadeCanvas, AnEllipsisNeverCutsACharacterNorBeforeTheBeginning) {
  Node* label = Open("<Node name='t' size='130 24'><Text fontSize='20'/></Node>");
  auto* text = label->Get<Engine::Text>();
  text->SetFont(Engine::Font::TestFont());
  const std::string letters = "abcdefghijklmnopqrstuvwxyz";
  text->SetText(letters);
  const int32_t visible = text->LaidOut().VisibleCount();
  // The cases below need a label that is too narrow for the alphabet but has room for some letters
  // and the dots.
  ASSERT_TRUE(visible > 5 && visible < 26);

  const std::pair<std::string, std::string> cases[] = {
      {"abc", "abc"},
      {letters, letters.substr(0, visible - 3) + "…"},
  };
  for (const auto& [value, shown] : cases) {
    MVUINew::SetUGUITextWithEllipsis(value, label);
    EXPECT_EQ(TextAt("t"), shown);
  }
  // This character takes two UTF-16 units or four UTF-8 bytes. The extra letter shifts every
  // boundary by one, so a cut at a fixed offset would split a character in at least one of the two
  // runs.
  for (const std::string start : {"", "a"}) {
    MVUI::SetUGUITextWithEllipsis(start + "😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀", label);
    EXPECT_THAT(TextAt("t"), testing::EndsWith("😀…"));
  }
  // The dots are as wide as two letters, and what follows a blank wraps into a line that isn't seen.
  MVUINew::SetUGUITextWithEllipsis("abcdefg hi j klmnop", label);
  EXPECT_EQ(TextAt("t"), "abcdefg hi…");
  // The opening tag stays in the result, and the closing one goes with the letters behind it.
  MVUINew::SetUGUITextWithEllipsis("abcdefg<b>hijk</b>lmnopqrstuvwxyz", label);
  EXPECT_EQ(TextAt("t"), "abcdefg<b>hijk…");
  // No letter fits beside the dots at this width, so they stand alone.
  MVUINew::SetWidgetSize(12, 24, label);
  MVUINew::SetUGUITextWithEllipsis(letters, label);
  EXPECT_EQ(TextAt("t"), "…");
}

TEST_F(FacadeCanvas, TextsAreBoundToLabelsById) {
  Open(
      "<Node name='a'><Text/></Node><Node name='b' active='false'><Text/></Node><Node name='c:on'><Text/></Node>"
      "<Node name='c'><Text/></Node>");
  MVUINew::SetDocLabelData(R"({"1": "STRING0 of STRING1", "2": "Bag"})");
  // The failed load leaves the earlier labels in use, as the texts below show.
  EXPECT_THAT(world.ErrorOf(R"(MVUINew.SetDocLabelData('{"x": "", "y": ""}'))"), testing::Not(IsEmpty()));

  // Each line pairs a path with the id of a label; empty lines, further words and a path without
  // an id are tolerated. SetText fills STRING0 and STRING1 from its list, so label 1 becomes "3 of
  // 10". The id 9 has no label and is shown as "id:9", on the node c and not on the one named
  // "c:on".
  world.Run(R"(MVUINew.SetTextsEditor('a 1\n\nb 2 more\nc:on 9\na\nnone 2', w) MVUINew.SetText({'3', '10'}, w, 'a'))");
  EXPECT_THAT((Texts{TextAt("a"), TextAt("b"), TextAt("c"), TextAt("c:on")}),
              ElementsAre("3 of 10", "Bag", "id:9", ""));
  EXPECT_FALSE(window->Find("c")->Get<MVDynDoc>());
  EXPECT_EQ(world.log.Texts(Engine::LogType::Warning).size(), 1);

  // A window that was kept through a change of language is bound again.
  MVUINew::SetDocLabelData(R"({"1": "STRING0 von STRING1", "2": "Tasche"})");
  world.Run("MVUINew.SetTextsEditor('a 1', w) MVUINew.SetText({'3', '10'}, w, 'a')");
  EXPECT_EQ(TextAt("a"), "3 von 10");
  world.Run("MVUINew.SetTextsEditor('a 2', w)");
  EXPECT_EQ(TextAt("a"), "Tasche");
  world.Run("MVUINew.SetText({'3'}, w, 'a')");
  EXPECT_EQ(TextAt("a"), "3") << "nothing is bound to it any more";
  // Puts the first labels back, since "Bag" is expected further down.
  MVUINew::SetDocLabelData(R"({"1": "STRING0 of STRING1", "2": "Bag"})");

  window->Add<MVUIStatusText>();
  // MVUINew splits the path at the colon and binds to c, while MVUI below takes "c:on" as the
  // whole name of a node.
  MVUINew::SetTextsEditor("c:on 2", window);
  EXPECT_TRUE(window->Find("c")->Get<MVDynDoc>());
  MVUI::SetTextsEditor("c:on 2", window);
  EXPECT_EQ(TextAt("c:on"), "Bag");

  world.Run("MVUINew.SetText(nil, w, 'b')");
  EXPECT_EQ(TextAt("b"), "");
  // A list isn't a table of labels, and it leaves none rather than the old ones.
  MVUI::SetDocLabelData("[1]");
  EXPECT_TRUE(MVDynDoc::doc_label().IsEmpty());
}

TEST_F(FacadeCanvas, Strings) {
  // A readable colour is written in capitals. One that can't be read becomes black, and MVUI ends
  // the text with its own mark.
  EXPECT_EQ(MVUINew::InsertColorForString("#ff0000", "x"), "<color=#FF0000>x</color>");
  EXPECT_EQ(MVUI::InsertColorForString("no colour", "x"), "<color=#000000>x[-]");
  EXPECT_EQ(world.Run("return MVUINew.GetConvertedString('1f600-41')"), "😀A");
  // Besides empty parts and stray letters these are half of a surrogate pair, a number above the
  // last code point 10FFFF, and one that would wrap to 41, the letter A, in 32 bits.
  for (const char* bad : {"", "41-", "4x", "d800", "110000", "100000041"}) {
    EXPECT_THROW(MVUINew::GetConvertedString(bad), Engine::FormatError) << bad;
  }
  EXPECT_EQ(world.Run("return MVUINew.GetMonthDayTimeTelve(0)"), "1970-01-01 12:00 AM");
}

TEST_F(FacadeCanvas, AnInputKeepsTheLastCallbackOfEachEvent) {
  Node* field = Open(R"(<Node name='in' size='300 60'><Image/><InputField label='in/t'/>
                          <Node name='t' size='280 50'><Text takesHits='false'/></Node></Node>)");
  // Every event is given a callback twice, and the round in each note tells which one answered.
  // The extra 1 sets the text without telling the Change callback.
  world.Run(R"(
    for round = 1, 2 do
      for _, event in ipairs({'Change', 'Submit', 'Touch', 'Select'}) do
        MVUINew['SetInput' .. event .. 'Callback'](function(text) note(event .. round .. (text or '')) end, w, 'in')
      end
    end
    MVUINew.SetInputText('silent', w, 'in', 1)
    MVUINew.SetInputText('a', w, 'in'))");
  Tap(field);
  world.Step();
  field->Get<Engine::InputField>()->Type("bc");
  field->Get<Engine::InputField>()->Submit();
  // No note ends in round 1, and "silent" is missing. The typed "bc" took the place of "a", so the
  // tap had selected the whole text.
  EXPECT_THAT(world.TakeTrace(),
              testing::UnorderedElementsAre("Change2a", "Select2", "Touch2", "Change2bc", "Submit2"));
  EXPECT_EQ(world.Run("return MVUINew.GetInputText(w, 'in') .. MVUINew.GetTextLength(w, 'in')"), "bc2");

  // The window has no input field, which is logged, yet its event trigger still counts the
  // callback.
  EXPECT_EQ(
      world.Run(
          "MVUINew.SetInputCancelCallback(function() end, w) return MVUINew.BindEventTrigger(16, w).event:Count()"),
      "1");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("SetInputCancelCallback input is null, path = ")));
}

TEST_F(FacadeCanvas, AReplyIsTypedBehindItsPrefix) {
  for (const char* kind : {"InputField", "MVUIInputField"}) {
    Node* node = Open("<Node name='in' size='300 60'><Image/><" + std::string(kind) +
                      " label='in/t'/><Node name='t' size='280 50'><Text takesHits='false'/></Node></Node>");
    auto* field = node->Get<Engine::InputField>();
    Tap(node);                              // whose caret must not be used
    for (const char* typed : {"a", "b"}) {  // focused, then not
      // The second round starts with "@Ada a" in the field and must end with "@Ada b", so the
      // prefix replaces the old text instead of being added to it.
      world.Run("MVUINew.InputActive(w:Find('in'), '@Ada ')");
      world.Step();
      field->Type(typed);
      EXPECT_EQ(field->GetText(), std::string("@Ada ") + typed) << kind;
      // Takes the focus away, so that the next round begins with an unfocused field.
      Engine::Pointers::Select(nullptr);
    }
  }
}

TEST_F(FacadeCanvas, TheChatBoxGrowsWithItsText) {
  Node* box = Open("<Node name='box' size='300 40'><MVUILayout/><Node name='t' size='280 30'><Text/></Node></Node>");
  box->Get<MVUILayout>()->Padding().top = box->Get<MVUILayout>()->Padding().bottom = 4;
  // The text gets the height of 45, and the box adds its paddings: 4 + 45 + 4 = 53. The widths
  // stay.
  world.Run("MVUINew.UpdateChatInputSize(w:Find('box'), 40, 45)");
  EXPECT_THAT(SizeOf(box), IsAt(300, 53));
  EXPECT_THAT(SizeOf(box->Child(0)), IsAt(280, 45));
  EXPECT_EQ(box->Child(0)->LocalPosition().y, 22);
}

TEST_F(FacadeCanvas, CheckBoxesOfOneNumberShareAGroup) {
  Node* panel = Open("<Node name='p' size='1 1'><Node name='a'><Toggle/></Node><Node name='b'><Toggle/></Node></Node>");
  const std::string states =
      " return tostring(MVUINew.GetCheckBox(w, 'p/a')) .. tostring(MVUINew.GetCheckBox(w, 'p/b'))";
  // Switching b on, here with a number for true, switches a off. The plain request to switch b off
  // is then refused, because the group keeps one box on.
  EXPECT_EQ(world.Run(R"(
    for _, path in ipairs({'p/a', 'p/b'}) do MVUINew.SetCheckBoxGroup(3, w, path) end
    MVUINew.SetCheckBox(true, w, 'p/a')
    MVUINew.SetCheckBox(1, w, 'p/b')
    MVUINew.SetCheckBox(false, w, 'p/b'))" +
                      states),
            "falsetrue");
  // With the last argument true even the only box that is on can be switched off.
  EXPECT_EQ(world.Run("MVUINew.SetCheckBox(false, w, 'p/b', false, true)" + states), "falsefalse");
  // The group lives on a node named after its number, below a TempRoot that is added to the parent
  // of the boxes.
  EXPECT_THAT(ActiveChildren(panel->Find("TempRoot")), ElementsAre("3"));
  EXPECT_EQ(panel->Find("b")->Get<Engine::Toggle>()->Group(), panel->Find("TempRoot/3")->Get<Engine::ToggleGroup>());
}

TEST_F(FacadeCanvas, BarsTellCodeFromThePlayer) {
  Node* node = Open(R"(<Node name='bar' size='400 40'><Image/><MVUIProgressBar fill='bar/fill'/>
                         <Node name='fill' anchorMin='0 0' anchorMax='0 1' size='0 0'/></Node>)");
  world.Run(R"(
    MVUINew.SetProgressBarValueRange(-1, -1, w, 'bar')
    MVUINew.SetProgressBarValueRange(5, 2, w, 'bar')
    MVUINew.SetProgressBarStep(10, w, 'bar')
    for _, event in ipairs({'', 'Submit', 'Click'}) do
      MVUINew['SetProgressBar' .. event .. 'Callback'](function(...) note(event .. select('#', ...)) end, w, 'bar')
    end
    MVUINew.SetOnAllChange(function(bar) note(bar.name) end)
    MVUINew.SetProgressBarUGUI(1.7, w, 'bar'))");
  // The 1.7 reads back as 1, neither kept nor rounded up.
  EXPECT_EQ(MVUINew::GetProgressBar(node), 1);
  Tap(node);
  EXPECT_EQ(MVUINew::GetProgressBar(node), 5);
  // A note is the event's name and the number of arguments, so "0" is the plain callback called
  // with none. It is heard for both changes, while Click, Submit and the callback for all bars are
  // heard once, for the tap.
  EXPECT_THAT(world.TakeTrace(), ElementsAre("0", "0", "Click0", "bar", "Submit0"));
}

TEST_F(FacadeCanvas, AFillAnimationMakesItsImageAFilledOne) {
  auto* image = Open("<Node name='i' size='10 10'><Image/></Node>")->Get<Engine::Image>();
  world.Run("MVUINew.ShowTextureFillAmountAnimation(w, 'i', 0.25, 0.75, 1)");
  // The first amount is set at once, before any step.
  EXPECT_EQ(image->FillAmount(), 0.25f);
  // Five steps of 0.25 make 1.25 seconds, beyond the duration of 1, and the amount stops at its
  // target.
  world.Step(5, 0.25);
  EXPECT_EQ(image->FillAmount(), 0.75f);
  EXPECT_EQ(image->Kind(), Engine::ImageKind::Filled);
  EXPECT_FALSE(image->FillsClockwise());
}

TEST_F(FacadeCanvas, TabsAreChosenInTheGroupOfTheirParent) {
  Node* tabs = Open("<Node name='tabs'><Node name='a'/><Node name='b'><Node name='c' active='false'/></Node></Node>");
  tabs->Add<MVUITabGroup>()->AddAllChildAsTab();
  // SetTabSelf leaves the content of b hidden, whereas SetTab shows it. Both are given the tab,
  // not the group.
  world.Run("MVUINew.SetTabSelf(w, 'tabs/b')");
  EXPECT_FALSE(tabs->Find("b/c")->IsActive());
  EXPECT_EQ(world.Run("MVUINew.SetTab(w, 'tabs/b') return MVUINew.GetTabActiveName(w, 'tabs')"), "b");
  EXPECT_TRUE(tabs->Find("b/c")->IsActive());
}

TEST_F(FacadeCanvas, TheReloadBackgroundCoversTheRootOnce) {
  GameWorld::UseResourcesOfGame();
  world.Run("MVUINew.AddReloadBackground() MVUINew.AddReloadBackground()");
  Node* background = MVUIManager::root()->Child(1);
  ASSERT_EQ(background->Name(), "_reload_bg");
  // The root is 750 high with sides of 16 to 9: 750 * 16 / 9 = 1333.33.
  EXPECT_THAT(SizeOf(background), IsAt(1333.33, 750));
  ASSERT_THAT(ActiveChildren(background), ElementsAre("logo"));
  EXPECT_THAT(SizeOf(background->Child(0)), IsAt(400, 240));
  MVUINew::RemoveReloadBackground();
  // Had the second call added another background, one would still be found here.
  EXPECT_FALSE(MVUIManager::root()->Find("_reload_bg"));
}

TEST_F(FacadeCanvas, ScriptsReachTheApplication) {
  // Removing a window before a function is set has no effect. Afterwards the function gets -1 as
  // the index when the caller gives only a name, hence "Bag-1", and LoadingOver reaches the
  // listener, which appends to it.
  EXPECT_EQ(world.Run(R"(
    MVUINew.LuaRemoveWindow('unheard')
    MVUINew.SetRemoveWindowFunc(function(name, index) heard = name .. index end)
    MVUINew.LuaRemoveWindow('Bag')
    MsgManager.AddListener('system:loadingover', function() heard = heard .. ' over' return true, true end)
    MVUINew.LoadingOver()
    return heard)"),
            "Bag-1 over");
  // The error carries the given text up to the script's caller.
  EXPECT_THAT(world.ErrorOf("MVUINew.TestCrash('on purpose')"), HasSubstr("on purpose"));
}

}  // namespace
