/*
 * Checks typing, selecting and scrolling in a text field, with fake keys, mouse and clipboard. The
 * fixture makes one unit one pixel and places the field in the middle of the screen, so a tap is
 * given as a distance from there. Activate only asks for the keyboard, which comes with the next
 * step, while Type and SetText act at once. Changes and endings are noted in the world's trace.
 * Positions count units of the text, of which an emoji takes two.
 */
#include "engine/controls/InputField.h"

#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/device/Clipboard.h"
#include "engine/device/InputControl.h"
#include "engine/device/Keystrokes.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/values/TypeInfo.h"
#include "support/EngineClasses.h"

using namespace Engine;

namespace {

using Lines = std::vector<std::string>;

// Puts the caret where the tap was that gave it the keyboard.
class TappedField : public InputField {
 public:
  static void Describe(TypeInfo<TappedField>& type) { type.Base<InputField>(); }
  void OnPointerDown(PointerEvent& event) override {
    // The label may show only a part of the text, so the unit found in it is moved on by the first
    // one shown. It is just kept here, as the field doesn't have the keyboard yet.
    InputField::OnPointerDown(event);
    const auto point = ScreenToLocal(Label()->GetNode(), event.position, event.PressCamera());
    m_tapped = ShownUnitAt(*point) + FirstShown();
  }
  void OnLateFrame() override {
    const bool wasFocused = IsFocused();
    InputField::OnLateFrame();
    // Must follow the base's call, in which the focus arrives and selects everything; a caret set
    // earlier would be lost. Later frames leave the selection alone.
    if (IsFocused() && !wasFocused) Select(m_tapped, m_tapped);
  }

