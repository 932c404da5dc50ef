#include <cmath>
#include <ctime>
#include <random>

#include "engine/canvas/Canvas.h"
#include "engine/render/Camera.h"
#include "engine/text/Font.h"
#include "engine/values/Characters.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/text/MVUITextTexture.h"
#include "ui/widgets/text/TextWorld.h"

namespace {

using Engine::Colour;
using Engine::Rectangle;
using testing::ElementsAre;
using testing::IsEmpty;

using ImgText = TextWorld;

// The colour of a run that is not inside a closed colour tag with a readable hex value.
const Colour kOwn = Colour::White;

TEST_F(ImgText, EmojiBecomeQuadsAndUnderlineTagsBecomeRuns) {
  MVUIImgText* label = MakeEmojiLabel();
  label->SetFontSize(30);
  world.SetGlobal("label", label);
  // The picture takes nine tenths of the font size, here 27 of 30. The tag is 25 units long and
  // starts at 2, so the run from "b" to the end of the picture covers units 1 up to, not
  // including, 27.
  EXPECT_EQ(world.Run("label.text = 'a<u>b😀</u>c' return label.text"), "ab<quad material=1 size=27>c");
  EXPECT_EQ(label->RawText(), "a<u>b😀</u>c");
  ASSERT_EQ(label->Emoji().size(), 1u);
  EXPECT_EQ(label->Emoji()[0].ToString(), "1f600: [2], 25");
  EXPECT_THAT(label->UnderlineRuns(), ElementsAre(UnderLineInfo{1, 27, kOwn}));

  // A new font size alone doesn't process the text again, so the quad stays at 27. The next text
  // gets 23, rounded from 22.5.
  label->SetFontSize(25);
  EXPECT_EQ(label->GetText(), "ab<quad material=1 size=27>c");
  label->SetText("❤");
  EXPECT_EQ(label->GetText(), "<quad material=1 size=23>");
  label->SetText("plain");
  // Without tags or emoji there is no second text: both calls return the same object.
  EXPECT_EQ(&label->Units(), &label->WrittenUnits());
  EXPECT_THAT(label->Emoji(), IsEmpty());
}

TEST(TextProcessing, PairsMergesAndColoursRuns) {
  const Colour red = Colour::Red, blue = Colour::Blue;
  // Runs are half-open ranges of the processed text. A closing tag pairs with the nearest open
  // one, overlapping or touching runs merge, and tags without a partner are removed but underline
  // nothing. Colour tags stay in the text and split a run: in the sixth case red covers 1 to 14,
  // its opening tag included, and the closing tag counts to the next piece. Unclosed colours,
  // colour names and five digits leave the run its own colour.
  const struct {
    std::u16string raw, text;
    std::vector<UnderLineInfo> runs;
  } cases[] = {
      {u"<u>a</u><u>b</u> <u>c</u>", u"ab c", {{0, 2, kOwn}, {3, 4, kOwn}}},
      {u"</u>a<u>b", u"ab", {}},
      {u"<u>a<u>b</u>c<u>d</u>e</u>", u"abcde", {{0, 5, kOwn}}},
      {u"<u>a<u>b</u>c<u></u>", u"abc", {{1, 2, kOwn}}},
      {u"<U>a<<u>b</u><u", u"<U>a<b<u", {{5, 6, kOwn}}},
      {u"<u>a<color=#f00>b</color>c</u>", u"a<color=#f00>b</color>c", {{0, 1, kOwn}, {1, 14, red}, {14, 23, kOwn}}},
      {u"<color=#f00><color=#00f><u>a</u></color><u>b</u>",
       u"<color=#f00><color=#00f>a</color>b",
       {{24, 25, blue}, {33, 34, red}}},
      {u"<color=#f00><u>a</u>", u"<color=#f00>a", {{12, 13, kOwn}}},
      {u"<color=red><u>a</u></color>", u"<color=red>a</color>", {{11, 12, kOwn}}},
      {u"<color=#f0000><u>a</u></color>", u"<color=#f0000>a</color>", {{14, 15, kOwn}}},
  };
  for (const auto& [raw, text, runs] : cases) {
    SCOPED_TRACE(Engine::FromUnits(raw));
    const Widgets::ProcessedText result = Widgets::ProcessText(raw, {});
    EXPECT_EQ(result.text, text);
    EXPECT_EQ(result.runs, runs);
  }
  // In this mode the tags aren't looked for: there is no processed text, and the run covers all 8
  // units of the raw one.
  const auto whole = Widgets::ProcessText(u"<u>a</u>", {.underlines = Widgets::Underlines::WholeText});
  EXPECT_FALSE(whole.text);
  EXPECT_THAT(whole.runs, ElementsAre(UnderLineInfo{0, 8, kOwn}));
}

TEST_F(ImgText, IndexFindsTheEarliestAndLongestEmoji) {
  auto* index = Engine::New<AtlasIndexAsset>();
  // A name is a list of hex code points joined by dashes, with blanks allowed around them. The
  // last code point is 10FFFF, so 110000 and ffffffff are refused, as is the empty part in
  // "1f600--1".
  for (const char* name : {"1f1e8-1f1f3", "1f1e8", " 23 - 20e3", "110000", "1f600--1", "ffffffff"}) {
    index->AddImage({name, {}, {}});
  }
  const auto search = [&](std::u16string_view text, int32_t start = 0) {
    const auto match = index->SearchFrame(text, start);
    return match ? match->frame->name + "@" + std::to_string(match->index) + "+" + std::to_string(match->len) : "none";
  };
  EXPECT_EQ(search(u"hello\U0001F1E8\U0001F1F3"), "1f1e8-1f1f3@5+4");
  // The earlier match wins even if a longer one follows; length decides only between matches at
  // the same place, as in the line before.
  EXPECT_EQ(search(u"\U0001F1E8\U0001F1E8\U0001F1F3"), "1f1e8@0+2");
  // Searching from 2 skips the match at 1 and finds the one at 3.
  EXPECT_EQ(search(u"##\u20e3#\u20e3", 2), " 23 - 20e3@3+2");
  EXPECT_EQ(search(u"# \xD83C"), "none");
  EXPECT_THAT(Errors(), ElementsAre("Error: 表情名称错误：110000", "Error: 表情名称错误：1f600--1",
                                    "Error: 表情名称错误：ffffffff"));

  // An image added after the first searches isn't found by SearchFrame, but it is by name. A
  // second one of the same name is accepted here, and the lookup by name throws.
  index->AddImage({"2764", {}, {}});
  EXPECT_EQ(search(u"❤"), "none");
  EXPECT_TRUE(index->GetFrameByName("2764"));
  index->AddImage({"2764", {}, {}});
  EXPECT_THROW(index->GetFrameByName("2764"), Engine::DuplicateKey);
}

TEST_F(ImgText, LayerDrawsEmojiOverTheirQuadsInTheSameFrame) {
  MVUIImgText* label = MakeEmojiLabel();
  world.Step();
  label->SetText("a😀<quad size=30>❤<quad size=5>");
  world.Step();
  const MVUITextTexture& layer = *label->renderImage;
  ASSERT_EQ(layer.GetMesh().VertexCount(), 8);
  EXPECT_EQ(layer.GetNode().Position(), label->GetNode().Position());
  EXPECT_EQ(QuadOf(layer, 0).x, 10);
  EXPECT_EQ(QuadOf(layer, 0).width, 18);
  EXPECT_EQ(layer.GetMesh().Vertex(0).texture, (Engine::Vector2{0.25f, 1}));
  // The heart's quad starts at 10 + 18 + 30 = 58. Its picture is drawn a fifth larger around the
  // same centre, 21.6 instead of 18 wide, so it begins 1.8 further left. The quads written in the
  // text get no picture, hence 8 vertices for two emoji.
  EXPECT_FLOAT_EQ(QuadOf(layer, 1).x, 58 - 1.8f);
  EXPECT_FLOAT_EQ(QuadOf(layer, 1).width, 21.6f);
  EXPECT_EQ(QuadOf(*label, -4).width, 0);

  // "a", the picture and the blank take 38 of 40, so "bbb❤" goes to a second line, for which a
  // height of 20 has no room. The heart must then have no picture either.
  label->Rect().SetSize({40, 20});
  label->SetText("a😀 bbb❤");
  world.Step(2);
  ASSERT_EQ(layer.GetMesh().VertexCount(), 4);
  EXPECT_EQ(QuadOf(layer, 0).x, 10);
  label->SetText("gone");
  world.Step(2);
  EXPECT_EQ(layer.GetMesh().VertexCount(), 0);
}

TEST_F(ImgText, WithoutMarkupOnlyEmojiBecomePictures) {
  MVUIImgText* label = MakeEmojiLabel({400, 20});
  label->SetHasMarkup(false);
  label->SetText("<u>a</u>😀<quad size=9>❤");
  world.Step();
  // The tags count as 8 + 13 plain characters. The first picture follows the 8 of "<u>a</u>" and
  // so starts at 80.
  EXPECT_EQ(label->PreferredWidth(), 21 * 10 + 2 * 18);
  ASSERT_EQ(label->renderImage->GetMesh().VertexCount(), 8);
  EXPECT_EQ(QuadOf(*label->renderImage, 0), (Rectangle{80, QuadOf(*label->renderImage, 0).y, 18, 18}));
  EXPECT_EQ(label->GetMesh().VertexCount(), (8 + 2 + 13 + 1 + 2) * 4) << "no underline";
  // Switching the markup on processes the same raw text again; the quad that was written by hand
  // is kept as it stands.
  label->SetHasMarkup(true);
  EXPECT_EQ(label->GetText(), "a<quad material=1 size=18><quad size=9><quad material=1 size=18>");
}

TEST_F(ImgText, UnderlineHasAQuadForEachLineAndEndsAtTheEdge) {
  MVUIImgText* label = MakeLabel({60, 40});
  // The run crosses a line break and gets one quad in each of two lines. "hidden" would be the
  // third line, which doesn't fit into 40, so its run has no quad: 15 characters and 2 strokes.
  label->SetText("a <u>bb\ncc</u>d\n<u>hidden</u>");
  world.Step();
  ASSERT_EQ(label->GetMesh().VertexCount(), (15 + 2) * 4);
  EXPECT_EQ(QuadOf(*label, -2), (Rectangle{20, -20, 20, 3}));
  EXPECT_EQ(QuadOf(*label, -1), (Rectangle{0, -40, 20, 3}));
  const auto& vertices = label->GetMesh().Vertices();
  EXPECT_EQ(vertices.end()[-4].texture.y, vertices.end()[-3].texture.y) << "the stroke is sampled along its length";

  // The text is 70 wide and breaks at the blank. The first stroke is 40 and not 50 wide.
  label->SetText("<u>abcd ef</u>");
  world.Step();
  EXPECT_EQ(QuadOf(*label, -2), (Rectangle{0, -20, 40, 3})) << "without the blank at which it is wrapped";

  label->SetHorizontal(Engine::HorizontalOverflow::Overflow);
  // The run starts at 40 and is cut at the right edge, 60, although its characters go on to 90.
  label->SetText("abcd<u>efghi</u>");
  world.Step();
  EXPECT_EQ(QuadOf(*label, -1), (Rectangle{40, -20, 20, 3}));
  label->SetText("abcdefgh<u>i</u>");
  world.Step();
  EXPECT_EQ(label->GetMesh().VertexCount(), 9 * 4) << "a run beyond the edge has none";
  // Centred, 110 units of text in a width of 60 start at -25. Only the right edge cuts a stroke.
  label->SetAnchor(Engine::TextAnchor::UpperCentre);
  label->SetText("<u>a</u>bcdefghijk");
  world.Step();
  EXPECT_EQ(QuadOf(*label, -1), (Rectangle{-25, -20, 10, 3})) << "a run before the other edge keeps its width";
}

TEST_F(ImgText, EveryUnderlineIsEquallyThick) {
  for (const float scale : {0.7f, 0.96f, 1.44f, 2.0f}) {
    MVUIImgText* label = MakeLabel({60, 40});
    label->GetCanvas()->SetScaleFactor(scale);
    label->SetText("<u>ab</u>");
    world.Step();
    // Height times scale is the thickness on the screen. It must be a whole number of pixels and
    // at least one, or strokes would look uneven from line to line.
    const float pixels = QuadOf(*label, -1).height * label->GetCanvas()->ScaleFactor();
    EXPECT_NEAR(pixels, std::round(pixels), 1e-3f) << scale;
    EXPECT_GE(pixels, 1);
  }
}

TEST_F(ImgText, CharactersGiveWayToTheEllipsis) {
  MVUIImgText* label = MakeEmojiLabel({55, 20});
  label->Ellipsis = true;
  label->SetColour(Colour::Red);
  // The ellipsis is 20 wide, so three characters and it take 50 of 55; a fourth would need 60. It
  // takes over the quad of "d", in the label's colour, and "e" is made transparent.
  label->SetText("abcdefgh");
  world.Step();
  EXPECT_EQ(QuadOf(*label, 3), (Rectangle{30, -17, 20, 20}));
  EXPECT_EQ(label->GetMesh().Vertex(3 * 4).colour, Engine::Colour32(Colour::Red));
  EXPECT_EQ(label->GetMesh().Vertex(4 * 4).colour.a, 0);

  // Here the ellipsis takes the place of the emoji, whose picture has to disappear as well.
  label->SetText("abc😀defgh");
  world.Step(2);
  EXPECT_EQ(QuadOf(*label, 3), (Rectangle{30, -17, 20, 20}));
  EXPECT_EQ(label->renderImage->GetMesh().VertexCount(), 0);

  // 50 fits into 55, so quad 3 is the plain "d" again.
  label->SetText("abcde");
  world.Step();
  EXPECT_EQ(QuadOf(*label, 3).width, 10);
}

TEST_F(ImgText, HostileTextTakesLinearTimeAndStaysInsideTheMesh) {
  std::u16string text;
  // Each piece leaves an underline, a colour, a surrogate and a quad tag unfinished. If each of
  // them made the code search the rest of the text, the time would grow with the square of the
  // length. Only the inner pair around "x" counts, hence 20000 runs.
  for (int i = 0; i < 20000; ++i) text += u"<u><color=#f00>\xD83D<quad 😀<u>x</u><quad size=9>";
  for (const bool hasMarkup : {true, false}) {
    for (const auto overflow : {Engine::VerticalOverflow::Truncate, Engine::VerticalOverflow::Overflow}) {
      MVUIImgText* label = MakeEmojiLabel();
      label->Ellipsis = true;
      label->SetHasMarkup(hasMarkup);
      label->SetVertical(overflow);
      label->SetUnits(text.substr(0, 5000));
      world.Step(2);
    }
  }
  EXPECT_THAT(world.log.Texts(), IsEmpty());
  const Widgets::TextOptions options{Engine::Resources::Load<AtlasIndexAsset>("Faces")};
  const std::clock_t start = std::clock();
  EXPECT_EQ(Widgets::ProcessText(text, options).runs.size(), 20000u);
  // std::clock counts processor time, so other programs on the machine hardly matter. The limit is
  // wide enough to catch only a cost that grows out of proportion.
  EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC);
}

