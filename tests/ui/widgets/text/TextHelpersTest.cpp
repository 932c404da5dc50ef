/*
 * Checks the components that work on a label or beside it: gradients that recolour its mesh, a
 * typewriter that reveals its text frame by frame, shortened and numbered texts, input fields and
 * the table of font styles. Gradient, typewriter and input tests act on the label and then let
 * world.Step run frames, since meshes, revealed characters and taps are the work of a frame. The
 * tests of texts and styles read the label directly after the call.
 */
#include "core/settings/ConfigUtil.h"
#include "engine/canvas/Shadow.h"
#include "engine/device/InputControl.h"
#include "engine/kit/KitLabel.h"
#include "engine/motion/Tweens.h"
#include "engine/pointer/Receivers.h"
#include "engine/text/ConstantFont.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/text/MVDynDoc.h"
#include "ui/widgets/text/MVTypewriterEffect.h"
#include "ui/widgets/text/MVUIFontStyleMgr.h"
#include "ui/widgets/text/MVUIGradient.h"
#include "ui/widgets/text/MVUIInputField.h"
#include "ui/widgets/text/MVUITextExtension.h"
#include "ui/widgets/text/MVUITextTexture.h"
#include "ui/widgets/text/SetText.h"
#include "ui/widgets/text/TextEffects.h"
#include "ui/widgets/text/TextWorld.h"

namespace {

using Engine::Colour;
using Engine::Colour32;
using testing::ElementsAre;
using testing::HasSubstr;

using Gradients = TextWorld;

TEST_F(Gradients, CutEachGlyphIntoBands) {
  MVUIImgText* label = MakeLabel();
  // At size 60 a glyph is 30 wide, so each of the three bands between four colours is 10 wide.
  label->SetFontSize(60);
  label->Rect().SetHeight(60);
  label->SetText("ab");
  auto* gradient = label->GetNode().Add<MVUIGradient>();
  gradient->SetGradientDir(MVUIGradient::EGradientDir::LeftToRight);
  gradient->SetColorArray({Colour::Red, Colour::Green, Colour::Blue, Colour::White});
  world.Step();
  const Engine::MeshBuilder& mesh = label->GetMesh();
  // Two glyphs, three bands each, and two triangles of three vertices for a band. Vertices 0 and 1
  // of a band lie on its first edge, 2 and 4 on its second.
  ASSERT_EQ(mesh.VertexCount(), 2 * 3 * 6);
  for (int32_t band = 0; band < 3; ++band) {
    EXPECT_NEAR(mesh.Vertex(band * 6).position.x, 10 * band, 1e-4);
    EXPECT_NEAR(mesh.Vertex(band * 6 + 2).position.x, 10 * band + 10, 1e-4);
    EXPECT_EQ(mesh.Vertex(band * 6 + 1).colour, Colour32(gradient->ColorArray()[band]));
    EXPECT_EQ(mesh.Vertex(band * 6 + 4).colour, Colour32(gradient->ColorArray()[band + 1]));
  }
  gradient->SetGradientDir(MVUIGradient::EGradientDir::BottomToTop);
  world.Step();
  // The mesh is held by reference and shows the result of the latest step. Bands now start at the
  // lower edge.
  EXPECT_EQ(mesh.Vertex(0).position, Engine::Vector3(0, -60));
  // A single colour has no band to span, so nothing is left to draw.
  gradient->SetColorArray({Colour::Red});
  world.Step();
  EXPECT_EQ(mesh.VertexCount(), 0);
}

TEST_F(Gradients, WholeMeshRunsFromLowestToHighest) {
  MVUIImgText* label = MakeLabel();
  label->SetText("a\nb");
  label->GetNode().Add<UGUIGradient>();
  world.Step();
  EXPECT_EQ(label->GetMesh().Vertex(0).colour, Colour32(255, 255, 255));
  // The colours run over the height of both lines. The lower corner of "a" is halfway down, where
  // 255 becomes 127; the line break has four vertices too, which makes 11 the last one of "b".
  EXPECT_EQ(label->GetMesh().Vertex(3).colour, Colour32(127, 127, 127));
  EXPECT_EQ(label->GetMesh().Vertex(11).colour, Colour32(0, 0, 0));
}

// Holds one label for the effect under test and counts how often it finishes. At the default pace
// a frame of 0.05 seconds reveals one character, so the lists in the tests read frame by frame.
class Typewriter : public TextWorld {
 protected:
  // The text is set before the effect is added, so that the effect finds the full text on the
  // label.
  MVTypewriterEffect* Type(std::string_view text) {
    label->SetText(text);
    auto* effect = label->GetNode().Add<MVTypewriterEffect>();
    effect->onFinished.Add([this] { ++finished; });
    return effect;
  }
  // What the label shows after each frame.
  std::vector<std::string> Watch(int frames, double seconds = 0.05) {
    std::vector<std::string> shown;
    for (int i = 0; i < frames; ++i) {
      world.Step(1, 0, seconds);
      // The raw text is taken because it still contains the tags that the effect writes.
      shown.push_back(label->RawText());
    }
    return shown;
  }