 private:
  int32_t m_tapped = 0;
};

// With 750 units and pixels of height; characters are 10 units wide.
class InputFieldTest : public CanvasWorld {
 protected:
  InputFieldTest() {
    SetScreen(1334, 750);
    m_root->Add<CanvasReceiver>();
  }
  template <class T = InputField>
  T* MakeField(Vector2 size = {100, 20}) {
    auto* label = Show<Text>("label", size);
    label->SetFont(Font::TestFont());
    label->SetFontSize(20);
    // The field sits on the label's own node, so a tap on the text reaches it directly.
    T* field = label->GetNode().Add<T>();
    field->SetLabel(label);
    field->changed.Add([](const std::string& text) { World::Note("changed " + text); });
    field->ended.Add([](const std::string& text) { World::Note("ended " + text); });
    return field;
  }
  // At a place right of the middle of the screen.
  void Tap(float x, int32_t button = 0) {
    InputControl::MoveMouse({667 + x, 375});
    InputControl::SetButton(button, true);
    // Press and release get a frame each; otherwise no frame would see the button held.
    world.Step();
    InputControl::SetButton(button, false);
    world.Step();
  }
  void Press(Key key) {
    InputControl::SetKey(key, true);
    world.Step();
    InputControl::SetKey(key, false);
    world.Step();
  }
};

TEST_F(InputFieldTest, TellsOfTypingOnceAndOfTheEnd) {
  InputField* field = MakeField();
  auto* placeholder = Show<Image>("placeholder", {100, 20});
  field->SetPlaceholder(placeholder);
  EXPECT_TRUE(placeholder->IsEnabled());
  field->SetContent(InputContent::IntegerNumber);
  field->SetLimit(3);
  field->Activate();
  EXPECT_FALSE(field->IsFocused());
  world.Step();
  EXPECT_TRUE(field->IsFocused());
  EXPECT_EQ(InputField::Focused(), field);
  // The "x" is refused and the rest is told as one change, "12". A lone "x" changes nothing and is
  // silent, and of "34" only the 3 fits the limit.
  field->Type("1x2");
  field->Type("x");
  field->Type("34");
  EXPECT_FALSE(placeholder->IsEnabled());
  Press(Key::Backspace);
  Press(Key::Return);
  EXPECT_FALSE(field->IsFocused());
  // Silent by request; the next call is silent because the text is the same already, so only "5"
  // is told.
  field->SetTextSilently("77");
  field->SetText("77");
  field->SetText("5");
  EXPECT_EQ(field->Label()->GetText(), "5");
  EXPECT_EQ(world.TakeTrace(), Lines({"changed 12", "changed 123", "changed 12", "ended 12", "changed 5"}));
}

TEST_F(InputFieldTest, TakesWhatWasTypedInALongFrameInItsOrder) {
  InputField* field = MakeField();
  // Down and up within one frame: the stroke must count even though no frame sees the key held.
  const auto strike = [](Key key) {
    InputControl::SetKey(key, true);
    InputControl::SetKey(key, false);
  };
  field->Activate();  // typing doesn't wait for the focus
  Keystrokes::Type("hello");
  strike(Key::Backspace);
  strike(Key::Backspace);
  Keystrokes::Type("p");
  strike(Key::Return);
  // Return has ended the input by then, so this text is dropped although it came in the same
  // frame.
  Keystrokes::Type("second");
  world.Step();
  EXPECT_EQ(world.TakeTrace(), Lines({"changed hello", "changed hell", "changed hel", "changed help", "ended help"}));
}

TEST_F(InputFieldTest, CopiesCutsAndPastes) {
  InputField* field = MakeField();
  const auto strike = [&](char letter) {
    InputControl::SetKey(Key::Control, true);
    Press(Key(letter));
    InputControl::SetKey(Key::Control, false);
    world.Step();
  };
  field->SetText("player 1001");
  field->Activate();
  world.Step();
  // Gaining the focus has selected all, so the whole text is copied.
  strike('c');
  EXPECT_EQ(Clipboard::Text(), "player 1001");
  // Units 6 to 11 are the blank and the number, " 1001".
  field->Select(6, 11);
  strike('x');
  EXPECT_EQ(field->GetText(), "player");
  strike('v');
  strike('v');
  EXPECT_EQ(field->GetText(), "player 1001 1001");
  field->SetContent(InputContent::Password);
  field->Select(0, 6);
  // A password isn't given away: the clipboard keeps what was cut before.
  strike('c');
  EXPECT_EQ(Clipboard::Text(), " 1001");
}

TEST_F(InputFieldTest, TypingGoesOnWhereCodeHasPutTheCaret) {
  InputField* field = MakeField();
  field->SetText("ab");
  field->Activate();
  // Set between the request and the focus, this caret is kept, and the usual selection of all
  // doesn't replace it.
  field->Select(1, 1);
  world.Step();
  field->Type("x");
  EXPECT_EQ(field->GetText(), "axb");
  field->Select(3, 3);
  // The caret stood at the end of the old text and goes on to the end of the longer one.
  field->SetText("axb!");
  field->Type("y");
  EXPECT_EQ(field->GetText(), "axb!y");
  field->Deactivate();
  world.Step();
  field->Activate();
  world.Step();
  field->Type("z");  // all was selected
  EXPECT_EQ(field->GetText(), "z");
}

TEST_F(InputFieldTest, TypedTagsAreText) {
  InputField* field = MakeField({300, 20});
  field->SetText("<size=60>");
  // Nine characters of 10 units: had the tag been obeyed, there would be nothing to measure.
  EXPECT_FLOAT_EQ(field->Label()->PreferredWidth(), 90);
}

TEST_F(InputFieldTest, ATapGivesTheKeyboardAndPutsTheCaret) {
  auto* field = MakeField<TappedField>();
  field->SetText("abcdefgh");
  // The field starts 50 units left of the middle, so this is 22 units into the text, nearest to
  // unit 2. A button other than the first gives the keyboard only by selecting the field, which
  // the flag below turns off.
  Tap(-28, 1);
  EXPECT_TRUE(field->IsFocused()) << "selected by any button";
  Pointers::Select(nullptr);
  EXPECT_FALSE(field->IsFocused());
  field->activatesOnSelection = false;
  Tap(-28, 1);
  EXPECT_FALSE(field->IsFocused());
  Tap(-28);
  EXPECT_TRUE(field->IsFocused());
  EXPECT_EQ(field->Caret(), 2);
  EXPECT_EQ(field->Anchor(), 2);
  // Now it has the keyboard, and a drag selects.
  InputControl::MoveMouse({667 - 50, 375});
  InputControl::SetButton(0, true);
  world.Step();
  // 38 units into the text, 3.8 characters, is nearest to unit 4; the press at the very left gave
  // the anchor 0.
  InputControl::MoveMouse({667 - 12, 375});
  world.Step();
  EXPECT_EQ(field->Anchor(), 0);
  EXPECT_EQ(field->Caret(), 4);
  field->isInteractable = false;
  world.Step();
  EXPECT_FALSE(field->IsFocused());
}

TEST_F(InputFieldTest, ShowsThePartAroundTheCaret) {
  InputField* field = MakeField({50, 20});
  field->SetText("abcdefghij");
  EXPECT_EQ(field->Label()->GetText(), "abcde");
  field->selectsAllOnFocus = false;
  // Five characters fit. The caret goes to the end, at 10, so units 5 to 10 are shown.
  field->Activate();
  world.Step();
  EXPECT_EQ(field->Label()->GetText(), "fghij");
  EXPECT_EQ(field->FirstShown(), 5);
  // Six steps take the caret from 10 to 4, one before the first unit shown, so the view moves by
  // just that one.
  for (int i = 0; i < 6; ++i) Press(Key::Left);
  EXPECT_EQ(field->Label()->GetText(), "efghi");
  Press(Key::Home);
  // The emoji fills the room of two characters, which leaves space for three letters.
  field->Type("\U0001F600");
  EXPECT_EQ(field->Label()->GetText(), "\U0001F600abc");
  Press(Key::End);
  EXPECT_EQ(field->Label()->GetText(), "fghij");
  field->SetContent(InputContent::Password);
  EXPECT_EQ(field->Label()->GetText(), "*****");
}

TEST_F(InputFieldTest, ReachesAllLinesOfATextThatIsLongerThanTheField) {
  InputField* field = MakeField({50, 40});
  field->SetLines(InputLines::SeveralWithLineBreaks);
  // Five characters fit in a line and two lines in the field, so this wraps into four: "abc",
  // "def", "ghi" and "jkl", starting at units 0, 4, 8 and 12.
  field->SetText("abc def\nghi jkl");
  EXPECT_EQ(field->Label()->GetText(), "abc def\nghi jkl");
  field->Activate();
  field->Select(0, 0);
  world.Step();
  EXPECT_EQ(field->ShownUnitAt({25, -10}), 7) << "behind the last line that is seen, before its break";
  // From unit 0 the caret goes down to 4, 8 and 12; the last two lines are then in view, from unit
  // 8 on.
  for (int i = 0; i < 3; ++i) Press(Key::Down);
  EXPECT_EQ(field->Caret(), 12);
  EXPECT_EQ(field->FirstShown(), 8) << "scrolled to it";
  field->SetText("abc def ghi");
  field->Select(0, 0);
  EXPECT_EQ(field->ShownUnitAt({25, -10}), 7) << "before the blank at which it was wrapped";
}

TEST_F(InputFieldTest, AFullLineKeepsItsLastWordWhileACharacterOfSeveralUnitsLeaves) {
  InputField* field = MakeField({100, 20});
  // Eight units of the ten that fit. "f" fills the line, and "g" pushes out the emoji, whose two
  // units must leave together. If the rest were still too wide, it would wrap and its last word
  // would vanish, so everything written has to be visible.
  field->SetText("\U0001F600 ab cd");
  field->selectsAllOnFocus = false;
  field->Activate();
  world.Step();
  for (const char* letter : {"e", "f", "g", "h"}) {
    field->Type(letter);
    EXPECT_TRUE(field->Label()->GetText().ends_with(letter));
    EXPECT_EQ(field->Label()->LaidOut().VisibleCount(), std::ssize(field->Label()->WrittenUnits())) << letter;
  }
}

TEST_F(InputFieldTest, WhoHearsOfTheLabelMayCutLines) {
  InputField* field = MakeField({100, 60});
  field->SetLines(InputLines::SeveralWithLineBreaks);
  TextGenerator generator;
  // Runs while the label is being changed by the field, and changes the text in turn. It lays out
  // all lines, hidden ones too, and cuts at the start of the third, silently, so as not to tell of
  // a change within a change. The unit serves as a byte index because the text is plain ASCII.
  field->Label()->GeometryChanged().Add([&] {
    TextSettings settings = field->Label()->SettingsFor(field->Label()->Rect().Size());
    settings.hasHiddenLines = true;
    generator.Populate(field->Units(), settings);
    if (generator.Lines().size() > 2) {
      field->SetTextSilently(field->GetText().substr(0, static_cast<size_t>(generator.Lines()[2].first)));
    }
  });
  field->Activate();
  world.Step();
  field->Type("abcd");
  Press(Key::Return);
  field->Type("ef");
  // The caret is behind "ef" at unit 7, in column 2, and keeps its column on the way up and down.
  Press(Key::Up);
  EXPECT_EQ(field->Caret(), 2);
  Press(Key::Down);
  EXPECT_EQ(field->Caret(), 7);
  world.TakeTrace();
  // The third line starts at unit 8, so "gh" is cut off. The change is told once, with the text as
  // it was left after the cut.
  field->Type("\ngh");
  EXPECT_EQ(field->GetText(), "abcd\nef\n");
  EXPECT_EQ(world.TakeTrace(), Lines({"changed abcd\nef\n"}));
}

TEST_F(InputFieldTest, TemplatesGiveTextAndRules) {
  EngineClasses();
  const AssetFinder findNothing = [](std::string_view, const ClassInfo&) -> Asset* { return nullptr; };
  const Template* content = ReadTemplate(R"(<Node name="field">
    <Engine.InputField text="Ann" content="Name" limit="5" label="label" />
    <Node name="label"><Engine.Text fontSize="20" anchor="MiddleLeft" text="..." /></Node>
  </Node>)",
                                         "field.template", findNothing);
  // The field's text replaces the label's "...", while the label keeps its own anchor.
  auto* field = Instantiate(*content, m_root)->Get<InputField>();
  EXPECT_EQ(field->Label()->GetText(), "Ann");
  EXPECT_EQ(field->Label()->Anchor(), TextAnchor::MiddleLeft);
  field->Select(3, 3);
  // The blank is taken and the "b" after it becomes a capital; that makes five characters, the
  // limit, so the rest is dropped.
  field->Type(" bo1b");
  EXPECT_EQ(field->GetText(), "Ann B");
}

}  // namespace