// The processed text is cached, so it also meets settings that it was not made for.
TEST_F(ImgText, DecorationsSurviveAnyTextInAnyRectangleAndFont) {
  world.UseResourcesOfGame();
  MVUIImgText* label = MakeEmojiLabel();
  label->imgAsset = Engine::Resources::Load<AtlasIndexAsset>("Atlas/EmojiIndex");
  auto* realFont = Engine::Resources::Load<Engine::Font>("fonts/DejaVuSans");
  ASSERT_TRUE(label->imgAsset && realFont);
  const std::u16string_view pieces[] = {
      u"a",        u"word ",         u"\n",    u"中",        u"😀",        u"\xD83D", u"<u>", u"</u>", u"<color=#f00>",
      u"</color>", u"<quad size=9>", u"<quad", u"<size=90>", u"<size=0>", u"</size>"};
  // The seed is fixed, and the output of mt19937 is laid down by the standard. With the plain
  // remainder below, a failing step can be reached again by its number.
  std::mt19937 random(1);
  const auto below = [&](size_t count) { return static_cast<int32_t>(random() % count); };
  for (int step = 0; step < 2000; ++step) {
    label->SetFont(below(2) ? realFont : nullptr);
    label->SetFontSize(below(40));
    label->SetHasMarkup(below(5));
    label->SetHasBestFit(!below(3));
    label->SetHorizontal(static_cast<Engine::HorizontalOverflow>(below(2)));
    label->SetVertical(static_cast<Engine::VerticalOverflow>(below(2)));
    // Widths run from -10 to 149 and heights from -10 to 79, so empty and negative rectangles are
    // met too.
    label->Rect().SetSize({below(160) - 10.0f, below(90) - 10.0f});
    label->Ellipsis = below(2);
    label->FullUnderLine = !below(5);
    label->EnableEmoji = below(5);
    label->EnableUnderLine = below(5);
    std::u16string text;
    for (int32_t count = below(14); count > 0; --count) text += pieces[below(std::size(pieces))];
    // One step in four, on average, keeps the old text under the new settings.
    if (below(4)) label->SetUnits(text);
    world.Step();
    ASSERT_THAT(world.log.Texts(), IsEmpty()) << step;
  }
}