  MVUIImgText* label = MakeEmojiLabel();
  int finished = 0;
};

TEST_F(Typewriter, RevealsWholeCharactersInRealTimeWithPauses) {
  MVTypewriterEffect* effect = Type("😀.1. \na");
  // Slightly less than a frame, so that rounding can't stretch the pause to a second one.
  effect->delayOnPeriod = 0.05f - 1e-6f;
  effect->delayOnNewLine = 0.05f;
  // The emoji's two units appear together. The period before "1" causes no pause; the one before
  // the blank costs the fifth frame and the line break the eighth.
  EXPECT_THAT(Watch(8), ElementsAre("😀", "😀.", "😀.1", "😀.1.", "😀.1.", "😀.1. ", "😀.1. \n", "😀.1. \n"));
  EXPECT_EQ(finished, 0);
  EXPECT_THAT(Watch(1), ElementsAre("😀.1. \na"));
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(effect->isActive());
}

TEST_F(Typewriter, FadesInAndKeepsTheFullSize) {
  label->SetColour(Colour::Red);
  MVTypewriterEffect* effect = Type("ab");
  // No speed at all would not get anywhere; the effect raises it to 1, which is checked at the
  // end.
  effect->charsPerSecond = 0;
  effect->fadeInTime = 1;
  effect->keepFullDimensions = true;
  // Half a second into a fade of one second the alpha is 80, half of FF. Characters still to come
  // are written with alpha 00, so they already take their space and the text doesn't move.
  EXPECT_THAT(Watch(4, 0.5), ElementsAre("<color=#FF000080>a</color><color=#ffffff00>b</color>",
                                         "a<color=#ffffff00>b</color>", "a<color=#FF000080>b</color>", "ab"));
  EXPECT_EQ(finished, 0);
  // The end is reported one frame after the last character has its full colour.
  Watch(1);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(effect->charsPerSecond, 1);
}

TEST_F(Typewriter, ShowsNoPartsOfTags) {
  MVTypewriterEffect* effect = Type("<b>a</b> <color=red>b</color><i>c</i>");
  // Tags don't cost time: those up to the next visible character appear together with the one
  // before it, so the blank brings "<color=red>" along.
  EXPECT_THAT(Watch(3), ElementsAre("<b>a</b>", "<b>a</b> <color=red>", "<b>a</b> <color=red>b</color><i>"));
  effect->keepFullDimensions = true;
  effect->fadeInTime = 0.1f;
  effect->ResetToBeginning();
  // The restart shows the first character at once, half faded. Colour tags are dropped from the
  // hidden rest, where they would override its transparency, while "<i>" stays because it can
  // change the width.
  EXPECT_EQ(label->RawText(), "<b><color=#FFFFFF80>a</color></b><color=#ffffff00> b<i>c</i></color>");
  effect->Finish();
  EXPECT_EQ(label->RawText(), "<b>a</b> <color=red>b</color><i>c</i>");
}

TEST_F(Typewriter, ShowsNothingOfItsTextInTheFrameThatMakesIt) {
  MVTypewriterEffect* effect = nullptr;
  // The effect is created in the middle of a frame. It must empty the label at once, or the full
  // text would flash up before the first character.
  Engine::Tweens::Wait(0)->OnComplete([&] { effect = Type("ab"); });
  EXPECT_THAT(Watch(3), ElementsAre("", "a", "ab"));
  Engine::Tweens::Wait(0)->OnComplete([&] {
    effect->SetEnabled(false);
    label->SetText("cd");
    effect->SetEnabled(true);
  });
  EXPECT_THAT(Watch(2), ElementsAre("", "c"));
  // The label shows only "c" here. Finish still gives "cd", so the effect must not mistake the
  // part shown for a new text.
  effect->SetEnabled(false);
  effect->SetEnabled(true);
  effect->Finish();
  EXPECT_EQ(label->RawText(), "cd");
}

TEST_F(Typewriter, RestartKeepsTheFullTextAndItsPace) {
  MVTypewriterEffect* effect = Type("abcd");
  Watch(2);
  label->GetNode().SetActive(false);
  // The 100 inactive frames must not count as time; otherwise the whole text would appear on
  // return. It starts again from "a", and with "abcd" although "ab" was on the label.
  Watch(100);
  label->GetNode().SetActive(true);
  EXPECT_THAT(Watch(2), ElementsAre("a", "ab"));

  label->SetText("new");
  // Restarting ends the running text first, which counts as finished. "n" is shown at once, so the
  // next frame already has "ne".
  effect->ResetToBeginning();
  EXPECT_EQ(finished, 1);
  EXPECT_THAT(Watch(2), ElementsAre("ne", "new"));
}

TEST_F(Typewriter, ScriptStartsTheNextTextWhenOneEnds) {
  world.SetGlobal("effect", Type("ab"));
  world.SetGlobal("label", label);
  // The handler runs inside the frame that completes "ab", so that frame ends with "x". Its check
  // of the text keeps the second ending from starting over again.
  world.Run(R"(effect.onFinished = function()
    if label.text == 'ab' then label.text = 'xyz' effect:ResetToBeginning() end
  end)");
  EXPECT_THAT(Watch(3), ElementsAre("a", "x", "xy"));
  EXPECT_EQ(world.Run("effect:Finish() return label.text .. tostring(effect.isActive)"), "xyzfalse");
}

TEST_F(Typewriter, WithoutALabelIsOneError) {
  world.Make("bare")->Add<MVTypewriterEffect>()->ResetToBeginning();
  world.Step(3);
  // The restart and three frames find no label, but it is reported once.
  EXPECT_THAT(Errors(), ElementsAre("MVTypewriterEffect on \"bare\" has no Text."));
}

using TextHelpers = TextWorld;

TEST_F(TextHelpers, ExtensionEndsWithDots) {
  MVUIImgText* label = MakeLabel({130, 20});
  label->GetNode().Add<MVUITextExtension>();
  label->SetText("abcde fghijklmnopqrs");
  // The dots replace the end of a text that is too long, and a cut before an emoji leaves no half
  // of it. Blanks become no-break spaces even where the text fits.
  EXPECT_EQ(label->GetText(), "abcde\u00A0fghij...");
  label->SetText("abcdefghijk😀lmn");
  EXPECT_EQ(label->GetText(), "abcdefghijk...");
  label->SetText("a b");
  EXPECT_EQ(label->GetText(), "a\u00A0b");
}

TEST_F(TextHelpers, DynamicTextShowsItsIdOrWaitsForValues) {
  MVDynDoc::doc_label() = {{1, "Shop"}, {2, "STRING0/STRING1 STRING10 STRING11"}};
  MVUIImgText* label = MakeLabel();
  Engine::Node& node = label->GetNode();
  // Without the third argument the text is shown immediately and no component is returned. An id
  // that the table lacks is shown as "id:7".
  EXPECT_FALSE(MVDynDoc::AddTo(node, 1));
  EXPECT_EQ(label->GetText(), "Shop");
  EXPECT_FALSE(MVDynDoc::AddTo(node, 7));
  EXPECT_EQ(label->GetText(), "id:7");
  Widgets::SetText(node, {});
  EXPECT_EQ(label->GetText(), "");

  node.SetActive(false);
  MVDynDoc* doc = MVDynDoc::AddTo(node, 2, true);
  // The values arrive while the node is inactive and must be kept until it is activated. Eleven
  // values fill 0 to 10: STRING10 has to be read as a whole, not as STRING1 and a "0", and
  // STRING11 stays because it has no value.
  Widgets::SetText(node, {"0", "1", "", "", "", "", "", "", "", "", "ten"});
  node.SetActive(true);
  EXPECT_EQ(label->GetText(), "0/1 ten STRING11");
  // The table has no 9, so the text in m_doc is used, and its placeholder can still be filled
  // afterwards.
  doc->m_id = 9;
  doc->m_doc = "raw STRING0";
  doc->LookUp();
  EXPECT_EQ(label->GetText(), "raw STRING0");
  Widgets::SetTextOneStr(node, "x");
  EXPECT_EQ(label->GetText(), "raw x");
}

TEST_F(TextHelpers, KitLabelIsBoldByMarkupInChinese) {
  using enum Widgets::KitTextResult;
  Engine::Node& node = *world.Make("kit");
  EXPECT_EQ(Widgets::SetKitText(node, {"a"}), NoLabel);
  auto* label = node.Add<Engine::KitLabel>();
  auto* font = Engine::New<Engine::ConstantFont>();
  font->SetName("Helvetica Bold");
  label->SetTrueTypeFont(font);
  ConfigUtil::Init();
  // Only the first string is shown.
  EXPECT_EQ(Widgets::SetKitText(node, {"a", "b"}), Shown);
  EXPECT_EQ(label->Text(), "a");
  ConfigUtil::ModifyField(ConfigType::LanguageId, 6);
  // With the same bold font, the other language makes the text bold by tags instead.
  Widgets::SetKitText(node, {"a"});
  EXPECT_EQ(label->Text(), "[b]a[/b]");
  EXPECT_EQ(Widgets::SetKitText(node, {}), NoStrings);
  EXPECT_EQ(label->Text(), "");
}

// Puts an input field on the label that it edits and lets tests tap it. The field is created from
// the label, so label has to be declared first.
class InputFields : public TextWorld {
 protected:
  InputFields() {
    canvas->Add<Engine::CanvasReceiver>();
    canvas->Get<Engine::Canvas>()->SetMode(Engine::CanvasMode::BeforeCamera);
    field->SetLabel(label);
    world.Step();
  }
  // Taps the first line at x. Both phases get a frame of their own so that neither is missed. The
  // world position serves as the touch position without conversion.
  void Tap(float x) {
    const Engine::Vector2 point(label->GetNode().ToWorld({x, -10}));
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, point);
    world.Step();
    Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, point);
    world.Step();
  }

  MVUIImgText* label = MakeLabel({200, 100});
  MVUIInputField* field = label->GetNode().Add<MVUIInputField>();
};