TEST_F(ImgText, TouchFindsTheUnderlinedRun) {
  MVUIManager::Init();
  MVUIImgText* label = MakeLabel();
  MVUIManager::AddChild(&label->GetNode());
  label->SetText("go to <u>Town</u> now");
  world.Step();
  // Turns a point of the label into screen coordinates with the camera of the manager, which is
  // why the label is put below MVUIManager first. By default y is the middle of the first line.
  const auto at = [&](float x, float y = -10) {
    const Engine::Vector3 point = MVUIManager::uiCamera()->WorldToScreen(label->GetNode().ToWorld({x, y}));
    return label->GetUnderlineStringAtScreenPos(point.x, point.y).value_or("none");
  };
  // "Town" follows six characters and lies between 60 and 100.
  EXPECT_EQ(at(75), "Town");
  EXPECT_EQ(at(42), "none");
  EXPECT_EQ(at(122), "none");

  // A link that fills its line doesn't answer taps beside it.
  label->SetText("<u>Town</u>");
  world.Step();
  EXPECT_EQ(at(1), "Town");
  for (const auto& [x, y] : {std::pair{-5, -10}, {150, -10}, {10, 10}, {10, -60}}) EXPECT_EQ(at(x, y), "none") << x;
}

TEST_F(ImgText, UnitWordModeBreaksAnywhereAndShrinksInEvenSteps) {
  MVUIImgText::UseUnitWord = true;
  Engine::Node* node = world.Make("label", canvas);
  // The node is inactive while the label is set up, so it becomes active with its font, size and
  // limits complete.
  node->SetActive(false);
  auto* label = node->Add<MVUIImgText>();
  label->SetFont(Engine::Font::TestFont());
  label->Rect().SetSize({100, 41});
  label->SetHasBestFit(true);
  label->SetLargestSize(31);
  node->SetActive(true);
  int changes = 0;
  label->RegisterVertexChangedCallback([&] { ++changes; });

  label->SetText("aaaaaa bbbbbb cccccc");
  // Blanks become no-break spaces, so a line isn't broken at words. Text and font size both
  // change, yet the callback runs once.
  EXPECT_EQ(label->GetText(), "aaaaaa\u00A0bbbbbb\u00A0cccccc");
  EXPECT_EQ(label->SmallestSize(), 18);
  EXPECT_EQ(changes, 1);
  label->SetText("a");
  EXPECT_EQ(label->SmallestSize(), 31);
  // 500 characters don't fit even at 10, which is then the result; a single "a" gets the largest
  // size.
  label->SetText(std::string(500, 'a'));
  EXPECT_EQ(label->SmallestSize(), 10);

  // After a change to a language that has blanks between its words.
  label->SetText("and so");
  // The flag belongs to the class and not to this label. After MarkGeometry the label shows its
  // written blank again, and the smallest size returns to 10.
  MVUIImgText::UseUnitWord = false;
  label->MarkGeometry();
  EXPECT_EQ(label->GetText(), "and so");
  EXPECT_FALSE(label->SplitsWords());
  EXPECT_EQ(label->SmallestSize(), 10);
  label->SetText("or so");
  EXPECT_EQ(label->GetText(), "or so");
}