TEST_F(InputFields, TapPutsTheCaretAtTheCharacter) {
  field->SetText("abcdefgh");
  Tap(32);
  ASSERT_TRUE(field->IsFocused());
  // Tapping at 32 is nearest to the border at 30, behind the third character. Equal anchor and
  // caret mean that nothing is selected.
  EXPECT_EQ(std::pair(field->Anchor(), field->Caret()), std::pair(3, 3));

  field->Deactivate();
  field->selectAllTextUponFocus = true;
  Tap(32);
  EXPECT_EQ(std::pair(field->Anchor(), field->Caret()), std::pair(0, 8));
}

TEST_F(InputFields, TypingGoesOnAtTheEndWhenCodeActivatesIt) {
  field->SetText("abcdefgh");
  Tap(32);
  field->Deactivate();
  world.Step();
  field->SetText("message+");
  field->Activate();
  world.Step();
  // The caret was at 3 from the tap; activation by code puts it behind all 8 characters of the new
  // text.
  EXPECT_EQ(std::pair(field->Anchor(), field->Caret()), std::pair(8, 8));
}

TEST_F(InputFields, EmojiAreOneCharacterWhereverTheCaretGoes) {
  label->EnableEmoji = true;
  label->imgAsset = Engine::Resources::Load<AtlasIndexAsset>("Faces");
  label->CreateRenderImage();
  field->SetText("ab 😀 <u>cd 😀");
  world.Step();
  EXPECT_EQ(label->renderImage->GetMesh().VertexCount(), 2 * 4);
  EXPECT_EQ(label->PreferredWidth(), 10 * 10 + 2 * 18) << "tags are text";
  // The picture reaches from 30 to 48 and the blank from there to 58, so 56 is nearer to the
  // blank's end. The middle of the picture is 39: 45 goes behind it, 34 before it. The caret
  // counts units, which is why it jumps from 3 to 5.
  Tap(56);
  ASSERT_TRUE(field->IsFocused());
  EXPECT_EQ(field->Caret(), 6) << "behind the blank that follows the picture";
  Tap(45);
  EXPECT_EQ(field->Caret(), 5) << "its right half";
  Tap(34);
  EXPECT_EQ(field->Caret(), 3) << "its left half";
  // One press crosses both units of the emoji, and Backspace below removes both. Half of one would
  // be left if the caret could stop at 4.
  field->Press(Engine::Key::Right);
  field->Type("x");
  EXPECT_EQ(field->GetText(), "ab 😀x <u>cd 😀");
  field->Press(Engine::Key::Left);
  field->Press(Engine::Key::Backspace);
  EXPECT_EQ(field->GetText(), "ab x <u>cd 😀");

  label->Rect().SetSize({50, 20});
  // The last picture and "de" take 38 of 50; the picture before would make it 56.
  field->SetText("abc😀😀de");
  field->Press(Engine::Key::End);
  EXPECT_EQ(label->WrittenUnits(), u"😀de") << "as many as fit, with the pictures' widths";
}

TEST_F(InputFields, LineLimitCutsSilentlyWithTheBreak) {
  field->SetLines(Engine::InputLines::SeveralWithLineBreaks);
  auto* limit = label->GetNode().Add<MVUIInputMaxLine>();
  field->SetText("1\n2\n3");
  EXPECT_EQ(field->GetText(), "1\n2\n3");
  limit->MaxLine = 2;
  field->SetText("a\nb\nc");
  EXPECT_EQ(field->GetText(), "a\nb");
  EXPECT_EQ(label->GetText(), "a\nb");

  int changes = 0;
  field->changed.Add([&](const std::string&) { ++changes; });
  // The caret is at the end. The line break would start a third line, so it is cut off again and
  // the text is unchanged, for which no change is reported.
  field->Select(3, 3);
  field->Type("\n");
  EXPECT_EQ(field->GetText(), "a\nb");
  EXPECT_EQ(changes, 0);
}

using FontStyles = TextWorld;

TEST_F(FontStyles, TableSurvivesBadAttributes) {
  world.Write("resources/fonts/font.xml", R"(<component><displayList>
    <text name="bad" color="red" fontSize="0" lineSpacing="4" shadowOffset="1" customData="#f00"/>
    <text name="good" fontName="abc" bold="T" italic="true" fontSize="30" lineSpacing="15" color="00ff00" alpha="0.5"
          strokeColor="#000" strokeSize="2" shadowColor="#00f" shadowOffset="3,4" customData="f00,nothing"/>
  </displayList></component>)");
  // A bad attribute falls back to its default and leaves the rest of the entry usable. Only the
  // colour and the offset with a single number are logged; a single gradient colour is ignored
  // without a message.
  const auto bad = MVUIFontStyleMgr::GetFontInfo("bad");
  ASSERT_TRUE(bad);
  EXPECT_EQ(bad->fontColor, Colour::Black);
  EXPECT_EQ(bad->lineSpacing, 1);
  EXPECT_EQ(bad->fontName, "rodinui");
  EXPECT_FALSE(bad->gradient || bad->outline || bad->shadow);
  EXPECT_THAT(Errors(), ElementsAre("Font style \"bad\": 颜色格式错误:text, value=#red", HasSubstr("shadowOffset")));

  MVUIManager::Init();
  MVUIImgText* label = MakeLabel();
  Engine::Node& node = label->GetNode();
  node.Add<Engine::Outline>();
  // Bold adds a "b" to the font's name.
  EXPECT_EQ(MVUIFontStyleMgr::SetFontInfo(*label, "good")->fontName, "abcb");
  EXPECT_EQ(label->Style(), Engine::FontStyle::BoldAndItalic);
  // Line spacing is given in tenths, so 15 means 1.5.
  EXPECT_EQ(label->LineSpacing(), 1.5f);
  EXPECT_EQ(std::pair(label->SmallestSize(), label->LargestSize()), std::pair(15, 30));
  // The second gradient colour can't be read and is replaced by the style's own, green at half
  // alpha. The shadow's y is given downwards and changes its sign.
  EXPECT_THAT(node.Get<MVUIGradient>()->ColorArray(), ElementsAre(Colour::Red, Colour(0, 1, 0, 0.5f)));
  EXPECT_EQ(Widgets::FindEffect<Engine::Shadow>(node)->Distance(), (Engine::Vector2{3, -4}));
  EXPECT_EQ(Widgets::FindEffect<Engine::Outline>(node)->Distance(), (Engine::Vector2{2, 2}));

  // An unknown style resets size and colour to the defaults, but the gradient component stays on
  // the node.
  EXPECT_FALSE(MVUIFontStyleMgr::SetFontInfo(*label, "unknown"));
  EXPECT_EQ(std::pair(label->SmallestSize(), label->FontSize()), std::pair(10, 20));
  EXPECT_EQ(label->GetColour(), Colour::White);
  EXPECT_TRUE(node.Get<MVUIGradient>());
}

TEST_F(FontStyles, MissingTableIsOneError) {
  EXPECT_FALSE(MVUIFontStyleMgr::GetFontInfo("a"));
  // The failed load is remembered: a second lookup returns nothing again without another message.
  EXPECT_FALSE(MVUIFontStyleMgr::GetFontInfo("b"));
  EXPECT_THAT(Errors(), ElementsAre("can not load 'font.xml'"));
}

}  // namespace