TEST_F(ImgText, MapsUnitsAndDumpsCodePoints) {
  std::vector<int32_t> fromText, fromRender;
  std::vector<ImgTextUnit> units;
  EXPECT_EQ(MakeEmojiLabel()->GetProcessText_Quad(u"a😀b", fromText, fromRender, units), u"a<quad material=1 size=18>b");
  // A unit holds its start in the raw and in the processed text, then its length in each: the
  // emoji is 2 units at 1 and becomes 25 units at 1. fromText gives the number of this entry for
  // each raw unit, fromRender for each of the 1 + 25 + 1 processed ones.
  EXPECT_THAT(units, ElementsAre(ImgTextUnit{0, 0, 1, 1}, ImgTextUnit{1, 1, 2, 25}, ImgTextUnit{3, 26, 1, 1}));
  EXPECT_THAT(fromText, ElementsAre(0, 1, 1, 2));
  EXPECT_EQ(fromRender.size(), 27u);

  EXPECT_EQ(MVUIImgText::ConvertCharStr2Unicode(u"aé😀"), "61 E9 1F600");
  EXPECT_EQ(MVUIImgText::ConvertCharStr2Unicode(u"aé😀", "latin1"), "a é 1F600");
  // A lone surrogate doesn't throw; the message becomes part of the result, and the conversion
  // goes on with "z".
  EXPECT_EQ(MVUIImgText::ConvertCharStr2Unicode(u"\xD83Dz", "ascii"),
            "Error in convertChar2CP: surrogate out of range D83D!z");
}

}  // namespace
